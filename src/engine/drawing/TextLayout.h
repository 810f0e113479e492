#pragma once
#include "Fonts.h"
#include <optional>
#include <string>
#include <vector>

// A text with its tags read and its lines broken. Measures in heights of the letters' square.
struct TextLayout {
    struct Piece { std::string text; std::optional<Colour> colour; float size = 1, x = 0, width = 0; bool bold = false; };
    struct Line { std::vector<Piece> pieces; float width = 0, height = Fonts::LineHeight; };
    std::vector<Line> lines;
    float width = 0, height = 0;
    bool breaksWords = false;                              // one was longer than a line

    // `fontSize`: what <size=n> is compared with; `wrap`: the width at which lines break, 0 for none
    static TextLayout Of(const std::string& text, const std::shared_ptr<FontFace>& font, bool bold, float fontSize, float lineSpacing = 1, float wrap = 0);
};
