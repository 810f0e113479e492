#include "family/core/TamboroFamilyIntroController.h"
#include "family/core/TamboroFamilyManager.h"

namespace Tamboro::Family {
void TamboroFamilyIntroController::Start()
{
    manager = TamboroFamilyManager::Instance;
    if (manager) Detach(Initialize());
}
Task<> TamboroFamilyIntroController::Initialize()
{
    auto isReady = [&] { return manager->Initialized; };
    co_await Until(isReady, Token());
    GoToGameOrAppsHub();
}
void TamboroFamilyIntroController::GoToGameOrAppsHub()
{
    ++manager->Session->Data->sessionCount;
    manager->Session->Save();
    manager->GoToGameOrAppsHub();
}
DESCRIBE(TamboroFamilyIntroController, Component) { FIELDS(loadingScreen) }
}
