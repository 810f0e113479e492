#include "modes/shared/ScreenPlace.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
void ScreenPlace::Frame()
{
    constexpr float tablet = 3 / 4.0f;
    auto* camera = Camera::Main();
    if (!camera) return;
    auto p = Lerp(m_Narrow, m_Wide, (camera->Aspect() - m_NarrowUpTo) / (tablet - m_NarrowUpTo));
    object().SetLocalPosition({p.x, p.y, object().LocalPosition().z});
    object().SetLocalScale({p.z, p.z, 1});
}
DESCRIBE(ScreenPlace, Component) { FIELDS(m_Wide, m_Narrow, m_NarrowUpTo) }
}
