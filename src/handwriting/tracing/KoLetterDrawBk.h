#pragma once
#include "handwriting/tracing/KoLetterDraw.h"
#include <memory>

namespace Veltrix::Duvorov {
namespace Localization {
    // The languages of the game; stored by number
    enum class Language : int { English, French, Norwegian, Swedish, Spanish, Italian, Portuguese, Danish, German, ChineseSimplified, Finnish, Dutch, Turkish, Polish, Japanese };
    Language GetFontCorrespondingToLanguage(Language language);        // the one whose digits are written in this one's schools
}

// Finds the path by which a number is learnt, as the schools of a language teach it
class KoLetterDrawBk {
public:
    using Language = Localization::Language;
    using Letter = std::shared_ptr<KoLetterDraw>;
    static Letter GetLetter(int number, Language language);
    static Letter GetLetter_LL(const std::string& name);
    static Letter GetCompositeNumber_LL(int number, Language language);         // above 9: digit beside digit
};
}
