#pragma once
#include "handwriting/recogniser/KoLetterBk.h"

namespace Veltrix::Duvorov {
// How far every point of a drawing lies from every feature found in it. Measured once, asked at every scale.
struct KoReach {
    using Row = std::vector<float>;
    std::vector<Row> lines, curves, loops;
    Row lengths;                                           // of the segment that ends at the point
    float total = 0;
    explicit KoReach(const std::vector<Points>& strokes);
    void MeasureLines(const std::vector<Points>& strokes, const std::vector<KoStrokeLine>& features);
    void MeasureCurves(const std::vector<Points>& strokes, const std::vector<KoStrokeCurve>& features);
    void MeasureLoops(const std::vector<Points>& strokes, const std::vector<KoStrokeLoop>& features);
};

// Scores how well the features of a drawing fit one way of writing a digit, at one size
class KoRecoModel {
public:
    // One drawn feature, or several lines joined, that may stand for a feature of the model
    struct Hypot {
        enum class Type { Line, Curve, Loop };
        Type m_Type = Type::Line;
        Vector2 P1, P2;
        std::vector<int> m_LHLineID;
        Vector2 m_Center;                                  // of a curve or loop
        std::vector<int> m_LHCurveID, m_LHLoopID;
        const KoStrokeBase* m_ModelStroke = nullptr;

        Vector2 GetCenter() const { return m_Type == Type::Line ? (P1 + P2) / 2 : m_Center; }
        Vector2 GetRelativCenter(float scale) const { return GetCenter() - m_ModelStroke->GetCenter() * scale; }    // where the model's origin would lie
        Vector2 GetRelativCenterPercent(float _Percent, float scale) const;
    };
    // A choice for every feature of the model so far
    struct GlobalHypot {
        Vector2 RelativCenter;
        std::vector<int> m_LGHLineID, m_LGHCurveID, m_LGHLoopID, m_LNumHypot;
    };
    static constexpr float ThresholdAlphaTwoLines = 30, ThresholdAlphaTwoVertLines = 20, ThresholdAlphaContinueLine = 20;     // degrees
    static constexpr float DistTwoLinesAreSame = 0.05f, DistHypotAcceptable = 0.25f, DistHypotCurveAcceptable = 0.5f;         // at scale 1
    static constexpr float ThresholdPercent = 0.8f;

    KoRecoModel(const KoLetterPto& _Model, const std::vector<KoStrokeLine>& _LLine, const std::vector<KoStrokeCurve>& _LCurve,
                const std::vector<KoStrokeLoop>& _LLoop, const std::vector<Points>& _LLPnt, float _Scale, const KoReach* reach = nullptr);
    // The share of the drawing that the model explains, above 0.8, or -1
    float ComputeRecognition(bool _Verbose = false);
    bool CompareLoops() const;                             // every loop of the drawing has to stand for one of the model's
    // The two halves of a recognition. If every feature finds a place, what counts as near follows the scale.
    bool FindHypots(bool _Verbose = false);
    float ShareExplained() const { return CompareLoops() ? LastFit({}) : -1; }

    void ComputeAllHypotForEachFeature();
    std::vector<Hypot> ComputeLHypotPerFeature(const KoStrokeBase& model) const;
    void AddLineToHypot(std::vector<Hypot>& hypots, const KoStrokeBase& model, const KoStrokeLine& line, int i) const;
    void AddCurveToHypot(std::vector<Hypot>& hypots, const KoStrokeBase& model, const KoStrokeCurve& curve, int i) const;
    void AddLoopToHypot(std::vector<Hypot>& hypots, const KoStrokeBase& model, const KoStrokeLoop& loop, int i) const;
    GlobalHypot AddToGlobalHypot(const GlobalHypot& g, int j) const;
    bool IsCompatibleHypot(const GlobalHypot& g, const Hypot& h) const;
    KoRecoRelationFunc::Strokes CreateLStrokeFromGlobalHypot(const GlobalHypot& g) const;
    static float CompareLinks(const std::vector<std::vector<KoRecoRelation>>& LLR1, const std::vector<std::vector<KoRecoRelation>>& LLR2);
    bool FindPnt(const GlobalHypot& g, size_t point) const;
    float ComputePercentLetterUsed(const GlobalHypot& g) const;
    static float PerpendicularDist(Vector2 point, Vector2 L1, Vector2 L2);
    static void ComputeGlobalLine(Vector2& P1, Vector2& P2, const KoRecoRelationFunc::Strokes& features, const std::vector<int>& lines);

    float m_Scale;
    const KoLetterPto& m_Model;
    const std::vector<KoStrokeLine>& m_LLine;
    const std::vector<KoStrokeCurve>& m_LCurve;
    const std::vector<KoStrokeLoop>& m_LLoop;
    const std::vector<Points>& m_LLPnt;
    std::vector<std::vector<Hypot>> m_LLHypot;
    bool m_Verbose = false;
private:
    bool HasGlobalHypot(const GlobalHypot& g, std::vector<int>& counts) const;
    float LastFit(const GlobalHypot& g) const;
    std::optional<KoReach> ownReach;
    const KoReach& reach;
};
}
