/*
 * Works out where sprites, meshes and lines lie in the world and hands them to a Canvas. Sprites
 * and meshes start in their object's own units and go through ToWorld, while a line's ends are
 * world points already. A sprite's bounds and its drawing share SizeOf and PivotOf, so both speak
 * of the same rectangle. The square and the lying surface are single shared meshes, and
 * MeshRenderer::Draw knows them by their pointers.
 */
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Canvas.h"
#include "engine/objects/SceneObject.h"
#include "engine/content/Types.h"

Material& Renderer::OwnMaterial()
{
    // Two holders are normal: own and material of this renderer. A copied renderer makes it four,
    // so the first to write takes a new material and leaves two holders to the other. Code that
    // keeps the pointer elsewhere makes the next call copy again.
    bool isShared = own && own.use_count() > 2;            // a copy of this object shows it too
    if (!own || own != material || isShared) material = own = material ? material->CopyOf() : std::make_shared<Material>();
    return *own;
}

// ---- sprites ----------------------------------------------------------------------------------
static Vector2 SizeOf(const SpriteRenderer& s)
{
    // One side is enough to count as set: {0, 3} is taken as it stands and has no width.
    if (s.size.x != 0 || s.size.y != 0) return s.size;
    if (!s.picture) return {1, 1};
    auto whole = s.picture->WorldSize();
    return {whole.x * s.part.width, whole.y * s.part.height};
}
// The picture's own point fits only the whole picture, so a cut part without a pivot takes its
// centre.
static Vector2 PivotOf(const SpriteRenderer& s) { return s.pivot ? *s.pivot : s.picture && s.part == Rect{0, 0, 1, 1} ? s.picture->Pivot() : Vector2{0.5f, 0.5f}; }
static Bounds Around(const SceneObject& o, std::initializer_list<Vector3> points)
{
    // Starts from a real point, because a box begun at 0 0 0 would pull the world's origin into
    // the bounds. The list must not be empty.
    Vector3 first = o.ToWorld(*points.begin());
    Bounds b{first, first};
    for (auto p : points) b.Include(o.ToWorld(p));
    return b;
}
Bounds SpriteRenderer::WorldBounds() const
{
    Vector2 s = SizeOf(*this), p = PivotOf(*this);
    // With a width of 2 and a pivot of 0.25 the sprite reaches from -0.5 to 1.5.
    float l = -p.x * s.x, r = l + s.x, b = -p.y * s.y, t = b + s.y;
    return Around(object(), {{l, b, 0}, {r, b, 0}, {r, t, 0}, {l, t, 0}});
}
void SpriteRenderer::Draw(Canvas& canvas)
{
    // A material's picture replaces the sprite's, but size and pivot still come from the sprite's
    // own.
    auto shown = material && material->picture ? material->picture : picture;
    if (shown) canvas.Draw(object(), *shown, SizeOf(*this), PivotOf(*this), part, colour, material.get(), flipX, flipY);
}

// ---- meshes ------------------------------------------------------------------------------------
static std::shared_ptr<Mesh> Sheet(Vector3 right, Vector3 up)
{
    auto m = std::make_shared<Mesh>();
    m->points = {-right - up, right - up, right + up, up - right};
    m->pictureAt = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    m->triangles = {0, 1, 2, 0, 2, 3};
    return m;
}
// One mesh for all callers: a change to its points would show in each renderer that uses it.
std::shared_ptr<Mesh> Mesh::Square() { static const auto m = Sheet({0.5f, 0, 0}, {0, 0.5f, 0}); return m; }
std::shared_ptr<Mesh> Mesh::LyingSurface() { static const auto m = Sheet({5, 0, 0}, {0, 0, 5}); return m; }
void MeshRenderer::Created()
{
    if (shape == "square" || shape == "cube") mesh = Mesh::Square();       // a cube is drawn as its front
    else if (shape == "surface") mesh = Mesh::LyingSurface();
}
Bounds MeshRenderer::WorldBounds() const
{
    auto at = object().Position();
    if (!mesh || mesh->points.empty()) return {at, at};
    Bounds b{object().ToWorld(mesh->points[0]), object().ToWorld(mesh->points[0])};
    for (auto p : mesh->points) b.Include(object().ToWorld(p));
    // The mesh is flat, so the depth comes from the scale: 4 in z adds 2 in front and 2 behind.
    if (shape == "cube") { float deep = std::fabs(object().Scale().z) / 2; b.min.z -= deep; b.max.z += deep; }
    return b;
}
// Sheets side by side form walls: both must find the same pixel for the edge they share. Edges on half pixels are
// common, so it is not the half that decides.
static float WholePixel(float v) { return std::floor(v + 0.47f); }
void MeshRenderer::Draw(Canvas& canvas)
{
    if (!mesh) return;
    if (auto& p = mesh->points; material && material->picture && (mesh == Mesh::Square() || mesh == Mesh::LyingSurface())) {
        Vector2 c[4];
        // Counts down from 3, so that the corners run upper left, upper right, lower right, lower
        // left.
        for (int i = 0; i < 4; ++i) c[i] = canvas.ToPixels(object().ToWorld(p[size_t(3 - i)]));
        // Snaps only a sheet with a level top and a plumb left edge, since rounding would distort
        // a turned one. 2.499 and 2.501 both become 2.
        if (std::fabs(c[0].y - c[1].y) < 0.01f && std::fabs(c[0].x - c[3].x) < 0.01f) for (auto& v : c) v = {WholePixel(v.x), WholePixel(v.y)};
        return canvas.Sheet(*material->picture, c, {}, material.get());
    }
    // Keeps its memory from one mesh to the next, so meshes must not be drawn on two threads at
    // once.
    static std::vector<Corner> corners;
    corners.clear();
    auto right = object().Right();
    // The product is near 0 only if the object's right runs along x or y.
    bool upright = material && material->picture && std::fabs(right.x * right.y) < 1e-4f;
    for (size_t i = 0; i < mesh->points.size(); ++i) {
        Corner c{canvas.ToPixels(object().ToWorld(mesh->points[i])), {}, {}};
        if (upright) c.at = {WholePixel(c.at.x), WholePixel(c.at.y)};
        if (i < mesh->colours.size()) c.colour = mesh->colours[i];
        // Meshes count picture rows from the bottom, corners from the top: 0.25 becomes 0.75.
        if (i < mesh->pictureAt.size()) c.picture = {mesh->pictureAt[i].x, 1 - mesh->pictureAt[i].y};
        corners.push_back(c);
    }
    canvas.Triangles(material ? material->picture.get() : nullptr, corners, mesh->triangles, material.get());
}

// ---- lines ----------------------------------------------------------------------------------------
Bounds LineRenderer::WorldBounds() const
{
    Bounds b{from, from};
    b.Include(to);
    return b;
}
void LineRenderer::Draw(Canvas& canvas) { canvas.Line(canvas.ToPixels(from), canvas.ToPixels(to), colour, width * canvas.pixelsPerUnit); }

DESCRIBE(Rect) { FIELDS(x, y, width, height) }
DESCRIBE(Material, Asset) { FIELDS(shading, picture, pictureScale, pictureOffset, colour, tint, values) }
DESCRIBE(Mesh, Asset) { FIELDS(points, colours, pictureAt, triangles) }
DESCRIBE(Renderer, Component) { FIELDS(material) }
DESCRIBE(SpriteRenderer, Renderer) { FIELDS(picture, part, pivot, colour, flipX, flipY, size) }
DESCRIBE(MeshRenderer, Renderer) { FIELDS(mesh, shape) }
DESCRIBE(LineRenderer, Renderer) { FIELDS(from, to, width, colour) }
