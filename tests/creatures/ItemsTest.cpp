/*
 * Exercises number creatures in a simulated block world: rods that stack, written numbers made of
 * digit balls, and blobs. A test creates items through NumFactory, lets them settle, plays fingers
 * with Press, Move, Lift and Drag, and compares the World() text or single positions, sounds and
 * movie frames. Time passes only through the steps a test asks for, so the frame counts between
 * touches are part of what is tested. The cases cover splitting, merging, refusing a place, and
 * letting go while something else is still going on.
 */
#include "creatures/rules/RlEat.h"
#include "BlockWorldTest.h"
#include "creatures/actions/EatingActions.h"
#include "creatures/animation/FlashManager.h"
#include "creatures/animation/SWF_Animation.h"
#include "creatures/effects/ItemEffects.h"
#include "creatures/world/FloorScrollScript.h"
#include "creatures/world/SliceManager.h"
#include "engine/base/Format.h"
#include "engine/drawing/Renderer.h"
#include "engine/device/Sound.h"

class ItemsTest : public BlockWorldTest {
protected:
    // "5 at 0 -2, ...": values with their places, in the order given
    template<class T> static std::string Places(const std::vector<T*>& all)
    {
        std::string text;
        for (auto* i : all) {
            auto at = i->object().Position();
            // Rounds to two decimals, and adding 0.f turns a negative zero into a plain one, so
            // -0.001 prints as 0. The place is shown only when the power is not zero: value 4 with
            // power 1 gives "4x10".
            text += (text.empty() ? "" : ", ") + std::to_string(i->m_Value) + (i->m_TenPow ? "x" + std::to_string(PowerOfTen(i->m_TenPow)) : "") + " at " + ToText(std::round(at.x * 100) / 100 + 0.f) + " " + ToText(std::round(at.y * 100) / 100 + 0.f);
        }
        return text;
    }
    // No frame is stepped after the lift, so the caller has to step before it looks at the result.
    static void Tap(Vector2 at, int frames = 3) { Press(0, at); Engine::Step(frames); Lift(0); }
};

TEST_F(ItemsTest, TheFactoryPutsNumbersInTheirPlace)
{
    auto& f = NumFactory::Instance();
    // With the flag, 345 becomes one rod for each place; without it, 25 becomes a 5 and two rods
    // of ten. Balls stand one unit apart with the ones at the right, and a zero digit gets a ball
    // too: 105 puts 5 at x 3, 0 at 2 and 1 at 1. For 12345 the list ends at the thousands, yet x 1
    // stays free for the digit before them.
    struct { int value; NumType kind; bool flag; const char* made; } cases[] = {
        {345, NumType::BLOC, true, "5 at 1 6, 4x10 at 1 6, 3x100 at 1 6"},
        {25, NumType::BLOC, false, "5 at 1 6, 10 at 1 6, 10 at 1 6"},
        {12345, NumType::BLOC, true, "5 at 1 6, 4x10 at 1 6, 3x100 at 1 6, 2x1000 at 1 6"},
        {105, NumType::BALL, false, "5 at 3 6, 0x10 at 2 6, 1x100 at 1 6"},
        {12345, NumType::BALL, false, "5 at 5 6, 4x10 at 4 6, 3x100 at 3 6, 2x1000 at 2 6"},
        {0, NumType::BLOC, false, ""}, {0, NumType::BALL, false, ""}, {4, NumType::BLOB, false, ""}};
    for (auto& c : cases) EXPECT_EQ(Places(f.CreateL(c.value, c.kind, {1, 6, 0}, c.flag)), c.made) << c.value;
    // The values below are given from the top down, while the result runs from the bottom up. Each
    // rod is placed higher by the value of the one beneath it: 1, then 1 + 4 = 5, then 5 + 2 = 7.
    EXPECT_EQ(Places(f.Create_Teriblock_SubValue(3, 0, {0, 1, 0}, {2, 4})), "4 at 0 1, 2 at 0 5, 3 at 0 7");
    EXPECT_EQ(f.Create(0, NumType::BALL, {}, false), nullptr);
    EXPECT_THROW(f.Create_Teriblock_LLL(11, 0, {}), std::exception);
}
TEST_F(ItemsTest, AStackTurnsAndIsCountedAsOne)
{
    // From bottom to top this is 2, 5, 3, ten units high in all, and the root of the stack is its
    // top rod.
    auto rods = NumFactory::Instance().Create_Teriblock_SubValue(3, 0, {0, 1, 0}, {5, 2});
    auto *top = rods[2], *middle = rods[1], *low = rods[0];
    Settle();
    for (auto* rod : rods) EXPECT_EQ(rod->GetFullValue(), 10);
    EXPECT_EQ(middle->GetItmRecursivlyUP(), (BT_Generic_Item::Items{middle, top}));
    EXPECT_EQ(middle->GetItmRecursivlyDOWN(), (BT_Generic_Item::Items{middle, low}));
    EXPECT_EQ(middle->GetRoot(), top);
    // The middle of the 3 is at 8.5 above the ground and the middle of the whole stack at 5, hence
    // 3.5.
    EXPECT_NEAR(top->ComputeCenterPosition().y, top->object().Position().y - 3.5f, 1e-4);
    top->SetKinematic();
    top->InitRotInterpol(90, true);
    Engine::Step();
    auto at = top->object().Position();
    // After a quarter turn the stack lies to the right of its root. Middles are half of each rod
    // apart: 1.5 + 2.5 = 4 to the 5, and another 2.5 + 1 = 3.5 to the 2.
    EXPECT_EQ(middle->object().Position().XY(), (at + Vector3{4, 0, 0}).XY());
    EXPECT_EQ(low->object().Position().XY(), (at + Vector3{7.5f, 0, 0}).XY());
    middle->DestroyJoint_Up();
    Engine::Step();
    // Cutting above the 5 frees the 3, and the 5 keeps the 2 below it. The record made next
    // therefore counts 7 in full, with only the 2 as a part.
    EXPECT_EQ(World(), "3 5+2");
    auto record = middle->GenerateConfig();
    EXPECT_EQ(record->FullValue, 7);
    EXPECT_EQ(record->SubValue, std::vector<int>{2});
}
TEST_F(ItemsTest, AWrittenNumberIsSplitByTapsAndFolds)
{
    // Clears the world first and steps before and after creating, so a case sees nothing of the
    // one before it.
    auto make = [](int value) { for (auto* i : Items()) i->Destroy(false); Engine::Step(2); auto* b = NumFactory::Instance().Create<BT_Ball_Item>(value, {0, 6, 0}, false); Engine::Step(2); return b; };
    // Each tap takes one unit of the tapped place: two taps on the tens of 305 take 20 and leave
    // 285, although that digit is a zero. Taking everything, as with five taps on 5 or two on the
    // tens of 20, leaves the number whole.
    struct { int number, place, taps; const char* left; } cases[] = {
        {305, 1, 2, "(20) (285)"}, {47, 1, 3, "(17) (30)"}, {5, 0, 3, "(2) (3)"}, {5, 0, 5, "(5)"}, {305, 2, 1, "(100) (205)"}, {20, 1, 2, "(20)"}};
    for (auto& c : cases) {
        auto* ball = make(c.number)->GetLast();
        // GetLast gives the ones, and each m_Follow leads one place higher.
        for (int i = 0; i < c.place; ++i) ball = ball->m_Follow.get();
        for (int i = 0; i < c.taps; ++i) { Tap(ball->object().Position().XY()); Engine::Step(2); }
        Engine::Step(30);
        EXPECT_EQ(World(), c.left) << c.number;
    }
    auto* three = make(305);
    three->Fold();
    Engine::Step(2);
    EXPECT_EQ(World(), "(300) (5)");
    EXPECT_TRUE(three->IsFold);
    EXPECT_EQ(three->object().Below<Ball_fire_controller>()->object().Children().size(), 2u);
    three->UnFold();
    Engine::Step(2);
    // Unfolding brings back a ball for each digit, three for 300 and one for 5, but the two
    // numbers stay apart.
    EXPECT_EQ(Items().size(), 4u);
    EXPECT_EQ(World(), "(300) (5)");
    make(300)->Fold();
    Tap({0, 6});
    Engine::Step(30);
    EXPECT_EQ(World(), "(100) (200)");
    for (auto* part : Items()) EXPECT_TRUE(static_cast<BT_Ball_Item*>(part)->IsFold);        // flames stay flames
}
TEST_F(ItemsTest, AWrittenNumberStaysWhereItIsPutDown)
{
    LoadScene("BlockWorld");
    Engine::Step(60);
    // Eight directions, 45 degrees apart, each 1.8 units long, for a short and a long number.
    for (int value : {23, 4718}) for (int way = 0; way < 8; ++way) {
        for (auto* i : Items()) i->Destroy(false);
        Engine::Step(2);
        auto* ball = NumFactory::Instance().Create<BT_Ball_Item>(value, {0, 6, 0}, false)->GetRoot();
        Settle(60);
        float a = float(way) * 45 * ToRadians;
        Vector2 from = ball->object().Position().XY(), to = from + Vector2{std::cos(a), std::sin(a)} * 1.8f;
        Press(0, from);
        Move(0, from, to, 60);
        // The finger rests before it lifts, so the number is expected where the finger stopped and
        // not further along its way.
        Engine::Step(10);
        Lift(0);
        Engine::Step(300);
        EXPECT_LT(Distance(ball->object().Position().XY(), to), 0.5f) << value << " " << way;
        EXPECT_EQ(World(), "(" + std::to_string(value) + ")");
    }
    auto* flame = NumFactory::Instance().Create<BT_Ball_Item>(300, {0, 11, 0}, true);      // where it was made, too
    Engine::Step(120);
    EXPECT_LT(Distance(flame->object().Position().XY(), {0, 11}), 0.5f);
}
TEST_F(ItemsTest, NoCrossAppearsWhileTheHandStillAims)
{
    auto* waits = NumFactory::Instance().Create(5000, NumType::BALL, {-3, 4, 0}, false);
    auto* held = NumFactory::Instance().Create(400, NumType::BALL, {0, 8, 0}, false);
    Engine::Step(90);
    // Aims one column to the right of the ball that Create returned, and comes from 1.2 units
    // above it, so that the hand passes close by other places before it arrives.
    Vector2 from = held->object().Position().XY(), zero = waits->object().Position().XY() + Vector2{1, 0}, above = zero + Vector2{0, 1.2f};
    Press(0, from);
    Move(0, from, above, 40);
    Move(0, above, zero, 24);
    // Checked before the lift, since a cross must not show while the finger is down. The drop
    // itself then gives 5000 + 400 = 5400.
    EXPECT_FALSE(FindFirst<FXNoEat>());
    Lift(0);
    Settle(120);
    EXPECT_EQ(World(), "(5400)");
}
TEST_F(ItemsTest, ABlobRegroupsAcrossPlaces)
{
    // Only two of the four change: ten ones become a single ten, and four tens become four rods of
    // 10. Ten of power 3 and four ones keep their 2 by 2 blob.
    struct { int value, power; const char* left; } cases[] = {{10, 3, "2*2"}, {10, 0, "1x10"}, {4, 1, "10 10 10 10"}, {4, 0, "2*2"}};
    for (auto& c : cases) {
        for (auto* i : Items()) i->Destroy(false);
        auto* made = SliceManager::CreateBlob(2, 2, {0, 1, 2});
        auto* blob = made->Below<BT_Blob_Item>();
        // Value and power are set by hand, so the same 2 by 2 shape can stand for different
        // numbers.
        blob->m_Value = c.value;
        blob->m_TenPow = c.power;
        Settle(40);
        Tap({0, 1});
        Engine::Step(33);                                  // too slow for a double touch
        Tap({0, 1});
        Engine::Step(3);
        EXPECT_EQ(World(), "2*2");
        // Keeps the second slow tap from pairing with the next one. The two taps that follow are
        // 15 frames apart and do count as a double touch.
        Engine::Step(40);
        Tap({0, 1});
        Engine::Step(15);
        Tap({0, 1});
        Engine::Step(3);
        EXPECT_EQ(World(), c.left) << c.value << " " << c.power;
    }
}
TEST_F(ItemsTest, MoviesPlayWhatTheCreatureDoes)
{
    auto* rod = NumFactory::Instance().Create_Teriblock_LLL(8, 0, {0, 4, 0});
    std::vector appearing{-10};
    auto* ten = Act_CreateNumbList::Action(appearing, {3, 0.5f, 0}, nullptr, nullptr, 0, true);
    Engine::Step(3);
    // Steps n frames and returns the lowest and highest movie frame seen. A loop shows its whole
    // range this way, provided n covers at least one round of it.
    auto frames = [](SWF_Animation* m, int n) { int low = 1000, high = 0; for (; n > 0; --n) { Engine::Step(); low = std::min(low, m->CurrentFrame()); high = std::max(high, m->CurrentFrame()); } return std::to_string(low) + " " + std::to_string(high); };
    auto* body = rod->Animation();
    EXPECT_EQ(ten->Animation()->GetCurrentAnim(), "Appear");
    ten->Animation()->ishold = true;                       // it appears to its end all the same
    EXPECT_EQ(ten->Animation()->GetCurrentAnim(), "Appear");
    body->ishold = true;
    Engine::Step(2);
    EXPECT_EQ(frames(body, 60), "59 66");
    Engine::Step(20);
    EXPECT_EQ(ten->Animation()->GetCurrentAnim(), "Hold");
    body->ishold = false;
    Engine::Step(2);
    EXPECT_EQ(body->GetCurrentAnim(), "Idle");
    Engine::Step(14 * 60);
    EXPECT_EQ(body->GetCurrentAnim(), "EMPTY");            // stands still
    int waited = 14;
    // Idling comes back after a wait that is not fixed, so it is polled every 60 frames. The bound
    // of 40 ends the loop even if it stays away, and the check below then fails.
    while (body->GetCurrentAnim() != "Idle" && waited < 40) { Engine::Step(60); ++waited; }
    EXPECT_LE(waited, 36);
}
TEST_F(ItemsTest, TheViewGlidesAndIsPushedBack)
{
    auto* camera = &Camera::Main()->object();
    Find("Min")->SetPosition({-5, -100, 0});
    Find("Max")->SetPosition({5, 100, 0});
    // The result is subtracted from the camera's x. Between the limits 97% of a step counts: 0.15
    // gives 0.1455. At a limit an outward step becomes 3% of itself inwards: from -5, 0.15 gives
    // -0.0045 and the camera ends at -4.9955. From -6, outside the limits, the step back in counts
    // in full and ends at -5.85.
    struct { float x, by, moved; } cases[] = {{0, 0.15f, 0.1455f}, {0, -0.15f, -0.1455f}, {-5, 0.15f, -0.0045f}, {5, -0.15f, 0.0045f}, {-6, -0.15f, -0.15f}};
    for (auto& c : cases) {
        camera->SetPosition({c.x, 6, -50});
        // With true as the second argument the way is only worked out and the camera stays put;
        // the call with false applies it.
        EXPECT_NEAR(FloorScrollScript::move({c.by, 0, 0}, true).x, c.moved, 1e-5) << c.x << " " << c.by;
        EXPECT_EQ(camera->Position().x, c.x);
        FloorScrollScript::move({c.by, 0, 0}, false);
        EXPECT_NEAR(camera->Position().x, c.x - c.moved, 1e-5);
    }
}
TEST_F(ItemsTest, TheHeldOneIsDrawnInFront)
{
    FlashManager order;
    std::vector<SWF_Animation*> all;
    for (int i = 0; i < 25; ++i) { all.push_back((new SceneObject("Le1"))->Add<SWF_Ball>()); order.Add(all.back()); }
    // Depths are read only after UpdatePriority, which lets changes of order reach the objects.
    auto depth = [&](int i) { order.UpdatePriority(); return all[size_t(i)]->object().Position().z; };
    EXPECT_FLOAT_EQ(depth(2), 0.02f);
    // Movies lie 0.01 apart in their order, but the 25th is at 0.2 and not at 0.24.
    EXPECT_FLOAT_EQ(depth(24), 0.2f);
    order.ShowOnTop(all[2]);
    EXPECT_FLOAT_EQ(depth(2), 0);
    EXPECT_FLOAT_EQ(depth(0), 0.01f);
    DestroyNow(&all[0]->object());
    // The order is now 2, 0, 1, and destroying 0 does not move 1 forward to 0.01: it keeps its
    // 0.02.
    EXPECT_FLOAT_EQ(depth(1), 0.02f);
}
TEST_F(ItemsTest, LandingsAreHeardAndOtherPlacesAreThrownOff)
{
    auto& f = NumFactory::Instance();
    auto* low = f.Create_Teriblock_LLL(4, 0, {0, 2, 0});
    Settle(120);
    auto heard = [](const char* sound) { auto all = Sound::TakeBegun(); return std::ranges::count(all, sound); };
    auto shade = [&] { return low->shadow->Get<Renderer>()->material->tint.a; };
    EXPECT_NEAR(shade(), 0.5f, 0.01f);
    // The count is thrown away. The call is there to empty the list of begun sounds, so that the
    // first landing is not counted below.
    heard("");
    for (auto [height, sounds] : {std::pair{1.f, 0}, {3.f, 1}}) {      // at 4.4 and 7.7 units a second
        low->SetTimedKinematic(0.01f);
        low->object().SetPosition({0, 2 + height, 0});
        Engine::Step();
        // The shadow's alpha is 0.5 at rest and drops by a twentieth for each unit of height, so 3
        // units up it is 0.35.
        EXPECT_NEAR(shade(), 0.5f - height / 20, 0.02f);
        Engine::Step(90);
        EXPECT_EQ(heard("Sound/INTNUM_rebondv2_02"), sounds) << height;
    }
    // A place 0.9 to the side is still accepted, while 0.4 overlaps the rod too far. The sound
    // tells the two outcomes apart.
    for (auto [x, isRefused] : {std::pair{-0.9f, false}, {0.4f, true}}) {          // put down beside it, and over it
        auto* five = f.Create_Teriblock_LLL(5, 1, {-4, 2.5f, 0});
        Engine::Step(30);
        Drag({-4, 2.5f}, {x, 2.5f});
        Engine::Step(30);
        EXPECT_EQ(heard("Sound/splop") > 0, isRefused) << x;
        five->Destroy(false);
    }
    for (float x : {0.1f, 0.97f}) {                        // on a corner, too: it would hang there
        auto* tens = f.Create_Teriblock_LLL(2, 1, {x, 7, 0});
        float highest = 0;
        for (int i = 0; i < 60; ++i) {
            Engine::Step();
            // The body is looked up in every frame and may be absent. Starting from 0, only upward
            // speed counts.
            if (auto* body = tens->object().Get<Body>()) highest = std::max(highest, body->velocity.y);
        }
        EXPECT_GT(highest, 8) << x;
        // Exactly one sound is expected, so the rod must not be thrown off a second time within
        // these 60 frames.
        EXPECT_EQ(heard("Sound/splop"), 1) << x;
        tens->Destroy(true);
    }
}
TEST_F(ItemsTest, WhoIsThrownOnTheCornerOfAnotherPlaceDoesNotStayThere)
{
    auto& f = NumFactory::Instance();
    f.Create_Teriblock_LLL(4, 0, {0, 2, 0});
    Settle();
    for (float speed : {2.f, 4.f}) for (float height : {5.5f, 5.55f, 5.6f, 5.65f, 5.7f, 5.75f}) for (float x : {1.02f, 1.04f, 1.06f, 1.08f, 1.1f}) {
        auto* tens = f.Create_Teriblock_LLL(2, 1, {x, height, 0});
        tens->object().Get<Body>()->velocity = {-speed, -8};
        Engine::Step(30);
        // The rod below is 4 high and half of the falling one is 1, so a y near 5 would mean that
        // it still stands on the corner. Sixty throws vary speed, height and side offset around
        // that edge.
        EXPECT_GT(std::fabs(tens->object().Position().y - 5), 0.1f) << speed << " " << height << " " << x;
        tens->Destroy(true);
    }
}
TEST_F(ItemsTest, WhoIsHeldByTwoFingersStaysWhenOneLifts)
{
    for (bool isCarried : {false, true}) {
        auto* rod = NumFactory::Instance().Create_Teriblock_LLL(8, 0, {0, 4, 0});
        Settle();
        Press(0, {0, 1});
        if (isCarried) Move(0, {0, 1}, {2, 2});
        auto at = rod->object().Position();
        Press(1, at.XY() + Vector2{0, 3});
        // The position is checked before each lift: first with both fingers down, then with finger
        // 0 alone after finger 1 has gone.
        for (int finger : {1, 0}) {
            Engine::Step(3);
            EXPECT_NEAR(Distance(rod->object().Position(), at), 0, 0.01f) << isCarried << " " << finger;
            Lift(finger);
        }
        rod->Destroy(true);
    }
}
TEST_F(ItemsTest, WhoGetsOneOnItsHeadInTheHandLeavesNoMouthOpen)
{
    auto& make = NumFactory::Instance();
    auto *small = make.Create_Teriblock_LLL(1, 0, {2, 0.5f, 0}), *held = make.Create_Teriblock_LLL(3, 0, {-2, 1.5f, 0});
    make.Create_Teriblock_LLL(2, 0, {-5, 1, 0});
    Settle();
    Press(0, {-2, 1.5f});
    Move(0, {-2, 1.5f}, {2, 1.5f});
    EXPECT_TRUE(small->Animation()->isOpeningMouth);
    Press(1, {-5, 1});
    // The held 3 reaches up to y 3, so the middle of the 2 belongs at 4; 4.1 puts it just above
    // the head.
    Move(1, {-5, 1}, {2, 4.1f});
    Lift(1);
    // Eats while finger 0 still holds the 3 over the open mouth. The 3 becomes 5, and the small
    // one has to shut its mouth although nothing was dropped into it.
    RlEat::EatFromHead(*held);
    Lift(0);
    Settle();
    EXPECT_EQ(World(), "1 5");
    EXPECT_FALSE(small->Animation()->isOpeningMouth);
}
TEST_F(ItemsTest, WhoBeginsToGrowBelowAnotherDoesNotEatItToo)
{
    auto& make = NumFactory::Instance();
    auto* two = make.Create_Teriblock_LLL(2, 0, {2, 1, 0});
    make.Create_Teriblock_LLL(3, 0, {-2, 1.5f, 0});
    Settle();
    Press(0, {-2, 1.5f});
    Move(0, {-2, 1.5f}, {2, 1.5f});
    // The 2 is already growing by 5 when the 3 is let go above it. It must end as 7 and leave the
    // 3 alone, not reach 10.
    NumSceneDirectoryServices::Actions()->Add(std::make_shared<Act_EatBlock>(5, two, nullptr, nullptr, true, 0));      // cushions that are sewn on
    Lift(0);
    Settle();
    EXPECT_EQ(World(), "3 7");
}
TEST_F(ItemsTest, ATenEatsNobodyBeforeTheRestStandsOnIt)
{
    auto& make = NumFactory::Instance();
    make.Create_Teriblock_LLL(8, 0, {0, 4, 0});
    make.Create_Teriblock_LLL(6, 0, {-3, 3, 0});
    make.Create_Teriblock_LLL(2, 0, {3, 1, 0});
    Settle();
    Press(1, {3, 1});
    Drag({-3, 3}, {0, 4});
    Move(1, {3, 1}, {0, 5}, 10);
    // 8 + 6 makes 14, which ends as a 4 on a 10. This waits for the moment when the 10 is there
    // and the 4 is not; letting go of the 2 just then must not get it eaten.
    for (int i = 0; i < 60 && World() != "10 2"; ++i) Engine::Step();
    Engine::Step();
    Lift(1);
    Settle();
    EXPECT_EQ(World(), "2 4+10");
}
TEST_F(ItemsTest, WhoMayNotEatStaysInTheHandWhenItGetsOneOnItsHead)
{
    auto& make = NumFactory::Instance();
    auto* held = make.Create_Teriblock_LLL(3, 0, {-2, 1.5f, 0});
    make.Create_Teriblock_LLL(2, 0, {-5, 1, 0});
    Settle();
    Press(0, {-2, 1.5f});
    Move(0, {-2, 1.5f}, {2, 3.5f});
    held->m_RlMgr->RemoveRule<RlEat>();                    // it aims at a piece of the picture
    Press(1, {-5, 1});
    Move(1, {-5, 1}, {2, 6.1f});
    Lift(1);
    // Without its eating rule the held one must not take the 2 on its head, and it has to follow
    // finger 0 as before, which the next move checks.
    RlEat::EatFromHead(*held);
    Move(0, {2, 3.5f}, {-2, 3.5f});
    EXPECT_NEAR(held->object().Position().x, -2, 0.01f);
    Engine::Step(5);
    Lift(0);
    Settle();
    EXPECT_NEAR(held->object().Position().y, 1.5f, 0.1f);
}
TEST_F(ItemsTest, WhoWasTurningWhenItGotAnotherOnItsHeadStandsWhenThatOneGoes)
{
    auto& make = NumFactory::Instance();
    auto *ten = make.Create_Teriblock_LLL(10, 0, {0, 5, 0}), *five = make.Create_Teriblock_LLL(5, 0, {0, 13, 0});
    Settle();
    ten->InitRotInterpol(270, false);
    Engine::Step(2);
    // The joint is made two frames into the turn, so the turn is interrupted and not finished.
    // Once the joint is gone, the ten must be upright at exactly 0.
    five->CreateJoint(ten);
    Engine::Step(90);
    five->DestroyJoint_Down();
    Engine::Step(90);
    EXPECT_EQ(ten->object().Angle(), 0);
}
TEST_F(ItemsTest, WhomTwoFingersTryToTearApartGoesOnBelowTheOneThatStays)
{
    for (bool staysForLong : {true, false}) {
        auto* rod = NumFactory::Instance().Create_Teriblock_LLL(3, 0, {2, 1.5f, 0});
        Settle();
        Press(0, {2, 2});
        Press(1, {2, 1});
        Move(0, {2, 2}, {-3, 3});
        Lift(1);
        // Either the remaining finger carries the rod on to x 0, or it lifts one frame later. In
        // both cases the rod has to be near the place that finger reached last.
        if (staysForLong) Move(0, {-3, 3}, {0, 3});
        else {
            Engine::Step();
            Lift(0);
            Engine::Step(30);
        }
        EXPECT_LT(std::abs(rod->object().Position().x - (staysForLong ? 0 : -3)), 1.2f);
        Lift(0);
        rod->Destroy(true);
    }
}
TEST_F(ItemsTest, WhoeverOpenedAMouthShutsItInEveryCase)
{
    auto& make = NumFactory::Instance();
    // The two neighbours are 0.55 to either side of x 2, so the sideways distance does not decide.
    // The grip at 0.8 is close to the middle of the 2, and the second finger at 6 is nearer to the
    // 8.
    auto* small = make.Create_Teriblock_LLL(2, 0, {1.45f, 1, 0});
    auto* tall = make.Create_Teriblock_LLL(8, 0, {2.55f, 4, 0});
    make.Create_Teriblock_LLL(7, 0, {-2, 3.5f, 0});
    Settle();
    Press(0, {-2, 0.8f});
    Move(0, {-2, 0.8f}, {2, 0.8f});
    EXPECT_TRUE(small->Animation()->isOpeningMouth);
    Press(1, {2, 6});                                      // a second finger is nearer to the other one
    EXPECT_FALSE(small->Animation()->isOpeningMouth);
    EXPECT_TRUE(tall->Animation()->isOpeningMouth);
    Move(1, {2, 6}, {-2, 6});
    Lift(0);
    Lift(1);

    auto *target = make.Create<BT_Ball_Item>(4, {-3, 10, 0}, false), *tapped = make.Create<BT_Ball_Item>(5, {3, 10, 0}, false);
    Settle();
    auto at = tapped->object().Position().XY();
    Tap(at);
    Press(0, at);                                          // and carried off before it falls apart
    // Eight frames reach the other ball before the tapped 5 splits into 1 and 4. The target stops
    // wandering while it is aimed at, and must wander again once the split has ended the approach.
    Move(0, at, target->object().Position().XY(), 8);
    EXPECT_FALSE(target->isWandering);
    Engine::Step(20);
    Lift(0);
    EXPECT_EQ(World(), "(1) (4) (4) 2 7 8");
    for (auto* ball : WorldContent::All<BT_Ball_Item>()) EXPECT_TRUE(ball->isWandering);
}
TEST_F(ItemsTest, AThrowTakesTheSpeedOfThreeFrames)
{
    // The newest step is left out and up to two before it are averaged. Along 0, 1, 3, 6 the steps
    // are 1, 2 and 3, which gives (1 + 2) / 2 = 1.5; a far point at -9 before them changes
    // nothing. With fewer than three points the speed is 0.
    struct { std::vector<Vector3> way; float speed; } cases[] = {
        {{}, 0}, {{{0, 0, 0}, {1, 0, 0}}, 0}, {{{0, 0, 0}, {2, 0, 0}, {5, 0, 0}}, 2}, {{{0, 0, 0}, {1, 0, 0}, {3, 0, 0}, {6, 0, 0}}, 1.5f}, {{{-9, 0, 0}, {0, 0, 0}, {1, 0, 0}, {3, 0, 0}, {6, 0, 0}}, 1.5f}};
    for (auto& c : cases) {
        InertiaCalculator inertia;
        for (auto p : c.way) inertia.Add(p);
        EXPECT_EQ(inertia.GetAverageSpeed(), (Vector3{c.speed, 0, 0}));
    }
}
