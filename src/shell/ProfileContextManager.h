#pragma once
#include "shell/KnowledgeMap.h"
#include "foundation/touch/TouchManager.h"
#include "framework/persistence/DataStorageManager.h"
#include "speech/SpeechPlayer.h"

namespace Veltrix::Duvorov {
// The progress of the child that plays
class ProfileStatusManager {
public:
    ProfileStatusManager() { knowledge.CompleteWithDefaultKMap(); }
    Core::Progression::KnowledgeBase* GetKnowledge(std::string_view name) const { return knowledge.GetKnowledge(name); }
    void KnowledgeIncrease(std::string_view name);
    // Adds one to the playing child's counter; numbers count from 1, larger ones in the last cell
    static void Count(std::string_view name, int a);
    static void Count(std::string_view name, int a, int b);
    Core::Progression::KnowledgeMap_Dorazoz knowledge;
};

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
