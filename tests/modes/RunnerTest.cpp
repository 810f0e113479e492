#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scenes.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/list/BT_ListPuzzle.h"
#include "modes/runner/NewPerso.h"
#include "modes/runner/RunnerItems.h"
#include "modes/runner/RunnerLevelGenerator.h"
#include "modes/runner/RunnerWinAnim.h"
#include "modes/runner/ScRunner.h"
#include "modes/runner/SelectDifficulty.h"
#include "shell/ProfileContextManager.h"
#include "support/EngineTest.h"
#include <gmock/gmock.h>
#include <set>

using namespace Veltrix::Duvorov;
using Core::Menus::Puzzle::BT_ListPuzzle;
using Core::Menus::Puzzle::BT_Tirette;
using LevelState = Core::Progression::LevelStatus::State;
using Curtain = IBT_Tirette::State;

class RunnerTest : public EngineTest {
protected:
    void Enter()
    {
        LoadScene("ScRunnerMain");
        Engine::Step(210);                                 // the list of levels has come down
    }
    static NewPerso& Runner() { return *NewPerso::Instance; }
    static RunnerLevelGenerator& Levels() { return *RunnerLevelGenerator::Instance; }
    static BT_ListPuzzle& List() { return *BT_ListPuzzle::Inst; }
    static BT_Tirette& Tab() { return *BT_Tirette::Instance; }
    static float X() { return Runner().object().Position().x; }
    static bool IsWon() { return RunnerWinAnim::Instance->isPlaying; }
    static void Choose(const std::string& level)
    {
        Levels().StartLevel(level);
        Tab().SetState(Curtain::Up);
    }
    // Presses what the next star asks for, or a wall, if that is more. What lies on the ground needs no key, and whoever falls lands first.
    static void Play()
    {
        auto& perso = Runner();
        using enum NewPerso::State;
        float x = X(), y = perso.object().Position().y, base = perso.m_State == Run ? perso.m_GroundHeight : perso.m_StartingJump_GroundHeight, height = base, next = x + std::clamp(perso.GetFinalSpeed() * 0.9f, 2.5f, 6.0f);
        for (auto* star : FindAll<RN_Stars>()) {
            auto at = star->object().Position();
            if (star->m_IsAlive && at.x > x - 0.3f && at.x < next) { next = at.x; height = at.y; }
        }
        bool isThere = std::fabs(height - y) < 0.3f;
        if (height < perso.m_GroundHeight + 0.5f && !isThere) height = base;
        for (auto& wall : perso.m_Level->m_LWallConf) {
            bool isAbove = std::fabs(wall->m_PosX - x) < 1 && std::fabs(wall->m_PosY - y) < 0.2f;
            if (isAbove && std::fabs(perso.m_GroundHeight - y) < 0.2f) height = y;               // in a gap: go on
            float top = wall->m_PosY + wall->m_Height + 1;
            if (wall->m_PosX > x && wall->m_PosX < x + 1.5f && wall->m_PosY + 0.5f < height && top > std::max(height, perso.m_GroundHeight + 0.1f)) height = top;
        }
        perso.m_Keyboard_NbFinger = perso.m_State == Fall ? 0 : std::clamp(Round(height - base), 0, 10);
    }
    // Until the flag; how often it bumped
    static int Run()
    {
        int bumps = 0;
        bool wasBack = false;
        for (int frame = 0; frame < 60 * 70 && !IsWon(); ++frame) {
            Play();
            Engine::Step();
            bool isBack = Runner().m_State == NewPerso::State::GoBack;
            bumps += isBack && !wasBack;
            wasBack = isBack;
        }
        return bumps;
    }
};

// ---- every level -------------------------------------------------------------------------------------------------
class RunnerLevels : public RunnerTest, public testing::WithParamInterface<int> {};
TEST_P(RunnerLevels, WhoPressesWhatTheStarsAskForCatchesAll)
{
    Enter();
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
            if (wall->m_PosY + wall->m_Height == float(top)) ceiling.insert(wall->m_PosX);
        }
        for (auto& item : level.m_LBonusConf) if (dynamic_cast<RN_StarsConfig*>(item.get())) highest = std::max(highest, item->m_PosY);
        EXPECT_GE(int(floor.size()), width);               // seams stand between the columns
        EXPECT_GE(int(ceiling.size()), width);
        EXPECT_EQ(top, std::max(7, int(highest) + 2));
        EXPECT_GT(level.m_PosFlag.x, 40);
        EXPECT_THAT(level.m_MaxBonus, testing::AllOf(testing::Ge(9), testing::Le(18)));
        EXPECT_NE(level.m_MaxBonus % 4, 0);
        int bumps = Run();
        EXPECT_TRUE(IsWon());
        EXPECT_EQ(bumps, 0);
        EXPECT_EQ(Runner().m_Bonus, level.m_MaxBonus);
    }
}
INSTANTIATE_TEST_SUITE_P(Pages, RunnerLevels, testing::Range(0, 4));
