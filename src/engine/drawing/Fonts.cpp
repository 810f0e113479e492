/*
 * Measures and draws single lines of text in which several fonts may have to take turns. Stretches
 * cuts a line into pieces that one font can draw, from left to right; Width adds up their widths,
 * and Draw has Write make a white texture for each and lays it on the canvas in the wanted colour.
 * Opened fonts stay in one map, textures in another. The textures belong to the renderer, so Drop
 * must run before it is destroyed, while the fonts stay open.
 */
#include "engine/drawing/Fonts.h"
#include "engine/drawing/Canvas.h"
#include "engine/content/Content.h"
#include "engine/base/Culture.h"
#include "engine/base/Files.h"
#include "engine/base/Unicode.h"
#include "engine/drawing/Text.h"
#include <SDL.h>
#include <SDL_ttf.h>
#include <algorithm>
#include <map>
#include <tuple>

namespace Fonts {
constexpr int Measure = 64;                                // pixels at which texts are measured
static const char* const Latin = "/usr/share/fonts/truetype/andika/Andika-Regular.ttf";
static const char* const LatinBold = "/usr/share/fonts/truetype/andika/Andika-Bold.ttf";
static const char* const Asian = "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc";
static const char* const AsianBold = "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc";
// In which children's names may stand, too. The text library has to be told of them.
struct Script { uint32_t first, last; const char *name, *file, *boldFile; int pixels = 0; };       // pixels: the only size in which it is there
// Stretches compares pointers to these entries, and ScriptOf takes the first range that fits, both
// ends included. They also serve as the last choices for signs of no script here.
static const Script scripts[] = {
    {0x1f000, 0x1faff, "Zsye", "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf", "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf", 109},
    {0x590, 0x5ff, "Hebr", "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"},
    {0x600, 0x77f, "Arab", "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"},
    {0x900, 0x97f, "Deva", "/usr/share/fonts/truetype/lohit-devanagari/Lohit-Devanagari.ttf", "/usr/share/fonts/truetype/lohit-devanagari/Lohit-Devanagari.ttf"},
    {0x980, 0x9ff, "Beng", "/usr/share/fonts/truetype/lohit-bengali/Lohit-Bengali.ttf", "/usr/share/fonts/truetype/lohit-bengali/Lohit-Bengali.ttf"},
    {0xb80, 0xbff, "Taml", "/usr/share/fonts/truetype/lohit-tamil/Lohit-Tamil.ttf", "/usr/share/fonts/truetype/lohit-tamil/Lohit-Tamil.ttf"},
    {0xe00, 0xe7f, "Thai", "/usr/share/fonts/truetype/arundina/ArundinaSans.ttf", "/usr/share/fonts/truetype/arundina/ArundinaSans-Bold.ttf"}};

using FontKey = std::tuple<std::string, int, int>;         // file, face, pixels
struct FontCloser { void operator()(TTF_Font* f) const { TTF_CloseFont(f); } };
static std::map<FontKey, std::unique_ptr<TTF_Font, FontCloser>> open;
// A font that can't be opened stays in the map as null, so the file isn't tried again at that
// size. It is reported at one size only, or the log would fill with the same failure.
static TTF_Font* Get(const std::string& file, int face, int pixels)
{
    auto [f, isNew] = open.try_emplace({file, face, pixels}, nullptr);
    if (!isNew) return f->second.get();
    f->second.reset(TTF_OpenFontIndex(file.c_str(), pixels, face));
    if (f->second) TTF_SetFontHinting(f->second.get(), TTF_HINTING_LIGHT_SUBPIXEL);        // letters keep their distance at every size
    if (!f->second && pixels == Measure) Log::Error("the font " + file + " can't be read");
    return f->second.get();
}
const std::shared_ptr<FontFace>& House()
{
    static const auto face = std::make_shared<FontFace>(FontFace{Latin, LatinBold, 0});
    return face;
}
// One file serves for both, so bold makes no difference to the letters it has.
std::shared_ptr<FontFace> FromFile(const std::string& file) { return std::make_shared<FontFace>(FontFace{file, file, 0}); }

// ---- which font draws which stretch ------------------------------------------------------------
struct Choice { const char* file; int face = 0; const Script* script = nullptr; };
struct Stretch : Choice { std::string_view text; bool isRightToLeft; };
// With 0 wanted the answer is above 0 only for a font with a single size of its own; GoesOn and
// Draw use that to recognise the coloured pictures.
static int PixelsOf(const Stretch& s, int wanted) { return s.script && s.script->pixels ? s.script->pixels : wanted; }
// Stretches share the opened fonts, so direction and script are set anew before each use, or those
// of the stretch before would still hold. Gives null if the font can't be opened.
static TTF_Font* FontOf(const Stretch& s, int pixels)
{
    auto* f = Get(s.file, s.face, pixels);
    if (!f) return f;
    TTF_SetFontDirection(f, s.isRightToLeft ? TTF_DIRECTION_RTL : TTF_DIRECTION_LTR);
    TTF_SetFontScriptName(f, s.script ? s.script->name : "Zzzz");       // any
    return f;
}
// Reads one sign of UTF-8 and moves `at` behind it; `at` must be inside the text. The first byte
// tells how many follow: c3 a9 has one more, so 3 << 6 | 0x29 gives e9, the é. A sign cut off by
// the end of the text ends there.
static uint32_t SignAt(std::string_view s, size_t& at)
{
    auto c = uint8_t(s[at++]);
    int more = c >= 0xf0 ? 3 : c >= 0xe0 ? 2 : c >= 0xc0 ? 1 : 0;
    uint32_t v = more ? c & (0x3f >> more) : c;
    for (; more > 0 && at < s.size(); --more) v = v << 6 | (uint8_t(s[at++]) & 0x3f);
    return v;
}
// Japanese and Chinese share signs, but write some of them differently. Kana tells which it is, else the device's language.
static bool IsJapanese(std::string_view text)
{
    bool asian = false;
    for (size_t at = 0; at < text.size();) {
        uint32_t sign = SignAt(text, at);
        // Kana settles it at once, wherever it stands in the text.
        if (sign >= 0x3040 && sign < 0x3100) return true;
        asian |= sign >= 0x3000;
    }
    // Without signs from 0x3000 on, the device's language isn't asked for.
    return asian && Culture::OfDevice().Language() == "ja";
}
static const Script* ScriptOf(uint32_t sign)
{
    auto* s = std::ranges::find_if(scripts, [sign](auto& s) { return sign >= s.first && sign <= s.last; });
    return s == std::end(scripts) ? nullptr : s;
}
// A font that can't be opened draws nothing, so the choice falls on the next one.
static bool Draws(const Choice& c, uint32_t sign)
{
    auto* f = Get(c.file, c.face, Measure);
    return f && TTF_GlyphIsProvided32(f, sign);
}
// What stands between the letters of a script is part of its words: a hyphen, or a sign that keeps them from joining
static bool GoesOn(const Stretch& s, uint32_t sign)
{
    bool isPicture = PixelsOf(s, 0) > 0;
    if (sign == ' ') return !isPicture;                    // theirs are wide
    // A sign with a script of its own, or one after a stretch without a script, goes through the
    // full choice.
    if (!s.script || ScriptOf(sign)) return false;
    auto kind = Unicode::Category(sign)[0];
    // Marks and invisible signs stay even if the font lacks them. So a joiner between two emoji
    // leaves them in one stretch, and the font can make one picture of them.
    if (kind == 'M' || kind == 'C') return true;
    // Punctuation stays if the font has it; letters and digits are chosen anew.
    return kind != 'L' && kind != 'N' && !isPicture && Draws(s, sign);
}
// The stretches hold views, no copies, so the text has to outlive them.
static std::vector<Stretch> Stretches(const FontFace& font, bool bold, std::string_view text)
{
    int first = IsJapanese(text) ? 0 : 2;                  // of the faces in the Asian font
    // In order of preference: the wanted font, the house font, then the Asian one with the
    // likelier face before the other, and last the scripts' own fonts.
    std::vector<Choice> choices{{(bold ? font.boldFile : font.file).c_str(), font.face}, {bold ? LatinBold : Latin}, {bold ? AsianBold : Asian, first}, {bold ? AsianBold : Asian, 2 - first}};
    for (auto& s : scripts) choices.push_back({bold ? s.boldFile : s.file, 0, &s});
    auto choose = [&](uint32_t sign) {
        auto* script = ScriptOf(sign);
        // A sign of a listed script goes to that script's font without a look at whether it has
        // it. Others go to the first font that draws them, and a space to the very first.
        auto best = std::ranges::find_if(choices, [&](auto& c) { return script ? c.script == script : sign == ' ' || Draws(c, sign); });
        // If no font has the sign, the wanted one draws whatever it shows for missing signs.
        return best == choices.end() ? choices[0] : *best;
    };
    std::vector<Stretch> all;
    for (auto& run : Unicode::Runs(text)) {
        auto before = long(all.size());
        for (size_t at = 0; at < run.text.size();) {
            size_t begin = at;
            uint32_t sign = SignAt(run.text, at);
            // The first sign of a run has none before it, so a stretch never reaches across two
            // runs of different direction.
            auto* last = begin > 0 ? &all.back() : nullptr;
            auto choice = last && GoesOn(*last, sign) ? *last : choose(sign);
            // The signs stand next to each other in the text, so the view only has to grow by this
            // one's bytes.
            if (last && last->file == choice.file && last->face == choice.face && last->script == choice.script) last->text = {last->text.data(), last->text.size() + at - begin};
            else all.push_back({choice, run.text.substr(begin, at - begin), run.isRightToLeft});
        }
        // Drawing goes from left to right, but the first words of such a run stand at the right.
        // Only the order of its stretches is turned here; the letters within each are left to the
        // text library.
        if (run.isRightToLeft) std::reverse(all.begin() + before, all.end());
    }
    return all;
}
static int PixelWidth(TTF_Font* f, std::string_view text)
{
    int w = 0;
    if (f) TTF_SizeUTF8(f, std::string(text).c_str(), &w, nullptr);
    return w;
}
// Each stretch is measured at its font's size and divided by it: 96 pixels at 64 and 218 at 109
// add up to 1.5 + 2 = 3.5 heights. Times the size of the text, that is its width in pixels.
float Width(const std::shared_ptr<FontFace>& font, bool bold, std::string_view text)
{
    float w = 0;
    for (auto& s : Stretches(font ? *font : *House(), bold, text)) {
        int pixels = PixelsOf(s, Measure);
        w += float(PixelWidth(FontOf(s, pixels), s.text)) / float(pixels);
    }
    return w;
}

// ---- drawn stretches, white, kept while they are in use -----------------------------------------------
struct Written { SDL_Texture* texture = nullptr; int width = 0, height = 0, ascent = 0; long lastUse = 0; };
static std::map<std::tuple<std::string, int, int, bool, std::string>, Written> written;
static long uses = 0;
// Gives the kept texture or writes it now. If that fails, the entry stays without texture and with
// width 0, and the next call tries again.
static Written& Write(const Stretch& s, int pixels)
{
    auto& w = written[{s.file, s.face, pixels, s.isRightToLeft, std::string(s.text)}];
    w.lastUse = ++uses;
    if (w.texture) return w;
    // Above 800 entries, those not asked for in the last 400 calls go. The entry in hand has just
    // been marked as used, so it stays, and erasing others from a map doesn't move it.
    if (written.size() > 800) std::erase_if(written, [](auto& e) {
        if (uses - e.second.lastUse < 400) return false;
        SDL_DestroyTexture(e.second.texture);
        return true;
    });
    auto* f = FontOf(s, pixels);
    // White, so that one texture serves for every colour it is multiplied with later.
    auto* drawn = f ? TTF_RenderUTF8_Blended(f, std::string(s.text).c_str(), {255, 255, 255, 255}) : nullptr;
    if (!drawn) return w;
    w.texture = SDL_CreateTextureFromSurface(Drawing::TheRenderer(), drawn);
    SDL_SetTextureScaleMode(w.texture, SDL_ScaleModeLinear);
    w.width = drawn->w;
    w.height = drawn->h;
    w.ascent = TTF_FontAscent(f);
    SDL_FreeSurface(drawn);
    return w;
}
constexpr float Largest = 400;                             // pixels
static int StepAt(float pixels) { return pixels > 40 ? 4 : 1; }        // a text that grows is not written anew in each frame
// Rounds down to a step if that loses less than 6 percent: 45.5 becomes 44, but 43 stays, as 40
// would be too small. The added 0.01 lets 19.995 count as 20.
float SizeWritten(float pixels)
{
    int step = StepAt(pixels);
    float below = float(int(pixels + 0.01f) / step * step);
    return pixels <= Largest && below > pixels * 0.94f ? below : pixels;
}
void Draw(Canvas& canvas, const std::shared_ptr<FontFace>& font, bool bold, std::string_view text, float pixels, Vector2 at, Vector2 right, Vector2 down, Colour colour)
{
    if (text.empty() || pixels < 2 || colour.a <= 0) return;
    bool isPlain = Distance(right, {1, 0}) < 0.005f && Distance(down, {0, 1}) < 0.005f;    // neither turned nor stretched
    int size = int(std::clamp(std::ceil(isPlain ? SizeWritten(pixels) : pixels), 4.f, Largest)), step = StepAt(float(size));
    // Rounded up to the step, so 43 is written at 44. Largest is a multiple of 4 and is not
    // exceeded.
    size = (size + step - 1) / step * step;
    // All stretches share this baseline; each is hung from it by its own font's ascent, so that
    // different fonts stand on one line.
    float x = 0, baseline = pixels * 0.98f;
    for (auto& s : Stretches(font ? *font : *House(), bold, text)) {
        // A font with a single size is written in that and scaled: for text of 20 pixels an emoji
        // of 109 shrinks to 0.18.
        int own = PixelsOf(s, size);
        auto& w = Write(s, own);
        float scale = pixels / float(own);
        float width = float(w.width) * scale, top = baseline - float(w.ascent) * scale, bottom = top + float(w.height) * scale;
        Vector2 c[4] = {at + right * x + down * top, at + right * (x + width) + down * top, at + right * (x + width) + down * bottom, at + right * x + down * bottom};
        if (isPlain && scale > 0.94f) {                    // nearly as written: pixel for pixel, or it is blurred
            Vector2 corner{std::round(c[0].x), std::round(c[0].y)}, size{float(w.width), float(w.height)};
            c[0] = corner; c[1] = corner + Vector2{size.x, 0}; c[2] = corner + size; c[3] = corner + Vector2{0, size.y};
        }
        if (canvas.Sees(c, 4)) canvas.Texture(w.texture, c, PixelsOf(s, 0) ? Colour{1, 1, 1, colour.a} : colour);         // those have colours of their own
        // Goes on by the scaled width even where the stretch was laid down pixel for pixel, so the
        // line keeps close to what Width tells.
        x += width;
    }
}
void Draw(Canvas& canvas, const std::shared_ptr<FontFace>& font, bool bold, std::string_view text, float pixels, Vector2 at, Colour colour) { Draw(canvas, font, bold, text, pixels, at, {1, 0}, {0, 1}, colour); }
// Only textures go; Write makes them again with the next renderer.
void Drop()
{
    for (auto& [key, w] : written) if (w.texture) SDL_DestroyTexture(w.texture);
    written.clear();
}
template<class F> static std::shared_ptr<Asset> ReadFont(const std::filesystem::path& file)
{
    auto f = std::make_shared<F>();
    f->face = FromFile(file.string());
    return f;
}
// Both kinds of asset read the same endings; the type that is asked for tells the readers apart.
void Open()
{
    if (!TTF_WasInit() && TTF_Init() != 0) Log::Error("no fonts: " + std::string(TTF_GetError()));
    Content::AddReader(typeid(Font), {".ttf", ".otf", ".ttc"}, ReadFont<Font>);
    Content::AddReader(typeid(WidgetFont), {".ttf", ".otf", ".ttc"}, ReadFont<WidgetFont>);
}
}
DESCRIBE(Font, Asset) {}
DESCRIBE(WidgetFont, Asset) {}
