#pragma once
#include "backend/oauth/OAuthRxManager.h"

// Answer at once and send nothing, for play without an account server
namespace Nimbal::Backend::OAuth {
class OAuthManagerStub : public IOAuthManager {
public:
    bool simulateError = false;
    OAuthManagerStub() = default;
    // Made without a token, the stub tells its listeners of a null one until SetCurrentToken has
    // given it another.
    explicit OAuthManagerStub(std::shared_ptr<AuthorizationToken> tokenStub) : authorizationToken(std::move(tokenStub)) {}
    // A new object at each call, so changes made to it are gone at the next.
    std::shared_ptr<OAuthSettings> Settings() override { return std::make_shared<OAuthSettings>(); }
    std::shared_ptr<AuthorizationToken> CurrentToken() override { return loggedOut ? nullptr : authorizationToken; }
    // Without a token it keeps the one with which it answers the next login
    void SetCurrentToken(std::shared_ptr<AuthorizationToken> token) override { loggedOut = !token; if (token) authorizationToken = std::move(token); }
    void Authenticate() override;
    void CancelAuthentication() override { AuthenticationCancelled(); }
    // Has all the effects of a login: it obeys simulateError, ends the logged-out state and tells
    // AuthorizationTokenReady.
    void RefreshToken() override { Authenticate(); }
    void RevokeToken() override { throw OAuthException("not implemented"); }
private:
    std::shared_ptr<AuthorizationToken> authorizationToken;
    bool loggedOut = false;
};
class OAuthRxManagerStub : public Shared, public IOAuthRxManager {
public:
    std::shared_ptr<IOAuthManager> baseManager = std::make_shared<OAuthManagerStub>();
    // What the tasks of this class answer. Logging in here leaves the CurrentToken of baseManager
    // as it was.
    std::shared_ptr<AuthorizationTokenStub> accountTokenStub = std::make_shared<AuthorizationTokenStub>();
    std::shared_ptr<IOAuthManager> BaseManager() override { return baseManager; }
    Task<std::shared_ptr<AuthorizationToken>> Authenticate(CancellationToken) override;
    Task<std::shared_ptr<AuthorizationToken>> RefreshToken(CancellationToken) override;
    Task<bool> RevokeToken(CancellationToken) override;
    // Not part of IOAuthRxManager, so it can be called only through this class.
    Task<bool> CancelAuthentication();
};
}
