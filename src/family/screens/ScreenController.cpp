/*
 * Turns a screen into a task with one answer. Launch leaves a Completion in Observer and waits for
 * it; Complete, Error or Destroyed settles it. Whichever comes first takes it out, so a later one
 * finds null and settles nothing.
 */
#include "family/screens/ScreenController.h"
#include "family/core/TamboroFamilyManager.h"

namespace Tamboro::Family {
Task<ScreenController::AnyCompletion> ScreenController::Launch(Ref<TamboroFamilyManager> manager, AnyData data, CancellationToken token)
{
    Manager = manager;
    auto answer = std::make_shared<Completion<AnyCompletion>>();
    Observer = answer;
    if (spinnerView) spinnerView->SetVisible(true);
    float shows = Now() + delay;
    auto isTime = [&] { return Now() >= shows || answer->Done(); };
    co_await Until(isTime, token);
    // The answer may come during the delay. With a delay of 2 seconds and Complete after 0.5, the
    // wait ends at once and the screen is neither shown nor started.
    if (!answer->Done()) {
        Log::Info(ShortNameOf(*this) + " launched");
        screen->SetVisible(true);
        LaunchScreen(data);
    }
    co_return co_await answer->Wait();
}
void ScreenController::Complete(AnyCompletion result)
{
    Log::Info(ShortNameOf(*this) + " complete");
    if (spinnerView) {
        spinnerView->SetVisible(false);
        spinnerView->object().SetActive(false);
    }
    screen->SetVisible(false);
    // Observer is emptied before the answer is given, so that a new launch which follows from it
    // keeps its own. A null result becomes a default one.
    if (auto waits = std::exchange(Observer, nullptr)) waits->Set(result ? result : std::make_shared<ScreenCompletionDefault>());
}
void ScreenController::Error(std::exception_ptr failure)
{
    Log::Failure(failure);
    if (auto waits = std::exchange(Observer, nullptr)) waits->Fail(failure);
}
void ScreenController::Destroyed() { if (auto waits = std::exchange(Observer, nullptr)) waits->Cancel(); }
std::shared_ptr<Family::Session> ScreenController::Session() const { return Manager->Session; }
std::shared_ptr<Veltrix::Analytics::IAnalytics> ScreenController::Analytics() const { return Manager->Analytics; }
DESCRIBE(ScreenController, Component) { FIELDS(delay, screen, spinnerView) }
}
