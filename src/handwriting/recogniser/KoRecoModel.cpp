/*
 * Scores how well a drawing matches one model digit. FindHypots first lists, for each model
 * feature, the drawn lines, curves or loops that may stand for it, then searches depth first for
 * one choice per feature whose centres agree. LastFit scores such choices: the links between the
 * chosen pieces must match the model's, and the result is the share of the drawn length that lies
 * near them. Distances from points to drawn features are measured beforehand in KoReach, so that
 * the search only looks them up.
 */
#include "handwriting/recogniser/KoRecoModel.h"
#include "engine/base/Log.h"
#include "foundation/geometry/MathUtil.h"

namespace Veltrix::Duvorov {
using Hypots = std::vector<KoRecoModel::Hypot>;
using MathUtil::DistPntSegment;

// ---- distances -------------------------------------------------------------------------------------------
KoReach::KoReach(const std::vector<Points>& strokes)
{
    // All strokes share one flat list with an entry for each segment. Strokes of 3 and 2 points
    // give 2 + 1 = 3 entries; a stroke of a single point gives none.
    for (auto& s : strokes) for (size_t i = 1; i < s.size(); ++i) total += lengths.emplace_back(Distance(s[i - 1], s[i]));
}
template<class Feature, class Measure> static std::vector<KoReach::Row> Rows(const std::vector<Points>& strokes, const std::vector<Feature>& features, Measure measure)
{
    std::vector<KoReach::Row> rows;
    for (auto& f : features) {
        auto& row = rows.emplace_back();
        // The same loops as in the constructor of KoReach, so column i belongs to lengths[i]. A
        // segment is judged by its end point alone; the first point of a stroke has no column.
        for (auto& s : strokes) for (size_t i = 1; i < s.size(); ++i) row.push_back(measure(s[i], f));
    }
    return rows;
}
static float ToNearest(Vector2 p, const Points& points)
{
    // Squares are compared and one root is taken at the end. Without points the result is huge, so
    // nothing counts as near.
    float square = std::numeric_limits<float>::max();
    for (auto q : points) square = std::min(square, (p - q).SquaredLength());
    return std::sqrt(square);
}
void KoReach::MeasureLines(const std::vector<Points>& strokes, const std::vector<KoStrokeLine>& features) { lines = Rows(strokes, features, [](Vector2 p, auto& l) { return DistPntSegment(p, l.P1, l.P2); }); }
void KoReach::MeasureCurves(const std::vector<Points>& strokes, const std::vector<KoStrokeCurve>& features) { curves = Rows(strokes, features, [](Vector2 p, auto& c) { return ToNearest(p, c.LP); }); }
void KoReach::MeasureLoops(const std::vector<Points>& strokes, const std::vector<KoStrokeLoop>& features) { loops = Rows(strokes, features, [](Vector2 p, auto& l) { return ToNearest(p, l.LP); }); }

// ---- what may stand for a feature -----------------------------------------------------------------------------
Vector2 KoRecoModel::Hypot::GetRelativCenterPercent(float percent, float scale) const
{
    if (m_Type != Type::Line) return m_Center;
    // percent is the weight of P1: for P1 = (0, 0) and P2 = (0, 4), 0.25 gives (0, 3), nearer to
    // P2. Taking off the scaled centre of the model stroke gives the place of the letter's origin
    // that this piece suggests.
    return P1 * percent + P2 * (1 - percent) - m_ModelStroke->GetCenter() * scale;
}
KoRecoModel::KoRecoModel(const KoLetterPto& model, const std::vector<KoStrokeLine>& lines, const std::vector<KoStrokeCurve>& curves, const std::vector<KoStrokeLoop>& loops, const std::vector<Points>& strokes, float scale, const KoReach* measured)
    : m_Scale(scale), m_Model(model), m_LLine(lines), m_LCurve(curves), m_LLoop(loops), m_LLPnt(strokes), reach(measured ? *measured : ownReach.emplace(strokes))
{
    // Distances from the caller are used by reference: they must outlive this object and come from
    // the same strokes and features in the same order, since the ids index their rows. Otherwise
    // ownReach is filled here.
    if (measured) return;
    ownReach->MeasureLines(strokes, lines);
    ownReach->MeasureCurves(strokes, curves);
    ownReach->MeasureLoops(strokes, loops);
}
void KoRecoModel::ComputeAllHypotForEachFeature()
{
    // Lets FindHypots run again: the position in this list is the index of the model feature.
    m_LLHypot.clear();
    if (m_Verbose) Log::Info("Modele has " + std::to_string(m_Model.m_LStroke.size()) + "Stroke");
    for (auto& feature : m_Model.m_LStroke) {
        m_LLHypot.push_back(ComputeLHypotPerFeature(*feature));
        if (m_Verbose) Log::Info("Stroke(" + std::to_string(m_LLHypot.size() - 1) + ") has " + std::to_string(m_LLHypot.back().size()) + "Hypot");
    }
}
Hypots KoRecoModel::ComputeLHypotPerFeature(const KoStrokeBase& model) const
{
    Hypots all;
    if (auto* line = dynamic_cast<const KoStrokeLine*>(&model)) {
        float limit = line->IsHorizontal() || line->IsVertical() ? ThresholdAlphaTwoVertLines : ThresholdAlphaTwoLines;
        for (size_t i = 0; i < m_LLine.size(); ++i) if (m_LLine[i].CompareAngle(*line) < limit) AddLineToHypot(all, model, m_LLine[i], int(i));
    } else if (auto* curve = dynamic_cast<const KoStrokeCurve*>(&model)) {
        for (size_t i = 0; i < m_LCurve.size(); ++i) if (m_LCurve[i].IsValidForModel(*curve) > 0.5f) AddCurveToHypot(all, model, m_LCurve[i], int(i));
    } else for (size_t i = 0; i < m_LLoop.size(); ++i) AddLoopToHypot(all, model, m_LLoop[i], int(i));
    return all;
}
void KoRecoModel::AddCurveToHypot(Hypots& hypots, const KoStrokeBase& model, const KoStrokeCurve& curve, int i) const { hypots.push_back({Hypot::Type::Curve, {}, {}, {}, curve.GetCenter(), {i}, {}, &model}); }
void KoRecoModel::AddLoopToHypot(Hypots& hypots, const KoStrokeBase& model, const KoStrokeLoop& loop, int i) const { hypots.push_back({Hypot::Type::Loop, {}, {}, {}, loop.GetCenter(), {}, {i}, &model}); }

// Makes a line cover another one that runs along it. Lengths are compared with 0 and 1 as they are.
static void Stretch(Vector2& p1, Vector2& p2, Vector2 a, Vector2 b)
{
    Vector2 start = p1, d = p2 - p1;
    float t1 = Dot(a - start, d) / d.Length(), t2 = Dot(b - start, d) / d.Length();
    // Puts a before b along the line, so that a can only replace p1 and b only p2, whichever way
    // the other line was drawn. If p1 equals p2, the divisions give NaN, the comparisons below
    // fail and the line stays as it is.
    if (!(t1 < t2)) {
        std::swap(a, b);
        std::swap(t1, t2);
    }
    if (t1 < 0) p1 = a;
    if (t2 > 1) p2 = b;
}
static bool FarApart(const KoRecoModel::Hypot& h, const KoStrokeLine& r, float distance)
{
    // Compares the extents on one axis: 0 to 1 and 3 to 4 are apart at distance 1, because 1 + 1 <
    // 3. Lines this far apart cannot have a smaller gap, so skipping them only saves the exact
    // measure.
    auto apart = [&](float a, float b, float c, float d) { return std::max(a, b) + distance < std::min(c, d) || std::max(c, d) + distance < std::min(a, b); };
    return apart(h.P1.x, h.P2.x, r.P1.x, r.P2.x) || apart(h.P1.y, h.P2.y, r.P1.y, r.P2.y);
}
void KoRecoModel::AddLineToHypot(Hypots& hypots, const KoStrokeBase& model, const KoStrokeLine& r, int i) const
{
    Hypot* nearest = nullptr;
    float least = DistTwoLinesAreSame * m_Scale;           // only one as near as this is joined
    for (auto& h : hypots) {
        if (h.m_Type != Hypot::Type::Line || FarApart(h, r, least)) continue;
        // The gap is the least distance from an end of one line to the other line. Two lines that
        // cross in their middles therefore still have a gap above zero.
        float gap = std::min({DistPntSegment(r.P1, h.P1, h.P2), DistPntSegment(r.P2, h.P1, h.P2), DistPntSegment(h.P1, r.P1, r.P2), DistPntSegment(h.P2, r.P1, r.P2)});
        if (gap >= least || EqualUtil::UnsignedAngle(h.P2 - h.P1, r.P2 - r.P1) >= ThresholdAlphaContinueLine) continue;
        nearest = &h;
        // Lowering the limit leaves the nearest candidate at the end; on a tie the first one
        // stays.
        least = gap;
    }
    if (!nearest) return hypots.push_back({Hypot::Type::Line, r.P1, r.P2, {i}, {}, {}, {}, &model});
    // One candidate can thus gather several drawn pieces. It keeps the ids of all of them, so that
    // each counts when the explained length is added up.
    Stretch(nearest->P1, nearest->P2, r.P1, r.P2);
    nearest->m_LHLineID.push_back(i);
}

// ---- one choice for every feature -------------------------------------------------------------------------------
KoRecoModel::GlobalHypot KoRecoModel::AddToGlobalHypot(const GlobalHypot& g, int j) const
{
    // The number of choices made so far is the index of the next feature, so features are filled
    // strictly in model order.
    auto& h = m_LLHypot[g.m_LNumHypot.size()][size_t(j)];
    GlobalHypot more = g;
    float n = float(g.m_LGHLineID.size() + g.m_LGHCurveID.size() + g.m_LGHLoopID.size());
    // A running mean: with n = 2, a centre at x = 1 and a new piece at x = 4, it becomes (1 * 2 +
    // 4) / 3 = 2. g itself stays unchanged, because the search goes on from it with other
    // candidates.
    more.RelativCenter = (g.RelativCenter * n + h.GetRelativCenter(m_Scale)) / (n + 1);
    auto add = [](std::vector<int>& to, const std::vector<int>& from) { to.insert(to.end(), from.begin(), from.end()); };
    add(more.m_LGHLineID, h.m_LHLineID);
    add(more.m_LGHCurveID, h.m_LHCurveID);
    add(more.m_LGHLoopID, h.m_LHLoopID);
    more.m_LNumHypot.push_back(j);
    return more;
}
bool KoRecoModel::IsCompatibleHypot(const GlobalHypot& g, const Hypot& h) const
{
    // The first piece has no centre to agree with yet, so it always fits.
    if (g.m_LNumHypot.empty()) return true;
    float d = Distance(g.RelativCenter, h.GetRelativCenter(m_Scale));
    if (h.m_Type != Hypot::Type::Line) return d < DistHypotCurveAcceptable * m_Scale;
    // A line may be drawn too long or too short at one end, which shifts its middle; the best of
    // the three points counts.
    for (float percent : {0.25f, 0.75f}) d = std::min(d, Distance(g.RelativCenter, h.GetRelativCenterPercent(percent, m_Scale)));
    return d < DistHypotAcceptable * m_Scale;
}
KoRecoRelationFunc::Strokes KoRecoModel::CreateLStrokeFromGlobalHypot(const GlobalHypot& g) const
{
    KoRecoRelationFunc::Strokes strokes;
    // Strokes come out in the order of the model features, so that CompareLinks pairs like with
    // like. For curves and loops only the centre is taken from the drawing; angles and radius are
    // fixed.
    for (size_t k = 0; k < g.m_LNumHypot.size(); ++k) {
        auto& h = m_LLHypot[k][size_t(g.m_LNumHypot[k])];
        if (h.m_Type == Hypot::Type::Line) strokes.push_back(std::make_shared<KoStrokeLine>(h.P1, h.P2));
        else if (h.m_Type == Hypot::Type::Curve) strokes.push_back(std::make_shared<KoStrokeCurve>(h.m_Center.x, h.m_Center.y, 0.f, 0.f));
        else strokes.push_back(std::make_shared<KoStrokeLoop>(h.m_Center.x, h.m_Center.y, 0.3f));
    }
    return strokes;
}
float KoRecoModel::CompareLinks(const std::vector<std::vector<KoRecoRelation>>& model, const std::vector<std::vector<KoRecoRelation>>& drawn)
{
    // As a product, a single relation of 0 rejects the whole choice. Each pair is compared once,
    // and a model with one feature has no pairs and gives 1.
    float links = 1;
    for (size_t i = 0; i < model.size(); ++i) for (size_t j = i + 1; j < model.size(); ++j) links *= model[i][j].CompareRelation(drawn[i][j]);
    return links;
}
bool KoRecoModel::FindPnt(const GlobalHypot& g, size_t point) const
{
    auto near = [point](const std::vector<KoReach::Row>& rows, const std::vector<int>& ids) {
        for (int i : ids) if (rows[size_t(i)][point] < KoRecoRelationFunc::m_DistSame) return true;
        return false;
    };
    return near(reach.lines, g.m_LGHLineID) || near(reach.curves, g.m_LGHCurveID) || near(reach.loops, g.m_LGHLoopID);
}
float KoRecoModel::ComputePercentLetterUsed(const GlobalHypot& g) const
{
    float explained = 0;
    // Segments count by length, not by number: with lengths 2, 3 and 5, of which the first and
    // last are near, the share is 7 / 10.
    for (size_t i = 0; i < reach.lengths.size(); ++i) if (FindPnt(g, i)) explained += reach.lengths[i];
    return explained / reach.total;
}

// ---- scoring -----------------------------------------------------------------------------------------------------
// Whether every feature finds its place. `counts` are the choices met up to each feature, all of them when verbose.
bool KoRecoModel::HasGlobalHypot(const GlobalHypot& g, std::vector<int>& counts) const
{
    size_t k = g.m_LNumHypot.size();
    if (k == m_LLHypot.size()) return true;
    bool found = false;
    // Stops at the first complete choice unless verbose, where the whole tree is walked to get
    // full counts.
    for (size_t j = 0; j < m_LLHypot[k].size() && (m_Verbose || !found); ++j) {
        if (!IsCompatibleHypot(g, m_LLHypot[k][j])) continue;
        ++counts[k];
        found |= HasGlobalHypot(AddToGlobalHypot(g, int(j)), counts);
    }
    return found;
}
// Of all choices that fit, the last one counts, so the search begins at the end
float KoRecoModel::LastFit(const GlobalHypot& g) const
{
    size_t k = g.m_LNumHypot.size();
    if (k == m_LLHypot.size()) {
        // Links are checked only for complete choices. A failure gives -1, which sends the caller
        // on to its next candidate.
        if (CompareLinks(m_Model.m_LLStrokeLink, KoRecoRelationFunc::ComputeLinks(CreateLStrokeFromGlobalHypot(g))) <= 0) return -1;
        float share = ComputePercentLetterUsed(g);
        return share > ThresholdPercent ? share : -1;
    }
    // Tests before it decrements, so three candidates are tried as 2, 1, 0 and an empty list ends
    // at once without wrapping.
    for (size_t j = m_LLHypot[k].size(); j-- > 0;) {
        if (!IsCompatibleHypot(g, m_LLHypot[k][j])) continue;
        float share = LastFit(AddToGlobalHypot(g, int(j)));
        if (share > 0) return share;
    }
    return -1;
}
bool KoRecoModel::CompareLoops() const
{
    // The numbers must be equal: the model "8" needs exactly two drawn loops, "6" one, and "1"
    // none.
    return size_t(std::ranges::count_if(m_Model.m_LStroke, [](auto& f) { return dynamic_cast<KoStrokeLoop*>(f.get()) != nullptr; })) == m_LLoop.size();
}
bool KoRecoModel::FindHypots(bool verbose)
{
    m_Verbose = verbose;
    ComputeAllHypotForEachFeature();
    std::vector<int> counts(m_LLHypot.size());
    bool found = HasGlobalHypot({}, counts);
    // Starts at 1 because any first candidate fits, so counts[0] would only repeat the number
    // logged for stroke 0.
    if (m_Verbose) for (size_t k = 1; k < counts.size(); ++k) Log::Info("AddToGlobalHypot: " + std::to_string(counts[k]) + " hypots");
    // The tolerance is static and was last set to 0.05 if letters were just built. It must suit
    // the size of this drawing before links are compared: a scale of 100 gives 20.
    if (found) KoRecoRelationFunc::SetDistEquality(0.2f * m_Scale);
    return found;
}
// FindHypots has to succeed first, since it fills the candidates and sets the tolerance; -1 means
// that the features cannot all be placed.
float KoRecoModel::ComputeRecognition(bool verbose) { return FindHypots(verbose) ? ShareExplained() : -1; }

float KoRecoModel::PerpendicularDist(Vector2 point, Vector2 a, Vector2 b) { return MathUtil::DistPntLine(point, a, b); }
void KoRecoModel::ComputeGlobalLine(Vector2& p1, Vector2& p2, const KoRecoRelationFunc::Strokes& features, const std::vector<int>& lines)
{
    bool first = true;
    for (int i : lines) {
        // Indices out of range and features that are not lines are skipped. If no line is left, p1
        // and p2 keep the values the caller gave them.
        auto* line = i >= 0 && size_t(i) < features.size() ? dynamic_cast<KoStrokeLine*>(features[size_t(i)].get()) : nullptr;
        if (!line) continue;
        // The first line found sets both ends, as Stretch needs a line to start from; the others
        // only extend it.
        if (first) {
            p1 = line->P1;
            p2 = line->P2;
        } else Stretch(p1, p2, line->P1, line->P2);
        first = false;
    }
}
}
