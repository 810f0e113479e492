/*
 * Keeps what is needed to reach the account server or to stand in for it, and declares the
 * installer that binds one or the other. InstallBindings drives the private steps: OverrideOAuth
 * before the services are bound, BindLogins after them. OverrideBrowsers belongs to the real
 * services only.
 */
#pragma once
#include "account/backend/BackendBinders.h"
#include "account/backend/ConnectionChecker.h"
#include "account/installers/LoginAccessMode.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "shell/layers/AccountContracts.h"

namespace Veltrix::AccountServices::Installers {
// The account server, who logs in there, and how. Changes its own settings: install a copy.
struct BackendScriptableInstaller : StandaloneScriptableInstallerFor<Nimbal::LoginAccess::ILoginAccessController> {
    using Settings = BackendScriptableInstallerSettings;
    struct OAuthOverrideSettings { std::string desktopRedirectUri = "http://127.0.0.1:12345", devMobileClientId; };
    // Default keeps what the OAuth settings say. The others are cast by number, 0 and 1, so their
    // order must agree with IOSBrowserSettings; the Android values below follow the same rule with
    // their own type.
    enum class IOSBrowserOverrideSettings { Default = -1, VisibleStatusBars, Fullscreen };
    enum class AndroidBrowserOverrideSettings { Default = -1, ExternalBrowserApp, Fullscreen };
    // Matched as plain text, upper and lower case apart, wherever it stands in an address.
    struct Hosts { std::string production, development; };             // of the account server, exchanged by useDevBackend

    Settings installerSettings;
    Backend::ConnectionChecker::Settings connectionCheckerSettings;
    Nimbal::LoginAccess::LoginAccessController::Settings loginAccessSettings;
    std::shared_ptr<Backend::BackendSettings> settings = std::make_shared<Backend::BackendSettings>();
    IOSBrowserOverrideSettings iosBrowserSettings = IOSBrowserOverrideSettings::Default;
    AndroidBrowserOverrideSettings androidBrowserSettings = AndroidBrowserOverrideSettings::Default;
    OAuthOverrideSettings oAuthOverrideSettings;
    Hosts hosts;
    // May stay empty, in which case BindStubs makes a plain one. The two stubs below start out
    // filled and are bound without a test.
    std::shared_ptr<Nimbal::Backend::UserBackend::Testing::BackendScriptableStub> backendStub;
    std::shared_ptr<Nimbal::Backend::UserBackend::Testing::NetworkStub> networkStub = std::make_shared<Nimbal::Backend::UserBackend::Testing::NetworkStub>();
    std::shared_ptr<Backend::OAuthManagerStub> oAuthManagerStub = std::make_shared<Backend::OAuthManagerStub>();
    static bool IsOffline(const LoginAccessMode& mode);
    void InstallBindings(Container& container) override;
private:
    void OverrideOAuth(Container& container);
    void OverrideBrowsers();
    void BindStubs(Container& container);
    void BindServices(Container& container);
    void BindLogins(Container& container);
};
}
