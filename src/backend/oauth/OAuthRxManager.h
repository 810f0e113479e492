/*
 * Offers login, refresh and revocation as awaitable calls on top of the event-based client. The
 * free functions work with any IOAuthManager, and the component passes its own client to them.
 */
#pragma once
#include "backend/oauth/OAuthManager.h"

namespace Nimbal::Backend::OAuth {
// One request, one answer. Each call starts a request of its own; cancelling a login closes its page.
namespace Async::OAuthManagerAsyncExtensions {
    Task<std::shared_ptr<AuthorizationToken>> AuthenticateAsync(std::shared_ptr<IOAuthManager> oAuth, CancellationToken cancellationToken);
    Task<std::shared_ptr<AuthorizationToken>> RefreshTokenAsync(std::shared_ptr<IOAuthManager> oAuth, CancellationToken cancellationToken);
}
struct IOAuthRxManager {
    virtual ~IOAuthRxManager() = default;
    virtual std::shared_ptr<IOAuthManager> BaseManager() = 0;
    virtual Task<std::shared_ptr<AuthorizationToken>> Authenticate(CancellationToken token) = 0;
    virtual Task<std::shared_ptr<AuthorizationToken>> RefreshToken(CancellationToken token) = 0;
    // In OAuthRxManager false means there was nothing to revoke, while a refusal by the server
    // arrives as an OAuthException.
    virtual Task<bool> RevokeToken(CancellationToken token) = 0;
};
class OAuthRxManager : public Component, public IOAuthRxManager {
    DESCRIBED(OAuthRxManager)
public:
    std::shared_ptr<IOAuthManager> BaseManager() override { return Container::Hold(baseManager.get()); }
    Task<std::shared_ptr<AuthorizationToken>> Authenticate(CancellationToken token) override;
    Task<std::shared_ptr<AuthorizationToken>> RefreshToken(CancellationToken token) override;
    Task<bool> RevokeToken(CancellationToken token) override;
private:
    // Held as the concrete class, because revocation needs CanRevoke and the two TokenRevoke
    // events, which IOAuthManager doesn't have.
    Ref<OAuthManager> baseManager;
};
namespace OAuthRxManagerExtension { inline std::shared_ptr<OAuthSettings> GetOauthSettings(IOAuthRxManager& rxManager) { return rxManager.BaseManager()->Settings(); } }
}
