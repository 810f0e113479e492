/*
 * Lays out text labels and draws them piece by piece. Lines and pieces are measured in ems from
 * the upper left with y downwards; Em turns that into the object's units, and Draw goes on to
 * pixels. WorldBounds and Draw both get their lines from LayoutOf, which keeps them in the label
 * until something they depend on changes.
 */
#include "engine/drawing/Text.h"
#include "engine/drawing/Canvas.h"
#include "engine/objects/SceneObject.h"
#include "engine/drawing/TextLayout.h"
#include "engine/content/Types.h"

// The inputs stand beside the result to be compared with the label. Whatever else comes to affect
// the lines must be added here and to the comparison in LayoutOf.
struct TextLabel::Layout {
    std::string text;
    int fontSize;
    bool bold;
    float lineSpacing, wrap;
    std::shared_ptr<Font> font;
    TextLayout lines;
};
static std::shared_ptr<FontFace> FaceOf(const std::shared_ptr<Font>& f) { return f ? f->face : Fonts::House(); }
// A fontSize of 20 with a characterSize of 0.5 makes an em of 1 unit.
static float Em(const TextLabel& t) { return float(t.fontSize) * t.characterSize / 10; }       // in the object's units

// Kept while nothing changes: some labels are set anew in every frame
static const TextLayout& LayoutOf(const TextLabel& t, std::shared_ptr<TextLabel::Layout>& kept)
{
    // From the object's units to ems: a wrap of 6 with an em of 1.5 is 4. 0 means no limit.
    float wrap = t.wrap > 0 ? t.wrap / Em(t) : 0;
    if (!kept || kept->text != t.text || kept->fontSize != t.fontSize || kept->bold != t.bold || kept->lineSpacing != t.lineSpacing || kept->wrap != wrap || kept->font != t.font)
        kept = std::make_shared<TextLabel::Layout>(TextLabel::Layout{t.text, t.fontSize, t.bold, t.lineSpacing, wrap, t.font,
            TextLayout::Of(t.text, FaceOf(t.font), t.bold, float(t.fontSize), t.lineSpacing, wrap)});
    return kept->lines;
}
static Vector2 Corner(const TextLabel& t, const TextLayout& l, float em)       // upper left, in the object's units
{
    // Anchors count row by row from the upper left: 5 is column 2, row 1, which moves the text
    // left by its whole width and up by half its height.
    int column = int(t.anchor) % 3, row = int(t.anchor) / 3;
    return {-l.width * em * float(column) / 2, l.height * em * float(row) / 2};
}
Bounds TextLabel::WorldBounds() const
{
    auto& l = LayoutOf(*this, layout);
    float em = Em(*this);
    auto c = Corner(*this, l, em);
    Vector3 first = object().ToWorld(WithZ(c, 0));
    Bounds b{first, first};
    for (Vector2 p : {Vector2{l.width, 0}, Vector2{l.width, -l.height}, Vector2{0, -l.height}}) b.Include(object().ToWorld(WithZ(c + p * em, 0)));
    return b;
}
void TextLabel::Draw(Canvas& canvas)
{
    auto& l = LayoutOf(*this, layout);
    float em = Em(*this), y = 0;
    auto c = Corner(*this, l, em);
    Colour shade = material ? colour * material->colour : colour;
    auto at = [&](float x, float y) { return canvas.ToPixels(object().ToWorld({c.x + x * em, c.y - y * em, 0})); };
    // One em across and one down as seen on the screen, with the object's turn and scale in them.
    Vector2 right = at(1, 0) - at(0, 0), down = at(0, 1) - at(0, 0);
    float pixels = std::max(right.Length(), down.Length());
    // Too small to be seen, and it also keeps the divisions by pixels below away from 0.
    if (pixels < 1) return;
    for (auto& line : l.lines) {
        // The centre column moves a line of 6 in a block of 10 by 2, the right one by 4.
        float x = (l.width - line.width) * float(int(anchor) % 3) / 2;
        // Smaller pieces are lowered to end at the bottom of their line. A piece with its own
        // colour still takes the label's alpha, so that it fades along.
        for (auto& p : line.pieces)
            Fonts::Draw(canvas, FaceOf(font), p.bold, p.text, pixels * p.size, at(x + p.x, y + (line.height - Fonts::LineHeight * p.size)), right / pixels, down / pixels, p.colour ? p.colour->WithAlpha(p.colour->a * shade.a) : shade);
        y += line.height;
    }
}
DESCRIBE(TextLabel, Renderer) { FIELDS(text, colour, font, fontSize, characterSize, anchor, bold, lineSpacing, wrap) }
