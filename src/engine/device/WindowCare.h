#pragma once
struct SDL_Window;

// The window's side of the screen
namespace WindowCare {
    void Begin(SDL_Window* window, int width, int height, float dotsPerInch);
    void Resized(int width, int height);
    bool Obeys(SDL_Window* window);                        // no: the desktop has refused the size that was just asked for
    void Fit(SDL_Window* window, int& width, int& height); // no larger than the desktop has room for; null: a window to come
}
