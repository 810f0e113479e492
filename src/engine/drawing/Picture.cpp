#include "engine/drawing/Picture.h"
#include "engine/drawing/Canvas.h"
#include "engine/content/Content.h"
#include "engine/Engine.h"
#include "engine/base/Hashes.h"
#include "engine/base/Log.h"
#include "engine/drawing/PictureCare.h"
#include <SDL.h>
#include <SDL_image.h>
#include <algorithm>
#include <atomic>
#include <future>
#include <mutex>
#include <thread>
#include <zlib.h>

namespace fs = std::filesystem;

// ---- what stands behind a picture -----------------------------------------------------------
struct Picture::Drawn {
    std::string svg;                                       // else it consists of pixels:
    std::vector<Pixel> pixels;                             // top row first
    struct Texture { SDL_Texture* texture; int width, height; long lastUse, lastSmall = 0; int smallFor = 0; };
    std::vector<Texture> textures;
};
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

void PictureCare::DropTextures() { while (!holders.empty()) Forget(*holders.back()); }
void PictureCare::BeginPicture()
{
    ++pictureCount;
    if (cachedPixels < CacheLimit) return;
    for (long age : {600L, 60L, 2L}) {                     // the long unused go first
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
static std::string Attribute(const std::string& tag, const std::string& name)
{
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
    if (std::sscanf(view.c_str(), "%f %f %f %f", &b.x, &b.y, &b.width, &b.height) != 4) {
        b.width = float(std::atof(Attribute(tag, "width").c_str()));
        b.height = float(std::atof(Attribute(tag, "height").c_str()));
    }
    return b;
}
// Some rows of a drawing that is stretched to exactly this size. Keeping its proportions would leave the last row or
// column half clear, and tiles would show hairlines.
static SDL_Surface* DrawRows(const std::string& svg, const Box& b, int width, int height, int first, int rows)
{
    auto at = svg.find("<svg");
    float unit = b.height / float(height);
    char tag[200];
    std::snprintf(tag, sizeof tag, "<svg viewBox=\"%.9g %.9g %.9g %.9g\" width=\"%d\" height=\"%d\" preserveAspectRatio=\"none\"", double(b.x), double(b.y + float(first) * unit), double(b.width), double(float(rows) * unit), width, rows);
    auto text = svg.substr(0, at) + tag + svg.substr(svg.find('>', at));
    auto* in = SDL_RWFromConstMem(text.data(), int(text.size()));
    auto* s = IMG_LoadSizedSVG_RW(in, width, rows);
    SDL_RWclose(in);
    if (!s || s->format->format == SDL_PIXELFORMAT_RGBA32) return s;
    auto* rgba = SDL_ConvertSurfaceFormat(s, SDL_PIXELFORMAT_RGBA32, 0);
    SDL_FreeSurface(s);
    return rgba;
}
// Large ones, the backgrounds, on several threads
static SDL_Surface* DrawAnew(const std::string& svg, int width, int height)
{
    auto b = ViewBox(svg);
    int threads = std::clamp(int(long(width) * height / 100'000), 1, std::clamp(int(std::thread::hardware_concurrency()), 1, 8));
    if (threads == 1) return DrawRows(svg, b, width, height, 0, height);
    auto* whole = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
    if (!whole) return nullptr;
    std::vector<std::future<void>> stretches;
    for (int i = 0; i < threads; ++i) stretches.push_back(std::async(std::launch::async, [&, from = height * i / threads, to = height * (i + 1) / threads] {
        auto* s = DrawRows(svg, b, width, height, from, to - from);
        if (!s) return;
        for (int y = 0; y < std::min(s->h, to - from); ++y)
            std::memcpy(static_cast<char*>(whole->pixels) + (from + y) * whole->pitch, static_cast<char*>(s->pixels) + y * s->pitch, size_t(std::min(width, s->w)) * 4);
        SDL_FreeSurface(s);
    }));
    for (auto& s : stretches) s.get();
    return whole;
}

// Drawings are kept on disk by content and size: unpacking one takes a tenth of the time
static fs::path FileOf(const std::string& svg, int width, int height)
{
    static const fs::path folder = [] {
        auto f = Files::DataFolder() / "Drawn 1";          // another number when drawings come out differently
        int64_t size = 0;
        if (Files::FolderExists(f)) for (auto& file : Files::List(f)) size += Files::Size(file);
        if (size > 60'000'000) Files::DeleteFolder(f);
        Files::MakeFolder(f);
        return f;
    }();
    return folder / (Hashes::Hex(Hashes::Md5(svg)) + "-" + std::to_string(width) + "x" + std::to_string(height));
}
static bool Unpack(const fs::path& file, SDL_Surface& s)
{
    if (!Files::Exists(file)) return false;
    auto packed = Files::Read(file);
    uLongf size = uLongf(s.pitch) * uLongf(s.h);
    return uncompress(static_cast<Bytef*>(s.pixels), &size, packed.data(), packed.size()) == Z_OK && size == uLongf(s.pitch) * uLongf(s.h);
}
static void PackLater(fs::path file, const SDL_Surface& s)
{
    static std::vector<std::future<void>> writers;         // the last ones are waited for at the end
    static std::mutex one;
    auto* from = static_cast<const uint8_t*>(s.pixels);
    auto write = [file = std::move(file), pixels = Bytes(from, from + s.pitch * s.h)] {
        Bytes packed(compressBound(pixels.size()));
        uLongf size = packed.size();
        if (compress2(packed.data(), &size, pixels.data(), pixels.size(), 1) != Z_OK) return;
        packed.resize(size);
        try { Files::Write(file, packed); } catch (const FileError&) {}    // a full disk: drawn again next time
    };
    std::lock_guard lock(one);
    std::erase_if(writers, [](auto& w) { return w.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    writers.push_back(std::async(std::launch::async, std::move(write)));
}
static SDL_Surface* DrawSvg(const std::string& svg, int width, int height)
{
    if (!Engine::HasWindow() || long(width) * height < 10'000) return DrawAnew(svg, width, height);
    try {
        auto file = FileOf(svg, width, height);
        auto* s = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
        if (s && Unpack(file, *s)) return s;
        if (s) SDL_FreeSurface(s);
        s = DrawAnew(svg, width, height);
        if (s && s->w == width && s->h == height) PackLater(file, *s);
        return s;
    } catch (const FileError&) { return DrawAnew(svg, width, height); }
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
        for (; at < svg.size(); at = svg.find('<', at + 1)) {
            if (svg.compare(at, 4, "</g>") == 0 && --depth == 0) break;
            if (svg.compare(at, 2, "<g") == 0 && !std::isalpha(uint8_t(svg[at + 2])) && svg[svg.find('>', at) - 1] != '/') ++depth;
        }
        group = svg.substr(begin, at + 4 - begin);
    }
    auto tagEnd = group.find('>');
    if (auto t = group.find(" transform=\""); t < tagEnd) group.erase(t, group.find('"', t + 12) + 1 - t);
    // What the groups around it say of colours and strokes holds for it too
    std::vector<std::string> around;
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
    auto defs = svg.find("<defs>");
    std::string head = defs == svg.npos ? "" : svg.substr(defs, svg.find("</defs>") + 7 - defs);
    auto b = ViewBox(svg);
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
    if (hasOrigin) p->pivot = {-b.x / b.width, 1 + b.y / b.height};
    p->drawn = std::make_unique<Picture::Drawn>();
    p->drawn->svg = std::move(text);
    return p;
}

// ---- pixels --------------------------------------------------------------------------------------
std::shared_ptr<Picture> PictureCare::FromSurface(SDL_Surface* surface)
{
    if (!surface) return nullptr;
    auto* rgba = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_RGBA32, 0);
    SDL_FreeSurface(surface);
    if (!rgba) return nullptr;
    auto p = Picture::Make(rgba->w, rgba->h);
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
    NeedPixels(*drawn, width, height);
    drawn->svg.clear();
    for (int j = 0; j < h; ++j) for (int i = 0; i < w; ++i)
        if (x + i >= 0 && y + j >= 0 && x + i < width && y + j < height && size_t(j * w + i) < block.size())
            drawn->pixels[size_t((height - 1 - y - j) * width + x + i)] = block[size_t(j * w + i)];
}
void Picture::Apply() { Forget(*drawn); }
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
    png.resize(done ? size_t(SDL_RWtell(out)) : 0);
    SDL_RWclose(out);
    SDL_FreeSurface(s);
    return png;
}

// What the first pass over a picture finds missing is drawn side by side, on all cores, before the second
struct Missing { Picture::Drawn* drawn; int width, height; SDL_Surface* surface = nullptr; };
static std::vector<Missing> missing;
static bool waits = false;

static SDL_Texture* Keep(Picture::Drawn& d, SDL_Surface* s, int w, int h)
{
    auto* texture = s ? SDL_CreateTextureFromSurface(Drawing::TheRenderer(), s) : nullptr;
    if (s) SDL_FreeSurface(s);
    if (!texture) return nullptr;
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    if (d.textures.empty()) holders.push_back(&d);
    d.textures.push_back({texture, w, h, pictureCount});
    cachedPixels += long(w) * h;
    return texture;
}
void PictureCare::WaitForMissing() { waits = true; }
bool PictureCare::DrawMissing()
{
    waits = false;
    if (missing.empty()) return false;
    std::ranges::sort(missing, std::greater(), [](auto& m) { return long(m.width) * m.height; });
    std::atomic<size_t> next = 0;
    auto work = [&] { for (size_t i; (i = next++) < missing.size();) missing[i].surface = DrawSvg(missing[i].drawn->svg, missing[i].width, missing[i].height); };
    std::vector<std::future<void>> others;
    for (size_t n = 1; n < std::min<size_t>(missing.size(), std::clamp(std::thread::hardware_concurrency(), 1u, 8u)); ++n) others.push_back(std::async(std::launch::async, work));
    work();
    for (auto& o : others) o.get();
    for (auto& m : std::exchange(missing, {})) Keep(*m.drawn, m.surface, m.width, m.height);
    return true;
}
// A larger one would not be made, and be drawn in vain in every frame
static float LargestTexture()
{
    SDL_RendererInfo info;
    int most = SDL_GetRendererInfo(Drawing::TheRenderer(), &info) == 0 ? std::min(info.max_texture_width, info.max_texture_height) : 0;
    return float(most > 0 ? std::min(most, 4096) : 4096);
}
SDL_Texture* PictureCare::TextureOf(Picture& p, float width, float height)
{
    auto& d = *p.drawn;
    int w = p.width, h = p.height;
    if (d.svg.empty()) {
        if (d.textures.empty()) return Keep(d, SurfaceOf(d.pixels, w, h), w, h);
        d.textures[0].lastUse = pictureCount;
        return d.textures[0].texture;
    }
    // At the very size first, then in steps: what grows is not drawn anew in each frame
    float across = width / float(w), up = height / float(h);
    float needed = std::min(std::max(across, up), std::min(across, up) * 2);    // what is stretched has no detail to lose
    float scale = std::clamp(needed, 0.02f, LargestTexture() / float(std::max(w, h)));
    for (auto& t : d.textures) if (float(t.width) >= scale * float(w) - 1 && float(t.width) <= scale * float(w) * 1.25f + 1) { t.lastUse = pictureCount; return t.texture; }
    // What hops or is held grows for a moment only, and is not worth a drawing of its own
    if (Engine::HasWindow()) for (auto& t : d.textures) if (float(t.width) >= scale * float(w) * 0.85f && float(t.width) <= scale * float(w)) {
        if (t.lastSmall < pictureCount - 1) t.smallFor = 0;
        if (t.lastSmall != pictureCount) ++t.smallFor;
        t.lastSmall = t.lastUse = pictureCount;
        if (t.smallFor < 20) return t.texture;
    }
    float step = d.textures.empty() ? scale : std::exp2(std::ceil(std::log2(scale) * 4 - 0.02f) / 4);
    w = std::max(1, int(std::lround(float(w) * step)));
    h = std::max(1, int(std::lround(float(h) * step)));
    if (!waits) return Keep(d, DrawSvg(d.svg, w, h), w, h);
    if (std::ranges::none_of(missing, [&](auto& m) { return m.drawn == &d && m.width == w; })) missing.push_back({&d, w, h});
    return nullptr;
}
DESCRIBE(Picture, Asset) {}
