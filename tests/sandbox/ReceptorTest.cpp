/*
 * Puts rods on stands and balls into nests, and checks which count as right, which stay and which
 * are thrown off. Receptors are built from a ReceptorConfig through the design factory; rods and
 * balls are then dropped close by or dragged in by a simulated finger. Physics needs frames to
 * act, so the engine is stepped or the room settled before IsValide() is asked. Later tests turn
 * to the groups kept by ReceptorContainers, where one unfilled group leaves the whole goal unmet,
 * and to receptors that come from a record or a scene.
 */
#include "creatures/BlockWorldTest.h"
#include "creatures/actions/CreationActions.h"
#include "sandbox/receptors/ReceptorBallScript.h"
#include "sandbox/receptors/ReceptorContainers.h"
#include "sandbox/receptors/ReceptorScript.h"
#include "sandbox/toolbox/BT_Toolbox_Warp.h"
#include "sandbox/toolbox/ToolBox.h"

class ReceptorTest : public BlockWorldTest {
protected:
    // Goes straight to EngineTest::SetUp, so whatever BlockWorldTest would set up itself is passed
    // over and the Receptors scene is loaded instead.
    void SetUp() override
    {
        EngineTest::SetUp();
        LoadScene("Receptors");
        Engine::Step(60);
    }
    // A rod on a stand has its foot near y = 1.9 and a nest hangs at 6; many numbers in the tests
    // build on these two heights. The needed number is the full worth, so three tens are asked for
    // as 30 with power 1. The result is null for a kind the factory does not know.
    static ReceptorBase* Make(float x, int needed, int power = 0, ReceptorBase::ReceptorType kind = ReceptorBase::ReceptorType::ROD, const char* group = "Main")
    {
        auto record = std::make_shared<ReceptorConfig>();
        record->Position = {x, kind == ReceptorBase::ReceptorType::ROD ? 1.9f : 6, 0};
        record->NeededNumb = needed;
        record->TenPow = power;
        record->RType = kind;
        record->Group = group;
        return NumSceneDirectoryServices::Instance->designFactory->FindOrInstantiate<ReceptorBase>(record);
    }
    static ReceptorBase* Nest(float x, int needed, int power = 0) { return Make(x, needed, power, ReceptorBase::ReceptorType::BALL); }
    // Positions are centres: a rod of 5 with its foot at 2.5 is made at y = 5. Foot() takes the
    // same half length off again.
    static BT_TetriBlock_Item* Rod(int value, float x, float foot, int power = 0) { return NumFactory::Instance().Create_Teriblock_LLL(value, power, {x, foot + float(value) / 2, 0}); }
    static BT_Ball_Item* Ball(int value, float x, float y, bool fold = false)
    {
        auto* ball = NumFactory::Instance().Create<BT_Ball_Item>(value, {x, y, 0}, fold);
        ball->TouchUpTime = Now();                         // as if a finger had brought it
        return ball;
    }
    static ReceptorContainers& Goals() { return *NumSceneDirectoryServices::Instance->instantiator->Get<ReceptorContainers>(); }
    static float Foot(BT_Generic_Item* rod) { return rod->object().Position().y - float(rod->m_Value) / 2; }
};

TEST_F(ReceptorTest, AStandWantsWorthAndPower)
{
    struct Case { int needed, power, value, itsPower; bool right, stays; };
    // The same worth in another power is refused: one ten where ten ones are wanted is thrown off,
    // and so is the reverse. A wrong count in the right power, 4 for 5, may stay but is not valid.
    for (auto c : {Case{5, 0, 5, 0, true, true}, {5, 0, 4, 0, false, true}, {10, 0, 10, 0, true, true}, {30, 1, 3, 1, true, true}, {10, 0, 1, 1, false, false}, {10, 1, 10, 0, false, false}}) {
        auto* stand = Make(0, c.needed, c.power);
        auto* rod = Rod(c.value, 0, 2.5f, c.itsPower);
        Engine::Step(60);
        EXPECT_EQ(stand->IsValide(), c.right) << c.needed << " " << c.value;
        if (!c.stays) Engine::Step(480);                   // thrown off by a hop or two
        // 1.5 lies between the ground and the stand's 1.9, so a foot above it is still on the
        // stand.
        EXPECT_EQ(Foot(rod) > 1.5f, c.stays) << c.needed << " " << c.value;
        EXPECT_EQ(stand->IsValide(), c.right);
        rod->Destroy(false);
        Destroy(&stand->object());
        Engine::Step(2);
    }
}
TEST_F(ReceptorTest, OnlyTheRodOnTopCounts)
{
    auto* stand = Make(0, 4);
    Rod(4, 0.9f, 0);                                       // on the ground, close to it
    Engine::Step(90);
    EXPECT_FALSE(stand->IsValide());
    Rod(5, -0.9f, 0);
    auto* right = Rod(4, 0, 2.5f);
    Settle();
    EXPECT_TRUE(stand->IsValide());
    EXPECT_GT(Foot(right), 1.8f);
    Rod(2, -5, 0);
    Settle();
    Drag({-5, 1}, {5, 4});                                 // another one is carried past, behind the bell
    Settle();
    EXPECT_TRUE(stand->IsValide());
    Drag({0, 4}, {-7, 3});
    Settle();
    EXPECT_FALSE(stand->IsValide());
}
TEST_F(ReceptorTest, ARodLetGoOnTheMoveStillLandsOnItsStand)
{
    struct Case { float aside, above; int frames; bool lands; };        // where it is let go, after how many frames from 6 units away
    for (auto c : {Case{0, 0.5f, 120, true}, {0, 0.5f, 60, true}, {-0.5f, 0.8f, 40, true}, {0.5f, 0.3f, 60, true}, {0.3f, -1.5f, 90, true}, {2, 0.5f, 60, false}, {0, 0.5f, 12, false}}) {
        auto* stand = Make(0, 3);
        auto* rod = Rod(3, -6, 0);
        Engine::Step(60);
        Press(0, {-6, 1.5f});
        // Raised to a centre of 4 first, which puts the foot at 2.5, clear of the stand before the
        // way across begins.
        Move(0, {-6, 1.5f}, {-6, 4});
        // A 3 on the stand has its centre at 1.9 + 1.5 = 3.4, so c.above is the gap left under its
        // foot. At -1.5 the foot is let go at 0.4, below the stand's top, and the rod must still
        // land.
        Move(0, {-6, 4}, {c.aside, 3.4f + c.above}, c.frames);
        Lift(0);
        Settle();
        EXPECT_EQ(stand->IsValide(), c.lands) << c.aside << " after " << c.frames << ", lies at " << rod->object().Position().x;
        rod->Destroy(false);
        Destroy(&stand->object());
        Engine::Step(2);
    }
}
TEST_F(ReceptorTest, APileThatFillsTheBellIsRight)
{
    auto* stand = Make(0, 5);
    Rod(2, 0, 2.5f);
    Engine::Step(90);
    // With the 4 the pile would be 2 + 4 = 6, over the 5 wanted, so the two stay single and the 4
    // is carried off. Then 2 + 3 = 5 fits and they merge, which leaves the 4 and a 5 in the room.
    for (auto [value, left] : {std::pair(4, "2 4"), std::pair(3, "4 5")}) {       // too much stays apart
        Rod(value, -5, 0);
        Engine::Step(60);
        float middle = float(value) / 2;
        Drag({-5, middle}, {0, 1.9f + 2 + 1 + middle});    // let go above the 2's head
        Settle(150);
        EXPECT_EQ(World(), left);
        if (value != 4) break;
        Drag({0, 1.9f + 2 + middle}, {5, middle + 0.2f});
        Settle();
    }
    EXPECT_TRUE(stand->IsValide());
}
TEST_F(ReceptorTest, AMergeAndACutInPlaceAreJudgedAnew)
{
    auto* stand = Make(0, 4);
    Rod(3, 0, 2);
    Rod(1, -4, 0);
    Settle();
    EXPECT_FALSE(stand->IsValide());
    // 3.4 is the middle of the 3 on its stand, 1.9 + 1.5, so the 1 is brought right against it.
    Drag({-4, 0.5f}, {0, 3.4f});
    Settle();
    EXPECT_EQ(World(), "4");
    EXPECT_TRUE(stand->IsValide());
    // The stroke begins and ends beside the rod, at 1.9 + 2 = 3.9, half way up the 4.
    Drag({-2, 3.9f}, {2, 3.9f});                           // two and two
    Settle();
    EXPECT_EQ(World(), "2 2");
    EXPECT_FALSE(stand->IsValide());
}
TEST_F(ReceptorTest, ATenIsFoldedOnlyWhereItIsWanted)
{
    auto tapTwice = [] { for (int i = 0; i < 2; ++i) { Press(0, {0, 3}); Engine::Step(3); Lift(0); Engine::Step(6); } Settle(); };
    Rod(10, 0, 0);
    Settle();
    tapTwice();
    EXPECT_EQ(World(), "10");
    // The same two taps have just left the ten as it was; with a stand that asks for power 1 in
    // the room they fold it. Folded it is one unit high, hence the grip at 0.5.
    auto* stand = Make(5, 10, 1);
    tapTwice();
    EXPECT_EQ(World(), "1x10");
    Drag({0, 0.5f}, {5, 3});
    Settle();
    EXPECT_TRUE(stand->IsValide());
}

TEST_F(ReceptorTest, ANestHoldsTheBallThatItCaught)
{
    struct Case { int needed, power, value; bool fold, right, stays; };
    // A 20 must come folded into a nest that wants tens; unfolded it has the right number and is
    // thrown off all the same. For a 5 the fold makes no difference.
    for (auto c : {Case{5, 0, 5, false, true, true}, {5, 0, 4, false, false, true}, {12, 0, 12, false, true, true}, {20, 1, 20, true, true, true}, {20, 1, 20, false, false, false}, {5, 0, 5, true, true, true}}) {
        auto* nest = Nest(0, c.needed, c.power);
        auto* ball = Ball(c.value, 0, 6.2f, c.fold)->GetRoot();
        Engine::Step(30);
        EXPECT_EQ(nest->IsValide(), c.right) << c.needed << " " << c.value;
        Engine::Step(120);
        EXPECT_EQ(Distance(ball->object().Position(), nest->object().Position()) < 0.6f, c.stays) << c.needed << " " << c.value;
        ball->DestroyAllChain();
        Destroy(&nest->object());
        Engine::Step(2);
    }
}
TEST_F(ReceptorTest, WhoIsThrownOffAndBouncesBackLeavesTheNestFree)
{
    auto* nest = Nest(0, 20, 1);
    auto* three = Ball(3, 0, 6.2f);
    Engine::Step(20);
    // With its speed gone the refused 3 can come back to the nest. It must not occupy it, or the
    // folded 20 that arrives later could not be taken.
    three->object().Get<Body>()->velocity = {};            // another ball was in its way
    Engine::Step(300);
    Ball(20, 0, 6.2f, true);
    Engine::Step(60);
    EXPECT_TRUE(nest->IsValide());
}
TEST_F(ReceptorTest, ANestTakesWhatAFingerBringsOrMakesNotWhoFloatsBy)
{
    auto* nest = Nest(0, 5);
    auto holds = [&] { Engine::Step(60); return nest->IsValide(); };
    // Three hundred frames after the finger let go, a 4 put back at the nest is to be passed by,
    // while the wanted 5 is still taken.
    auto laidAside = [](BT_Ball_Item* ball) {
        Drag(ball->object().Position().XY(), {5, 6.2f});
        Engine::Step(300);
        ball->object().SetPosition({0, 6.2f, 0});          // it floated on
    };
    auto* four = Ball(4, -5, 6.2f);
    laidAside(four);
    // holds() must stand first: it steps the engine, and m_Num is to be read after those frames.
    EXPECT_FALSE(holds() || nest->m_Num);
    four->DestroyAllChain();
    auto* five = Ball(5, 0, 6.2f);
    // Wipes the time that Ball() put in, so no finger has brought this one. The right value alone
    // does not get it taken.
    five->TouchUpTime = 0;
    EXPECT_FALSE(holds());
    laidAside(five);
    EXPECT_TRUE(holds());
    five->DestroyAllChain();
    EXPECT_FALSE(holds());
    Act_CreateBallList::Action(5, {0, 6.2f, 0}, false);    // out of a pad
    EXPECT_TRUE(holds());
    Items()[0]->DestroyAllChain();
    EXPECT_FALSE(holds());
    auto* box = ToolBoxMgr::GetToolBox("ToolBoxLeft");
    box->InitTools({ToolBox::ToolBoxType::Ball});
    auto fallsIn = [&](int value) {
        auto* made = box->object().Below<BT_Toolbox_Warp>()->Create(value);
        Engine::Step();
        made->object().SetPosition({0, 6.2f, 0});
        return holds() || nest->m_Num;
    };
    EXPECT_FALSE(fallsIn(4));
    EXPECT_TRUE(fallsIn(5));
}
TEST_F(ReceptorTest, TheRightBallWaitsBesideItsNest)          // a small hand lets go too early, and comes back for it
{
    auto* nest = Nest(0, 5);
    auto at = nest->object().Position().XY();
    // The farthest of these spots is about 2.4 from the nest, the root of 2.56 + 3.24, so the
    // limit of 2.6 leaves the ball little room to drift in 600 frames.
    for (Vector2 beside : {Vector2{0, 2}, {-2, 0}, {1.6f, -1.8f}}) {
        auto* five = Ball(5, 6, 9);
        Engine::Step(5);
        Press(0, {6, 9});
        Move(0, {6, 9}, at + beside);
        Engine::Step(30);
        Lift(0);
        Engine::Step(600);
        EXPECT_LT(Distance(five->object().Position().XY(), at), 2.6f) << beside.x << " " << beside.y;
        five->DestroyAllChain();
        Engine::Step(30);
    }
}
TEST_F(ReceptorTest, OfTwoNeighboursTheNearestNestTakesAndKeepsTheBall)
{
    ReceptorBase* nests[] = {Nest(0, 10), Nest(2.2f, 5), Nest(-2.2f, 5)};
    for (float beside : {-0.5f, 0.0f, 0.5f}) for (int value : {10, 5}) {
        SCOPED_TRACE(Format("{0} let go at {1}", value, beside));
        // nests[1] lies to the right of the middle one and nests[2] to the left. A 5 with an
        // offset of -0.5 therefore starts at 2.2 - 0.5 = 1.7, which is 0.5 from its own nest and
        // 1.7 from the middle one.
        auto* nest = nests[value == 10 ? 0 : beside < 0 ? 1 : 2];      // beside it, towards the other one
        auto* ball = Ball(value, nest->object().Position().x + beside, 6.2f);
        Engine::Step(120);
        EXPECT_TRUE(nest->IsValide());
        for (auto* other : nests) EXPECT_TRUE(other == nest || !other->m_Num);
        ball->DestroyAllChain();
        Engine::Step(30);
    }
}
TEST_F(ReceptorTest, ATapTakesOneOutOfTheNestAndTheRestStays)
{
    auto* nest = Nest(0, 5);
    Ball(7, 0, 6.2f);
    // Seven is two too many. Each tap splits off a 1, from 7 to 6 to 5, and what remains in the
    // nest is judged again.
    for (auto* left : {"(1) (6)", "(1) (1) (5)"}) {
        Engine::Step(300);
        EXPECT_FALSE(nest->IsValide());
        Press(0, {0, 6});
        Lift(0);
        Engine::Step(120);
        EXPECT_EQ(World(), left);
    }
    EXPECT_TRUE(nest->IsValide());
}
TEST_F(ReceptorTest, ABallCarriedPastAFullNestChangesNothing)
{
    auto* nest = Nest(0, 5);
    auto* five = Ball(5, 0, 6.2f);
    Engine::Step(60);
    ASSERT_TRUE(nest->IsValide());
    Ball(3, -6, 8);
    Engine::Step(30);
    auto three = Items().back()->object().Position();
    // From about (-6, 8) to (5, 4.6) the line crosses x = 0 near y = 6.1, so the 3 is drawn right
    // through the occupied nest.
    Drag(three.XY(), {5, 4.6f});
    Engine::Step(60);
    EXPECT_TRUE(nest->IsValide());
    Drag({0, 6}, {4, 10});                                 // and then its own is taken out
    Engine::Step(60);
    EXPECT_FALSE(nest->IsValide());
    EXPECT_GT(Distance(five->object().Position(), nest->object().Position()), 2);
}

TEST_F(ReceptorTest, TheGoalNeedsEveryGroup)
{
    EXPECT_FALSE(Goals().AllIsValid());
    auto *one = Make(-2, 1), *other = Make(2, 2, 0, ReceptorBase::ReceptorType::ROD, "Other");
    Rod(1, -2, 2);
    Engine::Step(60);
    EXPECT_TRUE(Goals().GroupIsValid("Main"));
    EXPECT_FALSE(Goals().AllIsValid());
    Rod(2, 2, 2);
    Engine::Step(60);
    EXPECT_TRUE(Goals().AllIsValid());
    Goals().RegisterReceptor("Main", one);                 // listed once
    EXPECT_EQ(Goals().CountReceptors(), 2);
    // Destroying the stand does not take its group off the list. RemoveNullReference() clears the
    // dead entry, but the goal is met only after RemoveGroup() has taken the empty group away.
    Destroy(&other->object());
    Engine::Step();
    EXPECT_FALSE(Goals().AllIsValid());
    Goals().RemoveNullReference();
    EXPECT_FALSE(Goals().AllIsValid());                    // an empty group is never filled
    Goals().RemoveGroup("Other");
    EXPECT_TRUE(Goals().AllIsValid());
}
TEST_F(ReceptorTest, ARecordComesBackAsItWasGiven)
{
    auto* stand = Make(3, 40, 1);
    auto record = std::dynamic_pointer_cast<ReceptorConfig>(stand->GetConfig());
    EXPECT_EQ(record->RootObject, "World");
    EXPECT_EQ(record->NeededNumb, 40);
    EXPECT_EQ(record->TenPow, 1);
    EXPECT_EQ(record->Position, Vector3(3, 1.9f, 0));
    auto* bell = stand->object().Child("Bell/Middle");
    EXPECT_FLOAT_EQ(bell->LocalScale().y, 3);              // four tens high
    EXPECT_EQ(bell->Get<Renderer>()->material->pictureScale, Vector2(1, 0.75f));
    EXPECT_EQ(Make(0, 5, 0, ReceptorBase::ReceptorType(2)), nullptr);  // no such kind
}
TEST_F(ReceptorTest, ASceneBringsItsReceptorsAlong)
{
    // Make() is not called here: the scene's own receptor has to be listed in its group within
    // three frames.
    LoadScene("PlacedReceptor");
    Engine::Step(3);
    EXPECT_EQ(Goals().GetReceptors("Shelf").size(), 1u);
    EXPECT_EQ(Goals().CountReceptors(), 1);
}
