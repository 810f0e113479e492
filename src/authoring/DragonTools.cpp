/*
 * Helpers for trying out the preschool part: a touch unlocks or locks the map, a label shows the
 * tutor's state anew each frame, and two keys open neighbouring screens.
 */
#include "authoring/DragonTools.h"
#include "engine/device/Input.h"
#include "modes/preschool/tutor/DragonTutor.h"
#include "modes/preschool/view/BT_ArrowCamera.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
namespace Map {
void BT_Debug::OnTouchDown()
{
    Touchable::OnTouchDown();
    // The map gets the value from before the flip: false at the first touch, true at the second.
    if (m_Map) m_Map->UnlockDebug(m_value);
    m_value = !m_value;
}
DESCRIBE(BT_Debug, Touchable) { FIELDS(m_Map) }
}
void TutorText::Frame() { if (m_Dragon && m_DebugInfo) m_DebugInfo->text = m_Dragon->m_Tutor->ToString(); }
DESCRIBE(TutorText, Component) { FIELDS(m_Dragon, m_DebugInfo) }

void ScreenKeys::Frame()
{
    if (Input::KeyWentDown(Key::A)) BT_ArrowCamera::OpenOneScreen(false);
    if (Input::KeyWentDown(Key::Z)) BT_ArrowCamera::OpenOneScreen(true);
}
DESCRIBE(ScreenKeys, Component) {}
}
