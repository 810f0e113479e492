/*
 * Plays whole trips, mostly by taps: from home through the portal, three rooms that are solved,
 * the room after them, the world map and back, and also a lost fight and a pair of doors. Room
 * numbers, purse, basket and log must agree on the way. Arrive follows whatever changes the scene,
 * because nothing can be looked up until loading and fading are over. Answer solves a room by
 * making the creatures that its receptors and attackers want.
 */
#include "creatures/BlockWorldTest.h"
#include "creatures/services/ScLoading.h"
#include "engine/drawing/Screen.h"
#include "foundation/widgets/ScreenEffects.h"
#include "levels/LevelGenerator.h"
#include "levels/ScTetriBlock.h"
#include "levels/world/purse/Inventory.h"
#include "levels/world/waves/ZombieWave.h"
#include "sandbox/accessories/Accessoire.h"
#include "sandbox/basket/Basket.h"
#include "sandbox/receptors/ReceptorBase.h"

using namespace Core::GameDesign;

// From home through a row of rooms and back, by fingers
class JourneyTest : public BlockWorldTest {
protected:
    using Room = LevelGenerator;
    void SetUp() override
    {
        EngineTest::SetUp();
        Screen::Turn(Orientation::LandscapeRight);
        LoadScene("ScDorazoz_Map");
        Engine::Step(90);
        // Drops the messages of the start, so that the check of the log at the end of a trip sees
        // the trip alone.
        log.clear();
    }
    static void Arrive()
    {
        // Fade::Instance may be null, so it is tested before its type is read.
        auto darkens = [] { return Fade::Instance && Fade::Instance->m_FadeType == Fade::FadeType::Out; };
        // The limit of 1200 frames keeps a scene that never finishes from hanging the run; the
        // checks after it then fail instead. The further 90 frames let the new scene settle.
        for (int i = 0; i < 1200 && (ScLoading::loader || darkens()); ++i) Engine::Step();
        Engine::Step(90);
    }
    static void Tap(Vector2 at) { Press(0, at); Engine::Step(3); Lift(0); Engine::Step(2); }
    static void Tap(const char* name) { Tap(Find(name)->Position().XY()); }
    static int Purse() { return Inventory::Instance().GetQuantity("Star"); }
    // The cast is unchecked, so this may be called just in a room whose scene controller is a
    // ScTetriBlock, not on the maps.
    static ScTetriBlock& Controller() { return *static_cast<ScTetriBlock*>(ScBase::Instance.get()); }
    // Gives up without a word after that many frames, so callers must check the condition
    // themselves.
    static void Until(auto done, int frames) { for (int i = 0; i < frames && !done(); ++i) Engine::Step(); }
    // Puts a creature such as is asked for where it is asked for
    static void Answer()
    {
        auto& levels = LevelGenerator::Instance();
        // The room's own creatures go first, so that none stands in the way or fills a receptor by
        // chance.
        for (auto* item : Items()) item->Destroy(false);
        Engine::Step(2);
        for (auto* r : FindAll<ReceptorBase>()) {
            bool ball = r->m_RcptType == ReceptorBase::ReceptorType::BALL;
            // A rod's position is its middle, so half its height is added: a 4 is set 2.05 above
            // the receptor and its foot hangs 0.05 over it.
            levels.CreateNum(ball ? NumType::BALL : NumType::BLOC, r->m_NeededNumb, r->object().Position() + Vector3{0, ball ? 0.3f : float(r->m_NeededNumb) / 2 + 0.05f, 0}, false);
        }
        // Goes on until the room is finished, because attackers may come one after another. Each
        // living one is sent a fitting creature every 20 frames, with its foot 1.8 below the
        // attacker's position whatever its size.
        for (int i = 0; i < 4000 && !Controller().m_IsLevelFinished; ++i) {
            for (auto* grumpy : FindAll<AntiMozzleScript>()) if (!grumpy->mustDie && i % 20 == 0)
                levels.CreateNum(grumpy->m_Type == WaveType::Ball ? NumType::BALL : NumType::BLOC, grumpy->m_NeededNumb, grumpy->object().Position() + Vector3{0, float(grumpy->m_NeededNumb) / 2 - 1.8f, 0}, false);
            // Renewed in each frame, so the release is still recent when the creature arrives.
            for (auto* item : Items()) item->TouchUpTime = Now();          // as if a finger had brought it
            Engine::Step();
        }
    }
    static int CollectStars()
    {
        int count = 0;
        for (; count < 20; ++count) {
            // The full path finds just stars that lie directly in the world. A tapped star must
            // leave that place, or the loop would count it again up to the limit of 20.
            auto* star = Find("/World/Star(Clone)");
            if (!star) break;
            Tap(star->Position().XY());
        }
        // Lets the last stars reach the purse before a caller compares the two numbers.
        Engine::Step(40);
        return count;
    }
};

TEST_F(JourneyTest, ThroughARowOfRoomsAndHomeAgain)
{
    Tap("Handle");
    Engine::Step(60);
    // The 7 and the hat are put over the basket's platform, so that they fall in and travel along.
    auto floor = Basket::Platform()->Position();
    for (auto* item : Items()) if (item->m_Value == 7) item->object().SetPosition(floor + Vector3{1, 3.6f, 0});
    Copy(Content::Load<Template>("Accessoires/Bonnet02"), floor + Vector3{-1, 1, 0});
    Engine::Step(60);

    Tap("Portal");
    Arrive();
    int stars = 0;
    for (int room = 1; room <= 3; ++room) {
        // Nobody taps here: a solved room leads on by itself. The number changes first, and Arrive
        // then waits for the scene to be ready.
        Until([&] { return Room::CurrentMapX == room; }, 600);
        Arrive();
        ASSERT_EQ(Room::CurrentMapX, room);
        EXPECT_TRUE(Find("rocher")->IsActiveInTree());
        Answer();
        ASSERT_TRUE(Controller().m_IsLevelFinished);
        Engine::Step(90);
        EXPECT_FALSE(Find("rocher")->IsActiveInTree());
        EXPECT_TRUE(Find("sortie")->IsActiveInTree());
        stars += CollectStars();
        EXPECT_EQ(Purse(), stars);
    }
    Until([&] { return Room::CurrentMapX == 4; }, 600);
    Arrive();
    stars += CollectStars();
    EXPECT_GE(stars, 2);
    EXPECT_EQ(Purse(), stars);
    Tap("Way");
    Arrive();
    ASSERT_EQ(Scenes::Active()->name, "ScDorazoz_WorldMap");
    EXPECT_EQ(Room::CurrentMapY, 1);
    Tap(Find("Home")->Position().XY());
    Arrive();
    ASSERT_EQ(Scenes::Active()->name, "ScDorazoz_Map");
    // The 7 that travelled is there once, neither lost nor doubled beside the ones that stayed at
    // home.
    EXPECT_EQ(World(), "1 2 3 7 9");
    int hats = 0;
    for (auto* thing : FindAll<Core::Furniture::Accessoire::Accessoire>()) hats += thing->object().Name() == "Bonnet02(Clone)";
    EXPECT_EQ(hats, 1);
    EXPECT_EQ(Basket::FindBasketContent().size(), 2u);
    // Stricter than a search for errors: a warning fails the test, too.
    for (auto& entry : log) EXPECT_EQ(entry.type, LogType::Log) << entry.text;

    Tap("Portal");
    Arrive();
    Until([] { return Room::CurrentMapX == 1; }, 600);
    EXPECT_EQ(Room::CurrentMapY, 1);
}
TEST_F(JourneyTest, ALostFightLeadsOneRoomBack)
{
    // The scene is entered directly and not through the row, so the room number has to be set by
    // hand.
    Room::CurrentMapX = 2;
    LoadScene("ScDorazoz_Moss_3");
    Engine::Step(90);
    auto& wave = *ZombieWaveManager::Instance->m_Current;
    // Nobody answers this attacker, so it walks on and the fight is lost. That must lead from room
    // 2 back to room 1.
    wave.Create({0, WaveType::Block, 3, {-6.5f, 1.9f, 0}, 1, AntiMozzleBehaviour::GoForward});
    Engine::Step(60);
    Arrive();
    EXPECT_EQ(Room::CurrentMapX, 1);
    EXPECT_EQ(Scenes::Active()->name, "ScDorazoz_Pyramid");
    EXPECT_NEAR(Camera::Main()->object().Position().x, 2.4f, 0.01f);
}
TEST_F(JourneyTest, DoorsLeadToDoorsAndTheBasketComesThrough)
{
    Tap("Handle");
    Engine::Step(60);
    auto floor = Basket::Platform()->Position();
    for (auto* item : Items()) if (item->m_Value == 7) item->object().SetPosition(floor + Vector3{0, 3.6f, 0});
    Camera::Main()->object().Move({-1, 0, 0});
    Engine::Step(60);
    Tap("Door");
    Arrive();
    ASSERT_EQ(Scenes::Active()->name, "ScDorazoz_Sub1");
    // Just what lay in the basket came through the door. After the way back the 7 has joined those
    // that stayed behind.
    EXPECT_EQ(World(), "7");
    Tap("Door");
    Arrive();
    ASSERT_EQ(Scenes::Active()->name, "ScDorazoz_Map");
    EXPECT_EQ(World(), "1 2 3 7 9");
    // The view must open on the door that was used.
    EXPECT_FLOAT_EQ(Camera::Main()->object().Position().x, Find("Door")->Position().x);
}
