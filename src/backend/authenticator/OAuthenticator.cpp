#include "backend/authenticator/OAuthenticator.h"
#include "backend/oauth/OAuthRxManager.h"

namespace Nimbal::Backend::OAuth {
void OAuthenticator::AuthenticateRequestHeaders(WebHeaders& headers)
{
    if (!CanAuthenticate()) throw Authenticator::CannotAuthenticateException();
    if (headers.Has("Authorization")) throw Failure("the request is signed already");
    headers.Set("Authorization", "Bearer " + oauthManager->CurrentToken()->AccessToken());
}
Task<bool> OAuthenticator::Renew(std::shared_ptr<AuthorizationToken> session, std::string accessToken, CancellationToken cancellationToken)
{
    if (!session || session != Token()) co_return false;   // somebody else's by now
    if (session->AccessToken() != accessToken) co_return true;         // another request has seen to it
    if (!session->Expired()) co_return false;
    auto renewing = Async::OAuthManagerAsyncExtensions::RefreshTokenAsync(oauthManager, cancellationToken);
    try { co_await renewing; }                             // who leaves doesn't end it: its token is kept
    catch (const BackendNetworkException&) { throw; }
    catch (const std::exception&) { co_return false; }     // who asked tells of the refusal
    co_return session == Token();
}
}
