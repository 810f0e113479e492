#pragma once
#include "engine/device/Device.h"

// Shows the account server's pages. A page that is to lead back names the address in its "redirect_uri".
namespace Nimbal::Backend::Browser {
struct IBrowser {
    virtual ~IBrowser() = default;
    virtual void OpenURL(const std::string& url, bool autoClose, bool fullscreen) = 0;
    virtual void Dismiss() = 0;
    virtual void ClearBrowsingData() = 0;
    // These are set while a login waits, until it dismisses the page.
    // Told each address of ours to which a page led back; answers whether it was awaited. An old page may lead back, too.
    std::function<bool(const std::string& url)> Returned;
    std::function<void(std::exception_ptr why)> Failed;    // nothing opens the page, or nobody would hear it lead back
    // HTML that the browser shows when it has come back to a port of this machine. "{0}" in it becomes what came of the login;
    // a page without that is shown after a login only. None: a plain one.
    std::string ReturnPage;
};
// The system's browser: its pages can't be closed from here, but nobody waits for them any more
class DefaultBrowser : public Shared, public IBrowser {
public:
    ~DefaultBrowser() override { visit.Cancel(); }
    void OpenURL(const std::string& url, bool autoClose, bool fullscreen) override;
    void Dismiss() override;
    void ClearBrowsingData() override {}
private:
    Task<> Visit(std::string url, std::string back, BrowserWishes wishes, CancellationToken token);
    CancellationSource visit;
};
// On phones a page may also stand inside the app
class AndroidBrowser : public DefaultBrowser {
public:
    void OpenURL(const std::string& url, bool autoClose, bool fullscreen) override;
    void Dismiss() override;
    void ClearBrowsingData() override;
private:
    bool usingFullscreen = false, opened = false;
};
class SFSafariViewBrowser : public DefaultBrowser {
public:
    void Dismiss() override;
    void ClearBrowsingData() override;
};
struct BrowserUtils {
    static std::shared_ptr<IBrowser> PlatformBrowser();    // that of the system, until another is set
    static void SetPlatformBrowser(std::shared_ptr<IBrowser> browser);
};
}
