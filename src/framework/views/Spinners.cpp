/*
 * Keeps a view shown while its list of sources is not empty, moves items in rounds through their
 * first places, and fades views by alpha. Play starts one Move for each item and sleeps through
 * the round instead of waiting for them. A fade likewise runs in a routine of its own, which the
 * view's drive starts but does not wait for.
 */
#include "framework/views/Spinners.h"
#include "engine/base/Clock.h"
#include "engine/content/Types.h"
#include <algorithm>

namespace Veltrix::Views::Spinners {
void SpinnerView::SetVisible(bool visible, const void* source)
{
    // A source is listed once however often it shows the view, so a single hide takes it out
    // again.
    if (!visible) std::erase(sources, source);
    else if (!std::ranges::count(sources, source)) sources.push_back(source);
    if (visible || sources.empty()) View::SetVisible(visible);
}

static float Eased(const std::shared_ptr<Curve>& ease, float t) { return Clamp01(ease ? ease->At(t) : t); }
void Spinner::Created()
{
    // Nulls go first so that places[i] is where items[i] stood; Play and Move rely on equal sizes.
    std::erase(items, nullptr);
    for (auto& item : items) places.push_back({item->anchorMin, item->anchorMax});
}
Routine Spinner::Play()
{
    do {
        size_t n = items.size();
        // With three items in round 0, item 0 goes to place 1, item 1 to place 2 and item 2 to
        // place 0; in round 1 item 0 goes on to place 2.
        for (size_t k = 0; k < n; ++k) if (items[k]) Begin(Move(items[k].get(), (iteration + k + 1) % n));
        iteration = (iteration + 1) % n;
        co_yield Pause::Time(duration + pause);
    } while (loop);
}
Routine Spinner::Move(WidgetRect* item, size_t place)
{
    Ref<WidgetRect> moving(item);
    Place from{item->anchorMin, item->anchorMax}, to = places[place];
    for (float elapsed = 0, progress = 0; progress < 1 && moving;) {
        elapsed += FrameDuration();
        progress = Clamp01(elapsed / duration);
        float t = Eased(ease, progress);
        moving->anchorMin = Lerp(from.min, to.min, t);
        moving->anchorMax = Lerp(from.max, to.max, t);
        co_yield Pause::Frame();
    }
}

// ---- fading ---------------------------------------------------------------------------------------------
void CanvasGroupViewAnimator::SetDrawn(bool on) { if (auto* layer = object().Get<ScreenLayer>()) layer->SetOn(on); }
void CanvasGroupViewAnimator::Initialize(bool visible)
{
    if (auto* group = object().Get<Group>()) {
        group->alpha = visible ? 1 : 0;
        group->interactable = true;
    }
    SetDrawn(visible);
}
Routine CanvasGroupViewAnimator::SetVisibleAnimation(bool visible)
{
    // Two fades at once would both write alpha. The new one is begun apart because View::Drive
    // steps handlers once a frame, which would cut the pause in FadeTo to a single frame.
    animationRoutine.Stop();
    animationRoutine = Begin(FadeTo(visible));
    co_return;
}
static const float secondTap = 0.35f;
Routine CanvasGroupViewAnimator::FadeTo(bool visible)
{
    auto* group = object().Get<Group>();
    if (!group) co_return;
    // The time shrinks with the way left: from alpha 0.5, a duration of 0.4 gives 0.2 seconds.
    float from = group->alpha, to = visible ? 1 : 0, time = duration * std::fabs(to - from);
    if (visible) SetDrawn(true);
    group->interactable = from == to;
    for (float elapsed = 0; elapsed < time;) {
        elapsed = std::min(elapsed + FrameDuration(), time);
        group->alpha = from + (to - from) * Eased(animationCurve, elapsed / time);
        co_yield Pause::Frame();
    }
    // After a fade of 0.2 seconds, input stays off for another 0.15.
    if (visible && from < to) co_yield Pause::Time(secondTap - time);   // what lies there now is not meant by the second tap of who opened it
    group->interactable = true;
    if (!visible) SetDrawn(false);
}
DESCRIBE(SpinnerView, View) {}
DESCRIBE(Spinner, Component) { FIELDS(items, duration, pause, loop, ease) }
DESCRIBE(CanvasGroupViewAnimator, Component) { FIELDS(duration, animationCurve) }
}
