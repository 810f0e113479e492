#include "backend/oauth/Browsers.h"
#include "engine/Engine.h"
#include "engine/web/Url.h"

namespace Nimbal::Backend::Browser {
// ---- pages ---------------------------------------------------------------------------------------
void DefaultBrowser::OpenURL(const std::string& url, bool autoClose, bool)
{
    auto parsed = Url::Parse(url);
    auto back = parsed ? parsed->Query("redirect_uri").value_or("") : "";
    if (Returned ? autoClose : back.empty()) {             // leads nowhere, or to where a login listens already
        Device::OpenAddress(url);
        return;
    }
    visit.Cancel();
    visit = CancellationSource();
    if (autoClose) visit.CancelAfter(60);                  // nobody asks for its end; it may never come
    Detach(Visit(url, back, visit.Token()));
}
void DefaultBrowser::Dismiss()
{
    visit.Cancel();
    Returned = nullptr;
    Failed = nullptr;
}
Task<> DefaultBrowser::Visit(std::string url, std::string back, CancellationToken token)
{
    auto browser = TheBridges().browser;
    std::function<bool(const std::string&)> accepts = [this](const std::string& address) { return !Returned || Returned(address); };
    std::exception_ptr failure;
    co_await NextFrame(token);                             // the last page's port is free by then
    try { co_await browser->Visit(url, back, token, accepts); }
    catch (const Cancelled&) {}
    catch (...) { failure = std::current_exception(); }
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
    if (platformBrowser) return platformBrowser;
    switch (Device::Kind()) {
    case Platform::Android: return platformBrowser = std::make_shared<AndroidBrowser>();
    case Platform::Ios: return platformBrowser = std::make_shared<SFSafariViewBrowser>();
    default: return platformBrowser = std::make_shared<DefaultBrowser>();
    }
}
void BrowserUtils::SetPlatformBrowser(std::shared_ptr<IBrowser> browser) { platformBrowser = std::move(browser); }
}
