/*
 * Declares the maker of anonymous accounts and the password generator it uses. The service keeps
 * nothing between calls except its settings, so what one step finds out is handed to the next as
 * an argument.
 */
#pragma once
#include "engine/web/Web.h"
#include "family/service/ITamboroFamilyService.h"

namespace Tamboro::Family {
struct PasswordGenerator { static std::string GeneratePassword(int length); };
}
namespace Tamboro::Family::Service {
// Anonymous accounts: whoever plays without logging in gets one, without seeing a page
class StubUserService : public Shared {
public:
    StubUserService(std::string oAuthClientId, std::string redirectUri, std::string userDataEndPoint, std::string tokenEndPoint, int timeout)
        : oAuthClientId(std::move(oAuthClientId)), redirectUri(std::move(redirectUri)), userDataEndPoint(std::move(userDataEndPoint)), tokenEndPoint(std::move(tokenEndPoint)), timeout(timeout) {}
    // Gives the tokens of a new account; calling it twice asks for two accounts.
    Task<AnyToken> CreateStubUser(CancellationToken cancellation);
    // Strings come by value because a coroutine keeps its own copies, while a reference could
    // dangle once it is suspended.
    Task<> MigrateStubUser(std::string sourceUserId, std::string sourceUserAccessToken, std::string destinationUserId, CancellationToken cancellation);
private:
    Task<AuthenticateData> RequestAuthorizationCode(std::string codeVerifier, CancellationToken cancellation);
    Task<AnyToken> GetOAuthTokens(std::string authorizationCode, std::string codeVerifier, CancellationToken cancellation);
    // Const, so a coroutine that resumes finds the same addresses it began with.
    const std::string oAuthClientId, redirectUri, userDataEndPoint, tokenEndPoint;
    const int timeout;                                     // seconds for each request
};
}
