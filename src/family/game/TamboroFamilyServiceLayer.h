/*
 * Answers the game's questions about profiles, analytics and what may be shown, some with fixed
 * values and others through the family manager, the preferences or the speech player. It also
 * listens for language changes, so that the family's texts follow the game's setting.
 */
#pragma once
#include "family/core/TamboroFamilyManager.h"
#include "shell/AppPrefManager.h"
#include "shell/layers/ServiceLayer.h"
#include "speech/SpeechPlayer.h"

namespace Veltrix::Duvorov {
// The game in a family: its profiles, its parents' area
class TamboroFamilyServiceLayer : public Shared, public IAppContextServiceLayer {
public:
    using Player = Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer;
    TamboroFamilyServiceLayer(Ref<Tamboro::Family::TamboroFamilyManager> tamboro, std::shared_ptr<App::AppPrefManager> preferences, std::shared_ptr<Player> player);
    const Ref<Tamboro::Family::TamboroFamilyManager> Tamboro;
    std::shared_ptr<Analytics::IAnalytics> Analytics() override { return analytics; }
    std::shared_ptr<::Tamboro::Profiles::IProfile> SelectedProfile() override;     // null while nobody plays
    bool ManagesProfiles() override { return true; }
    void GoToParentArea() override;                        // once, however many fingers ask for it
    Task<> RequestRateApp() override;
    bool DoAnalyticsWinCurrentLevel() override { return true; }
    bool CanShowTeacherAvatar() override { return false; }
    bool CanShowParentArea() override { return true; }
    bool CanShowMozzleIntroAtStart() override { return true; }
    bool CanShowRateAppDialogAfterTutorial() override { return true; }
    bool CanShowProfileSessionMenu() override { return false; }
    bool UsesExternalParentGate() override { return true; }
    Task<std::string> InitializeLanguage() override;       // the one that was chosen
private:
    void FollowLanguage();
    // Holds the subscription made in the constructor, whose callback runs FollowLanguage on this
    // object.
    Slot languageChanges;
    std::shared_ptr<App::AppPrefManager> preferences;
    std::shared_ptr<Player> player;
    // The layer's own instance, which Analytics() returns. It is separate from the manager's
    // analytics, which the container binds as IAnalytics.
    std::shared_ptr<Analytics::IAnalytics> analytics = std::make_shared<Analytics::AmplitudeAnalytics>();
};
}
