#include "levels/tutorials/TutoOneEatOne.h"
#include "creatures/animation/SWF_Animation.h"
#include "creatures/rules/RlEat.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Tweens.h"
#include "sandbox/devices/HandOver.h"

namespace Veltrix::Duvorov::Core::Tuto {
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
    m_ActMgr.Add(Tween(InterpolateFct::Equations::ElasticEaseInOut, 0, 1, 0.5f, [this](float v) { object().SetLocalScale({v, v, 1}); }));
}
void TutoOneEatOne::Frame()
{
    m_ActMgr.Update();
    if (!m_BloclOne || m_BloclOne->m_Value != 1) return Destroy(&object());
    HandOver::Drop(*m_BloclOne);                           // without its rules nothing would put it down
    if (m_BloclOne->m_RlMgr) m_BloclOne->m_RlMgr->RemoveRule<RlDragNDrop>();
    if (auto* body = m_BloclOne->Animation()) body->isOpeningMouth = true;
    StayInView();
    RlEat::EatFromHead(*m_BloclOne);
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
