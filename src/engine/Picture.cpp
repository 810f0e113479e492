/*
 * Keeps pictures as SVG text or as pixels and turns them into SDL textures on demand. The loaders
 * fill a Drawn with one of the two; TextureOf makes textures from it and caches them there.
 * Reading the pixels of a drawing renders it once and keeps the text, while writing to them
 * discards the text for good. All pictures share one pixel count and one list of holders, by which
 * BeginPicture trims the cache. A texture made before a change stays in use until Apply drops it.
 */
#include "engine/Picture.h"
#include "engine/Canvas.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/PictureCare.h"
#include <SDL.h>
#include <SDL_image.h>
#include <list>

// ---- what stands behind a picture -----------------------------------------------------------
struct Picture::Drawn {
    std::string svg;                                       // else it consists of pixels:
    std::vector<Pixel> pixels;                             // top row first
    struct Texture { SDL_Texture* texture; int width, height; long lastUse; };
    std::vector<Texture> textures;
};
// Bare pointers to each Drawn with at least one texture. Forget takes them out before a Drawn
// dies, so none dangles.
static std::vector<Picture::Drawn*> holders;               // of textures
static long pictureCount = 0, cachedPixels = 0;
constexpr long CacheLimit = 24'000'000;                    // pixels, four bytes each

static void Forget(Picture::Drawn& d)
{
    for (auto& t : d.textures) { SDL_DestroyTexture(t.texture); cachedPixels -= long(t.width) * t.height; }
    d.textures.clear();
    std::erase(holders, &d);
}
Picture::~Picture() { if (drawn) Forget(*drawn); }

// Forget removes the last holder, which ends the loop. SDL frees a renderer's textures along with
// it, so this must run while the renderer lives.
void PictureCare::DropTextures() { while (!holders.empty()) Forget(*holders.back()); }
void PictureCare::BeginPicture()
{
    ++pictureCount;
    if (cachedPixels < CacheLimit) return;
    // Each pass is stricter, and the first to get below the limit ends the work. Age counts calls
    // of BeginPicture: a texture used since the previous call has age 1 and survives even the last
    // pass, so the cache may stay above the limit.
    for (long age : {600L, 60L, 2L}) {                     // the long unused go first
        // Walks a copy, since emptied holders are erased from the list on the way.
        for (auto* d : std::vector(holders)) {
            std::erase_if(d->textures, [&](auto& t) {
                if (pictureCount - t.lastUse < age) return false;
                SDL_DestroyTexture(t.texture);
                cachedPixels -= long(t.width) * t.height;
                return true;
            });
            if (d->textures.empty()) std::erase(holders, d);
        }
        if (cachedPixels < CacheLimit) return;
    }
}

// ---- SVG --------------------------------------------------------------------------------------
static SDL_Surface* DrawSvg(const std::string& svg, int width, int height)
{
    auto* in = SDL_RWFromConstMem(svg.data(), int(svg.size()));
    auto* s = IMG_LoadSizedSVG_RW(in, width, height);
    SDL_RWclose(in);
    if (!s) return nullptr;
    // RGBA32 fixes the byte order as red, green, blue, alpha, on which the copying into Pixel and
    // the alpha test in Trimmed rely.
    auto* rgba = SDL_ConvertSurfaceFormat(s, SDL_PIXELFORMAT_RGBA32, 0);
    SDL_FreeSurface(s);
    return rgba;
}
static std::string Attribute(const std::string& tag, const std::string& name)
{
    // The leading space keeps width from matching inside stroke-width. The 3 added below skips
    // that space, the equals sign and the quote.
    auto at = tag.find(" " + name + "=\"");
    if (at == tag.npos) return "";
    at += name.size() + 3;
    return tag.substr(at, tag.find('"', at) - at);
}
struct Box { float x = 0, y = 0, width = 0, height = 0; };
static Box ViewBox(const std::string& svg)
{
    auto at = svg.find("<svg");
    auto tag = svg.substr(at, svg.find('>', at) - at);
    Box b;
    auto view = Attribute(tag, "viewBox");
    for (auto& c : view) if (c == ',') c = ' ';
    // Without a full viewBox the size comes from width and height; atof stops at the unit, so 64px
    // gives 64.
    if (std::sscanf(view.c_str(), "%f %f %f %f", &b.x, &b.y, &b.width, &b.height) != 4) {
        b.width = float(std::atof(Attribute(tag, "width").c_str()));
        b.height = float(std::atof(Attribute(tag, "height").c_str()));
    }
    return b;
}
// One named group of a drawing, around its own point 0 0
static std::string CutOut(const std::string& svg, const std::string& part)
{
    auto id = svg.find("id=\"" + part + "\"");
    if (id == svg.npos) return "";
    auto begin = svg.rfind('<', id), end = svg.find('>', id);
    std::string group;
    if (svg[end - 1] == '/' || svg.compare(begin, 2, "<g") != 0) group = svg.substr(begin, end + 1 - begin);
    else {
        int depth = 0;
        size_t at = begin;
        // Counts open groups until the first one closes: a group holding another goes 1, 2, 1, 0.
        // The letter test leaves out longer tag names that begin with g, and self-closing groups
        // have no end to wait for.
        for (; at < svg.size(); at = svg.find('<', at + 1)) {
            if (svg.compare(at, 4, "</g>") == 0 && --depth == 0) break;
            if (svg.compare(at, 2, "<g") == 0 && !std::isalpha(uint8_t(svg[at + 2])) && svg[svg.find('>', at) - 1] != '/') ++depth;
        }
        group = svg.substr(begin, at + 4 - begin);
    }
    auto tagEnd = group.find('>');
    // Without its own transform the group lies around its point 0 0. The comparison with tagEnd
    // spares the transforms of its children.
    if (auto t = group.find(" transform=\""); t < tagEnd) group.erase(t, group.find('"', t + 12) + 1 - t);
    // What the groups around it say of colours and strokes holds for it too
    std::vector<std::string> around;
    // A stack of the groups still open where the part begins, outermost first, so that they are
    // reopened in their old nesting. Their transforms are dropped below, or they would move the
    // part off its origin.
    for (size_t at = svg.find('<'); at < begin; at = svg.find('<', at + 1)) {
        if (svg.compare(at, 4, "</g>") == 0) { if (!around.empty()) around.pop_back(); }
        else if (svg.compare(at, 2, "<g") == 0 && !std::isalpha(uint8_t(svg[at + 2]))) { auto tag = svg.substr(at, svg.find('>', at) + 1 - at); if (!tag.ends_with("/>")) around.push_back(tag); }
    }
    std::string before, after;
    for (auto tag : around) {
        if (auto t = tag.find(" transform=\""); t != tag.npos) tag.erase(t, tag.find('"', t + 12) + 1 - t);
        before += tag;
        after += "</g>";
    }
    // Gradients and the like are referred to by id, so the definitions have to come along.
    auto defs = svg.find("<defs>");
    std::string head = defs == svg.npos ? "" : svg.substr(defs, svg.find("</defs>") + 7 - defs);
    auto b = ViewBox(svg);
    // The view reaches this far to all sides of 0 0: a drawing of 100 by 50 gives -100 -100 200
    // 200.
    float reach = std::max(b.width, b.height);             // trimmed to what is drawn by the caller
    char open[160];
    std::snprintf(open, sizeof open, "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"%g %g %g %g\">", double(-reach), double(-reach), double(reach * 2), double(reach * 2));
    return open + head + before + group + after + "</svg>";
}
// Cuts the empty rim off a part's view, so that its texture is no larger than it must be
static std::string Trimmed(const std::string& svg)
{
    auto b = ViewBox(svg);
    constexpr int Grid = 256;
    auto* s = DrawSvg(svg, Grid, Grid);
    if (!s) return svg;
    int left = Grid, right = -1, top = Grid, bottom = -1;
    for (int y = 0; y < s->h; ++y)
        for (int x = 0; x < s->w; ++x)
            if (static_cast<const uint8_t*>(s->pixels)[y * s->pitch + x * 4 + 3]) { left = std::min(left, x); right = std::max(right, x); top = std::min(top, y); bottom = std::max(bottom, y); }
    SDL_FreeSurface(s);
    if (right < 0) return svg;
    // One step serves both axes because CutOut makes the view square. A cell is left free on each
    // side: in a view from -128 that is 256 wide, cells 100 to 149 give x -29 and width 52.
    float step = b.width / Grid;
    char view[96];
    std::snprintf(view, sizeof view, "viewBox=\"%g %g %g %g\"", double(b.x + float(left - 1) * step), double(b.y + float(top - 1) * step), double(float(right - left + 3) * step), double(float(bottom - top + 3) * step));
    auto at = svg.find("viewBox=\"");
    return svg.substr(0, at) + view + svg.substr(svg.find('"', at + 9) + 1);
}
std::shared_ptr<Picture> PictureCare::FromSvg(std::string text, std::string part)
{
    if (!part.empty()) text = CutOut(text, part);
    if (text.empty()) return nullptr;
    if (!part.empty()) text = Trimmed(text);
    auto b = ViewBox(text);
    if (b.width <= 0 || b.height <= 0) return nullptr;
    auto p = std::make_shared<Picture>();
    p->width = int(std::lround(b.width));
    p->height = int(std::lround(b.height));
    bool hasOrigin = b.x < 0 || b.y < 0;                   // a drawing around its own point 0 0 stands on it
    // SVG counts y downwards, the pivot upwards from the lower edge: a viewBox of -20 -60 40 80
    // gives 0.5 and 1 - 60/80 = 0.25.
    if (hasOrigin) p->pivot = {-b.x / b.width, 1 + b.y / b.height};
    p->drawn = std::make_unique<Picture::Drawn>();
    p->drawn->svg = std::move(text);
    return p;
}

// ---- pixels --------------------------------------------------------------------------------------
std::shared_ptr<Picture> PictureCare::FromSurface(SDL_Surface* surface)
{
    // Takes over the surface and frees it on each path. A failed load arrives as null and leaves
    // as null.
    if (!surface) return nullptr;
    auto* rgba = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_RGBA32, 0);
    SDL_FreeSurface(surface);
    if (!rgba) return nullptr;
    auto p = Picture::Make(rgba->w, rgba->h);
    // Goes row by row because SDL may pad its rows, so that pitch exceeds width times 4.
    for (int y = 0; y < rgba->h; ++y) std::memcpy(&p->drawn->pixels[size_t(y * rgba->w)], static_cast<char*>(rgba->pixels) + y * rgba->pitch, size_t(rgba->w) * 4);
    SDL_FreeSurface(rgba);
    return p;
}
std::shared_ptr<Picture> PictureCare::StandIn()
{
    auto p = Picture::Make(64, 64);
    for (int y = 0; y < 64; ++y) for (int x = 0; x < 64; ++x) p->Set(x, y, (x / 8 + y / 8) % 2 ? Pixel{255, 0, 255, 255} : Pixel{20, 20, 20, 255});
    return p;
}
std::shared_ptr<Picture> Picture::Make(int width, int height, Pixel fill)
{
    auto p = std::make_shared<Picture>();
    p->width = width;
    p->height = height;
    p->drawn = std::make_unique<Drawn>();
    p->drawn->pixels.assign(size_t(width) * size_t(height), fill);
    return p;
}
std::shared_ptr<Picture> Picture::FromPng(const Bytes& png)
{
    auto* in = SDL_RWFromConstMem(png.data(), int(png.size()));
    return PictureCare::FromSurface(IMG_Load_RW(in, 1));
}
std::shared_ptr<Picture> Picture::FromFile(const std::filesystem::path& file)
{
    if (file.extension() == ".svg") return PictureCare::FromSvg(Files::ReadText(file));
    return FromPng(Files::Read(file));
}
// Whoever reads the pixels of a drawing gets them at the size written in the file
static void NeedPixels(Picture::Drawn& d, int width, int height)
{
    // A drawing is rendered only once here. If that fails, the pixels stay transparent and it is
    // not tried again.
    if (!d.pixels.empty()) return;
    d.pixels.resize(size_t(width) * size_t(height), Pixel{0, 0, 0, 0});
    auto* s = DrawSvg(d.svg, width, height);
    if (!s) return;
    for (int y = 0; y < std::min(height, s->h); ++y) std::memcpy(&d.pixels[size_t(y * width)], static_cast<char*>(s->pixels) + y * s->pitch, size_t(std::min(width, s->w)) * 4);
    SDL_FreeSurface(s);
}
Pixel Picture::Get(int x, int y) const
{
    if (x < 0 || y < 0 || x >= width || y >= height) return {0, 0, 0, 0};
    NeedPixels(*drawn, width, height);
    // y counts from the bottom while rows are stored from the top: with height 64, y 0 is row 63.
    return drawn->pixels[size_t((height - 1 - y) * width + x)];
}
std::vector<Pixel> Picture::Pixels() const
{
    NeedPixels(*drawn, width, height);
    std::vector<Pixel> all;
    all.reserve(drawn->pixels.size());
    for (int y = height - 1; y >= 0; --y) all.insert(all.end(), drawn->pixels.begin() + y * width, drawn->pixels.begin() + (y + 1) * width);
    return all;
}
void Picture::Set(int x, int y, Pixel p) { Set(x, y, 1, 1, std::span(&p, 1)); }
void Picture::Set(int x, int y, int w, int h, std::span<const Pixel> block)
{
    // The drawing must become pixels before its text goes, or everything outside the block would
    // be lost.
    NeedPixels(*drawn, width, height);
    drawn->svg.clear();
    // What falls outside the picture or past the end of the block is skipped: at x -1 the block's
    // second column lands in column 0.
    for (int j = 0; j < h; ++j) for (int i = 0; i < w; ++i)
        if (x + i >= 0 && y + j >= 0 && x + i < width && y + j < height && size_t(j * w + i) < block.size())
            drawn->pixels[size_t((height - 1 - y - j) * width + x + i)] = block[size_t(j * w + i)];
}
void Picture::Apply() { Forget(*drawn); }
// The surface borrows the vector's memory, so the vector must not change size or go before the
// surface is freed.
static SDL_Surface* SurfaceOf(std::vector<Pixel>& pixels, int width, int height)
{
    return SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
}
Bytes Picture::ToPng() const
{
    NeedPixels(*drawn, width, height);
    auto* s = SurfaceOf(drawn->pixels, width, height);
    Bytes png(size_t(width) * size_t(height) * 5 + 4096);
    auto* out = SDL_RWFromMem(png.data(), int(png.size()));
    bool done = IMG_SavePNG_RW(s, out, 0) == 0;
    // The position is the length written and has to be read before the stream closes. A failed
    // save gives empty Bytes.
    png.resize(done ? size_t(SDL_RWtell(out)) : 0);
    SDL_RWclose(out);
    SDL_FreeSurface(s);
    return png;
}

// The cache keeps ownership: the pointer holds until Apply, DropTextures, a later BeginPicture or
// the picture's end destroys the texture.
SDL_Texture* PictureCare::TextureOf(Picture& p, float width, float height)
{
    auto* renderer = Drawing::TheRenderer();
    auto& d = *p.drawn;
    int w = p.width, h = p.height;
    if (!d.svg.empty()) {                                  // at the very size first, then in steps: what grows is not drawn anew in each frame
        float scale = std::clamp(std::max(width / float(w), height / float(h)), 0.02f, 4096.f / float(std::max(w, h)));
        // Once there is a texture, sizes round up to the next quarter power of two, a factor of at
        // most about 1.19, which fits the 1.25 accepted below. A drawing 100 wide at scale 1.5
        // gets 168 pixels, still good at 1.6; at 1.7 a new one of 200 is made.
        float step = d.textures.empty() ? scale : std::exp2(std::ceil(std::log2(scale) * 4 - 0.02f) / 4);
        for (auto& t : d.textures) if (float(t.width) >= scale * float(w) - 1 && float(t.width) <= scale * float(w) * 1.25f + 1) { t.lastUse = pictureCount; return t.texture; }
        w = std::max(1, int(std::lround(float(w) * step)));
        h = std::max(1, int(std::lround(float(h) * step)));
    } else if (!d.textures.empty()) { d.textures[0].lastUse = pictureCount; return d.textures[0].texture; }
    auto* s = d.svg.empty() ? SurfaceOf(d.pixels, w, h) : DrawSvg(d.svg, w, h);
    auto* texture = s ? SDL_CreateTextureFromSurface(renderer, s) : nullptr;
    if (s) SDL_FreeSurface(s);
    if (!texture) return nullptr;
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    if (d.textures.empty()) holders.push_back(&d);
    d.textures.push_back({texture, w, h, pictureCount});
    cachedPixels += long(w) * h;
    return texture;
}
DESCRIBE(Picture, Asset) {}
