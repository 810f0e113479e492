/*
 * Makes anonymous accounts with the OAuth code flow, but without a browser. CreateStubUser makes a
 * code verifier, RequestAuthorizationCode posts its hash with a fresh password and gets a code
 * back, and GetOAuthTokens trades that code and the verifier itself for tokens. MigrateStubUser
 * stands apart from this chain and needs an account that already has an access token. The requests
 * go out through SendSecret, and a step that throws ends the chain.
 */
#include "family/service/StubUserService.h"
#include "backend/oauth/OAuthManager.h"
#include "engine/base/Format.h"
#include "engine/web/Url.h"
#include "family/service/FamilyClient.h"

namespace Tamboro::Family {
// The signs hold no quote and no backslash, so RequestAuthorizationCode can paste the result
// between quotes without escaping it. A length of zero or less gives an empty password.
std::string PasswordGenerator::GeneratePassword(int length)
{
    static constexpr std::string_view signs = "abcdefghijklmnopqrstuvwxyz0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_<>!:";
    std::string password;
    for (int i = 0; i < length; ++i) password += signs[Nimbal::Backend::OAuth::CryptoRandom::Next(int(signs.size()))];
    return password;
}
}
namespace Tamboro::Family::Service {
using Nimbal::Backend::OAuth::CryptoRandom, Nimbal::Backend::OAuth::OAuthAuthentication;

// A login page's steps, without the page: what would lead back from it comes at once
Task<AnyToken> StubUserService::CreateStubUser(CancellationToken cancellation)
{
    // One verifier must serve both steps: the first sends its hash, the second the verifier
    // itself, and the two have to match for the code to be accepted.
    auto codeVerifier = OAuthAuthentication::GenerateCodeVerifier();
    auto account = co_await RequestAuthorizationCode(codeVerifier, cancellation);
    // The code arrives in the field access_token of the first reply; it is not a token yet.
    co_return co_await GetOAuthTokens(account.access_token, codeVerifier, cancellation);
}
Task<AuthenticateData> StubUserService::RequestAuthorizationCode(std::string codeVerifier, CancellationToken cancellation)
{
    auto url = Url::Parse(JoinUrl(userDataEndPoint, {"stub"}));
    if (!url) throw Failure("there is no address of the family service");
    url->AddQuery("client_id", oAuthClientId);
    url->AddQuery("redirect_uri", redirectUri);
    url->AddQuery("response_type", "code");
    url->AddQuery("scope", "openid device_sso");
    url->AddQuery("state", std::to_string(CryptoRandom::Next()));
    url->AddQuery("code_challenge", OAuthAuthentication::ShaAndUrlEncode(codeVerifier));
    url->AddQuery("code_challenge_method", "S256");
    auto request = WebRequest::Post(url->ToText());
    request.timeout = float(timeout);
    // No JSON, whatever its type says: the service wants it so
    request.Json("{'password':'" + PasswordGenerator::GeneratePassword(12) + "','primary_usage':'social','primary_usage_type':'FAMILY'}");
    Log::Info("RequestAuthorizationCode");
    auto reply = co_await SendSecret(request, cancellation);
    auto account = Read<AuthenticateData>(reply);
    // An empty code stops here, before it could be posted to the token endpoint.
    if (account.access_token.empty()) throw Unreadable(reply, "AuthenticateData: there is no code");
    co_return account;
}
Task<AnyToken> StubUserService::GetOAuthTokens(std::string authorizationCode, std::string codeVerifier, CancellationToken cancellation)
{
    auto request = WebRequest::Post(tokenEndPoint);
    request.timeout = float(timeout);
    request.Form({{"grant_type", "authorization_code"}, {"code", authorizationCode}, {"redirect_uri", redirectUri}, {"client_id", oAuthClientId}, {"code_verifier", codeVerifier}});
    Log::Info("GetOAuthTokens");
    auto reply = co_await SendSecret(request, cancellation);
    co_return ReadToken(reply);
}
Task<> StubUserService::MigrateStubUser(std::string sourceUserId, std::string sourceUserAccessToken, std::string destinationUserId, CancellationToken cancellation)
{
    Log::Info("MigrateStubUser");
    auto url = JoinUrl(userDataEndPoint, {"stub", sourceUserId, "migrate"}) + "?destUserId=" + Url::Encode(destinationUserId);
    auto request = WebRequest::Post(url);
    request.timeout = float(timeout);
    // The bearer is the account being left, not the one that takes over.
    request.Header("Authorization", "Bearer " + sourceUserAccessToken).Header("Content-Type", "application/json");
    Log::Info("POST: " + url);
    auto reply = co_await SendSecret(request, cancellation);
    Log::Info(Format("{0} ended with {1}", "MigrateStubUser", reply.status));
}
}
