/*
 * Gives buttons a spring, a look for the disabled state, a hold timer, and actions for full screen
 * and quitting. The spring hangs on the button's events and runs as a routine, while look and
 * timer are worked out anew in each frame. The timer's press handlers only set a flag and raise
 * events; Frame moves the time and decides when it is full.
 */
#include "foundation/widgets/Buttons.h"
#include "engine/content/Types.h"
#include "framework/app/AppQuitUtility.h"
#include <algorithm>

namespace Veltrix::AccountServices::Utilities {
void ButtonPunchScale::Start()
{
    if (!button) button = object().Get<Button>();
    if (!button) return;
    // Puts the resting scale back before a new swing reads it. Otherwise a quick second tap would
    // take the swollen scale for the resting one, and the button would grow.
    auto rest = [this] {
        if (swinging.IsRunning()) object().SetLocalScale(size);
        swinging.Stop();
    };
    button->Pressed.Add(this, rest);
    button->Clicked.Add(this, [this, rest] {
        rest();
        size = object().LocalScale();
        swinging = Begin(Swing(size));
    });
}
Routine ButtonPunchScale::Swing(Vector3 from)
{
    for (float t = 0; t < 1; t += FrameDuration() / duration) {
        // A sine that fades out. With the defaults, t = 0.25 gives 1 * 0.75, so 0.225 is added to
        // the scale; t = 0.75 gives -1 * 0.25, so 0.075 is taken off.
        float swing = std::sin(t * Pi * std::max(1, vibrato)) * (1 - t);
        object().SetLocalScale(from + Vector3{1, 1, 1} * (scaleBump * (swing < 0 ? swing * elasticity : swing)));
        co_yield Pause::Frame();
    }
    // The loop leaves before t reaches 1, so the exact scale is set here.
    object().SetLocalScale(from);
}

void ButtonLook::Start() { if (auto* image = object().Get<ImageWidget>()) on = image->picture; }
void ButtonLook::LateFrame()
{
    auto *image = object().Get<ImageWidget>();
    auto *button = object().Get<Button>();
    if (!image || !button) return;
    if (off) image->picture = button->interactable ? on : off;
    else image->colour.a = button->interactable ? 1 : 0.4f;
}

void TimedButton::PressBegan(Vector2)
{
    pointerDown = true;
    TimerStart(*this);
}
void TimedButton::PressEnded(Vector2, bool)
{
    // Once full, letting go changes nothing: the flag stays up and the bar stays filled.
    if (elapsed >= duration) return;
    pointerDown = false;
    TimerReset(*this);
}
void TimedButton::Frame()
{
    elapsed = std::clamp(elapsed + (pointerDown ? 1 : -1) * FrameDuration(), 0.0f, duration);
    if (pointerDown && !fired && elapsed >= duration) {
        fired = !resetOnEnd;
        // Cleared before TimerEnd, so that its listeners meet a timer already at zero, and a new
        // press is needed to fill it again.
        if (resetOnEnd) pointerDown = false, elapsed = 0;
        TimerEnd(*this);
    }
    if (background) background->fill = elapsed / duration;
}

namespace FullScreenToggle {
void FullScreenToggle::OnClick()
{
    isFullScreen = !isFullScreen;
    Begin(TurnCorners());
}
Routine FullScreenToggle::TurnCorners()
{
    co_yield Pause::EndOfFrame();
    co_yield Pause::EndOfFrame();
    float size = isFullScreen ? -1 : 1;
    for (auto& corner : corners) if (corner) corner->object().SetLocalScale({size, size, size});
}
DESCRIBE(FullScreenToggle, Component) { FIELDS(button, corners, hint, hintEnabled) METHOD(OnClick) }
}
namespace Quit {
void AppQuitButtonController::Start()
{
    if (!button) button = object().Get<Button>();
    if (button) button->Clicked.Add(this, [] { AppQuitUtility::Quit(); });
}
DESCRIBE(AppQuitButtonController, Component) { FIELDS(button) }
}
DESCRIBE(ButtonPunchScale, Component) { FIELDS(button, scaleBump, duration, vibrato, elasticity) }
DESCRIBE(ButtonLook, Component) { FIELDS(off) }
DESCRIBE(TimedButton, Widget) { FIELDS(background, resetOnEnd, duration) }
}
