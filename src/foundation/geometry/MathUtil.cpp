/*
 * Computes plane geometry in floats, from single points up to polylines, turned rectangles and
 * smooth curves. Larger tests are chains of small ones: a segment crossing is a line crossing
 * followed by sector tests, a polygon is a fan of triangles, and a curve is laid out in the frame
 * of its chord. The free functions share no state. OBB2D does keep some: ComputeOBB sets corners
 * and then axes, and the queries read them.
 */
#include "foundation/geometry/MathUtil.h"
#include "engine/base/Log.h"
#include <algorithm>
#include <limits>

namespace Veltrix::Duvorov {
namespace MathUtil {
float AsPercent(float v) { return Clamp01(v); }
float Within(float v, float low, float high) { return std::min(std::max(v, low), high); }
int Within(int v, int low, int high) { return std::min(std::max(v, low), high); }
float GetAngle(Vector2 a, Vector2 b, bool degrees)
{
    float r = std::atan2(Cross(a, b), Dot(a, b));
    return degrees ? r * (180 / 3.1415927f) : r;
}
float VectorProduct(Vector2 a, Vector2 b) { return Cross(a, b); }
Vector2 ComputeOrtho(Vector2 v) { return {-v.y, v.x}; }
Vector2 ComputePerpendicular(Vector2 v) { return {v.y, -v.x}; }
Vector2 ComputePerpendicular(Vector2 a, Vector2 b) { return {b.y - a.y, -(b.x - a.x)}; }
Vector2 ComputeMiddle(Vector2 a, Vector2 b) { return (a + b) * 0.5f; }
void ComputeMediatrice(Vector2& d1, Vector2& d2, Vector2 a, Vector2 b)
{
    Vector2 m = ComputeMiddle(a, b), h = (b - a) / 2;
    d1 = m + ComputeOrtho(h);
    d2 = m + ComputePerpendicular(h);
}
std::vector<int> GetArrayFromNumber(int n)
{
    // Floor of the logarithm plus one is the digit count: 250 gives 2 + 1 = 3, and the loop fills
    // in 0, 5, 2. Zero has no finite logarithm, hence the lower limit on n.
    std::vector<int> digits(size_t(std::floor(std::log10(float(n)))) + 1);
    float worth = 1;
    for (auto& d : digits) { d = Truncate(float(n) / worth) % 10; worth *= 10; }
    return digits;
}
void MinMaxVector3(const std::vector<Vector3>& points, Vector3& low, Vector3& high)
{
    // Infinite starting bounds let the first point replace them. An empty list keeps them, so low
    // then exceeds high in x and y.
    constexpr float far = std::numeric_limits<float>::infinity();
    low = {far, far, 0};
    high = {-far, -far, 0};
    for (auto p : points) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y), 0};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), 0};
    }
}

// ---- distances and projections ---------------------------------------------------------------------
float DistPntLine(Vector2 p, Vector2 a, Vector2 b) { return std::fabs((p.y - a.y) * (b.x - a.x) - (p.x - a.x) * (b.y - a.y)) / (b - a).Length(); }
float DistPntSegment(Vector2 p, Vector2 a, Vector2 b)
{
    if ((a - b).SquaredLength() < 1e-10f) return Distance(p, a);
    if (Dot(p - a, b - a) < 0 || Dot(p - b, a - b) < 0) return std::min(Distance(p, a), Distance(p, b));
    return DistPntLine(p, a, b);
}
Vector2 PntProjectedOnLine(Vector2 p, Vector2 a, Vector2 b)
{
    if (a.x == b.x && a.y == b.y) Log::Info("Line is defined by two same points in PntProjectedOnLine");
    float d = (b - a).Length();
    // Dividing by d twice gives the fraction of the way from a to b: p {3, 4} on {0, 0} to {10, 0}
    // yields 30 / 10 / 10 = 0.3, so {3, 0}.
    return a + (b - a) * (Dot(p - a, b - a) / d / d);
}
Vector2 PntProjectedOnSegment(Vector2 p, Vector2 a, Vector2 b)
{
    Vector2 foot = PntProjectedOnLine(p, a, b);
    if (Dot(b - a, foot - a) < 0) return a;
    return Dot(a - b, foot - b) < 0 ? b : foot;
}
bool PntIsInsideSegmentSector(Vector2 p, Vector2 a, Vector2 b) { return Dot(p - b, a - b) >= 0 && Dot(p - a, b - a) >= 0; }
bool PntIsInsideHalfLineSector(Vector2 p, Vector2 a, Vector2 b) { return Dot(p - a, b - a) >= 0; }
float GetTriSurface(Vector2 a, Vector2 b, Vector2 c) { return Distance(a, PntProjectedOnSegment(a, b, c)) * Distance(b, c) * 0.5f; }

// ---- crossings ----------------------------------------------------------------------------------------
bool IntersectLineLine(Vector2& dst, Vector2 a1, Vector2 a2, Vector2 b1, Vector2 b2)
{
    Vector2 d1 = a2 - a1, d2 = b2 - b1;
    float cross = d1.y * d2.x - d1.x * d2.y;
    if (std::fabs(cross) < 0.001f) return false;           // depends on the lengths of the segments, on purpose
    // The factor is the position along b1 to b2. For a from {0, 0} to {2, 0} and b from {1, -1} to
    // {1, 1}, cross is -4 and the numerator -2, so dst lies halfway, at {1, 0}.
    dst = b1 + d2 * ((d1.y * (a1.x - b1.x) - d1.x * (a1.y - b1.y)) / cross);
    return true;
}
bool IntersectSegmentLine(Vector2& dst, Vector2 a1, Vector2 a2, Vector2 b1, Vector2 b2) { return IntersectLineLine(dst, a1, a2, b1, b2) && PntIsInsideSegmentSector(dst, a1, a2); }
bool IntersectSegmentSegment(Vector2& dst, Vector2 a1, Vector2 a2, Vector2 b1, Vector2 b2) { return IntersectSegmentLine(dst, a1, a2, b1, b2) && PntIsInsideSegmentSector(dst, b1, b2); }
int IntersectLineCircle(Vector2& d1, Vector2& d2, Vector2 a, Vector2 b, Vector2 centre, float radius)
{
    Vector2 foot = PntProjectedOnLine(centre, a, b);
    float q = (foot - centre).SquaredLength(), r2 = radius * radius;
    if (q > r2) return 0;
    if (q == r2) { d1 = foot; return 1; }
    // Half the chord comes from Pythagoras: radius 5 and a foot 3 from the centre give sqrt(25 -
    // 9) = 4. As u points from a towards b, d1 is the crossing further that way.
    Vector2 u = (b - a) / (b - a).Length() * std::sqrt(r2 - q);
    d1 = foot + u;
    d2 = foot - u;
    return 2;
}
int IntersectCircleCircle(Vector2& d1, Vector2& d2, Vector2 c1, float r1, Vector2 c2, float r2)
{
    float square = (c1 - c2).SquaredLength();
    if (square <= 0.001f) return 0;
    float d = std::sqrt(square);
    if (d > r1 + r2) return 0;
    if (d == r1 + r2) { d1 = c1 + (c2 - c1) * (r1 / d); return 1; }
    if (d + r1 < r2 || d + r2 < r1) return 0;
    // The smaller circle touches the larger from within, so the contact lies beyond its centre,
    // seen from the other centre.
    if (d + r1 == r2) { d1 = c1 - (c2 - c1) * (r1 / d); return 1; }
    if (d + r2 == r1) { d1 = c2 - (c1 - c2) * (r2 / d); return 1; }
    Vector2 e = (c2 - c1) / d;
    // Here a is the signed distance from c1 to the common chord and h is half that chord. Radii of
    // 5 around {0, 0} and {6, 0} give a = 36 / 12 = 3 and h = 4, so the results are {3, -4} and
    // {3, 4}.
    float a = (r1 * r1 - r2 * r2 + square) / (2 * d), h = std::sqrt(r1 * r1 - a * a);
    Vector2 m = c1 + e * a;
    d1 = {m.x + e.y * h, m.y - e.x * h};
    d2 = {m.x - e.y * h, m.y + e.x * h};
    return 2;
}
void CalculTriCercleInscrit(Vector2 a, Vector2 b, Vector2 c, Vector2& centre, float& radius)
{
    float ab = Distance(a, b), bc = Distance(b, c), ac = Distance(a, c);
    // The sum of two unit vectors along the sides points down the bisector of the corner. Scaling
    // by the longer side makes it reach the centre, which the segment test below requires.
    Vector2 q1 = a + ((c - a).Normalized() + (b - a).Normalized()) * std::max(ab, ac);
    Vector2 q3 = c + ((b - c).Normalized() + (a - c).Normalized()) * std::max(bc, ac);
    // Gives centre a defined value for a flat triangle, whose bisectors do not cross; the result
    // of the crossing is not checked.
    centre = {};
    IntersectSegmentSegment(centre, a, q1, c, q3);
    radius = 2 * GetTriSurface(a, b, c) / (ab + bc + ac);
}

// ---- inside and equal ------------------------------------------------------------------------------------
static bool Positive(float v) { return v >= 0; }
bool PntIsInsideAngle(Vector2 p, Vector2 corner, Vector2 v1, Vector2 v2)
{
    Vector2 d = p - corner;
    // Equal signs put p between the arms or in the opposite sector, and the dot product with the
    // way to their middle rules out the latter. v1 and v2 are points on the arms, not directions.
    return Positive(Cross(d, v1 - corner)) == Positive(Cross(v2 - corner, d)) && Dot(d, (v1 + v2) / 2 - corner) >= 0;
}
bool PntIsInsideTriangle(Vector2 p, Vector2 a, Vector2 b, Vector2 c)
{
    float c1 = Cross(p - a, b - a);
    // On the line through a and b, c1 is zero and would make both products below pass, so the
    // segment's extent decides instead.
    if (c1 == 0) return PntIsInsideSegmentSector(p, a, b);
    // Multiplying by c1 compares signs, so the winding of the corners does not matter.
    return c1 * Cross(p - c, a - c) >= 0 && c1 * Cross(p - b, c - b) >= 0;
}
bool PntIsInsideConvexPolygon(Vector2 p, const std::vector<Vector2>& polygon)
{
    // Fans out from polygon[0]: a square is tested as corners 0, 1, 2 and then 0, 2, 3. Fewer than
    // three corners contain nothing. Around a dent the fan would cover ground outside, hence
    // convex outlines.
    for (size_t i = 2; i < polygon.size(); ++i) if (PntIsInsideTriangle(p, polygon[0], polygon[i - 1], polygon[i])) return true;
    return false;
}
bool AreTwoVectorAtSamePlace(Vector2 a1, Vector2 a2, Vector2 b1, Vector2 b2)
{
    using EqualUtil::AreSamePoint;
    return (AreSamePoint(a1, b1) && AreSamePoint(a2, b2)) || (AreSamePoint(a1, b2) && AreSamePoint(a2, b1));
}
bool AreParallel(Vector2 a, Vector2 b, float epsilon)
{
    float r = Repeat(std::fabs(std::atan2(a.y, a.x) - std::atan2(b.y, b.x)), 3.1415927f);
    // The second test catches a difference just under half a turn, such as 3.141, which lies near
    // pi and not near zero.
    return r < epsilon || std::fabs(r - 3.1415927f) < epsilon;
}
bool AreLinesParallel(Vector2 a1, Vector2 a2, Vector2 b1, Vector2 b2, float epsilon)
{
    Vector2 u = (a2 - a1).Normalized(), w = (b1 - b2).Normalized();
    auto small = [&](Vector2 v) { return std::fabs(v.x) < epsilon && std::fabs(v.y) < epsilon; };
    return small(u - w) || small(u + w);
}
// The second call asks whether b2 lies on the line through a1 and a2, by the direction from a1 to
// b2.
bool AreLinesSame(Vector2 a1, Vector2 a2, Vector2 b1, Vector2 b2) { return AreLinesParallel(a1, a2, b1, b2, 0.001f) && AreLinesParallel(a1, a2, a1, b2, 0.001f); }
bool IsSegmentOnCircle(Vector2 centre, float radius, Vector2 a, Vector2 b)
{
    // True for a spoke, not a chord: around {0, 0} with radius 5, the segment from {0, 0} to {3,
    // 4} passes.
    return (EqualUtil::AreSamePoint(centre, a) || EqualUtil::AreSamePoint(centre, b)) && EqualUtil::AreSameLength(Distance(a, b), radius);
}
bool RectIntersectRect(Vector2 c1, Vector2 s1, float a1, Vector2 c2, Vector2 s2, float a2) { return OBB2D(c1, s1.x, s1.y, a1).Overlaps(OBB2D(c2, s2.x, s2.y, a2)); }

// ---- polylines ----------------------------------------------------------------------------------------------
float GetLength(const std::vector<Vector2>& p)
{
    float sum = 0;
    for (size_t i = 1; i < p.size(); ++i) sum += Distance(p[i - 1], p[i]);
    return sum;
}
Vector2 ComputeGravityCenter(const std::vector<Vector2>& p)
{
    Vector2 sum;
    for (auto v : p) sum += v;
    return p.empty() ? sum : sum / float(p.size());
}
Vector2 GetAverage(const std::vector<Vector2>& p, int from, int to)
{
    if (p.empty()) return {};
    // Holds from to an existing index and the exclusive to at least one past it, so one point or
    // more is averaged: with 4 points, 5 and 2 become 3 and 4.
    from = std::clamp(from, 0, int(p.size()) - 1);
    to = std::clamp(to, from + 1, int(p.size()));
    return ComputeGravityCenter({p.begin() + from, p.begin() + to});
}
bool IsASegment(const std::vector<Vector2>& p, int from, int to)
{
    if (to < 0) to = int(p.size());
    if (to < 3 || from + 2 >= to) return true;
    Vector2 reference = p[size_t(from) + 1] - p[size_t(from)];
    // Directions are measured from the first point, not from point to point, against the first
    // step. After {0, 0} and {1, 0}, {2, 0.3} is about 8.5 degrees off and passes, while {2, 0.4}
    // is about 11.3 off and fails.
    for (int i = from + 2; i < to; ++i) if (EqualUtil::UnsignedAngle(reference, p[size_t(i)] - p[size_t(from)]) > 10) return false;
    return true;
}
}

namespace EqualUtil {
float UnsignedAngle(Vector2 a, Vector2 b)
{
    float lengths = std::sqrt(a.SquaredLength() * b.SquaredLength());
    // Rounding can push the quotient slightly beyond 1, where acos yields NaN, hence the clamp.
    // Vectors of almost no length give 0 and so agree with whatever they are compared to.
    return lengths < 1e-15f ? 0 : std::acos(std::clamp(Dot(a, b) / lengths, -1.f, 1.f)) * 57.29578f;
}
bool AreSameDirection(Vector2 a, Vector2 b, float epsilon) { return UnsignedAngle(a, b) * 0.017453292f < epsilon; }
bool AreSameLength(float a, float b, float epsilon) { return std::fabs(a - b) < epsilon; }
bool AreSamePoint(Vector2 a, Vector2 b, float epsilon) { return Distance(a, b) < epsilon; }
}

namespace RectUtil {
bool RectContainsPnt(Rect r, Vector2 p, float grown) { return ExpandRect(r, grown).Contains(p); }
float DistToRect(Rect r, Vector2 p)
{
    auto gap = [](float low, float high, float v) { return v < low ? low - v : v > high ? v - high : 0; };
    return std::max(gap(r.x, r.x + r.width, p.x), gap(r.y, r.y + r.height, p.y));
}
Rect Union(Rect a, Rect b)
{
    float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.x + a.width, b.x + b.width) - x, std::max(a.y + a.height, b.y + b.height) - y};
}
bool RctCrossRct(Rect a, Rect b)
{
    Rect u = Union(a, b);
    // Overlap makes the union shorter than both lengths laid end to end. Widths of 4 at x 0 and 3
    // span 7, less than 8; at 0 and 4 they span 8 and do not cross.
    return u.width < a.width + b.width && u.height < a.height + b.height;
}
Rect ZoomRect(Rect r, float by) { return ZoomRect(r, by, by); }
Rect ZoomRect(Rect r, float w, float h) { return {r.x + (r.width - r.width * w) / 2, r.y + (r.height - r.height * h) / 2, r.width * w, r.height * h}; }
Rect ExpandRect(Rect r, float by) { return {r.x - by, r.y - by, r.width + 2 * by, r.height + 2 * by}; }
Rect SyncRectCenter(Rect r, Vector2 c) { return {c.x - r.width / 2, c.y - r.height / 2, r.width, r.height}; }
Vector2 GetPosFromRect(Rect r) { return {r.x, r.y}; }
Vector2 GetSizeFromRect(Rect r) { return {r.width, r.height}; }
}

// ---- turned rectangles ---------------------------------------------------------------------------------------
void OBB2D::ComputeOBB(Vector2 centre, float w, float h, float angle)
{
    Vector2 x = Vector2{std::cos(angle), std::sin(angle)} * (w / 2), y = Vector2{-std::sin(angle), std::cos(angle)} * (h / 2);
    // The order matters: ComputeAxes takes 0 to 1 as the width and 0 to 3 as the height, and
    // ClosestPoint2 treats neighbours as edges.
    m_ACorners[0] = centre - x - y;
    m_ACorners[1] = centre + x - y;
    m_ACorners[2] = centre + x + y;
    m_ACorners[3] = centre - x + y;
    m_Center = centre;
    ComputeAxes();
}
void OBB2D::ComputeAxes()
{
    m_AAxis[0] = m_ACorners[1] - m_ACorners[0];
    m_AAxis[1] = m_ACorners[3] - m_ACorners[0];
    m_Size[0] = Distance(m_ACorners[0], m_ACorners[1]);
    m_Size[1] = Distance(m_ACorners[1], m_ACorners[2]);
    for (int a = 0; a < 2; ++a) {
        // Dividing by the squared length makes the rectangle 1 long when projected on its own
        // axis, which is why the tests compare with m_Origin + 1. A width of 4 from x 2 gives the
        // axis {0.25, 0} and the range 0.5 to 1.5.
        m_AAxis[a] = m_AAxis[a] / m_AAxis[a].SquaredLength();
        m_Origin[a] = Dot(m_ACorners[0], m_AAxis[a]);
    }
}
bool OBB2D::ContainPnt(Vector2 p) const
{
    for (int a = 0; a < 2; ++a) if (float t = Dot(p, m_AAxis[a]); t < m_Origin[a] || t > m_Origin[a] + 1) return false;
    return true;
}
bool OBB2D::Overlaps_LL(const OBB2D& other) const
{
    for (int a = 0; a < 2; ++a) {
        float low = Dot(other.m_ACorners[0], m_AAxis[a]), high = low;
        for (auto c : other.m_ACorners) { float t = Dot(c, m_AAxis[a]); low = std::min(low, t); high = std::max(high, t); }
        // A gap on one axis is enough to part the boxes; ranges that just meet still overlap.
        if (high < m_Origin[a] || low > m_Origin[a] + 1) return false;
    }
    return true;
}
Vector2 OBB2D::ClosestPoint2(Vector2 p) const
{
    Vector2 best;
    float nearest = std::numeric_limits<float>::max();
    for (int i = 0; i < 4; ++i) {
        Vector2 q = MathUtil::PntProjectedOnSegment(p, m_ACorners[i], m_ACorners[(i + 1) % 4]);
        if (float d = Distance(p, q); d < nearest) { nearest = d; best = q; }
    }
    return best;
}
Bounds OBB2D::GetBounds() const
{
    Bounds b;
    std::vector<Vector3> corners;
    for (auto c : m_ACorners) corners.push_back(WithZ(c, 0));
    MathUtil::MinMaxVector3(corners, b.min, b.max);
    return b;
}

// ---- curves -----------------------------------------------------------------------------------------------------
namespace SplineUtil {
using Points = std::vector<Vector2>;
static float AngleOf(Vector2 v) { return std::atan2(v.y, v.x); }
Points CreateSpline(Vector2 p0, Vector2 v0, Vector2 p1, Vector2 v1, float step)
{
    Points all{p0};
    Vector2 d = p1 - p0, side = MathUtil::ComputeOrtho(d);
    // The end directions become slopes against the chord. n rounds up, so points are at most step
    // apart along the chord: length 10 with step 3 gives n = 4.
    float base = AngleOf(d), t0 = std::tan(AngleOf(v0) - base), t1 = std::tan(AngleOf(v1) - base), n = std::ceil(d.Length() / step);
    for (int k = 0; float(k) < n; ++k) {                   // the first one repeats p0
        // A cubic that is 0 at both ends, with slope t0 at the start and t1 at the end, in chord
        // lengths since side is as long as d. Slopes 1 and -1 reach 0.5 - 0.25 = 0.25 in the
        // middle.
        float u = float(k) / n, h = t0 * u - (2 * t0 + t1) * u * u + (t0 + t1) * u * u * u;
        all.push_back(p0 + d * u + side * h);
    }
    all.push_back(p1);
    return all;
}
Vector2 CalcTangent(Vector2 p0, Vector2 p1, Vector2 p2)
{
    float a = AngleOf(p0 - p1), b = AngleOf(p2 - p1);
    if (std::cos(b - a) <= -4.371139e-8f) return p2 - p0;
    float m = (a + b) / 2;                                 // a corner sharper than a right angle
    return {std::cos(m), std::sin(m)};
}
Points CreateSpline(const Points& p, Vector2 v0, Vector2 vn, float step)
{
    size_t n = p.size();
    if (n <= 1) return p;
    if (n == 2) return CreateSpline(p[0], v0, p[1], vn, step);
    Points all = CreateSpline(p[0], v0, p[1], p[2] - p[0], step);
    for (size_t i = 1; i + 1 < n; ++i) {
        Vector2 arrives = i + 2 < n ? CalcTangent(p[i], p[i + 1], p[i + 2]) : vn;
        auto next = CreateSpline(p[i], CalcTangent(p[i - 1], p[i], p[i + 1]), p[i + 1], arrives, step);
        // next starts with the point that all ends with, so one copy goes.
        all.pop_back();
        all.insert(all.end(), next.begin(), next.end());
    }
    return all;
}
Points CreateSpline(const Points& p, float step)
{
    size_t n = p.size();
    if (n <= 1) return p;
    if (n == 2) return CreateSpline(p[0], p[1] - p[0], p[1], p[1] - p[0], step);
    // Leans the near direction away from the far one by an eighth of their difference: angles 0.4
    // and 0.2 give 3.4 / 8 = 0.425. At the last point the direction looks backwards, which changes
    // nothing, since the curve uses its slope, equal for opposite directions.
    auto direction = [](Vector2 near, Vector2 far) { float a = (9 * AngleOf(near) - AngleOf(far)) / 8; return Vector2{std::cos(a), std::sin(a)}; };
    return CreateSpline(p, direction(p[1] - p[0], p[2] - p[0]), direction(p[n - 2] - p[n - 1], p[n - 3] - p[n - 1]), step);
}
}
}
