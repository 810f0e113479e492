/*
 * Follows the film's screen from its opening to the scene after it. Open brings the scene up and
 * returns before the film begins, so that a test can still change the settings; Settle then steps
 * frames until loader and transition are gone. The loops have a frame limit, so a film that hangs
 * fails a check instead of stopping the run.
 */
#include "creatures/services/ScLoading.h"
#include "engine/device/Input.h"
#include "engine/drawing/Screen.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/screens/SceneTransitioner.h"
#include "family/video/VideoScreenViewController.h"
#include "support/EngineTest.h"

using namespace Tamboro::Family;
using namespace Tamboro::Family::Video;
using Veltrix::Duvorov::ScLoading;

struct FamilyVideoTest : EngineTest {
    static TamboroFamilyManager& Family() { return *TamboroFamilyManager::Instance; }
    static const std::string& Where() { return Scenes::Active()->name; }
    static void Settle()
    {
        // The first frames give a loader time to appear; without them the loop could end before
        // the change of scene has begun.
        Engine::Step(5);
        for (int i = 0; i < 1200 && (ScLoading::loader || FindFirst<SceneTransitioner>()); ++i) Engine::Step();
        Engine::Step(5);
    }
    // The film's screen, as it is about to begin
    static VideoScreenViewController& Open()
    {
        LoadScene("TamboroFamilyIntro");
        Settle();
        Detach(Family().GoToVideo());
        for (int i = 0; i < 600 && Where() != "TamboroFamilyVideo"; ++i) Engine::Step();
        return *FindFirst<VideoScreenViewController>();
    }
    static void Press(int fingers)
    {
        for (int f = 0; f < fingers; ++f) Input::PressFinger(f, {float(100 + 90 * f), 300});
        Engine::Step(3);
        for (int f = 0; f < fingers; ++f) Input::LiftFinger(f);
        Engine::Step(3);
    }
};

TEST_F(FamilyVideoTest, TheShapeNearestToTheScreenIsChosen)
{
    VideoSettings film;
    film.settings = {{"none", "", "", 0, 0, {}}, {"3:4", "all", "", 720, 960, {{"fr", "french"}}}, {"9:16", "", "", 720, 1280, {}}};
    // What counts is the distance to width divided by height, here 0.75 and 0.5625: 0.7 is 0.05
    // from the first and 0.1375 from the second. Wide screens aren't turned over, or 2.2 would
    // become 0.45 and get 9:16. A setting of 0 by 0 counts as 0, the nearest to 0.1.
    for (auto& [ratio, name] : std::initializer_list<std::pair<float, const char*>>{{0.75f, "3:4"}, {0.7f, "3:4"}, {0.45f, "9:16"}, {4 / 3.f, "3:4"}, {2.2f, "3:4"}, {0.1f, "none"}})
        EXPECT_EQ(film.GetClosestVideoSettingToRatio(ratio).name, name) << ratio;
    EXPECT_EQ(film.settings[1].GetURLForLanguageCode("fr"), "french");
    // Capitals matter in the code, so FR gets the general address.
    EXPECT_EQ(film.settings[1].GetURLForLanguageCode("FR"), "all");
}
TEST_F(FamilyVideoTest, HoweverItEndsTheWayLeadsBack)
{
    for (std::string end : {"plays out", "is skipped", "can't be read", "is missing"}) {
        SCOPED_TRACE(end);
        auto& screen = Open();
        auto& view = *screen.Screen();
        for (auto& film : screen.productVideoSettings.settings) {
            // The path of a sound in the film's place leads to one logged exception, an empty path
            // to none.
            if (end == "can't be read") film.embeddedVideoPath = "Sound/LOAD_appear";
            if (end == "is missing") film.embeddedVideoPath = "";
        }
        // The Ref turns false once the player is destroyed, which ends the loop below and is
        // checked at the end.
        Ref<VideoPlayer> player = view.videoPlayer;
        if (end == "plays out") for (int i = 0; i < 60 * 40 && player; ++i) Engine::Step();
        if (end == "is skipped") {
            auto* skip = Find("Skip");
            Settle();
            Engine::Step(60);
            Press(3);
            // Three or four fingers must not bring up the button; five do.
            Press(4);
            EXPECT_FALSE(skip->IsActiveInTree());
            Press(5);
            ASSERT_TRUE(skip->IsActiveInTree());
            skip->Get<Button>()->Click();
        }
        for (int i = 0; i < 600 && Where() == "TamboroFamilyVideo"; ++i) Engine::Step();
        EXPECT_EQ(Where(), "TamboroFamilyGameMenu");
        EXPECT_FALSE(player);
        EXPECT_EQ(Take(LogType::Exception).size(), end == "can't be read" ? 1u : 0u);
        TearDown();
        SetUp();
    }
}
TEST_F(FamilyVideoTest, AfterARestItGoesOnAndNobodyIsAskedWhoPlays)
{
    auto& screen = Open();
    // Two profiles give something to choose between. The single scene checked below shows that no
    // choice was laid over the film.
    for (auto* name : {"Mia", "Emil"}) Family().ProfileManager->Add(std::make_shared<Tamboro::Profiles::Profile>(name, name));
    Settle();
    Engine::Step(60);
    Engine::Pause(true);
    Engine::Pause(false);
    Engine::Step(120);
    EXPECT_EQ(Scenes::All().size(), 1u);
    EXPECT_TRUE(screen.Screen()->videoPlayer->IsPlaying());
}
TEST_F(FamilyVideoTest, SubtitlesComeInTheParentsLanguageAndOfflineNone)
{
    for (bool online : {true, false}) {
        auto& screen = Open();
        screen.productVideoSettings.httpLiveStreamingLink = "https://example.com/film.m3u8";
        Localization::StringTables::SelectLocale("de");
        // The provider calls the lambda later, so online is captured by value.
        Family().InternetReachabilityProvider = std::make_shared<Service::InternetReachabilityProvider>([=] { return online; });
        Settle();
        Engine::Step(30);
        EXPECT_TRUE(screen.Screen()->videoPlayer->IsPlaying());
        EXPECT_EQ(Find("Words")->IsActiveInTree(), online);
        if (online) { EXPECT_EQ(Find("Words")->Get<TextWidget>()->text, "example subtitle line 1"); }
        TearDown();
        SetUp();
    }
}
