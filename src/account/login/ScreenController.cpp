/*
 * Shows a screen after its delay, then waits until Complete or MarkComplete sets the flag that
 * Play watches.
 */
#include "account/login/ScreenController.h"
#include "engine/content/Types.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::AccountServices::Login::Controllers {
void ScreenController::Created() { analytics = Services().TryGet<Analytics::IAnalytics>(); }
Task<> ScreenController::Play(CancellationToken)
{
    auto token = cancellationTokenSource.Token();
    Analytics::Properties properties;
    properties["screen_name"] = screen ? screen->object().Name() : "";
    if (analytics) analytics->LogEvent("Display LoginAccess Screen", std::move(properties));
    // Reset here, so the same screen can be played again; a Complete from before this line doesn't
    // count.
    complete = false;
    co_await Seconds(delay, token);
    if (screen) {
        auto showing = Begin(screen->SetVisibleAsync(true));
        auto isShown = [&showing] { return !showing.IsRunning(); };
        co_await Until(isShown, token);
    }
    auto isComplete = [this] { return complete; };
    co_await Until(isComplete, token);
}
// Hides the screen, then lets the waiting Play return.
void ScreenController::Complete()
{
    Log::Info(FullNameOf(*this) + " complete");
    if (screen) screen->SetVisible(false);
    complete = true;
}
DESCRIBE(ScreenController, Component) { FIELDS(delay, screen) }
}
