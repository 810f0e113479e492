/*
 * Carries bodies through doors with simulated fingers and compares the text World() gives for the
 * room with the text expected. A body is pressed where it rests, moved to the point Inside, and
 * either let go there or carried on and let go beyond. One door trades rods and balls, another
 * rods and beams, and a third turns a beam. Where several bodies pass the same door, each is
 * destroyed and the engine stepped before the next is made, so World() speaks of one case at a
 * time.
 */
#include "creatures/BlockWorldTest.h"
#include "creatures/items/CustomFixedJoint.h"
#include "creatures/world/SliceManager.h"
#include "sandbox/devices/AccessoireStone.h"
#include "sandbox/devices/Porte.h"

class DoorTest : public EmptiedWorldTest {
protected:
    static constexpr Vector2 Start{-3, 1}, Inside{2.5f, 6}, Beyond{4, 9};
    static void Door(const char* path) { Copy(Content::Load<Template>(path), WithZ(Inside, 0)); }
    static void Make(const std::string& what)              // "10+3": a stack from its top, "3x100": with its worth, "(13)": balls, "3*2": a slab
    {
        // stoi reads the leading digits and stops at the first other sign, so "10+2x1000" gives 10
        // on top, 2 below and a worth of 1000. Dividing 1000 by ten until 1 is left makes that
        // power 3; without an x the worth is 1 and the power 0.
        auto& factory = NumFactory::Instance();
        int worth = what.find('x') == what.npos ? 1 : std::stoi(what.substr(what.find('x') + 1)), power = 0;
        while (worth > 1) { worth /= 10; ++power; }
        // The bracket has to be cut off, since stoi throws on text that does not begin with a
        // number.
        if (what[0] == '(') { factory.Create(std::stoi(what.substr(1)), NumType::BALL, WithZ(Start, 0), false); return; }
        if (auto by = what.find('*'); by != what.npos) { SliceManager::CreateBlob(std::stoi(what), std::stoi(what.substr(by + 1)), {Start.x, 1, 2}); return; }
        std::vector<int> below;
        if (auto plus = what.find('+'); plus != what.npos) below.push_back(std::stoi(what.substr(plus + 1)));
        factory.Create_Teriblock_SubValue(std::stoi(what), power, {Start.x, 1, 0}, below);
    }
    static int Held() { return int(std::ranges::count_if(Items(), [](auto* i) { return i->isHold; })); }
    struct Case { const char *in, *out; };
    // Runs each case twice through the same door: once held in the doorway and carried on, once
    // let go as soon as the room's text changes. Both ways must end with the same text and nothing
    // held.
    void Through(const char* door, std::vector<Case> cases)
    {
        Door(door);
        for (auto& [in, out] : cases) for (bool atOnce : {false, true}) {
            SCOPED_TRACE(std::string(in) + (atOnce ? ", let go at once" : ""));
            Make(in);
            Settle();
            auto from = Items()[0]->GetGenericRoot() ? Items()[0]->GetGenericRoot()->object().Position().XY() : Start;
            Press(0, from);
            // Thirty moves of one frame each, so that the finger can lift in the very frame of the
            // change. A body that stays as it is, such as 3*2, does not stop the loop and goes all
            // the way to Inside.
            for (int i = 1; i <= 30 && !(atOnce && World() != in); ++i) Move(0, from + (Inside - from) * (float(i - 1) / 30), from + (Inside - from) * (float(i) / 30), 1);
            if (!atOnce) {
                Engine::Step(30);                          // a child looks at it
                EXPECT_EQ(World(), out);
                EXPECT_EQ(Held(), 1);
                Move(0, Inside, Beyond);
                // Only a held item must have followed the finger to x = 4; for the others Beyond.x
                // is compared with itself.
                for (auto* item : Items()) EXPECT_NEAR(item->isHold ? item->object().Position().x : Beyond.x, Beyond.x, 0.5f);
                Engine::Step(5);
            }
            Lift(0);
            Settle();
            EXPECT_EQ(World(), out);
            EXPECT_EQ(Held(), 0);
            for (auto* item : Items()) item->Destroy(false);
            Engine::Step(2);
        }
    }
};

TEST_F(DoorTest, RodsBecomeBallsAndBallsRods)
{
    // A zero digit leaves no rod: 1203 becomes 1x1000, 2x100 and 3. The last two bodies are
    // expected to come out unchanged.
    Through("Porte", {{"10+3", "(13)"}, {"7x10", "(70)"}, {"(13)", "1x10 3"}, {"(4)", "4"}, {"(1203)", "1x1000 2x100 3"}, {"10+2x1000", "10+2x1000"}, {"3*2", "3*2"}});
}
// Each finger keeps what it holds; who was near shuts its mouth
TEST_F(DoorTest, TwoFingersPassAtTheSameTime)
{
    Door("Porte");
    auto& factory = NumFactory::Instance();
    factory.Create_Teriblock_LLL(3, 0, {-4, 2, 0});
    factory.Create_Teriblock_LLL(2, 0, {-1, 2, 0});
    Settle();
    Press(0, {-4, 1});
    Press(1, {-1, 1});
    Move(0, {-4, 1}, {2, 6});
    Move(1, {-1, 1}, {3, 5});
    EXPECT_EQ(World(), "(2) (3)");
    EXPECT_EQ(Held(), 2);
    Move(0, {2, 6}, {-4, 9});
    Move(1, {3, 5}, {4, 2});
    // The 3 went in with finger 0 and the 2 with finger 1, so the places also show that the
    // fingers did not swap balls.
    for (auto* ball : Items()) EXPECT_LT(Distance(ball->object().Position().XY(), ball->m_Value == 3 ? Vector2{-4, 9} : Vector2{4, 2}), 1.5f);
    Lift(1);
    Lift(0);
    Settle();
    EXPECT_EQ(World(), "(2) (3)");
    for (auto* ball : Items()) EXPECT_TRUE(static_cast<BT_Ball_Item*>(ball)->isWandering);
}

class BeamDoorTest : public DoorTest {
protected:
    static AccessoireStone* Beam() { return FindFirst<AccessoireStone>(); }
    static void Carry(Vector2 from, bool atOnce = false)
    {
        Press(0, from);
        Move(0, from, Inside);
        if (!atOnce) { Engine::Step(20); Move(0, Inside, {-1, 8}); Engine::Step(5); }
        Lift(0);
        Settle();
    }
};
TEST_F(BeamDoorTest, RodsBecomeBeamsAndBeamsRods)
{
    Door("Prefab/PorteStone");
    auto* door = FindFirst<PorteStone>();
    for (bool flat : {false, true}) for (bool atOnce : {false, true}) {
        door->IsHorizontal = flat;
        Make("7x10");
        Settle();
        Carry(Items()[0]->object().Position().XY(), atOnce);
        EXPECT_EQ(World(), "");
        ASSERT_TRUE(Beam());
        EXPECT_EQ(WithoutClone(Beam()->object().Name()), "StoneRod_07_Movable");
        EXPECT_EQ(Beam()->m_IsVertical, !flat);
        // This is the height of the centre: 7 / 2 = 3.5 upright, half a thickness of 1 when flat.
        EXPECT_NEAR(Beam()->object().Position().y, flat ? 0.5f : 3.5f, 0.05f);
        Carry(Beam()->object().Position().XY(), atOnce);
        EXPECT_EQ(World(), "7x10");
        EXPECT_FALSE(Beam());
        Items()[0]->Destroy(false);
        Engine::Step(2);
    }
    Make("3x100");                                         // no beam is so much
    Settle();
    Carry(Items()[0]->object().Position().XY());
    EXPECT_EQ(World(), "3x100");
    auto* box = Copy(Content::Load<Template>("Prefab/Item/Box"), {-4, 1, 0}, {}, Find("World"));
    Settle();
    // The Ref is asked afterwards, because the plain pointer would keep its value even if the door
    // had destroyed the box.
    Ref<SceneObject> still = box;
    Carry({-4, 0.5f});
    EXPECT_TRUE(still);
}
TEST_F(BeamDoorTest, ABeamIsTurnedOncePerPass)
{
    Door("Prefab/PorteRotate");
    Copy(Content::Load<Template>("Accessoires/WoodRod_03_Movable"), {-3, 1.6f, 5}, {}, Find("World"));
    Settle();
    // Each entry is the state after a pass, so the beam starts upright and is first laid flat.
    // Carry() waits twenty frames in the doorway, and that wait must not turn it a second time.
    for (bool vertical : {false, true, false}) {
        size_t planks = Beam()->object().GetAll<Collider>().size();
        Carry(Beam()->object().Position().XY());
        EXPECT_EQ(Beam()->m_IsVertical, vertical);
        EXPECT_NEAR(Beam()->object().Angle(), vertical ? 0 : 90, 0.1f);
        EXPECT_NEAR(Beam()->object().Position().y, vertical ? 1.5f : 0.5f, 0.05f);
        EXPECT_EQ(Beam()->object().GetAll<Collider>().size(), planks);
    }
}
