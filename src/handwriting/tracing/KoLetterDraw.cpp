/*
 * Holds the path of a digit as strokes, each with its drawn points and a spline computed from
 * them. Loading and AddPnt fill the drawn points and then call ComputeSpline, which has to follow
 * each change to them because nothing else refreshes the spline. Readers address spline points
 * either by stroke and index or by one running number through all strokes, which GetStrokeNum
 * resolves.
 */
#include "handwriting/tracing/KoLetterDraw.h"
#include "creatures/animation/SWF_Animation.h"
#include "engine/content/Content.h"
#include "engine/base/Files.h"
#include "engine/content/Json.h"
#include "foundation/geometry/MathUtil.h"

namespace Veltrix::Duvorov {
using Points = std::vector<Vector2>;
using StoredStrokes = std::vector<std::vector<KoLetterDraw::Point>>;
}
DESCRIBE(Veltrix::Duvorov::KoLetterDraw::Point) { FIELDS(x, y) }
namespace Veltrix::Duvorov {

std::vector<KoLetterDraw::Point> KoLetterDraw::Point::LPointFromLVec(const Points& points)
{
    std::vector<Point> all;
    for (auto p : points) all.push_back(FromVector2(p));
    return all;
}
Points KoLetterDraw::Point::LVecFromLPoint(const std::vector<Point>& points)
{
    Points all;
    for (auto& p : points) all.push_back(p.ToVector2());
    return all;
}

// ---- strokes ---------------------------------------------------------------------------------------------
// The points from `first` up to the next sharp corner
static Points DecomposeLPointUntilNextAngle(const Points& p, size_t first)
{
    Points run{p[first], p[first + 1]};
    // A dot product under 0.1 means a turn of more than about 84 degrees. For (0,0), (10,0),
    // (20,0), (20,10) the first run stops at (20,0).
    for (size_t i = first; i + 2 < p.size() && Dot((p[i + 1] - p[i]).Normalized(), (p[i + 2] - p[i + 1]).Normalized()) >= 0.1f; ++i) run.push_back(p[i + 2]);
    return run;
}
static std::vector<Points> DecomposeLPointWithAngle(const Points& p)
{
    std::vector<Points> runs;
    // The next run starts on the last point of this one, so both contain the corner and the spline
    // doesn't round it off. A run has at least two points, so the loop moves on; a lone point
    // gives no run and thus no spline.
    for (size_t first = 0; first + 1 < p.size(); first += runs.back().size() - 1) runs.push_back(DecomposeLPointUntilNextAngle(p, first));
    return runs;
}
void KoLetterDraw::Stroke::ComputeSpline()
{
    m_LPntSpline.clear();
    for (auto& run : DecomposeLPointWithAngle(m_LPntFrame)) {
        auto spline = SplineUtil::CreateSpline(run, m_LengthBetweenPoints);
        m_LPntSpline.insert(m_LPntSpline.end(), spline.begin(), spline.end());
    }
}
KoLetterDraw::Stroke KoLetterDraw::Stroke::Copy(float dx, float dy) const
{
    Stroke copy = *this;
    // Both lists shift alike, which spares computing the spline again.
    for (auto* points : {&copy.m_LPntFrame, &copy.m_LPntSpline}) for (auto& p : *points) p += Vector2{dx, dy};
    return copy;
}

// ---- glyphs -----------------------------------------------------------------------------------------------
void KoLetterDraw::LoadLPnt()
{
    auto file = Content::Load<TextAsset>("RecoNumber/Lines/" + m_Name);
    if (!file) throw ContentError("RecoNumber/Lines/" + m_Name + ": no such glyph");
    auto stored = FromJson<StoredStrokes>(file->text, JsonForm::Typed);
    m_LStroke.clear();
    int digit = m_Name.at(0) - '0';
    if (digit < 0 || digit > 9) throw ContentError("RecoNumber/Lines/" + m_Name + ": a glyph's name begins with its digit");
    Colour colour = digit == 0 ? Colour{0, 0, 0, 1} : SWF_Ball::getColor(digit);
    for (auto& points : stored) {
        m_LStroke.push_back({Point::LVecFromLPoint(points), {}, colour});
        m_LStroke.back().ComputeSpline();
    }
}
void KoLetterDraw::SaveLPnt() const
{
    StoredStrokes stored;
    // Only the drawn points are stored; LoadLPnt computes the splines anew.
    for (auto& s : m_LStroke) stored.push_back(Point::LPointFromLVec(s.m_LPntFrame));
    auto folder = Files::ShippedFolder() / "RecoNumber/Lines";
    Files::MakeFolder(folder);
    Files::WriteText(Files::Inside(folder, m_Name + ".txt"), ToJson(stored, JsonForm::Save));
}
void KoLetterDraw::AddPnt(float x, float y, int stroke)
{
    // A gap is filled with empty strokes: adding to stroke 3 when only stroke 0 exists also
    // creates 1 and 2.
    if (stroke >= GetNbStroke()) m_LStroke.resize(size_t(stroke) + 1);
    m_LStroke[size_t(stroke)].m_LPntFrame.push_back({x, y});
    m_LStroke[size_t(stroke)].ComputeSpline();
}
void KoLetterDraw::ClearLStroke()
{
    m_LStroke.clear();
    m_NbLetter = 1;
}
int KoLetterDraw::GetNbSplinePnt() const
{
    int n = 0;
    for (auto& s : m_LStroke) n += int(s.m_LPntSpline.size());
    return n;
}
int KoLetterDraw::GetStrokeNum(int n) const
{
    for (int i = 0; i < GetNbStroke(); ++i) {
        // With strokes of 5 and 8 points, n = 6 becomes 1 in stroke 1, and n = 13 gives -1. Empty
        // strokes are passed over.
        if (n < GetNbSplinePntInStroke(i)) return i;
        n -= GetNbSplinePntInStroke(i);
    }
    return -1;
}
Vector2 KoLetterDraw::GetSplinePnt(int n, Colour& colour) const
{
    int stroke = GetStrokeNum(n);
    if (stroke < 0) return {};
    for (int i = 0; i < stroke; ++i) n -= GetNbSplinePntInStroke(i);
    colour = GetStrokeColor(stroke);
    return GetSplinePntInStroke(stroke, n);
}
// Looks at the first stroke only: if that is empty, the result is 0 0 even when later strokes have
// points.
Vector2 KoLetterDraw::GetFirstSplinePnt(Colour& colour) const { return m_LStroke.empty() || m_LStroke[0].m_LPntSpline.empty() ? Vector2() : GetSplinePnt(0, colour); }
void KoLetterDraw::SetAllStrokeColor(Colour colour) { for (auto& s : m_LStroke) s.m_Color = colour; }
void KoLetterDraw::Concat(const KoLetterDraw& other, float dx, float dy)
{
    // The copies are complete before the insertion, so a glyph can be joined with itself, as for
    // 11. Strokes put in front are also shown and traced first.
    std::vector<Stroke> front;
    for (auto& s : other.m_LStroke) front.push_back(s.Copy(dx, dy));
    m_LStroke.insert(m_LStroke.begin(), front.begin(), front.end());
    m_NbLetter += other.m_NbLetter;
}
}
