/*
 * Turns the strokes of one drawing into lines, loops and curves and looks for the digit of the
 * bank that explains them best. AnalyseLLPnt drives the run: lines and loops come first, since
 * curves are sought in what the loops leave over, and then CompareShapeToModels tries the digits
 * on these lists. The results stay in the members, where SaveResult_LL and GUIDraw read them.
 * RepereLesCourbes and CompareShapeToModels use reach without asking whether it is there, so
 * AnalyseLLPnt has to have built it. The steps also share the distances in KoRecoRelationFunc, so
 * their order affects the result.
 */
#include "handwriting/recogniser/KoRecognition.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "foundation/geometry/MathUtil.h"

namespace Veltrix::Duvorov {
void KoRecognition::AnalyseLLPnt(const std::vector<Points>& strokes, int letter, float scale, int smoothing)
{
    // Has to come before the searches, as an earlier recognition may have left distances for
    // another scale behind. From here 0.2 is the same place and 0.4 is near, which decides how big
    // a loop must be.
    KoRecoRelationFunc::SetDistEquality(0.2f);
    m_LLPnt = strokes;
    ComputeLength(m_LLPnt);
    RepereLesDroites();
    RepereLesLoops();
    // Built anew for every drawing. Its curves are filled in by RepereLesCourbes, since another
    // smoothing may find other ones.
    reach.emplace(m_LLPnt);
    reach->MeasureLines(m_LLPnt, m_AllLine);
    reach->MeasureLoops(m_LLPnt, m_AllLoop);
    if (letter != 0) {
        RepereLesCourbes(smoothing, m_AllLoop);
        return CompareShapeToModels(letter, scale);
    }
    // Little smoothing keeps small curves, more of it evens out a shaky stroke. The first level
    // that yields a digit ends the search.
    for (int level : {1, 3, 5}) {
        RepereLesCourbes(level, m_AllLoop);
        CompareShapeToModels(0, scale);
        if (m_LetterFound) return;
    }
}
void KoRecognition::Clear()
{
    m_AllLine.clear();
    m_AllCurve.clear();
    m_LLPnt.clear();
}
void KoRecognition::Reset()
{
    Clear();
    m_NumLetterFound = -1;
}

// ---- features ----------------------------------------------------------------------------------------------
void KoRecognition::ComputeLength(const std::vector<Points>& strokes)
{
    m_LengthOfDrawing = 0;
    for (auto& s : strokes) m_LengthOfDrawing += MathUtil::GetLength(s);
}
// Compares squares and takes a single root at the end. Fewer than two points give 0.
float KoRecognition::BiggestDist(const Points& p)
{
    float square = 0;
    for (size_t i = 0; i < p.size(); ++i) for (size_t j = i + 1; j < p.size(); ++j) square = std::max(square, (p[i] - p[j]).SquaredLength());
    return std::sqrt(square);
}
void KoRecognition::RepereLesDroites()
{
    m_AllLine.clear();
    // The least length follows the size of the stroke: one that is 2 units across at its widest
    // gives only lines longer than 0.5.
    for (auto& s : m_LLPnt) for (auto& line : KoStrokeLine::FindLines(s, 0.25f * BiggestDist(s))) m_AllLine.push_back(line);
}
void KoRecognition::RepereLesLoops()
{
    m_AllLoop.clear();
    for (auto& s : m_LLPnt) for (auto& loop : KoStrokeLoop::FindAllLoop(s)) m_AllLoop.push_back(std::move(loop));
}
// Measures to the points of the loops, not to the segments between them. RepereLesCourbes passes
// the loops of all strokes, so a stroke that runs along another one's loop loses points there too.
Points KoRecognition::GetLPntRemovingLoops(const Points& points, const std::vector<KoStrokeLoop>& loops)
{
    Points rest;
    auto onLoop = [&](Vector2 p) {
        for (auto& l : loops) for (auto q : l.LP) if (Distance(p, q) < KoRecoRelationFunc::m_DistSame) return true;
        return false;
    };
    for (auto p : points) if (!onLoop(p)) rest.push_back(p);
    return rest;
}
// The ends stay; between them the middles of the segments, of all of them or of the inner ones
Points KoRecognition::SmoothLPnt(const Points& p, bool add)
{
    // Needs at least one point. From 10 points come 11 with add (9 middles and the ends) and 9
    // without (7 middles and the ends).
    Points smooth{p.front()};
    for (size_t i = add ? 1 : 2, end = p.size() - (add ? 0 : 1); i < end; ++i) smooth.push_back((p[i - 1] + p[i]) / 2);
    smooth.push_back(p.back());
    return smooth;
}
void KoRecognition::RepereLesCourbes(int level, const std::vector<KoStrokeLoop>& loops)
{
    m_AllCurve.clear();
    for (auto& stroke : m_LLPnt) {
        Points rest = GetLPntRemovingLoops(stroke, loops), smooth;
        if (rest.size() < 3) continue;
        Points wide = SmoothLPnt(rest, true);
        // Each round drops a point and adds one again, so smooth ends with as many points as rest:
        // 10 go by way of 11 to 10.
        for (int i = 0; i < level; ++i) {
            smooth = SmoothLPnt(wide, false);
            wide = SmoothLPnt(smooth, true);
        }
        for (auto& curve : KoStrokeCurve::FindCurves(smooth)) m_AllCurve.push_back(std::move(curve));
    }
    // Has to follow every change of m_AllCurve, or the models would be judged by distances to the
    // curves of the previous smoothing.
    reach->MeasureCurves(m_LLPnt, m_AllCurve);
}

// ---- letters -------------------------------------------------------------------------------------------------
void KoRecognition::CompareShapeToModels(int letter, float scale)
{
    auto& letters = KoLetterBk::Inst->m_LLetter;
    auto model = [&](size_t i, float s) { return KoRecoModel(*letters[i], m_AllLine, m_AllCurve, m_AllLoop, m_LLPnt, s, &*reach); };
    m_NumLetterFound = -1;
    m_ScaleLetterFound = -1;
    if (letter != 0) {
        std::string text = "AllLine ";
        for (auto& l : m_AllLine) text += Format(" : ({0}, {1}) ({2}, {3})", l.P1.x, l.P1.y, l.P2.x, l.P2.y);
        Log::Info(text);
        m_PercentLetterFound = model(size_t(letter - 1), scale).ComputeRecognition(true);
        // Set however poor the fit, as this digit was asked for; m_PercentLetterFound tells how
        // well it went. Letters count from 1, the bank from 0.
        m_NumLetterFound = letter - 1;
        m_ScaleLetterFound = scale;
        return;
    }
    // Stricter than the model's own 0.8: a share of exactly 0.85 is not enough.
    float best = 0.85f;
    // These tries skip FindHypots, which might have changed the shared distances. They are kept in
    // order and replayed from the back, so the first that finds its places is the last that would
    // have set them.
    std::vector<std::pair<size_t, float>> hopeless;        // other loops than the drawing has
    for (size_t i = 0; i < letters.size(); ++i)
        for (float s = 0.5f; s <= 2; s += 0.1f) {          // the last one is 1.9: ten steps are a little more than 1
            auto tried = model(i, s);
            if (!tried.CompareLoops()) {
                hopeless.emplace_back(i, s);
                continue;
            }
            if (!tried.FindHypots()) continue;
            // This try has set the distances itself, so the skipped ones before it no longer
            // matter.
            hopeless.clear();
            float share = tried.ShareExplained();
            // A 1 lies in every 4: where both explain all that is drawn, the one with more lines is meant
            bool isFuller = share == best && m_NumLetterFound >= 0 && letters[i]->NbLinesIfOnlyLines() > letters[size_t(m_NumLetterFound)]->NbLinesIfOnlyLines()
                && letters[size_t(m_NumLetterFound)]->NbLinesIfOnlyLines() > 0;
            // On an equal share the same digit keeps its smaller scale, which was tried first.
            if (!(share > best) && !isFuller) continue;
            m_NumLetterFound = int(i);
            m_ScaleLetterFound = s;
            m_PercentLetterFound = best = share;
        }
    // What counts as near is left as the last one that found its places had it: the next smoothing reads it
    while (!hopeless.empty() && !model(hopeless.back().first, hopeless.back().second).FindHypots()) hopeless.pop_back();
    m_LetterFound = m_NumLetterFound >= 0;
    if (!m_LetterFound) return Log::Info("Pas de lettre trouvée");
    Log::Info("DistMax = " + ToText(best) + "   pour " + letters[size_t(m_NumLetterFound)]->m_Name + "  scale = " + ToText(m_ScaleLetterFound));
}

// ---- records and the developers' view ---------------------------------------------------------------------------
KoFile::Info KoRecognition::SaveResult_LL(const std::string& target, int readability) const
{
    KoFile::Info record;
    // Without a digit the record says "null" and scale 1, not the -1 that the members hold.
    bool found = m_NumLetterFound >= 0;
    record.m_LLPnt = m_LLPnt;
    record.m_LetterFound = m_LetterFound;
    record.m_NameLetterFound = found ? KoLetterBk::Inst->m_LLetter[size_t(m_NumLetterFound)]->m_Name : "null";
    record.m_ScaleLetterFound = found ? m_ScaleLetterFound : 1;
    record.m_TimeOfWriting = DateTime::Now();
    record.m_NameLetterTarget = target;
    record.m_ReadabilityTarget = readability;
    return record;
}
void KoRecognition::SaveResultLocal(const std::string& folder, const std::string& target, int readability) const { m_KoFile.SaveInfo(folder, SaveResult_LL(target, readability)); }

// Each kind is shifted sideways so that they don't cover each other: strokes stay in place, lines
// go 100 to the right, curves 300 to the right and loops 100 to the left.
void KoRecognition::GUIDraw(Canvas& canvas) const
{
    auto* camera = Camera::Main();
    if (!camera) return;
    Random random(10);                                     // the same colours in every frame
    auto anyColour = [&] { return Colour{1, random.Float(), random.Float(), 1}; };
    auto pixel = [&](Vector2 p, float shift) {
        auto at = camera->WorldToScreen(WithZ(p, 0)).XY();
        return Vector2{at.x + shift, canvas.size.y - at.y};
    };
    auto trail = [&](const Points& p, float shift, Colour colour) { for (size_t i = 1; i < p.size(); ++i) canvas.Line(pixel(p[i - 1], shift), pixel(p[i], shift), colour, 3); };
    for (auto& s : m_LLPnt) trail(s, 0, {1, 1, 1, 1});
    for (auto& l : m_AllLine) {
        Vector2 from = pixel(l.P1, 100), to = pixel(l.P2, 100);
        canvas.Line(from, to, anyColour(), std::max(3.f, Distance(from, to) / 20));
    }
    for (auto& c : m_AllCurve) {
        trail(c.LP, 300, anyColour());
        auto ray = [&](float angle, Colour colour) { canvas.Line(pixel(c.m_Center, 300), pixel(c.m_Center + Vector2{std::cos(angle), std::sin(angle)} * c.m_Radius, 300), colour, 3); };
        ray(c.m_AlphaMin, {0, 1, 0, 1});
        ray(c.m_AlphaMax, {0, 0, 1, 1});
        ray(KoStrokeCurve::MiddleAngle(c.m_AlphaMin, c.m_AlphaMax), {0, 1, 1, 1});
    }
    for (auto& l : m_AllLoop) {
        trail(l.LP, -100, anyColour());
        auto at = pixel(l.m_Center, -100);
        canvas.Line(at - Vector2{5, 0}, at + Vector2{5, 0}, {1, 1, 1, 1}, 3);
    }
}
}
