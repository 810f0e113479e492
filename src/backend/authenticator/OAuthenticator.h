#pragma once
#include "backend/oauth/OAuthManager.h"
#include "framework/web/Authenticator.h"

namespace Nimbal::Backend::Authenticator {
struct CannotAuthenticateException : Failure { explicit CannotAuthenticateException(const std::string& message = "Cannot authenticate now") : Failure(message) {} };
}
namespace Nimbal::Backend::OAuth {
// Signs requests as the user who is logged in. An expired token counts too: the server's refusal tells that it's time to refresh.
class OAuthenticator : public Shared, public Authenticator::IAuthenticator {
public:
    explicit OAuthenticator(std::shared_ptr<IOAuthManager> oauthManager) : oauthManager(std::move(oauthManager)) {}
    bool CanAuthenticate() const override { return oauthManager && oauthManager->CurrentToken(); }
    void AuthenticateRequestHeaders(WebHeaders& headers) override;
    std::shared_ptr<AuthorizationToken> Token() const { return oauthManager ? oauthManager->CurrentToken() : nullptr; }
    // After the server refused `accessToken`: whether the session had run out, and now has a new one. Without a network it fails.
    Task<bool> Renew(std::shared_ptr<AuthorizationToken> session, std::string accessToken, CancellationToken cancellationToken);
private:
    std::shared_ptr<IOAuthManager> oauthManager;
};
}
