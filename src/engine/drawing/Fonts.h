#pragma once
#include "engine/base/Numbers.h"
#include <memory>
#include <string>
#include <string_view>

struct Canvas;

// A font and those that step in for signs it lacks
struct FontFace { std::string file, boldFile; int face = 0; };

// Measures count in heights of the letters' square, so that they hold at every size
namespace Fonts {
    constexpr float LineHeight = 1.25f;
    const std::shared_ptr<FontFace>& House();              // Andika
    std::shared_ptr<FontFace> FromFile(const std::string& file);
    float Width(const std::shared_ptr<FontFace>& font, bool bold, std::string_view text);
    // Plain text is written pixel for pixel, in the size just below if one is near: its letters rather leave room between them than lose it
    float SizeWritten(float pixels);
    // One line; `at` is its upper left
    void Draw(Canvas& canvas, const std::shared_ptr<FontFace>& font, bool bold, std::string_view text, float pixels, Vector2 at, Colour colour);
    // The same, turned: the line runs along `right`, both in pixels
    void Draw(Canvas& canvas, const std::shared_ptr<FontFace>& font, bool bold, std::string_view text, float pixels, Vector2 at, Vector2 right, Vector2 down, Colour colour);
    void Drop();                                           // the renderer goes
    void Open();
}
