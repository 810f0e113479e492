#pragma once
#include "engine/content/Content.h"
#include "engine/drawing/Renderer.h"

// What is drawn of a level's walls, and the shadows on the ground: one mesh each
namespace Veltrix::Duvorov::Core::Runner {
struct RN_Quads {
    std::vector<Vector3> points;
    std::vector<Colour> colours;
};
// Of both: a mesh from the corners of quads, on a new object that takes the place of the last
class RN_LevelMesh {
public:
    Ref<SceneObject> m_GOMesh;
protected:
    void CreateMesh_LL(const char* prefab, const RN_Quads& quads);
};
class RN_LevelDecor : public RN_LevelMesh {                // a square of cloth for each cell
public:
    void CreateMesh(const std::vector<Vector3>& points, const std::shared_ptr<Picture>& level);
    static RN_Quads CreateArraysOfQuads(const std::vector<Vector3>& points);
private:
    void SetTextureLevel(const Picture& level);
};
class RN_LevelShadow : public RN_LevelMesh {               // the higher something stands, the fainter
public:
    void CreateMesh(const std::vector<Vector3>& points) { CreateMesh_LL("Prefab/DecorShadow", CreateArraysOfQuads(points)); }
    static RN_Quads CreateArraysOfQuads(const std::vector<Vector3>& points);
};
}
