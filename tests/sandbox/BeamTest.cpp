/*
 * Tests how beams stand, carry rods, snap to a grid while held and come down when their support
 * goes. Beams are made through the factory from a config, dropped a little above their resting
 * height and given frames to settle; fingers then move them. Expected heights follow from the
 * sizes, since a beam or rod rests with its centre half its height above what bears it.
 */
#include "creatures/BlockWorldTest.h"
#include "sandbox/devices/AccessoireStone.h"

class BeamTest : public EmptiedWorldTest {
protected:
    static AccessoireStone* Beam(const char* name, float x, float y, bool vertical = true)
    {
        auto record = std::make_shared<AccessoireStoneConfig>();
        record->PrefabName = name;
        record->RootObject = "World";
        record->Position = {x, y, 0};
        record->IsVertical = vertical;
        return NumSceneDirectoryServices::Instance->designFactory->FindOrInstantiate<AccessoireStone>(record);
    }
    static Vector2 At(const AccessoireStone* beam) { return beam->object().Position().XY(); }
};
TEST_F(BeamTest, ABridgeCarriesARodUntilItsPillarsGo)
{
    auto *left = Beam("WoodRod_03_Movable", -1.5f, 1.6f), *right = Beam("StoneRod_03_Movable", 1.5f, 1.6f);
    Engine::Step(60);
    auto* across = Beam("MetalRod_04_Movable", 0, 4, false);
    Engine::Step(90);
    NumFactory::Instance().Create_Teriblock_LLL(2, 0, {0, 7, 0});
    Engine::Step(300);
    // The pillars of 3 end at height 3, so the flat beam, one unit thick, has its centre at 3.5
    // and its top at 4. The rod of 2 on it is centred at 5.
    EXPECT_NEAR(At(across).y, 3.5f, 0.05f);
    ASSERT_EQ(World(), "2");
    EXPECT_NEAR(Items()[0]->object().Position().y, 5, 0.1f);
    Destroy(&left->object());
    Destroy(&right->object());
    Settle();
    EXPECT_NEAR(At(across).y, 0.5f, 0.05f);
    EXPECT_NEAR(Items()[0]->object().Position().y, 2, 0.1f);
}
TEST_F(BeamTest, WhatARodWearsDoesNotHoldItUp)
{
    Beam("WoodRod_03_Movable", 4, 1.6f);
    auto* rod = NumFactory::Instance().Create_Teriblock_LLL(3, 0, {0, 1.5f, 0});
    auto* fan = Copy(Content::Load<Template>("AccessoiresMozzles/Ventilateur"), {-3, 1, 0}, {}, Find("World"));
    Settle();
    Drag(fan->Position().XY() + Vector2{0, 0.1f}, {0, 0.6f});
    Settle();
    Drag({0, 2}, {-1, 8});
    Engine::Step(120);
    EXPECT_NEAR(rod->object().Position().y, 1.5f, 0.1f);
    EXPECT_NEAR(fan->Position().y, 0.5f, 0.1f);
}
TEST_F(BeamTest, AHeldBeamKeepsToTheGridAndOutOfOthers)
{
    // x goes to the nearest half unit, and a tie goes to the whole number: 1.25 becomes 1 and 1.75
    // becomes 2. y is kept at least half the beam's height above the ground, plus 0.01, so an
    // upright 3 at 0.2 is raised to 1.51.
    struct { float x, y; bool vertical; Vector2 snapped; } cases[] = {
        {1.26f, 0.2f, true, {1.5f, 1.51f}}, {1.25f, 3, true, {1, 3.01f}}, {1.75f, 3, true, {2, 3.01f}}, {0, -5, false, {0, 0.51f}}};
    for (auto& c : cases) EXPECT_EQ(StoneManager::SnapPos_LL(3, c.vertical, {c.x, c.y, 5}, 0).XY(), c.snapped) << c.x;
    for (auto [n, places] : {std::pair{1, 1}, {2, 1}, {4, 5}}) EXPECT_EQ(int(AccessoireStone::GetAllPositions(n, true).size()), places);
    auto *high = Beam("WoodRod_04_Movable", -3, 2.1f), *low = Beam("WoodRod_01_Movable", 2, 0.6f);
    Settle();
    Press(0, At(high));
    Move(0, {-3, 2}, {2, 2});
    // Half of the 4 is 2, the small beam below adds 1, and the held beam floats 0.01 above it
    // until it is let go.
    EXPECT_EQ(At(high), (Vector2{2, 3.01f}));              // one higher, on the small one
    Lift(0);
    Settle();
    EXPECT_NEAR(At(high).y, 3, 0.05f);
    Drag(At(low), {-2, 3});
    Settle();
    EXPECT_NEAR(At(high).y, 2, 0.05f);                     // it has come down
    EXPECT_NEAR(At(low).y, 0.5f, 0.05f);                   // straight, not thrown
    EXPECT_NEAR(At(low).x, -2, 0.05f);
}
TEST_F(BeamTest, WhatTwoFingersHoldStaysWhenOneLifts)
{
    auto *beam = &Beam("WoodRod_10_Movable", 0, 5.1f)->object(), *mushroom = Copy(Content::Load<Template>("Accessoires/Champi"), {-4, 1, 0});
    Settle();
    for (auto* held : {beam, mushroom}) {
        auto from = held->Position().XY() + Vector2{0, 0.1f};
        Press(0, from);
        Move(0, from, from + Vector2{2, 2});
        auto at = held->Position();
        Press(1, at.XY() + Vector2{0, 0.9f});
        Engine::Step(3);
        Lift(1);
        Engine::Step(3);
        // Compared exactly: the second finger's press and lift must not shift the object at all
        // while the first still holds it.
        EXPECT_EQ(held->Position(), at);
        Lift(0);
    }
}
