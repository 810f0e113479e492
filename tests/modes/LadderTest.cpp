/*
 * Plays a ladder game from end to end: rods are drawn from a pipe, stood on a spot, and changed by
 * whatever part sits at the height they reach. A test usually builds a board from a small text,
 * draws a rod, drags it onto the spot with simulated fingers, lets frames pass, and then checks
 * the rod's height, the pipe's bookkeeping or the sounds begun. Time passes only as the engine is
 * stepped, so the frame counts belong to each scenario. Board, pipe totals and sound log are
 * shared state, so a test sets up or drains what it is about to measure.
 */
#include "creatures/BlockWorldTest.h"
#include "creatures/actions/EatingActions.h"
#include "creatures/Voice.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Screen.h"
#include "hub/BubbleGoalScript.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/list/BT_LaunchPuzzle.h"
#include "hub/list/BT_ParseCategories.h"
#include "modes/ladder/GooseBoard.h"
#include "modes/ladder/GooseCameras.h"
#include "modes/runner/ScRunner.h"
#include "support/Levels.h"
#include <set>

class LadderTest : public BlockWorldTest {
protected:
    using Type = BoardPartConfig::BoardPartType;
    // Names EngineTest's SetUp directly, so one in BlockWorldTest would not run; the ladder scene
    // is loaded here instead. The 240 frames come before any use of Board(), which relies on that
    // scene.
    void SetUp() override
    {
        EngineTest::SetUp();
        LoadScene("ScGoose");
        Engine::Step(240);
    }
    // Dereferences the instance unchecked, so the scene must be loaded first. Fetch the board anew
    // after a LoadScene instead of keeping a reference across it.
    static GooseBoard& Board() { return *GooseBoard::Instance; }
    static void Choose(const std::string& level) { Board().StartLevel(StatusOf(level).m_Filename); }
    // Builds a board from a text of its own
    static void Play(const std::string& text, int value, int limit)
    {
        // Clearing comes first, then the pipe gets its rod size and its limit, and only then does
        // Begin start the board with the parts that Populate made.
        Board().Clear();
        std::vector<std::string> lines{""};
        // Splits at newlines, and empty lines are kept because a line's position, counted from 1,
        // is the height of its part. "\n\nAdd;2;" gives two empty lines and an Add at height 3.
        for (char c : text) if (c == '\n') lines.emplace_back(); else lines.back() += c;
        auto* pipe = dynamic_cast<BT_ToolBox_Specific*>(Board().Pipe());
        pipe->Refresh(value);
        pipe->m_MaxTotalValue = limit;
        Board().Begin(Board().Populate(lines));
        Engine::Step(270);
    }
    static BT_TetriBlock_Item* Give()                      // one rod out of the pipe
    {
        // The count before the tap tells a new rod from an old one. When the pipe has reached its
        // limit nothing is added, and the result is null rather than the last rod lying about.
        auto before = Items().size();
        Press(0, Board().Pipe()->object().Position().XY() + Vector2{0, 1});
        Engine::Step(2);
        Lift(0);
        Engine::Step(100);
        return Items().size() > before ? dynamic_cast<BT_TetriBlock_Item*>(Items().back()) : nullptr;
    }
    static void Stand(BT_TetriBlock_Item& rod, float height = 0.5f)
    {
        // Takes hold of the rod by its lowest block. A rod of 4 whose middle is at 5 is gripped at
        // 5 - (2 - 0.5) = 3.5, so height says where the lowest block goes, whatever the rod's
        // length.
        auto from = rod.object().Position().XY() - Vector2{0, float(rod.m_Value) / 2 - 0.5f};
        Press(0, from);
        // Lets go 0.2 above the asked height, so the rod drops the last bit. The default of 0.5 is
        // the middle of a block that stands on the ground.
        Move(0, from, {0, height + 0.2f}, 30);
        Engine::Step(10);
        Lift(0);
    }
    static std::string Heard()                             // since the last time
    {
        // Taking the begun sounds empties the log, so a bare Heard() in a test throws away what
        // came before. Names from other folders are ignored; the rest lose their path and are
        // joined in order, each followed by a comma and a space, the last one too.
        std::string all;
        for (auto& name : Sound::TakeBegun()) for (auto* kind : {"/LIAISON/", "/MATH/", "/WIN/", "/BASE/"}) if (name.find(kind) != name.npos) all += name.substr(name.rfind('/') + 1) + ", ";
        return all;
    }
    // An empty spot counts as 0, so a missing rod fails a comparison instead of crashing.
    static int OnSpot() { auto* rod = Board().GetSpotLighted(); return rod ? rod->GetFullValue() : 0; }
};

TEST_F(LadderTest, AKeyShowsTheFlagAndTheFlagWins)
{
    auto& board = Board();
    int stars = board.currentStatus->m_NbrStars;
    Play("Empty;;TRUE\nAdd;2;\n\nKey;7;TRUE\nFake;;\nCut;;\nGoal;;TRUE\nAdd;many;\nNonsense;1;", 2, 9);
    EXPECT_EQ(Take(LogType::Error).size(), 2u);            // the broken lines are skipped
    // The flag at 7 is not there until its key has been turned; afterwards the flag exists and the
    // key at 4 is gone.
    EXPECT_EQ(board.GetPart(7), nullptr);
    EXPECT_TRUE(board.ContainValue(0));
    auto* two = Give();
    ASSERT_TRUE(two);
    Stand(*two);
    Settle(420);
    EXPECT_EQ(OnSpot(), 4);                                // 2 sews 2 on; 4 turns the key
    ASSERT_NE(board.GetPart(7), nullptr);
    EXPECT_EQ(board.GetPart(4), nullptr);
    EXPECT_FALSE(Act_GooseIntroCam::IsSomeThingPlaying());
    NumFactory::Instance().Create_Teriblock_LLL(3, 0, {3, 3, 0});
    Engine::Step(60);
    // Puts the 3 at the head of the 4, whose top block has its middle at 3.5; together they make
    // the 7 of the flag. The loop stops at once, since the rods change while they merge.
    for (auto* item : Items()) if (item->m_Value == 3) { Stand(dynamic_cast<BT_TetriBlock_Item&>(*item), 3.4f); break; }
    Settle(200);
    EXPECT_EQ(OnSpot(), 7);
    EXPECT_TRUE(board.m_CurrentLevelIsDone);
    EXPECT_EQ(board.currentStatus->m_NbrStars, stars + 1);
    EXPECT_GT(board.m_CoinManager->GetNbCoin(), 0);
    EXPECT_NE(Core::Menus::Puzzle::BT_ListPuzzle::GetFirstOpenLevelName(ILevelMode::LevelStatus::GameType::Goose), "stand");
}
// It goes on with the first open level, wherever the child has played last
TEST_F(LadderTest, TheCurtainShowsThePageOfTheLevelThatIsPlayed)
{
    using namespace Core::Menus::Puzzle;
    auto& played = BT_ListPuzzle::Inst->status->levels;
    // Levels 0 to 9 are done, so index 10 is the first open one. It must be loaded after the scene
    // change, and its page is 1.
    for (size_t i = 0; i < 10; ++i) played[i]->m_State = LevelStatus::State::Done;
    played[10]->m_State = LevelStatus::State::Virgin;
    BT_ListPuzzle::Inst->Save();
    LoadScene("ScGoose");
    Engine::Step(240);
    EXPECT_EQ(Board().LoadedLevel(), played[10]->m_Filename);
    EXPECT_EQ(BT_ListPuzzle::Inst->m_CurrentCategorie, 1);
    BT_Tirette::Instance->ShowPage(0);                     // it looks at others
    // Although page 0 was being looked at, the end of the level must lead back to page 1, where
    // the played level is.
    Board().EndOfLevel(1);
    EXPECT_EQ(BT_ListPuzzle::Inst->m_CurrentCategorie, 1);
    EXPECT_EQ(BT_ParseCategories::Instance->m_CatToGo, 1);
}
TEST_F(LadderTest, WhatIsLetGoAboveItsHeadGrowsOn)          // small children build upwards
{
    Play("Fake;;\nFake;;\nFake;;\nFake;;\nFake;;\nFake;;\nFake;;\nFake;;\nFake;;\nFake;;\nFake;;\nFake;;\nFake;;\nFake;;\nGoal;;TRUE", 5, 15);
    for (int height : {5, 10, 15}) {
        auto* five = Give();
        ASSERT_TRUE(five);
        // From the second rod on, there is a gap to fall through. For height 10 the lowest block
        // is let go at 5 + 1.7 + 0.2 = 6.9, while resting on the first five would put it at 5.5.
        Stand(*five, float(height) - 5 + (height > 5 ? 1.7f : 0.5f));
        Settle(200);
        EXPECT_EQ(OnSpot(), height);
    }
    EXPECT_TRUE(Board().m_CurrentLevelIsDone);
}
TEST_F(LadderTest, WhoeverIsPutOnWhatTheScissorsLeftJoinsThePile)
{
    // The first text cuts at 4 and has its flag at 8; the second cuts at 4 and 8 and has its flag
    // at 16. An 8 there falls into 4 and 4, and the 4 on the spot is cut again, which leaves "2 2
    // 4".
    const char *four = "\n\n\nCut;;\n\n\n\nGoal;;", *twice = "\n\n\nCut;;\n\n\n\nCut;;\n\n\n\n\n\n\n\nGoal;;";
    struct { const char *what, *text; int value; const char* left; int put; float height; } cases[] = {
        {"on its head", four, 4, "2 2", 4, 4.5f}, {"into it", four, 4, "2 2", 4, 3}, {"on halves of a half", twice, 8, "2 2 4", 8, 8.5f}, {"a rod of two parts", twice, 4, "2 2", 12, 4.5f}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        Play(c.text, c.value, 2 * c.value);
        Stand(*Give());
        Settle(300);
        ASSERT_EQ(World(), c.left);
        auto* put = c.put == 12 ? NumFactory::Instance().Create_Teriblock_SubValue(2, 0, {3, 5.5f, 0}, {10}).back() : Give();
        ASSERT_TRUE(put);
        Settle(60);
        // Stand measures from the part that is held. If that part is worth less than the whole
        // rod, the difference lifts it, so that the other part below it ends up at the intended
        // height; for a plain rod it adds 0.
        Stand(*put, c.height + float(c.put - put->m_Value));
        Settle(300);
        // The pieces must join up again as well: 4 cut into 2 and 2, with 4 put on, has to stand
        // as one 8.
        EXPECT_EQ(OnSpot(), c.value + c.put);
        EXPECT_TRUE(Board().m_CurrentLevelIsDone);
    }
}
TEST_F(LadderTest, WhoIsFlickedOntoTheSpotHidesNobodyAndIsNotHidden)
{
    for (bool grows : {true, false}) {                     // who stands there
        Play("\n\n\n\n\n\n\n\n\nGoal;;", 3, 9);
        Stand(*Give());
        NumFactory::Instance().Create_Teriblock_LLL(5, 0, {-3, 2.5f, 0});
        NumFactory::Instance().Create_Teriblock_LLL(7, 0, {4, 3.5f, 0});
        Settle();
        if (grows) {
            // Feeds the 5 to the 3, and the 8 frames leave that merge under way when the 7
            // arrives. The flag is at 10, which neither 3 nor 8 reaches, so no win interferes.
            Drag({-3, 2.5f}, {0, 2.6f});
            Engine::Step(8);
        }
        Press(0, {4, 3.5f});
        // Four steps for the whole way make this a flick rather than a careful placement.
        Move(0, {4, 3.5f}, {0.3f, 3.6f}, 4);
        Lift(0);
        Settle();
        // The flicked 7 must not be merged in either case: 3 and 5 become 8 beside it, or all
        // three stay apart. The loop below then demands more than 0.9 between any two rods
        // sideways, so none covers another.
        EXPECT_EQ(World(), grows ? "7 8" : "3 5 7");
        EXPECT_TRUE(grows || OnSpot() == 3);
        for (auto* one : Items()) for (auto* other : Items())
            EXPECT_TRUE(one == other || std::fabs(one->object().Position().x - other->object().Position().x) > 0.9f) << grows;
        for (auto* item : Items()) item->Destroy(true);
    }
}
TEST_F(LadderTest, WhoIsFedInAQuickRowEatsThemAll)
{
    Play("\n\n\n\n\n\n\n\n\nGoal;;", 1, 9);
    Stand(*Give());
    for (float x : {-3.0f, 3.0f}) NumFactory::Instance().Create_Teriblock_LLL(1, 0, {x, 0.5f, 0});
    Settle();
    // The second drag follows with no settling in between, so it can arrive while the first 1 is
    // still being eaten. 1 + 1 + 1 must still give 3.
    for (float x : {-3.0f, 3.0f}) Drag({x, 0.5f}, {0, 0.7f});
    Settle();
    EXPECT_EQ(OnSpot(), 3);
}
TEST_F(LadderTest, WhoIsThrownUpBehindTheHandleComesBack)       // onto the pile to which it was fed
{
    auto* two = NumFactory::Instance().Create_Teriblock_LLL(2, 0, {-0.4f, 16.2f, 0});
    Engine::Step(2);
    // Thrown to the left and upwards from x = -0.4. After 90 frames it may be no more than 0.4
    // further left than where it began.
    two->m_Rigidbody->velocity = {-1.5f, 2};
    Engine::Step(90);
    EXPECT_GT(two->object().Position().x, -0.8f);
}
TEST_F(LadderTest, ScissorsBombAndPipeKeepCount)
{
    auto& board = Board();
    // Add is at 3, Bomb at 4 and Cut at 8. A rod of 3 becomes 8, is cut into 4 and 4, and each 4
    // meets the bomb in turn.
    Play("\n\nAdd;5;\nBomb;;\n\n\n\nCut;;\n\nGoal;;", 3, 6);
    auto* three = Give();
    ASSERT_TRUE(three);
    Stand(*three);
    Engine::Step(240);
    EXPECT_EQ(board.Pipe()->TotalValue, 8);                // 3 drawn, 5 sewn on
    EXPECT_EQ(BoardPartAdd::m_TotalAdded, 5);
    Settle(500);                                           // in halves; one blows up, the other falls onto the spot and follows
    EXPECT_EQ(World(), "");
    EXPECT_EQ(board.Pipe()->TotalValue, 0);
    EXPECT_EQ(BoardPartAdd::m_TotalAdded, 0);
    // The explosions brought the total back to 0, so the limit of 6 allows two threes once more,
    // and the third request must return null.
    ASSERT_TRUE(Give() && Give());
    EXPECT_FALSE(Give());                                  // that is all that this pipe has
    // Sets up by hand a state in which 5 is still noted as added although the total is 0. The
    // board has two frames to clear it.
    BoardPartAdd::m_TotalAdded = 5;
    board.Pipe()->TotalValue = 0;                          // all was swallowed
    Engine::Step(2);
    EXPECT_EQ(BoardPartAdd::m_TotalAdded, 0);              // nothing is given twice
}
// A child merges two others beside the ladder while the rod on the spot waits for the cushions, then for the flag
TEST_F(LadderTest, AMergeBesideItOnlyDelaysTheLadder)
{
    Play("\n\n\nAdd;2;\n\nGoal;;", 4, 40);
    // Starts an eating action on a rod of 2 off to the side. The calls use different places, so
    // the merges do not touch each other or the spot.
    auto mergeBeside = [](float x) { NumSceneDirectoryServices::Actions()->Add(std::make_shared<Act_EatBlock>(1, NumFactory::Instance().Create_Teriblock_LLL(2, 0, {x, 1, 0}), nullptr, nullptr, true, 0)); };
    // Waits for a value to be noticed on the spot, but for 300 frames at most, so a stuck ladder
    // shows up as a failed check and not as an endless loop.
    auto until = [](int value) { for (int i = 0; i < 300 && Board().LastSpotlightedFullValue != value; ++i) Engine::Step(); };
    Stand(*Give());
    until(4);
    Engine::Step(40);
    mergeBeside(-3);
    Engine::Step(32);
    mergeBeside(3);
    until(6);
    ASSERT_EQ(OnSpot(), 6);
    Engine::Step(40);
    mergeBeside(-4.5f);
    Engine::Step(120);
    EXPECT_TRUE(Board().m_CurrentLevelIsDone);
}
TEST_F(LadderTest, EachSumOnTheSpotIsSaid)                 // elsewhere it is one in three
{
    // If the sum were said only one time in three, four seeds in a row would pass by luck in just
    // 1 of 81 runs, so this tells a rule from chance.
    for (uint64_t seed = 1; seed <= 4; ++seed) {
        Random::Shared().Seed(seed);
        Play("\n\n\n\n\n\n\n\nGoal;;", 2, 40);
        Stand(*Give());
        auto* five = NumFactory::Instance().Create_Teriblock_LLL(5, 0, {3, 3, 0});
        Settle(120);
        Heard();
        Stand(*five);                                      // it covers the 2
        Settle(200);
        EXPECT_EQ(OnSpot(), 7);
        EXPECT_EQ(Heard(), "2 LIAISON, PLUS, 5 LIAISON, 7 WIN, ") << seed;
    }
}
TEST_F(LadderTest, CushionsGoOnWithTheSumThatIsBeingSpoken)
{
    Play("\n\n\n\n\nAdd;4;\n\n\n\nGoal;;", 3, 6);
    Stand(*Give());
    Engine::Step(90);
    auto* second = Give();
    ASSERT_TRUE(second);
    Heard();
    // Its lowest block goes to 2.6, about where the first rod's top block is (2.5). 3 + 3 reaches
    // the Add at 6, which makes 10.
    Stand(*second, 2.4f);
    Engine::Step(360);
    EXPECT_EQ(OnSpot(), 10);
    // The 6 in between is not said: the cushions carry on the running sum, so it is 3 plus 3 plus
    // 4, and 10 at the end.
    EXPECT_EQ(Heard(), "3 LIAISON, PLUS, 3 LIAISON, PLUS, 4 LIAISON, 10 LIAISON, ");
    // Add 4 at height 3 leads to 7, where Add 7 leads to 14. The 7 is said once, as the result of
    // the first sum and the start of the next.
    Play("\n\nAdd;4;\n\n\n\nAdd;7;\n\n\n\n\n\n\nGoal;;", 3, 3);              // one needle after the other
    auto* one = Give();
    Heard();
    Stand(*one);
    Engine::Step(600);
    EXPECT_EQ(OnSpot(), 14);
    EXPECT_EQ(Heard(), "3 WIN, PLUS, 4 LIAISON, 7 WIN, PLUS, 7 LIAISON, 14 LIAISON, ");
    Play("\n\nAdd;4;\n\n\n\nGoal;;", 3, 3);
    auto* made = Give();
    Heard();
    // A sum is already being spoken when the rod reaches the Add. Its own result, 3, must give way
    // to "PLUS, 4", and the total of 7 closes the sentence.
    Voice::Say({"2", "PLUS", "1", "3"}, Voice::Option::WIN, 2, 1);     // the sum that made it
    Stand(*made);
    Engine::Step(360);
    EXPECT_EQ(Heard(), "2 LIAISON, PLUS, 1 LIAISON, PLUS, 4 LIAISON, 7 LIAISON, ");
}
TEST_F(LadderTest, CushionsBeginWithWhatTheScissorsLeft)
{
    std::set<std::string> all;
    // Tries seeds until both wordings have turned up, 39 at most. Comparing the whole set
    // afterwards fails if one is missing, and also if another wording slipped in.
    for (uint64_t seed = 1; all.size() < 2 && seed < 40; ++seed) {         // now and then the cut is said, too
        Random::Shared().Seed(seed);
        // Cut is at 10, Add at 5 and Goal at 7, so the way is 10, 5, 7. The addition has to start
        // from 5, the half that is left on the spot.
        Play("\n\n\n\nAdd;2;\n\nGoal;;\n\n\nCut;;", 10, 10);
        auto* ten = Give();
        Heard();
        Stand(*ten);
        Engine::Step(480);
        all.insert(Heard());
    }
    EXPECT_EQ(all, (std::set<std::string>{"10 WIN, 5 LIAISON, PLUS, 2 LIAISON, 7 WIN, ", "10 WIN, 10 LIAISON, MINUS, 5 LIAISON, 5, PLUS, 2 LIAISON, 7 LIAISON, "}));
}
TEST_F(LadderTest, ScissorsLetTheSumBeHeardThatLedToThem)
{
    std::set<std::string> all;
    for (uint64_t seed = 1; all.size() < 2 && seed < 40; ++seed) {
        Random::Shared().Seed(seed);
        // The flag at 12 is out of play, because two fives make 10 and are cut there. "10 WIN"
        // must be heard in either wording, before any MINUS.
        Play("\n\n\n\n\n\n\n\n\nCut;;\n\nGoal;;", 5, 10);
        Stand(*Give());
        Engine::Step(90);
        auto* second = Give();
        Heard();
        Stand(*second, 5.4f);
        Engine::Step(480);
        all.insert(Heard());
    }
    EXPECT_EQ(all, (std::set<std::string>{"5 LIAISON, PLUS, 5 LIAISON, 10 WIN, ", "5 LIAISON, PLUS, 5 LIAISON, 10 WIN, MINUS, 5 LIAISON, 5 LIAISON, "}));
}
TEST_F(LadderTest, AFlagIsNamedAfterTheSumThatTurnedItsKey)
{
    for (auto& [goal, named] : {std::pair{"", "4, "}, {"3+1", "3 LIAISON, PLUS, 1, "}}) {
        // The flag is at 4 and its key at 10, so it is the second five that turns the key. Without
        // a text of its own the flag is called by its height; with "3+1" the sum is read out.
        Play(std::string("\n\n\nGoal;") + goal + ";\n\n\n\n\n\nKey;4;", 5, 10);
        Stand(*Give());
        Engine::Step(90);
        auto* second = Give();
        ASSERT_TRUE(second);
        Heard();
        Stand(*second, 4.4f);
        Engine::Step(60);
        while (Voice::IsSaying()) Engine::Step();
        Engine::Step(15);                                  // "10, 4" at one go is 14 in Chinese
        // The loop above waits until the sum has been spoken, and 15 frames later the flag must
        // still be silent. Its name may come only within the next 120.
        EXPECT_EQ(Heard(), "5 LIAISON, PLUS, 5 LIAISON, 10 WIN, ");
        Engine::Step(120);
        EXPECT_EQ(Heard(), named);
    }
}
TEST_F(LadderTest, ATaskThatIsCutShortIsSaidAgainWhereItIsStillOne)
{
    for (std::string then : {"it rests", "it looks at other levels", "it wins"}) {
        Play("\n\n\nGoal;;", 5, 10);
        Voice::Say({"5"}, Voice::Option::WIN);
        while (Voice::IsSaying()) Engine::Step();
        Heard();
        BubbleGoalScript::Instance->Init("3+1");
        Engine::Step(15);
        EXPECT_EQ(Heard(), "");                            // "5, 3 plus 1" at one go is 53 plus 1 in Chinese
        // By now the task has begun with its "3", and the 7 and 8 that follow cut it short.
        Engine::Step(40);
        for (auto* deed : {"7", "8"}) {                    // of a quick child
            Voice::Say({deed}, Voice::Option::WIN);
            Engine::Step(100);
        }
        auto& curtain = *Core::Menus::Puzzle::BT_Tirette::Instance;
        if (then == "it looks at other levels") curtain.SetState(IBT_Tirette::State::Down);
        if (then == "it wins") Board().EndOfLevel(4);
        Engine::Step(600);
        // Only on a board that is still in play does the whole task come again. With the curtain
        // down or the level over, nothing may follow the 8.
        EXPECT_EQ(Heard(), std::string("3 LIAISON, 7 WIN, 8 WIN, ") + (then == "it rests" ? "3 LIAISON, PLUS, 1, " : "")) << then;
        curtain.SetState(IBT_Tirette::State::Up);
    }
}
TEST_F(LadderTest, AFlagThatASumHasJustNamedIsNotNamedAgain)
{
    Play("\n\n\n\nKey;10;\n\n\n\n\nGoal;;", 5, 10);
    // Both rods are drawn before the first is stood up, so that the second can follow within 30
    // frames.
    auto *first = Give(), *second = Give();
    ASSERT_TRUE(first && second);
    Stand(*first);
    Engine::Step(30);
    Heard();
    Stand(*second, 5.4f);                                  // while the key is being turned
    Engine::Step(360);
    EXPECT_TRUE(Board().m_CurrentLevelIsDone);
    // The key at 5 brings out the flag at 10 just as the second five makes 10. "10 WIN" has named
    // that number already, so no further "10" may follow.
    EXPECT_EQ(Heard(), "5 LIAISON, PLUS, 5 LIAISON, 10 WIN, ");
}
TEST_F(LadderTest, ANewLevelEndsWhatWasGoingOn)
{
    auto& board = Board();
    Play("\n\nAdd;5;\n\n\n\n\n\nGoal;;", 3, 9);
    auto* three = Give();
    ASSERT_TRUE(three);
    Stand(*three);
    Engine::Step(95);                                      // cushions are being sewn on
    Choose("cushion");
    // No frame passes between the two choices, so the second arrives while the first is still
    // being set up. Afterwards there must be no rod, no leftover cushion and exactly one goal.
    Choose("feed");                                        // tapped twice
    Engine::Step(300);
    EXPECT_EQ(World(), "");
    EXPECT_EQ(Find("FakeBlock1(Clone)"), nullptr);
    size_t goals = 0;
    for (auto* part : FindAll<BoardPartBase>()) goals += dynamic_cast<BoardPartGoal*>(part) != nullptr;
    EXPECT_EQ(goals, 1u);
    EXPECT_TRUE(board.m_Tirette->object().Get<Collider>()->IsOn());
    // A level whose text cannot be found has to log one error and still leave the curtain's handle
    // able to be touched.
    board.LoadCSV(std::make_shared<GooseBoard::LevelPto>(GooseBoard::LevelPto{"p01", "nowhere"}), nullptr);
    EXPECT_EQ(Take(LogType::Error).size(), 1u);
    EXPECT_TRUE(board.m_Tirette->object().Get<Collider>()->IsOn());
}
// Whatever two hands do on a ladder with all its parts: what stands there is what was drawn and sewn on, less what was swallowed or blown up
TEST_F(LadderTest, NothingIsLostOrGivenTwice)
{
    Play("\nAdd;3;\n\nKey;12;\nCut;;\n\nBomb;;\n\nAdd;2;\n\n\nCut;;\n\n\n\n\n\n\n\nGoal;;", 2, 14);
    auto* pipe = Board().Pipe();
    // A fixed seed of its own makes the same game happen on each run, so a failure in some round
    // can be repeated.
    Random dice(7);
    auto anywhere = [&] { return Vector2{dice.Float(-4, 4), dice.Float(0.5f, 9)}; };
    for (int round = 0; round < 40; ++round) {
        if (dice.Int(0, 3) == 0) Give();
        auto all = Items();
        Vector2 from[2], to[2];
        for (int finger = 0; finger < 2; ++finger) {
            // The upper bound of Int is exclusive, otherwise this index could run past the end. So
            // the aim below has four cases, 0 to 3. Both fingers may pick the same rod.
            auto* item = all.empty() ? nullptr : all[size_t(dice.Int(0, int(all.size())))];
            from[finger] = item ? item->object().Position().XY() : anywhere();
            int aim = dice.Int(0, 4);                      // the spot, the vacuum, another rod, or nowhere
            to[finger] = aim == 0 ? Vector2{0, 1} : aim == 1 ? pipe->object().Position().XY() - Vector2{0, 0.6f} : aim == 2 && !all.empty() ? all[0]->object().Position().XY() + Vector2{0, 1} : anywhere();
            Press(finger, from[finger]);
        }
        int steps = dice.Int(8, 40);
        for (int i = 1; i <= steps; ++i) {
            // Both fingers are moved before the frame is stepped, so that the drags really happen
            // at the same time.
            for (int finger = 0; finger < 2; ++finger) Input::MoveFinger(finger, Pixels(from[finger] + (to[finger] - from[finger]) * (float(i) / float(steps))));
            Engine::Step();
        }
        Lift(0);
        Engine::Step(dice.Int(0, 30));
        Lift(1);
        Engine::Step(dice.Int(0, 120));
        // Counts only after every eighth round, five times in all, and after settling: in the
        // middle of a merge, a cut or an explosion, rods and total need not agree.
        if (round % 8 != 7) continue;
        Settle(600);
        int sum = 0;
        for (auto* item : Items()) sum += item->m_Value;
        ASSERT_EQ(sum, pipe->TotalValue) << "after round " << round << ": " << World();
    }
}
TEST_F(LadderTest, APuzzleThatWasLeftInTheMiddleIsNotPlayedOnHere)         // a warning would stand in the log
{
    LoadScene("ScPuzzle");
    Engine::Step(60);
    Core::Menus::Puzzle::BT_ListPuzzle::Inst->m_LBTLaunchPzl[1]->OnTouchDown();
    Engine::Step(120);
    LoadScene("ScGoose");
    Engine::Step(120);
}
TEST_F(LadderTest, AWinAndItsCoinsAreKeptWheneverTheAppIsKilled)
{
    int coins = ProfileContextManager::Status()->Coins(), stars = 0;
    for (int frames : {6, 120, 360}) {
        Choose("stand");
        Engine::Step(240);
        Stand(*Give());
        for (int i = 0; i < 600 && !Board().m_CurrentLevelIsDone; ++i) Engine::Step();
        ASSERT_TRUE(Board().m_CurrentLevelIsDone);
        // Read before the app is killed, since the level's data is taken from the running board.
        // Each win is expected to pay again, so the sum grows from round to round.
        coins += Board().m_CurrentPto->m_GainMoney;
        Engine::Step(frames);
        Kill();
        LoadScene("ScGoose");
        Engine::Step(240);
        EXPECT_EQ(ProfileContextManager::Status()->Coins(), coins) << frames;
        auto& won = StatusOf("stand");
        EXPECT_EQ(won.m_State, ILevelMode::LevelStatus::State::Done) << frames;
        // Raised once in each round: the same level must show 1, 2 and then 3 stars.
        EXPECT_EQ(won.m_NbrStars, ++stars) << frames;
    }
}
// Also where the flag hangs above the view from the ground, and while a palm rests on the glass
TEST_F(LadderTest, FlagAndCoinsAreBeforeTheChildsEyes)
{
    struct { int width, height; const char* level; int flag; } cases[] = {
        {768, 1024, "stand", 3}, {480, 1067, "stand", 3}, {1067, 480, "stand", 3}, {768, 1024, "twenty", 20}, {480, 1067, "twenty", 20}, {1067, 480, "twenty", 20}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.level + std::to_string(c.width));
        Screen::Resize(c.width, c.height);
        Choose(c.level);
        Engine::Step(60 * 10);                             // up to the flag and back
        // Finger 5 plays the resting palm. The helpers work with finger 0, so it stays down
        // through the whole win and is lifted only afterwards.
        Press(5, Camera::Main()->object().Position().XY() + Vector2{2.8f, -1});
        Stand(*Give());
        Engine::Step(60);
        if (c.flag == 20) Stand(*Give(), 6.4f);            // 14, and 6 cushions
        for (int i = 0; i < 900 && !Board().m_CurrentLevelIsDone; ++i) Engine::Step();
        ASSERT_TRUE(Board().m_CurrentLevelIsDone) << World();
        Engine::Step(60 * 2);
        Lift(5);
        Engine::Step(60);
        auto seen = [](const SceneObject& o) { return Camera::Main()->WorldToView(o.Position()); };
        EXPECT_GT(seen(Board().GetPart(c.flag)->object()).y, 0.15f);
        EXPECT_LT(seen(Board().GetPart(c.flag)->object()).y, 0.75f);       // below the curtain's hem
        // A copy, because the coins are tapped in the loop and the manager's own list may change
        // under it.
        auto coins = Board().m_CoinManager->coins;
        ASSERT_FALSE(coins.empty());
        for (auto& coin : coins) {
            auto at = seen(coin->object());
            // View coordinates run from 0 to 1, so each coin must lie inside the picture with a
            // small margin, and a wider one at the top.
            EXPECT_TRUE(at.x > 0.02f && at.x < 0.98f && at.y > 0.02f && at.y < 0.9f) << at.x << " " << at.y;
            Press(0, coin->object().Position().XY());
            Lift(0);
            Engine::Step(20);
        }
        Engine::Step(60 * 9);
        EXPECT_EQ(Board().m_Tirette->m_State, IBT_Tirette::State::Down);
        // The curtain came down by itself after the win. It is raised again so that the next
        // screen size starts from an open board.
        Board().m_Tirette->SetState(IBT_Tirette::State::Up);
        Engine::Step(120);
    }
}
TEST_F(LadderTest, ABalloonBehindTheLadderAnswersAFingerWithCoins)
{
    auto* piece = FindFirst<Core::Runner::TouchTrigger>();
    ASSERT_TRUE(piece);
    for (int tap = 0; tap < 30; ++tap) {
        Press(0, piece->object().Position().XY());
        Lift(0);
        if (tap == 0) { EXPECT_TRUE(piece->object().Get<Animator>()->IsIn("Stir")); }
        Engine::Step(90);
    }
    // Thirty taps, yet five coins: the balloon must stop giving, however long a child goes on.
    EXPECT_EQ(RootDecorsMgr::Instance->m_PlopedCoinCount, 5);
    EXPECT_GT(Board().m_CoinManager->GetNbCoin(), 0);
    for (auto& coin : Board().m_CoinManager->coins) EXPECT_GT(coin->object().Position().y, 0);
}
// What a text promises: sums equal their height, keys name what is there, nothing goes round in circles, the flag can be reached
TEST_F(LadderTest, AllLevelsCanBeWon)
{
    auto table = ProfileContextManager::Instance->PuzzleDataManager;
    ASSERT_EQ(table->m_LPDI.size(), 27u);
    for (auto& row : table->m_LPDI) {
        auto& level = *row->m_PzLPto;
        auto name = level.m_Directory + "/" + level.m_Filename;
        auto text = Content::Load<TextAsset>("Goose/CSV/" + name);
        ASSERT_TRUE(text) << name;
        EXPECT_GT(level.m_GainMoney, 0) << name;
        EXPECT_TRUE(Content::Load<Picture>("Goose/GooseVignette/" + name + "V")) << name;
        // Emptied for each row, so that the heights gathered below belong to this level's text
        // alone.
        Board().LConfig.clear();
        std::vector<std::string> lines{""};
        for (char c : text->text) if (c == '\n') lines.emplace_back(); else lines.back() += c;
        Board().FillLConfig(lines);
        std::map<int, GooseBoard::Config> at;
        int goal = 0;
        for (auto& config : Board().LConfig) {
            at[config->height] = config;
            if (config->m_BoardPart != Type::Goal) continue;
            goal = config->height;
            int sum = 0, number = 0;
            // The extra "+" makes the last number count as well. "3+1" is read as "3+1+": 3 is
            // added, then 1, which gives 4. A flag without a text comes to 0 and is accepted.
            for (char c : config->m_Arg + "+") {
                if (c >= '0' && c <= '9') number = number * 10 + c - '0';
                if (c == '+') sum += std::exchange(number, 0);
            }
            EXPECT_TRUE(sum == goal || sum == 0) << name;
        }
        ASSERT_GT(goal, 0) << name;
        for (auto& [height, config] : at) {
            if (config->m_BoardPart == Type::Key) {
                for (int h : BoardPartKey::Heights(config->m_Arg)) EXPECT_TRUE(at.contains(h)) << name;
            }
            std::set<int> seen;                            // adders and scissors pass the rod on
            // Follows a rod from part to part until it rests at a height without Add or Cut. An
            // Add of 5 at height 5 with a Cut at 10 would lead back to 5, and the second visit
            // fails the insert.
            for (int h = height; at.contains(h) && (at[h]->m_BoardPart == Type::Add || at[h]->m_BoardPart == Type::Cut);) {
                ASSERT_TRUE(seen.insert(h).second) << name << " goes round at " << h;
                h = at[h]->m_BoardPart == Type::Add ? h + std::stoi(at[h]->m_Arg) : h / 2;
            }
        }
        // Heights that a rod can stand at, when each step may add or take away what the pipe's rods allow
        int given = row->m_PzlConf->Tlbx.ForcedValue, limit = Truncate(row->m_PzlConf->MaxSize);
        EXPECT_GE(limit, given) << name;
        std::set<int> reached;
        std::vector<int> next;
        // Starts from whole rods stacked up to the limit: twos with a limit of 6 give 2, 4 and 6.
        for (int h = given; h <= limit; h += given) next.push_back(h);
        while (!next.empty()) {
            int h = next.back();
            next.pop_back();
            // Heights already seen are dropped and the range ends at 60, so the search comes to an
            // end even though each height leads on to others.
            if (h < 1 || h > 60 || !reached.insert(h).second) continue;
            // An Add or Cut moves the rod on by itself; at other heights a swipe may leave any
            // smaller rod. From each height another rod of the pipe can also be put on top.
            if (at.contains(h) && at[h]->m_BoardPart == Type::Add) next.push_back(h + std::stoi(at[h]->m_Arg));
            else if (at.contains(h) && at[h]->m_BoardPart == Type::Cut) next.push_back(h / 2);
            else for (int less = 1; less < h; ++less) next.push_back(less);            // a swipe
            next.push_back(h + given);
        }
        EXPECT_TRUE(reached.contains(goal)) << name;
    }
}
