/*
 * Draws pictures, triangles, boxes, lines and text through an SDL renderer. Draw turns an object's
 * rectangle into four pixel corners, Sheet repeats the picture over them if the material asks for
 * it, Quad fetches the texture and applies the material's colour, and Texture chooses how SDL
 * draws it. Corners run top left, top right, bottom right, bottom left of the picture, even where
 * it is mirrored. Upright rectangles are copied or filled; others become a turned copy by
 * software, or two triangles. Colours above 1 need a second pass that adds.
 */
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Fonts.h"
#include "engine/drawing/PictureCare.h"
#include "engine/objects/SceneObject.h"
#include <SDL.h>
#include <algorithm>

static uint8_t Byte(float v) { return uint8_t(std::lround(std::clamp(v, 0.f, 1.f) * 255)); }

bool Canvas::Sees(const Vector2* c, int count) const
{
    // Only the box around the corners is tested, so a turned shape may count as seen though it
    // misses the canvas. Without corners the box stays inside out and nothing is seen.
    float left = 1e9f, right = -1e9f, top = 1e9f, bottom = -1e9f;
    for (int i = 0; i < count; ++i) { left = std::min(left, c[i].x); right = std::max(right, c[i].x); top = std::min(top, c[i].y); bottom = std::max(bottom, c[i].y); }
    return right > 0 && left < size.x && bottom > 0 && top < size.y;
}
static SDL_Rect PixelsOf(SDL_Texture* texture, Rect part)
{
    int w, h;
    SDL_QueryTexture(texture, nullptr, nullptr, &w, &h);
    // Keeps the start inside the texture and the size at one pixel or more: in a texture 16 wide,
    // a start of 1 becomes pixel 15 and a width of 0.01 becomes 1 instead of 0.
    int x = std::min(int(std::lround(part.x * float(w))), w - 1), y = std::min(int(std::lround(part.y * float(h))), h - 1);
    return {x, y, std::max(1, int(std::lround(part.width * float(w)))), std::max(1, int(std::lround(part.height * float(h))))};      // of few pixels, too
}
static bool DrawsBySoftware(SDL_Renderer* r)
{
    SDL_RendererInfo info;
    return SDL_GetRendererInfo(r, &info) == 0 && info.flags & SDL_RENDERER_SOFTWARE;
}
// By software, triangles have rough edges; a turned or mirrored picture has smooth ones. False if the corners are no rectangle.
static bool DrawTurned(SDL_Renderer* renderer, SDL_Texture* texture, const Vector2 c[4], const SDL_Rect& from)
{
    Vector2 right = c[1] - c[0], down = c[3] - c[0];
    float width = right.Length(), height = down.Length();
    // The sides may be off a right angle by a cosine of 0.01, about half a degree. Only three
    // corners are looked at; the fourth is taken to complete the rectangle.
    if (width < 1 || height < 1 || std::fabs(Dot(right, down)) > 0.01f * width * height) return false;
    // A picture mirrored left to right has right = (-1, 0) and down = (0, 1). That gives an angle
    // of 180 degrees, and the vertical flip then puts its top up again.
    bool mirrored = Cross(right, down) < 0;
    float angle = std::atan2(right.y, right.x), cosine = std::cos(angle), sine = std::sin(angle);
    SDL_FRect to{0, 0, std::round(width), std::round(height)};
    Vector2 half{to.w / 2, to.h / 2}, middle = (c[0] + c[2]) / 2;
    // It only begins at whole pixels. The rest of the way goes into the point it turns around, or creatures would tremble.
    Vector2 corner = middle - Vector2{half.x * cosine - half.y * sine, half.x * sine + half.y * cosine};
    SDL_FPoint around{half.x, half.y};
    // Turning around a point moves the top left corner by (1 - rotation) * point; this solves for
    // the point that moves it by rest. At 180 degrees, twice is 4 and the point is rest / 2, so a
    // rest of 0.5 is met by turning around 0.25. Near 0 degrees the divisor vanishes, so below
    // about 1.8 degrees whole pixels have to do.
    if (float twice = 2 - 2 * cosine; twice > 0.001f) {
        to.x = std::floor(corner.x);
        to.y = std::floor(corner.y);
        Vector2 rest{corner.x - to.x, corner.y - to.y};
        around = {((1 - cosine) * rest.x - sine * rest.y) / twice, (sine * rest.x + (1 - cosine) * rest.y) / twice};
    } else { to.x = std::round(middle.x - half.x); to.y = std::round(middle.y - half.y); }
    bool huge = width * height > 300'000;                  // smooth turning would take longer than all the rest
    if (huge) SDL_SetTextureScaleMode(texture, SDL_ScaleModeNearest);
    SDL_RenderCopyExF(renderer, texture, &from, &to, double(angle * ToDegrees), &around, mirrored ? SDL_FLIP_VERTICAL : SDL_FLIP_NONE);
    // The scale mode stays with the texture, so it has to go back to linear for later draws.
    if (huge) SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    return true;
}
// By software a picture is stretched whole before it is cut to the screen: of a sky as large as many screens only what is seen may go there
static void OnlySeen(SDL_Rect& from, SDL_FRect& to, Vector2 screen)
{
    auto cut = [](int& first, int& count, float& at, float& length, float screen) {
        if (length < 1.5f * screen) return;
        float texel = length / float(count);
        if (texel > screen) {                              // one point of it fills the screen
            // Takes the source pixel that lies over the middle of the screen; the target is then
            // cut to the screen itself.
            first += std::clamp(int(std::floor((screen / 2 - at) / texel)), 0, count - 1);
            count = 1;
            float low = std::max(at, 0.0f), high = std::min(at + length, screen);
            at = low;
            length = high - low;
            return;
        }
        // Cuts at whole source pixels, so that the rest keeps its place and scale. With 100 pixels
        // drawn 4000 long from -1000 on a screen of 800, a texel is 40, skip is 25 and end is 45:
        // 20 pixels are drawn from 0 to 800. At least one is kept.
        int skip = std::clamp(int(std::floor(-at / texel)), 0, count - 1), end = std::clamp(int(std::ceil((screen - at) / texel)), skip + 1, count);
        at += float(skip) * texel;
        length = float(end - skip) * texel;
        first += skip;
        count = end - skip;
    };
    cut(from.x, from.w, to.x, to.w, screen.x);
    cut(from.y, from.h, to.y, to.h, screen.y);
}
// Rounding leaves up to a pixel between opaque pictures that stand side by side: the last column and row are repeated
static void CloseGap(SDL_Renderer* renderer, SDL_Texture* texture, const SDL_Rect& from, const SDL_FRect& to, Vector2 gap)
{
    auto isOne = [](float v) { return v > 0 && v < 2; };   // more, if it ends beyond the screen
    SDL_Rect column{from.x + from.w - 1, from.y, 1, from.h}, row{from.x, from.y + from.h - 1, from.w, 1};
    SDL_FRect right{to.x + to.w, to.y, gap.x, to.h}, low{to.x, to.y + to.h, to.w, gap.y};
    if (isOne(gap.x)) SDL_RenderCopyF(renderer, texture, &column, &right);
    if (isOne(gap.y)) SDL_RenderCopyF(renderer, texture, &row, &low);
}
void Canvas::Texture(SDL_Texture* texture, const Vector2 c[4], Colour colour, bool adds, Rect part)
{
    if (!texture || colour.a <= 0) return;
    SDL_SetTextureBlendMode(texture, adds ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND);
    // Mirrored pictures do not count as upright, because a plain copy cannot flip them.
    bool upright = std::fabs(c[0].y - c[1].y) < 0.01f && std::fabs(c[0].x - c[3].x) < 0.01f && c[1].x > c[0].x && c[3].y > c[0].y;
    SDL_SetTextureColorMod(texture, Byte(colour.r), Byte(colour.g), Byte(colour.b));
    SDL_SetTextureAlphaMod(texture, Byte(colour.a));
    bool bySoftware = DrawsBySoftware(renderer), isWhole = part == Rect{0, 0, 1, 1};
    if (upright) {                                         // much the quicker way where it is drawn by software
        auto traits = PictureCare::TraitsOf(texture);
        // Without blending the target need not be read. That only looks the same if neither the
        // picture nor the colour lets anything through.
        if (traits.isOpaque && !adds && Byte(colour.a) == 255) SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_NONE);
        SDL_Rect from = PixelsOf(texture, part);
        SDL_FRect to{c[0].x, c[0].y, c[1].x - c[0].x, c[3].y - c[0].y};
        if (bySoftware) {
            OnlySeen(from, to, size);
            // It knows whole pixels only: pictures keep their size, parts of one meet
            to = {std::round(to.x), std::round(to.y), std::round(to.w), std::round(to.h)};
            if (!isWhole) { to.w = std::round(c[1].x) - to.x; to.h = std::round(c[3].y) - to.y; }
            // Any rows give the same look, so the target can be cut to the screen without moving
            // the source.
            if (traits.rowsAreAlike) {
                float top = std::max(to.y, 0.f), low = std::min(to.y + to.h, std::ceil(size.y));
                to.y = top;
                to.h = std::max(0.f, low - top);
            }
            // From 10.4 to 110.6 the width of 100.2 rounds to 100 and ends at 110, while a
            // neighbour begins at 111: a gap of 1.
            Vector2 gap{std::round(c[1].x) - to.x - to.w, std::round(c[3].y) - to.y - to.h};      // to a neighbour that it touches
            if (auto only = traits.only; only.a > 0) {     // much quicker than stretching it
                to.w += std::max(0.f, gap.x);
                to.h += std::max(0.f, gap.y);
                // Multiplies two bytes as fractions of 255: 200 at half strength is 200 * 128 /
                // 255 = 100.
                auto part = [](uint8_t a, float b) { return uint8_t(a * Byte(b) / 255); };
                SDL_SetRenderDrawBlendMode(renderer, adds ? SDL_BLENDMODE_ADD : Byte(colour.a) == 255 ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
                SDL_SetRenderDrawColor(renderer, part(only.r, colour.r), part(only.g, colour.g), part(only.b, colour.b), Byte(colour.a));
                SDL_RenderFillRectF(renderer, &to);
                return;
            }
            if (traits.isOpaque) CloseGap(renderer, texture, from, to, gap);
        }
        SDL_RenderCopyF(renderer, texture, &from, &to);
        return;
    }
    if (bySoftware && DrawTurned(renderer, texture, c, PixelsOf(texture, part))) return;
    // The vertices carry the colour from here on. The tones set above would otherwise be
    // multiplied in a second time.
    SDL_SetTextureColorMod(texture, 255, 255, 255);
    SDL_SetTextureAlphaMod(texture, 255);
    SDL_Color tone{Byte(colour.r), Byte(colour.g), Byte(colour.b), Byte(colour.a)};
    float l = part.x, t = part.y, r = l + part.width, b = t + part.height;
    SDL_Vertex v[4] = {{{c[0].x, c[0].y}, tone, {l, t}}, {{c[1].x, c[1].y}, tone, {r, t}}, {{c[2].x, c[2].y}, tone, {r, b}}, {{c[3].x, c[3].y}, tone, {l, b}}};
    static const int corners[6] = {0, 1, 2, 0, 2, 3};
    SDL_RenderGeometry(renderer, texture, v, 4, corners, 6);
}

void Canvas::Clip(Rect p)
{
    if (clip) {
        // Nested clips can only shrink. The far edges are taken before x and y move; if the two do
        // not meet, the size becomes 0 instead of negative.
        float right = std::min(p.x + p.width, clip->x + clip->width), low = std::min(p.y + p.height, clip->y + clip->height);
        p.x = std::max(p.x, clip->x);
        p.y = std::max(p.y, clip->y);
        p.width = std::max(0.f, right - p.x);
        p.height = std::max(0.f, low - p.y);
    }
    SetClip(p);
}
void Canvas::SetClip(std::optional<Rect> p)
{
    clip = p;
    if (!p) { SDL_RenderSetClipRect(renderer, nullptr); return; }
    SDL_Rect r{int(p->x), int(p->y), int(std::ceil(p->width)), int(std::ceil(p->height))};
    SDL_RenderSetClipRect(renderer, &r);
}

// What a shading makes of a colour. Above 1 it needs a second pass that adds the rest.
static Colour Shaded(const Material* m, Colour point)
{
    if (!m) return point;
    // A tint of 0.5 leaves the colour as it is, and a tint of 1 doubles it.
    Colour c = m->shading == Shading::tinted ? m->tint * point * 2 : m->colour * point;
    return c;
}
template<class F> static void Passes(Colour c, F draw)
{
    draw(c, false);
    // A red of 1.6 is drawn as 1 in the first pass, and the second adds 0.6. Channels below 1 add
    // nothing.
    Colour rest{c.r - 1, c.g - 1, c.b - 1, c.a};
    if (rest.r > 0.01f || rest.g > 0.01f || rest.b > 0.01f) draw({std::max(0.f, rest.r), std::max(0.f, rest.g), std::max(0.f, rest.b), c.a}, true);
}
void Canvas::Quad(Picture& picture, const Vector2 c[4], Rect part, Colour colour, const Material* material)
{
    if (!Sees(c, 4)) return;
    colour = Shaded(material, {colour.r, colour.g, colour.b, std::clamp(colour.a, 0.f, 1.f)});
    // The size that the whole picture would have on the screen, not just the part: a quarter drawn
    // 64 pixels wide asks for a texture for 256.
    float width = Distance(c[0], c[1]) / std::max(part.width, 1e-4f), height = Distance(c[0], c[3]) / std::max(part.height, 1e-4f);
    auto* texture = PictureCare::TextureOf(picture, width, height, colour.a > 0);
    // Parts count from the bottom, textures from the top: the top quarter, y 0.75 with height
    // 0.25, starts at 0.
    Rect fromTop{part.x, 1 - part.y - part.height, part.width, part.height};
    if (material && material->values.Has("light")) return Texture(texture, c, colour, true, fromTop);
    Passes(colour, [&](Colour tone, bool adds) { Texture(texture, c, tone, adds, fromTop); });
}
// Stretches of 0 to 1 in which the picture runs once
struct Run { float from, to, picture, share; };
static std::vector<Run> RunsOf(float offset, float scale)
{
    std::vector<Run> all;
    offset -= std::floor(offset);
    // An offset of 0.25 and a scale of 2 give three runs: 0 to 0.375 shows the picture from 0.25
    // on, 0.375 to 0.875 shows all of it, and 0.875 to 1 its first quarter. The small margins keep
    // rounding from adding a sliver as a run of its own.
    for (float at = offset, end = offset + std::clamp(scale, 0.001f, 64.f); at < end - 1e-4f;) {
        float whole = std::floor(at + 1e-4f), next = std::min(end, whole + 1);
        all.push_back({(at - offset) / scale, (next - offset) / scale, std::max(0.f, at - whole), next - at});
        at = next;
    }
    return all;
}
void Canvas::Sheet(Picture& picture, const Vector2 c[4], Colour colour, const Material* m)
{
    if (!m || (m->pictureScale == Vector2{1, 1} && m->pictureOffset == Vector2{})) return Quad(picture, c, {0, 0, 1, 1}, colour, m);
    // Goes from the bottom left corner along the sides, so the tiles follow a turned or mirrored
    // rectangle too.
    auto at = [&](float x, float y) { return c[3] + (c[2] - c[3]) * x + (c[0] - c[3]) * y; };
    auto rows = RunsOf(m->pictureOffset.y, m->pictureScale.y);
    for (auto& x : RunsOf(m->pictureOffset.x, m->pictureScale.x)) for (auto& y : rows) {
        Vector2 tile[4] = {at(x.from, y.to), at(x.to, y.to), at(x.to, y.from), at(x.from, y.from)};
        Quad(picture, tile, {x.picture, y.picture, x.share, y.share}, colour, m);
    }
}
void Canvas::Draw(const SceneObject& o, Picture& picture, Vector2 s, Vector2 pivot, Rect part, Colour colour, const Material* material, bool flipX, bool flipY)
{
    float l = -pivot.x * s.x, r = l + s.x, b = -pivot.y * s.y, t = b + s.y;
    // With a pivot of 0.25 and a width of 4, -1 to 3 becomes -3 to 1.
    if (flipX) { float left = l; l = -r; r = -left; }      // mirrored about its pivot
    if (flipY) { float bottom = b; b = -t; t = -bottom; }
    Vector2 c[4] = {ToPixels(o.ToWorld({l, t, 0})), ToPixels(o.ToWorld({r, t, 0})), ToPixels(o.ToWorld({r, b, 0})), ToPixels(o.ToWorld({l, b, 0}))};
    // So far only the box has moved. Swapping the corners mirrors the picture within it.
    if (flipX) { std::swap(c[0], c[1]); std::swap(c[2], c[3]); }
    if (flipY) { std::swap(c[0], c[3]); std::swap(c[1], c[2]); }
    // A material's picture scale and offset count only for whole pictures; a part goes straight to
    // Quad.
    if (part == Rect{0, 0, 1, 1}) Sheet(picture, c, colour, material);
    else Quad(picture, c, part, colour, material);
}
// How large the whole picture would be of which triangles show parts, or which they repeat
static Vector2 SizeOnScreen(std::span<const Corner> corners, std::span<const int> indices)
{
    Vector2 size;
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        auto &a = corners[size_t(indices[i])], &b = corners[size_t(indices[i + 1])], &c = corners[size_t(indices[i + 2])];
        Vector2 along = b.picture - a.picture, aside = c.picture - a.picture;
        float area = Cross(along, aside);
        if (std::fabs(area) < 1e-7f) continue;
        // Solves for the way on the screen that one full picture width takes: 100 pixels that show
        // half the picture give 200. The largest triangle decides. Those without area in the
        // picture were skipped, as they would divide by 0.
        size.x = std::max(size.x, (((b.at - a.at) * aside.y - (c.at - a.at) * along.y) / area).Length());
        size.y = std::max(size.y, (((c.at - a.at) * along.x - (b.at - a.at) * aside.x) / area).Length());
    }
    return size;
}
void Canvas::Triangles(Picture* picture, std::span<const Corner> corners, std::span<const int> indices, const Material* material)
{
    // Static, so that the buffers keep their memory between calls. Two threads must not draw
    // triangles at once.
    static std::vector<Vector2> at;
    at.clear();
    for (auto& c : corners) at.push_back(c.at);
    if (at.empty() || !Sees(at.data(), int(at.size()))) return;
    auto size = picture ? SizeOnScreen(corners, indices) : Vector2{};
    auto* texture = picture ? PictureCare::TextureOf(*picture, size.x, size.y) : nullptr;
    static std::vector<SDL_Vertex> vertices;
    for (bool adds : {false, true}) {
        vertices.clear();
        bool any = false;
        for (auto& c : corners) {
            Colour tone = Shaded(material, c.colour);
            // The second round adds what is above 1. Byte turns negative rests into 0, and if no
            // corner has enough left over, the round is not drawn.
            if (adds) { any |= tone.r > 1.01f || tone.g > 1.01f || tone.b > 1.01f; tone = {tone.r - 1, tone.g - 1, tone.b - 1, tone.a}; }
            vertices.push_back({{c.at.x, c.at.y}, {Byte(tone.r), Byte(tone.g), Byte(tone.b), Byte(tone.a)}, {c.picture.x, c.picture.y}});
        }
        if (adds && !any) return;
        if (texture) {
            SDL_SetTextureColorMod(texture, 255, 255, 255);
            SDL_SetTextureAlphaMod(texture, 255);
            SDL_SetTextureBlendMode(texture, adds ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND);
        } else SDL_SetRenderDrawBlendMode(renderer, adds ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND);
        SDL_RenderGeometry(renderer, texture, vertices.data(), int(vertices.size()), indices.data(), int(indices.size()));
    }
}

// ---- plain things ---------------------------------------------------------------------------------
static void Pen(SDL_Renderer* r, Colour c)
{
    SDL_SetRenderDrawBlendMode(r, Byte(c.a) == 255 ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);         // by software, mixing takes far longer
    SDL_SetRenderDrawColor(r, Byte(c.r), Byte(c.g), Byte(c.b), Byte(c.a));
}
void Canvas::Box(Rect p, Colour colour)
{
    Pen(renderer, colour);
    SDL_FRect r{p.x, p.y, p.width, p.height};
    SDL_RenderFillRectF(renderer, &r);
}
void Canvas::Frame(Rect p, Colour colour)
{
    Pen(renderer, colour);
    SDL_FRect r{p.x, p.y, p.width, p.height};
    SDL_RenderDrawRectF(renderer, &r);
}
void Canvas::Line(Vector2 from, Vector2 to, Colour colour, float width)
{
    Vector2 side = (to - from).Normalized() * (std::max(width, 1.f) / 2);
    // The side stands at right angles to the line, half the width long: from (0, 0) to (10, 0)
    // with width 4 it is (0, 2), so the line covers y from -2 to 2.
    side = {-side.y, side.x};
    const Corner c[4] = {{from + side, colour, {}}, {to + side, colour, {}}, {to - side, colour, {}}, {from - side, colour, {}}};
    const int corners[6] = {0, 1, 2, 0, 2, 3};
    Triangles(nullptr, c, corners);
}
void Canvas::Text(std::string_view text, Vector2 at, float height, Colour colour) { Fonts::Draw(*this, Fonts::House(), false, text, height, at, colour); }
// Fonts measures widths for a height of 1, so they are scaled here. The height is that of a single
// line, whatever the text holds.
Vector2 Canvas::TextSize(std::string_view text, float height) const { return {Fonts::Width(Fonts::House(), false, text) * height, height * Fonts::LineHeight}; }
