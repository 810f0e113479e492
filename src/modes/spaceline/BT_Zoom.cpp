/*
 * Keeps the number line either in building mode on the ground or in exploring mode, through a flag
 * that Frame applies again in each frame. A rocket can therefore just set isEditionMode as it
 * flies or lands, and the slice, the tool boxes and the button's picture follow. While building,
 * the view is drawn to its ground targets. ScZoom separately finds the rocket beneath a finger.
 */
#include "modes/spaceline/BT_Zoom.h"
#include "engine/Engine.h"
#include "engine/device/Input.h"
#include "engine/drawing/Renderer.h"
#include "foundation/touch/TouchManager.h"
#include "modes/spaceline/RocketScript.h"
#include "modes/spaceline/SpaceBG.h"
#include "modes/spaceline/SpaceManager.h"

namespace Veltrix::Duvorov {
RESETS(BT_Zoom::Instance)

void BT_Zoom::OnTouchDown()
{
    Touchable::OnTouchDown();
    auto* space = SpaceManager::Instance.get();
    for (auto& rocket : RocketScript::m_LShop) if (rocket) rocket->ComeHome();     // it would be lost in the sky
    isEditionMode = !isEditionMode;
    if (!isEditionMode && space) space->m_ZoomCoeff = 25;
}
void BT_Zoom::Frame()
{
    Touchable::Frame();
    constexpr float behind = 110, inFront = 90;            // of the creatures, seen from the camera
    if (m_SliceM) {
        m_SliceM->SetOn(isEditionMode);
        auto at = m_SliceM->object().LocalPosition();
        m_SliceM->object().SetLocalPosition({at.x, at.y, isEditionMode ? behind : inFront});
    }
    for (auto* box : {m_ToolBox1.get(), m_ToolBox2.get()}) if (box && box->IsActive() != isEditionMode) box->SetActive(isEditionMode);
    if (auto* picture = object().Get<Renderer>()) picture->SetOn(!isEditionMode);
    auto* space = SpaceManager::Instance.get();
    if (!isEditionMode || !space) return;
    // Covers half of the way left in each frame: with a target of 6, a zoom of 25 becomes 15.5,
    // then 10.75.
    space->m_ZoomCenter = (space->m_ZoomCenter + m_TargetScroll) / 2;
    space->m_ZoomCoeff = (space->m_ZoomCoeff + m_TargetZoom) / 2;
    // A request or a glide left over would work against the pull to the ground.
    space->m_AskedZoomCoeff = 0;
    if (SpaceBG_StateScroll::Instance) SpaceBG_StateScroll::Instance->m_Speed = 0;
}
void ScZoom::Frame()
{
    // Found anew in each frame; if several rockets lie under fingers, the last in the list wins.
    IRocketScript::CurrentSelected = nullptr;
    std::vector<Vector3> fingers{WithZ(Input::PointerPosition(), 0)};
    for (auto& held : TouchManager::m_LTouchable) if (held && held->IsHold() && held->m_ID >= 0) fingers.push_back(held->GetMyTouchPosition());
    for (auto& rocket : RocketScript::m_LShop)
        if (rocket && std::ranges::any_of(fingers, [&](auto& finger) { return rocket->IsUnder(finger); })) IRocketScript::CurrentSelected = rocket.get();
}
DESCRIBE(BT_Zoom, Touchable) { FIELDS(isEditionMode, m_TargetZoom, m_TargetScroll, m_SliceM, m_ToolBox1, m_ToolBox2) }
DESCRIBE(ScZoom, Component) {}
}
