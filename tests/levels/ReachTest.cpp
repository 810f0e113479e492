/*
 * Moves numbers about with simulated fingers, then asks whether they are still within the screen
 * and whether a touch would find them. Each test opens a scene or level, puts numbers where they
 * could get lost, lets frames pass and judges by world position, pixels or touch lookup. Where a
 * test sets the screen size, it does so before loading, and pixels are worked out anew after a
 * move because they depend on screen and camera.
 */
#include "creatures/WildHands.h"
#include "creatures/world/FloorScrollScript.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/drawing/Screen.h"
#include "levels/LevelGenerator.h"
#include "sandbox/toolbox/ToolBox.h"

// Whatever a child puts down or throws stays where it can be seen and taken, in the scenes that ship
class ReachTest : public BlockWorldTest {
protected:
    void SetUp() override { EngineTest::SetUp(); }
    static void Open(const std::string& place)             // a scene, or a level of the teacher's list
    {
        bool isLevel = place.starts_with("Lvl_");
        if (place.starts_with("ScDorazoz") || isLevel) Screen::Turn(Orientation::LandscapeRight);
        // Levels share one template scene, so the index tells them apart and is set before that
        // scene loads.
        if (isLevel) LevelGenerator::Instance().Index = LevelGenerator::Instance().IndexOf(place);
        LoadScene(isLevel ? "ScTest_Template" : place);
        Engine::Step(90);
    }
    // The borders count as outside: at a width of 1024, x must lie above 0 and below 1024.
    static bool IsOnTheGlass(Vector2 pixels) { return pixels.x > 0 && pixels.y > 0 && pixels.x < float(Screen::Width()) && pixels.y < float(Screen::Height()); }
    static bool CanBeTaken(const BT_Ball_Item& number)     // by the middle of each digit; the lower ones of a thrown one may still be on their way
    {
        // The number's own middle must be in view, but a digit still off the glass passes. For a
        // digit in view the lookup has to land on a piece with the same root; finding nothing, or
        // something lying over it, gives false.
        return IsOnTheGlass(Pixels(number.object().Position().XY())) && std::ranges::all_of(number.Chain(), [&](auto* digit) {
            auto at = Pixels(digit->object().Position().XY());
            auto* touched = dynamic_cast<BT_Ball_Item*>(TouchManager::GetTouchableAtPosition(at));
            return !IsOnTheGlass(at) || (touched && touched->GetRoot() == number.GetRoot());
        });
    }
    static void Scroll(float x)                            // as the arrows do, in rooms that are wider than the view
    {
        auto at = Camera::Main()->object().Position();
        // The camera moves only if the room scrolls, is not blocked and has both markers;
        // otherwise just the frames pass.
        if (auto *min = Find("Min"), *max = Find("Max"); FloorScrollScript::Instance && !FloorScrollScript::Instance->m_BlocScroll && min && max)
            Camera::Main()->object().SetPosition({std::clamp(x, min->Position().x, max->Position().x), at.y, at.z});
        Engine::Step(60);
    }
};
TEST_F(ReachTest, ThrownNumbersCanBeSeenAndTaken)
{
    // One generator serves the whole run, so a fixed seed repeats it, but a change to the list of
    // rooms alters the throws in the rooms after it.
    Random dice{uint64_t(Setting("MOZZLES_SEED", 4))};
    for (Vector2 size : {Vector2{1024, 768}, Vector2{1600, 720}}) for (auto* room : {"Lvl_TutoWritingRandom", "Lvl_VerticallyWrittenAdditionBalls06", "ScDorazoz_Sub1", "ScDorazoz_Sub3", "ScDorazoz_Map", "BlockWorld"}) {
        Screen::Resize(int(size.x), int(size.y));
        Open(room);
        SCOPED_TRACE(Format("{0} at {1}", room, size.x));
        for (auto* item : Items()) item->Destroy(false);
        auto middle = Camera::Main()->object().Position().XY();
        Ref number = NumFactory::Instance().Create<BT_Ball_Item>(20, WithZ(middle, 0), false);
        Engine::Step(60);
        for (int i = 0; i < 30; ++i) {
            if (!IsOnTheGlass(Pixels(number->object().Position().XY()))) Scroll(number->object().Position().x);
            // Waits at most 60 times 6 frames, 360 in all, and stops as soon as a touch would
            // work.
            for (int wait = 0; wait < 60 && !CanBeTaken(*number); ++wait) Engine::Step(6);
            ASSERT_TRUE(CanBeTaken(*number)) << "after " << i << " throws at " << number->object().Position().x << " " << number->object().Position().y;
            auto from = Pixels(number->object().Position().XY()), to = Vector2{dice.Float(0, size.x), dice.Float(0, size.y)};
            int frames = dice.Int(4, 12);
            Input::PressFinger(0, from);
            // A frame passes before each move, so the finger travels in even parts: with 4 frames
            // it goes to a quarter, half, three quarters and the end.
            for (int f = 1; f <= frames; ++f) { Engine::Step(); Input::MoveFinger(0, from + (to - from) * (float(f) / float(frames))); }
            Lift(0);
            Engine::Step(180);
            ASSERT_TRUE(number && !number->m_IsTaken) << "after " << i << " throws to " << to.x << " " << to.y;
        }
    }
}
TEST_F(ReachTest, WhatIsPutDownAtTheEdgeStaysThere)
{
    Open("BlockWorld");
    auto* rod = Items().front();
    // On a glass 1000 pixels wide these are 970 and 30. The same rod serves both passes, so the
    // second drag starts where the first one left it.
    for (float edge : {0.97f, 0.03f}) {
        Vector2 to{edge * float(Screen::Width()), Pixels(rod->object().Position().XY()).y + 60}, from = Pixels(rod->object().Position().XY());
        Input::PressFinger(0, from);
        for (int f = 1; f <= 60; ++f) { Input::MoveFinger(0, from + (to - from) * (float(f) / 60)); Engine::Step(); }
        Engine::Step(6);
        // Noted while the finger still holds the rod, so the comparison tests the letting go: it
        // may fall, but not slide aside by more than 1.
        float x = rod->object().Position().x;
        Lift(0);
        Settle(120);
        EXPECT_NEAR(rod->object().Position().x, x, 1) << edge;
        EXPECT_TRUE(IsOnTheGlass(Pixels(rod->object().Position().XY()))) << edge;
    }
}
TEST_F(ReachTest, NobodyStaysOnATowerBehindAButton)
{
    Screen::Resize(1024, 768);
    Open("Lvl_TutoMoving");
    auto home = Find("BT_Home")->Position();
    // Rods are as tall as their value and are placed by their middle: the 10 fills heights 0 to
    // 10, the 2 reaches up to 12 and the 1 sits from 12 to 13.
    NumFactory::Instance().Create_Teriblock_LLL(10, 0, {home.x, 5, 0});
    NumFactory::Instance().Create_Teriblock_LLL(2, 0, {home.x, 11, 0});
    auto* hidden = NumFactory::Instance().Create_Teriblock_LLL(1, 0, {home.x, 12.5f, 0});
    Settle(300);
    EXPECT_EQ(TouchManager::GetTouchableAtPosition(Pixels(hidden->object().Position().XY())), hidden) << hidden->object().Position().x << " " << hidden->object().Position().y;
}
TEST_F(ReachTest, NorBehindPadsThatHangInTheMiddle)
{
    Screen::Resize(768, 1024);
    Open("ScZoom");
    for (float x : {0.3f, 0.0f}) {                         // in the very middle, too, where both ways out are as far
        NumFactory::Instance().Create_Teriblock_LLL(10, 0, {x, 5, 0});
        auto* hidden = NumFactory::Instance().Create_Teriblock_LLL(1, 0, {x, 10.6f, 0});
        Settle(300);
        // A 1 on the floor has its middle at 0.5 and on top of the 10 above 10, so below 2 means
        // that it came down.
        EXPECT_LT(hidden->object().Position().y, 2) << x;
        for (auto* item : Items()) item->Destroy(true);
    }
}
TEST_F(ReachTest, WhoLeavesAButtonDoesNotHangOnTheSideOfAnother)
{
    Screen::Resize(1024, 768);
    Open("Lvl_TutoMoving");
    auto home = Find("BT_Home")->Position();
    auto* tower = (new SceneObject("Tower"))->Add<BoxCollider>();
    // Set at home.x + 1, this wall covers home.x + 0.5 to home.x + 1.5 and heights 0 to 30, close
    // beside the rod.
    tower->size = {1, 30, 1};
    tower->object().SetPosition({home.x + 1, 15, 0});
    auto* rod = NumFactory::Instance().Create_Teriblock_LLL(1, 0, {home.x, home.y, 0});
    Settle(300);
    EXPECT_LT(rod->object().Position().y, 2);
}
TEST_F(ReachTest, WhatATapMakesStaysWhereTheChildHasScrolled)
{
    Screen::Resize(1024, 768);
    Open("Lvl_Sandbox");
    for (int i = 0; i < 100; ++i) FloorScrollScript::move({-0.15f, 0, 0}, false);
    auto at = Camera::Main()->object().Position().XY() + Vector2{7, 0};
    NumFactory::Instance().Create<BT_Ball_Item>(8, WithZ(at, 0), false)->TouchUpTime = Now();
    Engine::Step(5);
    Press(0, at);
    Lift(0);
    Engine::Step(240);
    // Balls are written in brackets: the tap has parted the 8 into 1 and 7.
    EXPECT_EQ(World(), "(1) (7)");
    for (auto* part : Items()) EXPECT_TRUE(IsOnTheGlass(Pixels(part->object().Position().XY()))) << part->m_Value;
}
TEST_F(ReachTest, TheSackTakesCreatures)
{
    Open("Lvl_Sandbox");
    auto* box = ToolBoxMgr::GetToolBox("ToolBoxRight");
    while (box->m_CurrentTool != ToolBox::ToolBoxType::Trash) box->GetNextTool();
    Engine::Step(2);
    for (auto* item : Items()) item->Destroy(false);
    auto mouth = box->m_Trash->Get<Collider>()->WorldBounds().Centre().XY();
    NumFactory::Instance().Create_Teriblock_LLL(3, 0, {-2, 1.5f, 0});
    NumFactory::Instance().Create<BT_Ball_Item>(4, {-5, 4, 0}, false);
    Settle();
    while (!Items().empty() && Now() < 60) Drag(Items().front()->object().Position().XY(), mouth);
    // The loop above gives up once Now() reaches 60, so a creature the sack refuses shows up here
    // instead of keeping the test running for ever.
    EXPECT_EQ(World(), "");
}
