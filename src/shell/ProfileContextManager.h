#pragma once
#include "foundation/touch/TouchManager.h"
#include "framework/persistence/DataStorageManager.h"
#include "shell/progress/ProfileStatusManager.h"
#include "speech/SpeechPlayer.h"

namespace Veltrix::Duvorov {
// The playing child: its progress, its save file, its voice. One lives as long as the child plays, whatever scenes come and go.
class ProfileContextManager : public Component {
    DESCRIBED(ProfileContextManager)
public:
    static inline Ref<ProfileContextManager> Instance;
    std::shared_ptr<AccountServices::Storage::DataStorageManager> dataStorageManager;
    std::shared_ptr<TouchManager> touchManager;
    std::shared_ptr<Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer> dorazoZentenceToSpeechPlayer;
    std::shared_ptr<Nimbal::Persistence::IFullDataStorage> AppStorage, ProfileStorage;
    std::shared_ptr<Duvorov::ProfileStatusManager> ProfileStatusManager;

    static Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer* Speech() { return Instance ? Instance->dorazoZentenceToSpeechPlayer.get() : nullptr; }
    static Duvorov::ProfileStatusManager* Status() { return Instance ? Instance->ProfileStatusManager.get() : nullptr; }
    void Created() override;
    void Destroyed() override;
};
}
