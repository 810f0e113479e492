/*
 * Turns fingers, a held button and the wheel into movement of the view; in edition mode it does
 * nothing. Frame counts the touches and Answer picks a state: two fingers or the wheel leave a
 * request in m_AskedZoomCoeff for SpaceManager, while one finger sets a speed that Answer adds to
 * m_ZoomCenter. Created adds both states first, since Answer relies on their Instance.
 */
#include "modes/spaceline/SpaceBG.h"
#include "engine/Engine.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "modes/spaceline/BT_Zoom.h"
#include "modes/spaceline/SpaceManager.h"

namespace Veltrix::Duvorov {
RESETS(SpaceBG_StateZoom::Instance)
RESETS(SpaceBG_StateScroll::Instance)

// ---- two fingers -------------------------------------------------------------------------------------------
static float FingerDistance()
{
    auto touches = Input::Touches();
    return touches.size() == 2 ? Distance(touches[0].position, touches[1].position) : 0;
}
void SpaceBG_StateZoom::ManualStart()
{
    if (Input::Touches().size() != 2) return;
    m_DistRef = FingerDistance();
    m_LastDelta = 0;
}
void SpaceBG_StateZoom::ManualUpdate()
{
    auto* space = SpaceManager::Instance.get();
    if (!space) return;
    if (float wheel = Input::Wheel(); wheel != 0) {
        constexpr float notch = 0.1f;                      // takes or adds a tenth of the view
        // A positive wheel asks for a closer view: 1 at a zoom of 49 gives -5.
        space->m_AskedZoomCoeff = -wheel * notch * (space->m_ZoomCoeff + 1);
        return;
    }
    float apart = FingerDistance();
    if (apart == 0) return;
    if (m_DistRef == 0) m_DistRef = apart;                 // both had begun at one point
    float r = apart / m_DistRef;
    // Makes spreading and pinching equal and opposite: twice the distance gives 1, half of it
    // gives -1.
    r = r < 1 ? 1 - 1 / r : r - 1;
    // Asks only for the change since the last frame; going from 0 to 1 at a zoom of 40 asks for
    // -20.
    space->m_AskedZoomCoeff = -(r - m_LastDelta) * (space->m_ZoomCoeff / 100 * 50);
    m_LastDelta = r;
}
void SpaceBG_StateZoom::ManualEnd() { if (SpaceManager::Instance) SpaceManager::Instance->m_AskedZoomCoeff = 0; }

// ---- one finger ----------------------------------------------------------------------------------------------
void SpaceBG_StateScroll::ManualStart()
{
    m_PreviousDown = WithZ(Input::PointerPosition(), 0);
    first = true;
}
void SpaceBG_StateScroll::ManualUpdate()
{
    auto* camera = Camera::Main();
    if (!camera) return;
    auto now = WithZ(Input::PointerPosition(), 0);
    // Both points go through the camera as it is now, so its own movement isn't counted.
    float moved = camera->ScreenToWorld(now).y - camera->ScreenToWorld(m_PreviousDown).y;
    m_PreviousDown = now;
    // The first update follows ManualStart at once and measures no movement, so a new touch stops
    // an earlier glide; later ones keep six sevenths of the old speed.
    m_Speed = first ? -moved : (6 * m_Speed - moved) / 7;
    first = false;
}

// ---- the sky ---------------------------------------------------------------------------------------------------
void SpaceBG::Created()
{
    object().Add<SpaceBG_StateZoom>();
    object().Add<SpaceBG_StateScroll>();
}
void SpaceBG::Frame()
{
    auto* camera = Camera::Main();
    auto* space = SpaceManager::Instance.get();
    if (!camera || !space || (BT_Zoom::Instance && BT_Zoom::Instance->isEditionMode)) return;
    object().SetLocalScale({4 * camera->size, 2 * camera->size * camera->Aspect(), 0});
    int touches = int(Input::Touches().size());
    Answer(touches > 0 ? touches : int(Input::ButtonHeld()));
}
void SpaceBG::Answer(int touches)
{
    auto &zoom = *SpaceBG_StateZoom::Instance;
    auto& scroll = *SpaceBG_StateScroll::Instance;
    // Must come before the fingers are handled: ManualEnd clears the old request, then they set a
    // new one.
    if (Input::Wheel() != 0) {
        zoom.ManualStart();
        zoom.ManualUpdate();
    } else zoom.ManualEnd();
    // Going from two fingers to one also starts the scroll anew, so the view doesn't jump.
    bool isNew = std::exchange(LastNumberTouch, touches) != touches;
    if (touches == 2) {
        if (isNew) zoom.ManualStart();
        zoom.ManualUpdate();
    } else if (touches == 1) {
        if (isNew) scroll.ManualStart();
        scroll.ManualUpdate();
    }
    // Outside the branches, so the line glides on without a finger, at about half speed after 23
    // frames.
    scroll.m_Speed *= 0.97f;
    SpaceManager::Instance->m_ZoomCenter += scroll.m_Speed;
}
DESCRIBE(SpaceBG_StateZoom, Component) {}
DESCRIBE(SpaceBG_StateScroll, Component) {}
DESCRIBE(SpaceBG, Component) {}
}
