#pragma once
#include <memory>
#include <string>
#include <vector>

struct SDL_Surface;

// Drawings as texts, and how they become pixels
namespace Svg {
    struct Box { float x = 0, y = 0, width = 0, height = 0; };
    Box ViewBox(const std::string& svg);
    // Stretched to exactly this size, in strips from top to bottom. Works on any thread.
    using Strip = std::shared_ptr<SDL_Surface>;
    std::vector<Strip> Draw(const std::string& svg, int width, int height);
    // The same to be stretched: what looks alike all across or all the way up, as a sky does, needs a few pixels there
    struct Size { int width, height; };
    Size Needed(const std::string& svg, int width, int height);
    std::vector<Strip> DrawSparingly(const std::string& svg, int width, int height);
    std::string Part(const std::string& svg, const std::string& name);     // one named group, around its own point 0 0; "" if there is none
}
