/*
 * Tests what removes or throws things: the two sacks of the toolbox, a bomb and a trampoline.
 * Objects are dropped into the loaded scene and moved by fingers, and the outcome is read from
 * World(), from the stones still found and from the clips held by sound sources.
 */
#include "creatures/BlockWorldTest.h"
#include "creatures/actions/EatingActions.h"
#include "engine/device/Sound.h"
#include "sandbox/devices/Bombe.h"
#include "sandbox/props/MovableProps.h"
#include "sandbox/toolbox/ToolBox.h"

class BinTest : public BlockWorldTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        LoadScene("Receptors");
        Engine::Step(60);
    }
    static SceneObject* Make(const char* path, Vector3 at) { return Copy(Content::Load<Template>(path), at); }
    // Tells whether some sound source holds a clip whose path ends this way. It does not ask
    // whether the source is playing, so a false result means that no source with that clip is
    // left.
    static bool Heard(const char* clip)
    {
        for (auto* sound : FindAll<SoundSource>()) if (sound->clip && sound->clip->path.ends_with(clip)) return true;
        return false;
    }
};
TEST_F(BinTest, EachSackSwallowsWhatIsItsOwn)
{
    using Tool = ToolBox::ToolBoxType;
    auto* box = ToolBoxMgr::GetToolBox("ToolBoxLeft");
    for (auto tool : {Tool::Trash, Tool::TrashItem}) {
        box->InitTools({tool});
        Engine::Step(2);
        auto sack = (tool == Tool::Trash ? box->m_Trash : box->m_TrashItem)->Position();
        NumFactory::Instance().Create_Teriblock_SubValue(3, 0, {sack.x, 6, 0}, {2});
        auto* stone = Make("Prefab/Item/blubR03_Props", {0, 5, 0});
        Settle();
        Drag({sack.x, 0.5f}, {sack.x, sack.y - 0.8f});
        auto at = stone->Get<MovableProps>()->m_Movable->object().Position().XY();
        Drag(at, {sack.x, sack.y - 0.8f});
        Settle();
        // Trash takes the number and leaves the stone, TrashItem the reverse, so each pass offers
        // both and checks both.
        EXPECT_EQ(World(), tool == Tool::Trash ? "" : "3+2");
        EXPECT_EQ(FindAll<MovableProps>().size(), tool == Tool::Trash ? 1u : 0u);
        // Clears the survivor, or it would be counted in the second pass.
        for (auto* item : Items()) item->Destroy(false);
        for (auto* props : FindAll<MovableProps>()) Destroy(&props->object());
        Engine::Step(2);
    }
}
TEST_F(BinTest, ASackLeavesWhoGrowsAlone)                   // the sum would come all the same
{
    auto* box = ToolBoxMgr::GetToolBox("ToolBoxLeft");
    box->InitTools({ToolBox::ToolBoxType::Trash});
    auto* two = NumFactory::Instance().Create_Teriblock_LLL(2, 0, {3, 1, 0});
    Settle();
    NumSceneDirectoryServices::Actions()->Add(std::make_shared<Act_EatBlock>(3, two, nullptr, nullptr, true, 0));
    Drag({3, 1}, box->m_Trash->Position().XY() - Vector2{0, 0.8f});
    EXPECT_EQ(World(), "2");
    Settle();
    EXPECT_EQ(World(), "5");
}
TEST_F(BinTest, ABombIsTakenAwayByATapOrTheRoomBeginsAnew)
{
    Ref bomb = Make("Prefab/Bombe", {0, 0.5f, 0});
    Engine::Step(30);
    EXPECT_TRUE(Heard("mecheBomb"));
    Drag(bomb->Position().XY(), {2, 0.5f});
    EXPECT_TRUE(bomb);
    Press(0, bomb->Position().XY());
    Engine::Step(2);
    Lift(0);
    Engine::Step(3);
    EXPECT_FALSE(bomb);
    EXPECT_FALSE(Heard("mecheBomb"));
    bomb = Make("Prefab/Bombe", {0, 0.5f, 0});
    Engine::Step(8 * 60);
    EXPECT_TRUE(Heard("mecheBomb"));
    // The fuse is still there after 480 frames and must be over by 555.
    Engine::Step(75);
    EXPECT_FALSE(Heard("mecheBomb"));
    EXPECT_TRUE(Heard("explosionSourde"));
    // Held as a Ref so that it turns false when the scene is loaded anew; that another toolbox
    // exists then shows the room is back.
    Ref before = FindAll<ToolBox>().front();
    Engine::Step(60);
    EXPECT_FALSE(before);
    EXPECT_FALSE(FindAll<ToolBox>().empty());
    EXPECT_FALSE(bomb);
}
TEST_F(BinTest, ATrampolineThrowsBack)
{
    Make("Prefab/Trampoline", {0, 1.2f, 0});
    auto* rod = NumFactory::Instance().Create_Teriblock_LLL(1, 0, {0, 7, 0});
    float highest = 0;
    bool sounded = false;
    for (int i = 0; i < 200; ++i) {
        Engine::Step();
        sounded |= Heard("boing29");
        // Heights count only once the bounce has been heard; otherwise the start at 7 would
        // already pass the check.
        if (sounded) highest = std::max(highest, rod->object().Position().y);
    }
    EXPECT_GT(highest, 3);
}
