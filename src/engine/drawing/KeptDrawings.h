#pragma once
#include <memory>
#include <string>

struct SDL_Surface;

// Drawings are kept in the cache folder by content and size, so that a room that was shown once opens at once:
// unpacking one takes a tenth of the time of drawing it.
namespace KeptDrawings {
    bool Wanted(int width, int height);                    // small ones are drawn as fast as they are read
    std::shared_ptr<SDL_Surface> Find(const std::string& svg, int width, int height);      // null if it isn't there
    void Keep(const std::string& svg, std::shared_ptr<SDL_Surface> drawn);                 // written later, one after another
    void Finish();                                         // what is still to be written
}
