/*
 * Turns a list of points into quads, and the quads into a single mesh on a fresh copy of a prefab.
 * The corners from AddQuad, the picture coordinates and the triangles all rely on one common
 * order.
 */
#include "modes/runner/level/RN_Decor.h"

namespace Veltrix::Duvorov::Core::Runner {
static void AddQuad(RN_Quads& quads, float left, float right, float bottom, float top, float z)
{
    for (Vector3 p : {Vector3{left, bottom, z}, {left, top, z}, {right, top, z}, {right, bottom, z}}) quads.points.push_back(p);
}
void RN_LevelMesh::CreateMesh_LL(const char* prefab, const RN_Quads& quads)
{
    Destroy(m_GOMesh);
    m_GOMesh = Copy(Content::Load<Template>(prefab));
    auto mesh = std::make_shared<Mesh>();
    mesh->points = quads.points;
    mesh->colours = quads.colours;
    for (int i = 0; i < int(quads.points.size()); i += 4) {
        for (Vector2 at : {Vector2{0, 0}, {0, 1}, {1, 1}, {1, 0}}) mesh->pictureAt.push_back(at);
        // Corners go left bottom, left top, right top, right bottom. Both triangles turn the same
        // way, so the quad faces one side; the second quad gets 4, 5, 7 and 5, 6, 7.
        for (int corner : {0, 1, 3, 1, 2, 3}) mesh->triangles.push_back(i + corner);
    }
    m_GOMesh->Get<MeshRenderer>()->mesh = mesh;
}

RN_Quads RN_LevelDecor::CreateArraysOfQuads(const std::vector<Vector3>& points)
{
    constexpr float half = 0.505f;                         // a hair more than a cell: else the sky shines through the joints
    RN_Quads quads;
    for (auto p : points) AddQuad(quads, p.x - half, p.x + half, p.y - half, p.y + half, p.z);
    return quads;
}
void RN_LevelDecor::CreateMesh(const std::vector<Vector3>& points, const std::shared_ptr<Picture>& level)
{
    CreateMesh_LL("Prefab/DecorWall", CreateArraysOfQuads(points));
    // Has to follow CreateMesh_LL, as the values go to the material of the new object.
    if (level) SetTextureLevel(*level);
}
void RN_LevelDecor::SetTextureLevel(const Picture& level)
{
    auto& values = m_GOMesh->Get<MeshRenderer>()->OwnMaterial().values;
    values["_LevelWidth"] = float(level.Width());
    values["_LevelHeight"] = float(level.Height());
}

RN_Quads RN_LevelShadow::CreateArraysOfQuads(const std::vector<Vector3>& points)
{
    constexpr float half = 1.2f, thick = 0.08f * half, ground = 0.5f;
    RN_Quads quads;
    for (auto p : points) {
        AddQuad(quads, p.x - half, p.x + half, ground - thick, ground + thick, p.z + 0.1f);
        // Full at height 0, 0.6 at 4, and 0 outside -0.1 to 9.9. Such a quad stays in the mesh,
        // with its four colours for its four points.
        float alpha = p.y >= -0.1f && p.y <= 9.9f ? std::min(1.0f, 1 - p.y / 10) : 0;
        quads.colours.insert(quads.colours.end(), 4, Colour{1, 1, 1, alpha});
    }
    return quads;
}
}
