/*
 * Checks how the games are left for another scene: what the old scene stores while it is destroyed
 * still reaches the profile file, requests that cross each other end at the login, and a failed
 * load leaves the profile context in place. Each test starts from a settled scene, asks GameExit
 * for a load, steps the engine by hand and then looks at the returned handle and the active scene.
 */
#include "creatures/services/GameExit.h"
#include "creatures/services/ScLoading.h"
#include "shell/ProfileContextManager.h"
#include "support/EngineTest.h"
#include <algorithm>

using namespace Veltrix::Duvorov;

class GameExitTest : public EngineTest {
protected:
    static void Begin(const char* scene)
    {
        LoadScene(scene);
        Engine::Step(60);
    }
    std::string Save() { return Files::ReadText(data / "data/profile_auto.json"); }
};
struct SavesAsItGoes : Component { void Destroyed() override { ProfileContextManager::Status()->SetCoins(42); } };

TEST_F(GameExitTest, WhatTheOldSceneStoresAtItsEndReachesTheFile)
{
    Begin("EmptyWorld");
    (new SceneObject("Purse"))->Add<SavesAsItGoes>();
    bool saved = false;
    // The profile context has to exist when this event is raised, though it is gone once the load
    // is done.
    ScLoading::onLevelExit += [&] { saved = bool(ProfileContextManager::Instance); };
    auto done = GameExit::Load("ScLoginAccess");
    Engine::Step(3);
    EXPECT_TRUE(done.Done());
    EXPECT_TRUE(saved);
    EXPECT_EQ(Scenes::Active()->name, "ScLoginAccess");
    EXPECT_FALSE(ProfileContextManager::Instance);
    EXPECT_NE(Save().find("\"m_money\":42"), std::string::npos);
}
// A game that was just opening must not come after the login, nor lie across it
TEST_F(GameExitTest, AGameThatWasOpeningComesBeforeTheLogin)
{
    Begin("EmptyWorld");
    ScLoading::LoadScene("ScRunnerMain");
    Engine::Step(2);
    auto first = GameExit::Load("ScLoginAccess"), second = GameExit::Load("ScLoginAccess");
    ScLoading::LoadScene("EmptyWorld");
    // Bounded at 1200 frames, so a load that hangs fails the test instead of blocking it.
    for (int i = 0; i < 1200 && !second.Done(); ++i) Engine::Step(1);
    EXPECT_TRUE(first.Done() && second.Done());
    Engine::Step(300);
    EXPECT_EQ(Scenes::Active()->name, "ScLoginAccess");
    EXPECT_TRUE(std::ranges::count(ScLoading::ORIENTATIONS_PORTRAITS, Screen::Turned()));
    ScLoading::LoadScene("EmptyWorld");
    EXPECT_TRUE(ScLoading::loader) << "the games are open again";
}
TEST_F(GameExitTest, ASceneThatIsMissingLeavesTheChildWhereItIs)
{
    Begin("EmptyWorld");
    auto done = GameExit::Load("Nowhere");
    done.state->watched = true;
    Engine::Step(3);
    EXPECT_TRUE(done.Failed());
    EXPECT_TRUE(ProfileContextManager::Instance);
    EXPECT_FALSE(ScLoading::isLeft);
}
