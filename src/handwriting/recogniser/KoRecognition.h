#pragma once
#include "handwriting/recogniser/KoRecoModel.h"
#include "handwriting/records/KoFile.h"

struct Canvas;

namespace Veltrix::Duvorov {
// Tells which digit a child has written. Strokes are in world units; a digit is recognised from 0.75 to 2.85 units of height.
// Only one recognition may run at a time.
class KoRecognition {
public:
    KoRecognition() : m_LetterBk(KoLetterBk::Start()) {}
    std::shared_ptr<KoLetterBk> m_LetterBk;
    std::vector<KoStrokeLine> m_AllLine;
    std::vector<KoStrokeCurve> m_AllCurve;
    std::vector<KoStrokeLoop> m_AllLoop;
    float m_LengthOfDrawing = 0;
    std::vector<Points> m_LLPnt;
    bool m_LetterFound = false;
    int m_NumLetterFound = -1;                             // in the bank, -1 for none
    float m_ScaleLetterFound = 0, m_PercentLetterFound = 0;
    static inline KoFile m_KoFile;

    // With letter 0 all letters are tried at all sizes; else only that one (the first is 1), at this scale and smoothing
    void AnalyseLLPnt(const std::vector<Points>& _LLPnt, int _WhichLetter, float _WhichScale, int _SmoothLevel);
    void Clear();
    void Reset();

    static Points SmoothLPnt(const Points& points, bool _AddPnt);
    static Points GetLPntRemovingLoops(const Points& points, const std::vector<KoStrokeLoop>& LLoop);
    static float BiggestDist(const Points& points);
    void ComputeLength(const std::vector<Points>& strokes);
    void RepereLesDroites();
    void RepereLesLoops();
    void RepereLesCourbes(int level, const std::vector<KoStrokeLoop>& LLoop);
    void CompareShapeToModels(int _WhichLetter, float _WhichScale);

    KoFile::Info SaveResult_LL(const std::string& _NameTarget, int _ReadabilityTarget) const;
    void SaveResultLocal(const std::string& folder, const std::string& _NameTarget, int _ReadabilityTarget) const;
    std::string SaveResultOnLine() const { return SaveResult_LL("null", 0).ToString(); }
    void GUIDraw(Canvas& canvas) const;                    // what was found, for developers

private:
    std::optional<KoReach> reach;
};
}
