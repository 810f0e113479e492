#pragma once
#include "foundation/touch/TouchManager.h"
#include "shell/progress/ProfileStatusManager.h"
#include "speech/SpeechPlayer.h"

namespace Veltrix::Duvorov {
// The playing child: its progress, its voice, its touch. One lives while game scenes run.
class ProfileContextManager : public Component {
    DESCRIBED(ProfileContextManager)
public:
    static inline Ref<ProfileContextManager> Instance;
    std::shared_ptr<TouchManager> touchManager;
    std::shared_ptr<Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer> dorazoZentenceToSpeechPlayer;
    std::shared_ptr<Duvorov::ProfileStatusManager> ProfileStatusManager;

    static Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer* Speech() { return Instance ? Instance->dorazoZentenceToSpeechPlayer.get() : nullptr; }
    static Duvorov::ProfileStatusManager* Status() { return Instance ? Instance->ProfileStatusManager.get() : nullptr; }
    void Created() override;
private:
    Task<> PrepareSpeech();
};

// Touch and speech for a block world that runs on its own
struct BlockWorldInstaller : IInstaller { void InstallBindings(Container& container) override; };
}
