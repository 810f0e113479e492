/*
 * Finds the straight lines, curves and loops in a stroke and tells how lines lie to each other, so
 * that a drawing can be compared with a model. FindLines and FindCurves walk along the stroke and
 * keep a find only if it ends further on than the last one, so finds may overlap but none lies
 * within an earlier one. FindAllLoop instead cuts each loop out and searches the rest again. Loops
 * and relations read m_DistSame and m_DistNear, so SetDistEquality has to be called before them.
 */
#include "handwriting/recogniser/KoStroke.h"
#include "foundation/geometry/MathUtil.h"
#include <limits>

namespace Veltrix::Duvorov {
using EqualUtil::UnsignedAngle;
// In radians, 360 and 270 degrees.
constexpr float WholeTurn = 6.2831855f, ThreeQuarters = 4.712389f;

// ---- lines -----------------------------------------------------------------------------------------------
float KoStrokeLine::CompareAngle(const KoStrokeLine& o) const { return std::min(UnsignedAngle(P2 - P1, o.P2 - o.P1), UnsignedAngle(P2 - P1, o.P1 - o.P2)); }
bool KoStrokeLine::IsVertical() const { return std::fabs(P1.x - P2.x) < 1e-5f; }
bool KoStrokeLine::IsHorizontal() const { return std::fabs(P1.y - P2.y) < 1e-5f; }

// Tries the furthest end first and comes back towards the start, so the first straight stretch is
// the longest. At least one point has to lie between the ends.
std::optional<KoStrokeLine> KoStrokeLine::FindLine(const Points& p, int start, float threshold, int beyond)
{
    Vector2 a = p[size_t(start)];
    int bend = start + 1;                                  // the point that stood out last time mostly does so again
    for (int end = int(p.size()) - 1; end >= std::max(start + 2, beyond + 1); --end) {
        Vector2 b = p[size_t(end)];
        if (Distance(a, b) <= threshold) continue;
        // The tolerance grows with the least length: with a threshold of 0.5 a point may lie up to
        // 0.05 off the line.
        auto standsOut = [&](int j) { return MathUtil::DistPntLine(p[size_t(j)], a, b) > threshold / 10; };
        // Only a shortcut: the full scan below would find the same point. Once end has come back
        // to bend, that point is no longer between the ends and must not be tested.
        if (bend < end && standsOut(bend)) continue;
        int j = start + 1;
        while (j < end && !standsOut(j)) ++j;
        if (j == end) return KoStrokeLine(a, b, start, end);
        bend = j;
    }
    return {};
}
std::vector<KoStrokeLine> KoStrokeLine::FindLines(const Points& p, float threshold)
{
    std::vector<KoStrokeLine> all;                         // each reaches further than those before
    // After a line over the points 0 to 6, a start at 1 only tries ends from 7 on. A stroke of two
    // points gives no line.
    for (int s = 0; s + 2 < int(p.size()); ++s)
        if (auto line = FindLine(p, s, threshold, all.empty() ? -1 : all.back().ID2)) all.push_back(*line);
    return all;
}

// ---- curves ------------------------------------------------------------------------------------------------
KoStrokeCurve::KoStrokeCurve(float x, float y, float from, float to) : m_Center{x, y}, m_AlphaMin(from * 0.017453292f), m_AlphaMax(to * 0.017453292f) {}
float KoStrokeCurve::GetLength() const { return MathUtil::GetLength(LP); }
float KoStrokeCurve::CurvValue(Vector2 a, Vector2 b, Vector2 c) { return Cross(b - a, c - b); }
// Adds the two directions as unit vectors, so 170 and -170 degrees give 180 and not 0. It is the
// middle of the shorter way round; for opposite angles the sum nearly vanishes and the result
// means little.
float KoStrokeCurve::MiddleAngle(float a, float b) { return std::atan2(std::sin(a) + std::sin(b), std::cos(a) + std::cos(b)); }
// Also measures across the jump at half a turn: 3 and -3 are 0.28 apart, not 6. The angles may
// differ by up to a whole turn.
float KoStrokeCurve::Dist2Angles(float a, float b) { return std::min({std::fabs(a - b), std::fabs(a + WholeTurn - b), std::fabs(a - b - WholeTurn)}); }
static bool Between(float angle, float from, float to)
{
    // Directions from atan2 end at half a turn, but a model's range may go beyond: -120 degrees
    // lies between 90 and 270 because 240 does. The limits themselves are outside.
    for (float a : {angle, angle + WholeTurn, angle - WholeTurn}) if (a > from && a < to) return true;
    return false;
}
// Weighs each segment's middle by its length, so points crowded where the finger went slowly don't
// pull the centre towards them. The radius is the root of the mean square over the points.
void KoStrokeCurve::ComputeCenter()
{
    Vector2 sum;
    float length = 0, squares = 0;
    for (size_t i = 1; i < LP.size(); ++i) {
        float l = Distance(LP[i - 1], LP[i]);
        sum += (LP[i - 1] + LP[i]) / 2 * l;
        length += l;
    }
    m_Center = sum / length;
    for (auto p : LP) squares += (p - m_Center).SquaredLength();
    m_Radius = std::sqrt(squares / float(LP.size()));
}
// Needs m_Center, so ComputeCenter has to run first. With fewer than three points there is no turn
// to read and the fields stay as they are.
void KoStrokeCurve::ComputeAlphaMinMax()
{
    if (LP.size() < 3) return;
    auto direction = [&](Vector2 p) { return std::atan2(p.y - m_Center.y, p.x - m_Center.x); };
    m_Orientation = CurvValue(LP[0], LP[1], LP[2]);
    m_AlphaMin = direction(LP.front());
    m_AlphaMax = direction(LP.back());
    // Makes the range run counter-clockwise whichever way the curve was drawn: an arc from 0 to 90
    // degrees and the same arc drawn back both give 0 and 90.
    if (m_Orientation < 0) std::swap(m_AlphaMin, m_AlphaMax);
    m_CompleteTurn = false;
    for (size_t i = 3; i + 2 < LP.size(); ++i) {
        Vector2 d = LP[i] - LP[i - 1];
        if (!Between(std::atan2(d.x, -d.y), m_AlphaMin, m_AlphaMax)) m_CompleteTurn = true;
    }
}
float KoStrokeCurve::IsValidCompleteLoop() const { return m_CompleteTurn || m_AlphaMax - m_AlphaMin > ThreeQuarters ? 1 : 0; }
float KoStrokeCurve::IsValidForModel(const KoStrokeCurve& model) const
{
    // A model range of about 358 degrees or more asks for a closed shape, for which the side it
    // opens to has no meaning.
    if (model.m_AlphaMax - model.m_AlphaMin >= 6.2517695f) return IsValidCompleteLoop();
    if (Dist2Angles(m_AlphaMin, m_AlphaMax) > 2.8274333f) return 0;             // ends nearly opposite: it opens to no side
    // With a model from 90 to 270 degrees, ends at 120 and 210 have their middle at 165 and fit,
    // while ends at 0 and 80 have it at 40 and don't.
    return Between(MiddleAngle(m_AlphaMin, m_AlphaMax), model.m_AlphaMin, model.m_AlphaMax) ? 1 : 0;
}
// Index of the last point that still turns as the first three do
static int EndOfTurn(const Points& p, int start)
{
    auto turn = [&](int i) { return KoStrokeCurve::CurvValue(p[size_t(i)], p[size_t(i) + 1], p[size_t(i) + 2]); };
    // The first three points are taken for granted, so callers make sure that they exist. Three
    // points in line give a product of 0, which ends the turn just as a change of side does.
    int last = start + 2;
    while (last + 1 < int(p.size()) && turn(start) * turn(last - 1) > 0) ++last;
    return last;
}
std::optional<KoStrokeCurve> KoStrokeCurve::FindCurve(const Points& p, int start)
{
    if (start + 3 >= int(p.size())) return {};
    int last = EndOfTurn(p, start);
    // Any three points that aren't in line turn some way, so it takes a fourth to show a curve.
    if (last < start + 3) return {};
    KoStrokeCurve curve(Points(p.begin() + start, p.begin() + last + 1));
    curve.ID1 = start;
    curve.ID2 = last;
    curve.ComputeCenter();
    curve.ComputeAlphaMinMax();
    return curve;
}
std::vector<KoStrokeCurve> KoStrokeCurve::FindCurves(const Points& p)
{
    std::vector<KoStrokeCurve> all;
    // After a curve over the points 0 to 7, the starts 1 to 5 end at 7 too and are skipped. A
    // start at 6 reaches 8, so the next curve may share the segment from 6 to 7.
    for (int s = 0; s + 3 < int(p.size()); ++s)
        if (all.empty() || EndOfTurn(p, s) > all.back().ID2)
            if (auto curve = FindCurve(p, s)) all.push_back(std::move(*curve));
    return all;
}

// ---- loops -------------------------------------------------------------------------------------------------
float KoStrokeLoop::GetLength() const { return MathUtil::GetLength(LP); }
void KoStrokeLoop::ComputeCenter()
{
    m_Center = {};
    for (auto p : LP) m_Center += p;
    m_Center = m_Center / float(LP.size());
    m_Radius = 0;
    for (auto p : LP) m_Radius += (p - m_Center).SquaredLength();
    m_Radius /= float(LP.size());
}
std::vector<KoStrokeLoop> KoStrokeLoop::FindAllLoop(const Points& stroke)
{
    std::vector<KoStrokeLoop> all;
    Points rest = stroke;
    // Comes to an end because every cut leaves fewer points in rest. Crossings go first; an end
    // that merely comes near the stroke counts only when no crossing is left.
    while (true) {
        auto cut = FindOneCrossing(rest);
        if (cut.empty()) cut = FindOneEndLoop(rest, true);
        if (cut.empty()) cut = FindOneEndLoop(rest, false);
        if (cut.empty()) break;
        all.emplace_back(std::move(cut[0]));
        rest = std::move(cut[1]);
    }
    for (auto& loop : all) loop.ComputeCenter();
    return all;
}
// Measures the width in four directions, 45 degrees apart, over the points from `from` up to but
// not including `to`. A sliver 2 long and 0.1 wide fails where near is 0.4, and so does an empty
// range.
bool KoStrokeLoop::LoopIsBigEnough(const Points& p, int from, int to)
{
    for (int quarter = 0; quarter < 4; ++quarter) {
        Vector2 direction{std::cos(float(quarter) * Pi / 4), std::sin(float(quarter) * Pi / 4)};
        float low = std::numeric_limits<float>::max(), high = -low;
        for (int i = from; i < to; ++i) {
            float along = Dot(direction, p[size_t(i)]);
            low = std::min(low, along);
            high = std::max(high, along);
        }
        if (!(high - low >= KoRecoRelationFunc::m_DistNear)) return false;
    }
    return true;
}
// Clearly apart, so that most pairs need no crossing
static bool Apart(Vector2 a1, Vector2 a2, Vector2 b1, Vector2 b2)
{
    // Segments that truly cross have overlapping boxes, so skipping by boxes loses none of them;
    // the margin leaves room for rounding.
    constexpr float margin = 0.05f;
    auto apart = [](float a, float b, float c, float d) { return std::max(a, b) + margin < std::min(c, d) || std::max(c, d) + margin < std::min(a, b); };
    return apart(a1.x, a2.x, b1.x, b2.x) || apart(a1.y, a2.y, b1.y, b2.y);
}
std::vector<Points> KoStrokeLoop::FindOneCrossing(const Points& p)
{
    int n = int(p.size());
    // A gap of 1 would compare neighbours, which always meet in their common point.
    for (int gap = 2; gap < n; ++gap)                      // the tightest loop first
        for (int i = 1; i + gap < n; ++i) {
            Vector2 a1 = p[size_t(i - 1)], a2 = p[size_t(i)], b1 = p[size_t(i + gap - 1)], b2 = p[size_t(i + gap)], x;
            if (!Apart(a1, a2, b1, b2) && MathUtil::IntersectSegmentSegment(x, a1, a2, b1, b2) && LoopIsBigEnough(p, i, i + gap)) return CutLPntIn2(p, {i, i + gap, x});
        }
    return {};
}
// With 10 points cut at 3 and 7, the loop is 3 to 6 and the crossing, and the rest is 0 to 2, the
// crossing and 7 to 9. The crossing stands in for what was taken out, so the rest stays one
// stroke.
std::vector<Points> KoStrokeLoop::CutLPntIn2(const Points& p, const DoubleID& cut)
{
    Points loop(p.begin() + cut.i0, p.begin() + cut.i1), rest(p.begin(), p.begin() + cut.i0);
    loop.push_back(cut.PntIntersect);
    rest.push_back(cut.PntIntersect);
    rest.insert(rest.end(), p.begin() + cut.i1, p.end());
    return {loop, rest};
}
std::vector<Points> KoStrokeLoop::FindOneEndLoop(const Points& p, bool fromStart)
{
    int n = int(p.size()), best = -1;
    if (n <= 3) return {};
    Vector2 end = fromStart ? p.front() : p.back();
    float nearest = KoRecoRelationFunc::m_DistNear;
    // Leaves out the two segments next to the end, which are near it without any loop. Of the
    // others the nearest one wins, if it is closer than m_DistNear and the loop is big enough.
    for (int i = fromStart ? 3 : 1, last = fromStart ? n - 1 : n - 3; i <= last; ++i) {
        float d = MathUtil::DistPntSegment(end, p[size_t(i - 1)], p[size_t(i)]);
        if (d < nearest && (fromStart ? LoopIsBigEnough(p, 0, i) : LoopIsBigEnough(p, i, n - 1))) {
            nearest = d;
            best = i;
        }
    }
    if (best < 0) return {};
    Points before(p.begin(), p.begin() + best), after(p.begin() + best - 1, p.end());      // both hold the point where it is cut
    if (fromStart) return {before, after};
    return {after, before};
}

// ---- relations ---------------------------------------------------------------------------------------------
using Pos = KoRecoRelation::PntPos;
// Not symmetric: the model's place comes first. A model's Inside accepts a drawn InsideNearEnd at
// 0.9, but the other way round gives 0.
float KoRecoRelation::ComparePntPos(Pos model, Pos drawn)
{
    if (model == drawn) return 1;
    if (model == Pos::Inside && drawn == Pos::InsideNearEnd) return 0.9f;
    if (model == Pos::OutSide && drawn == Pos::OutSideNearEnd) return 0.9f;
    return model == Pos::AtEnd && (drawn == Pos::InsideNearEnd || drawn == Pos::OutSideNearEnd) ? 0.9f : 0;
}
float KoRecoRelation::CompareRelation(const KoRecoRelation& drawn) const
{
    // If the crossing falls off the same line in both, its place on the other line doesn't matter.
    // Otherwise the two places multiply, so two near misses give 0.81.
    if (m_PPos1 == Pos::OutSide && drawn.m_PPos1 == Pos::OutSide) return 1;
    if (m_PPos2 == Pos::OutSide && drawn.m_PPos2 == Pos::OutSide) return 1;
    return ComparePntPos(m_PPos1, drawn.m_PPos1) * ComparePntPos(m_PPos2, drawn.m_PPos2);
}
// Expects x on the line through a and b. With 0.2 and 0.4 as distances and a line from 0 to 2, a
// crossing at 0.1 is AtEnd, 0.3 InsideNearEnd, -0.3 OutSideNearEnd, 1 Inside and 3 OutSide.
Pos KoRecoRelationFunc::WhereIsPntInLine(Vector2 x, Vector2 a, Vector2 b)
{
    float toA = Distance(x, a), toB = Distance(x, b), length = Distance(a, b);
    if (toA <= m_DistSame || toB <= m_DistSame) return Pos::AtEnd;
    if (toA <= m_DistNear) return toB < length ? Pos::InsideNearEnd : Pos::OutSideNearEnd;
    if (toB <= m_DistNear) return toA < length ? Pos::InsideNearEnd : Pos::OutSideNearEnd;
    return toA > length || toB > length ? Pos::OutSide : Pos::Inside;
}
KoRecoRelation KoRecoRelationFunc::ComputeLink(const KoStrokeBase& stroke1, const KoStrokeBase& stroke2, int s1, int s2)
{
    auto* a = dynamic_cast<const KoStrokeLine*>(&stroke1);
    auto* b = dynamic_cast<const KoStrokeLine*>(&stroke2);
    Vector2 x;
    // Pairs with a curve or loop, or without a crossing, count as OutSide on both, which
    // CompareRelation takes as full agreement when the other side says the same.
    if (!a || !b || !MathUtil::IntersectLineLine(x, a->P1, a->P2, b->P1, b->P2)) return {Pos::OutSide, Pos::OutSide, s1, s2};
    return {WhereIsPntInLine(x, a->P1, a->P2), WhereIsPntInLine(x, b->P1, b->P2), s1, s2};
}
std::vector<std::vector<KoRecoRelation>> KoRecoRelationFunc::ComputeLinks(const Strokes& strokes)
{
    std::vector<std::vector<KoRecoRelation>> all;
    for (int i = 0, n = int(strokes.size()); i < n; ++i) {
        all.emplace_back();
        // Each pair is measured once, with the lower index as the first stroke. The rest is filled
        // with OutSide so that the table stays square and can be read by both indexes.
        for (int j = 0; j < n; ++j) all.back().push_back(i < j ? ComputeLink(strokes, i, j) : KoRecoRelation(Pos::OutSide, Pos::OutSide, i, j));
    }
    return all;
}
}
