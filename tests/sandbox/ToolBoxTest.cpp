/*
 * Works a tool box with taps and drags: a tap on the wheel goes to the next tool, taps on a pipe
 * bring out rods or balls, and a rod let go below the vacuum is swallowed. The box gets its tools
 * first, from InitTools() or from a ToolBoxConfig record through a factory, and World() is then
 * compared with what should have come out. Some pipes gather taps for a while before they give
 * anything, so frames must pass before the room is read. Gong pipes and props are tried without
 * the box.
 */
#include "creatures/BlockWorldTest.h"
#include "creatures/actions/EatingActions.h"
#include "engine/device/Sound.h"
#include "sandbox/props/Props.h"
#include "sandbox/toolbox/BT_ToolBox_Destructor.h"
#include "sandbox/toolbox/BT_Toolbox_Warp.h"
#include "sandbox/toolbox/FactoryToolBoxState.h"
#include "sandbox/toolbox/ToolBox.h"
#include "sandbox/toolbox/WarpScript.h"

class ToolBoxTest : public BlockWorldTest {
protected:
    using Tool = ToolBox::ToolBoxType;
    void SetUp() override
    {
        EngineTest::SetUp();
        LoadScene("Receptors");
        Engine::Step(60);
        box = ToolBoxMgr::GetToolBox("ToolBoxLeft");
    }
    static void Tap(Vector2 at) { Press(0, at); Engine::Step(2); Lift(0); Engine::Step(6); }
    // World positions that fit the left box as the Receptors scene places it; they have to change
    // if the box is moved there.
    static constexpr Vector2 Pipe{-1.95f, 12.8f}, Wheel{-0.1f, 13.1f};
    BT_Toolbox_Warp* Shown() const { return box->object().Below<BT_Toolbox_Warp>(); }
    ToolBox* box = nullptr;
};

TEST_F(ToolBoxTest, TheWheelGoesThroughTheLevelsTools)
{
    EXPECT_FALSE(box->m_Roue->Get<Renderer>()->IsOn());
    box->InitTools({Tool::Block, Tool::Ball});
    EXPECT_EQ(box->m_CurrentTool, Tool::Block);
    EXPECT_TRUE(box->m_Bouchons->IsActiveInTree());
    std::vector<Tool> seen;
    // Two tools wrap round, so three taps starting from Block give Ball, Block, Ball.
    for (int i = 0; i < 3; ++i) { Tap(Wheel); seen.push_back(box->m_CurrentTool); }
    EXPECT_EQ(seen, (std::vector{Tool::Ball, Tool::Block, Tool::Ball}));
    // Empty becomes a stop of its own and comes first, so the same three taps now end on it. The
    // tools are handed over again after the change, and the order is checked from there.
    box->SetEnableEmpty(true);
    box->InitTools({Tool::Block, Tool::Ball});
    EXPECT_EQ(box->m_CurrentTool, Tool::Empty);
    EXPECT_FALSE(box->m_Bouchons->IsActive());
    seen.clear();
    for (int i = 0; i < 3; ++i) { Tap(Wheel); seen.push_back(box->m_CurrentTool); }
    EXPECT_EQ(seen, (std::vector{Tool::Block, Tool::Ball, Tool::Empty}));
    box->SetEnableEmpty(false);
    box->InitTools({Tool::PipeRod});                       // nothing to turn to
    EXPECT_FALSE(box->m_Roue->Get<Renderer>()->IsOn());
}
TEST_F(ToolBoxTest, ARecordGivesOtherToolsOrMore)
{
    using Names = std::vector<std::string>;
    FactoryToolBoxState factory;
    auto record = std::make_shared<ToolBoxConfig>();
    record->ToolBoxName = "ToolBoxLeft";
    record->LBouchonState = {false, true, true, true};
    auto give = [&](Names tools, bool more) {
        record->LTool = std::move(tools);
        record->MergeTool = more;
        EXPECT_EQ(factory.FindOrInstantiate(record), box);
        Names now;
        for (auto tool : box->m_LState) if (tool != Tool::Empty) now.push_back(tool == Tool::Block ? "Block" : tool == Tool::Ball ? "Ball" : "Write");
        return now;
    };
    auto place = box->object().Position();
    EXPECT_EQ(give({"Block"}, false), Names{"Block"});
    // Merging adds Ball without listing Block twice; without merging, the record's tools replace
    // the old ones.
    EXPECT_EQ(give({"Block", "Ball"}, true), (Names{"Block", "Ball"}));
    EXPECT_EQ(give({"Write"}, false), Names{"Write"});
    EXPECT_TRUE(box->m_BouchonState[1]);
    EXPECT_EQ(box->object().Position(), place);
    record->ToolBoxName = "none";
    EXPECT_EQ(factory.FindOrInstantiate(record), nullptr);
}
TEST_F(ToolBoxTest, TapsAreCountedAloudAndMakeOneRod)
{
    box->InitTools({Tool::PipeRod});
    Sound::TakeBegun();
    // Three taps of eight frames each follow closely enough to be counted as one number. The room
    // is still empty after the third, and a single rod of 3 comes after the pause.
    Tap(Pipe);
    Tap(Pipe);
    Tap(Pipe);
    EXPECT_EQ(World(), "");
    Engine::Step(70);
    EXPECT_EQ(World(), "3");
    auto heard = Sound::TakeBegun();
    EXPECT_TRUE(std::ranges::count(heard, "Sound/Duvorov/en/BASE/3"));
    Settle(240);
    EXPECT_NEAR(Items()[0]->object().Position().y, 1.5f, 0.1f);
    EXPECT_NEAR(Items()[0]->object().Position().x, -1.95f, 1.5f);
    EXPECT_FALSE(Shown()->object().Child("Face/3")->IsActive());
    // Eleven taps are too many: no rod comes out and the count is back at 0.
    for (int i = 0; i < 11; ++i) Tap(Pipe);
    Engine::Step(90);
    EXPECT_EQ(World(), "3");
    EXPECT_EQ(Shown()->GetCurrentValue(), 0);
}
TEST_F(ToolBoxTest, PipesGiveWhatTheyShow)
{
    struct Case { Tool tool; int value; const char* world; };
    for (auto c : {Case{Tool::RodFaceUSpecific, 4, "4"}, {Tool::BallFaceUSpecific, 3, "(3)"}, {Tool::RodFaceUSpecific, -1, ""}, {Tool::RodFaceUSpecific, 11, ""}, {Tool::Block, 0, "1"}, {Tool::Ball, 0, "(1)"}}) {
        auto record = std::make_shared<ToolBoxConfig>();
        record->ToolBoxName = "ToolBoxLeft";
        record->Position = box->object().Position();
        // The unknown name "Nothing" ends up as Empty, as the record read back after the loop
        // shows.
        record->LTool = {"Nothing", EnumName(KindOf<Tool>(), int(c.tool)), "Write"};
        record->ForcedValue = c.value;
        ASSERT_EQ(NumSceneDirectoryServices::Instance->designFactory->FindOrInstantiate<ToolBox>(record), box);
        // -1 and 11 are also put into the pipe directly, and a tap must then bring out nothing.
        if (c.value == -1 || c.value == 11) box->m_RodFaceUSpecific->Get<BT_ToolBox_Specific>()->Refresh(c.value);
        Engine::Step(2);
        Tap(Pipe);
        EXPECT_EQ(World(), c.world) << c.value;
        for (auto* item : Items()) item->Destroy(false);
        Engine::Step(2);
    }
    auto record = std::dynamic_pointer_cast<ToolBoxConfig>(box->GetConfig());
    EXPECT_EQ(record->LTool, (std::vector<std::string>{"Empty", "Ball", "Write"}));
}
TEST_F(ToolBoxTest, ClosedAndOverheatedPipesGiveNothing)
{
    box->InitTools({Tool::Block});
    box->SetBouchonState(true, false, false, false);
    Tap(Pipe);
    EXPECT_EQ(World(), "");
    // The pipe 1.6 further left gives a ten; closing the first one does not close it.
    Tap(Pipe - Vector2{1.6f, 0});
    EXPECT_EQ(World(), "1x10");
    box->SetBouchonState(false, false, false, false);
    // Four tens join the 1x10, which makes five items. All pipes are open again, yet in so full a
    // room the tap must not add a sixth.
    for (float x : {2.f, 3.5f, 5.f, 6.5f}) NumFactory::Instance().Create_Teriblock_LLL(10, 0, {x, 5, 0});
    Engine::Step(2);
    Tap(Pipe);
    EXPECT_EQ(Items().size(), 5u);
}
TEST_F(ToolBoxTest, AGongPipeGivesAsMuchAsItWasRung)
{
    auto* pipe = Copy(Content::Load<Template>("Prefab/GongPipe"), {3, 8, 0})->Get<WarpScript>();
    Engine::Step(2);
    struct Case { int taps; bool balls; const char* world; };
    // For rods the taps are the number itself, and eleven give nothing. In ball mode four taps
    // give a single ball of 1269.
    for (auto c : {Case{4, false, "4"}, {11, false, ""}, {4, true, "(1269)"}}) {
        pipe->m_BallMode = c.balls;
        for (int i = 0; i < c.taps; ++i) Tap({3, 9});
        EXPECT_EQ(World(), "");                            // it waits for more
        Engine::Step(60);
        EXPECT_EQ(World(), c.world);
        for (auto* item : Items()) item->Destroy(false);
        Engine::Step(2);
    }
}
TEST_F(ToolBoxTest, TheVacuumSwallowsWhatIsLetGoBelowIt)
{
    box->InitTools({Tool::PipeRodDestructor});
    for (float x : {3.f, 6.f}) NumFactory::Instance().Create_Teriblock_LLL(2, 0, {x, 1, 0});
    Settle(150);
    Press(0, {3, 1});
    Move(0, {3, 1}, {-1.95f, 11});
    // Takes out the sounds begun so far, so that the check below covers the time under the vacuum.
    // In those sixty frames the swallow sound may begin once, not anew in each.
    Sound::TakeBegun();
    Press(1, {6, 1});                                      // a second one is held elsewhere
    Engine::Step(60);
    EXPECT_TRUE(std::ranges::count(Sound::TakeBegun(), "Sound/swallow") <= 1);
    EXPECT_TRUE(box->object().Below<BT_ToolBox_Destructor>()->m_SwallowSnd);
    // Being let go is what gets the first rod swallowed; the 2 that remains is the one finger 1
    // still holds.
    Lift(0);
    Engine::Step(3);
    EXPECT_EQ(World(), "2");
    EXPECT_FALSE(box->object().Below<BT_ToolBox_Destructor>()->m_SwallowSnd);
    Lift(1);
    Settle();
    EXPECT_EQ(World(), "2");
}
TEST_F(ToolBoxTest, TheVacuumLeavesWhoGrowsAlone)          // the sum would come all the same, and the ladder's pipe give more than it may
{
    box->InitTools({Tool::PipeRodDestructor});
    auto* two = NumFactory::Instance().Create_Teriblock_LLL(2, 0, {3, 1, 0});
    Settle(150);
    // The action adds 3 to the rod and is still under way when the finger lets go below the
    // vacuum. The rod must be left there and end as 2 + 3 = 5.
    NumSceneDirectoryServices::Actions()->Add(std::make_shared<Act_EatBlock>(3, two, nullptr, nullptr, true, 0));
    Press(0, {3, 1});
    Move(0, {3, 1}, {-1.95f, 11}, 10);
    Lift(0);
    EXPECT_EQ(World(), "2");
    Settle();
    EXPECT_EQ(World(), "5");
}
TEST_F(ToolBoxTest, PropsAreFoundAgainByName)
{
    auto* made = new SceneObject("Toy(Clone)", Find("World"));
    auto* toy = made->Add<Props>();
    auto record = std::dynamic_pointer_cast<PropsConfig>(toy->GetConfig());
    // The record drops the "(Clone)" suffix and says Toy. Once the object bears that plain name, a
    // record with UniqueInstance finds and moves it instead of making another.
    EXPECT_EQ(record->PrefabName, "Toy");
    EXPECT_EQ(record->RootObject, "World");
    made->SetName("Toy");
    record->UniqueInstance = true;
    record->Position = {1, 2, 0};
    EXPECT_EQ(NumSceneDirectoryServices::Instance->designFactory->FindOrInstantiate<Props>(record), toy);
    EXPECT_EQ(made->Position(), Vector3(1, 2, 0));
}
