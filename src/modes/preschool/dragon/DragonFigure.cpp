/*
 * Turns the numbers written by the mood clips into the dragon's visible pose. Frame sets them back
 * to rest, the clips must then write theirs, and LateFrame reads them, so this order has to hold.
 * Most values pass through a spring that keeps its own speed between frames, while eyes and extras
 * switch at once. The height of the mouth and the place of the body also depend on the dragon's
 * present wish.
 */
#include "modes/preschool/dragon/DragonFigure.h"
#include "engine/base/Clock.h"
#include "modes/preschool/dragon/Dragon.h"

namespace Veltrix::Duvorov::Core::PreSchool {
constexpr float FeetToFloor = 3.28f;                       // of the mouth
constexpr float AboveWish = 0.4f;

// A damped spring: pull grows with the distance to the goal, and the drag of 18 is too weak to
// stop an overshoot. From rest at 0 with goal 1 and a frame of 0.02 s, speed becomes 4 and the
// value 0.08. Each call moves it on, so call it once a frame for each spring.
float DragonFigure::Soft::To(float goal)
{
    speed += ((goal - at) * 200 - speed * 18) * FrameDuration();
    return at += speed * FrameDuration();
}
void DragonFigure::Frame()
{
    // Springs don't move in a frame without time, but eyes and extras would jump to their defaults
    // if they were cleared here.
    if (FrameDuration() <= 0) return;                      // its clips stand still too
    m_Open = m_Gap = m_Rise = m_Nod = m_Wave = m_Wag = m_Droop = m_Squash = m_Full = 0;
    m_Eyes = m_Extra = 0;
}
static void ShowOnly(const std::vector<Ref<SceneObject>>& all, int shown) { for (size_t i = 0; i < all.size(); ++i) if (all[i]) all[i]->SetActive(int(i) == shown); }
void DragonFigure::LateFrame()
{
    OpenMouth();
    LookAtCreature();
    ShowOnly(m_LEyes, m_Eyes);
    // An m_Extra of 0 becomes -1, which matches no index, so all extras are hidden.
    ShowOnly(m_LExtra, m_Extra - 1);
    m_Head->SetLocalRotation({0, 0, head.To(m_Nod)});
    m_TailTip->SetLocalRotation({0, 0, tail.To(m_Wag)});
    float arm = arms.To(m_Wave), ear = ears.To(m_Droop), flat = squash.To(m_Squash), full = 1 + belly.To(m_Full);
    for (size_t i = 0; i < m_LArm.size(); ++i) m_LArm[i]->SetLocalRotation({0, 0, i ? -arm : arm});
    for (size_t i = 0; i < m_LEar.size(); ++i) m_LEar[i]->SetLocalRotation({0, 0, i ? -ear : ear});
    m_Belly->SetLocalScale({full, full, 1});
    object().SetLocalScale({1 + flat, 1 - flat, 1});
    bool near = object().Position().y < m_Ground - 1;
    for (auto& part : m_LNear) part->SetActive(near);
    for (auto& part : m_LFar) part->SetActive(!near);
}
void DragonFigure::OpenMouth()
{
    bool wishes = m_Dragon->RequestInProgress();
    // Size 1 gives 0.4 and size 3 gives 2.4; with m_Open at 0.5 the latter lifts the crown by 1.2,
    // plus the gap.
    float wish = float(m_Dragon->m_Animator->GetInt("TailleBouche") - 1) + AboveWish;
    float crown = lift.To(m_Open * wish + m_Gap);
    m_Crown->SetLocalPosition({0, crown, m_Crown->LocalPosition().z});
    // The throat stretches up to the crown with 0.1 of overlap; the lower limit of 0 keeps it from
    // turning upside down.
    m_Throat->SetLocalScale({1, std::max(0.0f, crown - m_Throat->LocalPosition().y + 0.1f), 1});
    if (m_HeadTouch) m_HeadTouch->centre.y = m_Head->LocalPosition().y + crown + 1.4f;
    // A high wish hangs lower, and the head with it. For several the dragon stands so that they are in its middle.
    int size = m_Dragon->m_MouthSize - 1;
    // With size 3, a spot at height 4 and the body at 0, this is 4 - 1 - 3.28 = -0.28, so the head
    // sinks by 0.28. The spot is looked up only while something is wanted.
    float floor = object().LocalPosition().y + FeetToFloor, lower = wishes ? m_Dragon->GetSpot(size)->LocalPosition().y - float(size) / 2 - floor : 0;
    m_Head->SetLocalPosition({0, FeetToFloor + sink.To(lower) + rise.To(m_Rise), m_Head->LocalPosition().z});
    float before = aside.at, now = aside.To(wishes ? float(m_Dragon->m_CurrentRequest.size() - 1) / 2 : 0);
    // Only this frame's change is added, so a move made by other code is kept. Three wishes lead
    // to a shift of 1.
    object().SetLocalPosition(object().LocalPosition() + Vector3{now - before, 0, 0});
}
void DragonFigure::LookAtCreature()
{
    auto* creature = m_Dragon->m_TchRt ? m_Dragon->m_TchRt->GetTouchableAs<BT_Generic_Item>() : nullptr;
    Vector2 way = creature ? (creature->object().Position() - m_Face->Position()).XY() : Vector2{};
    float far = way.Length();
    // The pupils' offset has a fixed length of 0.08 whatever the distance; a distance of 0 would
    // divide by zero and leaves them centred.
    m_LEyes[0]->SetLocalPosition(WithZ(far > 0 ? way * (0.08f / far) : way, m_LEyes[0]->LocalPosition().z));
}
DESCRIBE(DragonFigure, Component)
{
    FIELDS(m_Open, m_Gap, m_Rise, m_Nod, m_Wave, m_Wag, m_Droop, m_Squash, m_Full, m_Eyes, m_Extra)
    FIELDS(m_Dragon, m_Head, m_Crown, m_Throat, m_Face, m_Belly, m_TailTip, m_LArm, m_LEar, m_LEyes, m_LExtra, m_LNear, m_LFar, m_HeadTouch, m_Ground)
}
}
