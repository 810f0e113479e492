/*
 * Turns the event-driven login, refresh and revocation of a client into tasks that end with a
 * single result. A request subscribes to the client's events, starts the operation and then waits,
 * and its subscriptions live as long as its coroutine. Login and refresh share one path, told
 * apart by a flag.
 */
#include "backend/oauth/OAuthRxManager.h"
#include "engine/content/Types.h"

namespace Nimbal::Backend::OAuth {
using Granted = std::shared_ptr<AuthorizationToken>;
using Manager = std::shared_ptr<IOAuthManager>;

// What comes of one login or refresh. The client tells both by the same events, so the other's don't count.
static Task<Granted> Ask(Manager oAuth, bool login, CancellationToken token)
{
    token.ThrowIfCancelled();
    Completion<Granted> answer;
    Subscriptions hearing;
    // The client clears its own flag before it tells the event. If a refresh succeeds while a
    // login waits here, Authenticating() is still true, so the login ignores that token.
    auto runs = [&] { return login ? oAuth->Authenticating() : oAuth->Refreshing(); };
    std::function<void(const Granted&)> ready = [&](const Granted& t) { if (!runs()) answer.Set(t); };
    std::function<void(const std::string&, const std::exception_ptr&)> failed = [&](const std::string&, const std::exception_ptr& why) { if (!runs()) answer.Fail(why); };
    std::function<void()> cancelled = [&] { if (login) answer.Cancel(); };
    // Listening must begin before the start, since a client may answer inside the call, as
    // OAuthManagerStub does.
    hearing += oAuth->AuthorizationTokenReady += ready;
    hearing += oAuth->AuthorizationError += failed;
    hearing += oAuth->AuthenticationCancelled += cancelled;
    if (login) oAuth->Authenticate(); else oAuth->RefreshToken();

    // A client that answered at once, or that doesn't report its state, gives false here. Then
    // only an answer ends the wait, not the flag.
    bool began = runs();
    std::weak_ptr<IOAuthManager> client = oAuth;
    // The token may call this after the coroutine has gone, so it captures by value and holds the
    // client weakly. For a refresh only this wait ends, because other callers may have joined the
    // same refresh.
    std::function<void()> giveUp = [answer, client, login]() mutable {
        if (answer.Done()) return;
        answer.Cancel();
        if (auto c = client.lock(); c && login) c->CancelAuthentication();     // at once: the next login may begin in this frame
    };
    token.OnCancel(giveUp);
    auto ended = [&] { return answer.Done() || (began && !runs()); };          // a refresh whose user has logged out ends without a word
    if (!ended()) co_await Until(ended);
    // Gives the silent ending a result: without it the next line would wait forever. An answer
    // that already came has to outlast this call.
    answer.Cancel();
    co_return co_await answer.Wait();
}
Task<Granted> Async::OAuthManagerAsyncExtensions::AuthenticateAsync(Manager oAuth, CancellationToken token) { return Ask(std::move(oAuth), true, std::move(token)); }
Task<Granted> Async::OAuthManagerAsyncExtensions::RefreshTokenAsync(Manager oAuth, CancellationToken token) { return Ask(std::move(oAuth), false, std::move(token)); }

Task<Granted> OAuthRxManager::Authenticate(CancellationToken token) { return Async::OAuthManagerAsyncExtensions::AuthenticateAsync(BaseManager(), std::move(token)); }
Task<Granted> OAuthRxManager::RefreshToken(CancellationToken token) { return Async::OAuthManagerAsyncExtensions::RefreshTokenAsync(BaseManager(), std::move(token)); }
Task<bool> OAuthRxManager::RevokeToken(CancellationToken token)
{
    // With nothing to revoke the client tells no event, so waiting for one would never end.
    if (!baseManager->CanRevoke()) { baseManager->RevokeToken(); co_return false; }        // it only logs why
    Completion<bool> answer;
    Subscriptions hearing;
    std::function<void()> done = [answer]() mutable { answer.Set(true); };
    std::function<void(const std::string&)> failed = [answer](const std::string& why) mutable { answer.Fail(std::make_exception_ptr(OAuthException(why))); };
    hearing += baseManager->TokenRevokeComplete += done;
    hearing += baseManager->TokenRevokeError += failed;
    baseManager->RevokeToken();
    // Cancelling ends this wait only; nothing here calls the revocation back.
    co_return co_await answer.Wait(token);
}
DESCRIBE(OAuthRxManager, Component) { FIELDS(baseManager) }
}
