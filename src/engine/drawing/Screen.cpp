/*
 * Keeps the size and orientation of the picture and makes the window follow them. Both namespaces
 * work on the one static screen, which WindowCare::Begin resets and fills before a window can be
 * resized. Requests from the game run from Allow through Turn to Resize, which asks the window and
 * then takes the size it really got. Changes from outside come in through Resized, which may apply
 * the allowed orientations again. Without a window the sizes are simply taken as asked.
 */
#include "engine/drawing/Screen.h"
#include "engine/device/WindowCare.h"
#include <SDL.h>
#include <algorithm>

static struct {
    int width = 768, height = 1024;                        // of the window
    std::pair<int, int> chosen{768, 1024};                 // the last size that the game gave it, the shorter side first
    float dots = 160;
    Orientation turned = Orientation::Portrait;            // as last asked for
    std::vector<Orientation> allowed{Orientation::Portrait, Orientation::PortraitUpsideDown, Orientation::LandscapeLeft, Orientation::LandscapeRight};
    bool lies = false;                                     // none of them is upright
    SDL_Window* window = nullptr;
} screen;

namespace WindowCare {
static SDL_Rect Desktop(SDL_Window* window)
{
    // Starts with a huge space, so that nothing is limited if SDL can't tell the display's bounds.
    SDL_Rect space{0, 0, 1 << 16, 1 << 16};
    SDL_GetDisplayUsableBounds(window ? std::max(0, SDL_GetWindowDisplayIndex(window)) : 0, &space);
    constexpr int Title = 40;
    return {space.x, space.y + Title, space.w, space.h - Title};
}
void Fit(SDL_Window* window, int& width, int& height)
{
    auto space = Desktop(window);
    // The 1 keeps small windows from growing. In a space of 1920 x 1000, a window of 768 x 1024
    // gets the scale 1000 / 1024 and becomes 750 x 1000.
    float scale = std::min({1.f, float(space.w) / float(width), float(space.h) / float(height)});
    width = int(float(width) * scale);
    height = int(float(height) * scale);
}
static void MoveIntoView(SDL_Window* window, int width, int height)
{
    auto space = Desktop(window);
    int x, y;
    SDL_GetWindowPosition(window, &x, &y);
    // The size must have gone through Fit before: std::clamp needs a lower limit that isn't above
    // the upper one.
    int left = std::clamp(x, space.x, space.x + space.w - width), top = std::clamp(y, space.y, space.y + space.h - height);
    if (left != x || top != y) SDL_SetWindowPosition(window, left, top);
}
// No if the window has a will of its own: maximized or full it keeps its size
static bool Ask(SDL_Window* window, int& width, int& height)
{
    bool isDone = false;
    if (!(SDL_GetWindowFlags(window) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_FULLSCREEN))) {
        Fit(window, width, height);
        SDL_SetWindowSize(window, width, height);
        isDone = Obeys(window);
        if (isDone) MoveIntoView(window, width, height);
    }
    // Asked or not, the caller gets back the size in pixels, which can differ from the units the
    // window was sized in.
    SDL_GetWindowSizeInPixels(window, &width, &height);
    return isDone;
}
static void Take(int width, int height)
{
    screen.width = width;
    screen.height = height;
}
void Begin(SDL_Window* window, int width, int height, float dots)
{
    screen = {};
    screen.window = window;
    screen.dots = dots;
    Take(width, height);
    // Sorted, so that a turned window still counts as the chosen size: 1024 x 768 and 768 x 1024
    // both give 768, 1024. The braces matter, as minmax then returns values and not references.
    screen.chosen = std::minmax({width, height});
}
static bool IsPulled() { return std::minmax({screen.width, screen.height}) != screen.chosen; }
void Resized(int width, int height)
{
    // Resize has taken its size already, so a report of that same size ends here and doesn't start
    // another round.
    if (width == screen.width && height == screen.height) return;
    Take(width, height);
    if (!IsPulled()) Screen::Allow(screen.allowed);        // as before it was maximized, but maybe in another room
}
// The rows left free above and below the picture: a window of 768 x 1024 with rooms that lie
// across shows 614 rows, which leaves 205 on each side.
int Bar() { return screen.window ? (screen.height - Screen::Height()) / 2 : 0; }
}

namespace Screen {
int Width() { return screen.width; }
int Height() { return screen.lies ? std::min(screen.height, screen.width * 4 / 5) : screen.height; }       // rooms that lie across do so in an upright window too
float DotsPerInch() { return screen.dots; }
void SetDotsPerInch(float dots) { screen.dots = dots; }
Rect SafeArea() { return {0, 0, float(Width()), float(Height())}; }
static bool IsWide(Orientation o) { return o == Orientation::LandscapeLeft || o == Orientation::LandscapeRight; }
Orientation Turned()
{
    bool wide = screen.width > screen.height;
    // The last request counts only while it fits the window's real shape. A square window counts
    // as upright.
    if (IsWide(screen.turned) == wide) return screen.turned;
    return wide ? Orientation::LandscapeLeft : Orientation::Portrait;
}
void Turn(Orientation o)
{
    // Remembered even if the window stays as it is, so Turned can give it once the shape fits.
    screen.turned = o;
    bool wide = screen.width > screen.height;
    if (IsWide(o) == wide || (wide && WindowCare::IsPulled())) return;      // upright rooms look right in a wide window, too
    Resize(screen.height, screen.width);
}
void Allow(const std::vector<Orientation>& all)
{
    screen.allowed = all;
    screen.lies = !all.empty() && std::ranges::all_of(all, IsWide);
    // The order of the list matters, because its first entry is chosen if the present orientation
    // isn't allowed. An empty list leaves the window alone.
    if (!all.empty() && !IsAllowed(Turned())) Turn(all.front());
}
bool IsAllowed(Orientation o) { return std::ranges::count(screen.allowed, o) > 0; }
void Resize(int width, int height)
{
    bool isDone = !screen.window || WindowCare::Ask(screen.window, width, height);
    WindowCare::Take(width, height);
    // A window that didn't obey keeps the older chosen size, by which IsPulled later sees whether
    // it has come back.
    if (isDone) screen.chosen = std::minmax({width, height});
}
void KeepAwake(bool awake) { if (awake) SDL_DisableScreenSaver(); else SDL_EnableScreenSaver(); }
}
