/*
 * Moves a rectangle between its place on the screen and one layer height above it, at once or over
 * time. Both ways go through Put, which remembers the height, so a new movement starts from
 * wherever the last one was stopped.
 */
#include "menus/dialogs/HangsDown.h"
#include "engine/base/Clock.h"
#include "engine/content/Types.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::AccountServices::UserDialog {
void HangsDown::Put(float share)
{
    height = share;
    auto* layer = object().Above<ScreenLayer>();
    if (!hanging || !layer) return;
    // The same offset at both edges shifts the rectangle without changing its height: a share of
    // 0.5 on a layer 800 high moves it by 400.
    hanging->offsetMin.y = hanging->offsetMax.y = share * layer->Size().y;
}
void HangsDown::Initialize(bool visible)
{
    moving.Stop();
    Put(visible ? 0 : 1);
}
Routine HangsDown::SetVisibleAnimation(bool visible)
{
    moving.Stop();
    // Runs as a routine of its own, so whoever waits for this one goes on at once. The old
    // movement is stopped first, or both would set the height in turn.
    moving = Begin(MoveTo(visible ? 0 : 1));
    co_return;
}
Routine HangsDown::MoveTo(float to)
{
    float from = height;
    for (float t = 0; t < 1;) {
        // The limit makes the last step land on exactly 1. With a duration of 0 the first step is
        // already the last.
        t = std::min(1.0f, t + FrameDuration() / duration);
        Put(Lerp(from, to, ease ? ease->At(t) : t));
        co_yield Pause::Frame();
    }
}
DESCRIBE(HangsDown, Component) { FIELDS(hanging, duration, ease) }
}
