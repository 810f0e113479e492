/*
 * Offers log-out and account deletion to parents, and carries out what they choose. The view only
 * shows buttons and raises events; the controller decides from the settings, the session and the
 * number of children. Initialize shows the buttons with the name at hand and may fetch the email
 * address, which shows them again. Logout asks first and, if the user is then logged out,
 * AfterLogout prepares an anonymous account and moves on to the next menu.
 */
#include "family/dialogs/TamboroAccountManagementView.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/dialogs/LogoutFlows.h"
#include "family/login/LoginService.h"
#include "family/service/ITamboroFamilyService.h"
#include "framework/app/AppQuitUtility.h"

namespace TamboroFamily::Profiles::View {
using Tamboro::Family::TamboroFamilyManager;
using Veltrix::AccountServices::Utilities::Quit::AppQuitUtility;

void TamboroAccountManagementView::Start()
{
    nimbal::ViewSystem::View::Start();
    auto offer = [this](const Ref<Button>& button, Event<>& event) {
        if (!button) return;
        button->Clicked.Add(this, [&event] { event(); });
        // Hidden until InitializeButtons decides. Start has to run before that, or it would hide
        // buttons that were already shown.
        button->object().SetActive(false);
    };
    offer(logoutButton, OnLogoutClick);
    offer(deleteAccountButton, OnDeleteAccountClick);
}
void TamboroAccountManagementView::InitializeButtons(const std::string& email, int numberOfRegisteredProfiles, bool logoutEnabled, bool deleteAccountEnabled)
{
    auto show = [&](const Ref<Button>& button, const Ref<TextWidget>& text, const char* key, bool on) {
        if (!button) return;
        // A family without registered children sees neither button, whatever the settings say.
        button->object().SetActive(on && numberOfRegisteredProfiles > 0);
        if (text) text->text = TamboroFamilyManager::Instance->LocalizeText(key, {email});
    };
    show(logoutButton, logoutButtonText, "account_logout", logoutEnabled);
    // Deletion is offered on iOS only, even when the settings allow it.
    show(deleteAccountButton, deleteAccountButtonText, "account_delete", deleteAccountEnabled && Device::Kind() == Platform::Ios);
}
using nimbal_View = nimbal::ViewSystem::View;
DESCRIBE(TamboroAccountManagementView, nimbal_View) { FIELDS(logoutButton, logoutButtonText, deleteAccountButton, deleteAccountButtonText) }

void TamboroAccountManagementViewController::Start()
{
    tamboroFamilyManager = TamboroFamilyManager::Instance;
    if (!view) return;
    // The exchange sets the flag and returns its old value, so a second tap during a log-out
    // starts nothing. Logout clears the flag.
    view->OnLogoutClick.Add(this, [this] { if (!std::exchange(isBusy, true)) Detach(Logout()); });
    view->OnDeleteAccountClick.Add(this, [this] {
        // The account is not deleted here: the page that does it opens first, then the app quits.
        Device::OpenAddress(tamboroFamilyManager->BackendSettings()->deleteAccountEndpoint);
        AppQuitUtility::Quit();
    });
}
void TamboroAccountManagementViewController::Initialize(int numberOfRegisteredProfiles)
{
    // Fetched here as well as in Start, so the two may run in either order.
    tamboroFamilyManager = TamboroFamilyManager::Instance;
    if (!tamboroFamilyManager) return;                     // testers look at the children without an account
    auto& data = *tamboroFamilyManager->Session->Data;
    // Filled only while empty, so a later call doesn't replace an address that AskForEmail has
    // fetched. The user's name stands in for a missing address.
    if (email.empty() && data.userData && data.userData->user) email = data.userData->user->email.empty() ? data.userData->user->username : data.userData->user->email;
    children = numberOfRegisteredProfiles;
    ShowButtons();
    // The exchange comes last, so the flag is set only when the other conditions hold. A call with
    // 0 children leaves it unset, and a later call with 2 can still ask. After that the service is
    // not asked again, even if it failed.
    if (children > 0 && !data.IsStubUser() && !isQuickProfileSelectMenu && !std::exchange(isEmailAsked, true)) Detach(AskForEmail());
}
void TamboroAccountManagementViewController::ShowButtons()
{
    auto& settings = *tamboroFamilyManager->Settings;
    bool isAccount = !tamboroFamilyManager->Session->Data->IsStubUser() && !isQuickProfileSelectMenu;
    if (view) view->InitializeButtons(email, children, isAccount && settings.logoutEnabled, isAccount && settings.deleteAccountEnabled);
}
Task<> TamboroAccountManagementViewController::AskForEmail()
{
    auto token = Token();
    try {
        auto told = co_await tamboroFamilyManager->Service->GetEmail(token);
        // The controller may be gone after the wait, so the token is checked before its fields are
        // touched. An empty reply keeps the name already shown.
        if (token.IsCancelled() || told.empty()) co_return;
        email = told;
        ShowButtons();
    } catch (...) { Log::Info("The account's address is not known now: " + Tamboro::Family::ClassOf(std::current_exception())); }
}

// ---- log-out ----------------------------------------------------------------------------------------------
// It is hidden when a child may have the tablet next, who would answer the question
void TamboroAccountManagementViewController::Disabled()
{
    // Destroying the requests ends the log-out question as Cancelled, which Logout takes as nobody
    // being logged out. Once the user is logged out this no longer applies, so the retry question
    // of AfterLogout stays open.
    if (isBusy && tamboroFamilyManager && tamboroFamilyManager->LoginAccessController->LoggedIn()) tamboroFamilyManager->UserDialogManager()->DestroyAllRequests();
}
Task<> TamboroAccountManagementViewController::Logout()
{
    auto token = Token();
    auto manager = tamboroFamilyManager;
    using namespace Runtime::Login::Utilities::LoginAccessControllerExtensions;
    // Kept rather than thrown at once, so that isBusy is reset first and the button works again
    // after a failure.
    std::exception_ptr failure;
    try {
        co_await LogoutWithUserDialog(manager->LoginAccessController, manager->UserDialogManager(), email, 1, true, token);
        // The dialog can also end with the user still logged in, so the login state decides, not
        // its return.
        if (!manager->LoginAccessController->LoggedIn()) co_await AfterLogout();
    } catch (const Cancelled&) { Log::Info("nobody is logged out"); }
    catch (...) { failure = std::current_exception(); }
    if (!token.IsCancelled()) isBusy = false;
    if (failure) std::rethrow_exception(failure);
}
// The tablet is as new. It needs an anonymous account before another parent can log in.
Task<> TamboroAccountManagementViewController::AfterLogout()
{
    auto manager = tamboroFamilyManager;
    auto token = Token();
    Log::Info("AfterLogout");
    while (!manager->IsInternetReachable()) if (!co_await TriesAgain()) co_return AppQuitUtility::Quit();
    bool isNew = true;
    try { co_await manager->LoginService->CreateStubUser(token); }
    catch (...) { isNew = false; }                         // the login service has reported it
    // Both capture the manager and not the controller, since they may run after this view has
    // gone.
    auto begin = [manager] { Detach(manager->GoToTamboroFamilyIntro()); };
    auto play = [manager] { Detach(manager->GoToGame()); };
    // The login menu needs the new anonymous account. If creating it failed, the intro starts
    // instead.
    if (isNew) co_await manager->GoToTamboroFamilyLoginMenu(true, false, false, play, begin);
    else begin();
}
Task<bool> TamboroAccountManagementViewController::TriesAgain()
{
    Log::Warning("Unable to continue with stub user creation without internet.");
    auto& manager = *tamboroFamilyManager;
    auto title = manager.LocalizeText("not_connected_to_internet"), message = manager.LocalizeText("verify_internet_connection"), again = manager.LocalizeText("retry"), quit = manager.LocalizeText("quit_app");
    auto answer = co_await Quietly(Tamboro::Family::UserDialogSystem::UserChoiceDialogExtension::RequestChoice(manager.UserDialogManager(), title, message, again, quit, false, Token()));
    // A question that ends without an answer counts as quit, so the loop in AfterLogout can't go
    // round unasked.
    co_return answer.value.value_or(false);
}
DESCRIBE(TamboroAccountManagementViewController, Component) { FIELDS(view, isQuickProfileSelectMenu) }
}
