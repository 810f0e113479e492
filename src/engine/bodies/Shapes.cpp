/*
 * Turns a collider's local box or ball into a flat Placed in world coordinates, then measures gaps
 * and ray entries on such shapes. Both Place functions take their axes from AxesOf, start with
 * PlaceCentre and then add depth and hull, on which the later tests rely. A radius other than 0
 * marks a ball and selects its branch in each test. Nothing is kept between calls.
 */
#include "engine/bodies/Shapes.h"
#include "engine/objects/SceneObject.h"

// ---- places -------------------------------------------------------------------------------------
namespace {
struct FlatAxes { Vector2 x, y; float depth; };            // of one local unit, scaled
FlatAxes AxesOf(const SceneObject& o)
{
    Vector3 x = o.StretchToWorld({1, 0, 0}), y = o.StretchToWorld({0, 1, 0}), z = o.StretchToWorld({0, 0, 1});
    // Squares are compared to spare the roots: an axis counts as flat while its z part is at most
    // a ten-thousandth of its length, so 0.0002 for an axis of length 2.
    if (x.z * x.z <= 1e-8f * x.SquaredLength() && y.z * y.z <= 1e-8f * y.SquaredLength()) return {x.XY(), y.XY(), z.z};
    Vector3 scale = o.Scale();                             // tilted panels stay as wide and high as they were
    float a = o.Angle() * ToRadians, c = std::cos(a), s = std::sin(a);
    return {Vector2{c, s} * scale.x, Vector2{-s, c} * scale.y, scale.z};
}
Placed PlaceCentre(const SceneObject& o, const FlatAxes& axes, Vector3 centre)
{
    Placed p;
    Vector3 at = o.ToWorld({});
    p.centre = at.XY() + axes.x * centre.x + axes.y * centre.y;
    // Near and far start out equal; AddDepth then widens them to both sides.
    p.near = p.far = at.z + centre.z * axes.depth;
    return p;
}
void AddDepth(Placed& p, float half) { p.near -= half; p.far += half; }
void AddHull(Placed& p, Vector2 reach) { p.low = p.centre - reach; p.high = p.centre + reach; }
}

Placed PlaceBox(const SceneObject& o, Vector3 centre, Vector3 size)
{
    auto axes = AxesOf(o);
    Placed p = PlaceCentre(o, axes, centre);
    AddDepth(p, std::fabs(size.z * axes.depth) / 2);
    float width = axes.x.Length(), height = axes.y.Length();
    p.half = {std::fabs(size.x) * width / 2, std::fabs(size.y) * height / 2};
    // A box without width still needs a direction, so it takes the height axis turned a quarter
    // clockwise, and world x if both are zero. This also avoids dividing by zero.
    Vector2 right = width > 0 ? axes.x / width : height > 0 ? Vector2{axes.y.y, -axes.y.x} / height : Vector2{1, 0};
    // Half extents of 2 and 0.5 become 0.5 and 2 here, and the default axes stay. The limit of
    // 2e-4 is about a hundredth of a degree.
    if (std::fabs(right.x) < 2e-4f) std::swap(p.half.x, p.half.y);         // lies on its side, which is upright too
    else if (std::fabs(right.y) >= 2e-4f) {
        p.right = right;
        p.up = {-right.y, right.x};
        p.upright = false;
    }
    // The hull must hold the turned corners: half extents of 1 and 1 at 45 degrees reach about
    // 1.41 both ways.
    AddHull(p, {std::fabs(p.right.x) * p.half.x + std::fabs(p.up.x) * p.half.y, std::fabs(p.right.y) * p.half.x + std::fabs(p.up.y) * p.half.y});
    return p;
}
Placed PlaceBall(const SceneObject& o, Vector3 centre, float radius)
{
    auto axes = AxesOf(o);
    Placed p = PlaceCentre(o, axes, centre);
    // A ball stays round under uneven scale by taking the largest one: radius 0.5 scaled by 1, 2
    // and 1 becomes 1.
    p.radius = std::fabs(radius) * std::max({axes.x.Length(), axes.y.Length(), std::fabs(axes.depth)});
    p.half = {p.radius, p.radius};
    AddDepth(p, p.radius);
    AddHull(p, p.half);
    return p;
}

bool Placed::ContainsFlat(Vector2 at) const
{
    // For an upright box the hull is the box itself, so this is the whole test; for the others it
    // is a cheap first refusal. Edges count as inside.
    if (at.x < low.x || at.x > high.x || at.y < low.y || at.y > high.y) return false;
    Vector2 d = at - centre;
    if (IsBall()) return d.SquaredLength() <= radius * radius;
    return upright || (std::fabs(Dot(d, right)) <= half.x && std::fabs(Dot(d, up)) <= half.y);
}
bool Placed::Contains(Vector3 at) const
{
    if (at.z < near || at.z > far || !ContainsFlat(at.XY())) return false;
    // The flat test only knows the ball's widest circle, so the distance is measured again with
    // depth. The middle of near and far is the ball's own z.
    return !IsBall() || (at - WithZ(centre, (near + far) / 2)).SquaredLength() <= radius * radius;
}

// ---- gaps ---------------------------------------------------------------------------------------
float Reach(const Placed& p, Vector2 n) { return p.IsBall() ? p.radius : std::fabs(Dot(p.right, n)) * p.half.x + std::fabs(Dot(p.up, n)) * p.half.y; }

static Gap BallToBox(const Placed& ball, const Placed& box)
{
    Vector2 d = ball.centre - box.centre;
    float x = Dot(d, box.right), y = Dot(d, box.up);
    // What remains of the ball's centre beyond the box, in the box's axes. With half extents 2 and
    // 1 and the centre at (5, 0) that is (3, 0); a radius of 1 leaves a gap of 2, with the
    // direction pointing back to the box.
    Vector2 outside{x - std::clamp(x, -box.half.x, box.half.x), y - std::clamp(y, -box.half.y, box.half.y)};
    if (float l = outside.Length(); l > 1e-6f) return {l - ball.radius, -(box.right * (outside.x / l) + box.up * (outside.y / l))};
    // The centre lies in the box, so the nearest face counts. At (1.5, 0) in half extents 2 and 1
    // the right face is 0.5 away, and the distance is -0.5 less the radius.
    float gapX = box.half.x - std::fabs(x), gapY = box.half.y - std::fabs(y);
    Vector2 n = gapX < gapY ? box.right * (x < 0 ? -1.f : 1.f) : box.up * (y < 0 ? -1.f : 1.f);
    return {-std::min(gapX, gapY) - ball.radius, -n};
}
Gap GapBetween(const Placed& a, const Placed& b)
{
    Vector2 d = b.centre - a.centre;
    // Balls on the same centre have no direction between them; up stands in for it.
    if (a.IsBall() && b.IsBall()) { float l = d.Length(); return {l - a.radius - b.radius, l > 1e-6f ? d / l : Vector2{0, 1}}; }
    if (a.IsBall()) return BallToBox(a, b);
    // BallToBox points from the ball to the box, so the direction is turned round when the box
    // comes first.
    if (b.IsBall()) { Gap g = BallToBox(b, a); return {g.distance, -g.direction}; }
    if (a.upright && b.upright) {
        // The larger gap decides, since being apart on one axis is enough. Centres 3 and 1 apart
        // with half extents of 1 give 1 and -1, so a gap of 1 along x. When both are negative it
        // is the shallower overlap.
        float x = std::fabs(d.x) - a.half.x - b.half.x, y = std::fabs(d.y) - a.half.y - b.half.y;
        return x > y ? Gap{x, {d.x < 0 ? -1.f : 1.f, 0}} : Gap{y, {0, d.y < 0 ? -1.f : 1.f}};
    }
    // Boxes at an angle are measured along the axes of both, and the largest gap is kept. A later
    // axis must win by more than 1e-5, so rounding does not make the direction jump between near
    // ties.
    Gap best{-1e9f, {0, 1}};
    for (Vector2 n : {a.right, a.up, b.right, b.up}) {
        float s = Dot(d, n);
        if (s < 0) { n = -n; s = -s; }
        s -= Reach(a, n) + Reach(b, n);
        if (s > best.distance + 1e-5f) best = {s, n};
    }
    return best;
}

// ---- rays ---------------------------------------------------------------------------------------
std::optional<Entry> EnterAlongZ(const Placed& p, Vector3 from, bool towardsViewer)
{
    if (!p.ContainsFlat(from.XY())) return std::nullopt;
    float way = towardsViewer ? -1 : 1, middle = (p.near + p.far) / 2, half = (p.far - p.near) / 2;
    Vector2 d = from.XY() - p.centre;
    // Half the ball's depth at this very spot: with radius 5 and a ray 3 off the centre it is 4.
    if (p.IsBall()) half = std::sqrt(std::max(0.f, half * half - d.SquaredLength()));
    float distance = (middle - from.z) * way - half;
    if (distance < 0) return std::nullopt;                 // behind, or the start lies inside
    return Entry{distance, p.IsBall() ? WithZ(d, -half * way) / p.radius : Vector3{0, 0, -way}};
}
static std::optional<Entry> EnterBall(const Placed& p, Vector3 from, Vector2 direction)
{
    Vector2 d = from.XY() - p.centre;
    float depth = from.z - (p.near + p.far) / 2, outside = d.SquaredLength() + depth * depth - p.radius * p.radius;
    // This form of the equation needs a direction of length 1. Starting 5 before the centre of a
    // ball of radius 1, b is -5, outside 24 and root 1, so the ray enters at 4. A positive b means
    // it is heading away.
    float b = Dot(d, direction), root = b * b - outside;
    if (outside <= 0 || b > 0 || root < 0) return std::nullopt;
    float t = -b - std::sqrt(root);
    return Entry{t, WithZ(d + direction * t, depth).Normalized()};
}
static std::optional<Entry> EnterBox(const Placed& p, Vector3 from, Vector2 direction)
{
    Vector2 d = from.XY() - p.centre, normal;
    float in = -1e9f, out = 1e9f;
    struct { Vector2 axis; float half; } const slabs[] = {{p.right, p.half.x}, {p.up, p.half.y}};
    // The ray is inside the box once it has entered both slabs and left neither, hence the latest
    // entry and the earliest exit. The latest entry also names the face.
    for (auto [axis, half] : slabs) {
        float at = Dot(d, axis), speed = Dot(direction, axis);
        // A ray along a slab never crosses its faces: it misses when it runs beside the slab, and
        // otherwise the slab sets no limit.
        if (std::fabs(speed) < 1e-9f) { if (std::fabs(at) > half) return std::nullopt; continue; }
        float way = speed > 0 ? 1 : -1, enters = (-half * way - at) / speed;
        if (enters > in) { in = enters; normal = axis * -way; }
        out = std::min(out, (half * way - at) / speed);
    }
    if (in > out || in < 0) return std::nullopt;
    return Entry{in, WithZ(normal, 0)};
}
std::optional<Entry> EnterInPlane(const Placed& p, Vector3 from, Vector2 direction)
{
    // The ray keeps its z, so one look at the depth range settles that axis.
    if (from.z < p.near || from.z > p.far) return std::nullopt;
    return p.IsBall() ? EnterBall(p, from, direction) : EnterBox(p, from, direction);
}
