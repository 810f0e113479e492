/*
 * Two displays that follow what a pipe is set to give. One shows the face for the current number
 * each frame and folds it flat when the created object leaves its trigger; the other writes the
 * number on a tinted disc, and works only when the value has changed.
 */
#include "sandbox/toolbox/PipeDisplays.h"
#include "creatures/animation/SWF_Animation.h"
#include "foundation/actions/Sequences.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
// Faces count from 1: SetHead(3) shows m_LHeads[2] and hides the others, while 0 matches none and
// hides them all.
void ToolBoxBlocInfo::SetHead(int n) { for (size_t i = 0; i < m_LHeads.size(); ++i) if (m_LHeads[i]) m_LHeads[i]->SetActive(n == int(i) + 1); }
void ToolBoxBlocInfo::UnActiveHead() { SetHead(0); }
SceneObject* ToolBoxBlocInfo::GetCurrentHead() const
{
    for (auto& head : m_LHeads) if (head && head->IsActive()) return head.get();
    return nullptr;
}
void ToolBoxBlocInfo::Frame()
{
    m_ActMgr.Update();
    // A value of 0 leaves the last face up, so that ComputeHeadAction still finds one to fold.
    if (m_Warp && m_Warp->GetCurrentValue() != 0) SetHead(m_Warp->GetCurrentValue());
}
void ToolBoxBlocInfo::TriggerEnded(const Contact& c)
{
    auto* created = m_Warp ? m_Warp->GetNumCreated() : nullptr;
    // While an action runs, another exit starts no second fold.
    if (created && c.otherBody && &c.otherBody->object() == &created->object() && m_ActMgr.GetNbAction() == 0) ComputeHeadAction();
}
void ToolBoxBlocInfo::ComputeHeadAction()
{
    Ref<SceneObject> head = GetCurrentHead();
    if (!head) return;
    auto fold = Tween(InterpolateFct::Equations::Linear, 1, 0, 0.15f, [head](float y) { if (head) head->SetLocalScale({1, y, 1}); });
    m_ActMgr.Add(InOrder({fold, Then([this, head] {
        // The same object serves again for this number, so its height must come back.
        if (head) head->SetLocalScale({1, 1, 1});
        UnActiveHead();
    })}));
}
void ToolboxOsmoseInfo::Frame()
{
    if (!m_BtW || m_BtW->GetCurrentValue() == m_Value) return;
    m_Value = m_BtW->GetCurrentValue();
    m_Render->SetOn(m_Value != 0);
    m_Text->SetOn(m_Value != 0);
    if (m_Value == 0) return;
    m_Text->text = std::to_string(m_Value);
    m_Render->OwnMaterial().tint = SWF_Ball::getColor(m_Value);
}
DESCRIBE(ToolBoxBlocInfo, Component) { FIELDS(m_Warp, m_LHeads) }
DESCRIBE(ToolboxOsmoseInfo, Component) { FIELDS(m_BtW, m_Render, m_Text) }
}
