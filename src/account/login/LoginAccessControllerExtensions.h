#pragma once
#include "account/login/ILoginAccessForceLogoutController.h"
#include "cloud/LoginFailures.h"
#include "menus/dialogs/IUserDialogManager.h"

namespace Veltrix::AccountServices::StatusMenu::Views { class LoginAccessSimpleDialogView; }
// Logging in and out with the user in the loop: what goes on, what went wrong, whether to try again
namespace Veltrix::AccountServices::Login::Utilities::LoginAccessControllerExtensions {
using Nimbal::LoginAccess::ILoginAccessController;
using Nimbal::LoginAccess::User;
using Controller = std::shared_ptr<ILoginAccessController>;
using Dialogs = std::shared_ptr<UserDialog::IUserDialogManager>;
using Answer = Quiet<bool>;                                // cancelled: the dialog was closed without one

// In the present language; a missing text is its key
std::string Cancel();
std::string TryAgain();
std::string Ok();
std::string LogIn();
std::string LogOut();
std::string LoggingInTitle();
std::string LoggingInMessage();
std::string LoggingIn_Cancel();
std::string LoggingOut();
std::string WarnLoggedIn_Title();
std::string WarnLoggedIn_Message(const std::string& userName);
std::string ForceLogoutTitle();
std::string ForceLogoutWarning();
std::string LogoutAnyways();
std::string NoConnexion_Message();
std::string SomethingWrong_Message();
std::string LogOutDialogMessage(const std::string& userName);

// One that can't be read is deleted: the app then starts with nobody logged in
void LoadSessionSafely(ILoginAccessController& controller, Nimbal::Persistence::IFullDataStorage& storage);
// Both end as cancelled when the user does not want to wait; other failures are told to the user, then thrown
Task<User> LoginWithUserDialog(Controller controller, Dialogs userDialog, bool loggedInConfirmationMessageEnabled = false, CancellationToken cancellationToken = {});
Task<User> LogoutWithUserCancellation(Controller controller, Dialogs userDialog, bool showErrorMessage = false, CancellationToken cancellationToken = {});
// Asks first, through `view`. A log-out that fails may be tried again, and at last be forced. Null unless a second try succeeded.
Task<User> LogoutWithUserDialog(Controller controller, Ref<StatusMenu::Views::LoginAccessSimpleDialogView> view, Dialogs userDialog, int allowedRetries = 1, bool allowForceQuit = false,
    CancellationToken cancellationToken = {});
Task<Answer> DisplayLoginAccessErrorMessage(Dialogs userDialog, std::string title, std::exception_ptr e, bool allowTryAgain = false, CancellationToken cancellationToken = {});
// Its own words only: the log adds those of its causes, with a server's whole page among them
std::string MessageOf(const std::exception_ptr& failure);
Task<User> ForceLogout(Controller loginAccessController);
}
