/*
 * Runs a stand that waits for a rod: it shapes the glass bell to the needed number, finds the rod
 * standing inside and shows whether it is right. ComputeConfiguration sets the looks. After that
 * the physics callbacks choose and drop m_Num, the rod being judged, and ask for the test, while
 * SetChecker turns a verdict into frost, cheering, sound and fireworks. Frame animates the frost
 * and lets a rod that is still too small eat what stands on it. Contacts flicker, so touchedAt and
 * StandsIn together decide whether a rod has really left.
 */
#include "sandbox/receptors/ReceptorScript.h"
#include "creatures/Neighbours.h"
#include "creatures/NumFactory.h"
#include "creatures/animation/SWF_Animation.h"
#include "creatures/rules/RlEat.h"
#include "creatures/world/WorldContent.h"
#include "engine/base/Clock.h"
#include "foundation/sound/SoundMgr.h"
#include "sandbox/receptors/CatchAbove.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Furniture::Receptor {
// Only the renderers are switched, not the objects, so a hidden bell can still be measured and
// scaled.
static void Show(const SceneObject& o, bool on) { for (auto* r : o.AllBelow<Renderer>(true)) r->SetOn(on); }

// ---- the bell ---------------------------------------------------------------------------------------------
void ReceptorRod_Cloche::ComputeSize(float height)
{
    // The end pieces keep their size and the middle takes up the rest. With ends of 0.5 and the
    // lower centre at 0.25, a height of 5 gives a middle of 4 centred at 2.5 and an upper centre
    // at 4.75, so the bell ends at 5.
    float middle = std::max(0.0f, height - 1), top = m_Cloche_Up->LocalScale().y, bottom = m_Cloche_Down->LocalScale().y, y = m_Cloche_Down->LocalPosition().y;
    auto scale = m_Cloche_Mid->LocalScale();
    m_Cloche_Mid->SetLocalScale({scale.x, middle, scale.z});
    m_Cloche_Mid->SetLocalPosition({0, (middle + bottom) * 0.5f + y, 0});
    float t = (top + bottom) * 0.5f + y;
    m_Cloche_Up->SetLocalPosition({0, std::max(t, middle + t), 0});
    // One picture covers four units of height: a middle of 8 shows it twice.
    if (auto* drawn = m_TileMid ? m_Cloche_Mid->Get<Renderer>() : nullptr) drawn->OwnMaterial().pictureScale = {1, middle * 0.25f};
}
void ReceptorRod_Cloche::Display(bool on) { for (auto* piece : {&m_Cloche_Up, &m_Cloche_Mid, &m_Cloche_Down}) Show(**piece, on); }
void ReceptorRod_Cloche::SetMat(std::shared_ptr<Material> bottom, std::shared_ptr<Material> middle, std::shared_ptr<Material> top)
{
    m_Cloche_Down->Get<Renderer>()->material = std::move(bottom);
    m_Cloche_Mid->Get<Renderer>()->material = std::move(middle);
    m_Cloche_Up->Get<Renderer>()->material = std::move(top);
}
void Receptor_Panneau::Display(bool visible) { Show(object(), visible); }
void Receptor_Panneau::SetValue(int n) { m_TextMesh->text = std::to_string(n); }

// ---- the stand --------------------------------------------------------------------------------------------
void ReceptorScript::ComputeConfiguration()
{
    // Number 1 takes index 0, and numbers beyond the list take the last face.
    if (!m_LNumsMat.empty()) m_Head->material = m_LNumsMat[size_t(std::clamp(m_NeededNumb - 1, 0, int(m_LNumsMat.size()) - 1))];
    Show(m_Head->object(), m_ShowHead);
    m_PanneauTxt->Display(m_ShowNumber);
    m_PanneauTxt->SetValue(m_NeededNumb);
    m_Speaker->SetOn(m_ShowSpeaker);

    // The bell is as tall as the count of units of its power: 30 at power 1 gives a height of 3.
    float height = float(m_NeededNumb) / float(PowerOfTen(m_TenPow));
    // Power 1 uses entries 3, 4 and 5. If the list is too short for all three, the bell keeps its
    // materials.
    if (auto cloth = size_t(m_TenPow) * 3; cloth + 2 < m_ClocheMat.size()) m_Cloche->SetMat(m_ClocheMat[cloth], m_ClocheMat[cloth + 1], m_ClocheMat[cloth + 2]);
    m_Cloche->ComputeSize(height);
    m_Cloche->Display(m_ShowShadow);
    m_ClocheFreeze->ComputeSize(height);
    m_ClocheFreeze->Display(false);

    m_Fire->SetOn(m_TenPow > 0);
    if (m_TenPow > 0) m_Fire->material = Content::Load<Material>("Receptor/ClocheNew/Materials/goutte" + std::to_string(PowerOfTen(m_TenPow)));
    auto mark = m_Fire->object().LocalPosition(), at = object().Position();
    // The height is worked out anew from the stand's origin, so configuring twice doesn't raise
    // the mark twice.
    m_Fire->object().SetPosition({mark.x + at.x, at.y + height, mark.z + at.z});
    HangIfInTheAir();
}
void ReceptorScript::HangIfInTheAir()
{
    auto* ground = Find("Cube_Down");
    // A scene without "Cube_Down" shows no cord.
    if (m_Cord) m_Cord->SetActive(ground && object().Position().y > ground->Position().y + 3);
}
void ReceptorScript::SetChecker(bool valid)
{
    // Only the change from wrong to right sets the time. A repeated verdict would otherwise start
    // the frost again from the foot.
    if (valid && !m_IsValide) {
        frozenAt = Now();
        if (m_Firework) m_Firework->Play();
    }
    m_IsValide = valid;
    if (auto* body = m_Num ? m_Num->Animation() : nullptr) body->isCheering = valid;
    if (!valid) for (auto* effect : {m_FireworkLoop.get(), m_Firework.get()}) if (effect) effect->Stop();
    if (valid && !(m_FireworkLoop && m_FireworkLoop->IsPlaying())) SoundMgr::PlaySound("Sound/receptorOK", object().Position(), 0.4f);
    m_ClocheFreeze->Display(valid);
    // Sets the frost's scale at once, so that it doesn't appear for a moment at its previous
    // height.
    Frame();
}
void ReceptorScript::Reset()
{
    // Comes before the base class's reset, while m_Num can still be asked for its body.
    if (auto* body = m_Num ? m_Num->Animation() : nullptr) body->isCheering = false;
    ReceptorBase::Reset();
}
// What fills the bell counts, also if it came piece by piece
void ReceptorScript::LetPileGrow(BT_TetriBlock_Item& rod)
{
    auto& top = *rod.GetRoot();
    auto* put = RlEat::WhoStandsOn(top, 0.7f);
    // With 5 needed, a rod of 3 eats a 2 that stands on it but leaves another 3 alone.
    if (put && rod.GetFullValue() + put->GetFullValue() <= m_NeededNumb) RlEat::EatFromHead(top);
}
void ReceptorScript::Frame()                               // frost climbs from the foot
{
    constexpr float climbing = 0.3f;
    if (auto* rod = dynamic_cast<BT_TetriBlock_Item*>(m_Num.get()); rod && !m_IsValide) LetPileGrow(*rod);
    // Half the height is reached after 0.15 seconds. The lower limit keeps the scale above zero.
    if (m_IsValide) m_ClocheFreeze->object().SetLocalScale({1, std::clamp((Now() - frozenAt) / climbing, 0.01f, 1.0f), 1});
}
bool ReceptorScript::NumFitWithReceptor(const BT_Generic_Item* item) const { return ReceptorBase::NumFitWithReceptor(item) && item->m_TenPow == m_TenPow; }

// A rod of ten may be folded while one of these waits for the next power
static const bool tellsCreatures = (Neighbours::PowerIsWanted = [](int power) {
    int missing = 0;                                       // no more than the stands take: a ten can't be taken apart into ones again
    for (auto* stand : FindAll<ReceptorScript>()) if (stand->m_TenPow == power) missing += stand->m_NeededNumb;
    // Stands that are already filled count, and so do the rods in them. Stands for 5 and 3 with
    // free rods worth 6 leave 2 missing, so the power is still wanted.
    for (auto* rod : FindAll<BT_TetriBlock_Item>()) if (rod->m_TenPow == power && !rod->m_IsTaken) missing -= rod->GetWorth();
    return missing > 0;
}, true);

// Only a rod whose foot is on the plate counts, not one that leans on its side or stands on the ground beside it
static bool StandsOn(const Contact& c) { return c.other->WorldBounds().min.y > c.own->WorldBounds().max.y - 0.1f; }
// One that touches its neighbour's head on the way down stays a little too high: it stands in the bell all the same
bool ReceptorScript::StandsIn(const BT_TetriBlock_Item& rod) const
{
    auto at = rod.object().Position() - object().Position();
    // Half the value above the centre is the rod's top; taking off GetHeightDown gives the foot.
    // For a rod of 4 whose centre is 2.1 above the stand, with 4 to take off, the foot is 0.1 too
    // high, which is accepted.
    float above = at.y + float(rod.m_Value) / 2 - float(rod.GetHeightDown());
    return rod.m_Rigidbody && rod.m_Rigidbody->velocity.Length() < 0.5f && std::fabs(at.x) < 0.4f && above > -0.05f && above < 0.2f;
}
void ReceptorScript::HitLasts(const Contact& c)
{
    // Once a rod is chosen, contacts with other things neither replace it nor renew touchedAt.
    if (m_Num && !Holds(c)) return;
    if (!m_Num && c.otherBody && StandsOn(c)) m_Num = c.otherBody->object().Get<BT_TetriBlock_Item>();
    touchedAt = PhysicsNow();
    ComputeTest();
}
void ReceptorScript::PhysicsStep()
{
    constexpr float contactsEvery = 0.05f;
    auto draw = [&](BT_TetriBlock_Item& rod) {
        auto foot = rod.object().Position() - Vector3{0, float(rod.m_Value) / 2, 0};
        if (!rod.m_Rigidbody || rod.m_IsTaken || rod.IsHoldRecurs() || !NumFitWithReceptor(&rod)) return;
        auto missing = object().Position() - foot;         // it was let go before the stand, a little too low
        // Only an unlinked rod is lifted: a foot 0.8 too low goes up by 0.8, one 2 or more below
        // stays.
        if (missing.y > 0.05f && missing.y < 2 && std::fabs(missing.x) < 0.5f && !rod.m_TetriFrom && !rod.m_TetriTo) rod.object().Move({0, missing.y, 0});
        CatchAbove(object().Position(), *rod.m_Rigidbody, foot);
    };
    if (auto* rod = dynamic_cast<BT_TetriBlock_Item*>(m_Num.get())) {
        draw(*rod);
        // The rod is dropped when a finger holds it, or when its last contact is over 0.05 seconds
        // old and it no longer stands in the bell.
        if (rod->IsHoldRecurs() || (PhysicsNow() > touchedAt + contactsEvery && !StandsIn(*rod))) Reset(); else ComputeTest();
        return;
    }
    for (auto* rod : WorldContent::All<BT_TetriBlock_Item>()) {
        draw(*rod);
        // Finds a rod that stands in the bell without touching the plate. The first match is kept.
        if (!m_Num && !rod->m_IsTaken && !rod->m_TetriFrom && !rod->IsHoldRecurs() && NumFitWithReceptor(rod) && StandsIn(*rod)) m_Num = rod;
    }
    ComputeTest();
}
void ReceptorScript::HitEnded(const Contact& c)
{
    auto* rod = dynamic_cast<BT_TetriBlock_Item*>(m_Num.get());
    // The end of a contact with something else doesn't disturb the chosen rod.
    if (!m_Num || (Holds(c) && !(rod && StandsIn(*rod)))) Reset();
}

DESCRIBE(ReceptorRod_Cloche, Component) { FIELDS(m_Cloche_Up, m_Cloche_Mid, m_Cloche_Down, m_TileMid) }
DESCRIBE(Receptor_Panneau, Component) { FIELDS(m_TextMesh) }
DESCRIBE(ReceptorScript, ReceptorBase)
{
    FIELDS(m_ClocheFreeze, m_FireworkLoop, m_Firework, m_PanneauTxt, m_Cloche, m_Head, m_Speaker, m_Fire, m_LNumsMat, m_ClocheMat, m_Cord)
}
}
