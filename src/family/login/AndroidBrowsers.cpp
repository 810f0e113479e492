/*
 * Opens the web login's page on Android and passes the link that leads back to whoever set
 * Returned. Both browsers start listening before they show the page and stop in Dismiss, which
 * also drops the callbacks. One shows a tab through its plugin; the other uses its plugin for a
 * full screen page and otherwise hands the address to the system's browser. In that second case
 * its plugin calls do nothing.
 */
#include "family/login/AndroidBrowsers.h"
#include "engine/base/Log.h"
#include "engine/base/Unicode.h"

namespace Nimbal::Backend::Browser {
void PluginBrowser::AwaitLink()
{
    // Calls a copy, because the callback may itself call Dismiss, which empties Returned while it
    // is still running.
    listening = Device::LinkOpened() += [this](const std::string& url) { if (auto returned = Returned) returned(url); };
}
void PluginBrowser::Dismiss()
{
    listening.End();
    Returned = nullptr;
    Failed = nullptr;
}
// "?access_token=...&x=1": for the log without what follows the first "="
static std::string WithoutTokens(const std::string& url)
{
    std::string shown;
    for (size_t at = 0; at < url.size();) {
        // Each part ends with its separator, or with the address if no separator follows.
        auto end = std::min(url.find_first_of("?&#", at), url.size() - 1) + 1;
        auto part = url.substr(at, end - at);
        auto equals = part.find('=');
        bool isSecret = equals != part.npos && Unicode::Lower(part.substr(0, equals)).find("token") != std::string::npos;
        // "?access_token=abc&x=1" falls into "?", "access_token=abc&" and "x=1" and is logged as
        // "?access_token=&x=1". The separator is put back unless the part is the last.
        shown += isSecret ? part.substr(0, equals + 1) + (end < url.size() ? part.substr(part.size() - 1) : "") : part;
        at = end;
    }
    return shown;
}

void AndroidBrowserChromeCustomTabs::OpenURL(const std::string& url, bool autoClose, bool)
{
    Log::Info("AndroidBrowserChromeCustomTabs.OpenURL:" + WithoutTokens(url));
    AwaitLink();
    TheBridges().plugins->Call(PluginClass, "showWebView", {AndroidPlugins::Activity(), url, autoClose});
}
void AndroidBrowserChromeCustomTabs::Dismiss()
{
    // The callbacks go first, so nothing that closing the page sets off can reach them.
    PluginBrowser::Dismiss();
    TheBridges().plugins->Call(PluginClass, "closeWebView", {});
}

void AndroidBrowserWithGoogleSignIn::Call(const char* method, const std::vector<AndroidPlugins::Argument>& arguments)
{
    if (!usingFullscreen) return;
    Log::Info(std::string("CallPluginMethod:") + method + "  --pluginClass:" + PluginClass);
    // Set anew before each call, so that the method finds the present activity.
    TheBridges().plugins->SetField(PluginClass, "mainActivity", AndroidPlugins::Activity());
    TheBridges().plugins->Call(PluginClass, method, arguments);
}
void AndroidBrowserWithGoogleSignIn::OpenURL(const std::string& url, bool autoClose, bool fullscreen)
{
    // Must be set before Call, which does nothing unless it is true.
    usingFullscreen = fullscreen;
    opened = true;
    AwaitLink();
    if (fullscreen) Call("showWebView", {url, autoClose});
    else Device::OpenAddress(url);
}
void AndroidBrowserWithGoogleSignIn::Dismiss()
{
    PluginBrowser::Dismiss();
    // Has no effect on the system's browser, whose page stays open.
    Call("closeWebView");
}
void AndroidBrowserWithGoogleSignIn::ClearBrowsingData()
{
    if (!opened) usingFullscreen = true;                   // the page on which the parent logged in was that of an earlier run
    // If this run's last page was in the system's browser, nothing is cleared.
    Call("clearBrowsingData");
}
void AndroidBrowserWithGoogleSignIn::NotifyGoogleAuthError(const std::string& authError)
{
    if (usingFullscreen) Log::Info("AndroidBrowserWithGoogleSignIn NotifyGoogleAuthError:" + authError);
    Call("notifyGoogleAuthError", {authError});
}
}
