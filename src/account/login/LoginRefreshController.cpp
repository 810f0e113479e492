/*
 * Looks on resume and after listed scenes load whether the login still holds, and logs the user
 * out when the session is refused. These triggers, and whoever calls it after a 401, meet in
 * CheckLogoutRefresh, which asks IsExpired for the verdict and logs out if need be. The
 * cancellation source doubles as the mark of a running check, so a trigger that comes meanwhile
 * returns at once. Dispose ends the scene subscription and cancels the check that runs.
 */
#include "account/login/LoginRefreshController.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "engine/base/Format.h"
#include "engine/content/Types.h"
#include "engine/objects/Scenes.h"
#include <algorithm>

namespace Veltrix::AccountServices::Login {
using Nimbal::LoginAccess::User;
using Utilities::LoginAccessControllerExtensions::IsRefusal;

void LoginRefreshController::Initialize()
{
    scenes += Scenes::Loaded() += [this](Scene& scene) {
        // Matched by name; a scene listed twice still starts one check.
        bool isListed = std::ranges::count(settings.refreshLoginScenes, scene.name, &SceneFieldUtility::SceneField::sceneName) > 0;
        if (isListed) Detach(CheckLogoutRefresh(settings.refreshLoginSceneLogoutDelay));
    };
}
void LoginRefreshController::Dispose()
{
    scenes.Clear();
    if (cancellationTokenSource) cancellationTokenSource->Cancel();
}
void LoginRefreshController::OnApplicationResume(double inactivity)
{
    DebugLog(Format("===> {0} OnApplicationResume: inactivity {1} > settings.interval {2}", ShortNameOf(*this), inactivity, settings.onResumeIntervalSeconds));
    // Strictly longer: with an interval of 10, a sleep of 10 seconds starts no check, one of 10.5
    // does.
    if (inactivity > settings.onResumeIntervalSeconds) Detach(CheckLogoutRefresh(0));
}
Task<> LoginRefreshController::CheckLogoutRefresh(int logoutDelay, bool wasRefused)
{
    if (!Login()->LoggedIn()) {
        DebugLog("===> CheckLogoutRefresh returns because not logged in");
        co_return;
    }
    // Set from here to the end of a check, so it also says that one is running.
    if (cancellationTokenSource) {
        DebugLog("===> CheckLogoutRefresh returns because already checking");
        co_return;
    }
    cancellationTokenSource.emplace();
    auto token = cancellationTokenSource->Token();
    // Kept from before the waits, to compare with whoever is logged in after them.
    User user = Login()->CurrentUser();
    DebugLog("===> Login session check. User: " + user->Id());
    // Held back until spinner and source are reset: a source left behind would turn away all later
    // checks.
    std::exception_ptr failure;
    try {
        bool isExpired = co_await IsExpired(wasRefused, token);
        if (isExpired) {
            DebugLog("===> Login session expired, logging out. User: " + user->Id());
            co_await Seconds(logoutDelay, token);
            // During the delay the user may have left or another may have come, who must not be
            // logged out for the old session.
            bool isStillHere = Login()->LoggedIn() && Login()->CurrentUser()->Id() == user->Id();
            if (isStillHere) co_await Login()->Logout(token, true);
            DebugLog("===> CheckLogoutRefresh, logout finalized");
        }
    } catch (...) { failure = std::current_exception(); }
    ShowSpinner(false);
    cancellationTokenSource->Cancel();                     // nobody takes the next check's spinner away
    cancellationTokenSource.reset();
    DebugLog("===> CheckLogoutRefresh finally");
    if (failure) std::rethrow_exception(failure);
}
// Refused, that is: whoever can't be asked plays on, and the next check asks again
Task<bool> LoginRefreshController::IsExpired(bool wasRefused, CancellationToken token)
{
    if (settings.simulateExpired) {
        if (settings.simulateExpiredDelay > 0) ShowSpinner(true);
        co_await Seconds(settings.simulateExpiredDelay, token);
        co_return true;
    }
    // In other cases the check runs without a spinner.
    if (wasRefused || Login()->SessionExpired()) {
        ShowSpinner(true);
        Detach(HideSpinnerLater(token));
    }
    std::exception_ptr failure;
    auto checking = wasRefused ? Login()->RefreshSession(token) : Nimbal::LoginAccess::LoginAccessControllerExtensions::CheckOrRefreshSession(Login(), token);
    try { co_await checking; }
    catch (...) { failure = std::current_exception(); }
    DebugLog("===> CheckLogoutRefresh, check or refresh ended");
    // Comes before the verdict, so a check that was cut short isn't taken for a refusal.
    token.ThrowIfCancelled();
    // No failure gives false, a refusal gives true; other failures go on to the warning and give
    // false, so nobody is logged out for them.
    if (!failure || IsRefusal(failure)) co_return failure != nullptr;
    Log::Warning("The session can't be refreshed now: " + TextOf(failure));
    co_return false;
}
Task<> LoginRefreshController::HideSpinnerLater(CancellationToken token)
{
    co_await Seconds(longestSpinner, token);
    ShowSpinner(false);
}

void LoginRefreshControllerInstaller::InstallBindings(Container& container)
{
    container.Make<LoginRefreshController, ApplicationEvents::IApplicationEventHandler>([settings = settings](Container& c) {
        // Held weakly, so the lambdas inside the controller don't keep the container alive.
        std::weak_ptr<Container> own = std::static_pointer_cast<Container>(c.shared_from_this());
        return std::make_shared<LoginRefreshController>([own] { return own.lock()->Get<Nimbal::LoginAccess::ILoginAccessController>(); },
            [own] { return own.lock()->Get<::Veltrix::Views::Spinners::SpinnerView>(); }, settings);
    }, Made::AtOnce);
}
DESCRIBE(LoginRefreshController::Settings) { FIELDS(debugLog, simulateExpired, simulateExpiredDelay, onResumeIntervalSeconds, refreshLoginScenes, refreshLoginSceneLogoutDelay) }
DESCRIBE(LoginRefreshControllerMonoInstaller, Component) { FIELDS(settings) }
}
