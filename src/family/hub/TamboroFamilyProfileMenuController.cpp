#include "family/hub/TamboroFamilyProfileMenuController.h"
#include "family/core/TamboroFamilyManager.h"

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
    if (accountArea) accountArea->SetActive(true);         // the app may have been left at the gate
    if (IsFamily()) return Detach(LaunchProfileMenu());
    leaves = true;                                         // a parent who has logged in comes back here, another one plays
    auto back = [family = manager] { Detach(family->GoToProfileMenu()); };
    auto play = [family = manager] { Detach(family->GoToGame(true)); };
    Detach(manager->GoToTamboroFamilyLoginMenu(true, false, false, back, play));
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
    if (answer.cancelled) co_return;
    auto chosen = std::dynamic_pointer_cast<GameProfiles::ProfileScreenCompletion>(*answer.value);
    if (chosen && chosen->DidLogOut()) co_await manager->GoToTamboroFamilyIntro();
    else Play();
}
// Nobody is sent back here: without a chosen child "auto" plays
void TamboroFamilyProfileMenuController::Play() { if (manager && !std::exchange(leaves, true)) Detach(Leave()); }
Task<> TamboroFamilyProfileMenuController::Leave()
{
    std::exception_ptr failure;
    try { co_await manager->GoToGame(true); } catch (...) { failure = std::current_exception(); }
    leaves = false;                                        // whoever is still here may try again
    if (failure) std::rethrow_exception(failure);
}
bool TamboroFamilyProfileMenuController::IsFamily() const { return manager->LoginAccessController->LoggedIn() && !manager->Session->Data->IsStubUser(); }
DESCRIBE(TamboroFamilyProfileMenuController, Component) { FIELDS(gameProfileScreen, accountArea) }
}
