/*
 * Checks what comes of dropping one number on another, and what the voice says about it. A table
 * of pairs runs through MergeTest, which builds both things, drags one onto the other and compares
 * the world and the spoken words. The quick tests call RlEat::SayAddition and Voice::Say directly
 * and step a few frames at a time, because they are about which words are kept, replaced or
 * delayed when requests follow closely. Reading the begun sounds also removes them, so each look
 * covers only the time since the last one.
 */
#include "BlockWorldTest.h"
#include "creatures/Voice.h"
#include "creatures/rules/RlEat.h"
#include "engine/device/Sound.h"

// The values in below run from the top down, and value is the rod on top of them.
struct Thing { NumType kind; int value; int power = 0; std::vector<int> below = {}; };
// A null said means that the words are not checked, while an empty text demands that no counted
// word was spoken.
struct MergeCase { const char* name; Thing dragged, target; const char* result; const char* said; };

class MergeTest : public BlockWorldTest, public testing::WithParamInterface<MergeCase> {
protected:
    static BT_Generic_Item* Make(const Thing& t, float x)
    {
        if (t.kind == NumType::BALL) return NumFactory::Instance().Create(t.value, t.kind, {x, 4, 0}, false);
        float below = 0;
        for (int b : t.below) below += float(b);
        // The lowest rod is placed at half its own height, so that it starts on the ground: 7 over
        // 5 starts at 2.5. The list runs upwards, so back() is the top rod.
        return NumFactory::Instance().Create_Teriblock_SubValue(t.value, t.power, {x, t.below.empty() ? float(t.value) / 2 : float(t.below.back()) / 2, 0}, t.below).back();
    }
    static Vector2 Middle(BT_Generic_Item* i) { return i->object().Position().XY(); }
    static std::string Said()
    {
        std::string all;
        // Keeps only the words of the spoken language and leaves out the creatures' own calls; a
        // path is cut down to its last part.
        for (auto& path : Sound::TakeBegun()) if (path.find("Duvorov/en") != path.npos && path.find("MOZZLES") == path.npos) all += path.substr(path.rfind('/') + 1) + " ";
        return all;
    }
};
TEST_P(MergeTest, LeavesTheSum)
{
    auto& c = GetParam();
    auto *dragged = Make(c.dragged, -3), *target = Make(c.target, 2);
    Settle();
    // Drops whatever was begun while the two were settling.
    Sound::TakeBegun();
    auto from = Middle(dragged), to = Middle(target);
    // A written number is aimed at by its last digit, the ones.
    if (auto* ball = dynamic_cast<BT_Ball_Item*>(target)) to = Middle(ball->GetLast());
    Drag(from, to + Vector2{0.05f, dragged->m_NumType == NumType::BLOC && target->m_NumType == NumType::BLOC ? 0.3f : 0.05f});
    Settle(240);
    EXPECT_EQ(World(), c.result);
    if (c.said) { EXPECT_EQ(Said(), c.said); }
}
constexpr auto Rod = NumType::BLOC, Ball = NumType::BALL;
// Rods join only within the same place, so 3x10 and 4 stay apart. A sum above ten leaves the rest
// on a ten, as 7 + 5 = 12 gives "2+10". The voice names the target first: 4 dropped on 6 is "6
// PLUS 4". Written 5000 and 6000 also stay apart, while 23 and 9 become 32.
INSTANTIATE_TEST_SUITE_P(All, MergeTest, testing::Values(
    MergeCase{"ThreeOnFour", {Rod, 3}, {Rod, 4}, "7", nullptr},
    MergeCase{"FourOnSix", {Rod, 4}, {Rod, 6}, "10", "6 LIAISON PLUS 4 LIAISON 10 WIN "},
    MergeCase{"SevenOnFive", {Rod, 7}, {Rod, 5}, "2+10", nullptr},
    MergeCase{"TenOnTen", {Rod, 10}, {Rod, 10}, "10+10", "10 LIAISON PLUS 10 LIAISON 20 WIN "},
    MergeCase{"AStackOfTwelveOnThree", {Rod, 7, 0, {5}}, {Rod, 3}, "5+10", nullptr},
    MergeCase{"SevenTensOnFiveTens", {Rod, 7, 1}, {Rod, 5, 1}, "2+10x10", "50 LIAISON PLUS 70 LIAISON 100 LIAISON 20 WIN "},
    MergeCase{"UnequalPlaces", {Rod, 3, 1}, {Rod, 4}, "3x10 4", ""},
    MergeCase{"WrittenTwentyThreeAndNine", {Ball, 9}, {Ball, 23}, "(32)", nullptr},
    MergeCase{"WrittenElevenThousand", {Ball, 6000}, {Ball, 5000}, "(5000) (6000)", ""},
    MergeCase{"AWrittenFiveOnARodOfFour", {Ball, 5}, {Rod, 4}, "9", nullptr},
    MergeCase{"ARodOfThreeOnAWrittenFour", {Rod, 3}, {Ball, 4}, "(7)", nullptr},
    MergeCase{"WrittenTwentyThreeOnThreeTens", {Ball, 23}, {Rod, 3, 1}, "(23) 3x10", ""}),
    [](auto& info) { return std::string(info.param.name); });

// These run through TEST_F and get no parameter, so GetParam must not be called in them.
class QuickMergeTest : public MergeTest {};
TEST_F(QuickMergeTest, TheSumAppearsBehindTheEater)        // which is still there for a moment
{
    for (float x : {-5.f, 5.f}) Make({Rod, 1}, x);
    auto* bite = Make({Rod, 3}, -3);
    Ref<BT_Generic_Item> eater = Make({Rod, 7}, 2);
    Settle();
    Drag(Middle(bite), Middle(eater.get()));
    int together = 0;
    // The reference turns false when the eater is destroyed, which ends the loop.
    for (int i = 0; i < 600 && eater; ++i) {
        // A larger z lies further back, so the new 10 must be behind the one that is still eating.
        for (auto* sum : Items()) if (sum->m_Value == 10) { ++together; EXPECT_GT(sum->Animation()->object().Position().z, eater->Animation()->object().Position().z); }
        Engine::Step();
    }
    // Without this the test would pass even if the two were never seen together.
    EXPECT_GT(together, 0);
}
TEST_F(QuickMergeTest, ATotalIsSaidBeforeTheSumGoesOn)
{
    RlEat::SayAddition(4, 6, Now(), nullptr);
    for (int i = 0; i < 300 && !Said().ends_with("10 WIN "); ++i) Engine::Step();
    // The new sum starts from the total just said, so the 10 is not repeated: "PLUS 5", then 15.
    // It still has to wait, as the silent 12 frames show.
    RlEat::SayAddition(5, 10, Now(), nullptr);
    Engine::Step(12);
    EXPECT_EQ(Said(), "");
    Engine::Step(200);
    EXPECT_EQ(Said(), "PLUS 5 LIAISON 15 LIAISON ");
}
TEST_F(QuickMergeTest, OnlyTheLastSumIsHeard)
{
    RlEat::SayAddition(4, 6, Now(), nullptr);
    Engine::Step(60);
    Said();
    RlEat::SayAddition(5, 15, Now(), nullptr);
    Engine::Step(15);
    EXPECT_EQ(Said(), "");                                 // "6 plus 15 plus 5" would be another sum
    Engine::Step(300);
    EXPECT_EQ(Said(), "15 LIAISON PLUS 5 LIAISON 20 WIN ");
    // The cut also names 4, 6 and 10, but none of its words may be taken as the beginning of the
    // sum that follows.
    Voice::Say({"10", "MINUS", "4", "6"}, Voice::Option::BASE, 10, -4);       // a cut
    Engine::Step(6);
    Said();
    RlEat::SayAddition(4, 6, Now(), nullptr);
    Engine::Step(300);
    EXPECT_EQ(Said(), "6 LIAISON PLUS 4 LIAISON 10 WIN ");
}
TEST_F(QuickMergeTest, ANumberThatWaitsForItsTurnStaysInTheSum)
{
    for (int frames : {0, 6}) {                            // its voice is still being loaded, or it waits for a breath
        RlEat::SayAddition(4, 6, Now(), nullptr);
        Engine::Step(60);
        Voice::Say({"5"}, Voice::Option::BASE, 5);
        Engine::Step(frames);
        Said();
        RlEat::SayAddition(3, 5, Now(), nullptr);
        Engine::Step(240);
        // The 5 is heard once. The one already waiting serves as the first number, and the sum
        // goes on from it with "PLUS 3".
        EXPECT_EQ(Said(), "5 PLUS 3 LIAISON 8 LIAISON ") << frames;
    }
}
TEST_F(QuickMergeTest, QuickTapsDontSpeakIntoTheBreathAfterASum)
{
    RlEat::SayAddition(4, 6, Now(), nullptr);
    Engine::Step(60);
    Said();
    // The second tap comes while the first still waits, and replaces it: only the 2 is heard in
    // the end.
    for (auto* count : {"1", "2"}) {
        Voice::Say({count}, Voice::Option::BASE);
        Engine::Step(6);
    }
    EXPECT_EQ(Said(), "");                                 // "6 plus 2" would be false
    Engine::Step(12);
    EXPECT_EQ(Said(), "2 ");
}
TEST_F(QuickMergeTest, OnlyWhoCountsGoesOnWithoutABreath)
{
    for (auto* count : {"8", "9", "10"}) {
        Voice::Say({count}, Voice::Option::BASE);
        Engine::Step(15);
    }
    Voice::Say({"3"}, Voice::Option::WIN, 3);              // a creature on the ladder's lit spot
    Engine::Step(15);
    EXPECT_EQ(Said(), "8 9 10 ");                          // "10, 3" at one go is 13 in Chinese
    Engine::Step(30);
    EXPECT_EQ(Said(), "3 WIN ");
}
TEST_F(QuickMergeTest, NobodyCallsItsNumberIntoASum)
{
    auto calls = [] { return std::ranges::any_of(FindAll<SoundSource>(), [](auto* s) { return s->IsPlaying() && s->clip->path.find("/MOZZLES/") != std::string::npos; }); };
    auto voice = RlDragNDrop::RandomFileNameVoice(3);
    ASSERT_NE(voice, "");
    Detach(RlDragNDrop::PlayMozzleVoice(voice));
    Engine::Step(6);
    EXPECT_TRUE(calls());
    RlEat::SayAddition(4, 6, Now(), nullptr);
    Engine::Step(2);
    EXPECT_FALSE(calls());
    // While a sum is being said no call is handed out at all; some time after it the names come
    // back.
    EXPECT_EQ(RlDragNDrop::RandomFileNameVoice(3), "");
    Engine::Step(240);
    EXPECT_NE(RlDragNDrop::RandomFileNameVoice(3), "");
}
TEST_F(QuickMergeTest, AHintAndASumAreNotHeardAtOnce)
{
    auto isHinting = [] { return std::ranges::any_of(FindAll<SoundSource>(), [](auto* s) { return s->IsPlaying() && s->clip->path.find("/WORDS/") != std::string::npos; }); };
    auto hint = ProfileContextManager::Speech()->ClipProvider().GetTutorialVoiceoverResourcePaths()[0];
    RlEat::SayAddition(4, 6, Now(), nullptr);
    Engine::Step(20);
    Detach(Voice::SayHint(hint));
    Silence silence;
    Engine::Step(60);
    EXPECT_TRUE(isHinting());
    EXPECT_FALSE(silence.IsThere());
    EXPECT_EQ(Said().find("PLUS"), std::string::npos);
    RlEat::SayAddition(4, 6, Now(), nullptr);
    // Two frames are enough for the new sum to silence a hint that is already playing.
    Engine::Step(2);
    EXPECT_FALSE(isHinting());
    Engine::Step(240);
    Said();
    Detach(Voice::SayHint(hint));
    // No frame passes between the two requests, so the hint must give way before it has made a
    // sound.
    RlEat::SayAddition(4, 6, Now(), nullptr);              // while its clip is loaded
    Engine::Step(240);
    EXPECT_EQ(Said(), "6 LIAISON PLUS 4 LIAISON 10 WIN ");
}
