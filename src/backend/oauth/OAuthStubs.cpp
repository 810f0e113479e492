/*
 * Answers logins, refreshes and revocations from tokens held in memory, without a request or a
 * wait.
 */
#include "backend/oauth/OAuthStubs.h"

namespace Nimbal::Backend::OAuth {
void OAuthManagerStub::Authenticate()
{
    // The error leaves through the call itself, and AuthorizationError isn't told.
    if (simulateError) throw OAuthException("Emulated error");
    // Cleared before the event, so that a listener who asks for CurrentToken gets the token.
    loggedOut = false;
    AuthorizationTokenReady(authorizationToken);
}
Task<std::shared_ptr<AuthorizationToken>> OAuthRxManagerStub::Authenticate(CancellationToken) { co_return accountTokenStub; }
Task<std::shared_ptr<AuthorizationToken>> OAuthRxManagerStub::RefreshToken(CancellationToken)
{
    Log::Info("Refresh Token");
    co_return accountTokenStub;
}
Task<bool> OAuthRxManagerStub::RevokeToken(CancellationToken)
{
    Log::Info("Revoke Token");
    co_return true;
}
Task<bool> OAuthRxManagerStub::CancelAuthentication()
{
    Log::Info("Cancel Authentication");
    co_return true;
}
}
