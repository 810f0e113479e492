#include "menus/CameraFit.h"
#include "engine/drawing/Camera.h"

namespace Veltrix::Duvorov {
void CameraFit::Frame() { if (auto* camera = object().Get<Camera>()) camera->size = std::max(m_Height, m_Width / camera->Aspect()) / 2; }
DESCRIBE(CameraFit, Component) { FIELDS(m_Height, m_Width) }
}
