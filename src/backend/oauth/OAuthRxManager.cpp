#include "backend/oauth/OAuthRxManager.h"
#include "engine/content/Types.h"

namespace Nimbal::Backend::OAuth {
using Granted = std::shared_ptr<AuthorizationToken>;
using Manager = std::shared_ptr<IOAuthManager>;

// The next token or failure that the client tells, once `begin` has asked for one
static Task<Granted> Next(Manager oAuth, std::function<void(IOAuthManager&)> begin, CancellationToken token)
{
    Completion<Granted> answer;
    Subscriptions hearing;
    std::function<void(const Granted&)> ready = [answer](const Granted& t) mutable { answer.Set(t); };
    std::function<void(const std::string&, const std::exception_ptr&)> failed = [answer](const std::string&, const std::exception_ptr& why) mutable { answer.Fail(why); };
    std::function<void()> cancelled = [answer]() mutable { answer.Cancel(); };
    hearing += oAuth->AuthorizationTokenReady += ready;
    hearing += oAuth->AuthorizationError += failed;
    hearing += oAuth->AuthenticationCancelled += cancelled;
    begin(*oAuth);
    co_return co_await answer.Wait(token);
}
Task<Granted> Async::OAuthManagerAsyncExtensions::AuthenticateAsync(Manager oAuth, CancellationToken token)
{
    std::exception_ptr failure;
    std::function<void(IOAuthManager&)> begin = [](IOAuthManager& o) { o.Authenticate(); };
    try { co_return co_await Next(oAuth, begin, token); }
    catch (...) { failure = std::current_exception(); }
    oAuth->CancelAuthentication();                         // nobody waits for its page any more
    std::rethrow_exception(failure);
}
Task<Granted> Async::OAuthManagerAsyncExtensions::RefreshTokenAsync(Manager oAuth, CancellationToken token)
{
    std::function<void(IOAuthManager&)> begin = [](IOAuthManager& o) { o.RefreshToken(); };
    return Next(std::move(oAuth), begin, std::move(token));
}

Task<Granted> OAuthRxManager::Authenticate(CancellationToken token) { return Async::OAuthManagerAsyncExtensions::AuthenticateAsync(BaseManager(), std::move(token)); }
Task<Granted> OAuthRxManager::RefreshToken(CancellationToken token) { return Async::OAuthManagerAsyncExtensions::RefreshTokenAsync(BaseManager(), std::move(token)); }
Task<bool> OAuthRxManager::RevokeToken(CancellationToken token)
{
    Completion<bool> answer;
    Subscriptions hearing;
    std::function<void()> done = [answer]() mutable { answer.Set(true); };
    std::function<void(const std::string&)> failed = [answer](const std::string& why) mutable { answer.Fail(std::make_exception_ptr(OAuthException(why))); };
    hearing += baseManager->TokenRevokeComplete += done;
    hearing += baseManager->TokenRevokeError += failed;
    baseManager->RevokeToken();
    co_return co_await answer.Wait(token);
}
DESCRIBE(OAuthRxManager, Component) { FIELDS(baseManager) }
}
