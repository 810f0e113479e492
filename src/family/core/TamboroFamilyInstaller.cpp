/*
 * Builds the family's services when its object is created and hangs them on the one
 * TamboroFamilyManager. Created runs the steps in a fixed order: settings first, since the
 * back-end environment picks real or stub services, then the session, then accounts and profiles.
 * A login proxy goes to the service and the profile system before the real controller exists, and
 * InstallLoginAccess fills it in. The manager is initialized a frame later. At the end, two small
 * installers let scene containers use or require that manager.
 */
#include "family/core/TamboroFamilyInstaller.h"
#include "engine/base/Unicode.h"
#include "family/diagnostics/DiagnosticsManager.h"
#include "family/dialogs/RateAppDialog.h"
#include "family/events/AnalyticsIds.h"
#include "family/events/TamboroEventManager.h"
#include "family/login/AndroidBrowsers.h"
#include "family/login/GoogleSignInBridge.h"
#include "family/login/LoginAccessController.h"
#include "family/login/LoginService.h"
#include "family/service/TamboroFamilyServiceBackend.h"
#include "family/service/TamboroFamilyServiceStub.h"
#include "framework/app/AppInfoUtility.h"

namespace Tamboro::Family::Testing {
using Veltrix::Analytics::AppInfoUtility;
using namespace Veltrix::Diagnostics::Logs;
namespace Links = DeepLink::DeepLinkParameters;

void TamboroFamilyInstaller::Created()
{
    // A second installer removes its own object and leaves the services that are already running
    // alone.
    if (TamboroFamilyManager::Instance) return Destroy(&object());
    TamboroFamilyManager::Instance = manager;
    KeepAcrossScenes(object());
    storage = std::make_shared<Nimbal::Persistence::DataPersistence>("TamboroFamily");
    // May be null, so each use below checks it. Some also ask for TestEnvironment; the link's test
    // domain, the test analytics and LaunchParamPresent don't.
    testSettings = Content::Load<Testing::TestSettings>(Testing::TestSettings::ResourcePath);
    // Later ones need what is there before them
    InstallSettings();
    InstallFileLogger();
    InstallDeepLinkManager();
    InstallDiagnosticsTools();
    InstallSession();
    InstallInternetReachabilityProvider();
    InstallLoginAccessProxy();
    InstallService();
    InstallProfileManager();
    InstallLoginAccess();
    manager->SlackMessageSender = std::make_shared<SlackMessageSender>(manager, BackendSettings()->feedbackEndPoint);
    InstallAnalytics();
    InstallTamboroEventManager();
    InstallInternetGate();
    InstallLoginServices();
    InstallLocalizationProvider();
    InstallUIModalManager();
    if (testSettings && testSettings->tools) Copy(testSettings->tools, &object());
    Detach(InitializeLater(manager));
}
// Spinner and dialogs start in this frame
Task<> TamboroFamilyInstaller::InitializeLater(Ref<TamboroFamilyManager> manager)
{
    co_await NextFrame(manager->Token());
    co_await manager->Initialize();
}

// ---- settings: copies, which the run may change -------------------------------------------------------------------
void TamboroFamilyInstaller::InstallSettings()
{
    auto shipped = TamboroFamilyProductSettings::Load();
    if (!shipped) throw Failure(std::string("No settings found with resource path ") + TamboroFamilyProductSettings::ResourcePath);
    // Both are used without a check later on, so a gap in the shipped settings stops the
    // installation here with a clear message.
    if (!shipped->backendSettings || !shipped->profileSystemInstaller) throw Failure(std::string(TamboroFamilyProductSettings::ResourcePath) + " names no back end or no profile system");
    manager->Settings = shipped->Copy();
    // The environment from the test settings has to be in place before ConfigureBackendEnvironment
    // reads it as the value to fall back on.
    ApplyTestSettingsIfNeeded();
    ConfigureBackendSettingsForProduct();
    ConfigureBackendEnvironment();
    ConfigureReferrer();
}
void TamboroFamilyInstaller::ApplyTestSettingsIfNeeded()
{
    using namespace Nimbal::Backend::OAuth;
    if (!testSettings || !testSettings->TestEnvironment) return;
    auto& oauth = *BackendSettings()->oauthSettings;
    // This can only turn cleaning on: a clearSession set on the component stays, and
    // InstallSession may add a reason of its own.
    clearSession = clearSession || testSettings->freshStart;
    Settings()->SetBackendEnvironment(testSettings->backendEnvironment);
    // Default keeps what the product settings say. Any other value is cast by number, so the test
    // enum has to use the same numbers as the real one; the same holds for Android below.
    if (testSettings->iosBrowserSettings != IOSBrowserTestSettings::Default) oauth.iOSBrowserSettings = IOSBrowserSettings(testSettings->iosBrowserSettings);
    if (testSettings->androidBrowserSettings != AndroidBrowserTestSettings::Default) oauth.androidBrowserSettings = AndroidBrowserSettings(testSettings->androidBrowserSettings);
    Settings()->profileSystemInstaller->syncMode = testSettings->profileSystemInstallationSyncMode;
}
void TamboroFamilyInstaller::ConfigureBackendSettingsForProduct()
{
    if (Device::IsDesktopPlayer()) return;                 // no link comes back to a running game there
    BackendSettings()->oauthSettings->redirectUri = Settings()->oauthRedirectUriMobile;
    BackendSettings()->oauthSettings->clientId = Settings()->oauthClientIdMobile;
}
// A link may name the back end, for testers: another one means another store
void TamboroFamilyInstaller::ConfigureBackendEnvironment()
{
    auto domain = testSettings ? AppInfoUtility::ExtractLaunchParameter(Links::TestDomain).value_or("") : "";
    auto& kind = KindOf<BackendEnvironment>();
    auto environment = Settings()->BackendEnvironment();   // its addresses may still be those of production
    // With testDomain=stage in the link the environment becomes BackendEnvironment::stage. A value
    // that EnumValue accepts but that has no name is turned down as well, and the environment read
    // above stays.
    if (auto named = EnumValue(kind, domain, false, true); named && !EnumName(kind, *named).empty()) environment = BackendEnvironment(*named);
    else if (!domain.empty()) Log::Warning("There is no back-end environment \"" + domain + "\"");
    Settings()->SetBackendEnvironment(environment);
    Log::Info(Format("{0}: {1}", "ConfigureBackendEnvironment", NameOf(Settings()->BackendEnvironment())));
}
void TamboroFamilyInstaller::ConfigureReferrer()
{
    auto parameter = [](const char* name) { return AppInfoUtility::ExtractLaunchParameter(name).value_or(""); };
    Log::Info("ConfigureReferrer app:" + parameter(Links::ReferrerApp) + "   profile:" + parameter(Links::ReferrerProfile));
}
bool TamboroFamilyInstaller::LaunchParamPresent(std::string_view name) const
{
    // Searches the link's text without regard to case: "Bypass-SLS=TRUE" counts for "bypass-sls".
    // Other values, such as "=1", don't.
    return testSettings && Unicode::Lower(Device::LaunchLink()).find(Unicode::Lower(std::string(name)) + "=true") != std::string::npos;
}

// ---- services -----------------------------------------------------------------------------------------------------
void TamboroFamilyInstaller::InstallFileLogger()
{
    // With logging off no logger is made, and TamboroFamilyBridge then has none to bind.
    if (!Settings()->loggerEnabled) return;
    auto& file = Settings()->fileLoggerSettings;
    auto appender = std::make_shared<FileLogger>(FileLogger::Settings{Files::Inside(Files::DataFolder(), file.filePath) / "debugger.log", file.maxSize});
    manager->Logger = std::make_shared<ApplicationLogger>(std::vector<std::shared_ptr<ILogAppender>>{appender}, Settings()->applicationLoggerSettings);
    manager->Logger->Initialize();
}
void TamboroFamilyInstaller::InstallDeepLinkManager() { manager->DeepLinkManager = std::make_shared<DeepLink::DeepLinkManager>(); }
void TamboroFamilyInstaller::InstallDiagnosticsTools()
{
    auto builder = std::make_shared<DiagnosticsFolderReportBuilder>(Settings()->diagnosticsFolderReportBuilderSettings);
    manager->DiagnosticsManager = std::make_shared<Family::DiagnosticsManager>(std::make_shared<Reports::DiagnosticsReporter>(Settings()->diagnosticsReporterSettings, builder));
}
void TamboroFamilyInstaller::InstallSession()
{
    auto environment = Settings()->BackendEnvironment();
    // The constructor has already loaded the record, so its environment can be compared at once:
    // stored under stage and started with qa, it is cleared. Where nothing is stored the record
    // says production, so a first start with another environment cleans as well.
    manager->Session = std::make_shared<Family::Session>(storage);
    // One that can't be read doesn't tell of another back end: what else is stored stays
    clearSession = clearSession || (!Session()->IsDamaged() && Session()->Data->backendEnvironment != environment);
    Log::Info(Format("tamboro Family Installing. Fresh session {0}, backend environment {1}", clearSession, NameOf(environment)));
    if (clearSession) CleanSession();
    // Taken after the cleaning, because Session::Delete puts a new record in place of the old one
    // and an earlier reference would still point to that.
    auto& data = *Session()->Data;
    if (data.defaultUserId.empty()) data.GenerateDefaultUserId();
    // Written for the next start, which compares its own environment with it.
    data.backendEnvironment = environment;
    Session()->Save();
}
void TamboroFamilyInstaller::CleanSession()
{
    auto tests = testSettings ? *testSettings : Testing::TestSettings();
    // Logged before Delete, which sets the session's environment back to production.
    Log::Info(Format("Tamboro Family Cleaning Session Data: TestSettings.TestEnvironment {0},TestSettings.freshStart {1}, TestSettings.backendEnvironment {2} Session.backendEnvironment {3}",
                     tests.TestEnvironment, tests.freshStart, NameOf(tests.backendEnvironment), NameOf(Session()->Data->backendEnvironment)));
    if (oAuthManager) oAuthManager->BaseManager()->SetCurrentToken(nullptr);
    // The same store goes to the profile system later, which then finds it emptied.
    Session()->Delete();
    Session()->Save();
    if (auto& clear = Settings()->clearDataCommand) Detach(clear->Execute());
}
void TamboroFamilyInstaller::InstallInternetReachabilityProvider()
{
    // Decided once and captured by value: the stub counts as online whatever the device says,
    // while for the others the device is asked at each call.
    bool always = Settings()->BackendEnvironment() == BackendEnvironment::stub;
    manager->InternetReachabilityProvider = std::make_shared<Service::InternetReachabilityProvider>([always] { return always || Device::NetworkReachable(); });
}
// ---- accounts and children: service and profiles follow the login before there is one ----------------------------------
void TamboroFamilyInstaller::InstallLoginAccessProxy()
{
    Log::Info("InstallLoginAccessProxy");
    manager->LoginAccessController = loginAccess = std::make_shared<Login::LoginAccessControllerProxy>();
}
void TamboroFamilyInstaller::InstallService()
{
    if (Settings()->BackendEnvironment() == BackendEnvironment::stub) manager->Service = std::make_shared<Service::TamboroFamilyServiceStub>();
    else manager->Service = std::make_shared<Service::TamboroFamilyServiceBackend>(BackendSettings(), loginAccess, Settings()->XTamboroTracking());
    manager->Disposables.push_back(manager->Service);
}
// Comes before InstallLoginAccess, which hands the manager's ProfileManager and
// ProfileStateManagerFactory to the login controller. The profile system in turn wants the login,
// and the proxy breaks that circle.
void TamboroFamilyInstaller::InstallProfileManager() { Settings()->profileSystemInstaller->Install(*manager, storage, Session(), loginAccess, Settings(), BackendSettings()); }
void TamboroFamilyInstaller::InstallLoginAccess()
{
    using namespace Nimbal::TamboroSharedLogin;
    std::shared_ptr<Login::LoginAccessControllerBase> controller;
    if (Settings()->BackendEnvironment() == BackendEnvironment::stub) {
        // Test users are taken only in a test environment; otherwise the stub storage gets an
        // empty text. The raw pointer is borrowed from testSettings and used at once.
        auto* others = testSettings && testSettings->TestEnvironment ? testSettings->sharedLoginJsonUsersList.get() : nullptr;
        controller = std::make_shared<Login::LoginAccessControllerStub>(std::make_shared<SharedLoginStorageStub>(others ? others->text : ""), Session());
    } else {
        // A real back end needs oAuthManager to be set and its base manager to be an OAuthManager,
        // as both are used straight away.
        auto client = std::dynamic_pointer_cast<Nimbal::Backend::OAuth::OAuthManager>(oAuthManager->BaseManager());
        client->SetSettings(BackendSettings()->oauthSettings);
        client->AdditionalHeadersParameters.emplace_back("X-Tamboro-Tracking", Settings()->XTamboroTracking());
        InstallBrowser();
        controller = std::make_shared<Login::LoginAccessController>(Container::Hold(oAuthManager.get()), std::make_shared<SharedLoginStorage>(), manager->ProfileManager, Session(), manager->ProfileStateManagerFactory,
                                                                    LaunchParamPresent(Links::BypassSharedLoginStorage));
    }
    // One object fills both roles of the proxy. From here on, those who were given the proxy
    // earlier have the real login or the stub behind it.
    loginAccess->SetLoginAccessControllerImplementation(controller);
    loginAccess->SetAuthenticatorProvider(controller);
    manager->Disposables.push_back(loginAccess);
}
// Elsewhere the system's own stays: these plugins open nothing there
void TamboroFamilyInstaller::InstallBrowser()
{
    using namespace Nimbal::Backend::Browser;
    if (Device::Kind() != Platform::Android) return;
    // Custom tabs need nothing more, so this way out makes no bridge object. The full-screen
    // choice also gets the bridge component, set up with the product's web client id.
    if (!BackendSettings()->UseFullScreenBrowser()) return BrowserUtils::SetPlatformBrowser(std::make_shared<AndroidBrowserChromeCustomTabs>());
    auto* bridge = new SceneObject("GoogleSignInBridge", &object());
    BrowserUtils::SetPlatformBrowser(std::make_shared<AndroidBrowserWithGoogleSignIn>());
    bridge->Add<Login::GoogleSignInBridge>()->Initilize(Settings()->googleAuthWebClientId);
}
void TamboroFamilyInstaller::InstallLoginServices() { manager->LoginService = std::make_shared<Family::LoginService>(manager); }
void TamboroFamilyInstaller::InstallAnalytics()
{
    if (BackendSettings()->useAnalytics) manager->Analytics = std::make_shared<Veltrix::Analytics::AmplitudeAnalytics>();
    else manager->Analytics = std::make_shared<Veltrix::Analytics::DebugLogAnalytics>();
    bool tests = testSettings && testSettings->useTestAnalytics;
    manager->Analytics->Initialize(tests ? testSettings->amplitudeTestAPIKey : Settings()->AmplitudeAPIKey(), Settings()->tamboroAppName);
    if (manager->ProfileManager) manager->Disposables.push_back(std::make_shared<Analytics::AnalyticsProfileIdSetter>(manager->ProfileManager, manager->Analytics));
    manager->Disposables.push_back(std::make_shared<Analytics::AnalyticsUserIdSetter>(Session(), manager->Analytics));
}
void TamboroFamilyInstaller::InstallTamboroEventManager()
{
    manager->TamboroEventManager = std::make_shared<Events::TamboroEventManager>(manager, BackendSettings()->tamboroEventEndPoint);
    manager->TamboroEventManager->Begin();
}
void TamboroFamilyInstaller::InstallInternetGate() { manager->InternetGate = std::make_shared<Family::InternetGate>(manager); }
void TamboroFamilyInstaller::InstallLocalizationProvider() { manager->LocalizationProvider = std::make_shared<Localization::LocalizationProvider>("TamboroFamily"); }
void TamboroFamilyInstaller::InstallUIModalManager()
{
    manager->UICompatibilityManager = std::make_shared<Family::UICompatibilityManager>(Settings()->beforeShowUIModalCommand, Settings()->afterClosingUIModalCommand);
}
DESCRIBE(TamboroFamilyInstaller, Component) { FIELDS(clearSession, manager, oAuthManager) }

void TamboroFamilyBridge::InstallBindings(Container& c)
{
    // A scene started without the installer has no manager, and one with logging off has no
    // logger; in both cases nothing is bound.
    auto logger = TamboroFamilyManager::Instance ? TamboroFamilyManager::Instance->Logger : nullptr;
    if (!logger) return;
    Log::Info("Binding: " + FullNameOf(typeid(*logger)));
    c.Bind(logger);
    // Only the first file logger is bound: the return ends the loop.
    for (auto& appender : logger->LogAppenders()) if (auto file = std::dynamic_pointer_cast<FileLogger>(appender)) {
        Log::Info("Binding: " + FullNameOf(typeid(*file)));
        return void(c.Bind(file));
    }
}
DESCRIBE(TamboroFamilyBridge, ::Settings, IInstaller) {}

// Stops a scene that was started on its own: without Instance, the family's services have not been
// built.
void BehindIntroInstaller::InstallBindings(Container& c) { if (!TamboroFamilyManager::Instance) throw Failure("\"" + c.Name() + "\" is reached from \"TamboroFamilyIntro\""); }
DESCRIBE(BehindIntroInstaller, IInstaller) {}
}
