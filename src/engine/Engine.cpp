/*
 * Finds the game's folders, opens the engine's subsystems and drives frames until something asks
 * to quit. Subsystems hook themselves in with AddPart, and Tick runs these hooks at fixed places
 * between the steps for scenes, objects and tasks. Run repeats Tick in real time and Step does so
 * at once; both share the flags in state, so a pause or a Quit reaches either loop. Open has to
 * come first, and Close undoes it but leaves the hooks registered. Reset closes and opens again
 * with the options kept from the last Open.
 */
#include "engine/Engine.h"
#include "engine/drawing/Canvas.h"
#include "engine/base/ClockCare.h"
#include "engine/base/Clock.h"
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include "engine/base/Files.h"
#include "engine/device/Input.h"
#include "engine/device/SecondStart.h"
#include "engine/drawing/Motion.h"
#include "engine/objects/ObjectCare.h"
#include "engine/bodies/Physics.h"
#include "engine/base/Preferences.h"
#include "engine/base/Random.h"
#include "engine/objects/SceneCare.h"
#include "engine/objects/Scenes.h"
#include "engine/drawing/Screen.h"
#include "engine/device/Sound.h"
#include "engine/video/VideoPlayer.h"
#include "engine/web/Web.h"
#include "engine/widgets/Widget.h"
#include <chrono>
#include <cstdlib>
#include <fcntl.h>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

// One list for each Place, indexed by its number: a new Place needs a larger array.
static std::vector<std::function<void()>> parts[7];
static struct { bool open = false, window = false, quitting = false, paused = false, focused = true; } state;
static std::function<void()> pump;
static EngineOptions options;

// ---- statics -------------------------------------------------------------------------------
static std::vector<std::function<std::function<void()>()>>& Remembered()
{
    // Inside a function, so that it exists when the first RESETS of another source file registers
    // itself; the order in which files set up their statics isn't fixed.
    static std::vector<std::function<std::function<void()>()>> all;
    return all;
}
static std::vector<std::function<void()>> firstValues;
StaticReset::StaticReset(std::function<std::function<void()>()> remember) { Remembered().push_back(std::move(remember)); }
// Filled once. Reading the values again at a later Open would take what the game has changed since
// for first values.
static void RememberStatics() { if (firstValues.empty()) for (auto& remember : Remembered()) firstValues.push_back(remember()); }
void ResetStatics() { for (auto& restore : firstValues) restore(); }

namespace Engine {
void AddPart(Place place, std::function<void()> f) { parts[size_t(place)].push_back(std::move(f)); }
static void Run(Place place)
{
    for (size_t i = 0; i < parts[size_t(place)].size(); ++i) {
        // Each part has its own try: one that fails is reported, and those after it still run.
        try { parts[size_t(place)][i](); } catch (...) { ReportFailure(std::current_exception()); }
    }
}

static Files::Path ProgramFolder()
{
    std::error_code none;
    // With the error code a link that can't be read gives an empty path instead of an exception.
    return std::filesystem::read_symlink("/proc/self/exe", none).parent_path();
}
// One that is set but empty counts as unset
static const char* Setting(const char* name) { auto* value = std::getenv(name); return value && *value ? value : nullptr; }
static std::vector<Files::Path> AtOrAbove(Files::Path folder)
{
    // From the inside out: /opt/game/bin gives itself, /opt/game, /opt and /. The root has no
    // relative path, which ends the loop.
    std::vector<Files::Path> all{folder};
    while (folder.has_relative_path()) all.push_back(folder = folder.parent_path());
    return all;
}
// At or above the program, wherever it was started from; else at or above the present folder. Installed, they lie in share/
static Files::Path FoundAssets()
{
    if (auto* set = Setting("MOZZLES_ASSETS")) return set;
    std::error_code none;
    // The nearest folder wins, and the program's own line of folders goes before the present one.
    // Asking for "Scenes" passes over a stranger's "assets".
    for (auto& from : {ProgramFolder(), std::filesystem::current_path(none)}) for (auto& at : AtOrAbove(from))
        for (auto* folder : {"assets", "share/games/mozzles"}) if (Files::FolderExists(at / folder / "Scenes")) return at / folder;
    // Not checked here: Open looks for "Scenes" in it and names this path when it throws.
    return ProgramFolder().parent_path() / "share/games/mozzles";
}
static Files::Path Home() { auto* home = Setting("HOME"); return home ? home : "."; }
static Files::Path FoundData()
{
    if (auto* set = Setting("MOZZLES_DATA")) return set;
    if (auto* set = Setting("XDG_DATA_HOME")) return Files::Path(set) / "mozzles";
    return Home() / ".local/share/mozzles";
}
static Files::Path FoundCache()
{
    if (auto* set = Setting("XDG_CACHE_HOME")) return Files::Path(set) / "mozzles";
    return Home() / ".cache/mozzles";
}
// What the build makes lies beside the program, or above it where another build shares it; installed, with all the rest
static void AddBuiltAssets(const Files::Path& shipped)
{
    if (Files::Exists(shipped / "made")) return;
    // The return stops at the nearest one, so just one such folder is added.
    for (auto& at : AtOrAbove(ProgramFolder())) if (Files::Exists(at / "assets/made")) return Content::AddFolder(at / "assets");
}
// Two games on the same data would overwrite each other's. The lock ends with the program, however it ends
static bool IsAlone(int folder) { return flock(folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; }
static bool IsFirst(const Files::Path& data)
{
    std::error_code none;
    std::filesystem::create_directories(data, none);
    // Static, so the descriptor and with it the lock last as long as the program. When Reset opens
    // the game again, locking the same descriptor once more succeeds.
    static const int folder = open(data.c_str(), O_RDONLY | O_CLOEXEC);
    using namespace std::chrono;
    auto patience = steady_clock::now() + 10s;             // one that is just closing no longer answers, and is gone in a moment
    // Takes the lock or reaches the other game, whichever works first, with 50 ms between tries.
    // An error other than "held by another" counts as being alone, so a file system without locks
    // doesn't keep the game from starting.
    for (; !IsAlone(folder); std::this_thread::sleep_for(50ms)) {
        if (steady_clock::now() > patience) throw Failure("The game is open already");
        if (!SecondStart::HandOver(folder, Device::LaunchLink())) continue;
        Log::Info("The game is open already, and comes to the front");
        return false;
    }
    SecondStart::Listen(folder);
    return true;
}
static void OpenRooms()                                    // once in a run of the program
{
    static bool open = false;
    // Reset comes through Open again; a second round would register every part twice, and each
    // would then run twice in a frame.
    if (std::exchange(open, true)) return;
    Drawing::Open();
    Input::Open();
    Physics::Open();
    Motion::Open();
    Sound::Open();
    Video::Open();
    Web::Open();
    Widgets::Open();
    AddPart(Place::Reset, Device::Reset);
}
bool Open(const EngineOptions& wanted)
{
    auto shipped = wanted.shipped.empty() ? FoundAssets() : wanted.shipped;
    if (!Files::FolderExists(shipped / "Scenes")) throw FolderMissing("The game's files are missing: there is no folder " + (shipped / "Scenes").string());
    auto data = wanted.data.empty() ? FoundData() : wanted.data;
    // Before any state is set: a second start leaves with nothing to close. Without a window the
    // lock isn't taken, so such runs may share a folder.
    if (wanted.window && !IsFirst(data)) return false;
    OpenRooms();
    // Before SceneCare opens, so that the values are those from before any scene has run.
    RememberStatics();
    options = wanted;
    // What isn't named goes back to its default: not quitting, not paused, focused.
    state = {.open = true, .window = wanted.window};
    Files::SetFolders(data, shipped, wanted.tools.empty() ? shipped.parent_path() : wanted.tools);
    Files::SetCacheFolder(wanted.cache.empty() && wanted.window ? FoundCache() : wanted.cache);
    // A data folder that fails doesn't stop the game: it is logged here, and a player with a
    // window gets the notice below.
    try {
        Files::MakeFolder(data);
        Files::KeepToThisUser(data);                       // saves tell of children, the account's file holds its tokens
        Files::DropHalfWritten(data);
    } catch (const FileError& e) { Log::Error(std::string("the data folder can't be used as it should: ") + e.what()); }
    if (wanted.window && (!Files::FolderExists(data) || access(data.c_str(), W_OK) != 0))
        Device::ShowNotice(wanted.title, "The game can't save anything: the folder " + data.string() + " can't be written");
    Preferences::Reload();
    Content::Open(shipped);
    AddBuiltAssets(shipped);
    ClockCare::UseSystemTime(wanted.window);
    Random::Shared().Seed(wanted.seed ? wanted.seed : wanted.window ? uint64_t(std::chrono::system_clock::now().time_since_epoch().count()) : 1);
    SceneCare::Open();
    // Without the window it asked for the game still opens, and HasWindow then says no.
    if (wanted.window && !Drawing::OpenWindow(wanted.title, wanted.width, wanted.height)) state.window = false;
    if (!wanted.window) Screen::Resize(wanted.width, wanted.height);
    return true;
}
void SavePicture(const std::filesystem::path& file) { Files::Write(file, Drawing::Shot()->ToPng()); }
bool HasWindow() { return state.window; }
void Quit() { state.quitting = true; }

static void Tick()
{
    ClockCare::Tick();
    SceneCare::RunRequests();
    Run(Place::Input);
    // None, one or several steps in a tick, as the clock demands. Starts run before a step, and
    // again after it for what the step has made, before the Physics parts see it.
    while (ClockCare::PhysicsDue()) {
        ObjectCare::RunStarts();
        ObjectCare::PhysicsSteps();
        ObjectCare::RunStarts();
        Run(Place::Physics);
    }
    ClockCare::EndPhysics();
    Run(Place::Pointer);
    SceneCare::TickServices();
    // Needed even after the loop above: there may have been no physics step, and pointer hooks and
    // services may have made objects since.
    ObjectCare::RunStarts();
    ObjectCare::Frames();
    Tasks::Step();
    Run(Place::Animation);
    ObjectCare::LateFrames();
    Tasks::EndOfFrame();
    ObjectCare::EndFrame();
    ObjectCare::RunStarts();                               // what took the place of something else is seen without a gap
}
void Step(int frames)
{
    // Quit is looked at between frames, so the one under way is finished and drawn. A paused frame
    // counts too, but moves just the real time on.
    for (; frames > 0 && !state.quitting; --frames) {
        if (state.paused) ClockCare::PassRealTime(1 / 60.0);
        else { Tick(); Run(Place::Draw); }
    }
}
void SetPump(std::function<void()> f) { pump = std::move(f); }
void Run()
{
    constexpr double tick = 1 / 60.0;
    double due = RealNow();
    while (!state.quitting) {
        if (double slept = ClockCare::Slept(); slept > 1) HasSlept(slept);
        if (pump) pump();
        double now = RealNow();
        if (state.paused || now < due) {
            // Sleeps a tick at most, or 0.05 s while paused, so that the pump gets its turn often.
            std::this_thread::sleep_for(std::chrono::duration<double>(state.paused ? 0.05 : std::min(due - now, tick)));
            // Moves along with the clock during a pause; otherwise the missed ticks would be made
            // up for afterwards.
            if (state.paused) due = RealNow();
            continue;
        }
        int ticks = 0;
        // 40 ms late means three ticks, for 0, 16.7 and 33.3 ms, and one drawing; the next is due
        // in 10 ms. 200 ms late means four ticks, and about 133 ms are dropped.
        for (; ticks < 4 && now >= due && !state.quitting; ++ticks, due += tick) Tick();
        if (now >= due) due = now + tick;                  // a slow device drops the rest: the game slows down instead of jumping
        Run(Place::Draw);
    }
}
void Pause(bool paused)
{
    if (state.paused == paused) return;
    // Set before anybody is told, so that a hook that asks IsPaused gets the new answer.
    state.paused = paused;
    ObjectCare::TellAll([=](Component& c) { c.Paused(paused); });
    Paused().FireSafely(paused);
    // The system may end a paused program without it ever reaching Close.
    if (paused) Preferences::Flush();
    else ClockCare::Slept();                               // a phone pauses the game before it sleeps: all have heard of it now
}
void Focus(bool focused)
{
    if (state.focused == focused) return;
    state.focused = focused;
    ObjectCare::TellAll([=](Component& c) { c.Focused(focused); });
    Focused().FireSafely(focused);
}
bool IsPaused() { return state.paused; }
Event<bool>& Paused() { static Event<bool> e; return e; }
Event<bool>& Focused() { static Event<bool> e; return e; }
Event<>& Quitting() { static Event<> e; return e; }
void SleepFor(double seconds) { ClockCare::PassRealTime(seconds); }
// No desktop tells a game that the device goes to sleep: a lock screen takes the focus, and where none comes up nothing happens.
// It hears of it afterwards, by the clock of that moment.
void HasSlept(double seconds)
{
    if (state.paused) return;
    bool wasInFront = state.focused;
    // Turns the clock back to the moment of falling asleep. After an hour's sleep noticed at
    // 10:00, the loss of focus and the pause are heard at 9:00, and the return at 10:00.
    ClockCare::PassRealTime(-seconds);
    Focus(false);
    Pause(true);
    ClockCare::PassRealTime(seconds);
    Pause(false);
    // If the focus was gone before the sleep, neither call to Focus tells anybody anything.
    Focus(wasInFront);
}

void Close()
{
    // A second Close does nothing, nor does one without Open.
    if (!std::exchange(state.open, false)) return;
    SecondStart::Close();
    state.quitting = true;
    // Hooks and listeners hear of it while the scenes still stand; tasks go before the objects
    // they may work on.
    ObjectCare::TellAll([](Component& c) { c.Quitting(); });
    Quitting().FireSafely();
    SceneCare::Close();
    Tasks::DropAll();
    ObjectCare::Clear();
    // Late, because the hooks above may still have changed preferences.
    Preferences::Flush();
    Run(Place::Closing);
}
void Reset()
{
    Close();
    // Again, since Close returns early if the game wasn't open.
    Tasks::DropAll();
    ObjectCare::Clear();
    ClockCare::Reset();
    Run(Place::Reset);
    // After the objects are gone, so that none of them can write to a static on its way out.
    ResetStatics();
    Open(options);
}
}
