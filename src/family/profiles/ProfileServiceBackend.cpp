/*
 * Turns each call about a child into a signed request below the current user's address, and the
 * reply back into profiles. BuildRequest makes the request, Send carries it and logs failures,
 * TreeIn and ProfileIn read the answer. Ask joins these for the calls that read one child from the
 * reply, while Delete and GetProfiles use Send themselves. The user id is shared state: the
 * listener replaces it, and requests built later use the new one.
 */
#include "family/profiles/ProfileServiceBackend.h"
#include "engine/base/Format.h"
#include "engine/content/JsonTree.h"

namespace TamboroFamily::Profiles {
using namespace Tamboro::Family::Service;
using Tamboro::Profiles::Profile;

ProfileServiceBackend::ProfileServiceBackend(std::string tracking, std::string domain, std::shared_ptr<Login::IAuthenticatorProvider> authenticatorProvider, std::shared_ptr<IUserIdProvider> ids)
    : FamilyClient(std::move(authenticatorProvider), std::move(tracking)), domain(std::move(domain)), userIdProvider(std::move(ids))
{
    // Listening comes before the first reading, so a change between the two isn't missed. The
    // handler holds the bare this, which is why Dispose has to end the listening.
    listening = userIdProvider->OnUserIdModified += [this](const std::string& id) { userId = id; };
    userId = userIdProvider->GetUserId();
}
// Without a profile id the address is that of the whole family, which Create and GetProfiles use;
// with "7" one more part, 7, is joined to it.
WebRequest ProfileServiceBackend::BuildRequest(std::string method, const std::string& profileId) const
{
    auto url = JoinUrl(domain, {userId, "family"});
    return Signed(std::move(method), profileId.empty() ? url : JoinUrl(url, {profileId}));
}
static std::string GetRequestParametersJson(const std::string& nickname) { return JsonTree::Object({{"nickname", nickname}}).Write(); }

static Task<WebReply> Send(WebRequest request, CancellationToken token)
{
    // The await stands inside the try, so a failure during the sending reaches the catch. It is
    // thrown on, and callers still see the status.
    try { co_return co_await SendSigned(request, token); }
    catch (const WebError& e) {
        // Only the size of the body goes to the log, not its words.
        Log::Error(Format("Error{0} | StatusCode : {1} | Description : {2} bytes", e.what(), Web::StatusName(e.reply.status), e.reply.body.size()));
        throw;
    }
}
static JsonTree TreeIn(const WebReply& reply)
{
    try { return JsonTree::Parse(reply.Text()); }
    catch (const JsonError& e) { throw Unreadable(reply, e.what()); }
}
// Without an id of its own a child would be "auto", who is nobody
static AnyProfile ProfileIn(const JsonTree& record, const WebReply& reply)
{
    auto id = record["id"].Text();
    if (id.empty()) throw Unreadable(reply, "Profile: there is no id");
    return std::make_shared<Profile>(id, record["nickname"].Text());
}
static Task<AnyProfile> Ask(WebRequest request, CancellationToken token)
{
    auto reply = co_await Send(request, token);
    co_return ProfileIn(TreeIn(reply), reply);
}

Task<AnyProfile> ProfileServiceBackend::Create(std::string nickname, CancellationToken token)
{
    Log::Info("Creating a profile in the tamboro backend.");
    auto request = BuildRequest("POST");
    request.Json(GetRequestParametersJson(nickname));
    co_return co_await Ask(request, token);
}
Task<AnyProfile> ProfileServiceBackend::Delete(AnyProfile profile, CancellationToken token)
{
    // The reply isn't read: what is answered is the profile that was passed in.
    co_await Send(BuildRequest("DELETE", profile->Id()), token);
    co_return profile;
}
Task<AnyProfile> ProfileServiceBackend::Update(AnyProfile profile, CancellationToken token)
{
    auto request = BuildRequest("PUT", profile->Id());
    // Only the nickname is sent. The answer is a new object made from the reply; the profile
    // passed in stays as it is.
    request.Json(GetRequestParametersJson(profile->Nickname()));
    co_return co_await Ask(request, token);
}
Task<AnyProfile> ProfileServiceBackend::Get(std::string id, CancellationToken token) { co_return co_await Ask(BuildRequest("GET", id), token); }
Task<std::vector<AnyProfile>> ProfileServiceBackend::GetProfiles(CancellationToken token)
{
    auto reply = co_await Send(BuildRequest("GET"), token);
    auto tree = TreeIn(reply);
    auto& records = tree["profiles"];
    // An empty list is a family without children, but a missing one is a failure: else the two
    // would look the same to the caller.
    if (records.Is() != JsonTree::Sort::List) throw Unreadable(reply, "ProfileList: there are no profiles");
    std::vector<AnyProfile> profiles;
    for (auto& record : records.Elements()) profiles.push_back(ProfileIn(record, reply));
    co_return profiles;
}
}
