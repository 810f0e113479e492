#pragma once
#include "foundation/touch/TouchManager.h"
#include "framework/persistence/DataStorageManager.h"
#include "shell/AnalyticsManager.h"
#include "shell/layers/ServiceLayer.h"
#include "shell/progress/ProfileStatusManager.h"
#include "speech/SpeechPlayer.h"

namespace Veltrix::Duvorov {
namespace Core::PreSchool { class PuzzleDataManager; }     // of the level hub

// The playing child: its progress, its save file, its voice. One lives as long as the child plays, whatever scenes come and go.
class ProfileContextManager : public Component {
    DESCRIBED(ProfileContextManager)
public:
    static inline Ref<ProfileContextManager> Instance;
    std::shared_ptr<AccountServices::Storage::DataStorageManager> dataStorageManager;
    std::shared_ptr<TouchManager> touchManager;
    std::shared_ptr<Analytics::AnalyticsManager> analyticsManager;
    std::shared_ptr<App::AppInfoManager> appInfoManager;
    std::shared_ptr<Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer> dorazoZentenceToSpeechPlayer;
    std::shared_ptr<Nimbal::Persistence::IFullDataStorage> AppStorage, ProfileStorage;
    std::shared_ptr<Tamboro::Profiles::IProfile> Profile;
    std::shared_ptr<Core::Progression::ProfileStatusManager> ProfileStatusManager;
    std::shared_ptr<Core::PreSchool::PuzzleDataManager> PuzzleDataManager;     // the level list puts it here

    static IAppContextServiceLayer* AppContextService() { return AppContextLayerHelper::API(); }
    static Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer* Speech() { return Instance ? Instance->dorazoZentenceToSpeechPlayer.get() : nullptr; }
    static Analytics::AnalyticsManager* Reports() { return Instance ? Instance->analyticsManager.get() : nullptr; }
    static Core::Progression::ProfileStatusManager* Status() { return Instance ? Instance->ProfileStatusManager.get() : nullptr; }
    void Created() override;
    void PhysicsStep() override;
    void Destroyed() override;                             // writes the save file
private:
    void OnPause(bool paused);
};
}
