/*
 * Checks what reaches a statistics service when levels, menu pages and playing time are reported.
 * A recorder is added to the shared service at set-up and turns each metric into a line of text;
 * taking the lines empties it, so a later look sees only what is new. Time is made to pass by
 * stepping the engine, 60 steps to the second.
 */
#include "framework/persistence/DataStorage.h"
#include "shell/AnalyticsManager.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;
using Analytics::AnalyticsManager;

struct Recorder : Analytics::IStatisticService {
    std::string told;
    void Init() override {}
    void NotifyGamePlay() override {}
    void NotifyGameQuit() override {}
    void NotifyCustomMetric(const std::string& name, const std::string& category) override { told += category + " " + name + "\n"; }
    void NotifyCustomMetricValue(const std::string& name, const std::string& category, float value) override { told += category + " " + name + " " + ToText(double(value), "0") + "\n"; }
    void NotifyBuyEvent(const std::string&, int, const std::string&) override {}
};
class AnalyticsTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        Analytics::GamingStatsMgr::GetInstance().service->AddStatisticsService(recorder);
    }
    std::string Told() { return std::exchange(recorder->told, ""); }
    std::shared_ptr<Recorder> recorder = std::make_shared<Recorder>();
    std::shared_ptr<App::AppInfoManager> app = std::make_shared<App::AppInfoManager>(std::make_shared<Nimbal::Persistence::MemoryDataStorage>());
    AnalyticsManager reports{app};
};

TEST_F(AnalyticsTest, LevelsAreTimedWithoutTheirPauses)
{
    // No level is open yet, so this win must leave no line.
    reports.WinCurrentLevel();
    reports.EnterALevel("Puzzle", "1", "owl", 4, 2);
    Engine::Step(120);
    reports.Pause();
    Engine::Step(300);
    reports.UnPause();
    Engine::Step(60);
    // Entering fox while owl is still open ends owl as failed. Its time is (120 + 60) / 60 = 3
    // seconds; the 300 paused steps don't count.
    reports.EnterALevel("Puzzle", "1", "fox", 5, 2);
    reports.WinCurrentLevel();
    // The level is already won, so a second win adds nothing.
    reports.WinCurrentLevel();
    EXPECT_EQ(Told(), "ProgressionStart Puzzle:1:owl\nProgressionFail Puzzle:1:owl 3\nProgressionStart Puzzle:1:fox\nProgressionComplete Puzzle:1:fox 0\n");
}
TEST_F(AnalyticsTest, APageIsNewOnce)
{
    for (int i = 0; i < 2; ++i) {
        reports.EnterMenuPage("Shop", true);
        reports.LeaveMenuPage();
    }
    auto told = SplitLines(Told());
    for (size_t i = 0; i < told.size(); ++i) EXPECT_EQ(told[i].starts_with("Design FirstEntry:"), i < 2) << told[i];      // entered and left
    EXPECT_EQ(told.size(), 4u);
    // With this set, even a page not entered before gets no mark of a first entry.
    app->SetHasOpenScenePuzzle(true);
    EXPECT_EQ(reports.FirstEntryFlag("Other", true), "");
}
TEST_F(AnalyticsTest, AMinuteOfUseIsASession)
{
    auto storage = std::make_shared<Nimbal::Persistence::MemoryDataStorage>();
    App::AppInfoManager counting(storage);
    auto sessions = [&] { return storage->IFullDataStorage::Get<App::AppInfoManager::AppInfo>("AppInfos")->playSessionCount; };
    for (int second = 0; second < 130; ++second) {
        Engine::Step(60);
        counting.Tick();
        // Starts the minute again at second 30: the first session is full at about second 90, and
        // another would need until about 150, after the end of the loop.
        if (second == 30) counting.UnPause();
        EXPECT_TRUE(second != 85 || sessions() == 0);       // the minute began anew
    }
    EXPECT_EQ(sessions(), 1);
}
