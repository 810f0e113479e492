/*
 * Answers the family service's questions over the web. A method builds a request from the
 * addresses in endPoints, passes it to Send, which logs a WebError and throws it on, and then
 * turns the reply into a typed answer or throws if something needed is absent. Anonymous accounts
 * are left to StubUserService, which is set up once in the constructor. LoadSubtitles differs: it
 * follows a chain of playlists from a link that its caller gives.
 */
#include "family/service/TamboroFamilyServiceBackend.h"
#include "engine/base/Format.h"
#include "engine/content/JsonTree.h"
#include "engine/device/Device.h"

namespace Tamboro::Family::Service {
// ---- asking ---------------------------------------------------------------------------------------------------
TamboroFamilyServiceBackend::TamboroFamilyServiceBackend(std::shared_ptr<Backend::BackendSettings> e, std::shared_ptr<Login::IAuthenticatorProvider> provider, std::string tracking, int timeout)
    : FamilyClient(std::move(provider), std::move(tracking)), endPoints(std::move(e))
{
    // The OAuth settings must be there already. The stub service gets copies of these values, so a
    // later change in endPoints reaches the other requests but not that service.
    auto& oAuth = *endPoints->oauthSettings;
    stubUserService = std::make_shared<StubUserService>(oAuth.clientId, oAuth.redirectUri, endPoints->userDataEndPoint, oAuth.tokenEndpoint, timeout);
}
// Of bodies only their length: they may hold secrets, and the log goes out with reports
static void HandleWebRequestException(const char* context, const WebRequest& request, const WebError& e)
{
    // Two entries for one failure: this one tells the address and the status, the next the kind of
    // error and the sizes.
    Log::Info(Format("HandleWebRequestException-{0} for request with url: {1}    message:{2}     StatusCode:{3}", context, request.url, e.what(), Web::StatusName(e.reply.status)));
    Log::Error(Format("HandleWebRequestException-{0}: {1}, {2} bytes sent, {3} received", context, ShortNameOf(e), request.body.size(), e.reply.body.size()));
}
using Way = Task<WebReply> (*)(WebRequest, CancellationToken);
// The parameter way picks the sender, so that plain, signed and secret requests share one place
// for logging failures.
static Task<WebReply> Send(WebRequest request, const char* context, CancellationToken cancellation, Way way = Web::Send)
{
    try {
        // The await has to stand inside the try: returning the inner Task unawaited would let its
        // errors pass by the handler. The request is passed as a copy, so the handler can still
        // read it.
        co_return co_await way(request, cancellation);
    } catch (const WebError& e) {
        HandleWebRequestException(context, request, e);
        throw;
    }
}

// ---- the account ----------------------------------------------------------------------------------------------
Task<std::string> TamboroFamilyServiceBackend::GetEmail(CancellationToken cancellation)
{
    auto reply = co_await Send(Signed("GET", endPoints->authenticateEndPoint), "GetEmail", cancellation, SendSigned);
    auto account = Read<AuthenticateData>(reply);
    // A reply can be readable and still carry no user, and the next line follows that pointer.
    if (!account.user) throw Unreadable(reply, "AuthenticateData: there is no user");
    co_return account.user->email;
}
Task<std::shared_ptr<UserData>> TamboroFamilyServiceBackend::GetUserData(std::string userID, CancellationToken cancellation)
{
    Log::Info("Fetching UserData...");
    auto request = Signed("GET", JoinUrl(endPoints->userDataEndPoint, {userID, "data"}));
    auto reply = co_await Send(request, "GetUserData", cancellation);
    co_return std::make_shared<UserData>(Read<UserData>(reply));
}
Task<bool> TamboroFamilyServiceBackend::UsernameAvailable(std::string username, CancellationToken cancellation)
{
    // An empty name ends here too, since nothing is found in it. This method is no coroutine, so
    // the exception comes at the call itself and not when the Task is awaited.
    if (username.find_first_not_of(" \t\r\n") == username.npos) throw std::invalid_argument("username cannot be null or whitespace");
    return AskForUsername(std::move(username), std::move(cancellation));
}
Task<bool> TamboroFamilyServiceBackend::AskForUsername(std::string username, CancellationToken cancellation)
{
    auto request = Request("GET", endPoints->usernameAvailableEndPoint);
    request.Header("X-Tamboro-User-Identifier", username);
    auto reply = co_await Send(request, "UsernameAvailable", cancellation);
    JsonTree answer;
    // A body that is not JSON is let through here, so that it ends in the same Unreadable as an
    // answer without the flag.
    try { answer = JsonTree::Parse(reply.Text()); } catch (const JsonError&) {}
    auto& available = answer["isUsernameAvailable"];
    // Demands a real true or false, so that a strange reply is not taken for a name that is free
    // or in use.
    if (available.Is() != JsonTree::Sort::Bool) throw Unreadable(reply, "isUsernameAvailable");
    co_return available.Bool();
}
Task<AnyToken> TamboroFamilyServiceBackend::SharedLoginTokenExchange(std::string idToken, std::string deviceSecret, std::string oauthClientId, CancellationToken cancellation)
{
    Log::Info("SharedLoginTokenExchange");
    auto request = WebRequest::Post(endPoints->oauthSettings->tokenEndpoint);
    request.timeout = Timeout;
    // The id token says whose login is shared and the device secret backs the request. The client
    // id is the caller's, while the address and the audience come from the settings.
    request.Form({{"client_id", oauthClientId}, {"grant_type", "urn:ietf:params:oauth:grant-type:token-exchange"}, {"subject_token", idToken},
                  {"subject_token_type", "urn:ietf:params:oauth:token-type:id_token"}, {"actor_token", deviceSecret},
                  {"actor_token_type", "urn:x-oath:params:oauth:token-type:device-secret"}, {"audience", endPoints->audience}});
    auto reply = co_await Send(request, "SharedLoginTokenExchange", cancellation, SendSecret);
    co_return ReadToken(reply);
}
Task<AnyToken> TamboroFamilyServiceBackend::CreateStubUser(CancellationToken cancellation) { return stubUserService->CreateStubUser(std::move(cancellation)); }
Task<> TamboroFamilyServiceBackend::MigrateStubUser(std::string sourceUserId, std::string sourceUserAccessToken, std::string destinationUserId, CancellationToken cancellation)
{
    return stubUserService->MigrateStubUser(std::move(sourceUserId), std::move(sourceUserAccessToken), std::move(destinationUserId), std::move(cancellation));
}
Task<std::string> TamboroFamilyServiceBackend::UploadAppReport(std::string userID, std::string profileId, std::string json, CancellationToken cancellation)
{
    // The address names the account, the profile and this app's package, so the report is filed
    // under all three.
    auto request = Signed("POST", JoinUrl(endPoints->userDataEndPoint, {userID, "family", profileId, "report", Device::PackageId()}));
    request.Json(json);
    Log::Info("Post : " + request.url);
    auto reply = co_await Send(request, "UploadAppReport", cancellation, SendSigned);
    co_return reply.Text();
}

// ---- subtitles ------------------------------------------------------------------------------------------------
template<class F> static std::string FirstLine(const WebReply& playlist, F fits)           // "" if none fits
{
    // An empty line that fits would look like none at all; the tests used below do not accept
    // empty lines.
    for (auto& line : SplitLines(playlist.Text())) if (fits(line)) return line;
    return "";
}
// Takes what stands between the quotes after the last URI=" in the line, or "" if there is none.
// Without a closing quote the rest of the line is taken.
static std::string UriIn(const std::string& line)
{
    constexpr std::string_view key = "URI=\"";
    auto at = line.rfind(key);
    if (at == line.npos) return "";
    at += key.size();
    return line.substr(at, line.find('"', at) - at);
}
// Joins a relative path to the folder of an address. The file name is dropped first, then one more
// folder for each leading "../": "a/b/c.m3u8" with "../x/1.vtt" becomes "a/b", then "a", and ends
// as "a/x/1.vtt".
static std::string Resolve(std::string address, std::string path)
{
    auto dropLast = [&] { address.resize(address.find_last_of('/') == address.npos ? 0 : address.find_last_of('/')); };
    for (dropLast(); path.starts_with("../"); dropLast()) path.erase(0, 3);
    return address + "/" + path;
}
// Four requests in a row: the link gives a redirect, its target the main playlist, that one the
// playlist of subtitles, and this the text itself. One request object is used throughout, so the
// timeout holds for each of them.
Task<std::string> TamboroFamilyServiceBackend::LoadSubtitles(std::string httpLiveStreamingLink, std::string language, CancellationToken cancellation)
{
    auto request = WebRequest::Get(httpLiveStreamingLink);
    request.timeout = Timeout;
    request.followsRedirects = false;                      // its target is the playlist, against which the others count
    WebReply reply;
    try { reply = co_await Web::Send(request, cancellation); }
    catch (const WebError& e) {
        Log::Error("Failed to load subtitles metadata from: " + httpLiveStreamingLink + ". Error:" + e.what());
        throw;
    }
    request.followsRedirects = true;
    request.url = reply.headers.Get("Location");
    reply = co_await Send(request, "LoadSubtitles", cancellation);
    // The quotes belong to the search, so "en" does not find a line for "en-US". TYPE has to come
    // first in the line for it to count.
    auto subtitles = FirstLine(reply, [&](auto& line) { return line.starts_with("#EXT-X-MEDIA:TYPE=SUBTITLES") && line.find("LANGUAGE=\"" + language + "\"") != line.npos; });
    if (subtitles.empty()) throw Failure("no subtitle for language:" + language);
    // This address is used as it stands, without Resolve, so it has to be a full one.
    request.url = UriIn(subtitles);
    reply = co_await Web::Send(request, cancellation);
    // The first fitting line is taken, so one text file is loaded even if the playlist names
    // several.
    auto path = FirstLine(reply, [](auto& line) { return line.find("texttrack/") != line.npos; });
    if (path.empty()) throw Failure("the playlist of subtitles names none");
    request.url = Resolve(request.url, path);
    reply = co_await Web::Send(request, cancellation);
    co_return reply.Text();
}
}
