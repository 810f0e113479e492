#pragma once
#include "handwriting/recogniser/KoStroke.h"
#include <string>

namespace Veltrix::Duvorov {
// One way of writing a digit: standing on y = 0, about 1.5 high, around x = 0
class KoLetterPto {
public:
    using Strokes = KoRecoRelationFunc::Strokes;
    KoLetterPto(std::string name, const Strokes& features);
    std::string m_Name;                                    // begins with the digit
    Strokes m_LStroke;                                     // curves first
    std::vector<std::vector<KoRecoRelation>> m_LLStrokeLink;
    float m_Length = 0;
    int GetNum() const;                                    // -1 without a name
    size_t NbLinesIfOnlyLines() const;                     // 0 when it has curves or loops
};

// All ways of writing that are recognised
class KoLetterBk {
public:
    std::vector<std::shared_ptr<KoLetterPto>> m_LLetter;
    static inline std::shared_ptr<KoLetterBk> Inst;        // the one started last: searches read it
    static std::shared_ptr<KoLetterBk> Start();
    std::shared_ptr<KoLetterPto> CreateLetter(const std::string& _Name, const KoLetterPto::Strokes& features);
};
}
