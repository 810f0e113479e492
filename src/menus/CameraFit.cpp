#include "menus/CameraFit.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"

namespace Veltrix::Duvorov {
void CameraFit::Frame() { if (auto* camera = object().Get<Camera>()) camera->size = std::max(m_Height, m_Width / camera->Aspect()) / 2; }
Vector3 PointerInView()
{
    auto* camera = Camera::Main();
    return camera ? camera->WorldToView(camera->ScreenToWorld(Input::PointerPosition())) : Vector3{};
}
DESCRIBE(CameraFit, Component) { FIELDS(m_Height, m_Width) }
}
