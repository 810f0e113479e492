/*
 * Answers the game's questions to its surroundings when there are no accounts. Most answers are
 * constants, while the language comes from the preferences and is passed to the speech player. The
 * preferences and the player are handed in, and the profile and the analytics are made with the
 * object and live as long as it does.
 */
#pragma once
#include "shell/AppPrefManager.h"
#include "shell/layers/ServiceLayer.h"
#include "speech/SpeechPlayer.h"

namespace Veltrix::Duvorov {
// The game on its own: one child, no accounts, nothing sent
class DefaultServiceLayer : public Shared, public IAppContextServiceLayer {
public:
    using Player = Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer;
    DefaultServiceLayer(std::shared_ptr<App::AppPrefManager> preferences, std::shared_ptr<Player> player) : preferences(std::move(preferences)), player(std::move(player)) {}
    // AppDorazozSpecificInstaller passes this on as the app's IAnalytics if no other was bound.
    std::shared_ptr<Analytics::IAnalytics> Analytics() override { return analytics; }
    // Never null, so ProfileContextManager finds a playing child without anyone choosing one.
    std::shared_ptr<Tamboro::Profiles::IProfile> SelectedProfile() override { return profile; }
    bool ManagesProfiles() override { return false; }
    void GoToParentArea() override;                        // this and the next fail: nothing leads there
    Task<> RequestRateApp() override;
    bool DoAnalyticsWinCurrentLevel() override { return false; }
    bool CanShowTeacherAvatar() override { return true; }
    bool CanShowParentArea() override { return true; }
    bool CanShowMozzleIntroAtStart() override { return false; }
    // Fits RequestRateApp, which throws here.
    bool CanShowRateAppDialogAfterTutorial() override { return false; }
    // With this answer ProfileSessionMenuVisibilityComponent leaves active only the objects whose
    // m_WithMenu is false.
    bool CanShowProfileSessionMenu() override { return false; }
    bool UsesExternalParentGate() override { return false; }
    Task<std::string> InitializeLanguage() override;       // the one that was chosen
private:
    std::shared_ptr<App::AppPrefManager> preferences;
    std::shared_ptr<Player> player;
    // Made from the same fixed texts in each run, so the save path that ProfileContextManager
    // derives from its id does not change between runs.
    std::shared_ptr<Tamboro::Profiles::Profile> profile = std::make_shared<Tamboro::Profiles::Profile>("auto", "auto");
    std::shared_ptr<Analytics::IAnalytics> analytics = std::make_shared<Analytics::DebugLogAnalytics>();
};
}
