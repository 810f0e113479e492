#include "engine/drawing/Screen.h"
#include "engine/device/WindowCare.h"
#include <SDL.h>
#include <set>

static struct {
    int width = 768, height = 1024;
    float dots = 160;
    Orientation turned = Orientation::Portrait;            // as last asked for
    std::set<Orientation> allowed{Orientation::Portrait, Orientation::PortraitUpsideDown, Orientation::LandscapeLeft, Orientation::LandscapeRight};
    SDL_Window* window = nullptr;
} screen;

namespace WindowCare {
void Begin(SDL_Window* window, int width, int height, float dots) { screen.window = window; screen.width = width; screen.height = height; screen.dots = dots; }
void Resized(int width, int height)
{
    if (width == screen.width && height == screen.height) return;
    screen.width = width;
    screen.height = height;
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
    if (IsWide(o) != (screen.width > screen.height)) Resize(screen.height, screen.width);
}
void Allow(const std::vector<Orientation>& all)
{
    screen.allowed = {all.begin(), all.end()};
    if (!all.empty() && !IsAllowed(Turned())) Turn(all.front());
}
bool IsAllowed(Orientation o) { return screen.allowed.contains(o); }
void Resize(int width, int height)
{
    if (screen.window) SDL_SetWindowSize(screen.window, width, height);
    WindowCare::Resized(width, height);
}
Event<>& Resized() { static Event<> e; return e; }
void KeepAwake(bool awake) { if (awake) SDL_DisableScreenSaver(); else SDL_EnableScreenSaver(); }
}
