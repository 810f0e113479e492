/*
 * Finds out whether the endpoint answers, by a HEAD request that brings no body.
 */
#include "account/backend/ConnectionChecker.h"
#include "engine/content/Types.h"
#include "engine/web/Web.h"

namespace Veltrix::AccountServices::Backend {
Task<bool> ConnectionChecker::Ping(CancellationToken token)
{
    if (settings.endpoint.empty()) co_return true;
    auto request = WebRequest::Head(settings.endpoint);
    bool answered = true;
    // Only NoAnswer makes the result false. Another WebError means that somebody replied, and
    // other exceptions pass to the caller.
    try { co_await Web::Send(request, token); }
    catch (const NoAnswer&) { answered = false; }
    catch (const WebError&) {}
    co_return answered;
}
using Settings_ = ConnectionChecker::Settings;
DESCRIBE(Settings_) { FIELDS(endpoint) }
}
