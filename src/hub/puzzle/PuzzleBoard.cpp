/*
 * Builds the meshes of the canvas behind a puzzle from a pattern picture, one cell per pixel. Lay
 * stretches the canvas over the whole pattern, then has Repeat put a rim and a place on its opaque
 * cells, and last sets the pegs along the top. The meshes come from AddSheet, which appends one
 * textured rectangle.
 */
#include "hub/puzzle/PuzzleBoard.h"

namespace Veltrix::Duvorov::Core::PreSchool {
static void AddSheet(Mesh& mesh, Rect at, Rect part)
{
    int first = int(mesh.points.size());
    for (int i = 0; i < 4; ++i) {
        float right = float(i / 2), up = float(i % 2);
        mesh.points.push_back({at.x + right * at.width, at.y + up * at.height, 0});
        mesh.pictureAt.push_back({part.x + right * part.width, part.y + up * part.height});
    }
    // The corners run lower left, upper left, lower right, upper right; both triangles turn the
    // same way, so they face the same side.
    for (int corner : {0, 1, 2, 2, 1, 3}) mesh.triangles.push_back(first + corner);
}
// Edge, as many middles as there are cells, edge
struct Strip { float at, size, from, part; };
static std::vector<Strip> StripsOf(int cells, float edge, float whole)
{
    // With an edge of 0.7 the whole is 2.4: the middle cells all repeat the part from 0.29 to
    // 0.71, and the edges take the rest unstretched.
    std::vector<Strip> strips{{-edge, edge, 0, edge / whole}};
    for (int i = 0; i < cells; ++i) strips.push_back({float(i), 1, edge / whole, 1 / whole});
    strips.push_back({float(cells), edge, (edge + 1) / whole, edge / whole});
    return strips;
}
static std::shared_ptr<Mesh> CanvasOf(int width, int height, Vector2 corner, float edge)
{
    auto mesh = std::make_shared<Mesh>();
    for (auto& column : StripsOf(width, edge, 1 + 2 * edge))
        for (auto& row : StripsOf(height, edge, 1 + 2 * edge))
            AddSheet(*mesh, {corner.x + column.at, corner.y + row.at, column.size, row.size}, {column.from, row.from, column.part, row.part});
    return mesh;
}
static void Repeat(const Ref<MeshRenderer>& shown, const Picture& pattern, Vector2 corner)
{
    if (!shown || !shown->material || !shown->material->picture) return;
    auto size = shown->material->picture->WorldSize();
    auto mesh = std::make_shared<Mesh>();
    for (int x = 0; x < pattern.Width(); ++x)
        for (int y = 0; y < pattern.Height(); ++y)
            if (pattern.Get(x, y).a) AddSheet(*mesh, {corner.x + float(x) + (1 - size.x) / 2, corner.y + float(y) + (1 - size.y) / 2, size.x, size.y}, {0, 0, 1, 1});
    shown->mesh = mesh;
}
void PuzzleBoard::Lay(const Picture& pattern, Vector2 corner)
{
    if (m_Canvas) m_Canvas->mesh = CanvasOf(pattern.Width(), pattern.Height(), corner, m_Edge);
    Repeat(m_Rims, pattern, corner);
    Repeat(m_Places, pattern, corner);
    // For a width of 10 the pegs stand 2.8 to either side of the middle.
    float half = float(pattern.Width()) / 2, aside = half * 0.56f, top = corner.y + float(pattern.Height()) + 0.4f;
    for (auto& [peg, x] : {std::pair{m_PegLeft, -aside}, std::pair{m_PegRight, aside}})
        if (peg) peg->SetLocalPosition({corner.x + half + x, top, peg->LocalPosition().z});
}
DESCRIBE(PuzzleBoard, Component) { FIELDS(m_Canvas, m_Rims, m_Places, m_Edge, m_PegLeft, m_PegRight) }
}
