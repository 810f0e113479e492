/*
 * Builds the path of a number out of the glyphs of its digits. A number up to 9 is looked up in a
 * table by language and loaded by the name of its glyph; a larger one is joined from such digits,
 * each fetched through `GetLetter` again.
 */
#include "handwriting/tracing/KoLetterDrawBk.h"
#include "engine/content/Content.h"
#include "engine/content/Json.h"
#include "shell/texts/NumberFontLocalizer.h"

namespace Veltrix::Duvorov {
// The glyph of each digit, by the language whose schools teach it so. The digits of labels are made from the same table.
static const std::vector<std::string>& DigitsOf(KoLetterDrawBk::Language language)
{
    static const auto schools = [] {
        // Runs once, at the first call; if it throws, the next call tries again.
        auto file = Content::Load<TextAsset>("RecoNumber/Schools");
        if (!file) throw ContentError("RecoNumber/Schools: no such table");
        return FromJson<TextMap<std::vector<std::string>>>(file->text, JsonForm::Typed);
    }();
    return *schools.Find(EnumName(KindOf<KoLetterDrawBk::Language>(), int(Localization::NumberFontLocalizer::GetFontCorrespondingToLanguage(language))));
}

KoLetterDrawBk::Letter KoLetterDrawBk::GetLetter(int number, Language language)
{
    if (number > 9) return GetCompositeNumber_LL(number, language);
    return GetLetter_LL(DigitsOf(language).at(size_t(number)));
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
    // Goes from the units leftwards: 345 puts 5 at 100, 4 at -100 and 3 at -300. Below 20 the step
    // is smaller, so 12 puts 2 at 100 and 1 at -75.
    auto whole = std::make_shared<KoLetterDraw>();
    whole->m_Name = std::to_string(number);
    whole->Concat(*GetLetter(number % 10, language), 100, 0);
    float step = number < 20 ? 150 : 200, x = -step / 2;
    for (int rest = number / 10; rest > 0; rest /= 10, x -= step) {
        auto digit = GetLetter(rest % 10, language);
        // The first comparison holds only in the first round, so a 1 is coloured only as the tens
        // digit: in 12, not in 21.
        if (rest == number / 10 && rest % 10 == 1) digit->SetAllStrokeColor({0, 0, 0, 1});
        whole->Concat(*digit, x, 0);
    }
    return whole;
}
}
