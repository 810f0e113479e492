#include "backend/authenticator/OAuthenticator.h"

namespace Nimbal::Backend::OAuth {
void OAuthenticator::AuthenticateRequestHeaders(WebHeaders& headers)
{
    if (!CanAuthenticate()) throw Authenticator::CannotAuthenticateException();
    if (headers.Has("Authorization")) throw Failure("the request is signed already");
    headers.Set("Authorization", "Bearer " + oauthManager->CurrentToken()->AccessToken());
}
}
