/*
 * Leads a teacher from the start screen into a play session. Play first tries the session that is
 * left; if it holds, or just can't be checked, HandleSuccessfulLogin starts the game, else
 * SetupLogin waits for the button. A click runs Login and Attempt, and a failure is explained
 * before the button is offered again. Dispose cancels all of it through the ending source.
 */
#include "account/login/ScreenTeacherFlowController.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/login/UserPlaySessions.h"

namespace Veltrix::AccountServices::Login::Controllers {
using Utilities::LoginAccessControllerExtensions::DisplayLoginAccessErrorMessage;
using Utilities::LoginAccessControllerExtensions::IsRefusal;
using Utilities::LoginAccessControllerExtensions::LogIn;

Task<> ScreenTeacherFlowController::Play(CancellationToken cancellationToken)
{
    std::vector<CancellationToken> ends{cancellationToken, ending.Token()};
    auto token = CancellationSource::Linked(ends).Token();
    std::exception_ptr failure;
    ShowIntroSpinner(true);
    try {
        co_await Seconds(0.5f, token);
        ShowIntroSpinner(false);
        if (view) view->SetVisible(true);
        auto checked = Nimbal::LoginAccess::LoginAccessControllerExtensions::CheckOrRefreshSession(loginAccessController, token);
        co_await checked;
    } catch (...) { failure = std::current_exception(); }
    ShowIntroSpinner(false);
    // Order matters: a cancel is neither a success nor a refusal. After that, a refusal or a
    // missing login asks for a new one, while a lost connection with the user still logged in lets
    // them play.
    if (token.IsCancelled() || (failure && FindFailure<Cancelled>(failure))) Log::Info("Refresh cancelled");
    else if (failure && (IsRefusal(failure) || !loginAccessController->LoggedIn())) SetupLogin();
    else Detach(HandleSuccessfulLogin());
}
void ScreenTeacherFlowController::SetupLogin()
{
    if (!view) return;
    view->StartLogin();
    // Assigned to the same slots at each setup, so the new handlers take the place of the old.
    loginClicked = view->onLoginClicked += [this] { Detach(Login()); };
    cancelClicked = view->onCancelClicked += [this] { loginCancellation.Cancel(); };
}
Task<> ScreenTeacherFlowController::Attempt(CancellationToken token)
{
    co_await Seconds(0.35f, token);
    auto isFree = [this] { return !loggingIn; };           // a cancelled attempt may still be undoing what it did
    co_await Until(isFree, token);
    Slot over;
    // Clears the mark when this coroutine ends, be it by success, failure or cancel; otherwise the
    // next attempt would wait forever.
    over = Subscription([this] { loggingIn = false; });
    loggingIn = true;
    auto login = loginAccessController->Login(token);
    co_await login;
}
Task<> ScreenTeacherFlowController::Login()
{
    std::vector<CancellationToken> ends{ending.Token()};
    // A new source for each login, since a cancelled one can't be used again; linked to ending, so
    // Dispose stops it too.
    loginCancellation = CancellationSource::Linked(ends);
    auto token = loginCancellation.Token();
    std::exception_ptr failure;
    try {
        auto attempt = Attempt(token);
        co_await attempt;
    } catch (...) { failure = std::current_exception(); }
    if (!failure) Detach(HandleSuccessfulLogin());
    else if (!FindFailure<Cancelled>(failure)) Detach(HandleFailedLogin(failure));
    else {
        // After the view's own cancel button the handlers of the last SetupLogin still stand, and
        // nothing more is done.
        Log::Info("Login cancelled");
        if (!token.IsCancelled()) SetupLogin();            // on the login page: the view does not know
    }
}
Task<> ScreenTeacherFlowController::HandleSuccessfulLogin()
{
    // Not waited for, so a slow network doesn't hold up the start.
    UserSession::SynchronizeBehind(profileManager);
    std::exception_ptr failure;
    try {
        auto start = userPlaySessionManager->Start();
        co_await start;
    } catch (...) { failure = std::current_exception(); }
    if (failure && !ending.IsCancelled()) Detach(HandleFailedLogin(failure));
}
Task<> ScreenTeacherFlowController::HandleFailedLogin(std::exception_ptr error)
{
    if (view) view->HandleError();
    auto told = DisplayLoginAccessErrorMessage(userDialog, LogIn(), error, false, ending.Token());
    co_await told;
    // Not before the dialog has ended, and not after Dispose.
    if (!ending.IsCancelled()) SetupLogin();
}
void ScreenTeacherFlowController::Dispose()
{
    ending.Cancel();
    ShowIntroSpinner(false);
    loginClicked.End();
    cancelClicked.End();
}
}
