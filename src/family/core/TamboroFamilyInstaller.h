#pragma once
#include "backend/oauth/OAuthRxManager.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/core/TestSettings.h"
#include "family/login/LoginAccessControllerProxy.h"
#include "framework/persistence/DataStorageManager.h"

namespace Tamboro::Family::Testing {
// The family layer's root: makes all its services when its object is made, before anything else of the layer runs
class TamboroFamilyInstaller : public Component {
    DESCRIBED(TamboroFamilyInstaller)
public:
    std::shared_ptr<Testing::TestSettings> testSettings;   // null in players' builds
    bool clearSession = false;                             // begin as on a new tablet
    Ref<TamboroFamilyManager> manager;
    Ref<Nimbal::Backend::OAuth::OAuthRxManager> oAuthManager;
    std::shared_ptr<Nimbal::Persistence::DataPersistence> storage;     // all that the family layer stores

    const std::shared_ptr<TamboroFamilyProductSettings>& Settings() const { return manager->Settings; }
    const std::shared_ptr<Backend::BackendSettings>& BackendSettings() const { return Settings()->backendSettings; }
    const std::shared_ptr<Family::Session>& Session() const { return manager->Session; }
    void Created() override;
    bool LaunchParamPresent(std::string_view name) const;  // the link says "name=true", and testers play
private:
    void InstallSettings();
    void ApplyTestSettingsIfNeeded();
    void ConfigureBackendSettingsForProduct();
    void ConfigureBackendEnvironment();
    void ConfigureReferrer();
    void InstallFileLogger();
    void InstallDeepLinkManager();
    void InstallDiagnosticsTools();
    void InstallSession();
    void CleanSession();
    void InstallInternetReachabilityProvider();
    void InstallLoginAccessProxy();
    void InstallService();
    void InstallProfileManager();
    void InstallLoginAccess();
    void InstallBrowser();
    void InstallAnalytics();
    void InstallTamboroEventManager();
    void InstallInternetGate();
    void InstallLoginServices();
    void InstallLocalizationProvider();
    void InstallUIModalManager();
    static Task<> InitializeLater(Ref<TamboroFamilyManager> manager);
    std::shared_ptr<Login::LoginAccessControllerProxy> loginAccess;
};
// Gives the app's services the family layer's log and its file
class TamboroFamilyBridge : public Veltrix::AccountServices::Installers::StandaloneScriptableInstallerFor<Veltrix::Diagnostics::Logs::ApplicationLogger> {
public:
    void InstallBindings(Container& container) override;
};
// Of a scene that has nothing to show before the family layer has begun
struct BehindIntroInstaller : IInstaller { void InstallBindings(Container& container) override; };
}
