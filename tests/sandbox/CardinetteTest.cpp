/*
 * Tests a machine that counts the stones dropped into its funnel, builds the number as a rod and
 * as balls, and says it aloud. Stones are copied above the funnel and fall in while the engine
 * steps. The tests then read Value, the waiting number and the sounds begun, and drag the number
 * away, which empties the machine.
 */
#include "creatures/BlockWorldTest.h"
#include "creatures/Voice.h"
#include "engine/device/Sound.h"
#include "sandbox/devices/Cardinette.h"
#include "sandbox/props/MovableProps.h"

class CardinetteTest : public EmptiedWorldTest {
protected:
    // Asks the factory for the machine with both forms switched on. A second call gives back the
    // machine that is already there, with the new acceptRod in force.
    static CardiScript* Machine(bool acceptRod = false)
    {
        auto record = std::make_shared<CardinetteConfig>();
        record->Position = {2, 0.5f, 2};
        record->Scale = {1, 1, 1};
        record->ModeRod = record->ModeBall = true;
        record->AcceptRod = acceptRod;
        return NumSceneDirectoryServices::Instance->designFactory->FindOrInstantiate<CardiScript>(record);
    }
    static Vector2 Funnel(const CardiScript& m) { return m.m_CardiDropArea->object().Position().XY() + Vector2{0, 11}; }
    // Drops the stones one at a time, 90 frames apart, so that they don't jam. The nine prefabs
    // are used in turn: stone 10 gives 9 % 9 + 1 and is number 1 again.
    static void Fill(const CardiScript& m, int count)
    {
        for (int i = 1; i <= count; ++i) {
            Copy(Content::Load<Template>("Prefab/Item/blubB0" + std::to_string((i - 1) % 9 + 1) + "_Props"), WithZ(Funnel(m), 0));
            Engine::Step(90);
        }
        Settle();
    }
};
TEST_F(CardinetteTest, ThreeStonesGiveAThreeAndLeaveWithIt)
{
    auto* machine = Machine();
    Engine::Step(5);
    EXPECT_FALSE(machine->m_CardiSpot->m_Bti);
    // Forgets earlier sounds, so that the count below covers this filling alone.
    Sound::TakeBegun();
    Fill(*machine, 3);
    EXPECT_EQ(machine->Value, 3);
    EXPECT_EQ(std::ranges::count(Sound::TakeBegun(), "Sound/Duvorov/en/BASE/3"), 1);
    auto* rod = machine->m_CardiSpot->m_Bti.get();
    ASSERT_TRUE(rod);
    auto place = rod->object().Position().XY();
    Engine::Step(120);
    EXPECT_EQ(rod->object().Position().XY(), place);       // it waits
    EXPECT_EQ(World(), "");                                // and is nobody's yet
    Drag(place, {-3, 4});
    Settle(240);
    EXPECT_EQ(World(), "3");
    EXPECT_LT(rod->object().Position().x, 0);
    EXPECT_EQ(machine->Value, 0);
    EXPECT_FALSE(machine->m_CardiSpot->m_Bti);
}
TEST_F(CardinetteTest, OfStonesThatComeTogetherOnlyTheNumberIsSaid)
{
    auto* machine = Machine();
    // The second stone starts half a unit higher and to the side, so the two fall close together
    // without overlapping at the start.
    for (float up : {0.f, 0.5f}) Copy(Content::Load<Template>("Prefab/Item/blubB01_Props"), WithZ(Funnel(*machine) + Vector2{up - 0.25f, up}, 0));
    Sound::TakeBegun();
    EXPECT_EQ(MostSaid(240), 1);
    EXPECT_EQ(std::ranges::count(Sound::TakeBegun(), "Sound/Duvorov/en/BASE/1"), 0);
    EXPECT_EQ(machine->Value, 2);
}
TEST_F(CardinetteTest, AQuickChildHearsEachNumber)
{
    auto* machine = Machine();
    std::string heard;
    for (int frame = 0; frame < 240; ++frame) {
        // Stones fall at frames 0, 24 and 48: near enough to hurry the voice, yet far enough apart
        // for each number to be said in order.
        if (frame % 24 == 0 && frame < 72) Copy(Content::Load<Template>("Prefab/Item/blubB01_Props"), WithZ(Funnel(*machine), 0));
        Engine::Step();
        for (auto& name : Sound::TakeBegun()) if (name.find("/BASE/") != name.npos) heard += name.substr(name.rfind('/') + 1) + " ";
    }
    EXPECT_EQ(heard, "1 2 3 ");
}
TEST_F(CardinetteTest, ItDoesNotCountIntoWhatAChildCountsAtThePipe)
{
    auto* machine = Machine();
    Copy(Content::Load<Template>("Prefab/Item/blubB01_Props"), WithZ(Funnel(*machine), 0));
    Sound::TakeBegun();
    auto ones = [] { return std::ranges::count(Sound::TakeBegun(), "Sound/Duvorov/en/BASE/1"); };
    for (int tap = 4; tap < 10; ++tap) {
        Voice::Say({std::to_string(tap)}, Voice::Option::BASE);
        Engine::Step(36);
    }
    EXPECT_EQ(machine->Value, 1);
    // The stone has been counted, but its number is held back while the taps keep the voice busy,
    // and is said once after they end.
    EXPECT_EQ(ones(), 0);
    Engine::Step(90);
    EXPECT_EQ(ones(), 1);
}
TEST_F(CardinetteTest, ItBuildsTheWrittenNumberTooAndThrowsOutWhomItRefuses)
{
    auto* machine = Machine();
    Fill(*machine, 13);
    EXPECT_EQ(machine->Value, 13);
    // At 13 the rod's own m_Value is 9, while the balls carry the full 13.
    EXPECT_EQ(machine->m_CardiSpot->m_Bti->m_Value, 9);
    auto* balls = machine->m_CardiGripOsmose->m_Balls.get();
    ASSERT_TRUE(balls);
    EXPECT_EQ(balls->GetFullValue(), 13);
    Drag(balls->object().Position().XY(), {-3, 6});
    Settle(240);
    EXPECT_EQ(World(), "(13)");
    EXPECT_LT(machine->Value, 4);                          // they have left a glass of any height
    for (auto* stone : FindAll<MovableProps>()) Destroy(&stone->object());         // one of so many may have fallen back
    // Drops a rod of 2 into the funnel. Without acceptRod it lands back in the world and Value
    // stays 0; with it, Value is 1 three frames later.
    auto put = [&] { NumFactory::Instance().Create_Teriblock_LLL(2, 0, WithZ(machine->m_CardiDropArea->object().Position().XY() + Vector2{0, 2}, 0)); };
    put();
    Settle(240);
    EXPECT_EQ(World(), "(13) 2");
    EXPECT_EQ(machine->Value, 0);
    EXPECT_EQ(Machine(true), machine);                     // a scene has one
    put();
    Engine::Step(3);
    EXPECT_EQ(machine->Value, 1);
}
