/*
 * Runs log-ins and log-outs beside dialogs and turns their failures into messages, questions or
 * exceptions. BesideDialog is the core: it lets the work and a dialog run together until one of
 * them is done, and the login and the cancellable log-out are built on it. LogoutWithUserDialog
 * goes further: it asks in a view, tries, offers to try again through the cancellable log-out, and
 * may end with ForceLogout. Cancelled means throughout that someone stopped waiting, and brings no
 * error message.
 */
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/localization/LegacyLocalizationManager.h"
#include "account/statusmenu/LoginAccessSimpleDialogView.h"
#include "cloud/storage/CloudStorage.h"
#include "engine/web/Web.h"

namespace Veltrix::AccountServices::Login::Utilities::LoginAccessControllerExtensions {
using namespace UserDialog::UserChoiceDialogExtension;
using Localization::LegacyLocalizationManager;
using Nimbal::LoginAccess::LoginAccessController;
using StatusMenu::Views::LoginAccessSimpleDialogView;
using UserDialog::DialogRequest;
using ViewState = LoginAccessSimpleDialogView::ViewState;

// These look the text up at each call, so a dialog opened after a change of language has the new
// one.
std::string Cancel() { return LegacyLocalizationManager::Get("Veltrix.Cancel"); }
std::string TryAgain() { return LegacyLocalizationManager::Get("Veltrix.TryAgain"); }
std::string Ok() { return LegacyLocalizationManager::Get("Veltrix.Ok"); }
std::string LogIn() { return LegacyLocalizationManager::Get("Veltrix.Login.LogIn"); }
std::string LogOut() { return LegacyLocalizationManager::Get("Veltrix.Login.LogOut"); }
std::string LoggingInTitle() { return LegacyLocalizationManager::Get("Veltrix.Login.LoggingIn.Title"); }
std::string LoggingInMessage() { return LegacyLocalizationManager::Get("Veltrix.Login.LoggingIn.Message"); }
std::string LoggingIn_Cancel() { return LegacyLocalizationManager::Get("Veltrix.Login.LoggingIn.Cancel"); }
std::string LoggingOut() { return LegacyLocalizationManager::Get("Veltrix.Login.LoggingOut"); }
std::string WarnLoggedIn_Title() { return LegacyLocalizationManager::Get("Veltrix.Login.LogIn.SuccessDialog.Title"); }
std::string WarnLoggedIn_Message(const std::string& userName) { return LegacyLocalizationManager::Get("Veltrix.Login.LogIn.SuccessDialog.Message", {userName}); }
std::string ForceLogoutTitle() { return LegacyLocalizationManager::Get("Veltrix.Login.ForceLogoutTitle"); }
std::string ForceLogoutWarning() { return LegacyLocalizationManager::Get("Veltrix.Login.ForceLogoutWarning"); }
std::string LogoutAnyways() { return LegacyLocalizationManager::Get("Veltrix.Login.LogoutAnyways"); }
std::string NoConnexion_Message() { return LegacyLocalizationManager::Get("Veltrix.Dialog.NoConnexion.Message"); }
std::string SomethingWrong_Message() { return LegacyLocalizationManager::Get("Veltrix.Dialog.SomethingWrong.Message"); }
std::string LogOutDialogMessage(const std::string& userName) { return LegacyLocalizationManager::Get("Veltrix.StatusMenu.LogoutDialogMessage", {userName}); }

void LoadSessionSafely(ILoginAccessController& controller, Nimbal::Persistence::IFullDataStorage& storage)
{
    try { controller.LoadSession(); }
    catch (const std::exception&) {
        // Logged and not thrown on, so the start of the app continues.
        Log::Failure(std::make_exception_ptr(Failure("LoginAccess.LoadSession Deserialization issue workaround", std::current_exception())));
        // If it stayed, the next start would read the same data and fail again.
        storage.DeleteKey(LoginAccessController::Key);
    }
}
// A dialog that is closed or cancelled gives an Answer without a value instead of an exception, so
// callers can read it with value_or(false).
static Task<Answer> Ask(Dialogs userDialog, DialogRequest request, CancellationToken token) { return Quietly(RequestChoice(std::move(userDialog), std::move(request), std::move(token))); }
std::string MessageOf(const std::exception_ptr& failure)
{
    // Gives an empty text for a failure that holds no std::exception.
    auto* own = FindFailure<std::exception>(failure);
    return own ? own->what() : "";
}
Task<Answer> DisplayLoginAccessErrorMessage(Dialogs userDialog, std::string title, std::exception_ptr e, bool allowTryAgain, CancellationToken cancellationToken)
{
    // A lost connection gets its own text and picture and isn't logged as a failure; whatever else
    // went wrong is.
    bool isOffline = IsConnectionLost(e);
    if (!isOffline) Log::Failure(std::make_exception_ptr(Failure("Something went wrong during logging. " + MessageOf(e), e)));
    // With allowTryAgain the buttons are TryAgain and Cancel, so true means another try. Without
    // it there is just Ok, and the answer decides nothing.
    DialogRequest request{std::move(title), isOffline ? NoConnexion_Message() : SomethingWrong_Message(), allowTryAgain ? TryAgain() : Ok(), allowTryAgain ? Cancel() : "", false, isOffline ? "Pictures/Account/note-torn" : ""};
    return Ask(std::move(userDialog), std::move(request), std::move(cancellationToken));
}

// Does the work beside a dialog with which the user can stop it. Work that has come through all the same counts: nobody shall
// be told that a child is still logged in, or out, who is not.
static Task<User> BesideDialog(std::function<Task<User>(CancellationToken)> work, Dialogs userDialog, DialogRequest request, CancellationToken token)
{
    std::vector<CancellationToken> ends{token};
    // One source for both sides: it ends with the caller's token or by the Cancel below.
    auto either = CancellationSource::Linked(ends);
    auto working = work(either.Token());
    auto dialog = Ask(std::move(userDialog), std::move(request), either.Token());
    auto isOver = [&] { return working.Done() || dialog.Done(); };
    if (!isOver()) co_await Until(isOver);
    // Must be read before Cancel: that may finish the work at once, and the stop would then look
    // like a failure of the work itself.
    bool isStopped = !working.Done();
    either.Cancel();                                       // closes the dialog, or stops the work
    try { co_return co_await working; }
    catch (...) {
        // Work that is broken off may fail with some other error, such as a lost connection. It is
        // reported as Cancelled so that the callers show no message for it.
        if (isStopped) throw Cancelled();
        throw;
    }
}
Task<User> LoginWithUserDialog(Controller controller, Dialogs userDialog, bool loggedInConfirmationMessageEnabled, CancellationToken cancellationToken)
{
    // C++ allows no co_await inside a catch block, so the failure is kept and the dialog for it
    // opened afterwards.
    std::exception_ptr failure;
    try {
        DialogRequest request{LoggingInTitle(), LoggingInMessage(), LoggingIn_Cancel(), "", true};
        auto loggingIn = BesideDialog([controller](CancellationToken t) { return controller->Login(std::move(t)); }, userDialog, request, cancellationToken);
        User user = co_await loggingIn;
        DialogRequest welcome{WarnLoggedIn_Title(), WarnLoggedIn_Message(user->UserName()), Ok(), ""};
        // Detached, so the login returns its user at once while the welcome is still on the
        // screen.
        if (loggedInConfirmationMessageEnabled) Detach(Ask(userDialog, std::move(welcome), cancellationToken));
        co_return user;
    } catch (...) { failure = std::current_exception(); }
    // Awaited before the rethrow: the caller learns of the failure when the user has closed the
    // message.
    if (!FindFailure<Cancelled>(failure)) co_await DisplayLoginAccessErrorMessage(userDialog, LogIn(), failure, false, cancellationToken);
    std::rethrow_exception(failure);
}
Task<User> LogoutWithUserCancellation(Controller controller, Dialogs userDialog, bool showErrorMessage, CancellationToken cancellationToken)
{
    std::exception_ptr failure;
    try {
        DialogRequest request{LogOut(), LoggingOut(), Cancel(), "", true};
        auto loggingOut = BesideDialog([controller](CancellationToken t) { return controller->Logout(std::move(t), false); }, userDialog, request, cancellationToken);
        co_return co_await loggingOut;
    } catch (...) { failure = std::current_exception(); }
    if (!FindFailure<Cancelled>(failure)) {
        if (!controller->LoggedIn()) Log::Error("The logout was cancelled but too late");
        // LogoutWithUserDialog leaves this off, as it asks with a dialog of its own before each
        // further try.
        if (showErrorMessage) co_await DisplayLoginAccessErrorMessage(userDialog, LogOut(), failure, false, cancellationToken);
    }
    std::rethrow_exception(failure);
}

// ---- a log-out with its question -------------------------------------------------------------------------
static Task<bool> IsConfirmed(Ref<LoginAccessSimpleDialogView> view, CancellationToken token)
{
    // Just OnValidate answers true. Cancel, close, a change of visibility and a cancelled token
    // all answer false.
    Completion<bool> answer;
    Subscriptions events;
    view->SetState(ViewState::Interactive);
    // Shown before OnVisibleChange is subscribed below; otherwise showing the view would itself
    // answer false.
    if (!view->Visible()) view->SetVisible(true);
    events += view->OnValidate += [answer]() mutable { answer.Set(true); };
    events += view->OnCancel += [answer]() mutable { answer.Set(false); };
    events += view->OnClose += [answer]() mutable { answer.Set(false); };
    events += view->OnVisibleChange += [answer](auto&) mutable { answer.Set(false); };
    token.OnCancel([answer]() mutable { answer.Set(false); });
    co_return co_await answer.Wait();
}
// The view may have gone during a wait, so it is tested here and not by each caller.
static void Hide(const Ref<LoginAccessSimpleDialogView>& view) { if (view) view->SetVisible(false); }
// Why it failed; null after a success, or if the user did not want to wait
static Task<std::exception_ptr> LogoutBehind(Ref<LoginAccessSimpleDialogView> view, Controller controller)
{
    CancellationSource source;
    Slot closed;
    // Closing the view while it waits cancels the log-out. The Cancelled that follows leaves
    // failure null, so LogoutWithUserDialog stops without a message.
    closed = view->OnClose += [source]() mutable { source.Cancel(); };
    view->SetState(ViewState::Waiting);
    std::exception_ptr failure;
    try {
        co_await controller->Logout(source.Token(), false);
        // Reached after a success; after a failure LogoutWithUserDialog hides the view itself,
        // before it opens a dialog.
        Hide(view);
    }
    catch (const Cancelled&) {}
    catch (...) { failure = std::current_exception(); }
    co_return failure;
}
static Task<> OfferForce(Controller controller, Dialogs userDialog, CancellationToken token)
{
    co_await Seconds(0.2f);
    DialogRequest request{ForceLogoutTitle(), ForceLogoutWarning(), LogoutAnyways(), Cancel()};
    Answer answer = co_await Ask(userDialog, std::move(request), token);
    // A dialog closed without an answer counts as no: it takes the LogoutAnyways button to force.
    if (answer.value.value_or(false)) co_await ForceLogout(controller);
}
// Once it is confirmed, nothing ends with the scene: a newer game may open meanwhile, most likely as the network comes back
Task<User> LogoutWithUserDialog(Controller controller, Ref<LoginAccessSimpleDialogView> view, Dialogs userDialog, int allowedRetries, bool allowForceQuit, CancellationToken token)
{
    bool yes = co_await IsConfirmed(view, token);
    // The question may have stayed open for long, so the view is tested again before it is used to
    // wait behind.
    if (!yes || !view) co_return nullptr;
    CancellationSource out;                                // perhaps by another log-out: then nothing is left to tell or to ask
    Slot leaving;
    // A user that becomes null means that somebody has logged out, by whatever way. Cancelling out
    // then also closes the error dialog or force question that was opened with its token.
    leaving = controller->OnCurrentUserChanged += [out](const User& user) mutable { if (!user) out.Cancel(); };
    std::exception_ptr failure = co_await LogoutBehind(view, controller);
    if (!failure) co_return nullptr;
    Hide(view);
    // The try failed, yet the user may be gone through another log-out: then an error message
    // would be untrue.
    if (out.IsCancelled()) co_return nullptr;
    // Without retries the message has just an Ok; whether force is offered afterwards depends on
    // allowForceQuit alone.
    if (allowedRetries == 0) co_await DisplayLoginAccessErrorMessage(userDialog, LogOut(), failure, false, out.Token());
    // With allowedRetries 1 the question comes once. A yes tries again: success returns the user,
    // a failure brings the count to 0 and leads on to the force offer, if that is allowed. A no,
    // or a closed dialog, ends it all without that offer.
    for (; allowedRetries > 0; --allowedRetries) {
        Answer again = co_await DisplayLoginAccessErrorMessage(userDialog, LogOut(), failure, true, out.Token());
        if (!again.value.value_or(false)) co_return nullptr;
        // A failed try is swallowed here, since the next round's question or the force offer takes
        // its place.
        try { co_return co_await LogoutWithUserCancellation(controller, userDialog); } catch (const std::exception&) {}
    }
    if (allowForceQuit) co_await OfferForce(controller, userDialog, out.Token());
    co_return nullptr;
}
Task<User> ForceLogout(Controller loginAccessController)
{
    // Asked first, because a controller that can force may have more to undo than the session.
    // This function is no coroutine, so the logic_error for an unsuitable controller is thrown at
    // the call and not when the task is awaited.
    if (auto* forcing = dynamic_cast<ILoginAccessForceLogoutController*>(loginAccessController.get())) return forcing->ForceLogout();
    // The empty token leaves nobody a way to stop this log-out.
    if (std::dynamic_pointer_cast<LoginAccessController>(loginAccessController)) return loginAccessController->Logout({}, false);
    throw std::logic_error("Impossible to force logout with controller " + ShortNameOf(*loginAccessController));
}
}
