/*
 * Gathers the settings, assets and part installers of the school's layer in one root, and declares
 * the smaller installers that go with it. InstallBindings is the root's only public installing
 * step. The protected and private steps divide the work by subject, from localization and login to
 * scenes and ancillary services. Scene installers come in pairs of a scene field and a list, so
 * that one scene can have bindings the others lack.
 */
#pragma once
#include "account/accessibility/AccessibilityManager.h"
#include "account/installers/BackendScriptableInstaller.h"
#include "account/installers/ProfileManagerInstallers.h"
#include "account/login/LoginRefreshController.h"
#include "account/mainmenu/MainMenuController.h"
#include "account/modes/SceneCustomizer.h"
#include "account/profiles/ProfileSessionCommandManager.h"
#include "account/statusmenu/DialogControllers.h"
#include "framework/app/AppReleaseService.h"
#include "framework/commands/Commands.h"
#include "framework/localization/GlocalizationUtils.h"
#include "framework/scenes/Transitioners.h"

namespace Veltrix::AccountServices::Commands {
// The playing child begins anew
struct IResetProgressionCommand : Veltrix::Commands::ICommand {};
// Stays abstract: a concrete asset has to supply Execute. The default arguments belong to the type
// through which the call is made, so an override that states other defaults changes nothing for
// callers who hold this type.
struct ResetProgressionCommand : Veltrix::Commands::CommandAsset, IResetProgressionCommand { Task<> Execute(CancellationToken token = {}, Veltrix::Commands::Progress progress = nullptr) override = 0; };
}
namespace Veltrix::AccountServices::Installers {
// The school's layer: "Account/Root" says what it is made of
struct AccountServicesScriptableInstaller : ::Settings, IInstaller {
    // What a scene of the layer has of its own
    struct SceneInstaller { SceneFieldUtility::SceneField sceneField; std::vector<std::shared_ptr<StandaloneScriptableInstaller>> installers; };
    struct SceneInstallers { std::vector<SceneInstaller> all; };

    std::shared_ptr<StorageScriptableInstaller> storageScriptableInstaller;
    // BackendScriptableInstaller fetches the mode from the container as its first step, so the
    // mode has to be bound before that installer runs. StartScene reads through this pointer too.
    std::shared_ptr<LoginAccessMode> loginAccessMode;
    Login::LoginRefreshController::Settings loginRefreshControllerSettings;
    // Installing it writes into its own fields: under the offline mode useStubs turns true and the
    // connection endpoint is emptied. A second install from the same object would start from those
    // values.
    std::shared_ptr<BackendScriptableInstaller> backendScriptableInstaller;
    std::shared_ptr<UserPlaySessionScriptableInstaller> userSessionManagerInstaller;
    std::vector<SceneInstaller> sceneInstallers;           // none: the mode's
    std::shared_ptr<Veltrix::Commands::CommandAsset> startProfileCommand, reloadProfileCommand, quitProfileCommand;
    std::shared_ptr<ProfileManagerScriptableInstaller> profileManagerInstaller;            // none: the mode's
    std::shared_ptr<ProfileStateManagerScriptableInstaller> profileStateManagerInstaller;
    std::shared_ptr<Commands::ResetProgressionCommand> resetProgressionCommand;
    std::shared_ptr<Nimbal::Glocalization::LocaleSettings> localeSettings;
    std::shared_ptr<Nimbal::Glocalization::GlocalizationScriptableInstaller> glocalizationInstaller;
    bool autoDetectDefaultLocale = false;
    std::shared_ptr<StandaloneScriptableInstaller> analyticsInstaller, diagnosticsInstaller, fileLoggerInstaller;
    AppVersion::Releases::AppReleaseServiceSettings appReleaseServiceSettings;
    ::Veltrix::Accessibility::AccessibilityInstaller::Settings accessibilityInstallerSettings;
    std::shared_ptr<::Settings> teacherAccessInstaller;
    MainMenu::MainMenuController::Settings mainMenuSettings;
    TeacherWeb::Settings teacherWebSettings;
    std::vector<std::shared_ptr<SceneCustomizer::ScriptableSceneCustomElementBundle>> sceneCustomElements;
    Transitions::SceneTransitioner::Settings inGameTransitioner;       // none: the default one covers all
    std::shared_ptr<Transitions::ScriptableSceneTransitioner> defaultTransitioner;
    // Needs loginAccessMode to be set, as the pointer is followed without a test. The reference
    // points into the mode, so it is good only as long as the mode lives.
    const SceneFieldUtility::SceneField& StartScene() const { return loginAccessMode->defaultStartScene; }
    void InstallBindings(Container& container) override;
protected:
    // The one step an heir can replace. The steps below are private and not virtual, so a
    // different root can change them only through the fields or by overriding InstallBindings as a
    // whole.
    virtual void InstallTransition(Container& container);
private:
    void InstallLocalization(Container& container);
    void InstallLogin(Container& container);
    void InstallProfiles(Container& container);
    void InstallDiagnostics(Container& container);
    void InstallScenes(Container& container);
    void InstallAncillaryServices(Container& container);
};
// On an object of a scene: fills its container with what the root lists for it
class LoginAccessSceneInstaller : public Component {
    DESCRIBED(LoginAccessSceneInstaller)
public:
    void Created() override;
};
// Of a scene that has nothing to show without a login
struct BehindLoginInstaller : IInstaller { void InstallBindings(Container& container) override; };

// ---- what it names ----------------------------------------------------------------------------------------------
struct LoginAccessTeacherFlowControllerInstaller : LoginAccessFlowController { void InstallBindings(Container& container) override; };
// This one and the next fit the same field, userSessionManagerInstaller. By their base, either has
// to bind IUserPlaySessionManager, which the login controllers ask for.
struct UserOfflinePlaySessionManagerInstaller : UserPlaySessionScriptableInstaller { void InstallBindings(Container& container) override; };
struct UserOnlinePlaySessionManagerInstaller : UserPlaySessionScriptableInstaller { void InstallBindings(Container& container) override; };
}
