#pragma once
#include "engine/objects/Component.h"
#include "engine/drawing/Picture.h"
#include <map>

namespace Veltrix::Duvorov {
// Sews a blob's body together from tiles, for exactly its cells
class Blob_TextureMaker : public Component {
    DESCRIBED(Blob_TextureMaker)
public:
    int m_XCoeff = 4, m_YCoeff = 4;
    int TileSizeRead = 100;
    void Setup(int x, int y);
    void CreateTexture(int nx, int ny);
    static Picture& CopyTextureIntoTexture(const Picture& from, Picture& to, Vector2 pos);
    static inline std::map<std::string, std::vector<Pixel>> d;         // each tile is read once
};
// Dresses the ribbon that runs along a blob
class Blob_RibbonMaker : public Component {
    DESCRIBED(Blob_RibbonMaker)
public:
    void Setup(int n);
};
}
