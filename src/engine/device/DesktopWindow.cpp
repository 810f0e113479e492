#include "engine/device/WindowCare.h"
#include <SDL.h>
#include <SDL_syswm.h>

// SDL goes on with the size that was asked for. Alone in its file: X11 has a Screen of its own
bool WindowCare::Obeys(SDL_Window* window)
{
#ifdef SDL_VIDEO_DRIVER_X11
    SDL_SysWMinfo desktop;
    SDL_VERSION(&desktop.version);
    XWindowAttributes real;
    if (!SDL_GetWindowWMInfo(window, &desktop) || desktop.subsystem != SDL_SYSWM_X11 || !XGetWindowAttributes(desktop.info.x11.display, desktop.info.x11.window, &real)) return true;
    int width, height;
    SDL_GetWindowSize(window, &width, &height);
    if (real.width == width && real.height == height) return true;
    SDL_SetWindowSize(window, real.width, real.height);
    return false;
#else
    return window;
#endif
}
