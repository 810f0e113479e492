#include "family/hub/TamboroFamilyProfileMenuController.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/login/LoginService.h"

namespace Tamboro::Family {
void TamboroFamilyProfileMenuController::Start()
{
    manager = TamboroFamilyManager::Instance;
    if (!manager) return;
    manager->Analytics->LogEvent("Reach In-game Parent Gate Screen");
    Ref<TamboroFamilyProfileMenuController> me = this;
    manager->GoTroughParentGate([me] { if (me) me->AfterParentGate(); }, [me] { if (me) me->GateClosed(); }, true);
}
void TamboroFamilyProfileMenuController::AfterParentGate()
{
    Log::Info("AfterParentGate");
    if (IsFamily()) Detach(LaunchProfileMenu()); else page->SetVisible(true);
}
// A child closes it too: the family's children may choose, but nobody logs out
void TamboroFamilyProfileMenuController::GateClosed()
{
    auto& profiles = *manager->ProfileManager;
    if (!IsFamily() || profiles.Current() || profiles.Count() == 0) return Play();
    if (accountArea) accountArea->SetActive(false);
    Detach(LaunchProfileMenu());
}
Task<> TamboroFamilyProfileMenuController::LaunchProfileMenu()
{
    manager->Analytics->LogEvent("Reach Profile Screen");
    Log::Info("LaunchProfileMenu");
    auto answer = co_await Quietly(gameProfileScreen->Launch(manager, nullptr, Token()));
    if (!answer.cancelled) Play();
}
// Nobody is sent back here: without a chosen child "auto" plays
void TamboroFamilyProfileMenuController::Play() { if (manager && !std::exchange(leaves, true)) Detach(manager->GoToGame(true)); }
bool TamboroFamilyProfileMenuController::IsFamily() const { return manager->LoginAccessController->LoggedIn() && !manager->Session->Data->IsStubUser(); }

// ---- login ------------------------------------------------------------------------------------------------------
void TamboroFamilyProfileMenuController::LogIn()
{
    Ref<TamboroFamilyProfileMenuController> me = this;
    if (!leaves) manager->InternetGate->EnsureInternetReachable([me] { if (me) Detach(me->LogInByPage()); }, true);
}
Task<> TamboroFamilyProfileMenuController::LogInByPage()
{
    auto login = manager->LoginAccessController;
    login->CancelAttempt();                                // a page that was closed never answers: it opens anew
    auto token = co_await login->Login(Token());
    if (Token().IsCancelled() || !token) co_return;
    try { co_await manager->LoginService->LoginWithBrowserToken(token, Token()); }
    catch (const Failure&) {}                              // the parent has read it
    if (Token().IsCancelled() || !IsFamily()) co_return;
    page->SetVisible(false);
    co_await LaunchProfileMenu();
}
DESCRIBE(TamboroFamilyProfileMenuController, Component) { FIELDS(page, gameProfileScreen, accountArea) METHOD(Play) METHOD(LogIn) }
}
