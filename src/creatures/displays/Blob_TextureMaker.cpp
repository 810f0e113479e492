/*
 * Composes one picture for a blob from border and centre tiles and tints it by its number of rows.
 * Setup has CreateTexture paste the tiles and dress the object, then scales the object and passes
 * the column count to a ribbon below the same parent. Pixels read from a tile are shared by all
 * blobs through a static map keyed by path.
 */
#include "creatures/displays/Blob_TextureMaker.h"
#include "creatures/animation/SWF_Animation.h"
#include "engine/content/Content.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/drawing/Renderer.h"

namespace Veltrix::Duvorov {
static void Dress(SceneObject& o, std::shared_ptr<Picture> picture, int digit)
{
    auto material = std::make_shared<Material>();
    material->shading = Shading::tinted;
    material->picture = std::move(picture);
    material->tint = SWF_Ball::getColor(digit);
    if (auto* drawn = o.Get<Renderer>()) drawn->material = material;
}
void Blob_TextureMaker::Setup(int x, int y)
{
    m_XCoeff = x;
    m_YCoeff = y;
    CreateTexture(x, y);
    object().SetLocalScale({(float(x) + 1.35f) * 0.1f, 1, (float(y) + 1.35f) * 0.1f});
    if (auto* ribbon = object().Parent() ? object().Parent()->Below<Blob_RibbonMaker>() : nullptr) ribbon->Setup(x);
}
void Blob_TextureMaker::CreateTexture(int nx, int ny)
{
    auto whole = Picture::Make((nx + 2) * TileSizeRead, (ny + 2) * TileSizeRead);
    // One border cell surrounds the body: for 4 by 3 cells i runs from 0 to 5 and j from 0 to 4,
    // on a picture of 600 by 500 pixels with tiles of 100.
    for (int i = 0; i <= nx + 1; ++i) for (int j = 0; j <= ny + 1; ++j) {
        std::string column = i == 0 ? "Left" : i == nx + 1 ? "Right" : "Center", row = j == 0 ? "Down" : j == ny + 1 ? "Up" : "Center", more;
        if (column == "Center" && row != "Center") more = Format("_{0:00}", Random::Shared().Int(1, 4));
        if (column != "Center" && row == "Center") {       // one tall picture covers the whole side
            if (j != 1) continue;
            // Pasted once, from j = 1 upward, and chosen by height: 3 rows give the ending _03.
            more = Format("_{0:00}", ny);
        }
        if (auto tile = Content::Load<Picture>("Blob/Tile_" + column + "_" + row + more)) CopyTextureIntoTexture(*tile, *whole, {float(i * TileSizeRead), float(j * TileSizeRead)});
    }
    whole->Apply();
    Dress(object(), whole, ny);
}
Picture& Blob_TextureMaker::CopyTextureIntoTexture(const Picture& from, Picture& to, Vector2 pos)
{
    // The lookup itself creates an empty entry, so empty means not read yet.
    auto& pixels = d[from.path];
    if (pixels.empty()) pixels = from.Pixels();
    to.Set(int(pos.x), int(pos.y), from.Width(), from.Height(), pixels);
    return to;
}
void Blob_RibbonMaker::Setup(int n)
{
    Dress(object(), Content::Load<Picture>(Format("Blob/bando{0:00}", n)), n);
    object().SetLocalScale({(float(n) + 2) * 0.1f, 1, 0.3f});
}
DESCRIBE(Blob_TextureMaker, Component) { FIELDS(m_XCoeff, m_YCoeff, TileSizeRead) }
DESCRIBE(Blob_RibbonMaker, Component) {}
}
