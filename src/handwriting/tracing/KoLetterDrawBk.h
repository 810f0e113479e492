#pragma once
#include "handwriting/tracing/KoLetterDraw.h"
#include "shell/texts/TextManager.h"
#include <memory>

namespace Veltrix::Duvorov {
// Finds the path by which a number is learnt, as the schools of a language teach it
class KoLetterDrawBk {
public:
    using Language = Localization::TextManager::Language;
    using Letter = std::shared_ptr<KoLetterDraw>;
    static Letter GetLetter(int number, Language language);
    static Letter GetLetter_LL(const std::string& name);
    static Letter GetCompositeNumber_LL(int number, Language language);         // above 9: digit beside digit
};
}
