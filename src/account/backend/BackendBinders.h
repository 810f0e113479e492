/*
 * Joins services that are built apart from each other. Two binders hand a shared object to a list
 * of services in Initialize and take it back in Dispose: the authenticator for requests, and the
 * network for the stubs. Two others wait to be told of a user type or a locale, and write it into
 * the OAuth settings they share. The OAuth stub gives out a prepared token without a server, and
 * the authenticator stub reads the current one from it.
 */
#pragma once
#include "account/backend/BackendSettings.h"
#include "account/login/UserTypeManager.h"
#include "backend/oauth/OAuthManager.h"
#include "backend/userbackend/BackendStubs.h"
#include "framework/localization/Locales.h"

namespace Veltrix::AccountServices::Backend {
using Nimbal::Backend::OAuth::OAuthSettings;
using Nimbal::Backend::UserBackend::IAuthenticable;
using Nimbal::Backend::UserBackend::IAuthenticator;
using Nimbal::Backend::UserBackend::Testing::INetworkServiceStub;
using Nimbal::Backend::UserBackend::Testing::INetworkStub;

// All requests are signed by who is logged in
class AuthenticatorBinder : public IInitializable, public IDisposable {
public:
    AuthenticatorBinder(std::shared_ptr<IAuthenticator> authenticator, std::vector<std::shared_ptr<IAuthenticable>> authenticables) : authenticator(std::move(authenticator)), authenticables(std::move(authenticables)) {}
    void Initialize() override { for (auto& a : authenticables) a->SetAuthenticator(authenticator); }
    // Sets null, so that the services do not hold on to the authenticator once this binder is
    // done.
    void Dispose() override { for (auto& a : authenticables) a->SetAuthenticator(nullptr); }
private:
    std::shared_ptr<IAuthenticator> authenticator;
    // Fixed when the binder is built; a service made later is not reached by Initialize.
    std::vector<std::shared_ptr<IAuthenticable>> authenticables;
};
// All stand-ins share one network
class NetworkStubBinder : public IInitializable, public IDisposable {
public:
    NetworkStubBinder(std::shared_ptr<INetworkStub> networkStub, std::vector<std::shared_ptr<INetworkServiceStub>> stubs) : networkStub(std::move(networkStub)), backendServiceStubs(std::move(stubs)) {}
    void Initialize() override { for (auto& s : backendServiceStubs) s->SetNetwork(networkStub); }
    // Mirrors Initialize over the same list, so no stub keeps the network through this binder.
    void Dispose() override { for (auto& s : backendServiceStubs) s->SetNetwork(nullptr); }
private:
    std::shared_ptr<INetworkStub> networkStub;
    std::vector<std::shared_ptr<INetworkServiceStub>> backendServiceStubs;
};
// The login page is told who will log in, and in which language
class OAuthUserTypeParameterBinder : public Login::IUserTypeObserver {
public:
    // The key of the parameter as it is sent, and also what SetParameter searches by, so it must
    // stay unique among the parameters.
    static constexpr const char* userTypeParameter = "user_type";
    // The settings are shared, not copied: what the binder writes is seen by whoever holds the
    // same object.
    explicit OAuthUserTypeParameterBinder(std::shared_ptr<OAuthSettings> settings) : oAuthSettings(std::move(settings)) {}
    void OnUserType(Login::Controllers::UserType userType) override;
private:
    std::shared_ptr<OAuthSettings> oAuthSettings;
};
class OAuthLocaleParameterBinder : public Nimbal::Glocalization::ILocaleHandler {
public:
    static constexpr const char* localeParameterName = "locale";
    explicit OAuthLocaleParameterBinder(std::shared_ptr<OAuthSettings> settings) : oAuthSettings(std::move(settings)) {}
    // Only localeUI is used, and of it only the language. It must not be null, since it is read
    // without a test.
    void OnLocaleSet(Nimbal::Glocalization::GlocaleHold locale, Nimbal::Glocalization::GlocaleHold localeUI) override;
private:
    std::shared_ptr<OAuthSettings> oAuthSettings;
};

// Logs in at once as the one whose token it has. A log-out takes nothing from it: the next login gets the same.
class OAuthManagerStub : public Nimbal::Backend::OAuth::IOAuthManager {
public:
    using Token = std::shared_ptr<Nimbal::Backend::OAuth::AuthorizationToken>;
    // The prepared token that each login copies. When it is null, Authenticate raises no event and
    // leaves the current token alone.
    Token token;
    std::shared_ptr<OAuthSettings> settings = std::make_shared<OAuthSettings>();
    bool error = false;                                    // nothing ever answers
    std::shared_ptr<OAuthSettings> Settings() override { return settings; }
    Token CurrentToken() override { return current; }
    // Replaces the current token but not the prepared one, so setting null logs out and the next
    // Authenticate logs in again.
    void SetCurrentToken(Token t) override { current = std::move(t); }
    void Authenticate() override;
    // There is no login to stop, as Authenticate finishes before it returns; this just raises the
    // event.
    void CancelAuthentication() override { AuthenticationCancelled(); }
    // A refresh is a new login: a fresh copy with a new issue time, announced by the same event.
    void RefreshToken() override { Authenticate(); }
    void RevokeToken() override;
private:
    // Null until the first Authenticate or SetCurrentToken.
    Token current;
};
// Tells the stand-ins who that is
struct LoggedInAuthenticatorStub : Nimbal::Backend::UserBackend::Testing::AuthenticatorStub {
    // Must be set before AuthToken is called, which uses it without a test.
    std::shared_ptr<Nimbal::Backend::OAuth::IOAuthManager> oAuthManager;
    // Read anew at each call, so it follows logins and refreshes. With no current token it gives
    // an empty string.
    std::string AuthToken() const override { auto token = oAuthManager->CurrentToken(); return token ? token->access_token : ""; }
};
}
