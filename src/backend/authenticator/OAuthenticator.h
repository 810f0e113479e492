#pragma once
#include "backend/oauth/OAuthManager.h"
#include "framework/web/Authenticator.h"

namespace Nimbal::Backend::Authenticator {
struct CannotAuthenticateException : Failure { explicit CannotAuthenticateException(const std::string& message = "Cannot authenticate now") : Failure(message) {} };
}
namespace Nimbal::Backend::OAuth {
// Signs requests as the user who is logged in. An expired token counts too: the server's refusal tells that it's time to refresh.
class OAuthenticator : public Authenticator::IAuthenticator {
public:
    explicit OAuthenticator(std::shared_ptr<IOAuthManager> oauthManager) : oauthManager(std::move(oauthManager)) {}
    bool CanAuthenticate() const override { return oauthManager && oauthManager->CurrentToken(); }
    void AuthenticateRequestHeaders(WebHeaders& headers) override;
private:
    std::shared_ptr<IOAuthManager> oauthManager;
};
}
