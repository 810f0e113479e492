#include "engine/drawing/Screen.h"
#include "engine/device/WindowCare.h"
#include <SDL.h>
#include <algorithm>
#include <set>

static struct {
    int width = 768, height = 1024;
    float dots = 160;
    Orientation turned = Orientation::Portrait;            // as last asked for
    std::set<Orientation> allowed{Orientation::Portrait, Orientation::PortraitUpsideDown, Orientation::LandscapeLeft, Orientation::LandscapeRight};
    SDL_Window* window = nullptr;
    bool pulled = false;                                   // its size is the player's wish, not the game's
} screen;

namespace WindowCare {
static SDL_Rect Desktop(SDL_Window* window)
{
    SDL_Rect space{0, 0, 1 << 16, 1 << 16};
    SDL_GetDisplayUsableBounds(window ? std::max(0, SDL_GetWindowDisplayIndex(window)) : 0, &space);
    constexpr int Title = 40;
    return {space.x, space.y + Title, space.w, space.h - Title};
}
void Fit(SDL_Window* window, int& width, int& height)
{
    auto space = Desktop(window);
    float scale = std::min({1.f, float(space.w) / float(width), float(space.h) / float(height)});
    width = int(float(width) * scale);
    height = int(float(height) * scale);
}
static void MoveIntoView(SDL_Window* window, int width, int height)
{
    auto space = Desktop(window);
    int x, y;
    SDL_GetWindowPosition(window, &x, &y);
    int left = std::clamp(x, space.x, space.x + space.w - width), top = std::clamp(y, space.y, space.y + space.h - height);
    if (left != x || top != y) SDL_SetWindowPosition(window, left, top);
}
// The window may have a will of its own: maximized or full it keeps its size
static void Ask(SDL_Window* window, int& width, int& height)
{
    if (!(SDL_GetWindowFlags(window) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_FULLSCREEN))) {
        Fit(window, width, height);
        SDL_SetWindowSize(window, width, height);
        if (Obeys(window)) MoveIntoView(window, width, height);
    }
    SDL_GetWindowSizeInPixels(window, &width, &height);
}
void Begin(SDL_Window* window, int width, int height, float dots) { screen.window = window; screen.width = width; screen.height = height; screen.dots = dots; }
void Resized(int width, int height)
{
    if (width == screen.width && height == screen.height) return;
    screen.width = width;
    screen.height = height;
    screen.pulled = true;
    Screen::Resized().FireSafely();
}
}

namespace Screen {
int Width() { return screen.width; }
int Height() { return screen.height; }
float DotsPerInch() { return screen.dots; }
void SetDotsPerInch(float dots) { screen.dots = dots; }
Rect SafeArea() { return {0, 0, float(screen.width), float(screen.height)}; }
static bool IsWide(Orientation o) { return o == Orientation::LandscapeLeft || o == Orientation::LandscapeRight; }
Orientation Turned()
{
    bool wide = screen.width > screen.height;
    if (IsWide(screen.turned) == wide) return screen.turned;
    return wide ? Orientation::LandscapeLeft : Orientation::Portrait;
}
void Turn(Orientation o)
{
    screen.turned = o;
    bool wide = screen.width > screen.height;
    if (IsWide(o) == wide || (wide && screen.pulled)) return;          // upright rooms look right in a wide window, too
    Resize(screen.height, screen.width);
}
void Allow(const std::vector<Orientation>& all)
{
    screen.allowed = {all.begin(), all.end()};
    if (!all.empty() && !IsAllowed(Turned())) Turn(all.front());
}
bool IsAllowed(Orientation o) { return screen.allowed.contains(o); }
void Resize(int width, int height)
{
    if (screen.window) WindowCare::Ask(screen.window, width, height);
    WindowCare::Resized(width, height);
    screen.pulled = false;
}
Event<>& Resized() { static Event<> e; return e; }
void KeepAwake(bool awake) { if (awake) SDL_DisableScreenSaver(); else SDL_EnableScreenSaver(); }
}
