#pragma once
struct SDL_Window;

// The window's side of the screen
namespace WindowCare {
    void Begin(SDL_Window* window, int width, int height, float dotsPerInch);
    void Resized(int width, int height);                   // by the player or the desktop
    int Bar();                                             // pixels of the window above the picture, and as many below
    void BringToFront(SDL_Window* window);                 // because the player wants it
    bool Obeys(SDL_Window* window);                        // no: the desktop has refused the size that was just asked for
    void Fit(SDL_Window* window, int& width, int& height); // no larger than the desktop has room for; null: a window to come
}
