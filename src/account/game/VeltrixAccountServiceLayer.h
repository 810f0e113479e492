#pragma once
#include "account/installers/AccountServicesScriptableInstaller.h"
#include "shell/AppPrefManager.h"
#include "shell/layers/ServiceLayer.h"
#include "speech/SpeechPlayer.h"

// How the game meets the school's accounts
namespace Veltrix::Duvorov {
class VeltrixAccountServiceLayer : public Shared, public IAppContextServiceLayer {
public:
    struct Services {
        std::shared_ptr<Tamboro::Profiles::Session::IProfileSessionManager> profileSessionManager;
        std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profileManager;
        std::shared_ptr<Analytics::IAnalytics> analytics;
        std::shared_ptr<App::AppPrefManager> preferences;
        std::shared_ptr<Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer> player;
        std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager;
    };
    explicit VeltrixAccountServiceLayer(Services services) : services(std::move(services)) {}
    std::shared_ptr<Analytics::IAnalytics> Analytics() override { return services.analytics; }
    std::shared_ptr<Tamboro::Profiles::IProfile> SelectedProfile() override;       // null when nobody plays
    bool ManagesProfiles() override { return true; }
    void GoToParentArea() override;
    Task<> RequestRateApp() override;                      // fails: schools are not asked
    bool DoAnalyticsWinCurrentLevel() override { return true; }
    bool CanShowTeacherAvatar() override { return false; }
    bool CanShowParentArea() override { return false; }
    bool CanShowMozzleIntroAtStart() override { return true; }
    bool CanShowRateAppDialogAfterTutorial() override { return false; }
    bool CanShowProfileSessionMenu() override { return true; }
    bool UsesExternalParentGate() override { return true; }
    Task<std::string> InitializeLanguage() override;       // that of the screens, which follows the child
    int GetDefaultProfileCapacity() const { return services.profileManager->Capacity(); }
private:
    Services services;
};

// The playing child begins anew, here and in the cloud
struct DorazozResetProgressionCommand : AccountServices::Commands::ResetProgressionCommand { Task<> Execute(CancellationToken token = {}, Commands::Progress progress = nullptr) override; };
// The game's save is what the cloud keeps of a profile
struct ProfileStateManagerInstaller : AccountServices::Installers::ProfileStateManagerScriptableInstaller { void InstallBindings(Container& container) override; };
}
