/*
 * Pans the camera sideways with the right button. Frame turns the pointer's way since the last
 * frame into a world distance, and move damps it, applies the rubber band at the ends and shifts
 * the camera against it. What move returns is stored in delta again, so the view glides on after
 * release. While SliceManager::canbeSlided is set the pointer is not read, but a glide goes on.
 */
#include "creatures/world/FloorScrollScript.h"
#include "creatures/Neighbours.h"
#include "creatures/world/SliceManager.h"
#include "engine/drawing/Camera.h"
#include "engine/Engine.h"
#include "engine/device/Input.h"
#include "engine/objects/Scenes.h"

namespace Veltrix::Duvorov {
RESETS(FloorScrollScript::MousePos)
RESETS(FloorScrollScript::MousePosOld)
RESETS(FloorScrollScript::PosMin)
RESETS(FloorScrollScript::PosMax)
RESETS(FloorScrollScript::delta)
RESETS(FloorScrollScript::Instance)
RESETS(FloorScrollScript::activecol)

void FloorScrollScript::Start()
{
    Instance = this;
    // delta is static: a glide begun under an earlier instance would otherwise go on here.
    delta = {};
    MouseRelease();
}
void FloorScrollScript::MouseDown()
{
    MousePosOld = MousePos = WithZ(Input::PointerPosition(), 0);
    delta = {};
}
void FloorScrollScript::MouseRelease() { MousePos = MousePosOld = {}; }
void FloorScrollScript::PointerOver() { if (Input::ButtonWentDown(MouseButton::Right)) MouseDown(); }
void FloorScrollScript::SwitchWalls()
{
    if (!Find("Cube_Left")) return;
    for (auto* name : {"Cube_Left", "Cube_Right"}) if (auto* wall = Find(name)) if (auto* c = wall->Get<Collider>()) c->SetOn(activecol);
}
void FloorScrollScript::Frame()
{
    auto* camera = Camera::Main();
    if (m_BlocScroll || !camera) return;
    if (!SliceManager::canbeSlided && MousePos != Vector3{}) {
        MousePosOld = MousePos;
        MousePos = WithZ(Input::PointerPosition(), 0);
        // Both points go through the camera as it stands now, so its own movement since the last
        // frame does not count as a drag.
        delta = WithZ((camera->ScreenToWorld(MousePos) - camera->ScreenToWorld(MousePosOld)).XY(), 0);
        // Letting go ends the pan but leaves delta, which feeds the glide.
        if (!Input::ButtonHeld(MouseButton::Right)) MouseRelease();
    }
    delta.y = 0;
    delta = move(delta, false);
    LeaveRoom();
    SwitchWalls();
}
Vector3 FloorScrollScript::move(Vector3 d, bool isSimulation)
{
    auto* camera = Camera::Main();
    PosMin = Find("Min");
    PosMax = Find("Max");
    if (!Instance || Instance->m_BlocScroll || !camera || !PosMin || !PosMax) return {};
    SwitchWalls();
    auto c = camera->object().Position(), low = PosMin->Position(), high = PosMax->Position();
    bool outside = false;
    // Turns an outward step into a small inward one. With the end at 10, the camera at 9.8 and d.x
    // = -0.5, the target 10.3 is outside; d.x becomes 0.015 and the camera goes to 9.785.
    auto pushBack = [](float& v, bool outward) { if (outward) v *= -0.03f; };
    if (c.x - d.x > high.x) { pushBack(d.x, d.x < 0); outside = true; }
    if (c.x - d.x < low.x) { pushBack(d.x, d.x > 0); outside = true; }
    if (c.y - d.y - camera->size < low.y) { pushBack(d.y, d.y > 0); outside = true; }
    // Ends at the same height would leave the view no room, so the top is then taken 14 higher.
    float top = high.y == low.y ? high.y + 14 : high.y;
    if (c.y - d.y + camera->size > top) pushBack(d.y, d.y < 0);
    else if (!outside) d = d * 0.97f;
    // A simulation gets the damped distance without moving the basket or the camera.
    if (isSimulation) return d;
    if (Neighbours::MoveBasket) Neighbours::MoveBasket(-d);
    camera->object().Move(-d);
    return d;
}
// In the map's rooms the view leads on into the next one
void FloorScrollScript::LeaveRoom()
{
    auto& scene = Scenes::Active()->name;
    auto is = [&](const char* part) { return scene.find(part) != std::string::npos; };
    if (!Neighbours::LeaveMapRoom || (!is("_Pyramid") && !is("Moss") && !is("Ice"))) return;
    auto* end = Find("Max2");
    if (end && Camera::Main()->object().Position().x > end->Position().x) Neighbours::LeaveMapRoom();
}
DESCRIBE(FloorScrollScript, Component) { FIELDS(m_BlocScroll) }
}
