/*
 * Changes scenes through ScLoading and checks what is left once the change is over: the active
 * scene, the way the screen lies, and what was called, spoken and saved. The fixture starts in
 * BlockWorld. A test asks ScLoading for a scene and then runs Finish, because the change needs
 * frames to complete; ScLoading::loader stays set while it is under way.
 */
#include "creatures/services/ScLoading.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Camera.h"
#include "shell/ProfileContextManager.h"
#include "support/EngineTest.h"
#include <algorithm>

using namespace Veltrix::Duvorov;

struct FailingInstaller : IInstaller { void InstallBindings(Container&) override { throw std::runtime_error("this room is broken"); } };
DESCRIBE(FailingInstaller, IInstaller) {}

class SceneChangeTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        LoadScene("BlockWorld");
        Engine::Step(30);
    }
    static std::string Where() { return Scenes::Active()->name + (Screen::Width() > Screen::Height() ? " lying" : " upright"); }
    static void Finish()
    {
        // Gives up after 1200 steps, so a change that hangs fails the check below instead of
        // looping for ever.
        for (int i = 0; i < 1200 && ScLoading::loader; ++i) Engine::Step();
        EXPECT_FALSE(ScLoading::loader) << "the curtain stays";
    }
};

TEST_F(SceneChangeTest, TheChildArrivesAndIsNeverLeftBehindTheCurtain)
{
    // In the row with two taps the second request comes 20 steps after the first and is dropped:
    // Writing wins, upright. The last two rows must end in BlockWorld again, and only the failing
    // installer logs an exception.
    struct { const char* what; std::vector<std::string> asked; const char* where; size_t failures; } table[] = {
        {"another scene", {"Writing"}, "Writing upright", 0},
        {"one that lies across", {"ScRunnerMain"}, "ScRunnerMain lying", 0},
        {"a second tap during the change", {"Writing", "ScRunnerMain"}, "Writing upright", 0},
        {"an unknown name", {"Nowhere"}, "BlockWorld upright", 0},
        {"a scene whose installer fails", {"BrokenRoom"}, "BlockWorld upright", 1},
    };
    for (auto& row : table) {
        SCOPED_TRACE(row.what);
        ScLoading::LoadScene("BlockWorld");
        Finish();
        for (auto& scene : row.asked) {
            ScLoading::LoadScene(scene);
            Engine::Step(20);
        }
        Finish();
        EXPECT_EQ(Where(), row.where);
        EXPECT_TRUE(Camera::Main());
        EXPECT_EQ(Take(LogType::Exception).size(), row.failures);
    }
}
TEST_F(SceneChangeTest, WhatASceneLeavesBehindIsCalledOnceInOrder)
{
    std::string called;
    ScLoading::onLevelExit += [&] { called += "a"; };
    ScLoading::onLevelExit += [&] { called += "b"; };
    ScLoading::LoadScene("Writing");
    Finish();
    ScLoading::LoadScene("BlockWorld");
    Finish();
    // The second change adds nothing: handlers run in the order they were added and are then
    // forgotten, otherwise this would read "abab".
    EXPECT_EQ(called, "ab");
}
TEST_F(SceneChangeTest, WhatWasBeingSaidEndsWithItsRoom)
{
    ProfileContextManager::Speech()->PlayDorazoZentence({"7", "PLUS", "3", "10"}, Nimbal::DorazoZentenceToSpeech::Option::WIN);
    Engine::Step(10);
    ScLoading::LoadScene("Writing");
    Finish();
    Engine::Step(200);
    // The change comes 10 steps into the sentence, so its closing clip must not begin in the 200
    // steps after it.
    EXPECT_EQ(std::ranges::count(Sound::TakeBegun(), "Sound/Duvorov/en/WIN/10 WIN"), 0);
}
// The context lives on, and its save file is written while the curtain is down
TEST_F(SceneChangeTest, TheSameChildPlaysOnAndIsSaved)
{
    auto* child = ProfileContextManager::Instance.get();
    ASSERT_TRUE(child);
    child->ProfileStorage->SetString("mark", "here");
    ScLoading::LoadScene("Writing");
    Finish();
    EXPECT_EQ(ProfileContextManager::Instance.get(), child);
    EXPECT_EQ(FindAll<ProfileContextManager>().size(), 1u);
    EXPECT_TRUE(std::filesystem::exists(data / "data/profile_auto.json"));
    EXPECT_TRUE(child->Services().Get<TouchManager>());
}
