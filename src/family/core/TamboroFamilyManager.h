#pragma once
#include "family/core/DeepLinkManager.h"
#include "family/core/IInternetReachabilityProvider.h"
#include "family/core/InternetGate.h"
#include "family/core/TamboroFamilyProductSettings.h"
#include "family/dialogs/UserChoiceDialogExtension.h"
#include "family/localization/LocalizationProvider.h"
#include "family/login/ILoginAccessController.h"
#include "family/screens/UICompatibilityManager.h"
#include "family/service/ITamboroFamilyService.h"
#include "framework/analytics/Analytics.h"
#include "framework/views/Spinners.h"

namespace Tamboro::Family {
class DiagnosticsManager;
class LoginService;
class SlackMessageSender;
namespace Events { class TamboroEventManager; }

// The family layer's centre: all its services, and the ways between its scenes and the game. Its object lives as long as the app.
class TamboroFamilyManager : public Component, public Localization::ILocalizationProvider {
    DESCRIBED(TamboroFamilyManager)
public:
    static inline Ref<TamboroFamilyManager> Instance;
    bool Initialized = false;
    std::vector<std::shared_ptr<IDisposable>> Disposables; // end with the manager, in this order

    // Each is null until the root, or the profile system, has made it
    std::shared_ptr<TamboroFamilyProductSettings> Settings;
    std::shared_ptr<Family::Session> Session;
    std::shared_ptr<Veltrix::Analytics::IAnalytics> Analytics;
    std::shared_ptr<Profiles::Synchronization::ISyncProfileManager> ProfileManager;
    std::shared_ptr<Profiles::Session::IProfileSessionManager> ProfileSessionManager;
    TamboroFamily::Profiles::StateManagerFactory ProfileStateManagerFactory;
    std::shared_ptr<Profiles::Synchronization::ProfileSynchronizerManager> ProfileSynchronizerManager;
    std::shared_ptr<Events::TamboroEventManager> TamboroEventManager;
    std::shared_ptr<DeepLink::DeepLinkManager> DeepLinkManager;
    std::shared_ptr<Family::DiagnosticsManager> DiagnosticsManager;
    std::shared_ptr<Veltrix::Diagnostics::Logs::ApplicationLogger> Logger;         // none when logging is off
    std::shared_ptr<Service::ITamboroFamilyService> Service;
    std::shared_ptr<Login::ILoginAccessController> LoginAccessController;          // none: nobody is logged in
    std::shared_ptr<Family::LoginService> LoginService;
    std::shared_ptr<Service::IInternetReachabilityProvider> InternetReachabilityProvider;
    std::shared_ptr<Family::InternetGate> InternetGate;
    std::shared_ptr<Family::SlackMessageSender> SlackMessageSender;
    std::shared_ptr<Family::UICompatibilityManager> UICompatibilityManager;
    std::string ReferrerApp;                               // which app opened this one
    bool isTestersOverlayShown = false;                    // told to the apps that this one opens
    Ref<Veltrix::Views::Spinners::SpinnerView> spinnerView;
    Ref<UserDialogSystem::UserDialogManager> userDialogManager;
    std::function<std::shared_ptr<CloudStorage::ICloudStorageService>()> ResolveCloudStorageService;
    std::shared_ptr<Localization::LocalizationProvider> LocalizationProvider;
    Event<> onGoToGame;

    std::shared_ptr<Backend::BackendSettings>& BackendSettings() const { return Settings->backendSettings; }
    bool IsInternetReachable() const { return InternetReachabilityProvider->IsInternetReachable(); }
    Veltrix::Views::Spinners::SpinnerView* Spinner() const { return spinnerView.get(); }
    UserDialogSystem::AnyManager UserDialogManager() const { return Container::Hold(userDialogManager.get()); }

    Task<> Initialize() override;                          // begun by the root
    std::string LocalizeText(std::string key, Localization::Arguments arguments = {}) const override;

    // Ways. Each change of scene goes on behind a cover; the task ends when the screen is free again.
    Task<> GoToGame(bool evenAsNobody = false);            // a family without a chosen child else comes to its profiles
    void GoToGameOrAppsHub();
    Task<> GoToAppsHubMenu();
    Task<> GoToTamboroFamilyIntro();
    Task<> GoToProfileMenu();
    // Tells once whether a parent has logged in; whoever is told leads on
    Task<> GoToTamboroFamilyLoginMenu(bool showSignupOrSkipDialog, bool skipSharedLogin, bool skipWebLogin, std::function<void()> onLoginSuccess, std::function<void()> onLoginFailed);
    Task<> GoToVideo();                                    // the film for parents; it leads back to the profile menu
    void GoToQuickGameMenu();
    // A parent passes the gate once, until the next `GoToGame`, or until the app is left: a child may have the tablet next
    void GoTroughParentGate(std::function<void()> actionOnAgeVerified, std::function<void()> actionOnClose, bool showCloseButton);

    Task<> ShowUIModal(Family::UICompatibilityManager::Source source, CancellationToken token = {}, Veltrix::Commands::Progress progress = nullptr);
    Task<> CloseUIModal(Family::UICompatibilityManager::Source source, CancellationToken token = {}, Veltrix::Commands::Progress progress = nullptr);
    static void DisablePortraitOrientation();
    static void AllowPortraitOrientation();
    Task<Profiles::AnyProfile> SynchronizeProfileIfNecessary(Profiles::AnyProfile profile, CancellationToken token = {});
    void FetchNewest();                                    // for whoever plays; what was asked before no longer counts

    void Paused(bool paused) override;
    void Quitting() override;
    void Destroyed() override;
private:
    static constexpr float longestSynchronization = 5;     // seconds; children wait for it
    Task<> Play(CancellationToken token);
    Task<> TrySynchronize(Profiles::AnyProfile profile, CancellationToken token);
    Task<> OpenAppsHub(CancellationToken token);
    Task<> OpenProfileMenu();
    Task<> AskForAge(std::function<void()> actionOnAgeVerified, std::function<void()> actionOnClose, bool showCloseButton);
    bool parentAccessGranted = false;
    CancellationSource fetching;
    Slot firstGame;
};
}
