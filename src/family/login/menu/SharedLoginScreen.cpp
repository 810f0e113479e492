/*
 * Offers the accounts of a shared keystore one at a time and completes with whether one of them
 * was logged in. The view turns its buttons into events; the controller listens to them, and both
 * a refusal and a failed login lead to the next account. An id counts as used up from the moment
 * it is shown, and that list is not cleared by a new launch, so the same controller doesn't offer
 * an account twice.
 */
#include "family/login/menu/SharedLoginScreen.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/login/LoginService.h"
#include <algorithm>

namespace Tamboro::Family::Login {
// ---- what is seen -----------------------------------------------------------------------------------------------
void SharedLoginScreenView::Start()
{
    View::Start();
    dontUseAccountButton->Clicked.Add(this, [this] { OnDontUseAccountClicked(); });
    continueButton->Clicked.Add(this, [this] { OnContinueClicked(); });
    // SetUser may have run before this; then the name and buttons that it has shown must stay.
    if (hasUser) return;
    ToggleButtons(false);
    for (auto& text : {username, loggedInLabel}) text->object().SetActive(false);
}
void SharedLoginScreenView::SetUser(const std::string& userName)
{
    hasUser = true;
    ToggleButtons(true);
    username->text = userName;
    for (auto& text : {username, loggedInLabel}) text->object().SetActive(true);
}
void SharedLoginScreenView::ToggleButtons(bool active) { for (auto& button : {continueButton, dontUseAccountButton}) button->object().SetActive(active); }
DESCRIBE(SharedLoginScreenView, nimbal::ViewSystem::View) { FIELDS(continueButton, dontUseAccountButton, loggedInLabel, username, spinner) }

// ---- one account after the other ----------------------------------------------------------------------------------
void SharedLoginScreenViewController::LaunchScreen(const AnyData& data)
{
    // Drops the handlers of an earlier launch, so that one click isn't answered twice.
    listening.Clear();
    listening += Screen()->OnDontUseAccountClick += [this] { OnDontUseAccountClick(); };
    listening += Screen()->OnContinueClick += [this] { OnContinueClick(); };
    auto service = Manager->LoginService;
    sharedUsersList = service->SharedLogins()->GetUsersFromSharedKeystore(dynamic_cast<SharedLoginScreenLaunchData&>(*data).clearCache, true, service->Environment());
    auto& login = *Manager->LoginAccessController;
    // Whoever is logged in already isn't offered again; a stub user doesn't count as logged in.
    if (login.LoggedIn() && !login.CurrentUserIsStubUser()) usedUpUserIDs.push_back(login.CurrentUserID());
    // This is true for an empty list too, so no accounts and only used-up ones end alike.
    if (std::ranges::all_of(sharedUsersList.users, [this](auto& user) { return IsUsedUp(user); })) {
        Log::Info("SharedLoginScreenViewController found no shared users");
        return Complete(std::make_shared<SharedLoginScreenCompletion>(false));
    }
    sharedUsers = sharedUsersList.users;
    userIndex = 0;
    Analytics()->LogEvent("Reach Shared Login");
    ShowNextUserIfAvailable();
}
bool SharedLoginScreenViewController::IsUsedUp(const SharedLoginUser& user) const { return std::ranges::count(usedUpUserIDs, user.uuid) > 0; }
const SharedLoginUser* SharedLoginScreenViewController::GetNextUser()
{
    while (userIndex < sharedUsers.size() && IsUsedUp(sharedUsers[userIndex])) ++userIndex;
    // The pointer leads into sharedUsers. With accounts A, B, C and A, B used up, index 0 moves on
    // to 2 and C is returned; with C used up too it is null.
    return userIndex < sharedUsers.size() ? &sharedUsers[userIndex] : nullptr;
}
void SharedLoginScreenViewController::ShowNextUserIfAvailable()
{
    if (auto* next = GetNextUser()) {
        selectedUser = *next;
        Screen()->SetUser(selectedUser.username);
        return usedUpUserIDs.push_back(selectedUser.uuid);
    }
    Log::Info("ShowNextUserIfAvailable no more available users to display");
    Analytics()->LogEvent("Shared Authentication Complete Without Logging In");
    Complete(std::make_shared<SharedLoginScreenCompletion>(false));
}
void SharedLoginScreenViewController::SkipCurrentUserAndTryNext()
{
    ++userIndex;
    ShowNextUserIfAvailable();
}
void SharedLoginScreenViewController::OnDontUseAccountClick()
{
    Analytics()->LogEvent("Shared Authentication Skip Account");
    SkipCurrentUserAndTryNext();
}
// Without internet the account stays on offer
void SharedLoginScreenViewController::OnContinueClick()
{
    Analytics()->LogEvent("Shared Authentication Continue");
    // The buttons go while the login runs, so a second tap can't start another. After a failure
    // SetUser brings them back for the next account.
    Screen()->ShowSpinnerAndDisableButtons();
    auto login = [this] { Detach(Continue()); };
    if (Manager->IsInternetReachable()) return login();
    // The callbacks hold a bare this, so the popup is kept for Destroyed to dispose of. The last
    // one brings the buttons back for the same account, since userIndex hasn't moved.
    noConnection = Manager->InternetGate->ShowNoConnectionPopup(login, true, [this] { Screen()->HideSpinnerAndEnableButtons(); });
}
Task<> SharedLoginScreenViewController::Continue()
{
    bool isDone = true;
    try { co_await Manager->LoginService->LoginWithSharedLoginUser(selectedUser, Token()); }
    catch (...) { isDone = false; }                        // the login service has reported it
    // The catch above takes a cancellation as well; without this check it would count as a failed
    // login and bring up the next account.
    if (Token().IsCancelled()) co_return;
    if (isDone) OnLoginSuccess();
    else OnLoginFailed();
}
void SharedLoginScreenViewController::OnLoginSuccess() { Complete(std::make_shared<SharedLoginScreenCompletion>(true)); }
void SharedLoginScreenViewController::OnLoginFailed() { SkipCurrentUserAndTryNext(); }
void SharedLoginScreenViewController::Destroyed()
{
    // Events and popup are cut off before the base class ends, since their handlers use this
    // object.
    listening.End();
    if (noConnection) noConnection->Dispose();
    ScreenController::Destroyed();
}
DESCRIBE(SharedLoginScreenViewController, ScreenController) {}
}
