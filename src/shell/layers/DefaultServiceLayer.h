#pragma once
#include "shell/layers/ServiceLayer.h"
#include "speech/SpeechPlayer.h"

namespace Veltrix::Duvorov {
// The game on its own: one child, no accounts, nothing sent
class DefaultServiceLayer : public Shared, public IAppContextServiceLayer {
public:
    explicit DefaultServiceLayer(std::shared_ptr<Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer> player) : player(std::move(player)) {}
    std::shared_ptr<Analytics::IAnalytics> Analytics() override { return analytics; }
    bool ManagesProfiles() override { return false; }
    void GoToParentArea() override;                        // this and the next fail: nothing leads there
    Task<> RequestRateApp() override;
    bool DoAnalyticsWinCurrentLevel() override { return false; }
    bool CanShowTeacherAvatar() override { return true; }
    bool CanShowParentArea() override { return true; }
    bool CanShowMozzleIntroAtStart() override { return false; }
    bool CanShowRateAppDialogAfterTutorial() override { return false; }
    bool CanShowProfileSessionMenu() override { return false; }
    bool UsesExternalParentGate() override { return false; }
    Task<std::string> InitializeLanguage() override;
private:
    std::shared_ptr<Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer> player;
    std::shared_ptr<Analytics::IAnalytics> analytics = std::make_shared<Analytics::DebugLogAnalytics>();
};
}
