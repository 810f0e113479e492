/*
 * Flies blocks on the rocket of the number line scene and checks what leaves, how high it goes and
 * what comes back. A block gets in by being dropped over the hatch or through OnUserPay; the
 * rocket climbs to the height of its value, waits there until it is called, and sets the number
 * down again. m_TimeStart is 0 while the rocket is at home, and UntilHome and the refusals rely on
 * that. World() gives the numbers lying about as text, Sum() their total. The other tests try the
 * planets, the labels and the change between building and exploring, which BT_Zoom switches.
 */
#include "creatures/BlockWorldTest.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Screen.h"
#include "foundation/scene/SceneObjectExtension.h"
#include "modes/spaceline/BT_Zoom.h"
#include "modes/spaceline/PlanetManager.h"
#include "modes/spaceline/RocketScript.h"
#include "modes/spaceline/SpaceLabels.h"
#include "modes/spaceline/SpaceLayers.h"
#include "modes/spaceline/SpaceManager.h"

class SpaceLineTest : public BlockWorldTest {
protected:
    // Calls EngineTest::SetUp directly and so passes over any setup of BlockWorldTest, whose
    // helpers alone are wanted in this scene.
    void SetUp() override
    {
        EngineTest::SetUp();
        LoadScene("ScZoom");
        Engine::Step(60);
    }
    // With at(0) a scene without a rocket throws instead of reading past the end.
    static RocketScript& Rocket() { return *RocketScript::m_LShop.at(0); }
    static SpaceManager& Space() { return *SpaceManager::Instance; }
    static void GetIn(BT_Generic_Item& item)               // whoever is carried over the hatch
    {
        auto from = item.object().Position().XY();
        Press(0, from);
        // The hatch lies 2 above the rocket's foot, which stands at the origin. The 8 frames
        // before lifting give the rocket time to notice who hangs there.
        Move(0, from, {0, 2});
        Engine::Step(8);
        Lift(0);
    }
    static bool InView(Vector3 at)
    {
        auto v = Camera::Main()->WorldToView(at);
        return v.x > 0 && v.x < 1 && v.y > 0 && v.y < 1;
    }
    static void Tap(SceneObject& o, Vector3 offset = {}) { Press(0, (o.Position() + offset).XY()); Engine::Step(2); Lift(0); }
    // Gives up after 1500 frames, 25 seconds, without reporting it, so a check has to follow.
    static void UntilHome() { for (int i = 0; i < 1500 && Rocket().m_TimeStart != 0; ++i) Engine::Step(); }
    // A rod counts as its value times its power of ten: 10 with power 3 is 10000. Balls give their
    // full value, and those with m_Follow set are left out.
    static int Sum()
    {
        int sum = 0;
        for (auto* item : Items()) if (auto* ball = dynamic_cast<BT_Ball_Item*>(item); !ball || !ball->m_Follow) sum += ball ? ball->GetFullValue() : item->m_Value * PowerOfTen(item->m_TenPow);
        return sum;
    }
};

TEST_F(SpaceLineTest, ARocketBringsBackWhatItCarried)
{
    struct Flight { int value; NumType kind; float seconds; const char* back; };
    // Value, kind, seconds until the rocket must have arrived, and what lies there afterwards. A
    // 12 comes home as a ten and a 2, while the ball stays one number.
    for (auto f : {Flight{7, NumType::BLOC, 3, "7"}, {12, NumType::BLOC, 6, "1x10 2"}, {1234, NumType::BALL, 12, "(1234)"}}) {
        auto* who = f.value == 12 ? NumFactory::Instance().Create_Teriblock_SubValue(2, 0, {2.5f, 9.6f, 0}, {10}).front()
                                  : NumFactory::Instance().Create(f.value, f.kind, {2, 5, 0}, false);
        Engine::Step(f.kind == NumType::BALL ? 5 : 90);
        GetIn(*who);
        ASSERT_EQ(Rocket().m_Distance, float(f.value));
        // The passenger is inside, so nothing may be left on the ground.
        EXPECT_EQ(World(), "");
        Engine::Step(int(f.seconds * 60) + 5);
        EXPECT_TRUE(Rocket().isOnTop) << f.value;
        EXPECT_NEAR(Rocket().object().Position().y, float(f.value), 0.01f);
        EXPECT_TRUE(InView(Rocket().object().Position())) << f.value;
        EXPECT_FALSE(Find("Pipe")->IsActive());
        Engine::Step(200);                                 // it waits as long as it must
        Tap(Rocket().object(), {0, 1.5f, 0});
        EXPECT_TRUE(Rocket().AllowBackward) << f.value;
        UntilHome();
        // A rod's position is its middle, so a 7 has to be at 3.5 or higher for its lower end not
        // to be in the ground. This is looked at before Settle, which would let it come to rest
        // and hide the fault.
        for (auto* rod : FindAll<BT_TetriBlock_Item>()) EXPECT_GE(rod->object().Position().y, float(rod->m_Value) / 2) << "it rises out of the ground";
        Settle(120);
        EXPECT_EQ(World(), f.back);
        EXPECT_EQ(Rocket().object().Position().y, 0);
        EXPECT_TRUE(Find("Pipe")->IsActive());
        for (auto* item : Items()) {
            EXPECT_TRUE(InView(item->object().Position())) << f.value;
            // Clears the ground for the next flight, whose first check expects an empty world.
            item->Destroy(false);
        }
        Engine::Step(2);
    }
}
TEST_F(SpaceLineTest, ARestingHandDoesNotKeepTheRocket)
{
    auto* who = NumFactory::Instance().Create(3, NumType::BLOC, {2.5f, 3, 0}, false);
    auto* other = NumFactory::Instance().Create(5, NumType::BLOC, {-3, 3, 0}, false);
    Engine::Step(90);
    // Three fingers are down when the 3 gets in: one on nothing, one holding the 5, one carrying.
    // The rocket must take just the 3 and leave at once, without waiting for the others.
    Press(1, {-1, 8});                                     // it lies on the glass all the time
    Press(2, other->object().Position().XY());
    GetIn(*who);
    EXPECT_EQ(Rocket().m_Distance, 3);
    Lift(2);
    EXPECT_EQ(World(), "5");
}
TEST_F(SpaceLineTest, WhoIsCutBeforeTheRocketDoesNotFly)
{
    auto* four = NumFactory::Instance().Create_Teriblock_LLL(4, 0, {-3, 4, 0});
    Engine::Step(60);
    auto from = four->object().Position().XY(), there = Rocket().object().Position().XY() + Vector2{0, 2};
    Press(1, from);
    Move(1, from, there);
    // The cut comes while the rod is held over the hatch. Its pieces 1 and 3 must both stay, for
    // neither is the rod that was brought.
    four->Slice(1);                                        // by the other hand
    Settle();
    EXPECT_EQ(Rocket().m_TimeStart, 0);
    EXPECT_EQ(World(), "1 3");
}
TEST_F(SpaceLineTest, OnlyWhoIsThereFlies)
{
    auto& factory = NumFactory::Instance();
    auto *three = factory.Create_Teriblock_LLL(3, 0, {2.5f, 3, 0}), *four = factory.Create_Teriblock_LLL(4, 0, {-2.5f, 4, 0});
    Engine::Step(60);
    three->m_IsTaken = true;                               // a 4 beside the rocket has just eaten it
    Rocket().OnUserPay(three->object());
    EXPECT_EQ(Rocket().m_TimeStart, 0);
    three->m_IsTaken = false;
    // Ten times 10^3 is 10000, which the rocket refuses. It stays on the ground, so the sum is
    // 10000 + 3 + 4 = 10007.
    auto* huge = factory.Create_Teriblock_LLL(10, 3, {4, 10, 0});
    Engine::Step(60);
    Rocket().OnUserPay(huge->object());
    EXPECT_EQ(Rocket().m_TimeStart, 0);
    EXPECT_EQ(Sum(), 10007);
    Rocket().OnUserPay(four->object());
    EXPECT_NE(Rocket().m_TimeStart, 0);
    // A second passenger at the start takes the place of the first. The 4 is set down again and
    // the 3 is gone, which leaves 10000 + 4 = 10004.
    Rocket().OnUserPay(three->object());                   // out of the other hand
    Engine::Step();
    EXPECT_EQ(Rocket().m_Distance, 3);
    EXPECT_EQ(Sum(), 10004);
}
TEST_F(SpaceLineTest, TheGroundButtonCallsTheWaitingRocketHome)
{
    Rocket().Launch(25);
    Engine::Step(6 * 60 + 10);
    ASSERT_TRUE(Rocket().isOnTop);
    // At other times this button leaves the building view. While a rocket waits at the top it must
    // call it home instead and end in the building view.
    Tap(BT_Zoom::Instance->object());
    EXPECT_TRUE(Rocket().AllowBackward);
    UntilHome();
    Settle();
    EXPECT_EQ(World(), "2x10 5");
    EXPECT_TRUE(BT_Zoom::Instance->isEditionMode);
}
TEST_F(SpaceLineTest, PlanetsAreReachedByTheirNumber)
{
    auto& planets = *PlanetManager::Instance;
    ASSERT_EQ(planets.m_LPlanet.size(), 4u);
    for (auto& p : planets.m_LPlanet) EXPECT_TRUE(p->m_Value >= 1000 && p->m_Value <= 9999);
    int wanted = planets.m_LPlanet.back()->m_Value;
    // The last planet of the list is the one asked for. Its number is compared in the written
    // form, with groups of three set apart.
    EXPECT_EQ(planets.m_Popup->m_TextMesh->text, SubTextScript::Format(std::to_string(wanted)));
    // Reaches the planets by hand, so that none is left to ask for and the popup can go.
    for (auto& p : planets.m_LPlanet) planets.JustReach(p->m_Value);
    EXPECT_TRUE(planets.GetUnreachedList().empty());
    Tap(planets.m_Popup->object());
    Engine::Step(90);
    EXPECT_FALSE(planets.m_Popup->object().IsActive());
    Rocket().Launch(3);
    Engine::Step(190);
    Rocket().ComeHome();
    UntilHome();
    // With no goal left, the next flight that comes home brings a new one, and the popup returns
    // with it.
    EXPECT_EQ(planets.GetUnreachedList().size(), 1u);
    EXPECT_TRUE(planets.m_Popup->object().IsActive());
}
TEST_F(SpaceLineTest, NothingLiesOnTheWritingPad)
{
    auto extent = [](const char* name) {
        auto all = SceneObjectExtension::BoundsRender(*Find(name));
        // Flattened to depth 0, because two boxes at different depths would not meet though they
        // cover each other on the screen.
        return Bounds{WithZ(all.min.XY(), 0), WithZ(all.max.XY(), 0)};
    };
    for (int width : {864, 1080, 1200, 1340, 1420, 1439, 1440}) {
        Screen::Resize(width, 1920);
        Engine::Step(2);
        for (auto* other : {"Notice", "Pipe"}) EXPECT_FALSE(extent("Pad").Meets(extent(other))) << other << " " << width;
    }
}
TEST_F(SpaceLineTest, NumbersAppearInStepsThatGrowWithTheView)
{
    BT_Zoom::Instance->isEditionMode = false;
    struct Case { float zoom; int step; };
    // The step is ten times larger as soon as the zoom passes 50 steps: 50 still counts in ones,
    // 50.5 in tens, 501 in hundreds, 5050 in thousands. That keeps the number of labels bounded.
    for (auto c : {Case{6, 1}, {50, 1}, {50.5f, 10}, {501, 100}, {5050, 1000}}) {
        Space().m_ZoomCoeff = Space().m_ZoomCenter = c.zoom;
        Engine::Step(2);
        auto& labels = Space().index;
        ASSERT_GT(labels.size(), 2u) << c.zoom;
        for (auto& [value, label] : labels) ASSERT_EQ(value % c.step, 0) << c.zoom;
        EXPECT_TRUE(labels.contains(c.step)) << c.zoom;
        EXPECT_LE(labels.size(), 130u);
    }
    EXPECT_EQ(SubTextScript::Format("1234567"), "1 234 567");
    // Relies on the last case of the loop: at zoom 5050 both 0 and 1000 carry a label, otherwise
    // at() would throw.
    auto* zero = Space().index.at(0)->Get<SubTextScript>();
    EXPECT_EQ(zero->r, 1);
    EXPECT_LT(Space().index.at(1000)->Get<SubTextScript>()->r, 1);
}
TEST_F(SpaceLineTest, FingersExploreTheLineButNotWhileTheChildBuilds)
{
    auto* rod = NumFactory::Instance().Create_Teriblock_LLL(3, 0, {2.5f, 3, 0});
    Engine::Step(60);
    // In the building view a drag beside the rod must not move the line, so the centre stays at 6.
    Drag({3.5f, 8}, {3.5f, 4});
    Engine::Step(10);
    EXPECT_NEAR(Space().m_ZoomCenter, 6, 0.01f);
    Tap(BT_Zoom::Instance->object());
    Engine::Step(5);
    EXPECT_EQ(Space().m_ZoomCoeff, 25);
    auto before = rod->object().Position();
    auto at = Camera::Main()->object().Position().y;
    // The same gesture on the rod itself, but out of the building view: now it scrolls the line
    // and the rod stays where it is.
    Press(0, before.XY());                                 // nobody is dragged out there
    Move(0, before.XY(), before.XY() + Vector2{0, -20});
    Lift(0);
    Engine::Step(20);
    EXPECT_NEAR(rod->object().Position().x, before.x, 0.05f);
    EXPECT_NEAR(rod->object().Position().y, before.y, 0.05f);
    EXPECT_GT(Camera::Main()->object().Position().y, at + 5);
    Input::PressFinger(0, {300, 500});
    Input::PressFinger(1, {460, 500});
    Engine::Step(2);
    // Screen points this time. The fingers go from 300 and 460 to 360 and 400, so their distance
    // shrinks from 160 to 40 and the view has to widen.
    for (int i = 1; i <= 20; ++i) { Input::MoveFinger(0, {300 + float(i) * 3, 500}); Input::MoveFinger(1, {460 - float(i) * 3, 500}); Engine::Step(); }
    EXPECT_GT(Space().m_ZoomCoeff, 40);
    Lift(0);
    Lift(1);
    Tap(BT_Zoom::Instance->object());
    Engine::Step(30);
    // Back in the building view the camera has its fixed size again, whatever the zoom was
    // outside.
    EXPECT_NEAR(Camera::Main()->size, 7, 0.01f);
}
TEST_F(SpaceLineTest, TheMouseWheelZoomsStepByStep)
{
    Tap(BT_Zoom::Instance->object());
    Engine::Step(5);
    Input::TurnWheel(1);
    Engine::Step(5);
    // One notch takes 2.6 off the 25 of the exploring view: 22.4.
    EXPECT_NEAR(Space().m_ZoomCoeff, 25 - 2.6f, 0.01f);
}
