#include "levels/tutorials/TutoOneEatOne.h"
#include "creatures/animation/SWF_Animation.h"
#include "creatures/rules/RlEat.h"
#include "creatures/world/WorldContent.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Tweens.h"

namespace Veltrix::Duvorov::Core::Tuto {
BT_TetriBlock_Item* TutoOneEatOne::WhoStandsOn(const BT_TetriBlock_Item& rod, float above)
{
    auto head = rod.object().Position().XY() + Vector2{0, float(rod.m_Value) / 2};
    for (auto* other : WorldContent::All<BT_TetriBlock_Item>()) {
        if (other == &rod || other->m_IsTaken || other->m_TetriFrom || other->IsHoldRecurs()) continue;
        auto foot = other->object().Position().XY() + Vector2{0, float(other->m_Value) / 2 - float(other->GetHeightDown())};
        if (std::fabs(foot.x - head.x) < 0.8f && foot.y > head.y - 0.15f && foot.y < head.y + above) return other;
    }
    return nullptr;
}
void TutoOneEatOne::EatFromHead(BT_TetriBlock_Item& eater)
{
    constexpr float justNow = 2, overIt = 0.7f;            // a small hand lets go before it is there, and still moves
    auto* put = eater.m_IsTaken || eater.m_TetriFrom || eater.m_AllowOnlyMove || !RlEat::canEat(&eater) ? nullptr : WhoStandsOn(eater, overIt);
    auto* eat = put && put->m_RlMgr ? put->m_RlMgr->GetRule<RlEat>() : nullptr;
    if (!eat || !put->m_Draged || Now() > put->TouchUpTime + justNow || put->m_TenPow != eater.m_TenPow) return;
    eat->m_Selected = &eater;
    eat->TouchUp();
}
void TutoOneEatOne::SetNum(BT_TetriBlock_Item* rod)
{
    m_BloclOne = rod;
    object().SetParent(&rod->object(), SceneObject::Keep::Local);
    object().SetLocalPosition({1, 1, 0});
    object().SetLocalScale({});
}
void TutoOneEatOne::Start()
{
    Instance = this;
    m_ActMgr.Start();
    for (auto* rod : FindAll<BT_TetriBlock_Item>()) if (!m_BloclOne && !rod->m_IsTaken && rod->GetFullValue() == 1) SetNum(rod);
    auto grow = std::make_shared<ActionInterpolate>(InterpolateFct::Equations::ElasticEaseInOut, 0, 1, 0.5f);
    auto* value = grow.get();
    grow->m_UpdateValue += [this, value] { object().SetLocalScale({value->GetValue(), value->GetValue(), 1}); };
    m_ActMgr.Add(grow);
}
void TutoOneEatOne::Frame()
{
    m_ActMgr.Update();
    if (!m_BloclOne || m_BloclOne->m_Value != 1) return Destroy(&object());
    if (m_BloclOne->m_RlMgr) m_BloclOne->m_RlMgr->RemoveRule<RlDragNDrop>();
    if (auto* body = m_BloclOne->Animation()) body->isOpeningMouth = true;
    StayInView();
    EatFromHead(*m_BloclOne);
}
void TutoOneEatOne::StayInView()                           // near the right edge it thinks to the left
{
    constexpr float width = 1.7f;                          // of the thought, from the middle of its rod
    auto* camera = Camera::Main();
    float x = m_BloclOne->object().Position().x, way = camera && x + width > camera->object().Position().x + camera->Width() / 2 ? -1 : 1;
    object().SetLocalPosition({way, 1, 0});
    for (auto* drawn : object().Children()) drawn->SetLocalScale({way, 1, 1});
}
void TutoOneEatOne::Destroyed() { if (m_BloclOne && !m_BloclOne->m_IsTaken) m_BloclOne->CompleteRules(); }
DESCRIBE(TutoOneEatOne, Props) { START_ORDER(1) }          // after the rods, which get their rules in their start
}
