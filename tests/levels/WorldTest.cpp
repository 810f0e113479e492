/*
 * Walks between the scenes of the world map and checks that numbers, things, stars and props
 * arrive, stay or return as they should, and that generated rooms can be solved. Two ways lead
 * into a scene: Open() loads it directly, while Go() leaves through MapLoader, which is what keeps
 * a room's state and carries the basket along. Objects of the old scene do not outlive the change,
 * so tests look them up again afterwards. Inventory, map position and the kept rooms last beyond a
 * scene.
 */
#include "creatures/BlockWorldTest.h"
#include "creatures/designs/Level_File.h"
#include "creatures/services/ScLoading.h"
#include "engine/drawing/Screen.h"
#include "foundation/widgets/ScreenEffects.h"
#include "levels/LevelGenerator.h"
#include "levels/world/MapLoader.h"
#include "levels/world/purse/Inventory.h"
#include "levels/world/waves/ZombieWave.h"
#include "sandbox/accessories/Accessoire.h"
#include "sandbox/basket/Basket.h"
#include "sandbox/buildings/BuildingShop.h"
#include "sandbox/props/MovableProps.h"
#include "sandbox/receptors/ReceptorBase.h"
#include "sandbox/toolbox/ToolBox.h"
#include "shell/EachChildAnew.h"

// Through the places of the world map, as a child walks
class WorldTest : public BlockWorldTest {
protected:
    using Room = LevelGenerator;
    void SetUp() override
    {
        EngineTest::SetUp();
        Screen::Turn(Orientation::LandscapeRight);
    }
    static void Arrive()                                   // the curtain has fallen away, the scene has opened out of the dark
    {
        auto darkens = [] { return Fade::Instance && Fade::Instance->m_FadeType == Fade::FadeType::Out; };
        // At most 1200 frames, so a change that never ends fails in the checks that follow instead
        // of hanging here.
        for (int i = 0; i < 1200 && (ScLoading::loader || darkens()); ++i) Engine::Step();
        Engine::Step(80);
    }
    static void Open(const std::string& scene) { LoadScene(scene); Engine::Step(90); }
    static void Go(const std::string& scene)
    {
        // ExitScene() goes by NextScene, so the name has to be there first.
        MapLoader::NextScene = scene;
        MapLoader::ExitScene(0);
        Arrive();
        // A failed ASSERT leaves only this helper; the test that called it carries on.
        ASSERT_EQ(Scenes::Active()->name, scene);
    }
    static std::vector<std::string> Things()
    {
        std::vector<std::string> all;
        for (auto* thing : FindAll<Core::Furniture::Accessoire::Accessoire>()) all.push_back(WithoutClone(thing->object().Name()));
        // Sorted, so that comparisons do not depend on the order in which objects are found.
        std::ranges::sort(all);
        return all;
    }
};
TEST_F(WorldTest, EveryRoomGivesWhatItAsksFor)
{
    Open("ScDorazoz_Pyramid");
    auto& levels = LevelGenerator::Instance();
    auto* pipes = ToolBoxMgr::GetToolBox("ToolBoxLeft");
    // The scene is loaded once for all generated rooms, so whatever one leaves behind would be
    // counted in the next; the loop clears numbers, receptors, wave and tools for the same reason.
    for (auto* item : Items()) item->DestroyAllChain();
    Engine::Step();
    constexpr int rooms = 1000;                            // of each planet
    for (int i = 0; i < 3 * rooms; ++i) {
        // Planet 0, 1 or 2 in blocks of 1000. As 5 and 3 share no divisor, each 15 rooms in a row
        // run through all pairs of Y and X: room 1234 is Z 1, Y 4, X 2.
        Room::CurrentMapZ = i / rooms;
        Room::CurrentMapY = i % 5;
        Room::CurrentMapX = 1 + i % 3;
        pipes->ClearAllTools();
        levels.GenerateLevel();
        int asked = 0, given = 0;
        for (auto* receptor : FindAll<ReceptorBase>()) {
            asked += receptor->m_NeededNumb;
            // Climbs to the ancestor that hangs directly below World, or to the topmost one, so
            // that the receptor goes with everything it is built into.
            auto* root = &receptor->object();
            while (root->Parent() && root->Parent() != Find("World")) root = root->Parent();
            DestroyNow(root);
        }
        auto& wave = Core::GameDesign::ZombieWaveManager::Instance->m_Current;
        // A room may ask through receptors, through creatures or through both; the sums are taken
        // together.
        for (auto& comer : wave->m_LElement) asked += comer.m_Value[0];
        *wave = {};
        auto all = FindAll<BT_Generic_Item>();
        for (auto* item : all) {
            given += item->GetWorth();
            EXPECT_LE(item->object().Position().y, 13);
            // Crowds of more than five are let off; in smaller ones nobody may stand left of the
            // first 2% of the view.
            if (all.size() <= 5) { EXPECT_GT(Camera::Main()->WorldToView(item->object().Position()).x, 0.02f) << "room " << i; }
            item->Destroy(true);
        }
        // A tool in the left box whose first stopper is off can supply more. So a room asking for
        // 12 and giving 5 passes only with such a pipe.
        bool open = pipes->m_CurrentTool != ToolBox::ToolBoxType::Empty && !pipes->m_BouchonState[0];
        EXPECT_GT(asked, 0);
        EXPECT_TRUE(given >= asked || open) << given << " of " << asked << " in room " << i;
        log.clear();
    }
}
TEST_F(WorldTest, NumbersFloatInViewAndIntoNoBasket)
{
    Screen::Resize(1024, 768);
    for (int room = 0; room < 12; ++room) {
        Open("ScDorazoz_Pyramid");
        for (auto* item : Items()) item->Destroy(true);
        LevelGenerator::Instance().Lvl_CategoryReceptorHeight(0, {10 + room % 4, 5, 0, 1});
        // 720 frames of floating, time enough to drift out of view or into a basket.
        Engine::Step(12 * 60);
        for (auto* item : Items()) {
            auto at = item->object().Position();
            // Across the view x runs from 0 to 1, so being less than 0.5 from the middle means
            // being inside.
            EXPECT_LT(std::fabs(Camera::Main()->WorldToView(at).x - 0.5f), 0.5f) << room;
            for (auto* basket : FindAll<ReceptorBase>()) EXPECT_GT(Distance(at.XY(), basket->object().Position().XY()), 0.9f) << room;
        }
    }
}
TEST_F(WorldTest, TheArrowHidesNobodysHead)
{
    Screen::Resize(1024, 768);
    for (int room = 0; room < 24; ++room) {
        Open("ScDorazoz_Pyramid");
        for (auto* item : Items()) item->Destroy(true);
        LevelGenerator::Instance().Lvl_CategoryReceptorHeight(0, {room % 4, 3, 0, 1});
        Engine::Step(60);
        auto arrow = Find("To the left")->Position().XY();
        for (auto* item : Items()) {
            // The middle of the topmost cube: a 5 reaches 2.5 above its centre, and its head sits
            // at 2.
            auto head = item->object().Position() + Vector3{0, float(item->m_Value - 1) / 2, 0};
            EXPECT_GT(Distance(head.XY(), arrow), 1.2f) << room << ": " << item->m_Value;      // the halves of arrow and face
        }
    }
}
TEST_F(WorldTest, WhoWritesInTheFirstBoxStaysInTheRoom)
{
    Screen::Resize(1024, 768);
    Open("ScDorazoz_Moss");
    auto* tools = ToolBoxMgr::GetToolBox("ToolBoxLeft");
    tools->InitTools({ToolBox::ToolBoxType::Write});
    Engine::Step(5);
    auto* box = tools->m_Write->Child("Box 2");
    auto place = box->Get<Collider>()->WorldBounds();
    for (float height : {0.1f, 0.5f, 0.9f}) {
        // Just 0.1 inside the left edge, near the bottom, in the middle and near the top, where
        // something beside the box could take the touch instead.
        auto* touched = TouchManager::GetTouchableAtPosition(Pixels({place.min.x + 0.1f, place.min.y + place.Size().y * height}));
        EXPECT_EQ(touched ? &touched->object() : nullptr, box) << height;
    }
}
TEST_F(WorldTest, TheBasketComesAlong)
{
    Open("ScDorazoz_Map");
    Basket::Toggle();
    Engine::Step(30);
    auto floor = Basket::Platform()->Position();
    // The 7 is 3.5 from middle to foot, so at 3.6 it starts 0.1 above the basket's floor.
    for (auto* item : Items()) if (item->m_Value == 7) item->object().SetPosition(floor + Vector3{1, 3.6f, 0});
    Copy(Content::Load<Template>("Accessoires/Bonnet02"), floor + Vector3{-1, 1, 0});
    for (auto* item : Items()) if (item->m_Value == 9) item->object().SetPosition({floor.x, 4.5f, 0});     // below it, in a hat that looks over the edge
    Copy(Content::Load<Template>("Accessoires/Bonnet01"), {floor.x, 9.8f, 0});
    Engine::Step(60);
    // More than one visit, so that doubling or a slow drift from change to change would show.
    for (int visit = 0; visit < 3; ++visit) {
        Go("ScDorazoz_Sub3");
        Go("ScDorazoz_Map");
        EXPECT_EQ(World(), "1 2 3 7 9");
        EXPECT_EQ(Things(), (std::vector<std::string>{"Bonnet01", "Bonnet02"}));
        Basket::Toggle();
        Engine::Step(30);
        // Read again after each toggle, because the platform moves between open and closed.
        floor = Basket::Platform()->Position();
        for (auto* item : Items()) if (item->m_Value == 7) { EXPECT_NEAR(item->object().Position().x, floor.x + 1, 0.3f); }
        // The 7 and Bonnet02; the 9 and its hat, which stand below, must not be taken for content.
        EXPECT_EQ(Basket::FindBasketContent().size(), 2u);
    }
    for (int i = 0; i < 30; ++i) {                         // what lies in it goes with the view, whatever moves that
        Camera::Main()->object().Move({-0.3f, 0, 0});
        Engine::Step();
    }
    floor = Basket::Platform()->Position();
    EXPECT_EQ(Basket::FindBasketContent().size(), 2u);
    // Cuts the 7 at 3 above the floor into 3 and 4, which shows that it can still be worked on
    // after the journeys and the scrolling.
    auto cut = floor + Vector3{1, 3, 0};
    Drag({cut.x - 1.5f, cut.y}, {cut.x + 1.5f, cut.y});
    Settle();
    EXPECT_EQ(World(), "1 2 3 3 4 9");
}
TEST_F(WorldTest, WhoIsThrownUpComesDownAgain)             // past the closed basket, which hangs above the picture
{
    Open("ScDorazoz_Map");
    for (auto* item : Items()) item->Destroy(true);
    Vector2 at{Basket::Platform()->Position().x, 0.5f};
    auto* rod = NumFactory::Instance().Create_Teriblock_LLL(1, 0, WithZ(at, 0));
    Engine::Step(30);
    Press(0, at);
    // From 0.5 to 12.5 in 4 frames is 3 units a frame, fast enough to shoot up past the basket.
    Move(0, at, {at.x, 12.5f}, 4);
    Lift(0);
    Engine::Step(240);
    EXPECT_LT(rod->object().Position().y, 2);
}
// Of a rod that is cut below another, the upper piece eats that one: its stack has lost its top already
TEST_F(WorldTest, WhoLeavesInTheMiddleOfAMergeCarriesTheSum)
{
    Open("ScDorazoz_Map");
    Basket::Toggle();
    Engine::Step(30);
    auto floor = Basket::Platform()->Position().XY();
    NumFactory::Instance().Create_Teriblock_SubValue(3, 0, WithZ(floor + Vector2{0, 3.1f}, 0), {6});
    Engine::Step(60);
    MapLoader::NextScene = "ScDorazoz_Sub3";
    MapLoader::ExitScene(0);
    // The way out is already taken, but the room is still there, so the cut and its merge run into
    // the change of scene.
    Engine::Step(20);
    Press(0, floor + Vector2{-1.5f, 3});
    Move(0, floor + Vector2{-1.5f, 3}, floor + Vector2{1.5f, 3}, 6);
    Lift(0);
    Arrive();
    Go("ScDorazoz_Map");
    int sum = 0;
    for (auto* item : Items()) sum += item->GetWorth();
    // The room's own 1, 2, 3, 7 and 9 make 22, and the new rod of 3 and 6 adds 9. Worth is summed
    // because the pieces may end up divided in more than one way.
    EXPECT_EQ(sum, 31) << World();
}
TEST_F(WorldTest, NoStarStaysBehind)
{
    for (int frames : {10, 70}) {                          // after the way out was taken: it grows dark, it is dark
        Open("ScDorazoz_Pyramid");
        // A reference to the entry itself, so the check after the change of scene reads the stock
        // as it is then.
        auto& stock = Inventory::Instance().m_Stock["Star"] = 3;
        MapLoader::NextScene = "ScDorazoz_Map";
        MapLoader::ExitScene(0);
        Engine::Step(frames);
        Drag(Find("CoinCounter")->Position().XY(), {5, 3});
        if (frames == 10) Copy(Content::Load<Template>("Accessoires/Star"), {3, 3, 0});        // won in the last moment
        Arrive();
        // Stars still out in the room go back to the stock. After 10 frames the one won is added,
        // 3 + 1 = 4; after 70 the drag must not cost one, so it stays 3.
        EXPECT_EQ(stock, frames == 10 ? 4 : 3);
    }
}
TEST_F(WorldTest, WhoLeavesWhilePayingHasAllStarsAgain)
{
    Open("ScDorazoz_Map");
    auto& stock = Inventory::Instance().m_Stock["Star"] = 3;
    auto& hats = *FindFirst<Shop_01>();                    // for four
    // The stars are copied straight from the template and not drawn from the purse, so the stock
    // is lowered by hand. Three of four are paid and 1 is still owed.
    for (; stock > 0; --stock) hats.OnUserPay(*Copy(Content::Load<Template>("Accessoires/Star"), hats.object().Position()));
    EXPECT_EQ(hats.m_Input->m_Quantity, 1);
    Engine::Step();
    Go("ScDorazoz_Sub1");
    EXPECT_EQ(stock, 3);
    Go("ScDorazoz_Map");
    // Coming back must not refund them a second time.
    EXPECT_EQ(stock, 3);
}
TEST_F(WorldTest, PlacesStayAsTheyWereLeft)
{
    Open("ScDorazoz_Map");
    Open("ScDorazoz_Map");                                 // left without a way out: nothing was kept, nothing is lost
    EXPECT_EQ(World(), "1 2 3 7 9");
    for (auto* item : Items()) if (item->m_Value == 3) item->object().SetPosition({1, 1.5f, 0});
    auto* brick = FindFirst<MovableProps>();
    auto place = brick->m_Movable->object().Position().XY() + Vector2{1, 0};
    auto size = brick->m_Movable->object().Get<Collider>()->WorldBounds().Size();
    // The name is kept because the brick's pointer is of no use once the scene has changed.
    auto name = WithoutClone(brick->object().Name());
    brick->m_Movable->object().SetPosition(WithZ(place, 2));
    Engine::Step(30);
    Go("ScDorazoz_Sub1");
    auto shelves = Things();
    EXPECT_EQ(shelves.size(), 6u);
    // One of the six is removed, so the second visit must show five: what was taken away is
    // remembered too.
    DestroyNow(&FindFirst<Core::Furniture::Accessoire::Accessoire>()->object());
    Go("ScDorazoz_Map");
    EXPECT_EQ(World(), "1 2 3 7 9");
    for (auto* item : Items()) if (item->m_Value == 3) { EXPECT_NEAR(item->object().Position().x, 1, 0.1f); }
    // Still five: the moved brick must not return beside a fresh copy of itself.
    EXPECT_EQ(FindAll<MovableProps>().size(), 5u);
    for (auto* again : FindAll<MovableProps>()) if (WithoutClone(again->object().Name()) == name) {
        EXPECT_NEAR(again->m_Movable->object().Position().x, place.x, 0.2f);
        // Its size must survive being stored and built again, not just its place.
        EXPECT_NEAR(again->m_Movable->object().Get<Collider>()->WorldBounds().Size().x, size.x, 0.01f);
    }
    Go("ScDorazoz_Sub1");
    EXPECT_EQ(Things().size(), 5u);
    EXPECT_TRUE(Find("Shelf(Clone)"));
    EXPECT_NE(ToolBoxMgr::GetToolBox("ToolBoxLeft")->m_CurrentTool, ToolBox::ToolBoxType::Empty);

    EachChildAnew::Begin();                                // another child finds all as it was at first
    Go("ScDorazoz_Map");
    // Back at 3.83, where it stands in an untouched room, and no longer at 1, where it was moved
    // above.
    for (auto* item : Items()) if (item->m_Value == 3) { EXPECT_NEAR(item->object().Position().x, 3.83f, 0.1f); }
}
// A second way out, taken while it grows dark, changes nothing; nor does one during the change of scenes
TEST_F(WorldTest, OneWayOutAtATime)
{
    Open("ScDorazoz_Pyramid");
    Room::CurrentMapX = 4, Room::CurrentMapY = 4, Room::CurrentMapZ = 0;
    MapLoader::NextScene = "ScDorazoz_Pyramid_2";
    MapLoader::ExitScene(1);
    // The position on the map moves on at once, before the scene has changed, so a second exit
    // that was let through would count twice.
    EXPECT_EQ(Room::CurrentMapZ, 1);                       // on to the next planet
    MapLoader::NextScene = "ScDorazoz_Map";
    MapLoader::ExitScene(1);
    Engine::Step(90);
    // Makes sure that the third exit really falls into the change of scenes.
    ASSERT_TRUE(ScLoading::loader);
    MapLoader::ExitScene(1);
    Arrive();
    // Neither the Pyramid_2 asked for first nor the Map asked for later: the step to planet 1
    // decides which room comes.
    EXPECT_EQ(Scenes::Active()->name, "ScDorazoz_Moss_2");
    EXPECT_GT(Screen::Width(), Screen::Height());

    Room::CurrentMapX = 4, Room::CurrentMapY = 4, Room::CurrentMapZ = 2;           // no planet lies behind the last one
    MapLoader::NextLevel();
    // X starts again at 0, while Y and Z stay as they were.
    EXPECT_EQ(Room::CurrentMapX, 0);
    EXPECT_EQ(Room::CurrentMapY, 4);
    EXPECT_EQ(Room::CurrentMapZ, 2);
}
// The test rooms of the waves: who comes, and what the child has against them
TEST_F(WorldTest, WaveLevelsSendWhomTheyName)
{
    // `wanted` sums the first value of each comer and `given` the worth of the numbers in the
    // room, so a level may give less than it asks: 004_02 wants 16 and gives 9.
    struct Level { const char* name; int comers, wanted, given; };
    for (auto level : {Level{"001_01", 1, 3, 0}, {"002_02", 2, 10, 10}, {"004_02", 3, 16, 9}, {"005_01", 8, 36, 8}, {"006_03", 3, 16, 8}}) {
        SCOPED_TRACE(level.name);
        Open("ScDorazoz_Pyramid");
        for (auto* item : Items()) item->Destroy(true);
        // LvlFunc() only returns the level's function; the second pair of brackets runs it in the
        // emptied room.
        LevelGenerator::LvlFunc(std::string("Lvl_Fighting") + level.name)();
        auto& wave = *Core::GameDesign::ZombieWaveManager::Instance->m_Current;
        // -1 is what a wave holds that has not been launched.
        EXPECT_NE(wave.m_StartTime, -1);
        int wanted = 0, given = 0;
        for (auto& comer : wave.m_LElement) wanted += comer.m_Value[0];
        for (auto* item : FindAll<BT_Generic_Item>()) given += item->GetWorth();
        EXPECT_EQ(int(wave.m_LElement.size()), level.comers);
        EXPECT_EQ(wanted, level.wanted);
        EXPECT_EQ(given, level.given);
        Engine::Step(30);
        // Middle less half the height is the foot: a 4 centred at 2 stands at 0. Nobody may have
        // sunk into the floor by 0.1 or more.
        for (auto* item : Items()) EXPECT_GT(item->object().Position().y - float(item->m_Value) / 2, -0.1f);
    }
}
