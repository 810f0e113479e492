#pragma once
#include "account/backend/ConnectionChecker.h"
#include "account/installers/LoginAccessMode.h"
#include "account/login/ILoginAccessForceLogoutController.h"
#include "account/login/LoginAccessRelay.h"
#include "account/login/Multiplexer.h"
#include "framework/localization/Locales.h"
#include "shell/layers/AccountContracts.h"

namespace Veltrix::AccountServices::TeacherAccess { class TeacherMode; }
namespace Veltrix::AccountServices::Login {
// The login that the whole layer uses: that of pupils, that of grown-ups, or offline the plain one
class LoginAccessControllerMultiplexer : public LoginAccessRelay, public Multiplexer<ILoginAccessController>, public IInitializable, public Utilities::ILoginAccessForceLogoutController {
public:
    LoginAccessControllerMultiplexer(std::shared_ptr<Nimbal::Persistence::IFullDataStorage> storage, std::shared_ptr<Installers::LoginAccessMode> loginAccessMode, std::shared_ptr<IUserTypeManager> userTypeManager,
        std::shared_ptr<Backend::IConnectionChecker> connectionChecker, Controller studentController, Controller teacherController, Controller fallbackController, ProfileManager profileManager,
        PlaySessions userPlaySessionManager, std::shared_ptr<TeacherAccess::TeacherMode> teacherMode, std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager);
    User CurrentUser() const override { return Delegate()->CurrentUser(); }
    bool LoggedIn() const override { return Delegate()->LoggedIn(); }
    bool LoggingIn() const override { return Delegate()->LoggingIn(); }
    bool SessionExpired() const override { return Delegate()->SessionExpired(); }
    Task<User> RefreshSession(CancellationToken token) override { return Delegate()->RefreshSession(std::move(token)); }
    Task<User> Login(CancellationToken cancellationToken) override;
    Task<User> Logout(CancellationToken token, bool forceLogout) override { return Delegate()->Logout(std::move(token), forceLogout); }
    void LoadSession() override { Delegate()->LoadSession(); }
    void Initialize() override;                            // who was logged in still is
    Task<User> ForceLogout() override;                     // nothing is sent; the save stays on the device
protected:
    Controller Select() const override;
private:
    std::shared_ptr<Nimbal::Persistence::IFullDataStorage> storage;
    std::shared_ptr<Installers::LoginAccessMode> loginAccessMode;
    std::shared_ptr<IUserTypeManager> userTypeManager;
    std::shared_ptr<Backend::IConnectionChecker> connectionChecker;
    Controller studentController, teacherController;
    ProfileManager profileManager;
    PlaySessions userPlaySessionManager;
    std::shared_ptr<TeacherAccess::TeacherMode> teacherMode;
    std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager;
};
}
