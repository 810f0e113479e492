/*
 * Tries tutorial markers that hold back the usual rules until one asked thing is done: a rod is
 * cut, or one eats another. Whether a rod may eat or be dragged is read from the rules in its
 * RlMgr. Markers come from the design factory and pick their rod themselves. Tests that wait for
 * the end keep the marker in a Ref, which turns false once it is gone.
 */
#include "creatures/BlockWorldTest.h"
#include "creatures/rules/RlEat.h"
#include "creatures/rules/RlMgr.h"
#include "engine/device/Sound.h"
#include "levels/tutorials/TutoOneEatOne.h"
#include "levels/tutorials/TutoSlice.h"

class MarkersTest : public BlockWorldTest {
protected:
    // The position is the middle of the rod, so half its value sets its foot on the ground.
    static BT_TetriBlock_Item* Rod(int value, float x) { return NumFactory::Instance().Create_Teriblock_LLL(value, 0, {x, float(value) / 2, 0}); }
    static TutoSlice* Marker(const char* height, const char* number)
    {
        auto config = std::make_shared<TutoSliceConfig>();
        config->SliceHeight = height;
        config->RequestedNum = number;
        return NumSceneDirectoryServices::Instance->designFactory->FindOrInstantiate<TutoSlice>(config);
    }
    // A rule that is held back is missing from the manager, so the lookup gives null and this
    // false.
    static bool Eats(BT_TetriBlock_Item* rod) { return rod->m_RlMgr->GetRule<RlEat>(); }
    static bool IsDragged(BT_TetriBlock_Item* rod) { return rod->m_RlMgr->GetRule<RlDragNDrop>(); }
};
TEST_F(MarkersTest, NobodyEatsUntilTheMarkedRodIsCut)
{
    Rod(3, -4);
    auto* one = Rod(1, -2);
    auto* six = Rod(6, 2);
    Settle();
    Ref<TutoSlice> marker = Marker("4", "6");
    Engine::Step(60);
    ASSERT_EQ(marker->m_BloclOne, six);
    // The rod's foot is at 0, so a cut at height 4 is shown at y 4.
    EXPECT_NEAR(marker->object().Position().y, 4, 0.1f);
    Drag({2, 3}, {5, 5});                                  // it stays
    Drag({-2, 0.5f}, {-4, 2});                             // and this one isn't eaten
    Settle();
    EXPECT_EQ(World(), "1 3 6");
    EXPECT_NEAR(six->object().Position().x, 2, 0.1f);
    // A stroke across the rod at height 4 cuts the 6 into 4 and 2, while the 1 and 3 are
    // untouched. The marker is then gone and eating is allowed again.
    Drag({0, 4}, {4, 4});
    Settle();
    EXPECT_EQ(World(), "1 2 3 4");
    EXPECT_FALSE(marker);
    EXPECT_TRUE(Eats(one));
}
TEST_F(MarkersTest, AMarkerGivesAllRulesBackHoweverItEnds)
{
    auto *two = Rod(2, -4), *four = Rod(4, 0);
    Settle();
    // A marker that finds no rod must remove itself and leave the rules of the others as they
    // were.
    Ref<TutoSlice> none = Marker("1", "9");                // nobody is a 9
    Engine::Step(5);
    EXPECT_FALSE(none);
    EXPECT_TRUE(Eats(two) && Eats(four));

    Ref<TutoSlice> marker = Marker("2", "4");
    Engine::Step(5);
    EXPECT_FALSE(Eats(two) || Eats(four) || IsDragged(four));
    // Cuts the 2 and not the marked 4. This also ends the marker, and the 4, still whole, must get
    // both its rules back.
    two->Slice(1);                                         // another one is cut
    Settle();
    EXPECT_FALSE(marker);
    EXPECT_TRUE(Eats(four) && IsDragged(four));

    auto* three = Rod(3, 4);
    Settle();
    marker = Marker("1", "4");
    Engine::Step(5);
    EXPECT_FALSE(Eats(three));
    // The marked rod vanishes while the marker still refers to it. The marker must notice and free
    // the others.
    four->Destroy(false);                                  // it leaves uncut
    Engine::Step(5);
    EXPECT_FALSE(marker);
    EXPECT_TRUE(Eats(three));
}
TEST_F(MarkersTest, ScissorsRunAgainAndAgain)
{
    Rod(4, 0);
    Settle();
    auto* marker = Marker("2", "4");
    int runs = 0;
    for (int second = 0; second < 20; ++second) {
        Engine::Step(60);
        // Adds 1 for each cutting sound. The list is taken every 60 frames, so no sound is counted
        // twice.
        for (auto& sound : Sound::TakeBegun()) runs += sound.find("INTNUM_Cut") != sound.npos;
    }
    EXPECT_GE(runs, 5);
    EXPECT_TRUE(marker->m_Scissors);
}
TEST_F(MarkersTest, ScissorsBeginWhereAFingerCan)
{
    // At x 0 the scissors come from the left. At 1 and -4.8 the left side is blocked, so they must
    // start on the right and way is -1.
    for (float x : {0.0f, 1.0f, -4.8f}) {                  // on the left of the second another one stands, on that of the third the screen ends
        auto* rod = Rod(4, x);
        if (x == 1) Rod(3, -0.5f);
        Settle();
        auto* marker = Marker("2", "4");
        Engine::Step(40);
        auto from = marker->m_Scissors->Position().XY();
        float way = x ? -1 : 1;
        EXPECT_GT((rod->object().Position().x - from.x) * way, 0);
        // The finger starts 0.3 closer to the rod than the scissors and ends 1.5 from their start,
        // which takes it across. A 4 cut at height 2 gives 2 and 2.
        Drag(from + Vector2{0.3f * way, 0}, from + Vector2{1.5f * way, 0});        // as they do, but for a fingertip
        Settle();
        EXPECT_EQ(World(), x == 1 ? "2 2 3" : "2 2");
        // The halves must go, or they would stand in the way of the next rod and show up in its
        // result.
        for (auto* half : Items()) half->Destroy(false);
        Settle();
    }
}
TEST_F(MarkersTest, AHungryOneWaitsUntilItHasEaten)
{
    auto* one = Rod(1, -2);
    Rod(1, 2);
    Settle();
    auto config = std::make_shared<PropsConfig>();
    config->PrefabName = "TutoOneEatOne";
    config->UniqueInstance = true;
    Ref<TutoOneEatOne> marker = NumSceneDirectoryServices::Instance->designFactory->FindOrInstantiate<TutoOneEatOne>(config);
    Engine::Step(60);
    ASSERT_TRUE(marker);
    ASSERT_EQ(marker->m_BloclOne, one);
    // The marked rod can't be dragged, so the other 1 has to be brought to it. They join to a 2,
    // which ends the marker and must have both rules again.
    Drag({-2, 0.5f}, {0, 3});                              // it stays
    EXPECT_NEAR(one->object().Position().x, -2, 0.1f);
    Drag({2, 0.5f}, {-1.95f, 0.8f});
    Settle();
    EXPECT_EQ(World(), "2");
    EXPECT_FALSE(marker);
    for (auto* rod : WorldContent::All<BT_TetriBlock_Item>()) EXPECT_TRUE(Eats(rod) && IsDragged(rod));
}
