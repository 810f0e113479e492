/*
 * Picks the main camera and converts points between the world, a camera's view from 0 to 1, and
 * pixels. Screen conversions go through the view ones and share Pixels, which measures the target
 * picture or the camera's part of the screen. The object's rotation plays no part in them.
 */
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/objects/SceneObject.h"
#include "engine/drawing/Screen.h"
#include "engine/content/Types.h"

Camera* Camera::Main()
{
    Camera* oldest = nullptr;
    for (auto* c : ComponentsThatAre<Camera>()) {
        auto* camera = static_cast<Camera*>(c);
        if (!camera->IsOn() || !camera->object().IsActiveInTree()) continue;
        if (camera->isMain) return camera;
        if (!oldest) oldest = camera;
    }
    return oldest;
}
void Camera::Created()
{
    // Without names the mask only loses "Load". With names it has to start empty, since all layers
    // are in it by default.
    if (shows.empty()) layers &= ~LayerMask({"Load"});
    else layers = 0;
    for (auto& name : shows) layers |= LayerMask({name});
}
static Vector2 Pixels(const Camera& c)
{
    if (c.target) return {float(c.target->Width()), float(c.target->Height())};
    return {float(Screen::Width()) * c.part.width, float(Screen::Height()) * c.part.height};
}
float Camera::Aspect() const
{
    auto p = Pixels(*this);
    return p.y > 0 ? p.x / p.y : 1;
}
Vector3 Camera::ViewToWorld(Vector3 v) const
{
    auto at = object().Position();
    return {at.x + (v.x - 0.5f) * Width(), at.y + (v.y - 0.5f) * Height(), at.z + v.z};
}
Vector3 Camera::WorldToView(Vector3 w) const
{
    auto at = object().Position();
    return {(w.x - at.x) / Width() + 0.5f, (w.y - at.y) / Height() + 0.5f, w.z - at.z};
}
Vector3 Camera::ScreenToWorld(Vector3 p) const
{
    auto size = Pixels(*this);
    // A target picture has no corner to add. For the right half of a screen 800 wide, pixel 600
    // becomes (600 - 400) / 400 = 0.5, the middle of the view.
    Vector2 corner = target ? Vector2{} : Vector2{part.x * float(Screen::Width()), part.y * float(Screen::Height())};
    return ViewToWorld({(p.x - corner.x) / size.x, (p.y - corner.y) / size.y, p.z});
}
Vector3 Camera::WorldToScreen(Vector3 w) const
{
    auto size = Pixels(*this);
    Vector2 corner = target ? Vector2{} : Vector2{part.x * float(Screen::Width()), part.y * float(Screen::Height())};
    auto v = WorldToView(w);
    return {v.x * size.x + corner.x, v.y * size.y + corner.y, v.z};
}
std::shared_ptr<Picture> Camera::DrawNow(int width, int height) { return Drawing::DrawCamera(*this, width, height); }

DESCRIBE(Camera, Component) { FIELDS(size, part, order, shows, background, isMain, inFront, target) }
