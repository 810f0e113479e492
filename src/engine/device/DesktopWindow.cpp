#include "engine/device/WindowCare.h"
#include <SDL.h>
#include <SDL_syswm.h>
// Alone in its file: X11 has a Screen of its own

// SDL goes on with the size that was asked for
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

// A program that asks for itself, as SDL does, only gets a mark in the desktop's bar if the player has used another one since
void WindowCare::BringToFront(SDL_Window* window)
{
#ifdef SDL_VIDEO_DRIVER_X11
    SDL_SysWMinfo desktop;
    SDL_VERSION(&desktop.version);
    if (SDL_GetWindowWMInfo(window, &desktop) && desktop.subsystem == SDL_SYSWM_X11) {
        auto* display = desktop.info.x11.display;
        constexpr long ThePlayer = 2;
        XEvent wish{};
        wish.xclient.type = ClientMessage;
        wish.xclient.window = desktop.info.x11.window;
        wish.xclient.message_type = XInternAtom(display, "_NET_ACTIVE_WINDOW", False);
        wish.xclient.format = 32;
        wish.xclient.data.l[0] = ThePlayer;
        XSendEvent(display, DefaultRootWindow(display), False, SubstructureNotifyMask | SubstructureRedirectMask, &wish);
        XFlush(display);
        return;
    }
#endif
    SDL_RaiseWindow(window);
}
