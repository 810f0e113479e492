#pragma once
#include "family/dialogs/UserChoiceDialogExtension.h"
#include "family/login/ILoginAccessController.h"
#include "framework/views/Spinners.h"

// Logging out with the parent in the loop: a question, what went wrong, once more, and at last without the account
namespace TamboroFamily::Runtime::Login::Utilities::LoginAccessControllerExtensions {
using Controller = std::shared_ptr<Tamboro::Family::Login::ILoginAccessController>;
using Tamboro::Family::UserDialogSystem::AnyManager;
using Spinner = Ref<Veltrix::Views::Spinners::SpinnerView>;

std::string Cancel();
std::string TryAgain();
std::string LogIn();
std::string LogOut();
std::string LogOutDialogMessage(const std::string& userName);
std::string NoConnexion_Message();
std::string SomethingWrong_Message();
std::string Ok();
std::string ForceLogoutTitle();
std::string ForceLogoutWarning();
std::string LogoutAnyways();
std::string LoggingOut();

Task<Quiet<bool>> DisplayLoginAccessErrorMessage(AnyManager userDialog, std::string title, std::exception_ptr failure, bool allowTryAgain, CancellationToken cancellation = {});
Task<std::string> LogoutWithSpinner(Controller controller, Spinner spinner, CancellationToken cancellation = {}, bool forceLogout = false);
void LogExceptionToConsole(const std::exception_ptr& failure);         // with what caused it
void PrintInnerExceptionsRecursivly(const std::exception_ptr& failure, int depth);
// Ends as cancelled when the parent backs out
Task<> LogoutWithUserDialog(Controller controller, AnyManager userDialog, std::string email, int allowedRetries, bool allowForceQuit, CancellationToken cancellation = {});
}
