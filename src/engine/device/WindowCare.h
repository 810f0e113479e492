#pragma once
struct SDL_Window;

// The window's side of the screen
namespace WindowCare {
    void Begin(SDL_Window* window, int width, int height, float dotsPerInch);
    void Resized(int width, int height);
}
