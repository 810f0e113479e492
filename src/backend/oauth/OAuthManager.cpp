/*
 * Logs a user in at an OAuth account server, and later refreshes or revokes what was granted.
 * Authenticate starts a coroutine that shows the login page, waits until the listener has read its
 * answer, trades the code for a token and fires AuthorizationTokenReady; a login may also end in
 * AuthorizationError or AuthenticationCancelled. The flag authenticates keeps it to one login at a
 * time, and authorizationToken is the shared object that a refresh changes in place. Login,
 * refresh and revocation each make their own OAuthAuthentication, which for a login carries state
 * and verifier from the page to the token request.
 */
#include "backend/oauth/OAuthManager.h"
#include "backend/oauth/Browsers.h"
#include "engine/content/Json.h"
#include "engine/content/Types.h"
#include "engine/web/Url.h"

namespace Nimbal::Backend::OAuth {
using Browser::BrowserUtils;
using Granted = std::shared_ptr<AuthorizationToken>;

struct JsonError { std::string error, error_description; };            // how the server refuses
DESCRIBE(JsonError) { FIELDS(error, error_description) }

// ---- the login page -----------------------------------------------------------------------------
std::string OAuthAuthentication::GenerateCodeVerifier()
{
    // Drawn from the cryptographic source because the verifier proves that the one who redeems the
    // code also asked for it; a predictable one would prove nothing.
    std::string verifier;
    while (verifier.size() < CODE_VERIFIER_LENGTH) verifier += CODE_VERIFIER_VALID_CHARACTERS[CryptoRandom::Next(66)];
    return verifier;
}
// This is the S256 method of PKCE: the page gets only the hash, and the server later hashes the
// verifier from the token request and compares. Encoding and hash must therefore stay in step with
// code_challenge_method.
std::string OAuthAuthentication::ShaAndUrlEncode(const std::string& codeVerifier) { return Base64Url::Encode(Hashes::Sha256(codeVerifier)); }
static std::string Scopes(const std::vector<std::string>& scopes)
{
    std::string all;
    // {"openid", "email"} becomes "openid email", which is then encoded as a whole.
    for (auto& s : scopes) all += (all.empty() ? "" : " ") + s;
    return Url::Encode(all);
}
void OAuthAuthentication::SendAuthorizationRequest(const std::string& redirectURI, const std::string& clientID, const std::string& authorizationEndpoint, const std::vector<std::string>& scopes, const Form& additional)
{
    // New for each page, and remembered here so that AskPage can tell this page's answer from
    // others. Digits need no encoding in an address.
    state = std::to_string(CryptoRandom::Next(2147483647));
    auto scope = Scopes(scopes);
    if (settings->disablePKCE) {
        Form pairs{{"response_type", "code"}, {"scope", scope}, {"redirect_uri", redirectURI}, {"client_id", clientID}, {"access_type", "offline"}, {"prompt", "consent"}, {"state", state}};
        for (auto& [key, value] : additional) {
            // Additional parameters replace defaults of the same name: "prompt" with "login" takes
            // the place of "consent" and isn't sent twice. The state is exempt, because the answer
            // is compared with the one kept above.
            auto same = std::ranges::find(pairs, key, &Form::value_type::first);
            if (same == pairs.end()) pairs.emplace_back(key, value);
            else if (key != "state") same->second = value;
        }
        std::string url = authorizationEndpoint;
        // Comparing addresses finds the first pair, which gets the "?"; the others get "&".
        for (auto& [key, value] : pairs) url += (&key == &pairs[0].first ? "?" : "&") + key + "=" + value;
        return OpenURLInBrowser(url);
    }
    // Stays in this object until DoTokenRequest sends it, so the same object has to do both steps.
    // The branch above sets none, and an empty one is left out there.
    codeVerifier = GenerateCodeVerifier();
    // An endpoint that already has a query, such as one ending in "?tenant=1", is continued with
    // "&".
    auto url = authorizationEndpoint + (authorizationEndpoint.find('?') == std::string::npos ? "?" : "&") + "response_type=code&client_id=" + clientID
        + "&code_challenge=" + ShaAndUrlEncode(codeVerifier) + "&code_challenge_method=S256&state=" + state;
    if (!redirectURI.empty()) url += "&redirect_uri=" + redirectURI;
    if (!scope.empty()) url += "&scope=" + scope;
    for (auto& [key, value] : additional) url += "&" + key + "=" + value;
    OpenURLInBrowser(url);
}
void OAuthAuthentication::OpenURLInBrowser(const std::string& url)
{
    // Stops here before a browser is asked: DefaultBrowser::OpenURL counts on an address that
    // parses once a login has set Returned.
    if (!Url::Parse(url)) throw OAuthException("there is no address of a login page");
    BrowserUtils::PlatformBrowser()->OpenURL(url, false, settings->UsesFullScreenBrowser());
}

// ---- requests for tokens ------------------------------------------------------------------------------
// A record out of a reply. What can't be read is told by its length: it may hold secrets.
template<class T> static std::optional<T> ParseFromJson(const std::string& data)
{
    if (data.empty()) return {};
    // The type caught below is the global JsonError of the JSON reader. The "::" matters, as the
    // plain name means this namespace's record of a server's refusal.
    try { return FromJson<T>(data, JsonForm::Save); }
    catch (const ::JsonError&) {
        throw OAuthException("OAuthAuthentication : Failed to parse data (" + std::to_string(data.size()) + " bytes) into " + ShortNameOf(typeid(T)), std::current_exception());
    }
}
static std::string Refusal(int status, const std::string& body)
{
    std::optional<JsonError> e;
    // The status is worth telling even if the body isn't JSON: a 502 with an HTML page gives
    // "Error 502 --> ", while a 400 that describes itself as "code expired" gives "Error 400 -->
    // code expired".
    try { e = ParseFromJson<JsonError>(body); } catch (const OAuthException&) {}       // a page of some server in between
    return "Error " + std::to_string(status) + " --> " + (e ? e->error_description : "");
}
Task<Granted> OAuthAuthentication::GetToken(Form form, std::string tokenEndpoint, CancellationToken token)
{
    auto request = WebRequest::Post(tokenEndpoint);
    request.Form(form).Header("Accept", "application/json").Header("Content-Type", "application/x-www-form-urlencoded");
    request.timeout = Timeout;
    request.followsRedirects = false;                      // secrets are for this server only
    WebRequestExtension::AddExtraHeaders(request, additionalHeadersParameters);
    WebReply reply;
    // No reply, or one that broke off, becomes a BackendNetworkException and a refusal an
    // OAuthException, so callers can tell a lost connection from a server that said no.
    try { reply = co_await Web::Send(request, token); }
    catch (const NoAnswer&) { throw BackendNetworkException("Error 0 --> ", std::current_exception()); }
    catch (const BadReply& e) { throw BackendNetworkException("Error " + std::to_string(e.reply.status) + " --> ", std::current_exception()); }     // it broke off
    catch (const WebError& e) { throw OAuthException(Refusal(e.reply.status, e.reply.Text()), std::current_exception()); }
    auto body = reply.Text();
    // Only 200 counts as success; another status that Send lets through is treated as a refusal.
    if (reply.status != 200) throw OAuthException(Refusal(reply.status, body));
    // A 200 may still carry an error object in its body, so that is looked for before the token is
    // read.
    if (auto refused = ParseFromJson<JsonError>(body); refused && !refused->error.empty()) throw OAuthException("Error : " + refused->error + "\n" + refused->error_description);
    auto received = ParseFromJson<AuthorizationToken>(body);
    // An empty body gives no record at all, and one without an access token is of no use; both end
    // here.
    if (!received || received->access_token.empty()) throw OAuthException("Error 200 --> ");
    // Without this, issued_at would stay 0, ExpiresAt would lie expires_in seconds after tick 0,
    // and the new token would count as expired at once.
    if (received->IssuedAtIsNull()) received->SetIssuedAt(DateTime::Now());
    co_return std::make_shared<AuthorizationToken>(*received);
}
Task<Granted> OAuthAuthentication::DoTokenRequest(std::string code, std::string redirectUri, std::string clientId, std::string clientSecret, std::string tokenEndpoint, CancellationToken token)
{
    // OAuth wants the same redirect_uri here as in the page's address; DoAuthenticate takes both
    // from settings.
    Form form{{"grant_type", "authorization_code"}, {"code", code}, {"redirect_uri", redirectUri}, {"client_id", clientId}};
    if (!clientSecret.empty()) form.emplace_back("client_secret", clientSecret);
    if (!codeVerifier.empty()) form.emplace_back("code_verifier", codeVerifier);
    return GetToken(std::move(form), std::move(tokenEndpoint), std::move(token));
}
Task<Granted> OAuthAuthentication::DoRefreshRequest(std::string clientId, std::string clientSecret, std::string tokenEndpoint, Granted of)
{
    Form form{{"grant_type", "refresh_token"}, {"refresh_token", of->RefreshToken()}, {"client_id", clientId}};
    if (!clientSecret.empty()) form.emplace_back("client_secret", clientSecret);
    // The empty cancellation token means that a refresh, once sent, runs until its reply, a
    // failure or the timeout.
    return GetToken(std::move(form), std::move(tokenEndpoint), {});
}
Task<> OAuthAuthentication::DoRevokeToken(std::string revokeTokenEndpoint, Granted of)
{
    // One after the other: if the first throws, the second isn't sent.
    co_await RevokeToken(revokeTokenEndpoint, "Bearer " + of->AccessToken(), "access_token");
    co_await RevokeToken(revokeTokenEndpoint, of->RefreshToken(), "refresh_token");
}
Task<> OAuthAuthentication::RevokeToken(std::string endpoint, std::string token, std::string hint)
{
    Form form{{"token", token}, {"token_type_hint", hint}};
    auto request = WebRequest::Post(endpoint);
    request.Form(form);
    request.timeout = Timeout;
    request.followsRedirects = false;
    WebRequestExtension::AddExtraHeaders(request, additionalHeadersParameters);
    int status = 0;
    std::string why;
    std::exception_ptr failure;
    try {
        auto reply = co_await Web::Send(request);
        status = reply.status;
    } catch (const WebError& e) { status = e.reply.status; why = e.what(); failure = std::current_exception(); }
    // Both ways to fail meet here, a throw from Send and a status other than 200. In the second
    // case there is no inner failure, and why stays empty.
    if (failure || status != 200) throw OAuthException("Error revoking " + hint + " " + std::to_string(status) + " --> " + why, failure);
}

static std::string Message(std::exception_ptr failure)     // the text that was promised, without what caused it
{
    try { std::rethrow_exception(failure); } catch (const std::exception& e) { return e.what(); }
}

// ---- login --------------------------------------------------------------------------------------------------
void OAuthManager::Fail(std::exception_ptr why) { AuthorizationError.FireSafely(Message(why), why); }
void OAuthManager::Authenticate()
{
    // A second call while a login runs does nothing; the flag is cleared when that login ends or
    // is cancelled.
    if (std::exchange(authenticates, true)) return;
    authentication = CancellationSource();
    Detach(DoAuthenticate(authentication.Token()));
}
void OAuthManager::CancelAuthentication()
{
    Log::Info("Cancelling OAuth process");
    // Without a running login there is nothing to dismiss and nobody is told. Clearing the flag
    // first also lets a listener of AuthenticationCancelled call Authenticate right away.
    if (!std::exchange(authenticates, false)) return;
    authentication.Cancel();
    BrowserUtils::PlatformBrowser()->Dismiss();            // before it's told: a listener may open the next page
    AuthenticationCancelled.FireSafely();
}
// What the login page led back to
struct PageAnswer {
    std::string code;
    std::exception_ptr failure;
    // Kept apart from failure because a user who says no ends in AuthenticationCancelled and not
    // in AuthorizationError.
    bool refused = false;
    bool IsThere() const { return refused || failure || !code.empty(); }
};
// Shows the login page. What comes back with another state is an old page, or a stranger's link: wait on.
static Task<> AskPage(std::shared_ptr<OAuthAuthentication> login, std::shared_ptr<OAuthSettings> settings, Ref<DeepLinkListener> listener, std::shared_ptr<PageAnswer> answer, CancellationToken token)
{
    auto browser = BrowserUtils::PlatformBrowser();
    Subscriptions hearing;
    if (listener) {
        // The lambdas share ownership of login and answer, so both outlive any handler that still
        // refers to them. An answer with a foreign state leaves answer as it was, and the wait
        // goes on.
        std::function<void(const std::string&, const std::string&)> received = [login, answer](const std::string& code, const std::string& state) { if (login->VerifyAndResetState(state)) answer->code = code; };
        std::function<void(const std::string&, const std::string&, const std::string&)> refused = [login, answer](const std::string& error, const std::string& description, const std::string& state) {
            if (!login->VerifyAndResetState(state)) return;
            answer->refused = error == "access_denied";
            if (!answer->refused) answer->failure = std::make_exception_ptr(OAuthException("Error : " + error + "\n" + description));
        };
        hearing += listener->AuthorizationCodeReceived += received;
        hearing += listener->AuthorizationRefused += refused;
    }
    // The listener's events fill answer during URLOpened, so IsThere can tell the browser at once
    // whether this address was the awaited one.
    browser->Returned = [listener, answer](const std::string& url) { if (listener) listener->URLOpened(url); return answer->IsThere(); };
    browser->ReturnPage = settings->redirectHtmlPage ? settings->redirectHtmlPage->text : "";
    browser->Failed = [answer](std::exception_ptr why) { answer->failure = why; };
    auto parameters = settings->AdditionalAuthorizationParameters();
    auto line = settings->clientId + "," + settings->authorizationEndpoint.substr(0, settings->authorizationEndpoint.find('?')) + "," + std::to_string(settings->scope.size());
    for (auto& [key, value] : parameters) line += "," + key + "=" + value;
    Log::Info(line);
    // Comes after the handlers are set: OpenURL looks at Returned to decide how to open the page,
    // and an answer must find someone to hear it.
    login->SendAuthorizationRequest(settings->redirectUri, settings->clientId, settings->authorizationEndpoint, settings->scope, parameters);
    auto isThere = [&] { return answer->IsThere(); };
    co_await Until(isThere, token);
    // Reached only with an answer. A cancelled wait throws above, and there CancelAuthentication
    // has dismissed the page itself.
    browser->Dismiss();
}
Task<> OAuthManager::DoAuthenticate(CancellationToken token)
{
    Log::Info("Starting OAuth process: listener " + (deepLinkListener ? deepLinkListener->object().Name() : "none") + ", settings: " + ShortNameOf(*settings) + ", params: " + std::to_string(AdditionalHeadersParameters.size()));
    if (!deepLinkListener) Log::Info("DeepLink null");
    auto login = std::make_shared<OAuthAuthentication>(settings, AdditionalHeadersParameters);
    auto answer = std::make_shared<PageAnswer>();
    Granted received;
    try {
        co_await AskPage(login, settings, deepLinkListener, answer, token);
        // A failure that the browser or the page reported joins those that are thrown, so one
        // place below deals with them all.
        if (answer->failure) std::rethrow_exception(answer->failure);
        if (!answer->refused) received = co_await login->DoTokenRequest(answer->code, settings->redirectUri, settings->clientId, settings->clientSecret, settings->tokenEndpoint, token);
    } catch (...) { answer->failure = std::current_exception(); }
    // Has to come before the outcomes: cancelling throws out of the wait, and that would otherwise
    // be reported as an error. By now a newer login may own the flag, too.
    if (token.IsCancelled()) co_return;                    // whoever cancelled has told so
    // Done while authenticates is still set, since CancelAuthentication returns early without it
    // and would tell nobody.
    if (answer->refused) { CancelAuthentication(); co_return; }
    // Cleared before the events, so that a listener can start the next login from within one.
    authenticates = false;
    if (answer->failure) { Fail(answer->failure); co_return; }
    authorizationToken = received;
    AuthorizationTokenReady.FireSafely(authorizationToken);
}

// ---- refresh and revocation ----------------------------------------------------------------------------------
void OAuthManager::RefreshToken()
{
    Log::Info("Refreshing OAuth token");
    if (!authorizationToken) throw LoginException("Refresh token can only be done if a valid access token has already been received.");
    if (authorizationToken->RefreshToken().empty()) throw LoginException("Refresh token is null or not granted");
    // Compares objects, not texts: a second call for the same token joins the refresh under way,
    // while the token of another user gets its own.
    if (refreshing == authorizationToken) return;          // a server that renews refresh tokens takes each only once
    // refreshing is set before DoRefresh begins, so its reset there can't come too early.
    Detach(DoRefresh(refreshing = authorizationToken));
}
Task<> OAuthManager::DoRefresh(Granted of)
{
    auto request = std::make_shared<OAuthAuthentication>(settings, AdditionalHeadersParameters);
    Granted received;
    std::exception_ptr failure;
    try { received = co_await request->DoRefreshRequest(settings->clientId, settings->clientSecret, settings->tokenEndpoint, of); }
    catch (...) { failure = std::current_exception(); }
    // Another token's refresh may have begun meanwhile; its mark must stay.
    if (refreshing == of) refreshing = nullptr;
    // Must precede Refresh, which takes over all fields and would wipe the old refresh token with
    // an empty one.
    if (received && received->refresh_token.empty()) received->refresh_token = of->refresh_token;          // servers leave out what stays
    // Done even after a log-out, so whoever still holds this object has the renewed values. Only
    // the events below are kept back then.
    if (received) of->Refresh(*received);
    if (authorizationToken != of) co_return;               // logged out, or another user's by now
    if (failure) { Fail(failure); co_return; }
    AuthorizationTokenReady.FireSafely(of);
}
void OAuthManager::RevokeToken()
{
    // Neither event is fired for a missing endpoint or token; the log alone tells of it.
    if (settings->revokeTokenEndpoint.empty()) return Log::Error("revokeToken endpoint is null");
    if (!authorizationToken) return Log::Info("no token to revoke");
    Detach(DoRevoke());
}
Task<> OAuthManager::DoRevoke()
{
    auto request = std::make_shared<OAuthAuthentication>(settings, AdditionalHeadersParameters);
    std::exception_ptr failure;
    // The token is handed over as a shared pointer of its own, so it lasts through both requests
    // even if authorizationToken changes. Revoking doesn't clear that member.
    try { co_await request->DoRevokeToken(settings->revokeTokenEndpoint, authorizationToken); }
    catch (...) { failure = std::current_exception(); }
    if (failure) { TokenRevokeError(Message(failure)); co_return; }
    Log::Info("RevokeToken complete");
    TokenRevokeComplete();
}
DESCRIBE(OAuthManager, Component) { FIELDS(deepLinkListener, settings) }
}
