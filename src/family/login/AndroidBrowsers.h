#pragma once
#include "backend/oauth/Browsers.h"
#include "engine/base/Events.h"

// The browsers of the family's web login on Android: plugins of the platform's apps. Their pages lead back by a link to the app.
namespace Nimbal::Backend::Browser {
struct IBrowserWithGoogleSignIn {
    virtual ~IBrowserWithGoogleSignIn() = default;
    virtual void NotifyGoogleAuthToken(const std::string& token, const std::string& email) = 0;
    virtual void NotifyGoogleAuthError(const std::string& authError) = 0;
};
class PluginBrowser : public Shared, public IBrowser {
public:
    void Dismiss() override;                               // nobody waits for the page any more
protected:
    void AwaitLink();
private:
    Slot listening;
};
// A tab inside the app
class AndroidBrowserChromeCustomTabs : public PluginBrowser {
public:
    static constexpr const char* PluginClass = "com.tamboro.tamborofamily.browser.AndroidChromeCustomTabs";
    void OpenURL(const std::string& url, bool autoClose, bool fullscreen) override;
    void Dismiss() override;
    void ClearBrowsingData() override {}
};
// A page over the whole screen, on which the device's own account can log in; without full screen the system's browser
class AndroidBrowserWithGoogleSignIn : public PluginBrowser, public IBrowserWithGoogleSignIn {
public:
    static constexpr const char* PluginClass = "com.tamboro.tamborofamily.browser.AndroidBrowserWithGoogleSignIn";
    void NotifyGoogleAuthToken(const std::string& token, const std::string& email) override { Call("notifyGoogleAuthToken", {token, email}); }
    void NotifyGoogleAuthError(const std::string& authError) override;
    void OpenURL(const std::string& url, bool autoClose, bool fullscreen) override;
    void Dismiss() override;
    void ClearBrowsingData() override;
    void EscapeKeyPressed() { Call("escapeKeyPressed"); }
private:
    void Call(const char* method, const std::vector<AndroidPlugins::Argument>& arguments = {});    // only while it is full screen
    bool usingFullscreen = false, opened = false;
};
}
