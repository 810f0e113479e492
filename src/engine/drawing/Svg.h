#pragma once
#include <string>

struct SDL_Surface;

// Drawings as texts, and how they become pixels
namespace Svg {
    struct Box { float x = 0, y = 0, width = 0, height = 0; };
    Box ViewBox(const std::string& svg);
    // Stretched to exactly this size; the caller frees it. Works on any thread.
    SDL_Surface* Draw(const std::string& svg, int width, int height);
    std::string Part(const std::string& svg, const std::string& name);     // one named group, around its own point 0 0; "" if there is none
}
