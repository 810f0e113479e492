/*
 * Scrolls the camera sideways by whole screens when an arrow is touched. Both arrows share the
 * counts of opened screens and the present screen; from these UpdateShowArrow decides whether an
 * arrow is seen, and SetMinAndMaxPosition moves the two limits outwards. Created has to find the
 * limits and note their starting places first.
 */
#include "modes/preschool/view/BT_ArrowCamera.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Tweens.h"
#include "foundation/scene/SceneObjectExtension.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
using VectorExtensions::SetX;
RESETS(BT_ArrowCamera::m_DorazoZcreenOnRight)
RESETS(BT_ArrowCamera::m_DorazoZcreenOnLeft)
RESETS(BT_ArrowCamera::m_CurrentScreenPos)
RESETS(BT_ArrowCamera::m_MinStartingPos)
RESETS(BT_ArrowCamera::m_MaxStartingPos)
RESETS(BT_ArrowCamera::m_MinGO)
RESETS(BT_ArrowCamera::m_MaxGO)
constexpr float scrollSeconds = 0.7f;

void BT_ArrowCamera::Created()
{
    m_ActionMgr.Start();
    m_MinGO = Find("Min");
    m_MaxGO = Find("Max");
    if (!m_MinGO) Log::Info("Object not found : Min");
    if (m_MinGO) m_MinStartingPos = m_MinGO->LocalPosition().x;
    if (m_MaxGO) m_MaxStartingPos = m_MaxGO->LocalPosition().x;
}
void BT_ArrowCamera::Frame()
{
    Touchable::Frame();
    m_ActionMgr.Update();
    UpdateShowArrow();
}
void BT_ArrowCamera::UpdateShowArrow()
{
    // With 2 screens opened on the right, the right arrow is seen at 0 and 1 but not at 2.
    bool shown = m_IsRightArrow ? m_CurrentScreenPos < m_DorazoZcreenOnRight : -m_DorazoZcreenOnLeft < m_CurrentScreenPos;
    if (auto* drawn = object().Below<Renderer>()) drawn->SetOn(shown);
    if (auto* touched = object().Get<Collider>()) touched->SetOn(shown);
}
void BT_ArrowCamera::OnTouchDown()
{
    Touchable::OnTouchDown();
    auto* camera = Camera::Main();
    // While this arrow's scroll runs, a further touch is dropped: it would start from halfway and
    // end between two screens.
    if (!camera || (m_TimeOfLastAction > 0 && Now() - m_TimeOfLastAction < scrollSeconds)) return;
    m_TimeOfLastAction = Now();
    float from = camera->object().LocalPosition().x;
    m_ActionMgr.Add(Tween(InterpolateFct::Equations::CubicEaseInOut, from, from + ComputeScreenDecal(m_IsRightArrow), scrollSeconds, [view = Ref(&camera->object())](float x) {
        if (view) view->SetLocalPosition(SetX(view->LocalPosition(), x));
    }));
    // Counted at once, not when the scroll ends, so the arrows already follow the new screen.
    m_CurrentScreenPos += m_IsRightArrow ? 1 : -1;
}

float BT_ArrowCamera::ComputeScreenDecal(bool right) { return ComputeCamPos(right ? 1 : -1); }
float BT_ArrowCamera::ComputeCamPos(int index)
{
    auto* camera = Camera::Main();
    return camera ? camera->Width() * float(index) : 0;
}
void BT_ArrowCamera::OpenOneScreen(bool right)
{
    ++(right ? m_DorazoZcreenOnRight : m_DorazoZcreenOnLeft);
    SetMinAndMaxPosition();
}
void BT_ArrowCamera::SetMinAndMaxPosition()
{
    // Reckoned from the starting place, so repeated calls don't add up.
    if (m_MinGO) m_MinGO->SetLocalPosition(SetX(m_MinGO->LocalPosition(), m_MinStartingPos + ComputeCamPos(-m_DorazoZcreenOnLeft)));
    if (m_MaxGO) m_MaxGO->SetLocalPosition(SetX(m_MaxGO->LocalPosition(), m_MaxStartingPos + ComputeCamPos(m_DorazoZcreenOnRight)));
}
DESCRIBE(BT_ArrowCamera, Touchable) { FIELDS(m_IsRightArrow) }
}
