#pragma once
#include <string>

struct SDL_Surface;

// Drawings are kept in the cache folder by content and size, so that a room that was shown once opens at once:
// unpacking one takes a tenth of the time of drawing it.
namespace KeptDrawings {
    bool Wanted(int width, int height);                    // small ones are drawn as fast as they are read
    SDL_Surface* Find(const std::string& svg, int width, int height);      // null if it isn't there; the caller frees it
    void Keep(const std::string& svg, const SDL_Surface& drawn);           // written later, one after another
    void Finish();                                         // what is still to be written
}
