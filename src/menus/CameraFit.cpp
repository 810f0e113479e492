/*
 * Fits a menu to the shape of the screen: the camera grows until both the wanted height and width
 * are seen, and shifted objects follow the extra height.
 */
#include "menus/CameraFit.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
// The size is half the height seen. At an aspect of 0.5 the default width needs 21.334 units of
// height, so the size becomes 10.667.
void CameraFit::Frame() { if (auto* camera = object().Get<Camera>()) camera->size = std::max(m_Height, m_Width / camera->Aspect()) / 2; }
DESCRIBE(CameraFit, Component) { FIELDS(m_Height, m_Width) }

void TallShift::Created()
{
    m_Place = object().LocalPosition();
    Frame();
}
void TallShift::Frame()
{
    auto* camera = Camera::Main();
    auto* fit = camera ? camera->object().Get<CameraFit>() : nullptr;
    // Counted from the kept place, so that the shift doesn't add up over the frames.
    if (fit) object().SetLocalPosition(m_Place + Vector3{0, (camera->Height() - fit->m_Height) * m_Share, 0});
}
DESCRIBE(TallShift, Component) { FIELDS(m_Share) }

Vector3 PointerInView()
{
    auto* camera = Camera::Main();
    return camera ? camera->WorldToView(camera->ScreenToWorld(Input::PointerPosition())) : Vector3{};
}
}
