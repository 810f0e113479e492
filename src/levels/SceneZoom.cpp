/*
 * Eases the camera to its target size and raises it by the same growth, which keeps the lower edge
 * of the view in place.
 */
#include "levels/SceneZoom.h"
#include "engine/Engine.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
RESETS(SceneZoom::Instance)

void SceneZoom::Action() { m_TargetSize = m_TargetSize == MinSize ? MaxSize : MinSize; }
void SceneZoom::Frame()
{
    if (auto* camera = Camera::Main()) {
        // Halves the gap in each frame: from 7 to 14 it gives 10.5, then 12.25, with moves up of
        // 3.5 and 1.75.
        float size = (camera->size + m_TargetSize) / 2, grown = size - camera->size;
        camera->size = size;
        camera->object().Move({0, grown, 0});
    }
    if (std::exchange(m_askSwitch, false)) Action();
}
void BT_SwitchZoom::OnTouchUp()
{
    Touchable::OnTouchUp();
    if (auto* zoom = object().Get<SceneZoom>()) zoom->Action();
}
DESCRIBE(SceneZoom, Component) { FIELDS(m_TargetSize, MinSize, MaxSize, m_askSwitch) METHOD(Action) }
DESCRIBE(BT_SwitchZoom, Touchable) {}
}
