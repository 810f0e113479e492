/*
 * Turns calls for one pressed element into callbacks and keeps the state between them. Touch-down
 * clears the drag flag, a drag raises it, and touch-up reads it to tell a click from a drag.
 * Touch-over raises the hold flag and touch-up lowers it.
 */
#include "foundation/touch/Touchable.h"
#include "engine/base/Format.h"
#include "engine/drawing/Text.h"
#include "foundation/touch/TouchManager.h"
#include <algorithm>

namespace Veltrix::Duvorov {
void Touchable::OnTouchDown()
{
    m_Draged = false;
    m_TouchDown();
}
void Touchable::OnTouchUp()
{
    m_TouchUp();
    // The click comes after m_TouchUp, and both run before the hold flag falls below.
    if (!m_Draged) m_ClickedUp();
    m_IsHold = false;
}
void Touchable::OnDrag()
{
    if (!m_Draged) m_DraggedStart();
    m_Draged = true;
    m_Dragged();
}
void Touchable::OnStationnary() { m_Staionnary(); }
void Touchable::OnTouchOver()
{
    m_IsHold = true;
    m_TouchOver();
}
bool Touchable::IsFingerDown(int id)
{
    return std::ranges::any_of(Input::Touches(), [&](auto& t) { return t.finger == id && t.phase != TouchPhase::Ended && t.phase != TouchPhase::Cancelled; });
}
Touch Touchable::getTouchFromFingerID(int id)
{
    for (auto& t : Input::Touches()) if (t.finger == id) return t;
    return {};
}
Vector3 Touchable::GetMyTouchPosition() const
{
    auto at = getTouchFromFingerID(m_ID).position;
    if (at == Vector2{}) at = Input::PointerPosition();
    auto position = WithZ(at, 0);
    if (auto* debug = Find("Debug1")) if (auto* label = debug->Get<TextLabel>()) label->text = Format("({0:0.0}, {1:0.0}, {2:0.0})", position.x, position.y, position.z);
    return position;
}
void Touchable::Frame()
{
    // Tried again in each frame until a dispatcher exists.
    if (!Started && TouchManager::Instance) {
        TouchManager::Instance->Register(*this);
        Started = true;
    }
    ManualUpdate();
}
void Touchable::LateFrame()
{
    // Held last frame and not now gives true; a frame later both are false, so it falls again.
    isTouchedUp = !m_IsHold && m_IsHoldLast;
    m_IsHoldLast = m_IsHold;
}
void Touchable::Destroyed() { if (TouchManager::Instance) TouchManager::Instance->UnRegister(*this); }

DESCRIBE(Touchable, Component) {}                          // copies of a held one are not held
}
