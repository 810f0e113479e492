/*
 * Opens a gate that lets somebody through after a long press and then runs the stored action. Open
 * stores the action and wires the touches, Frame shows or hides the gate and watches the time, and
 * Reset closes it. Lifting the finger too early closes the gate as well, so it has to be opened
 * again for another try.
 */
#include "menus/gate/AgeGatePopUp.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Renderer.h"

namespace Veltrix::Duvorov::AgeGate::Scripts {
RESETS(AgeGatePopUp::Instance)

void AgeGatePopUp::Open(PassThroughAction action, const std::string&)
{
    m_Action = std::move(action);
    m_IsOpen = true;
    if (!m_Tch) return;
    // Assigned, not added, so that opening it repeatedly doesn't pile up handlers.
    m_Tch->m_TouchUp = [this] { TouchUp(); };
    m_Tch->m_TouchDown = [this] { TouchDown(); };
}
void AgeGatePopUp::TouchDown() { if (m_StartInputTime == 0) m_StartInputTime = RealNow(); }
void AgeGatePopUp::Reset()
{
    m_IsOpen = false;
    m_StartInputTime = 0;
    ClearAction();
}
void AgeGatePopUp::Frame()
{
    if (auto* area = object().Get<Collider>()) area->SetOn(m_IsOpen);
    for (auto* drawn : object().AllBelow<Renderer>()) drawn->SetOn(m_IsOpen);
    if (m_StartInputTime == 0 || RealNow() - m_StartInputTime <= m_InputDuration) return;
    // Has to come before Reset, which forgets the action. InvokeAction runs a copy, so the action
    // may reset the gate itself.
    InvokeAction();
    Reset();
}
DESCRIBE(AgeGatePopUp, Component) { FIELDS(m_Tch) }

void AgeGateLocker::Frame()
{
    Touchable::Frame();
    if (auto* sheet = object().Get<Collider>()) sheet->SetOn(m_AgeGate && m_AgeGate->IsOpened());
}
void AgeGateLocker::OnTouchUp()
{
    Touchable::OnTouchUp();
    if (m_AgeGate) m_AgeGate->Reset();
}
DESCRIBE(AgeGateLocker, Touchable) { FIELDS(m_AgeGate) }
}
