#include "engine/content/Types.h"
#include "shell/texts/AutoMultiligual.h"
#include "shell/texts/NumberFontLocalizer.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov::Localization;
using Language = TextManager::Language;
using SubLanguage = TextManager::SubLanguage;
struct TextsTest : EngineTest {};

TEST_F(TextsTest, EveryLanguageHasTheSameKeys)
{
    TextManager texts;
    EXPECT_EQ(Take(LogType::Error), std::vector<std::string>());       // each gap would be one
    EXPECT_EQ(texts.Get("Title.Play"), "Come and play!");
    EXPECT_EQ(texts.Get("Intro.Player", "Ada"), "Player : Ada");
    EXPECT_EQ(texts.GetDictionary(Language::Norwegian).at("LanguageName"), "norsk");
    for (int twice = 0; twice < 2; ++twice) EXPECT_EQ(texts.Get("Nobody.Knows"), "Nobody.Knows");
    EXPECT_EQ(Take(LogType::Log), std::vector<std::string>{"Localization : Key unknown : Nobody.Knows"});
}
TEST_F(TextsTest, OddLines)
{
    auto texts = TextManager::Read("Test/Odd");
    EXPECT_EQ(texts, (TextManager::Dictionary{{"sum", "1+1=2"}, {" spaced ", " out "}, {"", ""}, {"two", "a\nb"}}));
    EXPECT_TRUE(TextManager::Read("Test/Nowhere").empty());
    EXPECT_EQ(Take(LogType::Error), (std::vector<std::string>{"Failed to parse <no sign>", "Key already in dictionnary : two", "No text found for resource: Test/Nowhere"}));
}
TEST_F(TextsTest, LinesBreakBetweenWordsOrAfterSoManyCharacters)
{
    struct { const char* text; int most; bool anywhere; const char* broken; } cases[] = {
        {"four sixsix ab", 10, false, "four\nsixsix ab"}, {"four sixsix ab", 0, false, "four sixsix ab"}, {"a\nb c", 0, false, "a\nb c"},
        {"åååå øøøøø ab", 10, false, "åååå øøøøø\nab"}, {"いっしょにあそぼうね", 10, true, "いっしょに\nあそぼうね\n"}};
    for (auto& c : cases) EXPECT_EQ(AutoMultiligual::BreakLines(c.text, c.most, c.anywhere), c.broken) << c.text;
}
TEST_F(TextsTest, CulturesOfLanguages)
{
    struct { Language language; SubLanguage region; const char* culture; } cases[] = {
        {Language::French, SubLanguage::None, "fr-FR"}, {Language::French, SubLanguage::Switzerland, "fr-BE"}, {Language::French, SubLanguage::Belgium, "fr-BE"},
        {Language::Norwegian, SubLanguage::Riksmal, "nn-NO"}, {Language::Polish, SubLanguage::None, "pl-PL"}};
    for (auto& c : cases) EXPECT_EQ(TextManager::GetCultureInfoFromLanguagePair(c.language, c.region).Name(), c.culture);
    EXPECT_EQ(TextManager::GetLanguageFromCultureInfo(Culture::Named("nn-NO")), (TextManager::LanguagePair{Language::Norwegian, SubLanguage::Riksmal}));
    EXPECT_EQ(TextManager::GetLanguageFromCultureInfo(Culture::Named("de-DE")), (TextManager::LanguagePair{Language::English, SubLanguage::None}));
}
