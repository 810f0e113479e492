/*
 * Fits widgets to the screen. UISafeArea turns the safe area from pixels into offsets in the
 * layer's units, and the view calls ChangeOrientation when the screen changes between upright and
 * across.
 */
#include "family/screens/ViewSupportingOrientationChange.h"
#include <cmath>

void UISafeArea::UpdateSafeArea()
{
    auto safe = Screen::SafeArea();
    float width = float(Screen::Width()), height = float(Screen::Height());
    auto canvas = object().Above<ScreenLayer>()->Size();
    float x = std::max(std::floor(safe.x / width * canvas.x), float(Left)), y = std::max(std::floor(safe.y / height * canvas.y), float(Bottom));
    float w = std::min(std::floor(canvas.x * (safe.width / width)), canvas.x - Left - Right), h = std::min(std::floor(canvas.y * (safe.height / height)), canvas.y - Top - Bottom);
    auto* rect = object().Get<WidgetRect>();
    rect->offsetMin = {x, y};
    // Measured back from the far edge, hence negative. With 2000 pixels on a canvas of 1000, a
    // safe area from 100 to 1900 and margins of 20, x is 50, w is 900 and the right offset is -50.
    rect->offsetMax = {-(canvas.x - w - x), -(canvas.y - h - y)};
}
DESCRIBE(UISafeArea, Component) { FIELDS(Left, Top, Right, Bottom) }

namespace Tamboro::Family {
void ViewSupportingOrientationChange::Start()
{
    View::Start();
    if (auto* rect = object().Get<WidgetRect>()) rect->Changed.Add(this, [this] { OnRectTransformDimensionsChange(); });
}
void ViewSupportingOrientationChange::OnRectTransformDimensionsChange()
{
    auto now = Screen::Width() < Screen::Height() ? Orientation::Portrait : Orientation::LandscapeLeft;
    // Only a change of shape counts, not each new size. A square screen counts as landscape.
    if (std::exchange(orientation, now) != now) ChangeOrientation();
}
Routine ViewSupportingOrientationChange::SetVisibleAnimation(bool visible)
{
    // A view that starts in landscape has had no change to react to, so it is laid out here,
    // before it appears.
    if (visible) ChangeOrientation();
    co_yield Pause::For(View::SetVisibleAnimation(visible));
}
DESCRIBE(ViewSupportingOrientationChange, nimbal::ViewSystem::View) {}
}
