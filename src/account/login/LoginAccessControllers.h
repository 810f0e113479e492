#pragma once
#include "account/login/LoginAccessRelay.h"
#include "account/teacher/TeacherMode.h"
#include "framework/localization/Locales.h"
#include "framework/persistence/DataStorageManager.h"
#include "shell/layers/AccountContracts.h"

namespace Veltrix::AccountServices::Login {
using TeacherAccess::TeacherMode;
using StorageManager = std::shared_ptr<Storage::DataStorageManager>;

// A pupil logs in as the one profile of this device: its game comes from the cloud, and goes back there at the log-out
class StudentLoginAccessController : public PlainLoginAccess {
public:
    StudentLoginAccessController(ProfileManager profileManager, PlaySessions userPlaySessionManager, Controller loginAccessController, std::shared_ptr<TeacherMode> teacherMode,
        std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager, StorageManager dataStorageManager)
        : PlainLoginAccess(std::move(loginAccessController)), profileManager(std::move(profileManager)), userPlaySessionManager(std::move(userPlaySessionManager)), teacherMode(std::move(teacherMode)),
          localeManager(std::move(localeManager)), dataStorageManager(std::move(dataStorageManager)) {}
    Task<User> Login(CancellationToken cancellationToken) override;
    Task<User> Logout(CancellationToken cancellationToken, bool forceLogout) override;
private:
    Task<> FetchProfile(User user, CancellationToken token);
    void FillGaps(const Tamboro::Profiles::AnyProfile& profile);
    Task<> SendAndRemove(Tamboro::Profiles::AnyProfile profile, CancellationToken token);
    ProfileManager profileManager;
    PlaySessions userPlaySessionManager;
    std::shared_ptr<TeacherMode> teacherMode;
    std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager;
    StorageManager dataStorageManager;
};

// Teachers and parents: the profiles of their classes leave the device with them
class TeacherLoginAccessController : public PlainLoginAccess {
public:
    TeacherLoginAccessController(Controller loginAccessController, ProfileManager profileManager, std::shared_ptr<TeacherMode> teacherMode, PlaySessions userPlaySessionManager, StorageManager dataStorageManager,
        std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager)
        : PlainLoginAccess(std::move(loginAccessController)), userPlaySessionManager(std::move(userPlaySessionManager)), profileManager(std::move(profileManager)), teacherMode(std::move(teacherMode)),
          dataStorageManager(std::move(dataStorageManager)), localeManager(std::move(localeManager)) {}
    Task<User> Login(CancellationToken cancellationToken) override;
    Task<User> Logout(CancellationToken cancellationToken, bool forceLogout) override;
private:
    PlaySessions userPlaySessionManager;
    ProfileManager profileManager;
    std::shared_ptr<TeacherMode> teacherMode;
    StorageManager dataStorageManager;
    std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager;
};

// Asks the service of pupils or that of teachers who is logged in
class UserServiceAdapter : public Shared, public Nimbal::Backend::UserBackend::IUserService<Nimbal::Backend::UserBackend::IUserInfo>, public Nimbal::Backend::UserBackend::IAuthenticable {
public:
    template<class T> using Service = std::shared_ptr<Nimbal::Backend::UserBackend::IUserService<T>>;
    UserServiceAdapter(std::shared_ptr<IUserTypeManager> userTypeManager, Service<Nimbal::Backend::UserBackend::UserStudentInfo> userStudentService, Service<Nimbal::Backend::UserBackend::UserTeacherInfo> userTeacherService)
        : userTypeManager(std::move(userTypeManager)), userStudentService(std::move(userStudentService)), userTeacherService(std::move(userTeacherService)) {}
    Task<User> GetUserInfo(CancellationToken cancellationToken) override;
    std::shared_ptr<Nimbal::Backend::UserBackend::IAuthenticator> Authenticator() const override { return Current()->Authenticator(); }
    void SetAuthenticator(std::shared_ptr<Nimbal::Backend::UserBackend::IAuthenticator> a) override { Current()->SetAuthenticator(std::move(a)); }
private:
    std::shared_ptr<IAuthenticable> Current() const;
    std::shared_ptr<IUserTypeManager> userTypeManager;
    Service<Nimbal::Backend::UserBackend::UserStudentInfo> userStudentService;
    Service<Nimbal::Backend::UserBackend::UserTeacherInfo> userTeacherService;
};
}
