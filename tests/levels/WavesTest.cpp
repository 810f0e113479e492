/*
 * Sets creatures that each want a number against rods and balls that are thrown, carried or left
 * lying, and checks who is calmed, what remains and how many stars appear. Creatures come in two
 * ways: Create() puts one there directly, while Launch() sends those listed in m_LElement by their
 * times. Both end up in m_Instanciated, which Creature() reads by index. SetUp() clears the room's
 * own numbers first, so World() and Stars() tell only of what the test made.
 */
#include "creatures/BlockWorldTest.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Screen.h"
#include "levels/LevelGenerator.h"
#include "levels/ScTetriBlock.h"
#include "levels/world/waves/ZombieWave.h"

using namespace Veltrix::Duvorov::Core::GameDesign;

// Grumpy creatures in a planet's room
class WavesTest : public BlockWorldTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        Screen::Turn(Orientation::LandscapeRight);
        LoadScene("ScDorazoz_Pyramid");
        Engine::Step(60);
        Empty();
    }
    static ZombieWave& Wave() { return *ZombieWaveManager::Instance->m_Current; }
    static WaveElement Waiting(float time, int number, WaveType type = WaveType::Block) { return {time, type, number, {7, type == WaveType::Ball ? 5.9f : 1.9f, 0}, 1, AntiMozzleBehaviour::GoForwardAndStop}; }
    static void Empty()
    {
        for (auto* item : Items()) item->Destroy(true);
        // DestroyNow rather than a later removal, since the loop for the stars searches again at
        // once and would otherwise keep finding the same one.
        for (auto& creature : Wave().m_Instanciated) if (creature) DestroyNow(creature.get());
        while (auto* star = Find("/World/Star(Clone)")) DestroyNow(star);
        Engine::Step(2);
    }
    static int Stars()
    {
        int count = 0;
        for (auto* o : Find("/World")->Children()) count += o->Name() == "Star(Clone)";
        return count;
    }
    // Null stands for an index past the end, an emptied place or an object without the script, so
    // tests can ask for a creature before it comes and after it has gone.
    static AntiMozzleScript* Creature(size_t i = 0)
    {
        auto& all = Wave().m_Instanciated;
        return i < all.size() && all[i] ? all[i]->Below<AntiMozzleScript>() : nullptr;
    }
    static void Make(NumType type, int value, int tenPow)  // rods of 13 stand on each other
    {
        auto record = std::make_shared<NumConfig>();
        record->NumT = type;
        record->TenPower = tenPow;
        // A rod of 13 becomes a 3 with a 10 as sub value, while 10 itself and balls of any size
        // stay whole. The split covers values up to 20.
        record->Value = type == NumType::BLOC && value > 10 ? value - 10 : value;
        if (record->Value != value) record->SubValue = {10};
        // The middle of a rod standing 0.2 above the floor: 13 / 2 + 0.2 = 6.7.
        record->Position = {0, float(value) / 2 + 0.2f, 0};
        record->RootObject = "World";
        LevelGenerator::Instance().m_NSDS->designFactory->FindOrInstantiate(record);
    }
    // Lets go at 5.2, short of a waiting creature at 7, so the swing must carry the number on.
    // Fewer frames mean a faster throw: from 0 it is about 0.43 a frame over 12 frames and 1.73
    // over 3.
    static void Throw(BT_Generic_Item& mozzle, int frames)
    {
        auto from = mozzle.object().Position().XY(), to = Vector2{5.2f, from.y};
        Press(0, from);
        Move(0, from, to, frames);
        Lift(0);
    }
};

TEST_F(WavesTest, OnlyTheWholeNumberCalmsACreature)
{
    // In the table, `left` is what World() shows afterwards. A wrong number stays if the creature
    // waits and vanishes if it goes forward, except the rod thrown at a ball creature, which
    // stays.
    struct Row { WaveType type; int number; NumType thrown; int value, tenPow; bool waits; int frames; const char* left; bool calmed; };
    using enum AntiMozzleBehaviour;
    for (auto& row : {Row{WaveType::Block, 3, NumType::BLOC, 3, 0, true, 12, "", true},
                      {WaveType::Block, 3, NumType::BLOC, 13, 0, false, 12, "", false},
                      {WaveType::Block, 3, NumType::BLOC, 3, 1, false, 12, "", false},
                      {WaveType::Block, 10, NumType::BALL, 13, 0, false, 12, "", false},
                      {WaveType::Block, 10, NumType::BALL, 10, 0, false, 12, "", true},
                      {WaveType::Ball, 3, NumType::BLOC, 3, 0, false, 12, "3", false},
                      {WaveType::Ball, 3, NumType::BALL, 3, 0, false, 12, "", true},
                      {WaveType::Block, 3, NumType::BLOC, 4, 0, true, 12, "4", false},
                      {WaveType::Ball, 3, NumType::BALL, 13, 0, true, 12, "(13)", false},
                      {WaveType::Block, 3, NumType::BLOC, 3, 0, false, 3, "", true}}) {
        SCOPED_TRACE(testing::Message() << row.number << (row.type == WaveType::Ball ? " (ball)" : "") << " and " << row.value << (row.tenPow ? " tens" : ""));
        auto element = Waiting(0, row.number, row.type);
        // Speed 0 keeps it in its place, so only the behaviour differs from the waiting ones.
        if (!row.waits) element.m_Behaviour = GoForward, element.m_Speed = 0;
        Wave().Create(element);
        Make(row.thrown, row.value, row.tenPow);
        Settle(60);
        // A 13 is made of two pieces, so the throw takes hold of the root they share.
        Throw(*Items().front()->GetGenericRoot(), row.frames);
        Settle(90);
        EXPECT_EQ(World(), row.left);
        EXPECT_EQ(Creature() == nullptr, row.calmed);
        // The bool counts as 1 or 0: one star for a calmed creature, none otherwise.
        EXPECT_EQ(Stars(), row.calmed);
        Empty();
    }
}
TEST_F(WavesTest, WhatNoFingerHasMovedIsNoAnswer)
{
    // The right number and a wrong one: neither may calm the creature or be used up, as no finger
    // has touched them.
    for (int lies : {3, 4}) {
        Make(NumType::BLOC, lies, 0);
        Settle(60);
        Wave().Create({0, WaveType::Block, 3, {3, 1.9f, 0}, 1, AntiMozzleBehaviour::GoForward});
        float highest = 0;
        for (int i = 0; i < 240; ++i) {                    // it walks through, and shows its face above
            Engine::Step();
            if (auto* creature = Creature()) highest = std::max(highest, creature->object().Parent()->Child("Skin")->Position().y);
        }
        EXPECT_GT(highest, 2.3f);
        EXPECT_TRUE(Creature());
        EXPECT_EQ(World(), std::to_string(lies));
        EXPECT_EQ(Stars(), 0);
        Empty();
    }
}
TEST_F(WavesTest, ASumLaidInItsWayIsAnAnswer)
{
    Make(NumType::BLOC, 2, 0);
    Settle(30);
    // Make() always builds at x = 0, so the 2 has to move away before the 3 is made there.
    Items().front()->object().SetPosition({-4, 1.2f, 0});
    Make(NumType::BLOC, 3, 0);
    Settle(60);
    Press(0, {-4, 1});
    Move(0, {-4, 1}, {0, 2}, 30);
    Engine::Step(20);
    Lift(0);
    Settle(120);
    ASSERT_EQ(World(), "5");
    // The 5 lies still, like the numbers in the test before, but a finger has put it together, so
    // it counts.
    Wave().Create({0, WaveType::Block, 5, {3, 1.9f, 0}, 1, AntiMozzleBehaviour::GoForward});
    Settle(240);
    EXPECT_FALSE(Creature());
    EXPECT_EQ(World(), "");
    EXPECT_EQ(Stars(), 1);
}
TEST_F(WavesTest, AWrongOneBehindATallRodIsRefusedOnce)
{
    Wave().Create(Waiting(0, 3));
    Make(NumType::BLOC, 9, 0);
    Settle(30);
    // The 9 now stands before the creature with its top at 4.6 + 4.5 = 9.1. The 4 is carried at
    // 12, its foot at 10, and so clears it.
    Items().front()->GetGenericRoot()->object().SetPosition({5.7f, 4.6f, 0});
    Make(NumType::BLOC, 4, 0);
    Settle(60);
    // Empties the record of sounds, so that the count below covers only what follows.
    Sound::TakeBegun();
    Press(0, {0, 2});
    for (Vector2 from{0, 2}; Vector2 to : {Vector2{2, 12}, {6.9f, 12}, {6.9f, 2.5f}}) Move(0, from, to, 30), from = to;
    Lift(0);
    Settle(90);
    EXPECT_EQ(std::ranges::count(Sound::TakeBegun(), "Sound/courtCircuit2"), 1);
    EXPECT_EQ(Items().size(), 2u);
    EXPECT_TRUE(Creature());
}
TEST_F(WavesTest, TheNextOneComesSoonerWhenNobodyIsThere)
{
    for (float time : {0.0f, 2.0f, 4.0f}) Wave().m_LElement.push_back(Waiting(time, 2));
    Wave().Launch();
    int frames = 0, calmed = 0;
    for (; !Wave().IsOver() && frames < 600; ++frames) {
        Engine::Step();
        // std::exchange gives back the old flag while setting it, so a creature that lingers for
        // some frames is counted once.
        if (auto* creature = Creature(); creature && !std::exchange(creature->mustDie, true)) ++calmed;
    }
    EXPECT_EQ(calmed, 3);
    EXPECT_LT(frames, 180);
}
TEST_F(WavesTest, ACreatureIsSmallAsItComes)
{
    Wave().m_LElement = {Waiting(0, 10)};
    Wave().Launch();
    // Stops in the first frame that has a creature, since its size has to be taken before it
    // grows.
    for (int i = 0; i < 60 && !Creature(); ++i) Engine::Step();
    ASSERT_TRUE(Creature());
    auto* skin = Creature()->object().Parent()->Child("Skin");
    float first = skin->LocalScale().y;
    Engine::Step(60);
    EXPECT_LT(first, skin->LocalScale().y / 2);
}
TEST_F(WavesTest, NoTwoShareAPlace)
{
    for (float time : {0.0f, 0.0f, 1.0f}) Wave().m_LElement.push_back(Waiting(time, 2));
    Wave().Launch();
    Engine::Step(20);
    ASSERT_TRUE(Creature(1));
    // Both are due at time 0 for x = 7; the second gives way and stands at 5.5.
    EXPECT_FLOAT_EQ(Creature(0)->object().Position().x - Creature(1)->object().Position().x, 1.5f);
    Creature(0)->mustDie = true;
    Engine::Step(90);
    // The dead one has left the list, so indices move up: the one at 5.5 is now 0, and the third
    // comer, who found 7 free, is 1.
    ASSERT_EQ(Wave().m_Instanciated.size(), 2u);
    EXPECT_FLOAT_EQ(Creature(1)->object().Position().x, 7);
    EXPECT_FLOAT_EQ(Creature(0)->object().Position().x, 5.5f);
}
