/*
 * Turns SVG texts into RGBA pixels and cuts single named elements out of them as drawings of their
 * own. Draw splits the height into bands, and DrawRows renders each by rewriting the view in the
 * svg tag, so a band is a complete small drawing. DrawSparingly first lets Needed look at a tiny
 * sample to find directions in which nothing changes. Part goes through CutOut and then Trimmed,
 * which also draws a sample to find the visible area. The tags are found by plain text search, not
 * by an XML parser.
 */
#include "engine/drawing/Svg.h"
#include "engine/drawing/KeptDrawings.h"
#include <SDL.h>
#include <SDL_image.h>
#include <algorithm>
#include <future>
#include <thread>
#include <vector>

namespace Svg {
static std::string Attribute(const std::string& tag, const std::string& name)
{
    // The space in front keeps "width" from matching inside "stroke-width". The 3 further on
    // stands for that space, the equals sign and the quote.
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
    // Without four numbers the size comes from width and height, where atof reads "100px" as 100.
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
static Strip DrawRows(const std::string& svg, const Box& b, int width, int height, int first, int rows)
{
    // Drawing units per pixel row. For a box 50 high drawn on 100 rows it is 0.5, so 25 rows from
    // row 25 on show 12.5 units, beginning 12.5 below the top.
    float unit = b.height / float(height);
    char view[200];
    std::snprintf(view, sizeof view, " viewBox=\"%.9g %.9g %.9g %.9g\" width=\"%d\" height=\"%d\" preserveAspectRatio=\"none\"", double(b.x), double(b.y + float(first) * unit), double(b.width), double(float(rows) * unit), width, rows);
    auto begin = svg.find("<svg"), end = svg.find('>', begin);
    auto tag = svg.substr(begin, end - begin);             // colours and strokes that it names hold on
    // The old attributes must go before the new ones are added, since XML doesn't allow the same
    // attribute twice in a tag.
    for (auto* name : {"viewBox", "width", "height", "preserveAspectRatio"}) Drop(tag, name);
    auto text = svg.substr(0, begin) + tag + view + svg.substr(end);
    // The text looked up already holds this band's view and size, so bands of one drawing don't
    // get mixed up. Draw comes here from several threads, so KeptDrawings must bear calls at the
    // same time.
    bool keeps = KeptDrawings::Wanted(width, rows);
    if (auto kept = keeps ? KeptDrawings::Find(text, width, rows) : nullptr) return kept;
    // Reads straight from text without a copy, so text must live until the stream is closed.
    auto* in = SDL_RWFromConstMem(text.data(), int(text.size()));
    Strip s(IMG_LoadSizedSVG_RW(in, width, rows), SDL_FreeSurface);
    SDL_RWclose(in);
    // Needed compares whole 32-bit pixels and Trimmed reads the fourth byte as alpha, so both rely
    // on this format.
    if (s && s->format->format != SDL_PIXELFORMAT_RGBA32) s.reset(SDL_ConvertSurfaceFormat(s.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    if (keeps && s && s->w == width && s->h == rows) KeptDrawings::Keep(text, s);
    return s;
}
// Large ones, the backgrounds, on several threads
std::vector<Strip> Draw(const std::string& svg, int width, int height)
{
    auto b = ViewBox(svg);
    // One band for each 100,000 pixels, up to the number of cores and 8 at most: 1024 x 768 gives
    // 7 on eight cores. The inner clamp also covers hardware_concurrency returning 0 for unknown.
    int count = std::clamp(int(long(width) * height / 100'000), 1, std::clamp(int(std::thread::hardware_concurrency()), 1, 8));
    std::vector<std::future<Strip>> later;
    // Each band ends where the next begins, because both use the same rounded division, so no row
    // is lost or drawn twice. The lambdas refer to svg and b, which outlive them as each result is
    // awaited below.
    for (int i = 1; i < count; ++i) later.push_back(std::async(std::launch::async, [&, from = height * i / count, to = height * (i + 1) / count] { return DrawRows(svg, b, width, height, from, to - from); }));
    std::vector<Strip> strips{DrawRows(svg, b, width, height, 0, height / count)};
    for (auto& s : later) strips.push_back(s.get());
    // One failed band spoils the whole: callers get either a complete drawing or an empty list.
    if (std::ranges::count(strips, nullptr)) strips.clear();
    return strips;
}

Size Needed(const std::string& svg, int width, int height)
{
    constexpr int Few = 8, Grid = 64;
    bool mayBe = long(width) * height > 100'000 && svg.find("stroke") == svg.npos;         // lines change their width with the proportions
    // 64 x 64 is far below 100,000 pixels, so the sample is a single strip and sample[0] holds all
    // of it.
    auto sample = mayBe ? Draw(svg, Grid, Grid) : std::vector<Strip>();
    if (sample.empty()) return {width, height};
    auto at = [&](int x, int y) { return static_cast<const uint32_t*>(sample[0]->pixels)[y * Grid + x]; };
    bool across = true, up = true;
    // Compares each pixel with the first of its row and the first of its column. A sky that
    // changes only from top to bottom stays across, and 1920 x 1080 shrinks to 8 x 1080.
    for (int i = 0; i < Grid * Grid; ++i) { across &= at(i % Grid, i / Grid) == at(0, i / Grid); up &= at(i % Grid, i / Grid) == at(i % Grid, 0); }
    return {across ? std::min(width, Few) : width, up ? std::min(height, Few) : height};
}
std::vector<Strip> DrawSparingly(const std::string& svg, int width, int height)
{
    auto size = Needed(svg, width, height);
    return Draw(svg, size.width, size.height);
}

// ---- parts of a drawing -------------------------------------------------------------------------
static std::string CutOut(const std::string& svg, const std::string& part)
{
    auto id = svg.find("id=\"" + part + "\"");
    if (id == svg.npos) return "";
    auto begin = svg.rfind('<', id), end = svg.find('>', id);
    std::string group;
    // An element that isn't a group, or one closed in its own tag, consists of that tag alone.
    if (svg[end - 1] == '/' || svg.compare(begin, 2, "<g") != 0) group = svg.substr(begin, end + 1 - begin);
    else {
        int depth = 0;
        size_t at = begin;
        for (; at < svg.size(); at = svg.find('<', at + 1)) {
            // The group's own tag brings depth to 1, so the loop stops at the end tag that belongs
            // to it and not at that of an inner group.
            if (svg.compare(at, 4, "</g>") == 0 && --depth == 0) break;
            // The letter check tells a group from longer names such as glyph. Groups closed in
            // their own tag have no end tag and must not count.
            if (svg.compare(at, 2, "<g") == 0 && !std::isalpha(uint8_t(svg[at + 2])) && svg[svg.find('>', at) - 1] != '/') ++depth;
        }
        group = svg.substr(begin, at + 4 - begin);
    }
    auto tagEnd = group.find('>');
    // Without its own transform the part lies around its point 0 0. The 12 is the length of the
    // text searched for.
    if (auto t = group.find(" transform=\""); t < tagEnd) group.erase(t, group.find('"', t + 12) + 1 - t);
    // What the groups around it say of colours and strokes holds for it too
    std::vector<std::string> around;
    // Works as a stack: an end tag takes off the innermost group, so what remains at begin are the
    // groups still open there.
    for (size_t at = svg.find('<'); at < begin; at = svg.find('<', at + 1)) {
        if (svg.compare(at, 4, "</g>") == 0) { if (!around.empty()) around.pop_back(); }
        else if (svg.compare(at, 2, "<g") == 0 && !std::isalpha(uint8_t(svg[at + 2]))) { auto tag = svg.substr(at, svg.find('>', at) + 1 - at); if (!tag.ends_with("/>")) around.push_back(tag); }
    }
    std::string before, after;
    for (auto tag : around) {
        // Their colours are wanted, but their transforms would move the part away from its point 0
        // 0.
        Drop(tag, "transform");
        before += tag;
        after += "</g>";
    }
    auto defs = svg.find("<defs>");
    // Gradients and the like are referred to by id, so the definitions have to come along.
    std::string head = defs == svg.npos ? "" : svg.substr(defs, svg.find("</defs>") + 7 - defs);
    auto b = ViewBox(svg);
    // A part may reach to any side of 0 0: a drawing of 100 x 60 gives a view from -100 to 100
    // both ways.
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
    auto strips = Draw(svg, Grid, Grid);
    if (strips.empty()) return svg;
    auto& s = strips[0];
    int left = Grid, right = -1, top = Grid, bottom = -1;
    for (int y = 0; y < s->h; ++y)
        for (int x = 0; x < s->w; ++x)
            if (static_cast<const uint8_t*>(s->pixels)[y * s->pitch + x * 4 + 3]) { left = std::min(left, x); right = std::max(right, x); top = std::min(top, y); bottom = std::max(bottom, y); }
    // Nothing visible was found, so there is no area to trim to.
    if (right < 0) return svg;
    // One step serves both directions, because CutOut makes the view square.
    float step = b.width / Grid;
    char view[96];
    // Leaves a margin of one cell on each side, for edges too faint for the sample. Cells 100 to
    // 149 give a view that starts at cell 99 and is 52 wide.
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
