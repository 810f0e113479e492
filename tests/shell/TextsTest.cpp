/*
 * Tests the texts of the game: reading them, breaking them into lines, matching languages with
 * cultures, and changing the language in a running scene. The first tests call the text classes
 * directly. For the last one, preferences, texts, voice and touch are put into a service container
 * before the scene is loaded, and then buttons are pressed with a simulated finger; labels and
 * voice must follow without being told by the test.
 */
#include "engine/content/Types.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scenes.h"
#include "foundation/touch/TouchManager.h"
#include "shell/AppPrefManager.h"
#include "shell/texts/AutoMultiligual.h"
#include "shell/texts/NumberFontLocalizer.h"
#include "speech/SpeechPlayer.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;
using namespace Veltrix::Duvorov::Localization;
using namespace Nimbal::DorazoZentenceToSpeech;
using namespace Nimbal::Persistence;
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
    // An unknown key comes back as its own text, and asking for it twice logs it once.
    for (int twice = 0; twice < 2; ++twice) EXPECT_EQ(texts.Get("Nobody.Knows"), "Nobody.Knows");
    EXPECT_EQ(Take(LogType::Log), std::vector<std::string>{"Localization : Key unknown : Nobody.Knows"});
}
TEST_F(TextsTest, OddLines)
{
    auto texts = TextManager::Read("Test/Odd");
    // A value may itself hold the sign =, blanks around key and value stay, and an empty key is
    // allowed.
    EXPECT_EQ(texts, (TextManager::Dictionary{{"sum", "1+1=2"}, {" spaced ", " out "}, {"", ""}, {"two", "a\nb"}}));
    // A missing resource gives an empty dictionary and an error in the log, not an exception.
    EXPECT_TRUE(TextManager::Read("Test/Nowhere").empty());
    EXPECT_EQ(Take(LogType::Error), (std::vector<std::string>{"Failed to parse <no sign>", "Key already in dictionnary : two", "No text found for resource: Test/Nowhere"}));
}
TEST_F(TextsTest, LinesBreakBetweenWordsOrAfterSoManyCharacters)
{
    // "four sixsix" has 11 characters, so the line breaks before the second word. The 4 + 1 + 5 =
    // 10 characters of the Norwegian line fit, though they take 19 bytes in UTF-8. A limit of 0
    // means none, and breaks already in the text stay. Where a break may fall anywhere, ten
    // Japanese characters with the limit 10 are broken after each five, also after the last.
    struct { const char* text; int most; bool anywhere; const char* broken; } cases[] = {
        {"four sixsix ab", 10, false, "four\nsixsix ab"}, {"four sixsix ab", 0, false, "four sixsix ab"}, {"a\nb c", 0, false, "a\nb c"},
        {"åååå øøøøø ab", 10, false, "åååå øøøøø\nab"}, {"いっしょにあそぼうね", 10, true, "いっしょに\nあそぼうね\n"}};
    for (auto& c : cases) EXPECT_EQ(AutoMultiligual::BreakLines(c.text, c.most, c.anywhere), c.broken) << c.text;
}
TEST_F(TextsTest, CulturesOfLanguages)
{
    // Switzerland and Belgium share the culture fr-BE, so that culture alone doesn't tell which of
    // the two regions was chosen.
    struct { Language language; SubLanguage region; const char* culture; } cases[] = {
        {Language::French, SubLanguage::None, "fr-FR"}, {Language::French, SubLanguage::Switzerland, "fr-BE"}, {Language::French, SubLanguage::Belgium, "fr-BE"},
        {Language::Norwegian, SubLanguage::Riksmal, "nn-NO"}, {Language::Polish, SubLanguage::None, "pl-PL"}};
    for (auto& c : cases) EXPECT_EQ(TextManager::GetCultureInfoFromLanguagePair(c.language, c.region).Name(), c.culture);
    EXPECT_EQ(TextManager::GetLanguageFromCultureInfo(Culture::Named("nn-NO")), (TextManager::LanguagePair{Language::Norwegian, SubLanguage::Riksmal}));
    // A culture without a language of its own here falls back to English with no region.
    EXPECT_EQ(TextManager::GetLanguageFromCultureInfo(Culture::Named("de-DE")), (TextManager::LanguagePair{Language::English, SubLanguage::None}));
}

// A parent taps a flag: heading, digits and voice follow at once
struct FlagsTest : EngineTest {
    void SetUp() override
    {
        EngineTest::SetUp();
        auto storage = std::make_shared<FileBaseDataStorage>(std::make_shared<ObjectFileStorer>(std::make_shared<JsonUtilitySerializor>(), data / "chosen.json"));
        auto texts = std::make_shared<TextManager>();
        preferences = std::make_shared<App::AppPrefManager>(storage, texts);
        preferences->Initialize();
        voice = std::make_shared<DorazoZentenceToSpeechPlayer>(std::make_shared<DorazoZenteceToSpeechSoundMgrBridge>());
        auto services = std::make_shared<Container>("app");
        services->Bind(texts);
        services->Bind(preferences);
        services->Bind<IDorazoZentenceToSpeechPlayer>(voice);
        services->Bind(std::make_shared<TouchManager>());
        // The services have to be in place before the scene is loaded, so that its objects can
        // find them.
        Scenes::SetAppServices(services);
        LoadScene("Flags");
        Engine::Step(2);
    }
    // Lets go of the fixture's shared objects first, so that these pointers don't keep them alive
    // beyond the engine's tear-down.
    void TearDown() override { preferences = nullptr; voice = nullptr; EngineTest::TearDown(); }
    static TextLabel& Label(const char* name) { return *Find(name)->Get<TextLabel>(); }
    std::string Tap(const char* button)                    // answers what is said from now on
    {
        // The button's place in the world is turned into a point on the screen, so the press takes
        // the way of a real finger.
        Input::PressFinger(0, Camera::Main()->WorldToScreen(Find(button)->Position()).XY());
        Engine::Step(2);
        // The button shrinks while it is pressed and must be back at nearly full size a second
        // after the finger is lifted.
        EXPECT_LT(Find(button)->LocalScale().x, 1);
        Input::LiftFinger(0);
        Engine::Step(60);
        EXPECT_GT(Find(button)->LocalScale().x, 0.99f);
        // Two letters for the language, then the region of the sound clips: "nb" and "ALT" make
        // "nbALT". The region can be empty, as in "fr".
        return voice->decomposer->twoLetterISOLanguageName + voice->audioClipProvider->languageRegion1;
    }
    std::shared_ptr<App::AppPrefManager> preferences;
    std::shared_ptr<DorazoZentenceToSpeechPlayer> voice;
};
TEST_F(FlagsTest, HeadingDigitsAndVoiceFollowATap)
{
    EXPECT_EQ(Label("Heading").text, "Come and play!");
    EXPECT_EQ(Label("Norwegian/Name").text, "norsk");
    EXPECT_EQ(Find("Norwegian/Flag")->Get<SpriteRenderer>()->picture->name, "Flag_nb-NO");
    // Belgium is a region of French and isn't shown while English is chosen.
    EXPECT_FALSE(Find("Belgium")->IsActive());
    EXPECT_EQ(Tap("Norwegian"), "nbALT");
    EXPECT_EQ(Label("Heading").text, "Kom og lek!");
    // The chosen button has the default colour; once another is chosen, it must lose it.
    EXPECT_EQ(Label("Norwegian/Name").colour, Colour());
    EXPECT_EQ(Tap("French"), "fr");
    EXPECT_NE(Label("Norwegian/Name").colour, Colour());
    EXPECT_EQ(Tap("Switzerland"), "frB");
    EXPECT_EQ(Label("Switzerland").colour, Colour());
    EXPECT_NE(Label("France").colour, Colour());
    EXPECT_EQ(Tap("French"), "frB");                       // the region stays
    EXPECT_EQ(Label("Digits").font->name, "Duvorov-America");          // digits are those of the language in which the label was made
}
