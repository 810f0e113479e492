/*
 * Builds towers of number rods in the bigger zone scene and checks how camera, goal and buttons
 * follow. PutOnTop is the usual way up: a rod made on the shelf is dragged onto the tower and
 * joins it or grows together with it, after which the scene moves its view to the new height.
 * GoalBiggerZone holds the current step and target size, and NextState or the "Next stage" button
 * leads on. Later tests bring the view back down when the tower falls or the child flicks too far.
 */
#include "creatures/BlockWorldTest.h"
#include "engine/bodies/Physics.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Screen.h"
#include "modes/biggerzone/BiggerZoneControls.h"
#include "modes/biggerzone/GoalBiggerZone.h"
#include "modes/biggerzone/GoosePlateform.h"

class TowerTest : public BlockWorldTest {
protected:
    // As it goes straight to EngineTest::SetUp, any setup of BlockWorldTest is passed over; this
    // scene stands in its place.
    void SetUp() override
    {
        EngineTest::SetUp();
        LoadScene("ScBiggerZone");
        Engine::Step(60);
    }
    static ScBiggerZone& Zone() { return *ScBiggerZone::Instance; }
    static BT_TetriBlock_Item* Make(int value, Vector2 at) { return NumFactory::Instance().Create_Teriblock_LLL(value, 0, WithZ(at, 0)); }
    static Vector2 Place(const char* name) { return Find(name)->Position().XY(); }
    // Takes the button's place at the moment of the touch, as the buttons move with the camera.
    // The 90 frames afterwards leave time for a camera ride.
    static void Tap(const char* name) { Press(0, Place(name)); Engine::Step(2); Lift(0); Engine::Step(90); }
    static bool InView(Vector3 at)
    {
        auto v = Camera::Main()->WorldToView(at);
        return v.x > 0 && v.x < 1 && v.y > 0 && v.y < 1;
    }
    // Hands a rod from the shelf to the top of the tower, as a child does
    static void PutOnTop(int value, float height)
    {
        auto shelf = Place("Shelf");
        // A rod's position is its middle, so half its value puts its foot on the shelf; the extra
        // 0.2 lets it drop instead of starting inside.
        auto* rod = Make(value, shelf + Vector2{0, float(value) / 2 + 0.2f});
        Engine::Step(70);
        // Grips the rod 0.4 above its foot. The finger then ends 0.4 below the top of the tower,
        // so the foot would come 0.8 below it: with height 10 at 9.2. The overlap makes sure that
        // the rod meets the tower.
        Vector2 grip = rod->object().Position().XY() - Vector2{0, float(value) / 2 - 0.4f};
        Press(0, grip);
        Move(0, grip, {0, height - 0.4f}, 40);
        Engine::Step(20);
        Lift(0);
        Settle();
    }
};

TEST_F(TowerTest, ItGrowsToAHundredAndTheChildComesBackDown)
{
    auto& goal = *GoalBiggerZone::Instance;
    // Skips the first stage, whose target is 10, so that the tower may grow on to 100.
    goal.m_CurrentStep = 1;
    goal.m_TargetSize = 100;
    Make(10, {0, 5.5f});
    Engine::Step(90);
    std::map<int, int> fireworks;
    // Empties the list of sounds begun so far, else the first count would hold those from loading.
    Sound::TakeBegun();
    for (int height = 10; height < 100; height += 10) {
        PutOnTop(10, float(height));
        ASSERT_EQ(ScBiggerZone::GetBiggestFullValue(), float(height + 10));
        ASSERT_TRUE(InView({0, float(height + 10), 0})) << height;
        auto heard = Sound::TakeBegun();
        EXPECT_EQ(std::ranges::count(heard, "Sound/GamePlay/fuzz"), 1) << height;
        // The tool is tried at just two heights, a low and a high one, to see that a new rod
        // appears in view wherever the camera stands.
        if (height != 10 && height != 50) continue;
        auto before = Items();
        Tap("RodFaceUSpecific");
        auto after = Items();
        ASSERT_EQ(after.size(), before.size() + 1);
        EXPECT_TRUE(InView(after.back()->object().Position())) << height;
        after.back()->Destroy(false);
    }
    // At 100 the view draws back until the foot is visible too and leaves the camera to the child.
    // The pipe is hidden there and returns with "Zoom in".
    Engine::Step(90);
    EXPECT_TRUE(InView({0, 0.5f, 0}));
    EXPECT_EQ(Zone().m_State, ScBiggerZone::CamState::Manual);
    EXPECT_FALSE(Find("Pipe")->IsActive());
    Tap("Zoom in");
    EXPECT_TRUE(Find("Pipe")->IsActive());
    EXPECT_NEAR(Camera::Main()->size, 8, 0.2f);
    Tap("Up");
    EXPECT_TRUE(InView({0, 100, 0}));
    Tap("Down");
    EXPECT_TRUE(InView({0, 0.5f, 0}));
    for (auto* rod : Items()) EXPECT_NEAR(rod->object().Position().x, 0, 0.3f);
}
TEST_F(TowerTest, APileGrowsTogether)
{
    Make(7, {0, 4});
    auto* three = Make(3, {-3, 2});
    Engine::Step(90);
    auto grip = three->object().Position().XY();
    // Top of the 7, half the length of the 3 and 1 of air: 9.5. The 3 has to fall onto the 7 and
    // grow together with it.
    Drag(grip, {0, 7 + 1.5f + 1});                         // let go above its head
    Settle(200);
    EXPECT_EQ(World(), "10");
    EXPECT_TRUE(Find("Next stage")->IsActive());
}
TEST_F(TowerTest, WhatIsOverTenIsNotEatenByItsTenWhileItGrows)
{
    auto *seven = Make(7, {0, 4}), *five = Make(5, {-3, 3});
    Settle();
    Drag(five->object().Position().XY(), seven->object().Position().XY());
    // 7 and 5 make 12: a ten and a rest of 2 that is still growing and shows as 1 for a moment.
    // The loop stops at that moment, for the touch must come during the growth.
    for (int i = 0; i < 120 && World() != "1 10"; ++i) Engine::Step();
    Press(0, {0, 10.5f});
    Move(0, {0, 10.5f}, {0, 10.7f}, 4);
    Lift(0);
    Settle();
    // The rest has grown to 2 and stands on the ten. Had the ten eaten it, the 2 would be missing.
    EXPECT_EQ(World(), "2+10");
}
TEST_F(TowerTest, TheFirstTenLeadsToTheNextStage)
{
    auto* button = Find("Next stage");
    Make(7, {0, 4});
    Engine::Step(60);
    PutOnTop(3, 7);
    EXPECT_EQ(World(), "10");
    Engine::Step(300);
    ASSERT_TRUE(button->IsActive());
    Tap("Next stage");
    EXPECT_FALSE(button->IsActive());
    EXPECT_EQ(Zone().GetCurrentChapter(), "Hundred0");
    EXPECT_EQ(World(), "10");                              // it is the foot of the next tower
    Engine::Step(300);
    auto& goal = *GoalBiggerZone::Instance;
    EXPECT_EQ(goal.m_TargetSize, 100);
    EXPECT_EQ(goal.m_ToolBox->m_ForcedValue, 1);
    goal.NextState();
    Engine::Step(300);
    // Unlike the step out of the first ten, this one clears the tower away.
    EXPECT_EQ(World(), "");
    EXPECT_EQ(goal.m_ToolBox->m_ForcedValue, 2);
    EXPECT_NEAR(Camera::Main()->WorldToView(Find("Pipe")->Position()).y, 1, 0.01f);
    // Step 29 is the last one: the next leads back to the first chapter with its target of 10.
    goal.m_CurrentStep = 29;
    goal.NextState();
    EXPECT_EQ(Zone().GetCurrentChapter(), "FirstTen");
    EXPECT_EQ(goal.m_TargetSize, 10);
}
TEST_F(TowerTest, TheFirstTenAndItsWayOnAreInViewOnAnyScreen)
{
    for (auto [width, height] : {std::pair(1024, 768), std::pair(461, 1024), std::pair(1067, 480)}) {
        SCOPED_TRACE(width);
        // The size must be set before the scene is loaded, so that its layout starts from it. The
        // three are an ordinary, a tall and a low, wide screen.
        Screen::Resize(width, height);
        LoadScene("ScBiggerZone");
        Engine::Step(60);
        Make(7, {0, 4});
        Engine::Step(60);
        PutOnTop(3, 7);
        EXPECT_EQ(World(), "10");
        Engine::Step(300);
        EXPECT_TRUE(InView({0, 10, 0}) && InView({0, 0.5f, 0}));
        ASSERT_TRUE(Find("Next stage")->IsActive());
        EXPECT_TRUE(InView(Find("Next stage")->Position()));
    }
}
TEST_F(TowerTest, WhoBuiltATenHasPlayedItThoughTheAppWasKilled)
{
    EXPECT_FALSE(ProfileContextManager::Status()->HasPlayedBiggerZone());
    Make(7, {0, 4});
    Engine::Step(60);
    PutOnTop(3, 7);
    // Killed right after the ten, with no scene change between, so the progress has to be written
    // when the ten is made.
    Kill();
    LoadScene("ScBiggerZone");
    Engine::Step(5);
    EXPECT_TRUE(ProfileContextManager::Status()->HasPlayedBiggerZone());
}
TEST_F(TowerTest, NobodyStaysInTheSkyWhenTheTowerFalls)
{
    Make(10, {0, 5.5f});
    Engine::Step(60);
    PutOnTop(8, 10);
    EXPECT_NEAR(Camera::Main()->object().Position().y, 12.6f, 0.1f);
    // The joints go first; otherwise the 8 would stay tied to the ten when it is moved. Set aside
    // at height 14 it then falls, and the camera has to come down from 12.6 to 8.
    for (auto* rod : Items()) rod->DestroyJoint_Down();
    for (auto* rod : Items()) if (rod->m_Value == 8) rod->object().SetPosition({3, 14, 0});
    Engine::Step(240);
    EXPECT_FALSE(Zone().CanUp);
    EXPECT_NEAR(Camera::Main()->object().Position().y, 8, 0.1f);
}
// Flicks end a little above the tower, and an arrow leads back
TEST_F(TowerTest, AFlickLeadsNobodyIntoAnEmptySky)
{
    auto flickUp = [](int count) {
        for (int flick = 0; flick < count; ++flick) {
            // Read again for each flick, since the last one may have moved the camera. The finger
            // goes 12 down in 5 steps, which pulls the view up.
            auto eye = Camera::Main()->object().Position().XY();
            Press(0, eye + Vector2{3, 6});
            Move(0, eye + Vector2{3, 6}, eye + Vector2{3, -6}, 5);
            Lift(0);
            Engine::Step(40);
        }
        Engine::Step(60);
    };
    auto* arrow = Find("Down")->Below<Renderer>();
    Make(10, {0, 5.5f});
    Engine::Step(60);
    // A tower of 10 fits into the view together with its foot, so flicks must change nothing and
    // no arrow is needed.
    flickUp(3);
    EXPECT_TRUE(InView({0, 0.5f, 0}));
    EXPECT_FALSE(arrow->IsOn());
    PutOnTop(8, 10);
    Tap("Down");
    flickUp(5);
    // The tower is 18 high now. Five flicks must stop near its top: 17 is still in view, the foot
    // isn't, and the arrow offers the way back.
    EXPECT_TRUE(InView({0, 17, 0}));
    EXPECT_FALSE(InView({0, 0.5f, 0}));
    EXPECT_TRUE(arrow->IsOn());
    Tap("Down");
    EXPECT_TRUE(InView({0, 0.5f, 0}));
}
TEST_F(TowerTest, TheShelfTakesAlongOnlyWhoStandsOnIt)
{
    auto* shelf = Find("Shelf");
    auto* on = Make(2, Place("Shelf") + Vector2{0, 1.2f});
    auto* beside = Make(10, {Place("Shelf").x - 2.05f, 5.1f});          // its touch area reaches over the shelf
    Engine::Step(90);
    float offset = on->object().Position().y - shelf->Position().y;
    // The shelf follows the camera. The 2 must keep its distance to it, while the ten beside stays
    // on the ground with its middle at 5.
    Find("Main Camera")->Move({0, 5, 0});
    Engine::Step(3);
    EXPECT_NEAR(on->object().Position().y - shelf->Position().y, offset, 0.15f);
    EXPECT_NEAR(beside->object().Position().y, 5, 0.1f);
    EXPECT_TRUE(GoosePlateform::Instance->ContainOneItem({on}));
    EXPECT_FALSE(GoosePlateform::Instance->ContainOneItem({beside}));
}
TEST_F(TowerTest, WhoIsThrownComesBack)
{
    auto* rod = Make(3, {-2, 3});
    for (Vector2 throw_ : {Vector2{-60, 10}, {60, 10}, {0, 90}}) {
        // A new rod may still be held kinematic for a time, and a kinematic body ignores its
        // velocity. Both have to end before the throw counts.
        rod->EndTimedKinematic();
        rod->object().Get<Body>()->kinematic = false;
        rod->object().Get<Body>()->velocity = throw_;
        Engine::Step(400);
        EXPECT_TRUE(InView(rod->object().Position())) << throw_.x << " " << throw_.y;
    }
}
