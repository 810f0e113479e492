#pragma once
#include "backend/authenticator/OAuthenticator.h"
#include "backend/userbackend/UserServices.h"
#include "framework/persistence/DataStorage.h"

namespace Nimbal::LoginAccess {
using Backend::OAuth::IOAuthManager;
using Backend::UserBackend::IUserInfo;
using Backend::UserBackend::IUserService;
using User = std::shared_ptr<IUserInfo>;

struct LoginAccessException : Failure { using Failure::Failure; };

// Who is logged in on this device. A started app restores it without a login page.
struct ILoginAccessController {
    virtual ~ILoginAccessController() = default;
    Event<const User&> OnCurrentUserChanged;               // none after a log-out
    virtual User CurrentUser() const = 0;
    virtual bool LoggedIn() const = 0;
    virtual bool LoggingIn() const = 0;
    virtual bool SessionExpired() const = 0;
    virtual Task<User> RefreshSession(CancellationToken cancellationToken) = 0;
    virtual Task<User> Login(CancellationToken cancellationToken) = 0;
    virtual Task<User> Logout(CancellationToken cancellationToken, bool forceLogout) = 0;      // answers who it was
    virtual void LoadSession() = 0;                        // fails on a text that can't be read; who calls it then deletes the key
};
namespace LoginAccessControllerExtensions {
    inline bool LoggedInAndSessionValid(const ILoginAccessController& c) { return c.LoggedIn() && !c.SessionExpired(); }
    Task<User> CheckOrRefreshSession(std::shared_ptr<ILoginAccessController> controller, CancellationToken cancellationToken);
}

class LoginAccessController : public Shared, public ILoginAccessController {
public:
    struct Settings { bool sessionDestructionOnEditor = false; };
    struct State : Record {                                // the stored session; holds secrets
        std::shared_ptr<Backend::OAuth::AuthorizationToken> token;
        User userInfo;
    };
    static constexpr const char* Key = "LoginAccess.Save"; // reports leave out what is stored under it

    LoginAccessController(std::shared_ptr<IOAuthManager> oAuthManager, std::shared_ptr<IUserService<IUserInfo>> userService, std::shared_ptr<Persistence::IFullDataStorage> dataStorage, Settings settings);

    User CurrentUser() const override { return currentUser; }
    bool LoggedIn() const override { return currentUser != nullptr; }
    bool LoggingIn() const override { return loggingIn; }
    bool SessionExpired() const override { auto token = oAuthManager->CurrentToken(); return !token || token->Expired(); }
    Task<User> RefreshSession(CancellationToken cancellationToken) override;
    Task<User> Login(CancellationToken cancellationToken) override;
    Task<User> Logout(CancellationToken cancellationToken, bool forceLogout) override;
    void LoadSession() override;
private:
    using Granted = std::shared_ptr<Backend::OAuth::AuthorizationToken>;
    Task<User> LogInUser(CancellationToken token);
    Task<User> RefreshUser(CancellationToken token);
    Task<User> ReadUser(Granted granted, CancellationToken token);
    void AttachAuthenticator();
    void SetUser(User user);
    void Store();
    void Save();
    Task<> SaveLater();
    void EndBrowserSession();
    std::shared_ptr<IOAuthManager> oAuthManager;
    std::shared_ptr<IUserService<IUserInfo>> userService;
    std::shared_ptr<Persistence::IFullDataStorage> dataStorage;
    Settings settings;
    Persistence::JsonSerializor serializer;
    User currentUser;
    Granted usersToken;                                    // the client may already hold that of the next user
    std::shared_ptr<Backend::OAuth::OAuthenticator> oAuthenticator;    // while the user service signs with ours
    CancellationSource refresh;                            // all of this user's: a log-out ends them
    int attempt = 0;
    bool loggingIn = false, unsaved = false;
    Slot refreshed;
};
}
