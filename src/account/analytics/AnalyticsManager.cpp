/*
 * Turns what happens in logins, profiles, scenes and menus into analytics events. The installer
 * picks one IAnalytics by platform and settings, then has the manager made on top of it. In
 * Initialize the manager opens the analytics, reports the state it finds, and subscribes to later
 * changes. The scene components do without the manager: they look up IAnalytics at the moment of a
 * click or a choice, and report nothing if there is none.
 */
#include "account/analytics/AnalyticsManager.h"
#include "engine/content/Types.h"
#include "engine/device/Device.h"
#include "engine/objects/Scenes.h"
#include <algorithm>

namespace Veltrix::AccountServices::Analytics {
using namespace ::Veltrix::Analytics;
using namespace ::Veltrix::Analytics::AmplitudeWeb;

void AnalyticsManager::Initialize()
{
    // Must come before the calls below, which already log events and set the user.
    analytics->Initialize(settings.apiKey, settings.applicationName);
    // The active scene was loaded before the subscription at the end of this method, so it is
    // reported by hand. The current user is handled the same way in the next step.
    if (auto* scene = Scenes::Active()) OnSceneLoaded(scene->name);
    OnUserChanged(watched.loginAccessController->CurrentUser());
    // Logged once at launch, and only for a real reader that is both enabled and on. The stub is
    // ruled out first.
    if (auto& reader = watched.accessibilityManager; !reader->UseStub() && reader->IsEnabled() && reader->IsActived()) analytics->LogEvent("Launch With Accessibility");
    subscriptions += watched.diagnosticsReporterViewController->OnSendDiagnosticReport += [this] { analytics->LogEvent("Send Diagnostic Report"); };
    subscriptions += watched.loginAccessController->OnCurrentUserChanged += [this](auto& user) { OnUserChanged(user); };
    subscriptions += watched.profileManager->onRemoved() += [this](auto&) { OnCountChanged("Remove Profile"); };
    subscriptions += watched.profileManager->onAdded() += [this](auto&) { OnCountChanged("Add Profile"); };
    subscriptions += watched.profileManager->onSelected() += [this](auto&) { analytics->LogEvent("Select Profile"); };
    subscriptions += Scenes::Loaded() += [this](Scene& scene) { OnSceneLoaded(scene.name); };
}
void AnalyticsManager::OnSceneLoaded(const std::string& scene)
{
    // Scenes are matched by name against the settings, and one that is not listed is passed over.
    // With an empty list no scene is reported.
    if (!std::ranges::count(settings.scenes, scene, &SceneFieldUtility::SceneField::sceneName)) return;
    Properties properties;
    properties["scene_name"] = scene;
    analytics->LogEvent("Load Scene", properties);
}
void AnalyticsManager::OnUserChanged(const Nimbal::LoginAccess::User& user)
{
    // With nobody logged in there is no id to set, and the id and type set before stay as they
    // were.
    if (!user) return;
    analytics->SetUserID(user->Id());
    // The type goes out by its name, not its number, so the reports do not depend on the order of
    // the enum.
    analytics->SetUserProperty("user_type", EnumName(KindOf<Login::Controllers::UserType>(), int(watched.userTypeManager->UserType())));
}
void AnalyticsManager::OnCountChanged(const char* event)
{
    // The property goes first, so that the new count is already set when the event is logged.
    analytics->SetUserProperty("profile_count", watched.profileManager->Count());
    analytics->LogEvent(event);
}

void AnalyticsInstaller::InstallBindings(Container& container)
{
    bool hasKit = Device::Kind() == Platform::Android || Device::Kind() == Platform::Ios;
    // What counts as an address depends on the platform: the API key on Android and iOS, the
    // endpoint elsewhere. On a desktop with a key but no endpoint this is false, and the events go
    // to the log.
    bool hasAddress = !(hasKit ? managerSettings.apiKey : amplitudeWebSettings.endpoint).empty();
    if (settings.debug || !hasAddress) container.Bind<IAnalytics>(std::make_shared<DebugLogAnalytics>());
    else if (hasKit) container.Bind<IAnalytics>(std::make_shared<AmplitudeAnalytics>());
    else {
        container.Make<AmplitudeWebUnsentEventStorer>([](Container& c) { return std::make_shared<AmplitudeWebUnsentEventStorer>(c.Get<Nimbal::Persistence::FileBaseDataStorage>()); });
        // The settings are copied into the factory, because it may run after this installer is
        // gone. AnalyticsScriptableInstaller, for one, calls it on a temporary.
        container.Make<IAnalytics>([web = amplitudeWebSettings](Container& c) {
            return std::make_shared<AmplitudeWebAnalytics>(c.Get<AmplitudeWebUnsentEventStorer>(), std::make_shared<AmplitudeWebService>(web), web);
        });
    }
    // The manager works by listening and nothing here asks for it, hence AtOnce rather than at
    // first use. IAnalytics has to be bound by now, which each branch above does.
    container.Make<AnalyticsManager>([settings = managerSettings](Container& c) {
        AnalyticsManager::Watched watched{c.Get<Login::IUserTypeManager>(), c.Get<Tamboro::Profiles::IProfileManager>(), c.Get<Nimbal::LoginAccess::ILoginAccessController>(), c.Get<Diagnostics::DiagnosticsReporterViewController>(),
            c.Get<::Veltrix::Accessibility::AccessibilityManager>()};
        return std::make_shared<AnalyticsManager>(c.Get<IAnalytics>(), settings, watched);
    }, Made::AtOnce);
}
void AnalyticsScriptableInstaller::InstallBindings(Container& container)
{
    // When the container already has analytics, nothing is bound here, and that includes
    // AnalyticsManager.
    if (container.IsBound<IAnalytics>()) return Log::Info("Using outer analytics " + FullNameOf(*container.Get<IAnalytics>()));
    AnalyticsInstaller(installerSettings, managerSettings, amplitudeWebServiceSettings).InstallBindings(container);
}

// ---- in scenes ------------------------------------------------------------------------------------------
void NavigationAnalyticsController::Start()
{
    // The element is captured by copy, since the handler lives on after the loop. Its button is
    // tested again at the click, as it may have gone by then.
    for (auto& element : buttons) if (element.component) clicks += element.component->Clicked += [this, element] {
        Properties properties;
        properties["element_name"] = element.component ? element.component->object().Name() : "";
        properties["element_group_name"] = element.name;
        properties["element_scene_name"] = sceneName;
        if (auto analytics = Services().TryGet<IAnalytics>()) analytics->LogEvent("Navigate Menu", properties);
    };
}
void LocaleSelectionAnalyticsListener::Start()
{
    if (localeSelectionMenu) localeSelectionMenu->onLocaleSelected.Add(this, [this](const std::string& cultureName) {
        Properties properties;
        properties["culture_name"] = cultureName;
        // Looked up at each choice, so the menu works just as well where no analytics are bound.
        if (auto analytics = Services().TryGet<IAnalytics>()) analytics->LogEvent("Select Locale", properties);
    });
}
DESCRIBE(AnalyticsManager::Settings) { FIELDS(apiKey, applicationName, scenes) }
DESCRIBE(AnalyticsInstaller::Settings) { FIELDS(debug) }
DESCRIBE(AnalyticsScriptableInstaller, AccountServices::Installers::StandaloneScriptableInstaller) { FIELDS(installerSettings, managerSettings, amplitudeWebServiceSettings) }
DESCRIBE(NavigationAnalyticsController::NavigationElement) { FIELDS(name, groupName, component) }
DESCRIBE(NavigationAnalyticsController, Component) { FIELDS(sceneName, buttons) }
DESCRIBE(LocaleSelectionAnalyticsListener, Component) { FIELDS(localeSelectionMenu) }
}
