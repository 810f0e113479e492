/*
 * Judges the creature held in a goal and turns the goal into a record and back. ComputeTest calls
 * TestNumInPlace only when the worth has changed; that stores the worth, rejects what does not fit
 * and hands the verdict to SetChecker. Reset forgets creature and worth together, so the next one
 * is tested afresh. Nothing here puts a creature into m_Num: the derived holder does that.
 */
#include "sandbox/receptors/ReceptorBase.h"
#include "creatures/items/BT_Ball_Item.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "engine/base/Random.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov::Core::Furniture::Receptor {
bool ReceptorBase::CanConfig(const IConfig* config) const { return dynamic_cast<const ReceptorConfig*>(config); }
void ReceptorBase::Configure(const std::shared_ptr<IConfig>& config)
{
    auto record = std::dynamic_pointer_cast<ReceptorConfig>(config);
    if (!record) return;
    object().SetPosition(record->Position);
    m_NeededNumb = record->NeededNumb;
    m_TenPow = record->TenPow;
    m_ShowShadow = record->ShowShadow;
    m_ShowNumber = record->ShowNumber;
    m_ShowHead = record->ShowHead;
    m_ShowSpeaker = record->ShowSpeaker;
    m_Group = record->Group;
    m_RcptType = record->RType;
    if (auto* root = Find(record->RootObject.value_or(""))) object().SetParent(root);
    // Has to come last, because derived holders build their look from the fields just filled, such
    // as the number on a label.
    ComputeConfiguration();
}
std::shared_ptr<IConfig> ReceptorBase::GetConfig() const
{
    auto record = std::make_shared<ReceptorConfig>();
    // No parent gives an empty name, which replaces the record's default of "World".
    record->RootObject = object().Parent() ? object().Parent()->Name() : "";
    record->Position = object().Position();
    record->NeededNumb = m_NeededNumb;
    record->TenPow = m_TenPow;
    record->ShowShadow = m_ShowShadow;
    record->ShowNumber = m_ShowNumber;
    record->ShowHead = m_ShowHead;
    record->ShowSpeaker = m_ShowSpeaker;
    record->Group = m_Group;
    record->RType = m_RcptType;
    return record;
}

// ---- the verdict -----------------------------------------------------------------------------------------
void ReceptorBase::ComputeTest() { if (m_Num && m_Num->GetFullValue() != m_CurrentValue) TestNumInPlace(*m_Num); }
void ReceptorBase::TestNumInPlace(BT_Generic_Item& item)
{
    // Stored before the rejection, so that a creature still in contact is not rejected again until
    // its worth changes.
    m_CurrentValue = item.GetFullValue();
    bool fits = NumFitWithReceptor(&item);
    if (!fits) Reject(item);
    // Fitting and being right are two things. With 5 needed, a fitting creature of worth 3 is not
    // rejected, but the verdict is false.
    SetChecker(fits && m_CurrentValue == m_NeededNumb);
}
void ReceptorBase::Reject(BT_Generic_Item& item)
{
    if (auto* body = item.object().Get<Body>()) {
        if (body->kinematic) item.EndTimedKinematic();     // it may have come to rest already
        // Given a random number from 0 to 1 and the default force, the sideways speed lies between
        // -0.5 and 0.5 and the upward one is 1.
        body->velocity = {(Random::Shared().Float() - 0.5f) * m_RejectForce.x, m_RejectForce.y};
    }
    item.fx();
    SoundMgr::PlaySound("Sound/splop", object().Position(), 0.4f);
}
bool ReceptorBase::NumFitWithReceptor(const BT_Generic_Item* item) const
{
    // Only the kind counts here, not the worth. A null item fits neither kind.
    return m_RcptType == ReceptorType::ROD ? dynamic_cast<const BT_TetriBlock_Item*>(item) != nullptr : dynamic_cast<const BT_Ball_Item*>(item) != nullptr;
}
void ReceptorBase::Reset()
{
    m_Num = nullptr;
    m_CurrentValue = 0;
    SetChecker(false);
}
bool ReceptorBase::Holds(const Contact& c) const
{
    auto* item = c.otherBody ? c.otherBody->object().Get<BT_Generic_Item>() : nullptr;
    // Compares the item itself, not its worth; an empty holder or a contact without a body gives
    // false.
    return item && item == m_Num.get();
}

DESCRIBE(ReceptorConfig, IConfig) { FIELDS(PrefabName, RootObject, Position, NeededNumb, TenPow, ShowShadow, ShowNumber, ShowHead, ShowSpeaker, Group, RType) }
DESCRIBE(ReceptorBase, Component, IConfigurable)
{
    FIELDS(m_NeededNumb, m_TenPow, m_ShowShadow, m_ShowNumber, m_ShowHead, m_ShowSpeaker, m_Group, m_RcptType, m_RejectForce)
}
}
