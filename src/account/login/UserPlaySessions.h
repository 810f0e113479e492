#pragma once
#include "account/login/IUserPlaySessionManager.h"
#include "account/login/Multiplexer.h"
#include "cloud/profiles/ProfileSessions.h"
#include "cloud/profiles/SyncProfileManager.h"
#include "framework/scenes/Transitioners.h"
#include "shell/layers/AccountContracts.h"

// What a login leads to. Each comes back to the login.
namespace Veltrix::AccountServices::UserSession {
using Transitioner = std::shared_ptr<Transitions::ITransitioner>;
using ProfileManager = std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager>;

// All children of a grown-up who has come, while the app goes on. From then on their triggers send what they win.
void SynchronizeBehind(const ProfileManager& profileManager);
void SynchronizeBehind(const ProfileManager& profileManager, const Tamboro::Profiles::AnyProfile& profile);
// For one who is about to play: while this tablet lay there lit, she may have won something on another one
void FetchBehind(const ProfileManager& profileManager, const Tamboro::Profiles::AnyProfile& profile);

class BackToLogin : public Shared, public IUserPlaySessionManager {
public:
    Task<> Quit() override;
protected:
    explicit BackToLogin(Transitioner transitioner) : transitioner(std::move(transitioner)) {}
    Transitioner transitioner;
};
// The pupil's own game. Its session ends with the profile, when that leaves the list.
class UserStudentPlaySessionManager : public BackToLogin {
public:
    UserStudentPlaySessionManager(std::shared_ptr<Tamboro::Profiles::IProfileManager> profileManager, std::shared_ptr<Tamboro::Profiles::Session::IProfileSessionManager> profileSessionManager, Transitioner transitioner)
        : BackToLogin(std::move(transitioner)), profileManager(std::move(profileManager)), profileSessionManager(std::move(profileSessionManager)) {}
    Task<> Start() override;
private:
    std::shared_ptr<Tamboro::Profiles::IProfileManager> profileManager;
    std::shared_ptr<Tamboro::Profiles::Session::IProfileSessionManager> profileSessionManager;
};
class UserTeacherPlaySessionManager : public BackToLogin {
public:
    explicit UserTeacherPlaySessionManager(Transitioner transitioner) : BackToLogin(std::move(transitioner)) {}
    Task<> Start() override;                               // the menu of grown-ups
};
class UserOfflinePlaySessionManager : public UserTeacherPlaySessionManager { public: using UserTeacherPlaySessionManager::UserTeacherPlaySessionManager; };

class UserPlaySessionManager : public Shared, public Multiplexer<IUserPlaySessionManager>, public IUserPlaySessionManager {
public:
    using Manager = std::shared_ptr<IUserPlaySessionManager>;
    UserPlaySessionManager(std::shared_ptr<Login::IUserTypeManager> userTypeManager, Manager studentSessionManager, Manager teacherSessionManager)
        : userTypeManager(std::move(userTypeManager)), studentSessionManager(std::move(studentSessionManager)), teacherSessionManager(std::move(teacherSessionManager)) {}
    Task<> Start() override { return Delegate()->Start(); }
    Task<> Quit() override { return Delegate()->Quit(); }
protected:
    Manager Select() const override;
private:
    std::shared_ptr<Login::IUserTypeManager> userTypeManager;
    Manager studentSessionManager, teacherSessionManager;
};
}
