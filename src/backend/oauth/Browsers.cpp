/*
 * Opens web pages and, for those that lead back to the app, runs a visit through the platform's
 * browser bridge. A login sets Returned, Failed and ReturnPage first and then calls OpenURL, which
 * starts a detached Visit; an address that comes back is put to Returned, and PageFor picks the
 * text to show for it. OpenURL cancels the visit before its own, and Dismiss cancels the current
 * one and clears the handlers. The phone classes add closing the bridge's browser and clearing its
 * data.
 */
#include "backend/oauth/Browsers.h"
#include "engine/Engine.h"
#include "engine/device/LocalPort.h"
#include "engine/web/Url.h"

namespace Nimbal::Backend::Browser {
// ---- pages ---------------------------------------------------------------------------------------
// What the browser shows at the end, for the address to which it was led. Asked on another thread.
static std::string PageFor(const std::string& answer, const std::string& state, const std::string& page)
{
    auto url = Url::Parse(answer);
    auto query = [&](const char* name) { return url ? url->Query(name).value_or("") : ""; };
    const char* text = LocalPort::GoBack;
    // The state is compared first, so an old page's error isn't shown as the outcome of this
    // login. An empty state skips the comparison.
    if (!state.empty() && query("state") != state) text = "This page belongs to an earlier login. Please go back to the game and log in from there.";
    else if (query("error") == "access_denied") text = "You are not logged in. You can close this page and go back to the game.";
    else if (!query("error").empty()) text = "The login did not work. Please go back to the game and try again.";
    bool isDone = text == LocalPort::GoBack;
    if (page.find("{0}") == page.npos) return isDone && !page.empty() ? page : LocalPort::PlainPage(text, isDone);
    auto shown = page;
    // Goes on behind the inserted text, so what was put in is not searched again.
    for (size_t at = 0; (at = shown.find("{0}", at)) != shown.npos; at += std::string_view(text).size()) shown.replace(at, 3, text);
    return shown;
}
void DefaultBrowser::OpenURL(const std::string& url, bool autoClose, bool fullscreen)
{
    auto parsed = Url::Parse(url);
    auto back = parsed ? parsed->Query("redirect_uri").value_or("") : "";
    // While a login waits, Returned is set: a page with autoClose then opens apart and leaves the
    // login's visit alone. At other times a page without redirect_uri does.
    if (Returned ? autoClose : back.empty()) {             // leads nowhere, or to where a login listens already
        Device::OpenAddress(url);
        return;
    }
    visit.Cancel();
    visit = CancellationSource();
    if (autoClose) visit.CancelAfter(60);                  // nobody asks for its end; it may never come
    BrowserWishes wishes;
    wishes.autoClose = autoClose;
    wishes.fullscreen = fullscreen;
    wishes.accepts = [this](const std::string& address) { return !Returned || Returned(address); };
    // Takes copies, as Dismiss may empty ReturnPage while another thread still asks for the page.
    wishes.page = [state = parsed->Query("state").value_or(""), page = ReturnPage](const std::string& address) { return PageFor(address, state, page); };
    Detach(Visit(url, back, wishes, visit.Token()));
}
void DefaultBrowser::Dismiss()
{
    visit.Cancel();
    Returned = nullptr;
    Failed = nullptr;
    ReturnPage = "";
}
Task<> DefaultBrowser::Visit(std::string url, std::string back, BrowserWishes wishes, CancellationToken token)
{
    auto browser = TheBridges().browser;
    std::exception_ptr failure;
    co_await NextFrame(token);                             // the last page's port is free by then
    // A cancelled visit is no failure: a Dismiss, a newer page or the 60 seconds ended it.
    try { co_await browser->Visit(url, back, token, wishes); }
    catch (const Cancelled&) {}
    catch (...) { failure = std::current_exception(); }
    // After a Dismiss no Failed is left, and the failure leaves through the coroutine instead.
    if (failure && Failed) Failed(failure);
    else if (failure) std::rethrow_exception(failure);
}
void AndroidBrowser::OpenURL(const std::string& url, bool autoClose, bool fullscreen)
{
    usingFullscreen = fullscreen;
    opened = true;
    DefaultBrowser::OpenURL(url, autoClose, fullscreen);
}
void AndroidBrowser::Dismiss()
{
    DefaultBrowser::Dismiss();
    if (usingFullscreen) TheBridges().browser->Close();
}
// Before it has opened a page it can't tell where the user logged in: that was in an earlier run
void AndroidBrowser::ClearBrowsingData() { if (usingFullscreen || !opened) TheBridges().browser->ClearData(); }
void SFSafariViewBrowser::Dismiss()
{
    DefaultBrowser::Dismiss();
    TheBridges().browser->Close();
}
void SFSafariViewBrowser::ClearBrowsingData() { TheBridges().browser->ClearData(); }

// ---- the app's choice ---------------------------------------------------------------------------------
static std::shared_ptr<IBrowser> platformBrowser;
RESETS(platformBrowser)
std::shared_ptr<IBrowser> BrowserUtils::PlatformBrowser()
{
    // Kept from the first call on, so that a Dismiss reaches the very object whose OpenURL began
    // the visit.
    if (platformBrowser) return platformBrowser;
    switch (Device::Kind()) {
    case Platform::Android: return platformBrowser = std::make_shared<AndroidBrowser>();
    case Platform::Ios: return platformBrowser = std::make_shared<SFSafariViewBrowser>();
    default: return platformBrowser = std::make_shared<DefaultBrowser>();
    }
}
void BrowserUtils::SetPlatformBrowser(std::shared_ptr<IBrowser> browser) { platformBrowser = std::move(browser); }
}
