#pragma once
#include "account/login/IUserPlaySessionManager.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "cloud/profiles/SyncProfileManager.h"

namespace Veltrix::AccountServices::Login {
using Nimbal::LoginAccess::ILoginAccessController;
using Nimbal::LoginAccess::User;
using Controller = std::shared_ptr<ILoginAccessController>;
using ProfileManager = std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager>;
using PlaySessions = std::shared_ptr<UserSession::IUserPlaySessionManager>;

// Tells the events of the plain controller, which knows who is logged in, as its own
class LoginAccessRelay : public Shared, public ILoginAccessController {
protected:
    explicit LoginAccessRelay(Controller plain) : plain(std::move(plain)) { listening = this->plain->OnCurrentUserChanged += [this](const User& user) { OnCurrentUserChanged(user); }; }
    Controller plain;
private:
    Slot listening;
};
// What log-ins of pupils and grown-ups share with it
class PlainLoginAccess : public LoginAccessRelay {
public:
    User CurrentUser() const override { return plain->CurrentUser(); }
    bool LoggedIn() const override { return plain->LoggedIn(); }
    bool LoggingIn() const override { return plain->LoggingIn(); }
    bool SessionExpired() const override { return plain->SessionExpired(); }
    Task<User> RefreshSession(CancellationToken token) override { return plain->RefreshSession(std::move(token)); }
    void LoadSession() override { plain->LoadSession(); }
protected:
    using LoginAccessRelay::LoginAccessRelay;
};
}
