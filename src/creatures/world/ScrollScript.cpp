/*
 * Pans a tall scene and decides whether a drag pans or cuts. PointerDown anchors the drag, and Pan
 * either moves the camera upright or sets SliceManager::GestureIsChoose and drops the pan. Frame
 * stops this while a camera sequence plays or a rod is held, fades the glide and draws the camera
 * back inside once the fingers are gone.
 */
#include "creatures/world/ScrollScript.h"
#include "creatures/Neighbours.h"
#include "creatures/world/SliceManager.h"
#include "engine/Engine.h"
#include "engine/device/Input.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include <algorithm>

namespace Veltrix::Duvorov {
RESETS(ScrollScript::Instance)

void ScrollScript::Start()
{
    Instance = this;
    m_CamOriPos = cam->object().Position();
}
void ScrollScript::Reset()
{
    cam->object().SetPosition(m_CamOriPos);
    cam->size = 8;
    delta = MousePos = MousePosOld = MousePosDown = {};
}
void ScrollScript::LiteReset()
{
    MousePos = MousePosOld = WithZ(Input::PointerPosition(), 0);
    delta = {};
}
void ScrollScript::PointerDown()
{
    SliceManager::GestureIsChoose = false;
    LiteReset();
    MousePosDown = cam->ScreenToWorld(MousePos);
}
void ScrollScript::PointerUp() { MousePos = MousePosOld = MousePosDown = {}; }
Rect ScrollScript::GetSceneRect() const
{
    auto low = m_Min->Position(), high = m_Max->Position();
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
Vector3 ScrollScript::MoveIsCorrect(Vector3 d) const
{
    auto scene = GetSceneRect();
    float from = cam->object().Position().y, y = from + d.y;
    // With a scene from 0 to 20 and size 8 the centre belongs between 8 and 12: from 14 the result
    // is -2. If the scene is lower than the view, the upper limit wins because it comes last.
    y = std::max(y, scene.y + cam->size);
    y = std::min(y, scene.y + scene.height - cam->size);
    return {d.x, y - from, d.z};
}
bool ScrollScript::OneIsHold() { return std::ranges::any_of(FindAll<BT_TetriBlock_Item>(), [](auto* rod) { return rod->isHold; }); }
// Within 10 degrees of straight up or down. The last range serves angles counted from 0 to 360,
// which atan2 does not give.
bool ScrollScript::AngleIsVertical(float a) { return (a > 80 && a < 100) || (a > -100 && a < -80) || (a > 260 && a < 280); }

void ScrollScript::Frame()
{
    if (Neighbours::CameraSequencePlays && Neighbours::CameraSequencePlays()) return;
    int touches = int(Input::Touches().size());
    // Another number of fingers can make the pointer jump, so the drag is anchored anew. The
    // choice then counts as made, and Pan will not hand this drag to the cutting.
    if (lastNumberTouch > 0 && touches > 0 && lastNumberTouch != touches) {
        PointerDown();
        SliceManager::GestureIsChoose = true;
    }
    if (IBT_Tirette::Instance && IBT_Tirette::Instance->m_State != IBT_Tirette::State::Up) return;
    if (OneIsHold()) {
        // This drops the glide, PointerUp the pan.
        LiteReset();
        PointerUp();
        return;
    }
    Pan();
    delta = delta * 0.95f;
    // A fifth of the overshoot goes in each frame: 2 units outside give a step of 0.4.
    if (touches == 0) cam->object().Move(MoveIsCorrect({}) / 5);
    lastNumberTouch = touches;
}
void ScrollScript::Pan()
{
    auto now = cam->ScreenToWorld(MousePos), old = cam->ScreenToWorld(MousePosOld);
    if (MousePos != Vector3{}) {
        MousePosOld = MousePos;
        MousePos = WithZ(Input::PointerPosition(), 0);
        delta = WithZ((now - old).XY(), 0);
    }
    // A finger at rest lands here too, as 0 >= 0, and returns without a decision.
    if (std::fabs(delta.x) >= std::fabs(delta.y) && Input::Touches().size() != 2) {         // sideways: it cuts
        if (MousePos == Vector3{} || SliceManager::GestureIsChoose || delta.Length() <= 0.01f || Distance(MousePosDown, now) <= 1) return;
        SliceManager::GestureIsChoose = true;
        PointerUp();
        return;
    }
    // A drag of (0.1, 1) gives about -96 degrees and pans; (0.5, 1) gives about -117 and does not.
    float angle = std::atan2(-delta.y, -delta.x) * ToDegrees;
    delta = {0, delta.y, 0};
    if (AngleIsVertical(angle)) cam->object().Move(-delta);
}
DESCRIBE(ScrollScript, Component) { FIELDS(cam, m_Min, m_Max) }
}
