/*
 * Works out a login token's expiry, splits its scopes, takes over a refreshed token and makes a
 * text for logs, all from the token's own fields. Expired compares issue time and lifetime with
 * the device's clock, so what Refresh leaves in issued_at decides its next answers.
 */
#include "backend/oauth/AuthorizationToken.h"
#include "engine/content/Types.h"

namespace Nimbal::Backend::OAuth {
bool AuthorizationToken::Expired() const
{
    auto now = DateTime::Now();
    // Issued at 12:00:00 with expires_in 3600, it still counts as valid at 13:00:00 sharp.
    return ExpiresAt() < now || IssuedAt() > now;
}
std::vector<std::string> AuthorizationToken::Scope() const
{
    std::vector<std::string> all;
    if (scope.empty()) return all;
    size_t from = 0;
    // "a b" gives "a" in the loop and "b" after it.
    for (size_t to; (to = scope.find(' ', from)) != scope.npos; from = to + 1) all.push_back(scope.substr(from, to - from));
    all.push_back(scope.substr(from));
    return all;
}
void AuthorizationToken::Refresh(const AuthorizationToken& r)
{
    // Worked out before the assignment overwrites issued_at; a token without a time counts from
    // now.
    auto issued = r.issued_at ? r.issued_at : DateTime::Now().ticks;
    AuthorizationToken::operator=(r);
    issued_at = issued;
}
std::string AuthorizationToken::ToString() const
{
    auto masked = [](const std::string& secret) { return secret.empty() ? "none" : "hidden"; };
    return std::string("- Access token   : ") + masked(access_token) + "\n- Expires in     : " + std::to_string(expires_in) + "\n- Issued at      : " + std::to_string(issued_at)
        + "\n-                 -> " + IssuedAt().ToText() + "\n- Refresh token  : " + masked(refresh_token) + "\n- Scope          : " + scope + "\n- Token type     : " + token_type
        + "\n- ID Token       : " + masked(id_token) + "\n- Device secret  : " + masked(device_secret) + "\n";
}
DESCRIBE(AuthorizationToken, Record) { FIELDS(access_token, expires_in, issued_at, refresh_token, scope, token_type, id_token, device_secret) }
DESCRIBE(AuthorizationTokenStub, AuthorizationToken) { MARKED(Private | NotStored, _expired) }
}
