#pragma once
#include "family/login/ILoginAccessController.h"
#include "family/login/SharedLogin.h"

namespace Tamboro::Family {
class TamboroFamilyManager;
struct InvalidLoginOperationException : Failure { using Failure::Failure; };       // not allowed in the present state

// Makes a complete login of a token: account, children, and the accounts that the apps share. One that fails leaves everything
// as it was and ends as a `LoginException`; a newer one ends it as cancelled.
class LoginService : public Shared {
public:
    enum class Shows { Spinner, Nothing };                 // Nothing: children may be playing; no alert either
    explicit LoginService(Ref<TamboroFamilyManager> manager) : manager(manager) {}
    Task<> CreateStubUser(CancellationToken cancellation = {}, bool bypassLoginCheck = false, Shows shows = Shows::Spinner);
    Task<> LoginWithSharedLoginUser(Login::SharedLoginUser sharedLoginUser, CancellationToken cancellation = {}, Shows shows = Shows::Spinner);
    Task<> LoginWithBrowserToken(Login::AnyToken token, CancellationToken cancellation = {});
    Task<> RefreshUserData(CancellationToken cancellation = {});       // its failure is that of the service
    std::shared_ptr<Login::ILoginAccessWithSharedKeystoreController> SharedLogins() const;
    std::string Environment() const;                       // whose shared accounts count
private:
    struct Way { std::string operation, action, source; Shows shows; };
    struct Before;
    using Exchange = std::function<Task<Login::AnyToken>(CancellationToken)>;
    Task<> LogIn(Way way, Exchange exchange, CancellationToken cancellation);
    Task<Login::AnyToken> TokenOf(Login::SharedLoginUser user, CancellationToken cancellation);
    Task<> ContinueLogin(Login::AnyToken token, CancellationToken cancellation);
    Task<> GetUserData(CancellationToken cancellation);
    Task<> SynchronizeProfiles(CancellationToken cancellation);
    void ShareUser(const std::string& previous);
    void GoBackTo(const Before& before);
    Task<> HandleFailedLogin(Way way, std::exception_ptr cause);
    void NeedInternet(const char* refusal) const;
    Ref<TamboroFamilyManager> manager;
    std::string authenticationAction;
    CancellationSource current;
    bool isRunning = false;
};

// An anonymous account without its device secret can't be shared with other apps: it is repaired, or replaced
struct MissingDeviceSecretPatch { static Task<> Patch(Ref<TamboroFamilyManager> manager); };
std::string ClassOf(const std::exception_ptr& failure);    // for logs and analytics, which get nothing that it quotes
}
