/*
 * Answers questions about the machine from a JSON text asset, system files and SDL. The launch
 * link and texts, the last opening's number and the platform are statics that SetLaunch, OpenedBy
 * and Pretend change and Reset puts back. The rest gives some bridges their plain behaviour, and
 * TheBridges holds the one set that callers share.
 */
#include "engine/device/Device.h"
#include "engine/drawing/Canvas.h"
#include "engine/content/Content.h"
#include "engine/Engine.h"
#include "engine/base/Files.h"
#include "engine/content/JsonTree.h"
#include "engine/web/Web.h"
#include <SDL.h>
#include <cstdlib>
#include <unistd.h>

namespace Device {
static std::string launchLink;
static long lastOpening = 0;
static TextMap<std::string> launchTexts;

static const JsonTree& Build()
{
    // Parsed at the first question and then kept, through Reset too. While the asset is missing
    // the tree stays none, so the next call tries again.
    static JsonTree values;
    if (values.IsNone()) if (auto t = Content::Load<TextAsset>("BuildEnv")) values = JsonTree::Parse(t->text);
    return values;
}
std::string BuildValue(std::string_view key) { return Build()[key].Text(); }
std::string AppVersion() { auto v = BuildValue("BUILD_VERSION"); return v.empty() ? "1.0.0" : v; }
std::string PackageId() { return BuildValue("BUILD_BUNDLE_ID"); }
std::string Installer() { return ""; }
static constexpr Platform Own()
{
#if defined(__ANDROID__)
    // Must be asked before Linux, as Android's compilers define __linux__ too.
    return Platform::Android;
#elif defined(__linux__)
    return Platform::Linux;
#elif defined(_WIN32)
    return Platform::Windows;
#else
    return Platform::Mac;
#endif
}
static Platform kind = Own();
Platform Kind() { return kind; }
void Pretend(Platform other) { kind = other; }
bool IsDesktopPlayer() { return Kind() != Platform::Android && Kind() != Platform::Ios; }
static std::string Line(const char* file, std::string_view begins)
{
    // The rest of the first line that begins so. An empty beginning fits every line, so Model gets
    // its file's first one.
    try { for (auto& l : Files::ReadLines(file)) if (l.starts_with(begins)) return l.substr(begins.size()); } catch (const FileError&) {}
    return "";
}
std::string SystemName()
{
    auto name = Line("/etc/os-release", "PRETTY_NAME=");
    std::erase(name, '"');
    return name.empty() ? SDL_GetPlatform() : name;
}
std::string Model() { auto m = Line("/sys/devices/virtual/dmi/id/product_name", ""); return m.empty() ? "Desktop" : m; }
std::string Name()
{
    // Zeroed and offered one byte short, so that a name cut to fit still ends in a zero.
    char name[256]{};
    return ::gethostname(name, sizeof name - 1) == 0 ? name : "";
}
std::string Processor()
{
    auto name = Line("/proc/cpuinfo", "model name");
    // "model name : X" gives "X". Without such a line the cores are told instead, as "8 cores".
    auto at = name.find(": ");
    return at == name.npos ? std::to_string(SDL_GetCPUCount()) + " cores" : name.substr(at + 2);
}
int MemoryInMegabytes() { return SDL_GetSystemRAM(); }
std::string Graphics()
{
    SDL_RendererInfo info{};
    return SDL_GetRendererInfo(Drawing::TheRenderer(), &info) == 0 ? info.name : "none";
}
bool NetworkReachable() { return Web::IsReachable(); }
Event<const std::string&>& AddressOpened() { static Event<const std::string&> e; return e; }
bool OpenAddress(std::string address)
{
    // Told first, so listeners hear of it even without a window, when no browser starts and the
    // answer is true.
    AddressOpened()(address);
    return !Engine::HasWindow() || SDL_OpenURL(address.c_str()) == 0;
}
void ShowNotice(const std::string& title, const std::string& text)
{
    if (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY")) SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}
bool IsInstalled(std::string_view package) { return TheBridges().apps->Has(package); }

const std::string& LaunchLink() { return launchLink; }
const TextMap<std::string>& LaunchTexts() { return launchTexts; }
Event<const std::string&>& LinkOpened() { static Event<const std::string&> e; return e; }
void SetLaunch(std::string link, TextMap<std::string> texts, long opening)
{
    // Kept so that OpenedBy drops this opening if it is told again. No event fires here.
    lastOpening = opening;
    launchLink = std::move(link);
    launchTexts = std::move(texts);
}
void OpenedBy(std::string link, long opening)
{
    // 0 means no number and is always told. Only the latest number is compared: after 7 another 7
    // is dropped, but 7, 8, 7 is told three times.
    if (opening != 0 && opening == lastOpening) return;
    lastOpening = opening;
    LinkOpened().FireSafely(link);
}
void Reset()
{
    launchLink.clear();
    lastOpening = 0;
    launchTexts.clear();
    kind = Own();
}
}

// ---- the quiet stand-ins -----------------------------------------------------------------------------
Task<bool> StoreReview::Ask() { co_return false; }
// The co_return is never reached, but makes this a coroutine: without it the throw would come
// straight out of the call instead of going through the task.
Task<DeviceSignIn::Account> DeviceSignIn::SignIn(std::string) { throw Failure("this device has no sign-in of its own"); co_return {}; }
static Files::Path LoginFile() { return Files::DataFolder() / "shared-logins.json"; }
std::string SharedLogins::Read() { return Files::Exists(LoginFile()) ? Files::ReadText(LoginFile()) : ""; }
void SharedLogins::Write(std::string_view text) { Files::WriteSecret(LoginFile(), text); }
void CrashNotes::Note(std::string_view key, std::string_view value) { Log::Info("note: " + std::string(key) + " = " + std::string(value)); }
Bridges& TheBridges()
{
    // Made at first use and handed out by reference, so a bridge replaced here is replaced for all
    // callers.
    static Bridges bridges;
    return bridges;
}
