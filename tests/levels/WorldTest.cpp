#include "creatures/BlockWorldTest.h"
#include "creatures/designs/Level_File.h"
#include "creatures/services/ScLoading.h"
#include "engine/drawing/Screen.h"
#include "foundation/widgets/ScreenEffects.h"
#include "levels/LevelGenerator.h"
#include "levels/world/MapLoader.h"
#include "levels/world/waves/ZombieWave.h"
#include "sandbox/accessories/Accessoire.h"
#include "sandbox/basket/Basket.h"
#include "sandbox/receptors/ReceptorBase.h"
#include "sandbox/toolbox/ToolBox.h"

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
        for (int i = 0; i < 1200 && (ScLoading::loader || darkens()); ++i) Engine::Step();
        Engine::Step(80);
    }
    static void Open(const std::string& scene) { LoadScene(scene); Engine::Step(90); }
    static void Go(const std::string& scene)
    {
        MapLoader::NextScene = scene;
        MapLoader::ExitScene(0);
        Arrive();
        ASSERT_EQ(Scenes::Active()->name, scene);
    }
    static std::vector<std::string> Things()
    {
        std::vector<std::string> all;
        for (auto* thing : FindAll<Core::Furniture::Accessoire::Accessoire>()) all.push_back(WithoutClone(thing->object().Name()));
        std::ranges::sort(all);
        return all;
    }
};
TEST_F(WorldTest, EveryRoomGivesWhatItAsksFor)
{
    Open("ScDorazoz_Pyramid");
    auto& levels = LevelGenerator::Instance();
    auto* pipes = ToolBoxMgr::GetToolBox("ToolBoxLeft");
    for (auto* item : Items()) item->DestroyAllChain();
    Engine::Step();
    const int rooms = std::getenv("ALL_ROOMS") ? 1000 : 100;           // of each planet
    for (int i = 0; i < 3 * rooms; ++i) {
        Room::CurrentMapZ = i / rooms;
        Room::CurrentMapY = i % 5;
        Room::CurrentMapX = 1 + i % 3;
        pipes->ClearAllTools();
        levels.GenerateLevel();
        int asked = 0, given = 0;
        for (auto* receptor : FindAll<ReceptorBase>()) {
            asked += receptor->m_NeededNumb;
            auto* root = &receptor->object();
            while (root->Parent() && root->Parent() != Find("World")) root = root->Parent();
            DestroyNow(root);
        }
        auto& wave = Core::GameDesign::ZombieWaveManager::Instance->m_Current;
        for (auto& comer : wave->m_LElement) asked += comer.m_Value[0];
        *wave = {};
        for (auto* item : FindAll<BT_Generic_Item>()) {
            given += item->GetWorth();
            EXPECT_LE(item->object().Position().y, 13);
            item->Destroy(true);
        }
        bool open = pipes->m_CurrentTool != ToolBox::ToolBoxType::Empty && !pipes->m_BouchonState[0];
        EXPECT_GT(asked, 0);
        EXPECT_TRUE(given >= asked || open) << given << " of " << asked << " in room " << i;
        log.clear();
    }
}
TEST_F(WorldTest, TheBasketComesAlong)
{
    Open("ScDorazoz_Map");
    Basket::Toggle();
    auto floor = Basket::Platform()->Position();
    for (auto* item : Items()) if (item->m_Value == 7) item->object().SetPosition(floor + Vector3{1, 3.6f, 0});
    Copy(Content::Load<Template>("Accessoires/Bonnet02"), floor + Vector3{-1, 1, 0});
    Engine::Step(60);
    for (int visit = 0; visit < 3; ++visit) {
        Go("ScDorazoz_Sub3");
        Go("ScDorazoz_Map");
        EXPECT_EQ(World(), "1 2 3 7 9");
        EXPECT_EQ(Things(), std::vector<std::string>{"Bonnet02"});
        Basket::Toggle();
        Engine::Step(30);
        floor = Basket::Platform()->Position();
        for (auto* item : Items()) if (item->m_Value == 7) { EXPECT_NEAR(item->object().Position().x, floor.x + 1, 0.3f); }
        EXPECT_EQ(Basket::FindBasketContent().size(), 2u);
    }
    auto cut = floor + Vector3{1, 3, 0};
    Drag({cut.x - 1.5f, cut.y}, {cut.x + 1.5f, cut.y});
    Settle();
    EXPECT_EQ(World(), "1 2 3 3 4 9");
}
