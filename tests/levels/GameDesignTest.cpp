/*
 * Places accessories and copied prefabs in an emptied world, works them with simulated fingers or
 * a set velocity, and judges the outcome by sounds begun, animation states and positions. Worn
 * makes an accessory through the scene's design factory. Sound::TakeBegun is called once just
 * before the action, so that sounds from the set-up aren't counted with those of the action.
 */
#include "creatures/BlockWorldTest.h"
#include "engine/device/Sound.h"
#include "levels/GameDesign.h"
#include "sandbox/toolbox/ItemWarp.h"

class GameDesignTest : public EmptiedWorldTest {
protected:
    template<class T> static T* Worn(const char* name, Vector3 at)
    {
        auto record = std::make_shared<AccessoireMozzlesConfig>();
        record->PrefabName = name;
        record->RootObject = "World";
        record->Position = at;
        return NumSceneDirectoryServices::Instance->designFactory->FindOrInstantiate<T>(record);
    }
    // Takes the list of begun sounds, so a second call counts just what began since the first. The
    // part may stand anywhere in a sound's name.
    static int Heard(const char* part)
    {
        auto all = Sound::TakeBegun();
        return int(std::ranges::count_if(all, [&](auto& s) { return s.find(part) != s.npos; }));
    }
};
TEST_F(GameDesignTest, SwordsRingWhenTheirBearersMeetFaceToFace)
{
    auto& factory = NumFactory::Instance();
    factory.Create_Teriblock_LLL(3, 0, {-3, 1.5f, 0});
    factory.Create_Teriblock_LLL(3, 0, {3, 1.5f, 0});
    Settle();
    auto *left = Worn<AccessoireEpee>("Epee", {-3, 5, 0}), *right = Worn<AccessoireEpee>("Epee", {3, 5, 0});
    Settle();
    ASSERT_TRUE(left->m_Sticked && right->m_Sticked);
    Sound::TakeBegun();
    Press(0, {-3, 1});
    Press(1, {3, 1});
    // Each finger moves 0.04 a frame, so after 40 frames the rods have been led from x -3 and 3 to
    // -1.4 and 1.4, face to face.
    for (int i = 1; i <= 40; ++i) {
        Input::MoveFinger(0, Pixels({-3 + float(i) * 0.04f, 1}));
        Input::MoveFinger(1, Pixels({3 - float(i) * 0.04f, 1}));
        Engine::Step();
    }
    EXPECT_GT(Heard("Sound/Sword"), 0);
    EXPECT_TRUE(!left->m_Inverted && right->m_Inverted);
}
TEST_F(GameDesignTest, ATapStartsTheFanAndAThrownRodIsCheeredOnce)
{
    auto* fan = Worn<Ventilateur>("Ventilateur", {-3, 1, 0});
    Settle();
    auto at = fan->anim->object().Position().XY();
    // The first tap must set it turning and the second must bring it back to rest.
    for (auto* state : {"Turns", "Still"}) {
        Press(0, at);
        Engine::Step(3);
        Lift(0);
        Engine::Step(20);
        EXPECT_TRUE(fan->anim->IsIn(state));
    }
    Copy(Content::Load<Template>("Prefab/CheerHoop"), {2, 6, 0});
    auto* rod = NumFactory::Instance().Create_Teriblock_LLL(2, 0, {2, 2, 0});
    Settle();
    Sound::TakeBegun();
    // The rod must be handed to physics before it gets its velocity, or the throw wouldn't carry
    // it.
    rod->EndTimedKinematic();
    rod->m_Rigidbody->velocity = {0, 13};
    Engine::Step(240);
    auto all = Sound::TakeBegun();
    EXPECT_EQ(std::ranges::count(all, "Sound/yehah") + std::ranges::count(all, "Sound/cartoonfall"), 1);     // not when it falls
}
TEST_F(GameDesignTest, TheDispenserGoesRoundItsThings)
{
    auto* box = Copy(Content::Load<Template>("Prefab/ItemDispenser"), {0, 9, 0})->Get<BT_ToolBox_ItemWarp>();
    Engine::Step(2);
    ASSERT_EQ(box->m_LItem.size(), 3u);
    auto first = box->m_CurrentItem;
    // One step back from the first of three wraps to index 2; the tap on the arrow then wraps
    // forward to the first again.
    box->IncrmentIndex(-1);
    EXPECT_EQ(box->m_CurrentItem, box->m_LItem[2]);
    Press(0, {1.75f, 9.1f});                               // the arrow
    Lift(0);
    EXPECT_EQ(box->m_CurrentItem, first);
    Press(0, {0, 9});
    Lift(0);
    Settle();
    auto all = FindAll<AccessoireBase>();
    ASSERT_EQ(all.size(), 1u);
    EXPECT_NEAR(all[0]->object().Position().y, 0.45f, 0.05f);
    EXPECT_EQ(all[0]->object().Scale().x, 1);
}
