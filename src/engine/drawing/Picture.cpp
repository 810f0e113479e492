/*
 * Holds pictures either as SVG text or as pixels and makes textures from them when they are shown.
 * TextureOf returns a texture that fits the wanted size, or a stretched one, or draws anew. While
 * waiting is on, larger drawings are put on a list and null comes back; DrawMissing then draws the
 * list on several threads, and a second pass finds the textures. Sizes wanted later go through a
 * queue that is worked off in the background and emptied by BeginPicture, which also drops old
 * textures when too many pixels are held.
 */
#include "engine/drawing/Picture.h"
#include "engine/drawing/Canvas.h"
#include "engine/content/Content.h"
#include "engine/base/Clock.h"
#include "engine/drawing/DrawAhead.h"
#include "engine/drawing/PictureCare.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Svg.h"
#include <SDL.h>
#include <SDL_image.h>
#include <algorithm>
#include <atomic>
#include <future>
#include <thread>

// ---- what stands behind a picture -----------------------------------------------------------
struct Picture::Drawn {
    std::string svg;                                       // else it consists of pixels:
    std::vector<Pixel> pixels;                             // top row first
    struct Texture { SDL_Texture* texture; int width; long pixels, lastUse, lastSmall = 0; int smallFor = 0; };
    std::vector<Texture> textures;
    // Owns nothing, as its deleter is empty. It goes when this object goes, so a weak pointer to
    // it then locks to null.
    std::shared_ptr<Drawn> self{this, [](Drawn*) {}};      // tells those who wait for it whether it is still there
};
static std::vector<Picture::Drawn*> holders;               // of textures
static long pictureCount = 0, cachedPixels = 0;
constexpr long CacheLimit = 24'000'000;                    // pixels, four bytes each

static void Forget(Picture::Drawn& d)
{
    // Whoever destroys a texture must also take its pixels off the sum, or BeginPicture would drop
    // textures too early.
    for (auto& t : d.textures) { SDL_DestroyTexture(t.texture); cachedPixels -= t.pixels; }
    d.textures.clear();
    std::erase(holders, &d);
}

// What the first pass over a picture finds missing is drawn side by side, on all cores, before the second
struct Missing { Picture::Drawn* drawn; int width, height; std::vector<Svg::Strip> strips = {}; };
static std::vector<Missing> missing;
static bool waits = false;
static long drawnAtOnce = 0;                               // pixels in this picture
static long pictureFrame = 0;                              // in which the last picture was drawn
static bool flows = false;                                 // pictures follow each other, as on a screen

Picture::~Picture()
{
    if (!drawn) return;
    Forget(*drawn);
    // The list holds bare pointers, so an entry left here would let DrawMissing read a drawing
    // that is gone.
    std::erase_if(missing, [this](auto& m) { return m.drawn == drawn.get(); });
}

// One after another, and each is taken over at the beginning of a frame
struct Ahead { std::weak_ptr<Picture::Drawn> drawn; int width, height; std::future<std::vector<Svg::Strip>> strips; };
static std::vector<Ahead> ahead;
static SDL_Texture* Keep(Picture::Drawn& d, std::vector<Svg::Strip> strips, int width);
static void Order(const std::shared_ptr<Picture::Drawn>& d, int w, int h)
{
    // One entry per drawing is enough here: while it waits, further sizes are not queued, and a
    // later picture asks again.
    if (std::ranges::none_of(ahead, [&](auto& a) { return a.drawn.lock() == d; })) ahead.push_back({d, w, h, {}});
}
void DrawAhead(const std::shared_ptr<Picture>& picture, float pixelsWide)
{
    if (!picture || picture->drawn->svg.empty() || pixelsWide < 1) return;
    int w = int(std::ceil(pixelsWide)), h = std::max(1, int(std::ceil(pixelsWide * float(picture->Height()) / float(picture->Width()))));
    // Accepts nearly the same range as TextureOf: for 100 pixels a texture of 99 to 125 will do.
    if (std::ranges::any_of(picture->drawn->textures, [&](auto& t) { return t.width >= w - 1 && t.width <= w * 5 / 4; })) return;
    if (std::ranges::none_of(ahead, [&](auto& a) { return a.drawn.lock() == picture->drawn->self && a.width == w; })) ahead.push_back({picture->drawn->self, w, h, {}});
}
static void TakeAhead()
{
    while (!ahead.empty()) {
        auto& first = ahead.front();
        auto drawn = first.drawn.lock();
        // Asked anew each time, since the picture may have gone, been turned into pixels or got
        // this width while it waited.
        bool isWanted = drawn && !drawn->svg.empty() && std::ranges::none_of(drawn->textures, [&](auto& t) { return t.width == first.width; });
        // The text is copied into the task, so the picture may be destroyed while the thread still
        // draws.
        if (isWanted && !first.strips.valid()) first.strips = std::async(std::launch::async, [svg = drawn->svg, w = first.width, h = first.height] { return Svg::DrawSparingly(svg, w, h); });
        // Waits for a running task even if nobody wants its result any more: erasing an unfinished
        // one would block in the destructor of its future.
        if (first.strips.valid() && first.strips.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        if (isWanted) Keep(*drawn, first.strips.get(), first.width);
        ahead.erase(ahead.begin());
    }
}

void PictureCare::DropTextures()
{
    // Clearing blocks until a running drawing is done. Each Forget takes its entry out of holders,
    // which ends the loop below.
    ahead.clear();
    while (!holders.empty()) Forget(*holders.back());
}
void PictureCare::BeginPicture()
{
    ++pictureCount;
    drawnAtOnce = 0;
    // Several pictures in the same frame give 0 and leave flows as it was. A gap of 1 to 3 frames
    // counts as flowing, a longer one doesn't.
    if (long since = FrameCount() - std::exchange(pictureFrame, FrameCount())) flows = since > 0 && since <= 3;
    TakeAhead();
    if (cachedPixels < CacheLimit) return;
    // Ages count pictures, not seconds. Each round is harsher than the last and runs only if the
    // sum is still over the limit. What the previous picture used has age 1 and stays even in the
    // last round.
    for (long age : {600L, 60L, 2L}) {                     // the long unused go first
        // Goes over a copy, because holders loses entries inside the loop.
        for (auto* d : std::vector(holders)) {
            std::erase_if(d->textures, [&](auto& t) {
                if (pictureCount - t.lastUse < age) return false;
                SDL_DestroyTexture(t.texture);
                cachedPixels -= t.pixels;
                return true;
            });
            if (d->textures.empty()) std::erase(holders, d);
        }
        if (cachedPixels < CacheLimit) return;
    }
}

// ---- drawings and pixels ------------------------------------------------------------------------
std::shared_ptr<Picture> PictureCare::FromSvg(std::string text)
{
    if (text.empty()) return nullptr;
    auto b = Svg::ViewBox(text);
    if (b.width <= 0 || b.height <= 0) return nullptr;
    auto p = std::make_shared<Picture>();
    p->width = int(std::lround(b.width));
    p->height = int(std::lround(b.height));
    bool hasOrigin = b.x < 0 || b.y < 0;                   // a drawing around its own point 0 0 stands on it
    // The pivot counts from the bottom. A view box from -50 -80, 100 by 100, has its point 0 0 at
    // 50 from the left and 80 from the top, so the pivot is 0.5, 0.2.
    if (hasOrigin) p->pivot = {-b.x / b.width, 1 + b.y / b.height};
    p->drawn = std::make_unique<Picture::Drawn>();
    p->drawn->svg = std::move(text);
    return p;
}

std::shared_ptr<Picture> PictureCare::FromSurface(SDL_Surface* surface)
{
    // Takes over the surface and frees it on every path, so the caller must not use it afterwards.
    if (!surface) return nullptr;
    auto* rgba = surface;
    if (surface->format->format != SDL_PIXELFORMAT_RGBA32) {
        rgba = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_RGBA32, 0);
        SDL_FreeSurface(surface);
    }
    if (!rgba) return nullptr;
    auto p = Picture::Make(rgba->w, rgba->h);
    // Row by row, because a surface may have padding at the end of its rows while the pixel list
    // has none.
    for (int y = 0; y < rgba->h; ++y) std::memcpy(&p->drawn->pixels[size_t(y * rgba->w)], static_cast<char*>(rgba->pixels) + y * rgba->pitch, size_t(rgba->w) * 4);
    SDL_FreeSurface(rgba);
    return p;
}
std::shared_ptr<Picture> PictureCare::FromScreen(SDL_Renderer* renderer, int width, int height)
{
    auto picture = Picture::Make(width, height);
    auto& pixels = picture->drawn->pixels;
    SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_RGBA32, pixels.data(), width * 4);
    // Divides the alpha out again: 64 at alpha 128 becomes 128. Alpha 0 is left out, as it would
    // divide by 0, and 255 would change nothing.
    for (auto& p : pixels) if (p.a > 0 && p.a < 255)       // what is half clear was mixed with the black below
        for (auto* c : {&p.r, &p.g, &p.b}) *c = uint8_t(std::min(255, (*c * 255 + p.a / 2) / p.a));
    return picture;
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
    // Drawn once and then kept. The strips follow each other from top to bottom; what they don't
    // cover stays clear, and what reaches beyond the size is cut off.
    if (!d.pixels.empty()) return;
    d.pixels.resize(size_t(width) * size_t(height), Pixel{0, 0, 0, 0});
    int y = 0;
    for (auto& s : Svg::Draw(d.svg, width, height))
        for (int row = 0; row < s->h && y < height; ++row, ++y) std::memcpy(&d.pixels[size_t(y * width)], static_cast<char*>(s->pixels) + row * s->pitch, size_t(std::min(width, s->w)) * 4);
}
Pixel Picture::Get(int x, int y) const
{
    if (x < 0 || y < 0 || x >= width || y >= height) return {0, 0, 0, 0};
    NeedPixels(*drawn, width, height);
    // Callers count rows from the bottom, the list from the top: in a picture 10 high, y 0 is row
    // 9.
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
    // From here on the pixels are the picture and it is no longer drawn from its text. A texture
    // already made still shows the old state until Apply drops it.
    drawn->svg.clear();
    // Cuts the block to the picture: 5 wide at x -2, its columns 2 to 4 land on 0 to 2. The
    // block's rows run from the bottom up too, and one that is too short fills only as far as it
    // goes.
    int left = std::max(0, -x), right = std::min(w, width - x);
    for (int j = std::max(0, -y); j < std::min(h, height - y); ++j) {
        size_t from = size_t(j * w + left), to = std::min(size_t(j * w + std::max(left, right)), block.size());
        if (from < to) std::memcpy(&drawn->pixels[size_t((height - 1 - y - j) * width + x + left)], &block[from], (to - from) * sizeof(Pixel));
    }
}
void Picture::Apply() { Forget(*drawn); }
static SDL_Surface* SurfaceOf(std::vector<Pixel>& pixels, int width, int height)
{
    // Borrows the pixels without copying them: the list must neither go nor grow while the surface
    // is in use.
    return SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
}
Bytes Picture::ToPng() const
{
    NeedPixels(*drawn, width, height);
    auto* s = SurfaceOf(drawn->pixels, width, height);
    // The buffer can't grow while it is written, so it gets 5 bytes a pixel and some spare. If
    // saving fails, the result is empty.
    Bytes png(size_t(width) * size_t(height) * 5 + 4096);
    auto* out = SDL_RWFromMem(png.data(), int(png.size()));
    bool done = IMG_SavePNG_RW(s, out, 0) == 0;
    png.resize(done ? size_t(SDL_RWtell(out)) : 0);
    SDL_RWclose(out);
    SDL_FreeSurface(s);
    return png;
}

static SDL_RendererInfo Chip()
{
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(Drawing::TheRenderer(), &info);
    return info;
}
static Svg::Strip Owned(SDL_Surface* s) { return {s, SDL_FreeSurface}; }
// The largest side that the graphics chip takes: a larger texture would not be made, and be tried again in every frame
static int LargestTexture()
{
    auto chip = Chip();
    int most = std::min(chip.max_texture_width, chip.max_texture_height);
    return most > 0 ? most : 16384;
}
static SDL_Surface* Shrunk(SDL_Surface* s, int most)
{
    // Takes over the surface and returns either the same one or a smaller one in its place. With
    // 4096 allowed, 8192 by 2048 becomes 4096 by 1024. Null comes back for null or when there is
    // no memory.
    if (!s || std::max(s->w, s->h) <= most) return s;
    float scale = float(most) / float(std::max(s->w, s->h));
    auto* small = SDL_CreateRGBSurfaceWithFormat(0, std::max(1, int(float(s->w) * scale)), std::max(1, int(float(s->h) * scale)), 32, SDL_PIXELFORMAT_RGBA32);
    if (small) SDL_SoftStretchLinear(s, nullptr, small, nullptr);
    SDL_FreeSurface(s);
    return small;
}
static Traits TraitsOf(const std::vector<Svg::Strip>& strips)
{
    Traits t;
    // Strips in another layout can't be compared as rows of pixels, so no trait is claimed for
    // them.
    for (auto& s : strips) if (!s || s->format->format != SDL_PIXELFORMAT_RGBA32 || s->pitch != s->w * 4) return t;
    auto row = [](const Svg::Strip& s, int y) { return std::span(static_cast<const Pixel*>(s->pixels) + y * s->w, size_t(s->w)); };
    auto isOpaque = [](std::span<const Pixel> row) { return std::ranges::all_of(row, [](auto& p) { return p.a == 255; }); };
    t.isOpaque = t.rowsAreAlike = true;
    for (auto& s : strips) for (int y = 0; y < s->h && t.isOpaque; ++y) t.isOpaque = isOpaque(row(s, y));
    // Compares with the very first row across all strips, so a pattern that starts anew in each
    // strip doesn't pass.
    for (auto& s : strips) for (int y = 0; y < s->h && t.rowsAreAlike; ++y) t.rowsAreAlike = std::ranges::equal(row(s, y), row(strips[0], 0));
    auto first = row(strips[0], 0);
    // Set only if the whole picture is one opaque colour. Otherwise its alpha stays 0, which
    // Packed and the reader take as none.
    if (t.isOpaque && t.rowsAreAlike && std::ranges::count(first, first[0]) == std::ssize(first)) t.only = first[0];
    return t;
}
// They travel with the texture, in place of a pointer
static void* Packed(const Traits& t)
{
    // Blue, green and red fill bits 0 to 23, then come three flags. Plain opaque red gives
    // 0x07FF0000. The reader below must use the same bits.
    return reinterpret_cast<void*>(uintptr_t(t.only.r) << 16 | uintptr_t(t.only.g) << 8 | t.only.b | uintptr_t(t.only.a > 0) << 24 | uintptr_t(t.isOpaque) << 25 | uintptr_t(t.rowsAreAlike) << 26);
}
Traits PictureCare::TraitsOf(SDL_Texture* texture)
{
    // A texture without user data gives null, thus 0, and has no traits.
    auto kept = reinterpret_cast<uintptr_t>(SDL_GetTextureUserData(texture));
    auto has = [&](int bit) { return (kept >> bit & 1) != 0; };
    return {{uint8_t(kept >> 16), uint8_t(kept >> 8), uint8_t(kept), uint8_t(has(24) ? 255 : 0)}, has(25), has(26)};
}
static SDL_Texture* Keep(Picture::Drawn& d, std::vector<Svg::Strip> strips, int width)
{
    if (strips.empty()) strips = {Owned(SDL_CreateRGBSurfaceWithFormat(0, 1, 1, 32, SDL_PIXELFORMAT_RGBA32))};     // can't be drawn: clear, and not tried again
    // Must come before the conversion below, as traits are read from RGBA32 strips only.
    auto traits = TraitsOf(strips);
    auto chip = Chip();
    bool keeps = !(chip.flags & SDL_RENDERER_SOFTWARE) && std::ranges::count(chip.texture_formats, SDL_PIXELFORMAT_RGBA32);
    uint32_t format = keeps ? uint32_t(SDL_PIXELFORMAT_RGBA32) : chip.texture_formats[0];      // the one that software mixes quickest
    int height = 0;
    for (auto& s : strips) {
        if (s && s->format->format != format) s = Owned(SDL_ConvertSurfaceFormat(s.get(), format, 0));
        if (!s) return nullptr;                            // no memory
        height += s->h;
    }
    auto* texture = SDL_CreateTexture(Drawing::TheRenderer(), format, SDL_TEXTUREACCESS_STATIC, strips[0]->w, height);
    if (!texture) return nullptr;
    SDL_Rect at{};
    for (auto& s : strips) {
        // Each strip begins where the one before ended: heights of 256, 256 and 100 start at 0,
        // 256 and 512.
        at = {0, at.y + at.h, s->w, s->h};
        SDL_UpdateTexture(texture, &at, s->pixels, s->pitch);
    }
    SDL_SetTextureUserData(texture, Packed(traits));
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    if (d.textures.empty()) holders.push_back(&d);
    // Stores the width that was asked for, not that of the strips. Lookups compare with it, so a
    // drawing that came out smaller, or as one clear pixel, is still found.
    d.textures.push_back({texture, width, long(strips[0]->w) * height, pictureCount});
    cachedPixels += d.textures.back().pixels;
    return texture;
}
void PictureCare::WaitForMissing() { waits = true; }
bool PictureCare::DrawMissing()
{
    waits = false;
    if (missing.empty()) return false;
    // The largest first, so that no thread starts on a long one when the others have finished.
    std::ranges::sort(missing, std::greater(), [](auto& m) { return long(m.width) * m.height; });
    std::atomic<size_t> next = 0;
    // The shared counter gives each entry to one thread, and the list itself doesn't change until
    // all are done.
    auto work = [&] { for (size_t i; (i = next++) < missing.size();) missing[i].strips = Svg::DrawSparingly(missing[i].drawn->svg, missing[i].width, missing[i].height); };
    std::vector<std::future<void>> others;
    // Counts from 1 because this thread works too: 3 drawings on 8 cores start 2 others.
    for (size_t n = 1; n < std::min<size_t>(missing.size(), std::clamp(std::thread::hardware_concurrency(), 1u, 8u)); ++n) others.push_back(std::async(std::launch::async, work));
    work();
    for (auto& o : others) o.get();
    // Textures are made here, after the threads, on the thread that called. True tells the caller
    // that a second pass will find more.
    for (auto& m : std::exchange(missing, {})) Keep(*m.drawn, std::move(m.strips), m.width);
    return true;
}
// A sky of many screens stays a little soft: memory for a texture of 60 MB would hold up a frame for 0.4 s
static float LargestScale(float width, float height)
{
    float pixels = 5 * float(Screen::Width()) * float(Screen::Height());
    // The smaller of two limits, longest side and area. On a screen of 1920 by 1080, a picture of
    // 1000 by 1000 may grow 4.096 times by its side but 3.22 times by its area, so 3.22 holds.
    return std::min(float(std::min(LargestTexture(), 4096)) / std::max(width, height), std::sqrt(pixels / (width * height)));
}
// What hops, is held or springs up is back before anyone sees that it was stretched, and is not worth a drawing of its own
static Picture::Drawn::Texture* LeastStretched(Picture::Drawn& d, float width)
{
    Picture::Drawn::Texture* best = nullptr;
    // The logarithm weighs growing and shrinking alike: twice and half the width both give 1.
    auto stretched = [&](auto& t) { return std::fabs(std::log2(width / float(t.width))); };
    for (auto& t : d.textures) {
        // While pictures flow, a texture used in this or the last one may be off by about 6.5
        // times, otherwise by about 18 %. The pointer returned holds only until the list of
        // textures changes.
        float most = flows && t.lastUse >= pictureCount - 1 ? 2.7f : 0.235f;
        if (stretched(t) < most && (!best || stretched(t) < stretched(*best))) best = &t;
    }
    return best;
}
SDL_Texture* PictureCare::TextureOf(Picture& p, float width, float height, bool seen)
{
    auto& d = *p.drawn;
    int w = p.width, h = p.height;
    if (d.svg.empty()) {
        // Pixels have a single texture at their own size, or shrunk to what the chip takes; the
        // renderer scales it.
        if (d.textures.empty()) return Keep(d, {Owned(Shrunk(SurfaceOf(d.pixels, w, h), LargestTexture()))}, w);
        d.textures[0].lastUse = pictureCount;
        return d.textures[0].texture;
    }
    // At the very size first, then in steps: what grows is not drawn anew in each frame
    float across = width / float(w), up = height / float(h), largest = LargestScale(float(w), float(h));
    // Stretched 4 times across and once up, it is drawn at 2 instead of 4.
    float needed = std::min(std::max(across, up), std::min(across, up) * 2);    // what is stretched has no detail to lose
    float scale = std::clamp(needed, 0.02f, largest);
    if (!seen) {
        bool isHuge = width > 4 * float(Screen::Width()) && height > 4 * float(Screen::Height());       // it will be shown when the view is another
        if (flows && !isHuge && d.textures.empty()) Order(d.self, int(std::ceil(scale * float(w))), int(std::ceil(scale * float(h))));
        return nullptr;
    }
    // For 200 pixels, any texture of 199 to 251 will do, which lets a size drift a little without
    // a new drawing.
    for (auto& t : d.textures) if (float(t.width) >= scale * float(w) - 1 && float(t.width) <= scale * float(w) * 1.25f + 1) { t.lastUse = pictureCount; return t.texture; }
    auto* last = LeastStretched(d, scale * float(w));      // what stays so is drawn anew, in the background: no frame waits for it
    if (last) {
        // Counts pictures in a row: a gap starts it anew, and several uses in one picture count
        // once. Up to 19 the stretched texture does; from the 20th on a better one is made.
        if (last->lastSmall < pictureCount - 1) last->smallFor = 0;
        if (last->lastSmall != pictureCount) ++last->smallFor;
        last->lastSmall = last->lastUse = pictureCount;
        if (last->smallFor < 20) return last->texture;
    }
    // The steps are quarter powers of two: 1.1 becomes 1.19, still within the 1.25 accepted above.
    // The 0.02 keeps a scale that rounding put just above a step from jumping to the next.
    float step = d.textures.empty() ? scale : std::min(largest, std::exp2(std::ceil(std::log2(scale) * 4 - 0.02f) / 4));
    w = std::max(1, int(std::lround(float(w) * step)));
    h = std::max(1, int(std::lround(float(h) * step)));
    // The stretched one is shown until BeginPicture takes over the ordered one.
    if (last && flows) { Order(d.self, w, h); return last->texture; }
    // Small ones are drawn on the spot, up to one that isn't: what is left out costs a second pass over the whole picture
    const long AtOnce = long(Screen::Width()) * Screen::Height() / 3;
    // Adds up only until the limit is passed. On a screen of 1920 by 1080 that is 691200 pixels;
    // the drawing that passes it and those after it go to the list.
    if (waits && flows && drawnAtOnce <= AtOnce) { auto needed = Svg::Needed(d.svg, w, h); drawnAtOnce += long(needed.width) * needed.height; }
    bool atOnce = !waits || (flows && drawnAtOnce <= AtOnce);
    if (atOnce) return Keep(d, Svg::DrawSparingly(d.svg, w, h), w);
    // The same drawing at the same width is listed once, however often the pass meets it. Null
    // means not yet: the second pass finds it.
    if (std::ranges::none_of(missing, [&](auto& m) { return m.drawn == &d && m.width == w; })) missing.push_back({&d, w, h});
    return nullptr;
}
DESCRIBE(Picture, Asset) {}
