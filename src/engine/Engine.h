#pragma once
#include "engine/base/Events.h"
#include <filesystem>
#include <functional>
#include <string>

struct EngineOptions {
    bool window = true;                                    // without one: no window, no sound device, no waiting
    int width = 768, height = 1024;
    std::string title;
    std::filesystem::path data, shipped, tools;            // see Files.h; empty ones are found by the engine
    std::filesystem::path cache;                           // the same, but none without a window
    uint64_t seed = 0;                                     // of the shared Random; 0: by chance with a window, always the same without
};

// Drives the frame: clock and input, physics, pointer hooks and services, Start and Frame, tasks,
// animators, LateFrame, destruction, Start of what the frame has made, drawing.
namespace Engine {
    // No: a game with a window is open already, and comes to the front. Throws Failure if it doesn't answer, FolderMissing without the game's files
    bool Open(const EngineOptions& options);
    void Run();                                            // in real time, until the game quits
    void Step(int frames = 1);                             // at once; the same frame
    void Close();                                          // Quitting, scenes destroyed, containers disposed
    void Quit();                                           // at the end of this frame
    bool HasWindow();
    void SavePicture(const std::filesystem::path& file);   // the screen as a PNG
    void Reset();                                          // for tests: everything as after Open

    // Device events, as the system or a test tells them
    void Pause(bool paused);                               // no ticks run meanwhile
    void Focus(bool focused);
    void SleepFor(double seconds);                         // without a window: real time passes, game time stands
    void HasSlept(double seconds);                         // the device, until now
    bool IsPaused();
    // For services; components have hooks of the same names
    Event<bool>& Paused();
    Event<bool>& Focused();
    Event<>& Quitting();

    // What other parts of the engine do at their place in the frame; set once at their Open
    enum class Place { Input, Physics, Pointer, Animation, Draw, Closing, Reset };
    void AddPart(Place place, std::function<void()> f);
    void SetPump(std::function<void()> f);                 // the window's: hands over what the system has to tell
}

// Statics that the game's rules name get their first value back in ResetStatics: RESETS(SliceManager::GestureIsChoose) in the class's .cpp
void ResetStatics();
struct StaticReset { StaticReset(std::function<std::function<void()>()> remember); };
#define RESETS_JOIN2(a, b) a##b
#define RESETS_JOIN(a, b) RESETS_JOIN2(a, b)
#define RESETS(variable) \
    static const StaticReset RESETS_JOIN(staticReset, __LINE__)([]() -> std::function<void()> { return [first = variable] { variable = first; }; });
