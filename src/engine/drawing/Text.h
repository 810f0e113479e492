#pragma once
#include "Renderer.h"

// Two kinds of font files, told apart by code that translates: Font for labels in the world, WidgetFont for widgets
struct FontFace;
struct Font : Asset { std::shared_ptr<FontFace> face; };
struct WidgetFont : Asset { std::shared_ptr<FontFace> face; };

enum class Anchor { UpperLeft, UpperCentre, UpperRight, MiddleLeft, MiddleCentre, MiddleRight, LowerLeft, LowerCentre, LowerRight };

// A text in the world. Letter height in world units = font size x character size / 10.
// Understands <color=#rrggbb>, <color=#rrggbbaa>, <size=n> and <b>.
class TextLabel : public Renderer {
    DESCRIBED(TextLabel)
public:
    std::string text;
    Colour colour;
    std::shared_ptr<Font> font;                            // null: the house's own
    int fontSize = 10;
    float characterSize = 1;
    Anchor anchor = Anchor::MiddleCentre;
    bool bold = false;
    float lineSpacing = 1;
    float wrap = 0;                                        // width at which lines break, in the object's units; 0: never
    Bounds WorldBounds() const override;
    void Draw(Canvas& canvas) override;
    struct Layout;
private:
    mutable std::shared_ptr<Layout> layout;                // kept while nothing changes
};
