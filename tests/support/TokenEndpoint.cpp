/*
 * Plays the token side of a login for tests. CodeFor stores the redirect address and challenge of
 * a login page under a new code; Serve, called by the server for POST /token, trades that code or
 * a living refresh token for new tokens through Grant. The lock guards this state, and Grant
 * relies on its caller holding it.
 */
#include "support/TokenEndpoint.h"
#include "engine/base/Hashes.h"
#include "engine/web/Url.h"

TokenEndpoint::TokenEndpoint(TestServer& server) { server.On("POST", "/token", [this](auto& request) { return Serve(request); }); }
std::string TokenEndpoint::CodeFor(const std::string& loginPage)
{
    std::scoped_lock held(lock);
    auto page = Url::Parse(loginPage);
    auto code = "code +&" + std::to_string(++given);       // has to be encoded and decoded
    codes[code] = {page->Query("redirect_uri").value_or(""), page->Query("code_challenge").value_or("")};
    return code;
}
TestServer::Answer TokenEndpoint::Grant(bool withRefreshToken)
{
    auto n = std::to_string(++given);
    if (withRefreshToken) alive.insert("refresh" + n);
    return {200, R"({"access_token":"access)" + n + R"(","expires_in":3600,"token_type":"Bearer","scope":"public")" + (withRefreshToken ? R"(,"refresh_token":"refresh)" + n + "\"}" : "}"), {}, 0.05f, -1};
}
TestServer::Answer TokenEndpoint::Serve(const TestServer::Request& request)
{
    std::scoped_lock held(lock);
    // Set behind a made-up address, the form body is decoded as a query.
    auto form = Url::Parse("http://form/?" + request.body);
    auto field = [&](const char* name) { return form->Query(name).value_or(""); };
    if (field("grant_type") == "refresh_token") {
        ++refreshes;
        auto token = field("refresh_token");
        if (alive.contains(token)) {
            // The old refresh token dies exactly when Grant hands out a new one.
            if (renews) alive.erase(token);
            return Grant(renews);
        }
    }
    // extract takes the code out before it is compared, so a wrong verifier uses it up too.
    if (auto login = codes.extract(field("code")); login && login.mapped().redirect == field("redirect_uri") && login.mapped().challenge == Hashes::Base64Url(Hashes::Sha256(field("code_verifier")))) return Grant(true);
    return {400, R"({"error":"invalid_grant","error_description":"Invalid grant"})", {}, 0, -1};
}
