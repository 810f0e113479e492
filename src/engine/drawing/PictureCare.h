#pragma once
#include "Picture.h"

struct SDL_Renderer;
struct SDL_Surface;
struct SDL_Texture;

// What makes a texture quicker to draw by software
struct Traits {
    Pixel only{0, 0, 0, 0};                                // its colour, if it has one all over
    bool isOpaque = false, rowsAreAlike = false;
};

// How pictures reach the screen: drawn once at the size that is shown, and kept in a bounded cache
struct PictureCare {
    // Of the whole picture, in pixels. Null for one that isn't seen yet: it is made ready in the background.
    static SDL_Texture* TextureOf(Picture& p, float width, float height, bool seen = true);
    static Traits TraitsOf(SDL_Texture* texture);
    static std::shared_ptr<Picture> FromSurface(SDL_Surface* surface);
    static std::shared_ptr<Picture> FromScreen(SDL_Renderer* renderer, int width, int height);
    static std::shared_ptr<Picture> FromSvg(std::string text);
    static std::shared_ptr<Picture> StandIn();             // can't be missed in a test, but doesn't stop the game
    static void DropTextures();                            // the renderer goes
    static void BeginPicture();                            // of the screen: ages the cache
    static void WaitForMissing();                          // from here on, what is not drawn yet is left out
    static bool DrawMissing();                             // draws it, on all cores; false if nothing was left out
};
