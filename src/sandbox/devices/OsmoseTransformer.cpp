/*
 * Adds up the rods that stand in the pockets and replaces them by balls that show the sum. Each
 * pocket keeps one fitting rod, found through its trigger, and draws it to its middle. A press on
 * the button builds one chain of actions: the rods rise and shrink side by side, are destroyed,
 * and then the balls are made. m_IsTaken on a rod keeps the triggers away from it during that
 * time.
 */
#include "sandbox/devices/OsmoseTransformer.h"
#include "creatures/NumFactory.h"
#include "engine/base/Random.h"
#include "foundation/actions/Tweens.h"
#include "sandbox/devices/HandOver.h"

namespace Veltrix::Duvorov::Core::Furniture {
using enum InterpolateFct::Equations;
constexpr float Height = 5, Duration = 0.5f;               // to which the rods rise, and how long each of two steps takes

// ---- a pocket -------------------------------------------------------------------------------------------------------
bool OsmoseTrSlot::Fit(const BT_TetriBlock_Item& rod) const { return rod.m_TenPow == m_TenPow && rod.GetRoot()->GetItmRecursivlyDOWN().size() == 1; }
void OsmoseTrSlot::Reject(BT_TetriBlock_Item& rod) const
{
    // Thrown upwards with a random push to the left or right, so that it does not settle in the
    // wrong pocket.
    if (auto* body = rod.object().Get<Body>()) body->AddForce({float(Random::Shared().Int(-100, 100)), 50});
}
void OsmoseTrSlot::Reset()
{
    // The rod gets its freedom back before the pocket forgets it.
    if (m_Nums) m_Nums->m_AllowOnlyMove = false;
    m_Nums = nullptr;
}
// Only the solid box tells where a rod stands: its touch area reaches into the next pocket
static BT_TetriBlock_Item* RodThatStandsThere(const Contact& c)
{
    auto* rod = c.object().Get<BT_TetriBlock_Item>();
    return rod && c.other == rod->m_ColliderPhysic.get() ? rod : nullptr;
}
void OsmoseTrSlot::TriggerLasts(const Contact& c)
{
    auto* rod = RodThatStandsThere(c);
    // A rod in the hand is left to the finger, and one that rises in the machine counts as
    // merging, so the pocket does not pull at it.
    if (!rod || rod->IsHoldRecurs() || HandOver::IsMerging(*rod)) return;
    // A fifth of the remaining distance at each contact: 1 away moves 0.2, then 0.16.
    if (rod == m_Nums.get()) return rod->object().Move({(object().Position().x - rod->object().Position().x) * 0.2f, 0, 0});       // it slips into the pocket
    if (m_Nums) return;
    if (!Fit(*rod)) return Reject(*rod);
    m_Nums = rod;
    rod->m_AllowOnlyMove = true;
}
// A rod that rises out of the pocket is taken already and does not empty it here; the last step of
// Rise does.
void OsmoseTrSlot::TriggerEnded(const Contact& c) { if (auto* rod = RodThatStandsThere(c); rod && rod == m_Nums.get() && !rod->m_IsTaken) Reset(); }

// ---- the press --------------------------------------------------------------------------------------------------------
void BT_OsmoseTr::Start() { m_Tch->m_ClickedUp += [this] { if (m_OsTr) m_OsTr->ComputeTransform(); }; }
// While the actions run the pockets still hold their rods, so a second press would count them
// again.
void OsmoseTransformer::ComputeTransform() { if (m_ActMgr.GetNbAction() == 0) m_ActMgr.Add(ComputeTransformAction()); }
Action OsmoseTransformer::ComputeTransformAction()
{
    int total = 0;
    auto together = std::make_shared<ActionParallel>();
    for (auto& slot : m_LSlot) {
        auto* rod = slot->Nums();
        if (!rod) continue;
        // The sum is fixed at the press, as the rods are gone by the time MakeBalls needs it.
        total += rod->GetWorth();
        rod->m_IsTaken = true;                             // nobody merges, cuts or counts it any more
        together->AddAction(Rise(*slot));
    }
    auto series = std::make_shared<ActionSerie>();
    series->AddAction(together);
    series->AddAction(ActionDelegate::AtStart([=, this] { MakeBalls(total); }));
    return series;
}
Action OsmoseTransformer::Rise(OsmoseTrSlot& slot) const
{
    Ref<BT_TetriBlock_Item> rod = slot.m_Nums;
    Ref<OsmoseTrSlot> from = &slot;
    auto at = rod->object().Position(), size = rod->object().LocalScale();
    float top = object().Position().y + Height;
    auto series = std::make_shared<ActionSerie>();
    series->AddAction(ActionDelegate::AtStart([rod] { if (rod) rod->SetKinematic(); }));
    series->AddAction(Tween(CubicEaseIn, at.XY(), Vector2{at.x, top}, Duration, [rod](Vector2 p) { if (rod) rod->object().SetPosition(WithZ(p, 0)); }));
    // Divided by the value in both directions: a rod of 4 ends at a quarter of its width and
    // height.
    series->AddAction(Tween(BounceEaseOut, size.XY(), size.XY() / float(rod->m_Value), Duration, [rod, deep = size.z](Vector2 s) { if (rod) rod->object().SetLocalScale(WithZ(s, deep)); }));
    series->AddAction(ActionDelegate::AtStart([rod, from] {
        if (rod) rod->DestroyAllChain();
        if (from) from->Reset();
    }));
    return series;
}
// Each digit over the pocket of its power
void OsmoseTransformer::MakeBalls(int total) const
{
    // With empty pockets the press makes nothing.
    if (total == 0) return;
    auto at = object().Position();
    int digits = int(std::to_string(total).size());
    auto* made = NumFactory::Instance().Create(total, NumType::BALL, {m_LSlot[0]->object().Position().x - float(digits - 1), at.y + Height, 0}, false);
    auto balls = made->GetGenericRoot()->GetItmRecursivlyUP();
    for (size_t i = 0; i < balls.size(); ++i) {
        // The first ball goes to the highest pocket: of the three balls of 123, ball 0 goes to
        // pocket 2 and ball 2 to pocket 0. A digit beyond the last pocket stays where it was
        // created.
        size_t slot = balls.size() - 1 - i;
        auto place = balls[i]->TemplateObject().Position();
        if (slot < m_LSlot.size()) balls[i]->TemplateObject().SetPosition({m_LSlot[slot]->object().Position().x, place.y, place.z});
    }
}
DESCRIBE(OsmoseTrSlot, Component) { FIELDS(m_TenPow) }
DESCRIBE(OsmoseTransformer, Component) { FIELDS(m_LSlot) }
DESCRIBE(BT_OsmoseTr, Component) { FIELDS(m_Tch, m_OsTr) }
}
