/*
 * Reads code, error and state out of an address that led back to the app and fires
 * AuthorizationCodeReceived or AuthorizationRefused. Addresses and schemes on the ignore lists
 * fire neither. The state is passed on as it came; comparing it is up to the listeners.
 */
#include "backend/oauth/DeepLinkListener.h"
#include "engine/base/Log.h"
#include "engine/content/Types.h"
#include "engine/web/Url.h"
#include <algorithm>

namespace Nimbal::Backend::OAuth {
std::string DeepLinkListener::GetParameterValueFromUrl(const std::string& url, std::string_view paramName)
{
    auto parsed = Url::Parse(url);
    return parsed ? parsed->Query(paramName).value_or("") : "";
}
void DeepLinkListener::URLOpened(const std::string& url)
{
    auto parsed = Url::Parse(url);
    auto code = GetParameterValueFromUrl(url, "code"), error = GetParameterValueFromUrl(url, "error"), state = GetParameterValueFromUrl(url, "state");
    bool hasCode = code.find_first_not_of(" \t\r\n") != code.npos;
    // A blank code counts as none. Past this line the address did parse, since a value came out of
    // it, so parsed can be used below.
    if (!hasCode && error.empty()) return;
    Log::Info(hasCode ? "DeepLinkListener.URLOpened code: hidden" : "DeepLinkListener.URLOpened error: " + error);
    Log::Info("DeepLinkListener.URLOpened state: " + state);
    if (std::ranges::count(urlsToIgnore, url)) return Log::Info("DeepLinkListener.URLOpened ignoring url: " + url.substr(0, url.find('?')));
    if (std::ranges::count(schemesToIgnore, parsed->scheme)) return Log::Info("DeepLinkListener.URLOpened ignoring uri.Scheme: " + parsed->scheme);
    // If there are both a code and an error, the code wins.
    if (hasCode) OnAuthCodeReceived(code, state);
    else AuthorizationRefused(error, GetParameterValueFromUrl(url, "error_description"), state);
}
void DeepLinkListener::OnAuthCodeReceived(const std::string& code, const std::string& state)
{
    Log::Info("OnAuthCodeReceived !");
    AuthorizationCodeReceived(code, state);
}
DESCRIBE(DeepLinkListener, Component) {}
}
