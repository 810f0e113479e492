/*
 * Plays sentences through the real player, stepping the engine by hand, and checks what was begun,
 * recorded or logged. A test first loads a language with Speak, starts a sentence, steps until it
 * has ended with Finish, and then compares the clip names from Said, the samples of a recorded
 * wave file or the logged exceptions. Most state lives in the player, whose list of playing
 * sentences tells when one is over. Said empties the record of begun clips, so each comparison
 * covers only what came after the last one.
 */
#include "engine/drawing/Camera.h"
#include "engine/base/Files.h"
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
        // Skipping returns from here before the player is made, and the test body does not run.
        // TearDown still does, and copes with the null player.
        if (!Content::Exists("Sound/Duvorov/en/BASE/1")) GTEST_SKIP() << "the voices are not made";
        (new SceneObject("Camera"))->Add<Camera>();
        player = std::make_shared<DorazoZentenceToSpeechPlayer>(std::make_shared<DorazoZenteceToSpeechSoundMgrBridge>());
    }
    // The player goes first, while the engine it plays through is still set up.
    void TearDown() override { player = nullptr; EngineTest::TearDown(); }
    void Speak(const char* culture)
    {
        auto ready = player->InitializeLanguage(Culture::Named(culture));
        // Loading advances only as the engine steps, so it is given up to 100 steps rather than
        // waited for without end.
        for (int i = 0; i < 100 && !ready.Done(); ++i) Engine::Step();
        // A failed ASSERT leaves only this helper: the calling test is marked as failed but goes
        // on.
        ASSERT_TRUE(player->CheckInitialized());
    }
    std::string Said()                                     // clips begun, by name
    {
        std::string all;
        // Keeps what follows the last slash, so Sound/Duvorov/en/BASE/1 becomes "1". Taking the
        // paths also clears them for the next call.
        for (auto& path : Sound::TakeBegun()) all += path.substr(path.rfind('/') + 1) + ", ";
        return all;
    }
    // The limit of 1200 steps keeps a sentence that never ends from hanging the run. Reaching it
    // reports nothing here, so the checks after the call have to notice.
    void Finish() { for (int i = 0; i < 1200 && !player->sentencesCurrentlyPlaying.empty(); ++i) Engine::Step(); }
};
TEST_F(SpeechPlayerTest, ASentenceIsHeardWholeAndWithoutHoles)
{
    // No language has been loaded yet, so the call must refuse with -1 instead of an id.
    EXPECT_EQ(player->PlayNumber(1, Option::BASE), -1);
    for (const char* culture : {"en-US", "fr-BE", "pt-BR", "sv-SE", "zh-CN", "tr-TR"}) {
        Speak(culture);
        double expected = 0;
        int clips = 0;
        // Recording starts with word 0, which keeps loading time out of the measured length. By
        // then the clips are loaded, so their lengths can be summed. Each word, the last included,
        // counts for its length less one Overlap, and a pause counts for its WaitLength.
        player->PlayDorazoZentence({"345", "PLUS", "WAIT0.2", "1105", "12450"}, Option::WIN, [&](int word) {
            if (word > 0) return;
            Sound::BeginRecording();
            auto& s = *player->sentencesCurrentlyPlaying.at(0);
            clips = int(s.Words.size());
            for (auto& w : s.Words) expected += (w.IsPause() ? double(w.WaitLength) : double(s.LoadedAddressableAudio[w.Path]->Length())) - Overlap;
        });
        Finish();
        Sound::EndRecording(data / "sum.wav");
        auto wave = Files::Read(data / "sum.wav");
        // The samples follow a 44 byte header and take two bytes each, hence the halving for
        // count.
        auto* samples = reinterpret_cast<const int16_t*>(wave.data() + 44);
        size_t count = (wave.size() - 44) / 2, quiet = 0, longest = 0;
        // Five entries must give more than eight clips, which shows that the numbers really were
        // split.
        EXPECT_GT(clips, 8) << culture;
        EXPECT_GE(double(count) / 44100, expected - 0.001) << culture;                     // a word begins at the first frame that may
        // Each clip may start up to a sixtieth of a second late, so a sentence of 12 clips may run
        // 0.2 seconds over.
        EXPECT_LT(double(count) / 44100, expected + clips / 60.0 + 0.001) << culture;
        // A run of quiet samples grows until a loud one resets it. The limit of 0.5 seconds below
        // is 22050 samples, of which WAIT0.2 alone explains 8820.
        for (size_t i = 0; i < count; ++i) { quiet = std::abs(samples[i]) < 250 ? quiet + 1 : 0; longest = std::max(longest, quiet); }
        EXPECT_LT(double(longest) / 44100, 0.5) << culture;     // the pause, and the quiet of its neighbours
    }
}
TEST_F(SpeechPlayerTest, PausesPartWordsNotNumbers)
{
    // Counts the silences longer than 0.15 seconds, or 6615 samples, in one spoken sentence. A
    // silence is counted when the next loud sample ends it, so the quiet after the last word does
    // not add one.
    auto pauses = [&](const std::vector<std::string>& words) {
        player->PlayDorazoZentence(words, Option::WIN, [](int word) { if (word == 0) Sound::BeginRecording(); });
        Finish();
        Sound::EndRecording(data / "said.wav");
        auto wave = Files::Read(data / "said.wav");
        auto* samples = reinterpret_cast<const int16_t*>(wave.data() + 44);
        int count = 0, quiet = 0;
        for (size_t i = 0; i < (wave.size() - 44) / 2; ++i) {
            if (std::abs(samples[i]) < 60) { ++quiet; continue; }
            count += quiet > 44100 * 0.15;
            quiet = 0;
        }
        return count;
    };
    for (auto& language : Content::Load<DorazoZentenceToSpeechConfig>("DorazoZentenceToSpeechConfig")->supportedLanguages) {
        Speak(language.languageCode.c_str());
        for (auto number : {"1234", "12345", "100000"}) EXPECT_EQ(pauses({number}), 0) << language.languageCode << " " << number;
        // Four words have three gaps. 1200 is made of several clips but must not add a fourth.
        EXPECT_EQ(pauses({"200", "PLUS", "1000", "1200"}), 3) << language.languageCode;
    }
}
TEST_F(SpeechPlayerTest, ItsEndIsReplacedByAnotherTotal)
{
    Speak("en-US");
    // left is the count of waiting words at which the end is replaced, cut is how many words to
    // take off, and leftThen is the count right after. In the second row 105 has begun with its
    // 100, so its 5 is dropped and 200 and 7 follow. In the third row cut is 9, more than the
    // sentence holds: nothing is removed and 7 is added, turning 3 waiting words into 4.
    struct { std::vector<std::string> words; int left, cut; std::vector<std::string> end; int leftThen; const char* heard; } cases[] = {
        {{"3", "PLUS", "2", "5"}, 2, 2, {"102", "105"}, 2, "3 LIAISON, PLUS, 100 LIAISON, 2 LIAISON, 100 LIAISON, 5 LIAISON, "},
        {{"3", "PLUS", "102", "105"}, 0, 1, {"207"}, 1, "3 LIAISON, PLUS, 100 LIAISON, 2 LIAISON, 100 LIAISON, 200 LIAISON, 7 LIAISON, "},        // while the total is being said
        {{"3", "PLUS", "2", "5"}, 3, 9, {"7"}, 4, "3 LIAISON, PLUS, 2 LIAISON, 5 WIN, 7 LIAISON, "}};
    for (auto& c : cases) {
        int id = player->PlayDorazoZentence(c.words, Option::WIN);
        // The word being said is not counted, so four words leave three.
        EXPECT_EQ(player->CountRemainingWordsToPlayInSentence(id), 3);
        while (player->CountRemainingWordsToPlayInSentence(id) > c.left) Engine::Step();
        player->ReplaceEndWithNewSequence(id, c.cut, c.end);
        // Words are counted here, not clips: 102 and 105 make four clips but leave 2.
        EXPECT_EQ(player->CountRemainingWordsToPlayInSentence(id), c.leftThen) << c.heard;
        EXPECT_TRUE(player->IsPlayingSentence(id));
        Finish();
        EXPECT_EQ(Said(), c.heard);
        EXPECT_FALSE(player->IsPlayingSentence(id));
    }
}
TEST_F(SpeechPlayerTest, ASentenceGoesOnWhateverHappensMeanwhile)
{
    Speak("en-US");
    player->PlayDorazoZentence({"1", "WAIT0.04", "NONSENSE", "PLUS", "2"}, Option::BASE);         // a pause shorter than the overlap
    Engine::Step(10);
    // The language changes in the middle of the sentence, which must still be said to its end.
    Speak("de-DE");
    Finish();
    EXPECT_EQ(Said(), "1 LIAISON, PLUS, 2, ");
    // The message names en although German is current by now. The unknown word is left out and the
    // others are still said.
    EXPECT_EQ(Take(LogType::Exception), std::vector<std::string>{"Unknown sound (NONSENSE) in current language (en)"});

    // The listener is told of word 1 before its clip begins, so aborting there keeps 2 from being
    // heard. The 9 is started after the abort and therefore survives it, while the other sentence
    // loses its 5 during the long pause.
    player->PlayDorazoZentence({"1", "2"}, Option::BASE, [&](int word) {
        if (word == 0) return;
        player->AbortAllSentencesPlayback();               // itself included
        player->PlayNumber(9, Option::BASE);
    });
    player->PlayDorazoZentence({"4", "WAIT3", "5"}, Option::BASE);
    Finish();
    EXPECT_EQ(Said(), "1 LIAISON, 4 LIAISON, 9, ");

    // Time slept while paused must not count as time spoken. If it did, the 1 would seem finished
    // after the pause and 2 would begin within the five steps.
    for (double asleep : {0.8, 30.0}) {
        player->PlayDorazoZentence({"1", "2"}, Option::BASE);
        Engine::Step(10);
        Engine::Pause(true);
        Engine::SleepFor(asleep);
        Engine::Pause(false);
        Engine::Step(5);
        EXPECT_EQ(Said(), "1 LIAISON, ") << asleep;        // it is still being said
        Finish();
        EXPECT_EQ(Said(), "2, ");
    }
}
// However a sentence ends, its clips go, and a sentence that is aborted early never speaks
TEST_F(SpeechPlayerTest, NoClipStaysLoaded)
{
    // Stands for a sound that cannot be started: each request gives back null.
    struct Mute : IDorazoZentenceToSpeechAudioPlayerBridge { SoundSource* PlaySound(const std::shared_ptr<Clip>&) override { return nullptr; } };
    auto heard = player, mute = std::make_shared<DorazoZentenceToSpeechPlayer>(std::make_shared<Mute>());
    enum End { Ends, IsAborted, IsAbortedEarly, CannotStart };
    for (End end : {Ends, IsAborted, IsAbortedEarly, CannotStart}) {
        // The member itself is exchanged, because Speak, Finish and the listener below all work on
        // it.
        player = end == CannotStart ? mute : heard;
        Speak("en-US");
        // Weak pointers let the test watch the clips without keeping them loaded itself.
        std::vector<std::weak_ptr<Clip>> clips;
        int id = player->PlayDorazoZentence({"9", "PLUS", "120"}, Option::BASE, [&](int) {
            for (auto& [key, clip] : player->sentencesCurrentlyPlaying.at(0)->LoadedAddressableAudio) clips.push_back(clip);
        });
        if (end == IsAborted) Engine::Step(20);
        // For IsAbortedEarly no step has run since the sentence was started, so the listener has
        // not been called and clips stays empty.
        if (end == IsAborted || end == IsAbortedEarly) player->AbortSentencePlayback(id);
        Finish();
        EXPECT_EQ(Said(), end == Ends ? "9 LIAISON, PLUS, 100 LIAISON, 20, " : end == IsAborted ? "9 LIAISON, " : "");
        Engine::Step(120);                                 // the last sound fades
        EXPECT_EQ(clips.empty(), end == IsAbortedEarly);
        for (auto& clip : clips) EXPECT_TRUE(clip.expired()) << end;
        EXPECT_TRUE(player->sentencesCurrentlyPlaying.empty());
        // One exception for each clip that could not start: 9, PLUS, 100 and 20.
        EXPECT_EQ(Take(LogType::Exception).size(), end == CannotStart ? 4u : 0u);
    }
    // An empty sentence gets no id.
    EXPECT_EQ(player->PlayDorazoZentence(std::vector<std::string>{}, Option::BASE), -1);
}
TEST_F(SpeechPlayerTest, TheCatalogueIsLoadedOnce)
{
    for (int i = 0; i < 3; ++i) {
        auto loaded = DorazoZenteceToSpeechCatalogLoader::LoadDorazoZentenceToSpeechContentCatalog();
        Engine::Step(3);
        EXPECT_TRUE(loaded.Done());
    }
    // Loading again must not register the clip a second time, which would show as more than one
    // path.
    EXPECT_EQ(Content::PathsOf("Sound/Duvorov/en/BASE/1").size(), 1u);
}
TEST_F(SpeechPlayerTest, TheLanguageChosenLastStays)
{
    // Both loads run at once and the one asked for first may finish last. The choice must follow
    // the order of the requests, not the order in which they complete.
    auto german = player->InitializeLanguage(Culture::Named("de-DE")), chinese = player->InitializeLanguage(Culture::Named("zh-CN"));      // less to load
    while (!german.Done() || !chinese.Done()) Engine::Step();
    EXPECT_EQ(player->decomposer->DecomposeSentenceIntoNumberInfos({"7"}, Option::BASE).at(0).Path, "Sound/Duvorov/zh/BASE/7");
}
TEST_F(SpeechPlayerTest, ALanguageWithoutVoicesSpeaksEnglish)
{
    auto config = std::make_shared<DorazoZentenceToSpeechConfig>();
    // Icelandic is in the configuration, so falling back to English comes from its missing clips
    // and not from an unknown language. French is left out, which is why selecting it throws.
    config->supportedLanguages = {{"en"}, {"is"}};
    DorazoZentenceDecomposer decomposer(config, player->audioClipProvider);
    auto used = decomposer.InitializeLanguage(Culture::Named("is-IS"));
    while (!used.Done()) Engine::Step();
    EXPECT_EQ(decomposer.twoLetterISOLanguageName, "en");
    EXPECT_EQ(Take(LogType::Exception), std::vector<std::string>{"no language resources found for language with culture:is-IS. Defaulting to english"});
    EXPECT_EQ(decomposer.DecomposeSentenceIntoNumberInfos({"7"}, Option::BASE).at(0).Path, "Sound/Duvorov/en/BASE/7");
    EXPECT_THROW(decomposer.SelectConfigForLanguage("fr"), LanguageSupportException);
}
TEST_F(SpeechPlayerTest, EachLanguageCountsItsOwnWay)
{
    // The names show which recording was chosen: 75 is "75 B" for fr-BE but plain "75" for fr-FR.
    // A number directly followed by another takes its LIAISON clip, as the 5 before 105 does in
    // pt-BR.
    struct { const char* culture; std::vector<std::string> words; const char* clips; } cases[] = {
        {"fr-BE", {"75"}, "75 B, "}, {"fr-CH", {"75", "85", "95"}, "75 B LIAISON, 85 S LIAISON, 95 B, "}, {"fr-FR", {"75"}, "75, "},
        {"pt-BR", {"100", "PLUS", "5", "105"}, "100, PLUS, 5 LIAISON, 100 LIAISON, 5, "}, {"es-ES", {"100", "PLUS", "200"}, "100, PLUS, 200, "},
        {"en-US", {"1000", "PLUS", "200", "1200"}, "1000, PLUS, 200, 1000 LIAISON, 200, "}, {"en-US", {"12345"}, "12, 1000 MILLIER LIAISON, 300 LIAISON, 45, "},
        {"en-US", {"100000"}, "100 LIAISON, 1000 MILLIER, "}, {"es-ES", {"100000"}, "100 MILLIER LIAISON, 1000 MILLIER, "}, {"zh-CN", {"110", "PLUS", "1"}, "100 LIAISON, 1, 10 LIAISON, PLUS, 1, "}};
    for (auto& c : cases) {
        Speak(c.culture);
        player->PlayDorazoZentence(c.words, Option::BASE);
        Finish();
        EXPECT_EQ(Said(), c.clips) << c.culture;
    }
}
TEST_F(SpeechPlayerTest, WithoutTheWebItPutsNumbersTogetherItself)
{
    Speak("en-US");
    player->audioClipProvider->webBaseAddress = "https://127.0.0.1:1/";
    // Allows clips from the web, whose address has just been pointed where none can be fetched.
    // 345 must then be built from 300 and 45.
    player->decomposer->currentLanguageConfig.assetsSource = LanguageAssetsSource::AddressablePlusWeb;
    std::vector<int> words;
    // Throwing from the listener must neither stop the sentence nor silence later calls. The
    // listener gets clip positions, 0 to 3 for 2, 300, 45 and 7, whereas the remaining count below
    // is in words: three given, two waiting.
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
    // The scene makes its player itself, so the pointer is tested before the player is asked
    // whether it is ready.
    for (int i = 0; i < 100 && !(scene->dorazoZentenceToSpeechPlayer && scene->dorazoZentenceToSpeechPlayer->CheckInitialized()); ++i) Engine::Step();
    // Each press moves on to the next operation, and the fifth row shows the return to PLUS. 123
    // plus 123 is spoken as 200 and 46, and dividing 7 by 0 is announced as 0.
    struct { int a, b; const char* spoken; } cases[] = {{123, 123, "100 23 PLUS 100 23 200 46 "}, {9, 4, "9 MINUS 4 5 "}, {6, 7, "6 MULTIPLIED 7 42 "}, {7, 0, "7 DIVIDED 0 0 "}, {1, 1, "1 PLUS 1 2 "}};
    for (auto& c : cases) {
        scene->number1 = c.a;
        scene->number2 = c.b;
        scene->OnButtonAgain();
        auto& playing = scene->dorazoZentenceToSpeechPlayer->sentencesCurrentlyPlaying;
        // No step runs between two presses, so the previous sentence cannot have ended by itself.
        // The ASSERT also guards the access to playing[0] below.
        ASSERT_EQ(playing.size(), 1u);                     // the last one was cut off
        std::string words;
        for (auto& w : playing[0]->Words) words += w.Name + " ";
        EXPECT_EQ(words, c.spoken);
    }
}
