#include "family/hub/GameProfileScreenController.h"
#include "creatures/services/ScLoading.h"
#include "engine/Engine.h"
#include "engine/device/Input.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/screens/SceneTransitioner.h"

namespace Tamboro::Family::GameProfiles {
void GameProfileScreenController::LaunchScreen(const AnyData&)
{
    controller->Manager = TamboroFamilyManager::Instance->ProfileManager;
    launches = controller->OnProfileLaunched.Add(this, [this](const Profiles::AnyProfile&) {
        controller->Close();
        Complete(std::make_shared<ProfileScreenCompletion>(false));
    });
    Detach(controller->Refresh(Token()));
}
DESCRIBE(GameProfileScreenController, ScreenController) { FIELDS(controller) }
}
namespace Tamboro::Family {
using Veltrix::Duvorov::ScLoading;
// ---- over a game ------------------------------------------------------------------------------------------
void TamboroFamilyQuickGameMenuController::Start()
{
    manager = TamboroFamilyManager::Instance;
    if (!manager) return;
    current = manager->ProfileManager->Current();
    if (goBackButton) goBackButton->Clicked.Add(this, [this] { GoBackToGame(); });
    Detach(GoToGameProfile());
}
Task<> TamboroFamilyQuickGameMenuController::GoToGameProfile()
{
    auto screen = co_await Quietly(gameProfileScreen->Launch(manager, nullptr, Token()));
    if (!screen.cancelled) GoBackToGame();
}
// Another child's game begins anew; so does one whose child is no longer here
void TamboroFamilyQuickGameMenuController::GoBackToGame()
{
    if (std::exchange(leaves, true)) return;
    auto chosen = manager->ProfileManager->Current();
    if (!chosen || chosen != current) return Detach(manager->GoToGame());
    Detach(Scenes::Unload("TamboroFamilyQuickGameMenu"));
    manager->FetchNewest();                                // they may have played elsewhere while it asked
}
// What lies in front of it, a form or a dialog, closes first. Where the refresh has left nobody, there is nothing to ask.
void TamboroFamilyQuickGameMenuController::Frame()
{
    if (manager && manager->ProfileManager->Count() == 0) GoBackToGame();
    isBackKey = manager && Input::KeyWentDown(Key::Escape) && std::ranges::none_of(FindAll<IHasBackKey>(), [this](auto* other) { return other != this && other->IsOpen(); });
}
DESCRIBE(TamboroFamilyQuickGameMenuController, Component) { FIELDS(gameProfileScreen, goBackButton) }

// ---- after a rest -----------------------------------------------------------------------------------------
void QuickGameProfileMenuLauncher::Start()
{
    tamboroFamilyManager = object().Get<TamboroFamilyManager>();
    if (tamboroFamilyUnaffectedScenes) allUnaffectedScenes = tamboroFamilyUnaffectedScenes->scenes;
    auto& more = tamboroFamilyManager->Settings->quickMenuLauncherUnaffectedScenes;
    allUnaffectedScenes.insert(allUnaffectedScenes.end(), more.begin(), more.end());
    Engine::Focused().Add(this, [this](bool focused) { isInFront = focused; });
    Engine::Paused().Add(this, [this](bool paused) { OnPause(paused); });
}
bool QuickGameProfileMenuLauncher::IsCurrentSceneUnaffected() const
{
    static const std::vector<std::string> allUnaffectedTamboroFamilyScenes{"TamboroFamilyIntro", "TamboroFamilyGameMenu", "TamboroFamilyQuickGameMenu", "TamboroFamilyAppsHub", "TamboroFamilyLoginMenu"};
    return std::ranges::any_of(Scenes::All(), [&](Scene* scene) { return std::ranges::count(allUnaffectedScenes, scene->name) || std::ranges::count(allUnaffectedTamboroFamilyScenes, scene->name); });
}
void QuickGameProfileMenuLauncher::OnPause(bool paused)
{
    if (!paused && !opens && tamboroFamilyManager->Settings->quickGameProfileOnFocusEnabled) Detach(Open());
}
// With the focus, which may come back later, begins a check for a newer game, and that may load it; or one was just opening. The question comes after all that.
Task<> QuickGameProfileMenuLauncher::Open()
{
    opens = true;
    auto manager = tamboroFamilyManager;
    try {
        auto isBack = [this] { return isInFront; };
        co_await Until(isBack, Token());
        co_await Seconds(0.3f, Token());
        auto isOver = [manager] { return manager->Spinner()->Sources().empty() && !FindFirst<SceneTransitioner>() && !ScLoading::loader && !ScLoading::isLeft; };
        co_await Until(isOver, Token());
    } catch (const Cancelled&) { co_return; }
    opens = false;
    if (FindFirst<TamboroFamilyQuickGameMenuController>()) co_return;              // it is asked already
    if (manager->ProfileManager->Count() > 1 && !IsCurrentSceneUnaffected()) manager->GoToQuickGameMenu();
    else manager->FetchNewest();                           // a runner, too, may have played elsewhere
}
DESCRIBE(QuickMenuLauncherUnaffectedScenes, ::Settings) { FIELDS(scenes) }
DESCRIBE(QuickGameProfileMenuLauncher, Component) { FIELDS(tamboroFamilyUnaffectedScenes) }
}
