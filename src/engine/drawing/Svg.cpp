#include "engine/drawing/Svg.h"
#include "engine/drawing/KeptDrawings.h"
#include <SDL.h>
#include <SDL_image.h>
#include <algorithm>
#include <cstring>
#include <future>
#include <thread>
#include <vector>

namespace Svg {
static std::string Attribute(const std::string& tag, const std::string& name)
{
    auto at = tag.find(" " + name + "=\"");
    if (at == tag.npos) return "";
    at += name.size() + 3;
    return tag.substr(at, tag.find('"', at) - at);
}
Box ViewBox(const std::string& svg)
{
    auto at = svg.find("<svg");
    if (at == svg.npos) return {};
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
static void Drop(std::string& tag, const std::string& name)
{
    if (auto at = tag.find(" " + name + "=\""); at != tag.npos) tag.erase(at, tag.find('"', at + name.size() + 3) + 1 - at);
}
// Some rows of a drawing that is stretched to exactly this size. Keeping its proportions would leave the last row or
// column half clear, and tiles would show hairlines.
static SDL_Surface* DrawRows(const std::string& svg, const Box& b, int width, int height, int first, int rows)
{
    float unit = b.height / float(height);
    char view[200];
    std::snprintf(view, sizeof view, " viewBox=\"%.9g %.9g %.9g %.9g\" width=\"%d\" height=\"%d\" preserveAspectRatio=\"none\"", double(b.x), double(b.y + float(first) * unit), double(b.width), double(float(rows) * unit), width, rows);
    auto begin = svg.find("<svg"), end = svg.find('>', begin);
    auto tag = svg.substr(begin, end - begin);             // colours and strokes that it names hold on
    for (auto* name : {"viewBox", "width", "height", "preserveAspectRatio"}) Drop(tag, name);
    auto text = svg.substr(0, begin) + tag + view + svg.substr(end);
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

SDL_Surface* Draw(const std::string& svg, int width, int height)
{
    if (!KeptDrawings::Wanted(width, height)) return DrawAnew(svg, width, height);
    if (auto* s = KeptDrawings::Find(svg, width, height)) return s;
    auto* s = DrawAnew(svg, width, height);
    if (s && s->w == width && s->h == height) KeptDrawings::Keep(svg, *s);
    return s;
}

// ---- parts of a drawing -------------------------------------------------------------------------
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
        Drop(tag, "transform");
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
    auto* s = Draw(svg, Grid, Grid);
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
std::string Part(const std::string& svg, const std::string& name)
{
    auto part = CutOut(svg, name);
    return part.empty() ? part : Trimmed(part);
}
}
