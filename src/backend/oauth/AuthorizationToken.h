#pragma once
#include "engine/base/DateTime.h"
#include "engine/content/Record.h"
#include <cstdint>
#include <vector>

namespace Nimbal::Backend::OAuth {
// What the account server gave a user who logged in. Whoever holds it shares the one object: a refresh changes it in place.
struct AuthorizationToken : Record {
    std::string access_token;
    int32_t expires_in = 0;                                // seconds from its issue
    int64_t issued_at = 0;                                 // ticks of the device's local clock, or 0
    std::string refresh_token, scope, token_type, id_token, device_secret;

    AuthorizationToken() = default;
    AuthorizationToken(std::string access_token, int32_t expires_in, std::string refresh_token, std::string scope, std::string token_type)
        : access_token(std::move(access_token)), expires_in(expires_in), refresh_token(std::move(refresh_token)), scope(std::move(scope)), token_type(std::move(token_type)) {}

    const std::string& AccessToken() const { return access_token; }
    int32_t ExpiresIn() const { return expires_in; }
    const std::string& RefreshToken() const { return refresh_token; }
    const std::string& TokenType() const { return token_type; }
    const std::string& IdToken() const { return id_token; }
    const std::string& DeviceSecret() const { return device_secret; }
    DateTime IssuedAt() const { return {issued_at}; }
    void SetIssuedAt(DateTime at) { issued_at = at.ticks; }
    bool IssuedAtIsNull() const { return issued_at == 0; }
    DateTime ExpiresAt() const { return IssuedAt() + TimeSpan::Seconds(expires_in); }
    bool Expired() const;                                  // also one that comes from the future: its clock was wrong
    std::vector<std::string> Scope() const;
    void Refresh(const AuthorizationToken& refreshToken);  // takes over all of it
    std::string ToString() const;                          // for logs: tells of secrets only whether they are there
};
// Its expiry can be forced, for play without a server
struct AuthorizationTokenStub : AuthorizationToken {
    bool _expired = false;
    AuthorizationTokenStub() = default;
    AuthorizationTokenStub(std::string access_token, int32_t expires_in, std::string refresh_token, std::string scope, std::string token_type, bool expired)
        : AuthorizationToken(std::move(access_token), expires_in, std::move(refresh_token), std::move(scope), std::move(token_type)), _expired(expired) {}
    bool Expired() const { return _expired || AuthorizationToken::Expired(); }
    void SetExpired(bool expired) { _expired = expired; }
};
}
