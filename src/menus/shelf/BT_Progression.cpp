/*
 * Moves the camera between the world and a shelf high above it. Toggle records where the view
 * belongs below, picks the new target and starts a slide that Frame carries out. CameraRefPos and
 * m_Target are static, so a scene that begins elsewhere can set them through the patch component.
 * While the shelf is open, changes to the view below are stored and take effect on closing.
 */
#include "menus/shelf/BT_Progression.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/bodies/Physics.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "foundation/widgets/Layout.h"
#include "levels/SceneZoom.h"
#include "menus/shelf/ProgressionDisplayer.h"
#include "sandbox/construction/ConstructionLoader.h"

namespace Veltrix::Duvorov::Core {
void ShowOnly(SceneObject& o, bool shown)
{
    if (auto* drawn = o.Get<Renderer>()) drawn->SetOn(shown);
    if (auto* touched = o.Get<Collider>()) touched->SetOn(shown);
}
void AutoHideInInventory::Frame() { if (BT::BT_Progression::Instance) ShowOnly(object(), !BT::BT_Progression::Instance->isOpen); }
DESCRIBE(AutoHideInInventory, Component) {}

namespace BT {
RESETS(BT_Progression::Instance)
RESETS(BT_Progression::CameraRefPos)
RESETS(BT_Progression::m_Target)
constexpr float ShelfHeight = 33, ShelfViewSize = 7, MoveSeconds = 0.2f;

void BT_Progression::Open()
{
    if (ProgressionDisplayer::Instance) ProgressionDisplayer::Instance->UnlockWork();
    Toggle();
}
void BT_Progression::ShowNew()
{
    if (!isOpen) Open();
    else if (ProgressionDisplayer::Instance) ProgressionDisplayer::Instance->UnlockWork();
}
void BT_Progression::SetViewBelow(Vector3 position, float size)
{
    auto* camera = Camera::Main();
    if (!camera) return;
    if (isOpen) {
        CameraRefPos = position;
        OldSize = size;
        return;
    }
    m_Target = position;                                   // it may still be on its way there
    camera->object().SetPosition(position);
    camera->size = size;
}
void BT_Progression::Close() { if (isOpen) Toggle(); }
// With an OldSize of 5 and an aspect of 1.5, reach is 7.5 - 1.5 = 6, so x = 10 becomes 6 around a
// CameraRefPos.x of 0. The floor of 0 keeps the two bounds for clamp in order on a very narrow
// view.
float BT_Progression::IntoView(float x) const
{
    auto* camera = Camera::Main();
    if (!camera || !isOpen) return x;
    float reach = std::max(0.0f, OldSize * camera->Aspect() - 1.5f);
    return std::clamp(x, CameraRefPos.x - reach, CameraRefPos.x + reach);
}
void BT_Progression::Toggle()
{
    auto* camera = Camera::Main();
    if (!camera) return;
    isOpen = !isOpen;
    if (SceneZoom::Instance) SceneZoom::Instance->SetOn(!isOpen);
    if (auto* anchor = object().Get<GUIAnchor>()) anchor->m_ViewportPosition.y = isOpen ? 0.1f : 0.9f;
    FromPosition = camera->object().Position();
    // A startTime that was not 0 means the camera was still sliding. Its position is then a point
    // on the way, so opening takes m_Target, the end of that slide, as the place to return to.
    bool stood = std::exchange(startTime, Now()) == 0;
    if (isOpen) {
        CameraRefPos = stood ? FromPosition : m_Target;
        m_Target = {CameraRefPos.x, ShelfHeight, CameraRefPos.z};
        OldSize = std::exchange(camera->size, ShelfViewSize);
    } else {
        m_Target = CameraRefPos;
        camera->size = OldSize;
    }
    for (auto& o : m_HideIfOpen) if (o) o->SetActive(!isOpen);
    if (auto& mode = BT_SwitchPlayContruct::Instance; mode && !isOpen) mode->Action();      // not all of them belong to it
}
void BT_Progression::Frame()
{
    if (m_Target == Vector3{}) m_Target = CameraRefPos;
    auto* camera = Camera::Main();
    if (startTime == 0 || !camera) return;
    float p = (Now() - startTime) / MoveSeconds;
    camera->object().SetPosition(FromPosition + (m_Target - FromPosition) * std::clamp(p, 0.0f, 1.0f));
    // Cleared after the position was set with p clamped to 1, so the slide ends exactly on
    // m_Target.
    if (p > 1) startTime = 0;
}
void BT_Progression::LateFrame() { if (Input::KeyWentDown(Key::Escape)) Close(); }
DESCRIBE(BT_Progression, Component) { FIELDS(m_HideIfOpen) METHOD(Open) METHOD(Close) }

void BT_Progression_Patch::Created()
{
    auto* camera = Camera::Main();
    if (camera) BT_Progression::CameraRefPos = BT_Progression::m_Target = camera->object().Position();
}
DESCRIBE(BT_Progression_Patch, Component) {}
}
}
