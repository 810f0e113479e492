#pragma once
#include "engine/base/Events.h"
#include "engine/base/Tasks.h"
#include "engine/base/TextMap.h"
#include <memory>
#include <string>
#include <variant>
#include <vector>

enum class Platform { Android, Ios, Linux, Windows, Mac };

// What the game knows of the machine it runs on
namespace Device {
    std::string AppVersion();                              // "1.0.0"
    std::string PackageId();
    std::string Installer();                               // the store that installed the app, or nothing
    std::string BuildValue(std::string_view key);          // written by the build
    Platform Kind();
    void Pretend(Platform kind);                           // tests, until Reset
    bool IsDesktopPlayer();
    constexpr bool IsEditor() { return false; }
    std::string SystemName();                              // "Debian GNU/Linux 12 (bookworm)"
    std::string Model();
    std::string Name();                                    // as its owner calls it
    std::string Processor();
    int MemoryInMegabytes();
    std::string Graphics();
    bool NetworkReachable();

    void ShowNotice(const std::string& title, const std::string& text);        // in a box of the desktop, where there is one, until it is read
    bool OpenAddress(std::string address);                 // in the system's browser; false if nothing opens it
    Event<const std::string&>& AddressOpened();            // what was asked to open, for tests and scripts
    bool IsInstalled(std::string_view package);

    // The link that started the app, and those that come while it runs. Each opening is told once.
    const std::string& LaunchLink();
    const TextMap<std::string>& LaunchTexts();
    Event<const std::string&>& LinkOpened();
    // The system tells, and on some devices tells the same opening again at every resume: its number tells them apart
    void OpenedBy(std::string link, long opening = 0);
    void SetLaunch(std::string link, TextMap<std::string> texts, long opening = 0);
    void Reset();
}

// Bridges to what only some devices have. Elsewhere each answers quietly and honestly.
struct InstalledApps : Shared { virtual bool Has(std::string_view package) { return package == Device::PackageId(); } };    // none but this one
// Hides the bars of an Android screen; elsewhere the level is 0 and nothing is done
struct FullScreenMode : Shared {
    virtual int SdkLevel() { return 0; }
    virtual std::string RuntimeName() { return ""; }
    virtual void RunOnUiThread(std::function<void()>) {}
    virtual void Register() {}                             // the window's view, so that bars that come back go again
    virtual void SetImmersiveModeSticky() {}
};
struct StoreReview : Shared { virtual Task<bool> Ask(); };                // did the system show its form
struct DeviceSignIn : Shared {
    struct Account { std::string idToken, email; };
    virtual Task<Account> SignIn(std::string clientId);    // of the service that will check the token
};
// Parts of the app written for Android, found by the names of their classes; elsewhere there are none, and nothing is done
struct AndroidPlugins : Shared {
    struct Activity {};                                    // stands for the one that runs
    using Argument = std::variant<std::string, bool, Activity>;
    virtual void Call(std::string_view /*pluginClass*/, std::string_view /*method*/, const std::vector<Argument>& /*arguments*/) {}
    virtual void SetField(std::string_view /*pluginClass*/, std::string_view /*field*/, const Argument&) {}
};
struct SharedLogins : Shared { virtual std::string Read(); virtual void Write(std::string_view text); };   // a file for this user only
struct CrashNotes : Shared { virtual void Note(std::string_view key, std::string_view value); };             // to the log
// Walks the screen in groups and speaks what has the focus. Here nothing does: it only keeps what it is told.
struct ScreenReader : Shared {
    bool stub = false, savesEnabled = false, blocksTouches = false, readsAloud = false;
    int speechRate = 50;
    virtual bool IsOn() { return enabled && !stub; }       // told to, and able to
    virtual bool IsEnabled() { return enabled; }
    virtual void Enable(bool on, bool /*say so*/) { enabled = on; }
    virtual void BeginAnew() { enabled = false; }
    virtual void Say(std::string_view) {}
protected:
    bool enabled = false;
};
struct BrowserWishes {
    std::function<bool(const std::string& answer)> accepts;            // an old page that the browser opens again comes back too
    std::function<std::string(const std::string& answer)> page;        // HTML that a browser shows which came back to a port; asked on another thread
    bool autoClose = false, fullscreen = false;            // for browsers inside the app: nobody will close the page; it covers the screen
};
// Shows a page that ends by going to an address of ours: a link of the app, or "http://127.0.0.1:12345/...". That whole address
// is the answer, unless who asked doesn't accept it.
struct InAppBrowser : Shared {
    virtual Task<std::string> Visit(std::string address, std::string answerBegins, CancellationToken token, BrowserWishes wishes = {});
    virtual void Close() {}                                // the system's browser keeps its pages
    virtual void ClearData() {}                            // and what it knows of them
};

struct Bridges {
    std::shared_ptr<InstalledApps> apps = std::make_shared<InstalledApps>();
    std::shared_ptr<FullScreenMode> fullScreen = std::make_shared<FullScreenMode>();
    std::shared_ptr<StoreReview> review = std::make_shared<StoreReview>();
    std::shared_ptr<DeviceSignIn> signIn = std::make_shared<DeviceSignIn>();
    std::shared_ptr<AndroidPlugins> plugins = std::make_shared<AndroidPlugins>();
    std::shared_ptr<SharedLogins> logins = std::make_shared<SharedLogins>();
    std::shared_ptr<CrashNotes> crashNotes = std::make_shared<CrashNotes>();
    std::shared_ptr<ScreenReader> reader = std::make_shared<ScreenReader>();
    std::shared_ptr<InAppBrowser> browser = std::make_shared<InAppBrowser>();
};
Bridges& TheBridges();
