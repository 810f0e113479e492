#pragma once
#include "account/profiles/ProfileSelector.h"
#include "cloud/profiles/ProfileSessions.h"

namespace Veltrix::AccountServices::MainMenu {
// The grown-ups' menu: a title, a pouf, and the children of this device, one of whom is let in to play
class MainMenuController : public Component {
    DESCRIBED(MainMenuController)
public:
    struct Settings {
        std::string titleResourcePath = "Navigation/Title_UI";
        Colour pedestalColor{1, 1, 1, 1};
        std::string customDecorResourcePath;
    };
    void Start() override;
private:
    void Listen();
    Task<> RefreshSelector();
    Task<> Play(std::string id);
    std::shared_ptr<Tamboro::Profiles::Session::IProfileSessionManager> profileSessionManager;
    std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> loginAccess;
    std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profileManager;
    Ref<SceneObject> titleContainer, tutorArrow, customDecorContainer;
    Ref<Profiles::Views::ProfileSelectorView> profileSelector;
    Ref<ImageWidget> pedestal;
    std::shared_ptr<Clip> start;
    float startVolume = 0.5f;
    Subscriptions listening;
};
// The back key leaves the app, unless something lies over the menu
struct QuitApplicationOnEscapeController : ITickable { void Tick() override; };
struct QuitApplicationOnEscapeControllerInstaller : Component { void Created() override; };
}
