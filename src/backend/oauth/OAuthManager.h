#pragma once
#include "backend/BackendException.h"
#include "backend/oauth/AuthorizationToken.h"
#include "backend/oauth/DeepLinkListener.h"
#include "backend/oauth/OAuthSettings.h"
#include "backend/oauth/Secrets.h"

struct LoginException : Failure { using Failure::Failure; };

namespace Nimbal::Backend::OAuth {
struct OAuthException : Failure { using Failure::Failure; };
using AuthorizationTokenEvent = Event<const std::shared_ptr<AuthorizationToken>&>;
using AuthorizationErrorEvent = Event<const std::string&, const std::exception_ptr&>;     // its text, and the failure that waiting callers get
using AuthenticationEvent = Event<>;
using RevokeTokenEvent = Event<>;
using RevokeTokenErrorEvent = Event<const std::string&>;

// Logs a user in at the account server. Calls answer at once; what comes of them is told by events.
struct IOAuthManager {
    virtual ~IOAuthManager() = default;
    virtual std::shared_ptr<OAuthSettings> Settings() = 0;
    virtual std::shared_ptr<AuthorizationToken> CurrentToken() = 0;
    virtual void SetCurrentToken(std::shared_ptr<AuthorizationToken> token) = 0;
    AuthorizationTokenEvent AuthorizationTokenReady;
    AuthenticationEvent AuthenticationCancelled;
    AuthorizationErrorEvent AuthorizationError;
    virtual void Authenticate() = 0;
    virtual void CancelAuthentication() = 0;
    virtual void RefreshToken() = 0;
    virtual void RevokeToken() = 0;
    // Whether a login, or a refresh, is under way. It has ended before its event is told: by this listeners know whose event it is.
    virtual bool Authenticating() const { return false; }
    virtual bool Refreshing() const { return false; }
};

// One login, refresh or revocation
class OAuthAuthentication : public Shared {
public:
    using Form = std::vector<std::pair<std::string, std::string>>;
    static constexpr const char* CODE_VERIFIER_VALID_CHARACTERS = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-_.~";
    static constexpr int CODE_VERIFIER_LENGTH = 43;
    static constexpr float Timeout = 10;                   // seconds for one request

    OAuthAuthentication(std::shared_ptr<OAuthSettings> settings, ExtraHeaders additionalHeadersParameters = {}) : settings(std::move(settings)), additionalHeadersParameters(std::move(additionalHeadersParameters)) {}
    // Opens the login page. The page leads back with our state, or the answer isn't ours.
    void SendAuthorizationRequest(const std::string& redirectURI, const std::string& clientID, const std::string& authorizationEndpoint, const std::vector<std::string>& scopes, const Form& additionalAuthorizationParameters = {});
    static std::string GenerateCodeVerifier();
    static std::string ShaAndUrlEncode(const std::string& codeVerifier);
    bool IsState(const std::string& authorizationState) const { return !state.empty() && authorizationState == state; }
    bool VerifyAndResetState(const std::string& authorizationState) { return IsState(authorizationState) && !std::exchange(state, "").empty(); }

    // Fail with an OAuthException that has the text for users of the events, or a BackendNetworkException where no answer came
    Task<std::shared_ptr<AuthorizationToken>> DoTokenRequest(std::string code, std::string redirectUri, std::string clientId, std::string clientSecret, std::string tokenEndpoint, CancellationToken token);
    Task<std::shared_ptr<AuthorizationToken>> DoRefreshRequest(std::string clientId, std::string clientSecret, std::string tokenEndpoint, std::shared_ptr<AuthorizationToken> authorizationToken);
    Task<> DoRevokeToken(std::string revokeTokenEndpoint, std::shared_ptr<AuthorizationToken> authorizationToken);
private:
    void OpenURLInBrowser(const std::string& authorizationRequest);
    Task<std::shared_ptr<AuthorizationToken>> GetToken(Form form, std::string tokenEndpoint, CancellationToken token);
    Task<> RevokeToken(std::string endpoint, std::string token, std::string tokenTypeHint);
    std::shared_ptr<OAuthSettings> settings;
    ExtraHeaders additionalHeadersParameters;
    std::string codeVerifier, state;
};

class OAuthManager : public Component, public IOAuthManager {
    DESCRIBED(OAuthManager)
public:
    RevokeTokenEvent TokenRevokeComplete;
    RevokeTokenErrorEvent TokenRevokeError;
    ExtraHeaders AdditionalHeadersParameters;              // of every request for tokens

    std::shared_ptr<OAuthSettings> Settings() override { return settings; }
    void SetSettings(std::shared_ptr<OAuthSettings> s) { settings = std::move(s); }
    void OverrideSettings(std::shared_ptr<OAuthSettings> s) { SetSettings(std::move(s)); }
    std::shared_ptr<AuthorizationToken> CurrentToken() override { return authorizationToken; }
    void SetCurrentToken(std::shared_ptr<AuthorizationToken> token) override { authorizationToken = std::move(token); }
    void Authenticate() override;                          // one at a time: while one runs, nothing
    void CancelAuthentication() override;
    void RestartAuthentication() { CancelAuthentication(); Authenticate(); }
    void RefreshToken() override;                          // a second one joins the first
    void RevokeToken() override;                           // no event where there is nothing to revoke
    bool CanRevoke() const { return authorizationToken && !settings->revokeTokenEndpoint.empty(); }
    bool Authenticating() const override { return authenticates; }
    bool Refreshing() const override { return refreshing != nullptr; }
    void OnAccountTokenReady(const std::shared_ptr<AuthorizationToken>& token) { AuthorizationTokenReady(token); }
    void Destroyed() override { if (authenticates) CancelAuthentication(); }
private:
    Task<> DoAuthenticate(CancellationToken token);
    Task<> DoRefresh(std::shared_ptr<AuthorizationToken> of);
    Task<> DoRevoke();
    void Fail(std::exception_ptr why);
    Ref<DeepLinkListener> deepLinkListener;
    std::shared_ptr<OAuthSettings> settings = std::make_shared<OAuthSettings>();
    std::shared_ptr<AuthorizationToken> authorizationToken, refreshing;
    CancellationSource authentication;
    bool authenticates = false;
};
}
