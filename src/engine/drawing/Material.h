#pragma once
#include "engine/base/Numbers.h"
#include "Picture.h"
#include "engine/content/Record.h"
#include "engine/base/TextMap.h"

// sprite: picture x colour. tinted: 2 x tint x point colour x picture; its neutral tint is half grey at alpha 0.5.
// wall: each cell from one pixel of the level picture.
enum class Shading { sprite, tinted, wall };

// How a surface is drawn. Several renderers share one until it is written through a renderer (Renderer::OwnMaterial).
class Material : public Asset {
public:
    Shading shading = Shading::sprite;
    std::shared_ptr<Picture> picture;
    Vector2 pictureScale{1, 1};                            // above 1 repeats it
    Vector2 pictureOffset;
    Colour colour;
    Colour tint{0.5f, 0.5f, 0.5f, 0.5f};
    TextMap<float> values;                                 // further ones by name
    std::shared_ptr<Material> CopyOf() const { return std::make_shared<Material>(*this); }
};
