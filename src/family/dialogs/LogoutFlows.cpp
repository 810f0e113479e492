/*
 * Leads the parent through logging out. LogoutWithUserDialog asks first, then has Attempt log out
 * under a spinner and hand back the failure, if there is one. Failures are shown with
 * DisplayLoginAccessErrorMessage, which may offer another try, and Demand ends the whole flow as
 * cancelled once the parent declines. If the tries are used up, a forced log-out can be offered.
 * The short text functions look up the dialogs' words and need the manager to exist.
 */
#include "family/dialogs/LogoutFlows.h"
#include "cloud/LoginFailures.h"
#include "engine/web/Web.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/login/LoginService.h"

namespace TamboroFamily::Runtime::Login::Utilities::LoginAccessControllerExtensions {
using namespace Tamboro::Family;
using Veltrix::AccountServices::Login::Utilities::LoginAccessControllerExtensions::IsConnectionLost;
namespace Dialogs = UserDialogSystem::UserChoiceDialogExtension;

static std::string Text(const char* key) { return TamboroFamilyManager::Instance->LocalizeText(key); }
std::string Cancel() { return Text("cancel"); }
std::string TryAgain() { return Text("retry"); }
std::string LogIn() { return Text("login"); }
std::string LogOut() { return Text("logout"); }
std::string LogOutDialogMessage(const std::string& userName) { return TamboroFamilyManager::Instance->LocalizeText("logout_dialog_message", {userName}); }
std::string NoConnexion_Message() { return Text("not_connected_to_internet"); }
std::string SomethingWrong_Message() { return Text("generic_error_unexpected_message"); }
std::string Ok() { return Text("ok"); }
std::string ForceLogoutTitle() { return Text("force_logout_title"); }
std::string ForceLogoutWarning() { return Text("force_logout_warning"); }
std::string LogoutAnyways() { return Text("logout_anyways"); }
std::string LoggingOut() { return Text("logging_out"); }

Task<Quiet<bool>> DisplayLoginAccessErrorMessage(AnyManager userDialog, std::string title, std::exception_ptr failure, bool allowTryAgain, CancellationToken cancellation)
{
    Log::Info("DisplayLoginAccessErrorMessage");
    // An empty cancel label goes with the plain ok, when there is nothing to choose.
    auto ok = allowTryAgain ? TryAgain() : Ok(), cancel = allowTryAgain ? Cancel() : "";
    // A lost connection or a missing answer gets its own message and is not logged as an error.
    if (IsConnectionLost(failure) || FindFailure<NoAnswer>(failure)) co_return co_await Quietly(Dialogs::RequestAlert(userDialog, title, NoConnexion_Message(), ok, cancellation));
    Log::Error("Something went wrong during the log-out: " + ClassOf(failure));
    co_return co_await Quietly(Dialogs::RequestChoice(userDialog, title, SomethingWrong_Message(), ok, cancel, false, cancellation));
}
Task<std::string> LogoutWithSpinner(Controller controller, Spinner spinner, CancellationToken cancellation, bool forceLogout)
{
    // The hold lasts until the log-out has ended or thrown, so the spinner is gone before a dialog
    // reports the failure.
    Veltrix::Views::Spinners::SpinnerHold busy(spinner, controller.get());
    co_return co_await controller->Logout(cancellation, forceLogout);
}
// What support finds in a report. Of each cause its class: its text may quote what is nobody else's business.
void PrintInnerExceptionsRecursivly(const std::exception_ptr& failure, int depth)
{
    // The recursion ends at the failure without an inner cause. Depth counts from 1 for the first
    // cause, as LogExceptionToConsole has already logged the failure itself.
    auto cause = InnerOf(failure);
    if (!cause) return;
    Log::Warning(Format("InnerException {0}: {1}", depth, ClassOf(cause)));
    PrintInnerExceptionsRecursivly(cause, depth + 1);
}
void LogExceptionToConsole(const std::exception_ptr& failure)
{
    Log::Warning("The log-out failed: " + ClassOf(failure));
    PrintInnerExceptionsRecursivly(failure, 1);
}
// Nothing, or why they are still logged in
static Task<std::exception_ptr> Attempt(Controller controller, CancellationToken cancellation)
{
    try { co_await LogoutWithSpinner(controller, TamboroFamilyManager::Instance->Spinner(), cancellation); }
    catch (...) {
        // Cancelling by the caller's own token passes through as an exception, and no error dialog
        // follows.
        if (cancellation.IsCancelled()) throw;             // else a newer request came between, and the parent has to know
        auto failure = std::current_exception();
        LogExceptionToConsole(failure);
        co_return failure;
    }
    co_return nullptr;
}
static void Demand(const Quiet<bool>& answer, const char* question)
{
    // A dialog that ended without an answer counts as a refusal. The number in the log tells which
    // question it was: 1 the first, 2 another try, 3 the forced log-out.
    if (answer.value.value_or(false)) return;
    Log::Info(std::string("The user cancelled the logout process ") + question);
    throw Cancelled();
}
Task<> LogoutWithUserDialog(Controller controller, AnyManager userDialog, std::string email, int allowedRetries, bool allowForceQuit, CancellationToken cancellation)
{
    // The retries come on top of the first attempt: with allowedRetries at 2 there are up to
    // three. If all fail and force is not allowed, the last failure is shown with a plain ok and
    // the task ends normally, so a normal end doesn't prove that the account is logged out.
    auto sure = co_await Quietly(Dialogs::RequestChoice(userDialog, LogOut(), LogOutDialogMessage(email), LogOut(), Cancel(), false, cancellation));
    Demand(sure, "1");
    auto first = co_await Attempt(controller, cancellation);
    if (!first) co_return;
    // Without retries the loop is skipped, so the failure has to be shown here. The answer is not
    // used.
    if (allowedRetries == 0) co_await DisplayLoginAccessErrorMessage(userDialog, LogOut(), first, false, cancellation);
    for (; allowedRetries > 0; --allowedRetries) {
        auto again = co_await DisplayLoginAccessErrorMessage(userDialog, LogOut(), first, true, cancellation);
        Demand(again, "2");
        auto failure = co_await Attempt(controller, cancellation);
        if (!failure) co_return;
        // When force is allowed, the last failure is not shown, since the question about the
        // forced log-out follows.
        if (allowedRetries == 1 && !allowForceQuit) co_await DisplayLoginAccessErrorMessage(userDialog, LogOut(), failure, false, cancellation);
    }
    if (!allowForceQuit) co_return;
    co_await Seconds(0.2f, cancellation);
    auto anyway = co_await Quietly(Dialogs::RequestChoice(userDialog, ForceLogoutTitle(), ForceLogoutWarning(), LogoutAnyways(), Cancel(), false, cancellation));
    Demand(anyway, "3");
    // A fresh token keeps the caller's cancellation from stopping the forced log-out once the
    // parent has agreed. A failure here goes to the caller.
    co_await controller->Logout(CancellationToken(), true);
}
}
