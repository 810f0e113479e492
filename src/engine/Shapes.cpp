/*
 * Flattens colliders into the world's plane and measures the gap between two of them. Place
 * applies scale, turn and position; GapBetween takes two such results and picks the test that
 * suits the pair. A radius of 0 marks a box throughout.
 */
#include "engine/Shapes.h"
#include "engine/SceneObject.h"

Placed Place(const Collider& c)
{
    auto& o = c.object();
    Placed p;
    Vector3 scale = o.Scale(), at = o.Position();
    float angle = o.Angle();
    Vector2 offset{c.centre.x * scale.x, c.centre.y * scale.y};
    if (angle != 0) {
        // Half and quarter turns get exact axes, free of the rounding of sine and cosine, and so
        // stay upright for the simpler test. The comparison expects angles from 0 to 360.
        bool across = std::fabs(std::fabs(angle - 180) - 90) < 0.01f, over = std::fabs(angle - 180) < 0.01f;
        if (across) { p.right = {0, angle < 180 ? 1.f : -1.f}; p.up = {-p.right.y, 0}; }
        else if (over) { p.right = {-1, 0}; p.up = {0, -1}; }
        else { float a = angle * ToRadians; p.right = {std::cos(a), std::sin(a)}; p.up = {-p.right.y, p.right.x}; p.upright = false; }
        offset = p.right * offset.x + p.up * offset.y;
    }
    p.centre = at.XY() + offset;
    float depth = at.z + c.centre.z * scale.z;
    if (auto* ball = dynamic_cast<const BallCollider*>(&c)) {
        p.radius = ball->radius * std::max({std::fabs(scale.x), std::fabs(scale.y), std::fabs(scale.z)});
        p.half = {p.radius, p.radius};
        p.low = p.centre - p.half; p.high = p.centre + p.half;
        p.near = depth - p.radius; p.far = depth + p.radius;
        return p;
    }
    auto& size = static_cast<const BoxCollider&>(c).size;
    p.half = {std::fabs(size.x * scale.x) / 2, std::fabs(size.y * scale.y) / 2};
    float halfDepth = std::fabs(size.z * scale.z) / 2;
    p.near = depth - halfDepth; p.far = depth + halfDepth;
    // After a quarter turn width and height change places: half extents 1 by 0.5 become 0.5 by 1.
    if (p.upright && p.right.x == 0) std::swap(p.half.x, p.half.y);
    if (p.upright) { p.right = {1, 0}; p.up = {0, 1}; }    // an upright box is the same whichever side is up
    Vector2 reach{std::fabs(p.right.x) * p.half.x + std::fabs(p.up.x) * p.half.y, std::fabs(p.right.y) * p.half.x + std::fabs(p.up.y) * p.half.y};
    p.low = p.centre - reach; p.high = p.centre + reach;
    return p;
}

static float Reach(const Placed& p, Vector2 n) { return p.radius != 0 ? p.radius : std::fabs(Dot(p.right, n)) * p.half.x + std::fabs(Dot(p.up, n)) * p.half.y; }

static Gap BallToBox(const Placed& ball, const Placed& box)
{
    Vector2 d = ball.centre - box.centre;
    float x = Dot(d, box.right), y = Dot(d, box.up);
    Vector2 outside{x - std::clamp(x, -box.half.x, box.half.x), y - std::clamp(y, -box.half.y, box.half.y)};
    if (float l = outside.Length(); l > 1e-6f) return {l - ball.radius, -(box.right * (outside.x / l) + box.up * (outside.y / l))};
    // The centre lies inside the box, so the nearest side is the way out. With half extents 2 and
    // 1, a ball of radius 0.5 at 1.5 0 gives -0.5 - 0.5 = -1.
    float gapX = box.half.x - std::fabs(x), gapY = box.half.y - std::fabs(y);
    Vector2 n = gapX < gapY ? box.right * (x < 0 ? -1.f : 1.f) : box.up * (y < 0 ? -1.f : 1.f);
    return {-std::min(gapX, gapY) - ball.radius, -n};
}
Gap GapBetween(const Placed& a, const Placed& b)
{
    Vector2 d = b.centre - a.centre;
    if (a.radius != 0 && b.radius != 0) { float l = d.Length(); return {l - a.radius - b.radius, l > 1e-6f ? d / l : Vector2{0, 1}}; }
    if (a.radius != 0) return BallToBox(a, b);
    if (b.radius != 0) { Gap g = BallToBox(b, a); return {g.distance, -g.direction}; }
    if (a.upright && b.upright) {
        // The larger value counts: -0.2 and -0.05 give -0.05, the shortest way apart. Boxes apart
        // on both axes get less than their true distance, 4 for gaps of 3 and 4.
        float x = std::fabs(d.x) - a.half.x - b.half.x, y = std::fabs(d.y) - a.half.y - b.half.y;
        return x > y ? Gap{x, {d.x < 0 ? -1.f : 1.f, 0}} : Gap{y, {0, d.y < 0 ? -1.f : 1.f}};
    }
    Gap best{-1e9f, {0, 1}};
    // Two rectangles are apart exactly when one of these four axes shows a gap. The small margin
    // keeps the earlier axis on near ties, so that rounding does not flip the direction.
    for (Vector2 n : {a.right, a.up, b.right, b.up}) {
        float s = Dot(d, n);
        if (s < 0) { n = -n; s = -s; }
        s -= Reach(a, n) + Reach(b, n);
        if (s > best.distance + 1e-5f) best = {s, n};
    }
    return best;
}
