#include "family/hub/TamboroFamilyProfileMenuController.h"
#include "family/core/TamboroFamilyManager.h"

namespace Tamboro::Family {
void TamboroFamilyProfileMenuController::Start()
{
    manager = TamboroFamilyManager::Instance;
    if (!manager) return;
    manager->Analytics->LogEvent("Reach In-game Parent Gate Screen");
    Ref<TamboroFamilyProfileMenuController> me = this;
    manager->GoTroughParentGate([me] { if (me) me->AfterParentGate(); }, [me] { if (me) me->Play(); }, true);
}
void TamboroFamilyProfileMenuController::AfterParentGate()
{
    Log::Info("AfterParentGate");
    page->SetVisible(true);
}
void TamboroFamilyProfileMenuController::Play() { if (manager && !std::exchange(leaves, true)) Detach(manager->GoToGame()); }
DESCRIBE(TamboroFamilyProfileMenuController, Component) { FIELDS(page) METHOD(Play) }
}
