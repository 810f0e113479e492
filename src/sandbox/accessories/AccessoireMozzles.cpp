/*
 * Lets a thing be dropped onto a creature and worn by it. While it is dragged, TriggerLasts and
 * TriggerEnded keep track of who is below in m_Num, and letting go either sticks it there or drops
 * it. LateFrame then carries it along with its wearer; when the wearer is gone, the thing falls
 * with its feelers on until it meets an item, which becomes the new wearer, or the ground, which
 * ends the search.
 */
#include "sandbox/accessories/AccessoireMozzles.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Furniture::Accessoire {
// ---- who may wear it ----------------------------------------------------------------------------------------
bool AccessoireMozzles::NumIsValid(const BT_Generic_Item& item) const
{
    // An empty list lets all kinds through, and the size counts for BLOC alone. Both limits are
    // inclusive: with 2 and 5, a rod of 5 fits and one of 6 doesn't.
    if (!m_LTypeCompatibilites.empty() && !std::ranges::count(m_LTypeCompatibilites, item.m_NumType)) return false;
    if (item.m_NumType != NumType::BLOC) return true;
    return (m_MinSize < 1 || item.m_Value >= m_MinSize) && (m_MaxSize < 1 || item.m_Value <= m_MaxSize);
}
Vector3 AccessoireMozzles::ComputeOffset(const BT_Generic_Item& item, Vector3 position) const
{
    if (item.m_NumType != NumType::BLOC) return {};
    // Snaps to the middle of a unit, counted down from the top. For a rod of 4 at height 10 the
    // top is 12; a drop at 10.7 gives floor(-1.3) = -2 and an offset of -2 + 0.5 + 2 = 0.5, the
    // second unit. Drops above or below the rod are clamped to its end units.
    float value = float(item.m_Value), fromTop = std::floor(position.y - (item.object().Position().y + value / 2));
    return {0, std::clamp(fromTop, -value, -1.0f) + 0.5f + value / 2, 0};
}

// Templates name one feeler; it lies on the solid boxes
void AccessoireMozzles::Created()
{
    if (m_LGroundCollider.empty()) for (auto* box : object().GetAll<Collider>()) if (!box->trigger) m_LGroundCollider.emplace_back(box);
    AccessoireBase::Created();
}

// ---- dragged and let go -------------------------------------------------------------------------------------
void AccessoireMozzles::Init()
{
    // Takes the place of the base's reactions. It waits for the drag, not the touch, so that a tap
    // doesn't pull the thing off its wearer.
    m_DgbItm->m_DraggedStart += [this] { StartDrag(); };
    m_DgbItm->m_TouchUp += [this] {
        if (m_EnableStick && m_Num) return StickToNums(*m_Num);
        if (m_Sticked) return;                             // a tap leaves it where it is
        Drop();
        object().Get<Body>()->velocity = Dragable_Item::ThrowSpeed(m_InertiaCalculator);
    };
}
void AccessoireMozzles::SetGround(bool on) { for (auto& collider : m_LGroundCollider) if (collider) collider->SetOn(on); }
void AccessoireMozzles::StartDrag()
{
    SetGround(false);
    m_Renders->SetLocalPosition({});
    m_Num = nullptr;
    // Turns the feelers on, without which TriggerLasts would find no wearer during the drag.
    SetPhysics(true, true);
    m_Sticked = m_EnableStick = m_IsSticking = false;
}
void AccessoireMozzles::StickToNums(BT_Generic_Item& item)
{
    m_Sticked = true;
    m_IsSticking = false;
    m_Num = &item;
    SetPhysics(true, false);
    m_OffsetStick = ComputeOffset(item, object().Position());
    m_Renders->SetLocalPosition({});
    SetGround(false);
}
void AccessoireMozzles::Drop()
{
    SetGround(true);
    m_Renders->SetLocalPosition({0, 0, -2});
    m_Num = nullptr;
    SetPhysics(false, false);
    m_Sticked = m_EnableStick = false;
}

// ---- worn ---------------------------------------------------------------------------------------------------
void AccessoireMozzles::LateFrame()
{
    Stick();
    // This state arises when the wearer is gone, and also after Configure_LL, which restores the
    // flag but no wearer. Drop has to come first, since it turns off the feelers that SetStiking
    // turns on again.
    if (m_Num || !m_Sticked) return;
    Drop();
    SetStiking();
}
void AccessoireMozzles::Stick()
{
    if (!m_Num || !m_Sticked || m_DgbItm->IsHold()) return;
    m_StickPosition = m_Num->object().Position();
    object().SetPosition(m_StickPosition + m_OffsetStick);
}
void AccessoireMozzles::SetStiking()
{
    m_IsSticking = true;
    for (auto& feeler : m_LCollider) if (feeler) feeler->SetOn(true);
}
void AccessoireMozzles::TriggerLasts(const Contact& c)
{
    auto* item = c.object().Get<BT_Generic_Item>();
    if (!item || item->m_IsTaken) return;
    if (m_DgbItm->IsHold()) {
        if (m_Sticked) return;                             // pressed, not yet dragged
        m_Num = item;
        m_EnableStick = NumIsValid(*item);
    } else if (m_IsSticking && !m_Num) {
        m_EnableStick = NumIsValid(*item);
        StickToNums(*item);
    }
}
void AccessoireMozzles::TriggerEnded(const Contact& c)
{
    // Another item may have taken over m_Num meanwhile, so it is cleared just for the one that
    // leaves.
    if (m_DgbItm->IsHold() && !m_Sticked && m_Num && m_Num.get() == c.object().Get<BT_Generic_Item>()) m_Num = nullptr;
}
void AccessoireMozzles::HitLasts(const Contact& c)
{
    if (!m_IsSticking || c.object().Tag() != "GroundCollider") return;
    Drop();
    m_IsSticking = false;
}

// ---- records ------------------------------------------------------------------------------------------------
bool AccessoireMozzles::CanConfig_LL(const IConfig* config) const { return dynamic_cast<const AccessoireMozzlesConfig*>(config); }
void AccessoireMozzles::Configure_LL(const std::shared_ptr<IConfig>& config)
{
    AccessoireBase::Configure_LL(config);
    if (auto record = std::dynamic_pointer_cast<AccessoireMozzlesConfig>(config)) m_Sticked = record->Sticked;
}
std::shared_ptr<IConfig> AccessoireMozzles::GetConfig_LL() const
{
    auto record = std::make_shared<AccessoireMozzlesConfig>();
    Describe(*record);
    record->Sticked = m_Sticked;
    return record;
}
DESCRIBE(AccessoireMozzlesConfig, AccessoireBaseConfig) { FIELDS(Sticked) }
DESCRIBE(AccessoireMozzles, AccessoireBase) { FIELDS(m_MinSize, m_MaxSize, m_LTypeCompatibilites, m_LGroundCollider) }
}
