/*
 * Swipes a finger through rods, balls and blobs and compares the text of World() with the parts
 * that should be left. The parametrised test takes a maker, a stroke and a result from the list at
 * the end; the single tests cover what needs more than one finger, a look at separate frames or a
 * change in the middle of a swipe. Things must settle before the stroke, since its heights are
 * counted from where they stand.
 */
#include "BlockWorldTest.h"
#include "creatures/effects/ItemEffects.h"
#include "creatures/world/SliceManager.h"

// What a swipe leaves; x counts from the thing's middle
struct SliceCase { const char* name; std::function<void()> make; std::vector<Vector2> stroke; const char* result; };
// GoogleTest finds this by its name and argument types and prints the case's name instead of the
// raw bytes of the struct.
static void PrintTo(const SliceCase& c, std::ostream* out) { *out << c.name; }

class SliceTest : public BlockWorldTest, public testing::WithParamInterface<SliceCase> {};
TEST_P(SliceTest, LeavesTheParts)
{
    auto& c = GetParam();
    c.make();
    Settle();
    auto& way = c.stroke;
    Press(0, way[0]);
    // The finger stays down from point to point, so a way of three points is still one swipe.
    for (size_t i = 1; i < way.size(); ++i) Move(0, way[i - 1], way[i], 10);
    Lift(0);
    EXPECT_FALSE(FindFirst<FXNoEat>());                    // a cut is no mistake
    Settle(120);
    EXPECT_EQ(World(), c.result);
}
TEST_F(BlockWorldTest, NothingIsCutWhileTheSlicerIsOff)
{
    auto* slicer = FindFirst<SliceManager>();
    NumFactory::Instance().Create_Teriblock_LLL(7, 0, {0, 3.5f, 0});
    Settle();
    Press(0, {-3, 3});
    Move(0, {-3, 3}, {-1.5f, 3}, 5);
    EXPECT_TRUE(SliceManager::canbeSlided);
    // The finger has come as far as x = -1.5 and has not reached the rod at 0. Switching off must
    // end the swipe under way, so that neither its second half nor a whole new swipe cuts the 7.
    slicer->SetOn(false);                                  // in the middle of a swipe
    EXPECT_FALSE(SliceManager::canbeSlided || slicer->particle);
    Move(0, {-1.5f, 3}, {3, 3}, 5);
    Lift(0);
    Press(0, {3, 3});
    Move(0, {3, 3}, {-3, 3}, 10);
    EXPECT_FALSE(SliceManager::canbeSlided);
    Lift(0);
    EXPECT_EQ(World(), "7");
}
TEST_F(BlockWorldTest, APalmOnTheGlassHindersNoCutButTwoFingersPan)
{
    NumFactory::Instance().Create_Teriblock_LLL(7, 0, {0, 3.5f, 0});
    Settle();
    Press(4, {-3, 6});                                     // both lie on the sky
    Press(0, {-3, 3});
    // Both fingers travel 0.6 to the right in each round, which pans and leaves the 7 whole.
    // Afterwards finger 4 rests while finger 0 makes the same way alone, and that one cuts.
    for (int i = 1; i <= 10; ++i) {
        float x = -3 + 0.6f * float(i);
        Input::MoveFinger(4, Pixels({x, 6}));
        Move(0, {x - 0.6f, 3}, {x, 3}, 1);
    }
    Lift(0);
    EXPECT_EQ(World(), "7");
    Press(0, {-3, 3});
    Move(0, {-3, 3}, {3, 3}, 10);
    Lift(0);
    Engine::Step(10);
    Lift(4);
    Settle(120);
    EXPECT_EQ(World(), "3 4");
}
TEST_F(BlockWorldTest, WhoIsCutIsSeenInEachPicture)
{
    NumFactory::Instance().Create_Teriblock_LLL(7, 0, {0, 3.5f, 0});
    Settle();
    Press(0, {-3, 3});
    for (float x = -3; x < 3; x += 0.5f) {
        Move(0, {x, 3}, {x + 0.5f, 3}, 1);
        // Asked after every half unit of the swipe, so a frame in which the old creature is gone
        // and its parts have no picture yet would be caught.
        auto seen = Items();
        ASSERT_TRUE(!seen.empty() && std::ranges::all_of(seen, [](auto* i) { return i->Animation()->FrameCount() > 0; })) << x;
    }
    Lift(0);
    EXPECT_EQ(World(), "3 4");
}
TEST_F(BlockWorldTest, PartsOfOnesAndTensStandSideBySide)
{
    for (int power : {0, 1}) NumFactory::Instance().Create_Teriblock_LLL(10, power, {float(power), 5, 0});
    Settle();
    Press(0, {-3, 5});
    Move(0, {-3, 5}, {4, 5}, 14);
    Lift(0);
    // Watched step by step, because the sign of a mistake might come and go before the end.
    for (int i = 0; i < 90; ++i) {
        Engine::Step();
        ASSERT_FALSE(FindFirst<FXNoEat>()) << i;
    }
    EXPECT_EQ(World(), "5 5 5x10 5x10");
}
TEST_F(BlockWorldTest, WhatIsCutOffAHeldNumberIsSolid)
{
    NumFactory::Instance().Create<BT_Ball_Item>(34, {-1, 6, 0}, false);
    Settle();
    Press(1, {-1, 6});
    Engine::Step(5);
    Press(0, {-0.5f, 8});
    Move(0, {-0.5f, 8}, {-0.5f, 4}, 10);
    Lift(0);
    EXPECT_EQ(World(), "(30) (4)");
    // Depth 0 takes a box out of the collisions. The 34 is still held by finger 1 when it is cut,
    // and the 4 must not take over such a depth, or it would fall through everything.
    for (auto* item : Items()) if (item->m_Value == 4) { EXPECT_NE(static_cast<BoxCollider*>(item->m_ColliderPhysic.get())->size.z, 0); }
}
static void Rods(std::vector<int> values, int power = 0)   // from the top
{
    float foot = 0;
    for (size_t i = 1; i < values.size(); ++i) foot += float(values[i]);
    // The height given is the middle of the lowest part: {3, 5, 2} gives 2 / 2 = 1 and {7} gives
    // 3.5. The first value is passed by itself and the others as the list, which is empty for a
    // single rod; values itself must not be empty.
    NumFactory::Instance().Create_Teriblock_SubValue(values[0], power, {0, values.size() > 1 ? float(values.back()) / 2 : float(values[0]) / 2, 0}, {values.begin() + 1, values.end()});
}
static void Balls(int value) { NumFactory::Instance().Create(value, NumType::BALL, {-1, 6, 0}, false); }
static void Blob(int x, int y) { SliceManager::CreateBlob(x, y, {0, float(y) / 2, 2}); }
static std::vector<Vector2> Across(float y) { return {{-3, y}, {3, y}}; }
// The stack {3, 5, 2} has joins at heights 2 and 7. A cut at 2 parts it there, while 4.1 counts as
// 4 and goes through the 5, leaving 2+2 below and 6 above. The blob reaches from 0 to 4, so a
// stroke at 4.3 misses it. GoogleTest takes the names from the function at the end, so they must
// be unique and made of letters and digits.
INSTANTIATE_TEST_SUITE_P(All, SliceTest, testing::Values(
    SliceCase{"ARodOfSeven", [] { Rods({7}); }, Across(3), "3 4"},
    SliceCase{"ARodOfSevenTens", [] { Rods({7}, 1); }, Across(4.9f), "2x10 5x10"},
    SliceCase{"AJoin", [] { Rods({3, 5, 2}); }, Across(2), "2 3+5"},
    SliceCase{"TheMiddleOfAStack", [] { Rods({3, 5, 2}); }, Across(4.1f), "2+2 6"},
    SliceCase{"TheLastDigit", [] { Balls(345); }, {{0.45f, 8}, {0.6f, 6.9f}, {0.55f, 4}}, "(340) (5)"},
    SliceCase{"NothingButZeros", [] { Balls(30); }, {{-1.5f, 5.8f}, {1, 6.2f}}, "(30)"},
    SliceCase{"ABlobAcross", [] { Blob(3, 4); }, Across(1), "3*1 3*3"},
    SliceCase{"ABlobsEdge", [] { Blob(3, 4); }, {{-1.5f, 4.3f}, {1.5f, 4.3f}}, "3*4"},
    SliceCase{"Upright", [] { Rods({7}); }, {{0.8f, 9}, {0.8f, 1}}, "7"}),
    [](auto& info) { return std::string(info.param.name); });
