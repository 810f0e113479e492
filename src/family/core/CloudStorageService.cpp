/*
 * Ties storage requests to the login: GetHeaders asks the provider for the token at each call
 * rather than keep one, and RefreshToken has the login renew its session.
 */
#include "family/core/CloudStorageService.h"
#include "backend/authenticator/OAuthenticator.h"

namespace Tamboro::Family::Synchronization {
std::vector<std::pair<std::string, std::string>> SasProviderService::GetHeaders()
{
    auto token = authorizationTokenProvider->AuthorizationToken();
    if (!token || token->access_token.empty()) throw Nimbal::Backend::Authenticator::CannotAuthenticateException("nobody is logged in");
    auto headers = CloudStorage::SasProvider::SasProviderService::GetHeaders();
    headers.emplace_back("Authorization", "bearer " + token->access_token);
    return headers;
}
Task<> CloudStorageService::RefreshToken(CancellationToken cancellationToken)
{
    // Held as a shared pointer until the refresh is done, so the login can't go away during the
    // wait.
    auto login = loginAccessController.lock();
    if (!login) throw Cancelled();                         // the app ends
    co_await login->RefreshSession(cancellationToken);
}
}
