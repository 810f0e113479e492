/*
 * Checks how sentences are broken into clip names in several languages, with no sound played. A
 * stub provider says which clips exist, the decomposer chooses among them, and its answer is
 * flattened into one string per case, such as 300(LIAISON) 45(WIN), to be compared with a table.
 * The cases share one stub, so the clips it claims to have must be set for the language at hand
 * before each sentence is decomposed.
 */
#include "speech/Decomposer.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include <gtest/gtest.h>
#include <set>

using namespace Nimbal::DorazoZentenceToSpeech;

// Has clips for the numbers below 100, hundreds and thousands, and the operations
struct Recorded : Shared, IDorazoZentenceAudioClipProvider {
    // 777 is the only plain number here that the rule below would refuse, which is why it is
    // expected whole while 345 comes out as 300 and 45.
    std::set<std::string> more{"PLUS", "MINUS", "AND", "1000 MILLIER", "2000 MILLIER", "10000 MILLIER", "1 MILLIER", "21 MILLIER", "100 CENTAINE", "777", "HALF"};
    bool HasAudioClipForNumber(NumberInfo& w, const SupportedLanguage&) override
    {
        int n = -1;
        // 300 passes as a round hundred, but 345 fails each range and has to be split. 12000 fails
        // as well, leaving 12 and 1000 MILLIER, while 10000 passes only when chinese is set.
        return w.IsPause() || more.contains(w.Name) || (ReadNumber(w.Name, n) && n >= 0 && (n <= 100 || (n < 1000 && n % 100 == 0) || (n < 10000 && n % 1000 == 0) || (n < 100000 && n % 10000 == 0 && chinese)));
    }
    // Adds the round ten thousands up to 90000, so that zh 10500 can begin with a single 10000,
    // where ja needs 1 and 10000 MILLIER for 12345.
    bool chinese = false;
    Task<std::string> InitializeLanguage(Culture c) override { co_return c.Language(); }
    const std::vector<std::string>& GetMozzlesReactionsResoucePaths(int) const override { static const std::vector<std::string> none; return none; }
    std::vector<std::string> GetTutorialVoiceoverResourcePaths() const override { return {}; }
    Task<std::shared_ptr<DorazoZentencePlaybackData>> LoadAudioClipsForSentence(std::shared_ptr<DorazoZentencePlaybackData> s) override { co_return s; }
    void UnloadSentenceAudioClips(DorazoZentencePlaybackData&) override {}
    Task<std::shared_ptr<Clip>> LoadAudioClip(std::string) override { co_return nullptr; }
    void UnloadAudioClip(std::shared_ptr<Clip>&) override {}
};
TEST(DecomposerTest, SaysEachNumberByTheRulesOfItsLanguage)
{
    // Each line of words is one entry of the sentence, so the row with 3, PLUS, 4 and 7 holds
    // four. Neighbouring rows often differ in one rule only: pl 22000 takes 2000 MILLIER, pl 25000
    // takes 1000 MILLIER.
    struct { const char* language; const char* words; const char* clips; } cases[] = {
        {"en", "7", "7(WIN)"}, {"en", "345", "300(LIAISON) 45(WIN)"}, {"fr", "1300", "1000(LIAISON) 300(BASE)"}, {"nb", "12000", "12(BASE) 1000 MILLIER(BASE)"},
        {"de", "123456", "100(LIAISON) 23(LIAISON) 1000 MILLIER(LIAISON) 400(LIAISON) 56(WIN)"}, {"en", "100500", "100(BASE) 1000 MILLIER(LIAISON) 500(BASE)"},
        {"pt", "1050", "1000(LIAISON) 50(WIN)"}, {"pt", "1100", "1000(LIAISON) 100(BASE)"}, {"pt", "1234", "1000(BASE) 200(LIAISON) 34(WIN)"}, {"pt", "1250", "1000(BASE) 200(LIAISON) 50(WIN)"}, {"pt", "12050", "12(LIAISON) 1000 MILLIER(LIAISON) AND(MATH) 50(WIN)"},
        {"sv", "150", "100 CENTAINE(LIAISON) 50(WIN)"}, {"sv", "250", "200(LIAISON) 50(WIN)"},
        {"zh", "1005", "1000(LIAISON) 0(LIAISON) 5(WIN)"}, {"zh", "10500", "10000(LIAISON) 0(LIAISON) 500(BASE)"}, {"zh", "234567", "23(LIAISON) 10000 MILLIER(LIAISON) 4000(LIAISON) 500(LIAISON) 67(WIN)"}, {"zh", "11000", "10000(LIAISON) 1000(BASE)"},
        {"zh", "101", "100(LIAISON) 0(LIAISON) 1(WIN)"}, {"zh", "110", "100(LIAISON) 1(LIAISON) 10(WIN)"}, {"zh", "1010", "1000(LIAISON) 0(LIAISON) 1(LIAISON) 10(WIN)"}, {"zh", "120", "100(LIAISON) 20(WIN)"}, {"zh", "15", "15(WIN)"},
        {"nb", "105", "100(LIAISON) AND(MATH) 5(WIN)"}, {"da", "1345", "1000(LIAISON) 300(LIAISON) AND(MATH) 45(WIN)"}, {"nb", "1100", "1000(LIAISON) 100(BASE)"}, {"nb", "100", "100(WIN)"}, {"sv", "305", "300(LIAISON) 5(WIN)"},
        {"es", "21000", "21 MILLIER(BASE) 1000 MILLIER(BASE)"}, {"de", "101000", "100(LIAISON) 1 MILLIER(BASE) 1000 MILLIER(BASE)"},
        {"pl", "22000", "22(BASE) 2000 MILLIER(BASE)"}, {"pl", "12000", "12(BASE) 1000 MILLIER(BASE)"}, {"pl", "25000", "25(BASE) 1000 MILLIER(BASE)"},
        {"ja", "12345", "1(LIAISON) 10000 MILLIER(LIAISON) 2000(LIAISON) 300(LIAISON) 45(WIN)"}, {"ja", "100000", "10(LIAISON) 10000 MILLIER(BASE)"},
        {"en", "777", "777(WIN)"}, {"en", "3\nPLUS\n4\n7", "3(LIAISON) PLUS(LIAISON) 4(LIAISON) 7(WIN)"},
        {"en", "1234567", ""}, {"zh", "1000000", ""}, {"en", "-7", ""}, {"en", "NONSENSE", ""}};       // nothing rather than a wrong number
    auto recorded = std::make_shared<Recorded>();
    for (auto& c : cases) {
        DorazoZentenceDecomposer d(std::make_shared<DorazoZentenceToSpeechConfig>(), recorded);
        d.twoLetterISOLanguageName = c.language;
        // Set on each round, because the stub outlives the decomposer and would otherwise keep the
        // answer of the previous language.
        recorded->chinese = d.twoLetterISOLanguageName == "zh";
        std::string got;
        // A decomposition without clips leaves got empty, which is what the rows with empty clips
        // compare against.
        for (auto& w : d.DecomposeSentenceIntoNumberInfos(SplitLines(c.words), Option::WIN)) got += (got.empty() ? "" : " ") + w.Name + "(" + EnumName(KindOf<Option>(), int(w.Option)) + ")";
        EXPECT_EQ(got, c.clips) << c.language << " " << c.words;
    }
    DorazoZentenceDecomposer time(std::make_shared<DorazoZentenceToSpeechConfig>(), recorded);
    // Lower case input still finds HALF, and the separator also follows the last entry.
    EXPECT_EQ(DorazoZentenceDecomposer::DumpNumberInfoListAsNameAndOption(time.DecomposeSentenceIntoNumberInfos({"half", "3"}, Option::TIME)), "HALF(TIME) | 3(TIME) | ");
    EXPECT_EQ(NumberInfo("WAIT0.5", Option::BASE).WaitLength, 0.5f);
    // A length that cannot be read falls back to 1.
    EXPECT_EQ(NumberInfo("WAITx", Option::BASE).WaitLength, 1);
    EXPECT_EQ(DorazoZentenceDecomposer::ToUpperWithoutDiacritics("l'été"), "L_ETE");
}
