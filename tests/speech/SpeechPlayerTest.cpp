#include "engine/Camera.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "speech/TestScene.h"
#include "support/EngineTest.h"

using namespace Nimbal::DorazoZentenceToSpeech;

class SpeechPlayerTest : public EngineTest {
protected:
    std::shared_ptr<DorazoZentenceToSpeechPlayer> player;
    std::vector<std::string> said;
    void SetUp() override
    {
        EngineTest::SetUp();
        if (!Content::Exists("Sound/Duvorov/en/BASE/1")) GTEST_SKIP() << "the voices are not made";
        (new SceneObject("Camera"))->Add<Camera>();
        player = std::make_shared<DorazoZentenceToSpeechPlayer>(std::make_shared<DorazoZenteceToSpeechSoundMgrBridge>());
    }
    void TearDown() override { player = nullptr; EngineTest::TearDown(); }
    void Speak(const char* culture)
    {
        auto ready = player->InitializeLanguage(Culture::Named(culture));
        for (int i = 0; i < 100 && !ready.Done(); ++i) Engine::Step();
        ASSERT_TRUE(player->CheckInitialized());
    }
    std::string Said()                                     // clips begun, by name
    {
        std::string all;
        for (auto& path : Sound::TakeBegun()) all += path.substr(path.rfind('/') + 1) + ", ";
        return all;
    }
    void Finish() { for (int i = 0; i < 1200 && !player->sentencesCurrentlyPlaying.empty(); ++i) Engine::Step(); }
};
TEST_F(SpeechPlayerTest, ASentenceIsHeardWholeAndWithoutHoles)
{
    EXPECT_EQ(player->PlayNumber(1, Option::BASE), -1);
    Speak("en-US");
    Sound::BeginRecording();
    int id = player->PlayDorazoZentence({"3", "PLUS", "WAIT0.2", "4", "7"}, Option::WIN);
    double began = RealNow(), length = 0;
    Engine::Step(6);
    EXPECT_EQ(Said(), "3 LIAISON, ");
    auto& sentence = *player->sentencesCurrentlyPlaying.at(0);
    for (auto& [key, clip] : sentence.LoadedAddressableAudio) length += double(clip->Length());
    EXPECT_EQ(player->CountRemainingWordsToPlayInSentence(id), 4);
    Finish();
    Sound::EndRecording(data / "sum.wav");
    EXPECT_EQ(Said(), "PLUS, 4 LIAISON, 7 WIN, ");
    EXPECT_NEAR(RealNow() - began, length + 0.2 - 5 * Overlap, 0.12);
    auto wave = Files::Read(data / "sum.wav");
    auto* samples = reinterpret_cast<const int16_t*>(wave.data() + 44);
    size_t count = (wave.size() - 44) / 2, quiet = 0, longest = 0;
    for (size_t i = 44100 / 5; i < count * 8 / 10; ++i) { quiet = std::abs(samples[i]) < 250 ? quiet + 1 : 0; longest = std::max(longest, quiet); }
    EXPECT_LT(double(longest) / 44100, 0.2 + 0.2);         // the pause, and the quiet of its neighbours
    EXPECT_FALSE(player->IsPlayingSentence(id));
}
TEST_F(SpeechPlayerTest, ItsEndIsReplacedByAnotherTotal)
{
    Speak("en-US");
    int id = player->PlayDorazoZentence({"3", "PLUS", "2", "5"}, Option::WIN);
    while (player->CountRemainingWordsToPlayInSentence(id) > 2) Engine::Step();
    player->ReplaceEndWithNewSequence(id, 2, {"102", "105"});
    Said();
    Finish();
    EXPECT_EQ(Said(), "100 LIAISON, 2 LIAISON, 100 LIAISON, 5 LIAISON, ");
    int other = player->PlayDorazoZentence({"9"}, Option::BASE);
    player->AbortSentencePlayback(other);                  // while its clip still loads
    Engine::Step(30);
    EXPECT_EQ(Said(), "");
    EXPECT_TRUE(player->sentencesCurrentlyPlaying.empty());
    EXPECT_EQ(player->PlayDorazoZentence(std::vector<std::string>{}, Option::BASE), -1);
}
TEST_F(SpeechPlayerTest, BelgiansSaySeptante)
{
    Speak("fr-BE");
    player->PlayNumber(75, Option::BASE);
    Finish();
    EXPECT_EQ(Said(), "75 B, ");
}
TEST_F(SpeechPlayerTest, WithoutTheWebItPutsNumbersTogetherItself)
{
    Speak("en-US");
    player->audioClipProvider->webBaseAddress = "https://127.0.0.1:1/";
    player->decomposer->currentLanguageConfig.assetsSource = LanguageAssetsSource::AddressablePlusWeb;
    std::vector<int> words;
    int id = player->PlayDorazoZentence({"2", "345", "7"}, Option::WIN, [&](int word) { words.push_back(word); throw Failure("a listener's own"); });
    EXPECT_EQ(player->CountRemainingWordsToPlayInSentence(id), 2);
    Finish();
    EXPECT_EQ(Said(), "2 LIAISON, 300 LIAISON, 45 LIAISON, 7 WIN, ");
    EXPECT_EQ(words, (std::vector<int>{0, 1, 2, 3}));
    EXPECT_EQ(Take(LogType::Exception).size(), 4u);
}
TEST_F(SpeechPlayerTest, TheDemonstrationDoesItsSums)
{
    auto* scene = (new SceneObject("Speech"))->Add<Nimbal::DorazoZentenceToSpeech::Test::TestScene>();
    scene->cycleThroughAllOperations = true;
    for (int i = 0; i < 100 && !(scene->dorazoZentenceToSpeechPlayer && scene->dorazoZentenceToSpeechPlayer->CheckInitialized()); ++i) Engine::Step();
    struct { int a, b; const char* spoken; } cases[] = {{123, 123, "100 23 PLUS 100 23 200 46 "}, {9, 4, "9 MINUS 4 5 "}, {6, 7, "6 MULTIPLIED 7 42 "}, {7, 0, "7 DIVIDED 0 0 "}, {1, 1, "1 PLUS 1 2 "}};
    for (auto& c : cases) {
        scene->number1 = c.a;
        scene->number2 = c.b;
        scene->OnButtonAgain();
        auto& playing = scene->dorazoZentenceToSpeechPlayer->sentencesCurrentlyPlaying;
        ASSERT_EQ(playing.size(), 1u);                     // the last one was cut off
        std::string words;
        for (auto& w : playing[0]->Words) words += w.Name + " ";
        EXPECT_EQ(words, c.spoken);
    }
}
