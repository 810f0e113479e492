#pragma once
#include "backend/loginaccess/LoginAccessController.h"
#include "backend/oauth/OAuthStubs.h"
#include "backend/userbackend/BackendStubs.h"
#include "cloud/profiles/ProfileSessions.h"
#include "cloud/profiles/ProfileSynchronizers.h"
#include "engine/widgets/Widget.h"
#include "framework/persistence/DataStorageManager.h"
#include "shell/progress/ProfileStatusManager.h"

namespace Veltrix::Duvorov {
// A developer's screen on which a pupil and a teacher log in at a school server in memory. The pupil's coins are kept in
// step with a cloud in memory: at the log-out the tablet forgets them, at the next login they are back.
class AccountScreen : public Component {
    DESCRIBED(AccountScreen)
public:
    void Created() override;
    void Pupil() { Detach(Login("pupil")); }
    void Teacher() { Detach(Login("teacher")); }
    void LogOut() { Detach(Leave()); }
    void Join() { Detach(JoinClass()); }                   // with the code in the field
    void Coin();
    void Frame() override;
private:
    Task<> Login(std::string token);
    Task<> Leave();
    Task<> JoinClass();
    Task<> OpenGame(std::string id);
    Task<bool> CloseGame();                                // false while the cloud doesn't have it
    Task<> Tell(std::string news);                         // who is there, and the classes
    std::shared_ptr<Nimbal::Backend::UserBackend::Testing::BackendScriptableStub> school;
    Ref<TextWidget> greeting, classes, purse;
    Ref<ImageWidget> light;                                // how far cloud and tablet are in step
    Ref<TextField> code;
    std::shared_ptr<Nimbal::Backend::UserBackend::Testing::AuthenticatorStub> who;
    std::shared_ptr<Nimbal::Backend::OAuth::OAuthManagerStub> oauth;
    std::shared_ptr<Nimbal::Backend::UserBackend::GroupServiceStub> groups;
    std::shared_ptr<Nimbal::LoginAccess::LoginAccessController> controller;

    std::shared_ptr<Tamboro::Profiles::Synchronization::ICloudStorageServiceWithRefreshableToken> cloud;
    std::shared_ptr<AccountServices::Storage::DataStorageManager> storages;
    std::shared_ptr<Tamboro::Profiles::ProfileManager> profiles;
    std::shared_ptr<Tamboro::Profiles::Session::ProfileSessionManagerStub> sessions;
    std::shared_ptr<Tamboro::Profiles::Synchronization::State::ProfileStateCloudSynchronizer> game;
    std::shared_ptr<AccountServices::Storage::FileBaseStorageWithId> save;
    std::shared_ptr<ProfileStatusManager> status;
};
}
