/*
 * Signs and sends calls to the server and translates web failures into backend exceptions. Ask
 * checks that signing is possible, builds and sends the request, and on a refused session renews
 * it and tries once more. The authenticator is shared state that may be exchanged while a call
 * waits.
 */
#include "backend/userbackend/BackendService.h"
#include "backend/authenticator/OAuthenticator.h"

namespace Nimbal::Backend::UserBackend {
// Adds a slash between parts and trims nothing: "a" and "b" give "a/b", but "a/" and "b" give
// "a//b". No parts give an empty text.
std::string UrlUtility::Join(const std::vector<std::string>& parts)
{
    std::string all;
    for (size_t i = 0; i < parts.size(); ++i) all += (i ? "/" : "") + parts[i];
    return all;
}
// Returns the reason instead of throwing it, so that CanAuthenticate can ask without a try block.
std::exception_ptr AuthenticatorUtility::WhyNot(const IAuthenticator* a)
{
    using Authenticator::CannotAuthenticateException;
    if (!a) return std::make_exception_ptr(CannotAuthenticateException("Authenticator is null"));
    if (!a->CanAuthenticate()) return std::make_exception_ptr(CannotAuthenticateException("Authentication is not ready"));
    return nullptr;
}
void AuthenticatorUtility::AssertAuthenticationReady(const IAuthenticable& service)
{
    std::exception_ptr why;
    if (!CanAuthenticate(service, why)) std::rethrow_exception(why);
}

// Needs an authenticator; Ask makes sure of one before it gets here.
WebHeaders BackendService::AuthorizationHeaders()
{
    WebHeaders headers;
    authenticator->AuthenticateRequestHeaders(headers);
    return headers;
}
std::string BackendService::BuildEndpoint(const std::vector<std::string>& parts) const { return UrlUtility::Join({endPoint, UrlUtility::Join(parts)}); }
WebRequest BackendService::BuildRequest(const std::string& url, const std::string& method)
{
    auto request = WebRequest::Get(url);
    request.method = method;
    // The signature is copied into the request now, so a request built before a renewal keeps the
    // old one.
    for (auto& [name, value] : AuthorizationHeaders().all) request.Header(name, value);
    request.timeout = float(timeout);
    return request;
}
Task<WebReply> BackendService::SendRequest(WebRequest request, CancellationToken cancellationToken)
{
    try { co_return co_await Web::Send(request, cancellationToken); }
    catch (const WebError&) { std::rethrow_exception(ParseBackendException(std::current_exception())); }
}
// No answer becomes a BackendNetworkException, and an answer with an error becomes a
// BackendException with its status. Both take the first failure along; anything else comes back
// unchanged.
std::exception_ptr BackendService::ParseBackendException(std::exception_ptr failure)
{
    try { std::rethrow_exception(failure); }
    catch (const NoAnswer& e) { return std::make_exception_ptr(BackendNetworkException(std::string("Network Error: ") + e.what() + "\n" + e.reply.Text(), failure)); }
    catch (const WebError& e) { return std::make_exception_ptr(BackendException(e.reply.status, std::string(e.what()) + "\n" + e.reply.Text(), failure)); }
    catch (...) { return failure; }
}
Task<std::string> BackendService::Ask(std::string method, std::vector<std::string> parts, std::string json, CancellationToken cancellationToken)
{
    AuthenticatorUtility::AssertAuthenticationReady(*this);
    parts.insert(parts.begin(), {"api", "v2"});
    // Builds the request anew at each call, which is how the second attempt gets the renewed
    // signature.
    auto send = [&] {
        auto request = BuildRequest(BuildEndpoint(parts), method);
        if (!json.empty()) request.Json(json);
        return SendRequest(request, cancellationToken);
    };
    auto signer = std::dynamic_pointer_cast<OAuth::OAuthenticator>(authenticator);
    auto session = signer ? signer->Token() : nullptr;
    // Noted before sending, so that Renew is told which access token was refused even if the
    // session has changed meanwhile.
    auto accessToken = session ? session->AccessToken() : "";
    std::exception_ptr failure;
    try {
        auto reply = co_await send();
        co_return reply.Text();
    } catch (const BackendException& e) {
        // Kept for later because C++ allows no co_await inside a catch block, and the renewal has
        // to wait.
        failure = std::current_exception();
        // Only status 401 leads to a renewal. A 404, for example, clears the session, so Renew is
        // skipped and the failure is thrown on.
        if (e.StatusCode != int(HttpStatusCode::Unauthorized)) session = nullptr;
    }
    // The session may have run out while the tablet lay open before one screen
    bool isRenewed = session && co_await signer->Renew(session, accessToken, cancellationToken);
    cancellationToken.ThrowIfCancelled();
    // If the authenticator was exchanged during the wait, the call isn't repeated under another's
    // signature; the caller gets the first failure.
    if (!isRenewed || authenticator != signer) std::rethrow_exception(failure);
    // Outside the try block, so a second refusal goes to the caller and can't start another round.
    auto reply = co_await send();
    co_return reply.Text();
}
}
