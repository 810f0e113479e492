/*
 * Places and scales its object in every frame by the camera's aspect, between m_Narrow and m_Wide.
 */
#include "modes/shared/ScreenPlace.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
void ScreenPlace::Frame()
{
    constexpr float tablet = 3 / 4.0f, phone = 9 / 20.0f;
    auto* camera = Camera::Main();
    if (!camera) return;
    // Gliding, an aspect of 0.6 gives (0.6 - 0.45) / 0.3 = 0.5, halfway. With m_WideFrom set, it
    // is 0 or 1.
    float way = m_WideFrom > 0 ? float(camera->Aspect() >= m_WideFrom) : (camera->Aspect() - phone) / (tablet - phone);
    auto p = Lerp(m_Narrow, m_Wide, way);
    object().SetLocalPosition({p.x, p.y, object().LocalPosition().z});
    object().SetLocalScale({p.z, p.z, 1});
}
DESCRIBE(ScreenPlace, Component) { FIELDS(m_Wide, m_Narrow, m_WideFrom) }
}
