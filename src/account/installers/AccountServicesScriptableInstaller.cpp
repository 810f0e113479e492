/*
 * Assembles the account services in a container from one settings asset. InstallBindings calls a
 * fixed series of hooks, each binding one area from the asset's fields and, in several places,
 * leaving alone what is already bound. Installers meant for single scenes are not run there: they
 * are bound as a list, which LoginAccessSceneInstaller later reads to run those that match its
 * scene. The smaller installers below fill the slots the asset names, such as the flow controller
 * and the play session managers.
 */
#include "account/installers/AccountServicesScriptableInstaller.h"
#include "account/diagnostics/CrashReports.h"
#include "account/diagnostics/DiagnosticsReports.h"
#include "account/localization/LegacyLocalizationManager.h"
#include "account/localization/LocaleSelection.h"
#include "account/localization/ProfileLocaleManager.h"
#include "account/login/ScreenTeacherFlowController.h"
#include "account/login/UserPlaySessions.h"
#include "account/utilities/ApplicationEventManager.h"
#include "framework/analytics/Analytics.h"
#include "framework/app/AppVersionManager.h"
#include "menus/dialogs/UserDialogManager.h"

namespace Veltrix::AccountServices::Installers {
using Login::IUserTypeManager;
using Nimbal::LoginAccess::ILoginAccessController;
using Tamboro::Profiles::IProfileManager;
using Tamboro::Profiles::Session::IProfileSessionManager;
using Tamboro::Profiles::Synchronization::ISyncProfileManager;
using Transitions::ITransitioner;
using UserSession::IUserPlaySessionManager;

// Hooks run in this order
void AccountServicesScriptableInstaller::InstallBindings(Container& c)
{
    // Optional, and ahead of the other hooks, so whatever storage it binds is there for them.
    if (storageScriptableInstaller) storageScriptableInstaller->Install(c);
    InstallLocalization(c);
    InstallLogin(c);
    InstallProfiles(c);
    InstallDiagnostics(c);
    InstallScenes(c);
    InstallAncillaryServices(c);
}
void AccountServicesScriptableInstaller::InstallLocalization(Container& c)
{
    // Settings bound earlier win over those of this asset.
    if (!c.IsBound<Nimbal::Glocalization::LocaleSettings>()) c.Bind(localeSettings);
    if (autoDetectDefaultLocale) Localization::DefaultLocaleAutoDetectorInstaller().InstallBindings(c);
    glocalizationInstaller->Install(c);
    Localization::LegacyLocalizationManagerInstaller().InstallBindings(c);
}
void AccountServicesScriptableInstaller::InstallLogin(Container& c)
{
    // Bound as an object because factories ask for it later; the teacher flow reads firstUserType
    // from it.
    c.Bind(loginAccessMode);
    Login::LoginRefreshControllerInstaller(loginRefreshControllerSettings).InstallBindings(c);
    BackendScriptableInstaller(*backendScriptableInstaller).Install(c);            // a copy: it changes its settings
    userSessionManagerInstaller->Install(c);
}
// Uses the asset's own profile manager installer if there is one, otherwise the default of
// loginAccessMode, so at least one of the two must be set. The state manager installer has no such
// fallback.
void AccountServicesScriptableInstaller::InstallProfiles(Container& c)
{
    using Settings = Profiles::ProfileSessionCommandManager::Session::Settings;
    // The commands for starting, reloading and quitting a profile travel to the session code in
    // this one object, in that order.
    c.Bind(std::make_shared<Settings>(Settings{startProfileCommand, reloadProfileCommand, quitProfileCommand, nullptr}));
    (profileManagerInstaller ? profileManagerInstaller : loginAccessMode->defaultProfileManagerInstaller)->Install(c);
    profileStateManagerInstaller->Install(c);
    // Bound under both the class and the interface, so either can be asked for. Without a command
    // in the asset, neither is bound here.
    if (resetProgressionCommand) c.Bind<Commands::ResetProgressionCommand, Commands::IResetProgressionCommand>(resetProgressionCommand);
}
void AccountServicesScriptableInstaller::InstallDiagnostics(Container& c)
{
    // Without an analytics installer a debug log version steps in, so code can ask for IAnalytics
    // in either case. An existing binding is kept.
    if (analyticsInstaller) analyticsInstaller->Install(c);
    else c.BindIfNone<Veltrix::Analytics::IAnalytics>(std::make_shared<Veltrix::Analytics::DebugLogAnalytics>());
    if (diagnosticsInstaller) diagnosticsInstaller->Install(c);
    if (fileLoggerInstaller) fileLoggerInstaller->Install(c);
    // Comes before the manager below, which collects the bound listeners through c.All and would
    // otherwise miss this one.
    Diagnostics::Installers::DiagnosticsReporterDeepLinkInstaller().InstallBindings(c);
    c.Make([](Container& c) { return std::make_shared<Diagnostics::DeepLinkManager>(c.All<Diagnostics::IDeepLinkListener>()); }, Made::AtOnce);
    c.Bind(std::make_shared<Profiles::UnobservedTaskExceptionHandler>());
    // Needs the user type, login and profile services, which is a reason to keep this hook behind
    // those for login and profiles.
    c.Make([](Container& c) { return std::make_shared<Utilities::CrashReportMetadataUpdater>(c.Get<IUserTypeManager>(), c.Get<ILoginAccessController>(), c.Get<ISyncProfileManager>()); }, Made::AtOnce);
}
void AccountServicesScriptableInstaller::InstallScenes(Container& c)
{
    // Checked before the custom bundles run, so only a binding made earlier than this hook can
    // replace the asset's menu settings.
    if (!c.IsBound<MainMenu::MainMenuController::Settings>()) c.Bind(std::make_shared<MainMenu::MainMenuController::Settings>(mainMenuSettings));
    for (auto& bundle : sceneCustomElements) bundle->InstallBindings(c);
    // Works on a copy, so the fallback entry never gets into the asset's own list.
    auto all = sceneInstallers;
    // The mode's default scene counts only when the asset lists no scenes. A single listed scene
    // is enough to leave it out.
    if (all.empty() && loginAccessMode->defaultStartSceneController) all.push_back({loginAccessMode->defaultStartScene, {loginAccessMode->defaultStartSceneController}});
    c.Bind(std::make_shared<SceneInstallers>(SceneInstallers{all}));
    UserDialog::UserDialogSystemInstaller().InstallBindings(c);
    // Runs after the custom bundles so that a transitioner bound by one of them is found and kept.
    InstallTransition(c);
}
// One for all: changes of scene that overlap share their cover
void AccountServicesScriptableInstaller::InstallTransition(Container& c)
{
    // Bound under its own type in each case, even when ITransitioner is already taken by another.
    c.Bind(defaultTransitioner);
    if (c.IsBound<ITransitioner>()) return;
    // Either a template or a resource path is enough to count as a transitioner of its own. With
    // neither, the default also serves as ITransitioner.
    bool hasOwn = inGameTransitioner.transitionTemplate || !inGameTransitioner.resourcePath.empty();
    if (hasOwn) c.Bind<ITransitioner>(std::make_shared<Transitions::SceneTransitioner>(inGameTransitioner));
    else c.Bind<ITransitioner>(defaultTransitioner);
}
void AccountServicesScriptableInstaller::InstallAncillaryServices(Container& c)
{
    using namespace ApplicationEvents;
    // The handlers are collected when the manager is made, so one bound after that is not among
    // them.
    if (!c.IsBound<IApplicationEventManager>()) c.Make<IApplicationEventManager>([](Container& c) { return std::make_shared<ApplicationEventManager>(c.All<IApplicationEventHandler>()); }, Made::AtOnce);
    AppVersion::AppVersionInstaller().InstallBindings(c);
    AppVersion::Releases::AppReleaseServiceInstaller(appReleaseServiceSettings).InstallBindings(c);
    std::dynamic_pointer_cast<IInstaller>(teacherAccessInstaller)->InstallBindings(c);
    c.Bind(std::make_shared<TeacherWeb::Settings>(teacherWebSettings));
    c.Bind(accessibilityInstallerSettings.Make(nullptr));
}
void LoginAccessSceneInstaller::Created()
{
    auto& services = Services();
    auto all = services.TryGet<AccountServicesScriptableInstaller::SceneInstallers>();
    if (!all) return;                                      // another layer
    // Compares each entry's scene name with the container's name. Several entries may name the
    // same scene, and all their installers then run, in list order; with no match nothing is
    // installed.
    for (auto& entry : all->all) if (entry.sceneField.sceneName == services.Name()) for (auto& installer : entry.installers) installer->Install(services);
}
// Binds nothing. It stops a scene that was opened without the login services, instead of letting a
// later lookup fail with a less helpful message.
void BehindLoginInstaller::InstallBindings(Container& c) { if (!c.IsBound<ILoginAccessController>()) throw Failure("\"" + c.Name() + "\" is reached from \"ScLoginAccess\""); }

// ---- what it names ----------------------------------------------------------------------------------------------------
void LoginAccessTeacherFlowControllerInstaller::InstallBindings(Container& c)
{
    using namespace Login;
    // The resets are part of the factory and come before the controller is built, so it starts
    // with the first user type and without a child's locale. When someone is logged in, both are
    // left as they are.
    c.Make<Controllers::IScreenFlowController>([](Container& c) {
        // Nobody is asked who comes: whom a build that asked has stored doesn't count
        if (!c.Get<ILoginAccessController>()->LoggedIn()) {
            c.Get<IUserTypeManager>()->SetUserType(c.Get<LoginAccessMode>()->firstUserType);
            Localization::ForgetChildsLocale(*c.Get<IProfileManager>(), *c.Get<Nimbal::Glocalization::LocaleManager>());
        }
        // The menu and the spinner are passed as Refs to the objects, not as shared pointers,
        // unlike the other services.
        return std::make_shared<Controllers::ScreenTeacherFlowController>(c.Get<IUserPlaySessionManager>(), c.Get<ILoginAccessController>(), Ref(c.Get<Login::Views::LoginAccessTeacherMenuView>().get()),
            c.Get<UserDialog::IUserDialogManager>(), Ref(c.Get<::Veltrix::Views::Spinners::SpinnerView>().get()), c.Get<ISyncProfileManager>());
    }, Made::AtOnce);
}
void UserOfflinePlaySessionManagerInstaller::InstallBindings(Container& c)
{
    // Works without user type or profiles; the transitioner is its only need.
    c.Make<IUserPlaySessionManager>([](Container& c) { return std::make_shared<UserSession::UserOfflinePlaySessionManager>(c.Get<ITransitioner>()); });
}
void UserOnlinePlaySessionManagerInstaller::InstallBindings(Container& c)
{
    c.Make<IUserPlaySessionManager>([](Container& c) {
        // Fetched once, so the pupils' and the teachers' managers are given the same cover.
        auto cover = c.Get<ITransitioner>();
        auto pupils = std::make_shared<UserSession::UserStudentPlaySessionManager>(c.Get<IProfileManager>(), c.Get<IProfileSessionManager>(), cover);
        // The outer manager receives the user type manager together with one manager for pupils
        // and one for teachers, so callers deal with a single IUserPlaySessionManager.
        return std::make_shared<UserSession::UserPlaySessionManager>(c.Get<IUserTypeManager>(), pupils, std::make_shared<UserSession::UserTeacherPlaySessionManager>(cover));
    });
}
using SceneInstaller_ = AccountServicesScriptableInstaller::SceneInstaller;
using ResetProgressionCommand_ = Commands::ResetProgressionCommand;
DESCRIBE(ResetProgressionCommand_, Veltrix::Commands::CommandAsset) {}
DESCRIBE(LoginAccessMode, ::Settings) { FIELDS(defaultStartScene, defaultStartSceneController, defaultProfileManagerInstaller, firstUserType) }
DESCRIBE(StandaloneScriptableInstaller, ::Settings, IInstaller) {}
DESCRIBE(LoginAccessFlowController, StandaloneScriptableInstaller) {}
DESCRIBE(UserPlaySessionScriptableInstaller, StandaloneScriptableInstaller) {}
DESCRIBE(ProfileStateManagerScriptableInstaller, StandaloneScriptableInstaller) {}
DESCRIBE(LoginAccessTeacherFlowControllerInstaller, LoginAccessFlowController) {}
DESCRIBE(UserOfflinePlaySessionManagerInstaller, UserPlaySessionScriptableInstaller) {}
DESCRIBE(UserOnlinePlaySessionManagerInstaller, UserPlaySessionScriptableInstaller) {}
DESCRIBE(SceneInstaller_) { FIELDS(sceneField, installers) }
DESCRIBE(AccountServicesScriptableInstaller, ::Settings, IInstaller)
{
    FIELDS(storageScriptableInstaller, loginAccessMode, loginRefreshControllerSettings, backendScriptableInstaller, userSessionManagerInstaller, sceneInstallers, startProfileCommand, reloadProfileCommand, quitProfileCommand,
        profileManagerInstaller, profileStateManagerInstaller, resetProgressionCommand, localeSettings, glocalizationInstaller, autoDetectDefaultLocale, analyticsInstaller, diagnosticsInstaller, fileLoggerInstaller,
        appReleaseServiceSettings, accessibilityInstallerSettings, teacherAccessInstaller, mainMenuSettings, teacherWebSettings, sceneCustomElements, inGameTransitioner, defaultTransitioner)
}
DESCRIBE(LoginAccessSceneInstaller, Component) {}
DESCRIBE(BehindLoginInstaller, IInstaller) {}
}
