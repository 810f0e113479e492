/*
 * Brings the account layer's usage reports together: a manager that listens to logins, profiles,
 * diagnostics and scenes, the installers that bind it with an analytics client, and two scene
 * components for menus and the choice of language. The installers hand the manager its settings by
 * value and its sources from the container. Its events start with Initialize, and Dispose ends the
 * subscriptions made there.
 */
#pragma once
#include "account/accessibility/AccessibilityManager.h"
#include "account/diagnostics/DiagnosticsReports.h"
#include "cloud/profiles/ProfileManager.h"
#include "framework/analytics/AmplitudeWeb.h"
#include "framework/localization/LocaleSelectionMenu.h"
#include "framework/scenes/SceneField.h"

// What the school's layer reports on how the game is used: never a child's name
namespace Veltrix::AccountServices::Analytics {
using ::Veltrix::Analytics::IAnalytics;
using ::Veltrix::Analytics::Properties;
using ::Veltrix::Analytics::AmplitudeWeb::AmplitudeWebService;

class AnalyticsManager : public Shared, public IInitializable, public IDisposable {
public:
    struct Settings {
        // On Android and iOS an empty apiKey sends the reports to the log instead of the kit.
        std::string apiKey, applicationName;
        std::vector<SceneFieldUtility::SceneField> scenes; // whose loading is reported
    };
    // Shared pointers, so the sources live at least as long as the manager that listens to them.
    struct Watched {                                       // what its events come from
        std::shared_ptr<Login::IUserTypeManager> userTypeManager;
        std::shared_ptr<Tamboro::Profiles::IProfileManager> profileManager;
        std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> loginAccessController;
        std::shared_ptr<Diagnostics::DiagnosticsReporterViewController> diagnosticsReporterViewController;
        std::shared_ptr<::Veltrix::Accessibility::AccessibilityManager> accessibilityManager;
    };
    AnalyticsManager(std::shared_ptr<IAnalytics> analytics, Settings settings, Watched watched) : analytics(std::move(analytics)), settings(std::move(settings)), watched(std::move(watched)) {}
    void Initialize() override;
    // The handlers hold the manager's bare address, so they have to be removed before it goes.
    void Dispose() override { subscriptions.Clear(); }
private:
    void OnSceneLoaded(const std::string& scene);
    void OnUserChanged(const Nimbal::LoginAccess::User& user);
    // Takes the event's name, as adding and removing a profile differ in nothing else.
    void OnCountChanged(const char* event);
    std::shared_ptr<IAnalytics> analytics;
    Settings settings;
    Watched watched;
    Subscriptions subscriptions;
};

// Chooses who gets the reports: the device's kit, the web service, or the log
struct AnalyticsInstaller : IInstaller {
    // With debug set, the log gets the reports even if a key or an endpoint is given.
    struct Settings { bool debug = false; };
    Settings settings;
    AnalyticsManager::Settings managerSettings;
    // Plays no part on Android and iOS, where the kit is chosen by the API key alone.
    AmplitudeWebService::Settings amplitudeWebSettings;
    AnalyticsInstaller(Settings settings, AnalyticsManager::Settings managerSettings, AmplitudeWebService::Settings amplitudeWebSettings) : settings(settings), managerSettings(std::move(managerSettings)), amplitudeWebSettings(std::move(amplitudeWebSettings)) {}
    void InstallBindings(Container& container) override;
};
// Holds the same three groups of settings as AnalyticsInstaller and passes them to one, unless the
// container has an IAnalytics already.
struct AnalyticsScriptableInstaller : AccountServices::Installers::StandaloneScriptableInstallerFor<IAnalytics> {
    AnalyticsInstaller::Settings installerSettings;
    AnalyticsManager::Settings managerSettings;
    AmplitudeWebService::Settings amplitudeWebServiceSettings;
    void InstallBindings(Container& container) override;
};

// Reports which buttons of a menu are used
class NavigationAnalyticsController : public Component {
    DESCRIBED(NavigationAnalyticsController)
public:
    // An element without a component is skipped in Start, so an unfinished list does no harm.
    struct NavigationElement { std::string name, groupName; Ref<Button> component; };
    void Start() override;
    // Ends the click handlers with the component, whose address they hold, while the buttons may
    // live on.
    void Destroyed() override { clicks.End(); }
private:
    // Sent with each click as written here; it is not read from the active scene.
    std::string sceneName;
    std::vector<NavigationElement> buttons;
    Subscriptions clicks;
};
class LocaleSelectionAnalyticsListener : public Component {
    DESCRIBED(LocaleSelectionAnalyticsListener)
public:
    // May stay empty, and then Start adds no handler.
    Ref<Nimbal::Glocalization::LocaleSelectionMenu> localeSelectionMenu;
    void Start() override;
};
}
