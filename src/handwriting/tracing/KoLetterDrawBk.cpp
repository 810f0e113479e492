#include "handwriting/tracing/KoLetterDrawBk.h"
#include <array>
#include <map>

namespace Veltrix::Duvorov {
using enum Localization::Language;

Localization::Language Localization::GetFontCorrespondingToLanguage(Language language)
{
    switch (language) {
    case French: case Finnish: case Norwegian: return language;
    case Swedish: case Danish: return Norwegian;
    default: return English;
    }
}

using Digits = std::array<const char*, 10>;
static const std::map<Localization::Language, Digits> m_LConutryNbr = {
    {French,    {"0", "1bis", "2quad", "3", "4ter", "5", "6", "7",    "8", "9"}},
    {English,   {"0", "1bis", "2quad", "3", "4bis", "5", "6", "7bis", "8", "9"}},
    {Norwegian, {"0", "1",    "2quad", "3", "4bis", "5", "6", "7bis", "8", "9bis"}},
    {Finnish,   {"0", "1",    "2quad", "3", "4bis", "5", "6", "7",    "8", "9bis"}}};

KoLetterDrawBk::Letter KoLetterDrawBk::GetLetter(int number, Language language)
{
    if (number > 9) return GetCompositeNumber_LL(number, language);
    return GetLetter_LL(m_LConutryNbr.at(Localization::GetFontCorrespondingToLanguage(language)).at(size_t(number)));
}
KoLetterDrawBk::Letter KoLetterDrawBk::GetLetter_LL(const std::string& name)
{
    auto letter = std::make_shared<KoLetterDraw>();
    letter->m_Name = name;
    letter->LoadLPnt();
    return letter;
}
KoLetterDrawBk::Letter KoLetterDrawBk::GetCompositeNumber_LL(int number, Language language)
{
    auto whole = std::make_shared<KoLetterDraw>();
    whole->m_Name = std::to_string(number);
    whole->Concat(*GetLetter(number % 10, language), 100, 0);
    float step = number < 20 ? 150 : 200, x = -step / 2;
    for (int rest = number / 10; rest > 0; rest /= 10, x -= step) {
        auto digit = GetLetter(rest % 10, language);
        if (rest == number / 10 && rest % 10 == 1) digit->SetAllStrokeColor({0, 0, 0, 1});
        whole->Concat(*digit, x, 0);
    }
    return whole;
}
}
