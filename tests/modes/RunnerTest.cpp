/*
 * Plays the runner mode in the real scenes, from the list of levels to the win animation, and
 * checks progress, curtain, walls, camera and stars. Enter loads the scene, Choose starts a level
 * and raises the curtain, and Run repeats Play and one engine step until the flag is reached. Play
 * looks at the runner, the living stars and the walls, and holds the key for the height it needs.
 * The helpers go through singletons of the loaded scene, so Enter comes before all of them, and
 * the finger held by Hold is remembered in a static that Enter clears.
 */
#include "creatures/animation/SWF_Animation.h"
#include "engine/device/Input.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scenes.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/list/BT_ListPuzzle.h"
#include "hub/purse/BT_Purse.h"
#include "modes/runner/character/NewPerso.h"
#include "modes/runner/RunnerControls.h"
#include "modes/runner/character/RunnerEffects.h"
#include "modes/runner/level/RunnerItems.h"
#include "modes/runner/level/RunnerLevelGenerator.h"
#include "modes/runner/RunnerWinAnim.h"
#include "modes/runner/ScRunner.h"
#include "modes/runner/SelectDifficulty.h"
#include "shell/ProfileContextManager.h"
#include "support/EngineTest.h"
#include "support/Levels.h"
#include <gmock/gmock.h>
#include <set>

using namespace Veltrix::Duvorov;
using Core::Menus::Puzzle::BT_ListPuzzle;
using Core::Menus::Puzzle::BT_Tirette;
using LevelState = Core::Progression::LevelStatus::State;
using Curtain = IBT_Tirette::State;

class RunnerTest : public EngineTest {
protected:
    static void Enter()
    {
        // The static outlives a scene and a test. With an old value left in it, Hold would take
        // the same number for already pressed and do nothing.
        held = 0;
        LoadScene("ScRunnerMain");
        Engine::Step(210);                                 // the list of levels has come down
    }
    static NewPerso& Runner() { return *NewPerso::Instance; }
    static RunnerLevelGenerator& Levels() { return *RunnerLevelGenerator::Instance; }
    static BT_ListPuzzle& List() { return *BT_ListPuzzle::Inst; }
    static BT_Tirette& Tab() { return *BT_Tirette::Instance; }
    static float X() { return Runner().object().Position().x; }
    static bool IsWon() { return RunnerWinAnim::Instance->isPlaying; }
    static LevelState StateOf(const char* level) { return StatusOf(level).m_State; }
    static int StarCode(const char* level) { return StatusOf(level).m_NbrStars; }
    // Starts the level without touching the list, so a test can pick one that no finger has
    // opened.
    static void Choose(const std::string& level)
    {
        Levels().StartLevel(StatusOf(level).m_Filename);
        Tab().SetState(Curtain::Up);
    }

    // Fingers
    static Vector2 OnScreen(const SceneObject& o) { return Camera::Main()->WorldToScreen(o.Position()).XY(); }
    // Keys count from 1 and the array from 0, so the value must be at least 1.
    static Vector2 Key(int value) { return OnScreen(*FindFirst<RN_Keyboard>()->m_ATouche[size_t(value) - 1]); }
    // The finger stays down afterwards; the caller lifts it.
    static void Press(int finger, int value)
    {
        Input::PressFinger(finger, Key(value));
        Engine::Step(6);
    }
    static void Tap(const char* name)
    {
        // Finger 7 is kept apart from the low numbers the tests hold on the keys, so a button can
        // be tapped while a key is down. Hold(7) would use the same finger.
        Input::PressFinger(7, OnScreen(*Find(name)));
        Engine::Step(3);
        Input::LiftFinger(7);
        Engine::Step(3);
    }
    // The finger has the number of its key, and 0 means no finger. The old one is lifted before
    // the new one is pressed, with no frame in between, so the runner never sees two. Time does
    // not pass here; the caller steps the engine.
    static void Hold(int value)
    {
        if (value == held) return;
        if (held) Input::LiftFinger(held);
        if (value) Input::PressFinger(value, Key(value));
        held = value;
    }
    static inline int held = 0;

    // Whether a wall between two places in the level would be met on the way at that height
    static bool IsFree(float fromX, float toX, float low, float high)
    {
        // A wall covers the heights from m_PosY + 0.5 to m_PosY + m_Height + 0.5. One at -1 with
        // height 2 spans -0.5 to 1.5, so it blocks a flight at 1 but not at 2. With low equal to
        // high this tests a single height.
        return std::ranges::none_of(Runner().m_Level->m_LWallConf, [&](auto& wall) {
            return wall->m_PosX > fromX && wall->m_PosX < toX && wall->m_PosY + 0.5f < high && wall->m_PosY + wall->m_Height + 0.5f > low;
        });
    }
    // Presses at once what the next star asks for. Where a wall stands before it, it lands and climbs that first.
    static void Play()
    {
        auto& perso = Runner();
        using enum NewPerso::State;
        if (perso.m_State == Start) return;                // behind the rising curtain
        // The number on the keys counts from the ground the runner took off from. During a jump
        // that is the stored starting height, since the ground below may have changed by then.
        float x = X(), y = perso.object().Position().y, base = perso.m_State == Run ? perso.m_GroundHeight : perso.m_StartingJump_GroundHeight, height = base;
        Vector3 next{1000, 0, 0};
        // Finds the nearest living star, including one up to 0.3 behind, which can still be
        // caught. An x of 1000 stands for none.
        for (auto* star : FindAll<RN_Stars>()) if (auto at = star->object().Position(); star->m_IsAlive && at.x > x - 0.3f && at.x < next.x) next = at;
        // Below 10.5 the difference still rounds to at most 10, the highest number that can be
        // held. The walls after x + 1 are tested at the star's height only.
        if (next.x < 1000 && next.y - base < 10.5f && IsFree(x + 1, next.x, next.y, next.y)) height = next.y;
        else for (auto& wall : perso.m_Level->m_LWallConf) {
            float top = wall->m_PosY + wall->m_Height + 1;
            // Counts a wall that begins within 1.5 ahead and reaches below the planned height, if
            // its top is higher than both that plan and the ground. The plan grows within the
            // loop, so a taller wall replaces a lower one.
            if (wall->m_PosX > x && wall->m_PosX < x + 1.5f && wall->m_PosY + 0.5f < height && top > std::max(height, perso.m_GroundHeight + 0.1f)) height = top;
        }
        // A wall within one cell between the present height and the planned one would be hit on
        // the way up or down, so the present height is kept.
        if (!IsFree(x - 1, x + 1, std::min(y, height), std::max(y, height))) height = y;         // in a gap: go on
        // With a base of 1 and a star at 4 this holds 3; a star at the runner's own height gives 0
        // and lifts the finger.
        Hold(std::clamp(Round(height - base), 0, 10));
    }
    // Until the flag; how often it bumped
    static int Run()
    {
        // Counts the entries into GoBack, not its frames, so one long way back is one bump. After
        // 4200 frames it gives up and returns all the same, so a caller that needs the win checks
        // IsWon itself.
        int bumps = 0;
        bool wasBack = false;
        for (int frame = 0; frame < 60 * 70 && !IsWon(); ++frame) {
            Play();
            Engine::Step();
            bool isBack = Runner().m_State == NewPerso::State::GoBack;
            bumps += isBack && !wasBack;
            wasBack = isBack;
        }
        // Lets go of the last key, or it would still be pressed when the test goes on.
        Hold(0);
        return bumps;
    }
    // Tests the condition before each step, so one that already holds costs no frame. It also
    // returns when the limit runs out.
    template<class F> static void Until(F f) { for (int frame = 0; frame < 60 * 70 && !f(); ++frame) Engine::Step(); }
};

// ---- every level -------------------------------------------------------------------------------------------------
class RunnerLevels : public RunnerTest, public testing::WithParamInterface<int> {};
TEST_P(RunnerLevels, WhoPressesWhatTheStarsAskForCatchesAll)
{
    Enter();
    // The environment can choose the speed for the whole run; without it the difficulty stays as
    // it is.
    if (auto* d = getenv("DIFFICULTY")) SelectDifficulty::m_DifficultyLevel = atoi(d);
    for (auto& entry : List().shownCategories[size_t(GetParam())].m_LOnePuzzle) {
        SCOPED_TRACE(entry->m_Filename);
        Choose(entry->m_Filename);
        auto& level = *Levels().m_Current;
        int width = level.m_TexLevel->Width(), top = level.m_TexLevel->Height() - 1;
        std::set<float> floor, ceiling;
        float highest = 0;
        for (auto& wall : level.m_LWallConf) {
            if (wall->m_PosY == -1) floor.insert(wall->m_PosX);
            // A block in the top row of a picture 10 high stands at 8 with height 1, which gives
            // 9, the value of top. Floor blocks stand at -1 in the same way.
            if (wall->m_PosY + wall->m_Height == float(top)) ceiling.insert(wall->m_PosX);
        }
        for (auto& item : level.m_LBonusConf) if (dynamic_cast<RN_StarsConfig*>(item.get())) highest = std::max(highest, item->m_PosY);
        EXPECT_GE(int(floor.size()), width);               // seams stand between the columns
        EXPECT_GE(int(ceiling.size()), width);
        // The picture is just as high as its stars need: a highest star at 8 asks for a top of 10,
        // while one at 3 still gets 7.
        EXPECT_EQ(top, std::max(7, int(highest) + 2));
        EXPECT_GT(level.m_PosFlag.x, 40);
        EXPECT_THAT(level.m_MaxBonus, testing::AllOf(testing::Ge(9), testing::Le(18)));
        // With a multiple of 4, exactly three quarters could be caught, and that is not yet a win:
        // 9 of 12 would fail by a hair.
        EXPECT_NE(level.m_MaxBonus % 4, 0);
        int bumps = Run();
        EXPECT_TRUE(IsWon());
        EXPECT_EQ(bumps, 0);
        EXPECT_EQ(Runner().m_Bonus, level.m_MaxBonus);
    }
}
// The end of the range is left out, so this plays pages 0 to 3.
INSTANTIATE_TEST_SUITE_P(Pages, RunnerLevels, testing::Range(0, 4));

// ---- with fingers ------------------------------------------------------------------------------------------------
TEST_F(RunnerTest, AWinIsKeptAndOpensTheNextLevels)
{
    Enter();
    EXPECT_EQ(StateOf("RunnerLvlTutoHoldJump"), LevelState::Closed);
    Tap("Level1");
    Run();
    // Each digit holds the stars of one difficulty, from 0 on the left, and 9 means none yet. So
    // this is three stars at difficulty 1.
    EXPECT_EQ(StarCode("RunnerLvl001"), 9399);
    Engine::Step(60 * 9);                                  // the stars are counted, the list comes down
    EXPECT_EQ(Tab().m_State, Curtain::Down);
    EXPECT_NEAR(RunnerWinAnim::Instance->m_Jauge->m_Percent, 100, 0.1f);

    Engine::Reset();
    Enter();
    EXPECT_EQ(StarCode("RunnerLvl001"), 9399);
    EXPECT_EQ(StateOf("RunnerLvlTutoHoldJump"), LevelState::Virgin);
    EXPECT_EQ(StateOf("RunnerLvl002"), LevelState::Virgin);
    EXPECT_EQ(StateOf("RunnerLvlSimple03"), LevelState::Closed);
    Choose("RunnerLvl001");
    // Nobody presses a key here: the runner reaches the flag without a star. That still plays the
    // end, but neither lowers the old result nor opens another level.
    Until(IsWon);
    EXPECT_TRUE(IsWon());
    EXPECT_EQ(Runner().m_Bonus, 0);
    EXPECT_EQ(StarCode("RunnerLvl001"), 9399);
    EXPECT_EQ(StateOf("RunnerLvlSimple03"), LevelState::Closed);
}
TEST_F(RunnerTest, AWinIsKeptWheneverTheAppIsKilled)
{
    for (int frames : {6, 120, 360}) {
        Enter();
        // Each turn wins a different level, so that a result kept by an earlier turn cannot pass
        // for this one.
        auto* level = frames == 6 ? "RunnerLvl001" : frames == 120 ? "RunnerLvlTutoHoldJump" : "RunnerLvl002";
        Choose(level);
        Run();
        Engine::Step(frames);
        Kill();
        Enter();
        EXPECT_EQ(StateOf(level), LevelState::Done) << frames;
        EXPECT_EQ(StarCode(level), 9399) << frames;
    }
}
TEST_F(RunnerTest, FromTheMenuAndBack)
{
    LoadScene("ScIntroPuzzle");
    Engine::Step(60);
    ProfileContextManager::Status()->SetTutorialDone(true);
    ProfileContextManager::Status()->SetHasPlayedPuzzle(true);         // till then its bubble is covered
    // Loaded a second time, so that the menu is built with the two settings just made.
    LoadScene("ScIntroPuzzle");
    Engine::Step(120);
    Tap("Runner");
    Engine::Step(60 * 9);
    ASSERT_TRUE(BT_ListPuzzle::Inst);
    // The runner is played in landscape; the way back has to turn the screen upright again.
    EXPECT_GT(Screen::Width(), Screen::Height());
    Tap("Level1");
    Engine::Step(60 * 8);
    EXPECT_GT(X(), 8);
    Press(1, 1);
    Tap("BT_BackPzl");                                     // with a finger still on the keys
    Engine::Step(60 * 9);
    EXPECT_EQ(Scenes::Active()->name, "ScIntroPuzzle");
    EXPECT_LT(Screen::Width(), Screen::Height());
}
TEST_F(RunnerTest, OfTwoFingersOnTheKeysTheOneThatStaysCounts)
{
    Enter();
    Choose("RunnerLvl001");
    Engine::Step(60 * 5);
    Press(1, 2);
    Press(2, 4);
    // The numbers of two fingers are not added up, which would give 6.
    EXPECT_EQ(Runner().m_NbFinger, 4);
    Input::LiftFinger(2);
    Engine::Step(6);
    EXPECT_EQ(Runner().m_NbFinger, 2);
    Press(2, 7);                                           // there are only five keys yet
    Input::LiftFinger(1);
    Engine::Step(6);
    // Finger 2 is still down on the seventh key, but a key that is not offered yet counts as
    // nothing.
    EXPECT_EQ(Runner().m_NbFinger, 0);
}

TEST_F(RunnerTest, AfterAShortTapTheTowerGoesOnWithItsNumber)
{
    Enter();
    Choose("RunnerLvl001");
    Engine::Step(60 * 5);
    Press(1, 5);
    // The key was down for just six frames; cubes, colour and text must still come from its number
    // 5.
    Input::LiftFinger(1);
    Engine::Step(18);
    auto cubes = FindAll<FakeOneAnimJump>();
    EXPECT_EQ(cubes.size(), 5u);
    for (auto* cube : cubes) EXPECT_EQ(cube->m_Color, SWF_Ball::getColor(5));
    ASSERT_TRUE(FindFirst<SpriteSelecter>());
    EXPECT_EQ(FindFirst<SpriteSelecter>()->m_TMesh->text, "+5");
}

// ---- the curtain ---------------------------------------------------------------------------------------------------
TEST_F(RunnerTest, TheCurtainOnlyInterruptsARun)
{
    Enter();
    Choose("RunnerLvl001");
    Engine::Step(60 * 12);
    float x = X();
    Tab().SetState(Curtain::Down);
    Engine::Step(60 * 3);
    EXPECT_LT(X(), x + 5);                                 // it runs until the curtain is down
    // Measured again once the curtain is down, because the runner may have moved on meanwhile.
    // From here on it must stand exactly still.
    x = X();
    Engine::Pause(true);
    Engine::Pause(false);
    Engine::Step(60);
    EXPECT_EQ(X(), x);                                     // it waits also when the tablet has slept
    List().SetCategorie(2);                                // a look at another page
    Tab().SetState(Curtain::Up);
    Engine::Step(60 * 3);
    // Being beyond the old place shows that the run went on and did not begin anew, although the
    // list showed another page.
    EXPECT_GT(X(), x + 1);
    EXPECT_EQ(Levels().LoadedLevel(), "RunnerLvl001");
}
TEST_F(RunnerTest, AnotherDifficultyBeginsTheLevelAnew)
{
    Enter();
    Choose("RunnerLvl001");
    Engine::Step(60 * 12);
    Tab().SetState(Curtain::Down);
    Engine::Step(60 * 3);
    // The choice itself raises the curtain; the test does not touch the tab again.
    SelectDifficulty::SelectOne(2, "PointerDown");
    Engine::Step(60 * 3);
    EXPECT_EQ(Tab().m_State, Curtain::Up);
    EXPECT_LT(X(), 5);
    Engine::Step(60 * 3);
    EXPECT_EQ(Runner().m_SpeedX, 4);
}
TEST_F(RunnerTest, TabAndCardFindTheirPlacesHoweverTheCurtainIsPulled)
{
    Enter();
    StatusOf("RunnerLvlTutoHoldJump").m_State = LevelState::Virgin;    // from then on there is a card
    SelectDifficulty::m_DifficultyLevel = 3;
    Choose("RunnerLvlDoorstep");
    auto& card = *SousTirette::Instance;
    // The two resting states: with the curtain down the card is out and the tab has moved left,
    // with the curtain up the card is hidden and the tab is back at 0.
    auto isBeside = [&] { return Distance(card.object().LocalPosition(), card.oriPos) < 0.01f && Tab().m_RootTirette->LocalPosition().x < -2; };
    auto isAway = [&] { return Distance(card.object().LocalPosition(), card.hidePos) < 0.01f && std::fabs(Tab().m_RootTirette->LocalPosition().x) < 0.01f; };
    Until([] { return Runner().m_State == NewPerso::State::GoBack; });
    Tab().SetState(Curtain::Down);                         // the wall begins the level anew behind it
    Engine::Step(60 * 3);
    EXPECT_TRUE(isBeside());
    SelectDifficulty::SelectOne(2, "PointerDown");         // so does another difficulty, while it still rises
    Engine::Step(60 * 3);
    EXPECT_TRUE(isAway());
    // Each touch turns the curtain round, and the first two come before it has settled. Starting
    // from up, three touches end with it down.
    for (int wait : {20, 40, 180}) {
        Tab().OnTouchUp();
        Engine::Step(wait);
    }
    EXPECT_TRUE(isBeside());
    // Starting from down, three touches end with it up. The last wait is just 3 frames, so the
    // card is looked at while the curtain still moves.
    for (int wait : {40, 20, 3}) {
        Tab().OnTouchUp();
        Engine::Step(wait);
    }
    EXPECT_NEAR(card.object().LocalPosition().x, card.hidePos.x, 0.01f);           // it had no time to come
    Engine::Step(60 * 3);
    EXPECT_TRUE(isAway());
}
TEST_F(RunnerTest, WithoutAChoiceTheLevelBeginsAnewAfterAWin)
{
    Enter();
    Choose("RunnerLvl001");
    Run();
    Engine::Step(60 * 9);
    ASSERT_EQ(Tab().m_State, Curtain::Down);
    // No level is chosen here, so the one just won has to be set back to its start.
    Tab().SetState(Curtain::Up);
    Engine::Step(60 * 5);
    EXPECT_FALSE(IsWon());
    EXPECT_TRUE(Runner().object().IsActiveInTree());
    EXPECT_LT(X(), 12);
    EXPECT_EQ(Levels().LoadedLevel(), "RunnerLvl001");
}
TEST_F(RunnerTest, ARowThatIsCompletePaysAlsoAfterALookAtAnotherPage)
{
    Enter();
    // With these two already done, winning the first level completes the row.
    for (auto* other : {"RunnerLvlTutoHoldJump", "RunnerLvl002"}) StatusOf(other).m_State = LevelState::Done;
    Choose("RunnerLvl001");
    List().SetCategorie(2);
    // Adds the coins still flying to those in the purse, so the sum does not depend on how far
    // they have got.
    auto coins = [] { auto& purse = *Core::Menus::Puzzle::BT_Purse::Instance; return purse.Coins() + purse.OnTheWay(); };
    int before = 0;
    while (!IsWon()) {
        // Read before every step, so after the loop it holds the sum from just before the winning
        // frame. That is why Run is not used here.
        before = coins();
        Play();
        Engine::Step();
    }
    Engine::Step(60 * 20);
    EXPECT_EQ(List().m_CurrentCategorie, 0);
    EXPECT_EQ(coins(), before + 2);
}
// Who runs again before the list has come down catches some before those of the last win have popped
TEST_F(RunnerTest, ACoinThatIsCaughtIsNoneOfThoseStillToCome)
{
    Enter();
    Choose("RunnerLvl001");
    // Two coins are now announced. The one caught on the run must raise the purse to 1 and leave
    // these two still to come.
    Core::Menus::Puzzle::BT_Purse::Expect(2);
    auto& purse = *Core::Menus::Puzzle::BT_Purse::Instance;
    Until([&] { return purse.Coins() > 0; });
    EXPECT_EQ(purse.Coins(), 1);
    EXPECT_EQ(purse.OnTheWay(), 2);
}
TEST_F(RunnerTest, ALevelThatHasLeftTheGameGivesWayToTheFirstOpenOne)
{
    Enter();
    ProfileContextManager::Status()->SetLastRunnerPlayed("Gone");
    LoadScene("ScRunnerMain");
    Engine::Step(210);
    EXPECT_EQ(Levels().LoadedLevel(), "RunnerLvl001");
    // The stored name is replaced as well, so the next start no longer looks for the missing
    // level.
    EXPECT_EQ(ProfileContextManager::Status()->LastRunnerPlayed(), "RunnerLvl001");
}

// ---- walls ------------------------------------------------------------------------------------------------------------
TEST_F(RunnerTest, AWallSendsTheRunnerBackUntilANumberLiftsIt)
{
    Enter();
    Choose("RunnerLvlDoorstep");
    Until([] { return Runner().m_State == NewPerso::State::GoBack; });
    float wall = X(), back = wall;
    // Keeps the leftmost place of several tries, as the runner turns and comes again within these
    // frames.
    for (int frame = 0; frame < 60 * 3; ++frame) { Engine::Step(); back = std::min(back, X()); }
    EXPECT_NEAR(back, wall - 3, 0.2f);
    Press(1, 1);
    Engine::Step(60 * 3);
    EXPECT_GT(X(), wall + 1);
}
// At each speed it stays on its ground until the child lifts it, and then meets the star that wears the number
TEST_F(RunnerTest, NobodyIsLiftedOntoAWallByABump)
{
    Enter();
    // Difficulty 3 is left out, because there a wall begins the level anew instead of sending the
    // runner back.
    for (int difficulty : {0, 1, 2}) {
        SCOPED_TRACE(difficulty);
        SelectDifficulty::m_DifficultyLevel = difficulty;
        Choose("RunnerLvlDoorstep");
        Until([] { return Runner().m_State == NewPerso::State::GoBack; });
        float highest = 0;
        for (int frame = 0; frame < 60 * 8; ++frame) {
            Engine::Step();
            highest = std::max(highest, Runner().object().Position().y);
        }
        // The ground lies at 1: a floor block at -1 with height 1, plus 1, as in Play. Only 0.05
        // is allowed above it.
        EXPECT_LT(highest, 1.05f);
        EXPECT_EQ(Runner().m_Bonus, 0);
        Tab().SetState(Curtain::Down);
        Engine::Step(60 * 3);
    }
}
TEST_F(RunnerTest, AtTheTopDifficultyAWallBeginsOneNewRun)
{
    Enter();
    SelectDifficulty::m_DifficultyLevel = 3;
    Choose("RunnerLvlDoorstep");
    int runs = 0;
    Until([] { return Runner().m_State == NewPerso::State::GoBack; });
    Ref<SceneObject> level = Levels().m_Root;
    for (int frame = 0; frame < 60 * 3; ++frame) {
        Engine::Step();
        // The new run does not start at once; shortly after the bump the old level must still
        // stand.
        if (frame == 20) { EXPECT_EQ(Levels().m_Root, level); }
        // A new run is known by its new root object. Remembering that root lets a second restart
        // be counted too.
        if (!(Levels().m_Root == level)) { ++runs; level = Levels().m_Root; }
    }
    EXPECT_EQ(runs, 1);
    EXPECT_LT(X(), 8);
}
TEST_F(RunnerTest, WhoShowsTheNumberWithFingersCanHoldTheBoosterToo)
{
    Enter();
    Choose("RunnerLvl001");
    Until([] { return Runner().m_State == NewPerso::State::Run; });
    Runner().m_InputStyle = NewPerso::InputStyle::MultiTouch;
    for (int finger : {1, 2, 3}) Input::PressFinger(finger, {float(finger) * 60, 400});
    Engine::Step(10);
    float fastest = 0;
    for (int frame = 0; frame < 40; ++frame) {
        if (frame == 5) Input::PressFinger(4, OnScreen(*Find("Boost")));
        if (frame == 25) Input::LiftFinger(4);
        Engine::Step();
        fastest = std::max(fastest, RunnerBooster::Instance->m_Coeff);
        // Checked in every frame, also those in which the fourth finger comes and goes: on the
        // booster it must not make the number 4.
        EXPECT_EQ(Runner().m_NbFinger, 3) << frame;
    }
    EXPECT_GT(fastest, 1);
}

// ---- what is seen ---------------------------------------------------------------------------------------------------------
TEST_F(RunnerTest, FireworksBurstOverTheFlagBeforeItDims)
{
    struct { int width, height; } screens[] = {{1366, 1024}, {1067, 480}};
    for (auto& s : screens) {
        Screen::Resize(s.width, s.height);
        Enter();
        Choose("RunnerLvl002");
        // Hold uses the number of the key as its finger, so 9 stays free for the palm only while
        // no star asks for a 9.
        Input::PressFinger(9, {float(s.width) * 0.6f, float(s.height) * 0.6f});        // a palm rests there all the time
        EXPECT_EQ(Run(), 0);
        Input::LiftFinger(9);
        EXPECT_EQ(Runner().m_Bonus, Runner().GetMaxBonus());
        Engine::Step(20);
        auto* fireworks = Find("Fireworks(Clone)");
        ASSERT_TRUE(fireworks);
        auto at = Camera::Main()->WorldToView(fireworks->Position());
        EXPECT_TRUE(at.x > 0.4f && at.x < 0.97f && at.y > 0.4f && at.y < 0.9f) << at.x << " " << at.y;
        // Find also returns objects that are switched off, so the dimming can be looked at before
        // it begins.
        EXPECT_FALSE(Find("Dim")->IsActive());
        Engine::Step(90);
        EXPECT_TRUE(Find("Dim")->IsActive());
    }
}
TEST_F(RunnerTest, HighStarsPassBelowCounterAndButtons)
{
    struct { int width, height; } screens[] = {{1366, 1024}, {1067, 480}};
    for (auto& s : screens) for (auto* level : {"RunnerLvl003", "RunnerLvlSails", "RunnerLvlLighthouse"}) {
        SCOPED_TRACE(level + std::to_string(s.width));
        Screen::Resize(s.width, s.height);
        Enter();
        Choose(level);
        float highest = 0;
        for (int frame = 0; frame < 60 * 60 && !IsWon(); ++frame) {
            Play();
            Engine::Step();
            for (auto* star : FindAll<RN_Stars>()) {
                // Adds 0.6 to reach from the star's middle to its upper tip, the part that would
                // touch the counter first.
                auto tip = Camera::Main()->WorldToView(star->object().Position() + Vector3{0, 0.6f, 0});
                if (star->m_IsAlive && tip.x > 0 && tip.x < 0.95f) highest = std::max(highest, tip.y);
            }
        }
        EXPECT_LT(highest, 0.92f);
    }
}
TEST_F(RunnerTest, StreaksOfSpeedBeginBesideTheViewHoweverHighTheLevel)
{
    Enter();
    for (auto* level : {"RunnerLvl001", "RunnerLvlTen"}) {
        Choose(level);
        Engine::Step(60);
        // The right edge of the view is at 1, so the streaks start just outside it, at every
        // height of the camera.
        EXPECT_NEAR(Camera::Main()->WorldToView(FindFirst<RN_ParticlesCam>()->m_ParticleVitesseFront->object().Position()).x, 1.04f, 0.01f) << level;
    }
}
TEST_F(RunnerTest, TheLineLeadsToStarsAhead)
{
    Enter();
    Choose("RunnerLvlDoorstep");
    auto* line = Runner().object().Get<LineRenderer>();
    float least = 1, most = 0;
    Until([&] {
        Play();
        // The comma keeps both updates under the if, so frames without a line do not count.
        if (line->IsActive()) least = std::min(least, line->to.x - X()), most = std::max(most, line->to.x - X());
        return IsWon();
    });
    EXPECT_GT(least, -0.1f);
    // Fails too if the line was never shown, as most would then still be 0.
    EXPECT_GT(most, 3);
}
TEST_F(RunnerTest, TheBackdropAnswersAFinger)
{
    Enter();
    Choose("RunnerLvl001");
    auto* piece = FindFirst<TouchTrigger>();
    ASSERT_TRUE(piece);
    auto seen = [&] { return Camera::Main()->WorldToView(piece->object().Position()).x; };
    // Waits until the piece is well inside the view and at rest, so it is still there to be
    // touched two frames later and any stir comes from the finger.
    Until([&] { Play(); return seen() > 0.4f && seen() < 0.8f && piece->object().Get<Animator>()->IsIn("Stay"); });
    Hold(0);
    Engine::Step(2);
    Input::PressFinger(8, OnScreen(piece->object()));
    Engine::Step(5);
    Input::LiftFinger(8);
    EXPECT_TRUE(piece->object().Get<Animator>()->IsIn("Stir"));
}

// ---- no jerks -----------------------------------------------------------------------------------------------------------
TEST_F(RunnerTest, TheWorldPassesEvenly)
{
    Enter();
    Choose("RunnerLvl001");
    Engine::Step(60 * 6);
    auto& camera = Camera::Main()->object();
    float last = camera.Position().x, least = 1, most = 0;
    for (int frame = 0; frame < 60; ++frame) {
        Engine::Step();
        // The exchange returns the place of the frame before and stores the new one, so this is
        // the way of a single frame.
        float step = camera.Position().x - std::exchange(last, camera.Position().x);
        least = std::min(least, step);
        most = std::max(most, step);
    }
    EXPECT_GT(least, 0.03f);
    EXPECT_LT(most - least, 0.002f);
}

// ---- stars ----------------------------------------------------------------------------------------------------------------
TEST_F(RunnerTest, StarsOfAllDifficultiesFitInOneNumber)
{
    // The digits belong to difficulties 0 to 3 from left to right: setting 2 stars at difficulty 1
    // in an empty code gives 9299. Codes such as 0, 77, -123 and 4567 are not valid and count as
    // 9999 before the digit is set.
    struct Case { int code, difficulty, stars, then; } cases[] = {{0, 1, 2, 9299}, {9299, 0, 3, 3299}, {3299, 3, 1, 3291}, {77, 2, 1, 9919}, {-123, 0, 1, 1999}, {4567, 3, 2, 9992}};
    for (auto& c : cases) {
        int code = NewPerso::SetNbrStarToStarCode(c.code, c.difficulty, c.stars);
        EXPECT_EQ(code, c.then);
        EXPECT_EQ(NewPerso::GetNbrStarFromStarCode(code, c.difficulty), c.stars);
    }
    EXPECT_EQ(NewPerso::GetNbrStarFromStarCode(3299, 2), 0);
    // A difficulty without a digit gives 0 stars, just like a digit of 9.
    EXPECT_EQ(NewPerso::GetNbrStarFromStarCode(3299, 9), 0);
}
TEST_F(RunnerTest, MoreThanThreeQuartersOfTheStarsWin)
{
    Enter();
    // Exactly 75 percent gives nothing, 85 gives one star, 90 gives two and all give three. A
    // level without stars counts as fully caught, so 0 of 0 gives three.
    struct Case { int caught, of, stars; } cases[] = {{3, 4, 0}, {17, 20, 1}, {18, 20, 2}, {4, 4, 3}, {0, 0, 3}};
    for (auto& c : cases) {
        Runner().m_Level->m_MaxBonus = c.of;
        Runner().m_Bonus = c.caught;
        EXPECT_EQ(Runner().GetNbStarWin(), c.stars) << c.caught << " of " << c.of;
    }
}
