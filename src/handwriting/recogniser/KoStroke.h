#pragma once
#include "engine/base/Numbers.h"
#include <memory>
#include <optional>
#include <vector>

namespace Veltrix::Duvorov {
using Points = std::vector<Vector2>;

// What a digit is made of, in a finger's stroke as in the models: straight lines, curves that keep turning the same way,
// and loops that close on themselves
class KoStrokeBase {
public:
    virtual ~KoStrokeBase() = default;
    virtual float GetLength() const { return 0; }
    virtual Vector2 GetCenter() const { return {}; }
    virtual Vector2 GetEnd1() const { return {}; }
    virtual Vector2 GetEnd2() const { return {}; }
    Vector2 GetEnd(int i) const { return i == 1 ? GetEnd1() : GetEnd2(); }
};

class KoStrokeLine : public KoStrokeBase {
public:
    KoStrokeLine(float _P1X, float _P1Y, float _P2X, float _P2Y) : P1{_P1X, _P1Y}, P2{_P2X, _P2Y} {}
    KoStrokeLine(Vector2 from, Vector2 to, int first = 0, int last = 0) : P1(from), P2(to), ID1(first), ID2(last) {}
    Vector2 P1, P2;
    int ID1 = 0, ID2 = 0;                                  // of the points in the stroke it was found in

    float GetLength() const override { return Distance(P1, P2); }
    Vector2 GetCenter() const override { return (P1 + P2) / 2; }
    Vector2 GetEnd1() const override { return P1; }
    Vector2 GetEnd2() const override { return P2; }
    float CompareAngle(const KoStrokeLine& other) const;   // degrees, 0 to 90: whichever way they were drawn
    bool IsVertical() const;
    bool IsHorizontal() const;

    static std::vector<KoStrokeLine> FindLines(const Points& stroke, float ThreshLength);
    // The longest one from a point on. Only those that end behind `beyond` are looked for.
    static std::optional<KoStrokeLine> FindLine(const Points& stroke, int _startI, float ThreshLength, int beyond = -1);
};

class KoStrokeCurve : public KoStrokeBase {
public:
    explicit KoStrokeCurve(Points points) : LP(std::move(points)) {}
    KoStrokeCurve(float _CenterX, float _CenterY, float _AMin, float _AMax);   // of a model: where it lies and to which side it opens, in degrees
    Points LP;
    int ID1 = 0, ID2 = 0;
    Vector2 m_Center;
    float m_Radius = 0, m_Orientation = 0;                 // turns counter-clockwise above 0
    float m_AlphaMin = 0, m_AlphaMax = 0;                  // radians: drawn, the directions from the centre to its ends
    bool m_CompleteTurn = false;

    float GetLength() const override;
    Vector2 GetCenter() const override { return m_Center; }
    Vector2 GetEnd1() const override { return LP.front(); }
    Vector2 GetEnd2() const override { return LP.back(); }
    void ComputeCenter();
    void ComputeAlphaMinMax();
    float IsValidCompleteLoop() const;
    float IsValidForModel(const KoStrokeCurve& _ModelCurve) const;

    static std::vector<KoStrokeCurve> FindCurves(const Points& stroke);
    static std::optional<KoStrokeCurve> FindCurve(const Points& stroke, int _startI);
    static float CurvValue(Vector2 P0, Vector2 P1, Vector2 P2);
    static float VectorProduct(Vector2 P1, Vector2 P2) { return Cross(P1, P2); }
    static float MiddleAngle(float A1, float A2);
    static float Dist2Angles(float A1, float A2);
};

class KoStrokeLoop : public KoStrokeBase {
public:
    struct DoubleID { int i0 = 0, i1 = 0; Vector2 PntIntersect; };           // two crossing segments, by their last points
    explicit KoStrokeLoop(Points points) : LP(std::move(points)) {}
    KoStrokeLoop(float _CenterX, float _CenterY, float radius) : m_Center{_CenterX, _CenterY}, m_Radius(radius) {}
    Points LP;
    int ID1 = 0, ID2 = 0;
    Vector2 m_Center;
    float m_Radius = 0;

    float GetLength() const override;
    Vector2 GetCenter() const override { return m_Center; }
    Vector2 GetEnd1() const override { return LP.front(); }
    Vector2 GetEnd2() const override { return LP.back(); }
    void ComputeCenter();
    float IsValidForModel(const KoStrokeLoop&) const { return 1; }

    // These answer nothing, or the loop and the stroke without it
    static std::vector<Points> FindOneCrossing(const Points& stroke);
    static std::vector<Points> FindOneEndLoop(const Points& stroke, bool _FromStart);
    static std::vector<Points> CutLPntIn2(const Points& stroke, const DoubleID& DD);
    static std::vector<KoStrokeLoop> FindAllLoop(const Points& stroke);
    static bool LoopIsBigEnough(const Points& stroke, int kloop0, int kloop1);
};

// How two lines of a digit lie to each other: where their crossing falls on each
class KoRecoRelation {
public:
    enum class PntPos { Inside, InsideNearEnd, AtEnd, OutSideNearEnd, OutSide };
    KoRecoRelation(PntPos _PP1, PntPos _PP2, int _Stroke1, int _Stroke2) : m_Stroke1(_Stroke1), m_Stroke2(_Stroke2), m_PPos1(_PP1), m_PPos2(_PP2) {}
    int m_Stroke1, m_Stroke2;
    PntPos m_PPos1, m_PPos2;
    float CompareRelation(const KoRecoRelation& KRR) const;      // this is the model's; 0 when they disagree
    static float ComparePntPos(PntPos PP1, PntPos PP2);
};

// What counts as the same place and as near. Each step of a recognition leaves its own values behind, and the next reads them.
struct KoRecoRelationFunc {
    using Strokes = std::vector<std::shared_ptr<KoStrokeBase>>;
    static inline float m_DistSame = 0, m_DistNear = 0;
    static void SetDistEquality(float _DistSame) { m_DistSame = _DistSame; m_DistNear = 2 * _DistSame; }
    static KoRecoRelation::PntPos WhereIsPntInLine(Vector2 point, Vector2 P1, Vector2 P2);
    static KoRecoRelation ComputeLink(const KoStrokeBase& stroke1, const KoStrokeBase& stroke2, int S1, int S2);
    static KoRecoRelation ComputeLink(const Strokes& LStk, int S1, int S2) { return ComputeLink(*LStk[size_t(S1)], *LStk[size_t(S2)], S1, S2); }
    static std::vector<std::vector<KoRecoRelation>> ComputeLinks(const Strokes& LStk);
};
}
