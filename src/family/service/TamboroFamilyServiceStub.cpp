/*
 * Plays the family service without a network, with fixed answers for two accounts. GetEmail,
 * GetUserData, SharedLoginTokenExchange and CreateStubUser first await Emulate, which can fail or
 * delay them; the other methods answer at once, whatever the settings. TokenOf ties the parts
 * together: the user id it writes into a token is what SharedLoginTokenExchange later recognises.
 */
#include "family/service/TamboroFamilyServiceStub.h"
#include "engine/base/Hashes.h"
#include "engine/web/Web.h"

namespace Tamboro::Family::Service {
static std::string Encoded(std::string_view text) { return Hashes::Base64Url(Bytes(text.begin(), text.end())); }
// Builds a token in the form of a JWT: header, a body with the user id as "sub", and a third part
// of filler. The id goes into the JSON as it is, so it must hold no quote or backslash.
AnyToken TamboroFamilyServiceStub::TokenOf(const std::string& userId)
{
    auto access = Encoded(R"({"alg":"none","typ":"JWT"})") + "." + Encoded(R"({"sub":")" + userId + "\"}") + ".";
    // Brings the text to 480 signs whatever the id. It would also cut a longer one, so header and
    // body have to fit within that.
    access.resize(480, 'A');                               // nobody checks the signature
    auto token = std::make_shared<AuthorizationToken>(access, 1234, "refresh", "scope", "Bearer");
    token->SetIssuedAt(DateTime::Now());
    token->id_token = "id_token of " + userId;
    token->device_secret = "device_secret of " + userId;
    return token;
}
Task<> TamboroFamilyServiceStub::Emulate(CancellationToken cancellation) const
{
    // The error comes before the wait, so with both set the call fails without delay.
    if (shouldHaveInternalError) {
        WebReply reply;
        reply.status = 500;
        throw ErrorStatus("Internal server error", reply);
    }
    if (requestLatencySeconds) co_await Seconds(float(requestLatencySeconds), cancellation);
}
Task<std::string> TamboroFamilyServiceStub::GetEmail(CancellationToken cancellation)
{
    co_await Emulate(cancellation);
    co_return "parent@example.com";
}
Task<std::shared_ptr<UserData>> TamboroFamilyServiceStub::GetUserData(std::string userID, CancellationToken cancellation)
{
    co_await Emulate(cancellation);
    auto data = std::make_shared<UserData>();
    data->user = std::make_shared<User>();
    data->user->uuid = userID;
    // The prefix "stub_user_" is what User::IsStub looks for; an id other than AnonymousId gets
    // the parent's name.
    data->user->username = userID == AnonymousId ? "stub_user_1" : "parent";
    data->user->countryCode = "US";
    data->user->primaryUsage = "social";
    data->activeFeatures.push_back({"TamboroDorazoz", "", "", {}});
    co_return data;
}
Task<bool> TamboroFamilyServiceStub::UsernameAvailable(std::string, CancellationToken) { co_return true; }
Task<std::string> TamboroFamilyServiceStub::LoadSubtitles(std::string, std::string, CancellationToken)
{
    co_return "00:00.000 --> 00:03.500\nexample subtitle line 1\n\n00:03.500 --> 00:06.500\nexample subtitle line 2\n";
}
Task<AnyToken> TamboroFamilyServiceStub::SharedLoginTokenExchange(std::string idToken, std::string, std::string, CancellationToken cancellation)
{
    co_await Emulate(cancellation);
    // The id token is compared as a whole with the one TokenOf makes. An unknown one counts as the
    // parent's.
    bool isAnonymous = idToken == TokenOf(AnonymousId)->id_token;
    co_return TokenOf(isAnonymous ? AnonymousId : ParentId);
}
Task<AnyToken> TamboroFamilyServiceStub::CreateStubUser(CancellationToken cancellation)
{
    co_await Emulate(cancellation);
    co_return TokenOf(AnonymousId);
}
Task<> TamboroFamilyServiceStub::MigrateStubUser(std::string, std::string, std::string, CancellationToken) { throw std::logic_error("not implemented"); }
Task<std::string> TamboroFamilyServiceStub::UploadAppReport(std::string, std::string, std::string, CancellationToken) { co_return "{\n  \"lastUpdated\": 1650888243953\n}"; }
}
