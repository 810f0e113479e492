#pragma once
#include "engine/base/Files.h"
#include "engine/base/Numbers.h"
#include "engine/content/Record.h"
#include <memory>
#include <span>

constexpr float DrawingUnits = 100;                        // of a picture file make one world unit

struct Pixel { uint8_t r = 0, g = 0, b = 0, a = 255; bool operator==(const Pixel&) const = default; };

// An SVG, drawn at the size the screen needs, or a PNG, or one made at run time.
// As data it is read bottom row first, exactly as in the file.
class Picture : public Asset {
public:
    static std::shared_ptr<Picture> Make(int width, int height, Pixel fill = {0, 0, 0, 0});
    static std::shared_ptr<Picture> FromPng(const Bytes& png);          // null if it can't be read
    static std::shared_ptr<Picture> FromFile(const std::filesystem::path& file);
    ~Picture() override;

    int Width() const { return width; }                    // as written in the file, whatever size was drawn
    int Height() const { return height; }
    Vector2 Pivot() const { return pivot; }                // 0 to 1 from the bottom left; an SVG's own point 0 0, else the centre
    Vector2 WorldSize() const { return {width / DrawingUnits, height / DrawingUnits}; }

    Pixel Get(int x, int y) const;
    std::vector<Pixel> Pixels() const;
    void Set(int x, int y, Pixel p);
    void Set(int x, int y, int w, int h, std::span<const Pixel> block);
    void Apply();                                          // makes what was written visible
    Bytes ToPng() const;

    struct Drawn;                                          // the drawing room's own
    std::unique_ptr<Drawn> drawn;
private:
    friend struct PictureCare;
    int width = 0, height = 0;
    Vector2 pivot{0.5f, 0.5f};
};
