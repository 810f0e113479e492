/*
 * Builds, signs and sends the requests of the family service's clients. Request sets the method,
 * time limit and tracking header, and Signed adds the headers of whoever is logged in. SendSigned
 * goes through SendSecret and renews the session once if need be; ReadToken checks the token in a
 * reply.
 */
#include "family/service/FamilyClient.h"
#include "backend/userbackend/BackendService.h"
#include "engine/base/Format.h"
#include "engine/web/Url.h"
#include "family/core/TamboroFamilyManager.h"

namespace Tamboro::Family::Service {
FamilyClient::FamilyClient(std::shared_ptr<Login::IAuthenticatorProvider> authenticatorProvider, std::string tracking) : xTamboroTracking(std::move(tracking))
{
    // The handler holds a bare `this`, so the subscription must end before this object does.
    listening = authenticatorProvider->OnAuthenticatorSet() += [this](const std::shared_ptr<Login::IAuthenticator>& a) { authenticator = a; };
}
WebRequest FamilyClient::Request(std::string method, std::string url) const
{
    auto request = WebRequest::Get(std::move(url));
    request.method = std::move(method);
    request.timeout = Timeout;
    return request.Header("X-Tamboro-Tracking", xTamboroTracking);
}
WebRequest FamilyClient::Signed(std::string method, std::string url) const
{
    // Must come first: the authenticator is empty until the provider gives one, and it is
    // dereferenced below.
    if (auto why = Nimbal::Backend::UserBackend::AuthenticatorUtility::WhyNot(authenticator.get())) std::rethrow_exception(why);
    auto request = Request(std::move(method), std::move(url));
    authenticator->AuthenticateRequestHeaders(request.headers);
    return request;
}
// Each part stays one step of the path: "users" with "a/b" and "c" gives "users/a%2Fb/c".
std::string JoinUrl(std::string endPoint, const std::vector<std::string>& parts)
{
    for (auto& part : parts) endPoint += "/" + Url::Encode(part);
    return endPoint;
}
Task<WebReply> SendSecret(WebRequest request, CancellationToken cancellation)
{
    request.followsRedirects = false;
    auto reply = co_await Web::Send(request, cancellation);
    // A redirect that isn't followed comes back as a reply, a 302 for instance, and must not pass
    // for an answer.
    if (reply.status >= 300) throw BadReply("it redirects", reply);
    co_return reply;
}
Task<WebReply> SendSigned(WebRequest request, CancellationToken cancellation)
{
    auto& manager = TamboroFamilyManager::Instance;
    try { co_return co_await SendSecret(request, cancellation); }
    catch (const ErrorStatus& e) { if (e.reply.status != 401 || !manager) throw; }
    // Reached only after a 401. It stands outside the handler because C++ allows no co_await in a
    // catch block. A second refusal goes to the caller.
    auto token = co_await manager->LoginAccessController->RefreshSession(cancellation);
    // SendSecret got a copy, so the request is still whole here and needs only the new token.
    request.Header("Authorization", "Bearer " + token->access_token);
    co_return co_await SendSecret(request, cancellation);
}
BadReply Unreadable(const WebReply& reply, const std::string& what) { return {Format("Failed to parse: {0} bytes into {1}", reply.body.size(), what), reply}; }
AnyToken ReadToken(const WebReply& reply)
{
    auto token = std::make_shared<AuthorizationToken>(Read<AuthorizationToken>(reply));
    if (token->access_token.empty()) throw Unreadable(reply, "AuthorizationToken: there is none");
    // Where the reply names no time of issue, the time of its arrival stands in.
    if (token->IssuedAtIsNull()) token->SetIssuedAt(DateTime::Now());
    return token;
}
}
