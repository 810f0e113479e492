/*
 * Lays entries out in a row and lets a spring bring one of them to the middle. A place is the
 * distance from the first entry's middle and grows as the content moves left, so velocity, which
 * is the content's, has the opposite sign. While a finger holds the row, ScrollView moves it and
 * Frame stands still. Letting go, or SnapTo, only sets the goal; Frame then does the moving.
 */
#include "family/hub/apps/SnappingCarousel.h"
#include "engine/base/Clock.h"
#include "engine/content/Types.h"
#include "engine/objects/SceneObject.h"
#include <algorithm>

namespace Tamboro::Family::Hub {
static constexpr float glides = 0.2f;                      // seconds of its speed decide where it comes to rest
// A spring with a pull of 50 stops overshooting at a friction of 2 * sqrt(50), about 14. 12 lies
// just below; the tripled 36 outside the row lies well above, so there it creeps back.
static constexpr float pull = 50, friction = 12;           // towards that place, with a hint of overshoot
static constexpr float give = 260;                         // how far beyond the first and the last one it goes

void SnappingCarousel::AddLast(SceneObject& entry, float marginBefore, float marginAfter)
{
    auto* rect = entry.Get<WidgetRect>();
    // The first entry lies at 0 whatever its margin. With widths of 400 and margins of 175 the end
    // is then 375, and the second entry lies at 375 + 175 + 200 = 750.
    float width = rect->offsetMax.x - rect->offsetMin.x, at = entries.empty() ? 0 : end + marginBefore + width / 2;
    rect->SetPlace({at, 0});
    entries.push_back({&entry, at});
    end = at + width / 2 + marginAfter;
}
const SnappingCarousel::Entry* SnappingCarousel::Closest(float to) const
{
    // Null for an empty row; of two equally near entries the earlier one wins. The pointer holds
    // only until the next AddLast, which may move the entries.
    auto closest = std::ranges::min_element(entries, {}, [to](auto& e) { return std::abs(e.at - to); });
    return closest == entries.end() ? nullptr : &*closest;
}
SceneObject* SnappingCarousel::ClosestItem() const
{
    auto* entry = Closest(Place());
    return entry ? entry->object.get() : nullptr;
}
void SnappingCarousel::SnapTo(const SceneObject& entry) { for (auto& e : entries) if (e.object == &entry) goal = e.at; }
void SnappingCarousel::SetPlace(float place)
{
    place = std::clamp(place, -give, LastPlace() + give);
    content->offsetMin.x = -place;
    content->offsetMax.x = -place;
}
void SnappingCarousel::PressBegan(Vector2 at)
{
    isHeld = true;
    ScrollView::PressBegan(at);
}
void SnappingCarousel::Dragged(Vector2 at)
{
    ScrollView::Dragged(at);
    // ScrollView has already moved the content; this brings it back within the permitted range.
    SetPlace(Place());
}
void SnappingCarousel::PressEnded(Vector2 at, bool inside)
{
    isHeld = false;
    ScrollView::PressEnded(at, inside);
    // From place 300 at a velocity of -1000 it would glide to 500, which is nearer to an entry at
    // 750 than to one at 0, so 750 becomes the goal.
    if (auto* entry = Closest(Place() - velocity.x * glides)) goal = entry->at;
}
void SnappingCarousel::Frame()
{
    if (isHeld || !content) return;
    float away = Place() - goal, time = FrameDuration();   // the content goes left when the place grows
    bool isOutside = Place() < 0 || Place() > LastPlace();
    velocity.x += (away * pull - velocity.x * friction * (isOutside ? 3 : 1)) * time;
    // Both must be small: at the goal but still fast, it is only swinging through.
    if (std::abs(away) < 0.5f && std::abs(velocity.x) < 10) velocity.x = 0, SetPlace(goal);
    else SetPlace(Place() - velocity.x * time);
}
DESCRIBE(SnappingCarousel, ScrollView) {}
}
