/*
 * Moves small things in a level and gives them sound. Touches and triggers start an animation or a
 * sound, while frame callbacks move the dragon and the head. The head finds its target first, then
 * its angle, and carries that angle into the next frame.
 */
#include "levels/GameDesign.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "foundation/sound/SoundMgr.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::GameDesign {
void DragonIdleAnim::LateFrame() { object().SetLocalPosition(object().LocalPosition() + Vector3{0, Amplitude * std::sin(Now() * frequence), 0}); }
void Ventilateur::Init()
{
    AccessoireMozzles::Init();
    m_DgbItm->m_ClickedUp += [this] { if (anim) anim->Trigger("Toggle"); };
}
void AccessoireEpee::TriggerBegan(const Contact& c)
{
    auto* other = c.object().Get<AccessoireEpee>();
    if (m_Sticked && other && other->m_Sticked && other->m_Inverted != m_Inverted) SoundMgr::PlaySoundOnCam("Sound/Sword" + std::to_string(Random::Shared().Int(2, 6)), 0.4f);
}
void YeahaTrigger::TriggerBegan(const Contact& c)
{
    auto& rod = c.object();
    auto* body = rod.Get<BT_TetriBlock_Item>() ? rod.Get<Body>() : nullptr;
    if (!body) return;
    // Asked before the entry is added: a rod with three colliders gets three entries but one
    // sound, and is new again only after three exits.
    bool isNew = !std::ranges::count(inside, &rod, &Ref<SceneObject>::get);
    inside.emplace_back(&rod);
    if (isNew && body->velocity.y > 0) SoundMgr::PlaySoundOnCam(Random::Shared().Float() > 0.75f ? "Sound/yehah" : "Sound/cartoonfall", 0.4f);
}
void YeahaTrigger::TriggerEnded(const Contact& c)
{
    std::erase(inside, nullptr);
    if (auto one = std::ranges::find(inside, &c.object(), &Ref<SceneObject>::get); one != inside.end()) inside.erase(one);
}

// ---- the head -------------------------------------------------------------------------------------------------------
void HeadOrientation::LateFrame()
{
    ComputeTarget();
    ComputeOrientation();
}
void HeadOrientation::ComputeTarget()
{
    auto* item = m_TchRt ? m_TchRt->GetTouchableAs<BT_Generic_Item>() : nullptr;
    m_Target = item ? item->object().Position() : Vector3{};
}
void HeadOrientation::ComputeOrientation()
{
    v = m_Target - object().Position();
    // std::clamp needs an upper bound that is not below the lower one, so a max under min fixes
    // the angle at min.
    float wanted = std::clamp(std::atan2(v.y, v.x) * ToDegrees, min, std::max(min, max));
    // With smoothCoeff 10 a tenth of the way is made per frame: from 0 towards 25 that gives 2.5,
    // then 4.75. A zero target stands for none and leads back to 0.
    float goal = m_Target == Vector3{} ? 0 : offset + wanted, angle = (goal + last * (smoothCoeff - 1)) / smoothCoeff;
    if (m_Animator && (m_Animator->GetBool("BoucheOuverte") || m_Animator->GetBool("Avaler") || m_Animator->IsIn("Beurk"))) object().SetAngle(angle);
    // Kept even while the mouth is idle, so the head takes up the smoothed angle when it next
    // turns.
    last = angle;
}
DESCRIBE(DragonIdleAnim, Component) { FIELDS(Amplitude, frequence) }
DESCRIBE(Ventilateur, AccessoireMozzles) { FIELDS(anim) }
DESCRIBE(AccessoireEpee, AccessoireMozzles) {}
DESCRIBE(YeahaTrigger, Component) {}
DESCRIBE(Mood, Component) { FIELDS(Pluie) }
DESCRIBE(HeadOrientation, Component) { FIELDS(m_TchRt, offset, min, max, smoothCoeff) }
DESCRIBE(WarpParticlecontroller, Component) {}
}
