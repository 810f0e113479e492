#pragma once
#include "engine/content/Content.h"
#include "family/profiles/GameProfileViews.h"
#include "family/screens/ScreenController.h"
#include "menus/gate/AgeGatePopUp.h"

namespace Tamboro::Family::GameProfiles {
struct ProfileScreenCompletion : ScreenCompletionDefault {
    explicit ProfileScreenCompletion(bool didLogOut) : didLogOut(didLogOut) {}
    bool DidLogOut() const { return didLogOut; }
private:
    bool didLogOut;
};
// Who is playing? The answer comes when a child has been chosen; it is the current one then.
class GameProfileScreenController : public ScreenController {
    DESCRIBED(GameProfileScreenController)
protected:
    void LaunchScreen(const AnyData& data) override;
private:
    Ref<TamboroFamily::Profiles::View::GameProfileManagementViewController> controller;
    Slot launches;
};
}
namespace Tamboro::Family {
// The same question over a game that rests, without a gate
class TamboroFamilyQuickGameMenuController : public Component, public Veltrix::Duvorov::IHasBackKey {
    DESCRIBED(TamboroFamilyQuickGameMenuController)
public:
    bool IsOpen() const override { return !leaves; }
    void Start() override;
    void Frame() override;
    void LateFrame() override { if (isBackKey) GoBackToGame(); }
private:
    Task<> GoToGameProfile();
    void GoBackToGame();
    Ref<GameProfiles::GameProfileScreenController> gameProfileScreen;
    Ref<Button> goBackButton;
    Ref<TamboroFamilyManager> manager;
    Profiles::AnyProfile current;
    bool leaves = false, isBackKey = false;
};
struct QuickMenuLauncherUnaffectedScenes : ::Settings { std::vector<std::string> scenes; };
// After a rest another child may have the tablet
class QuickGameProfileMenuLauncher : public Component {
    DESCRIBED(QuickGameProfileMenuLauncher)
public:
    void Start() override;
private:
    void OnPause(bool paused);
    Task<> Open();
    bool IsCurrentSceneUnaffected() const;
    std::shared_ptr<QuickMenuLauncherUnaffectedScenes> tamboroFamilyUnaffectedScenes;
    Ref<TamboroFamilyManager> tamboroFamilyManager;
    std::vector<std::string> allUnaffectedScenes;
    bool opens = false, isInFront = true;
};
}
