/*
 * Plays the apps hub with pretended touches, keys and platforms, and checks which scene or address
 * each gesture leads to. Most tests begin with Open, which runs the intro and goes to the hub;
 * from then on addresses handed to the device collect in opened until Answer takes them. A gesture
 * is followed by engine steps, and Settle steps until loaders and transitions are gone. An item is
 * turned to the middle first, and then the middle is tapped.
 */
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/dialogs/ParentsGateDialog.h"
#include "family/hub/apps/TamboroFamilyAppsHub.h"
#include "family/screens/SceneTransitioner.h"
#include "creatures/services/ScLoading.h"
#include "support/EngineTest.h"

using namespace Tamboro::Family;
using namespace Tamboro::Family::Hub;

// com.example.music counts as installed whatever the base answers, and other packages keep the
// base's answer. So item_1 starts its app while item_2 goes to the store.
struct TheseApps : InstalledApps {
    bool Has(std::string_view package) override { return package == "com.example.music" || InstalledApps::Has(package); }
};
// The planet with an island for each app
struct AppsHubTest : EngineTest {
    std::vector<std::string> opened;
    Slot listening;
    static TamboroFamilyManager& Family() { return *TamboroFamilyManager::Instance; }
    // The five steps at the start let a load that was just asked for put up its loader or
    // transition; without them the loop could end at once. It gives up after 1200 steps without
    // failing, so the caller checks the scene.
    static void Settle()
    {
        Engine::Step(5);
        for (int i = 0; i < 1200 && (Veltrix::Duvorov::ScLoading::loader || FindFirst<SceneTransitioner>()); ++i) Engine::Step();
        Engine::Step(60);
    }
    void Open(Platform kind = Platform::Android)
    {
        Screen::Resize(1024, 768);
        TheBridges().apps = std::make_shared<TheseApps>();
        listening = Device::AddressOpened() += [this](const std::string& address) { opened.push_back(address); };
        LoadScene("TamboroFamilyIntro");
        Settle();
        Device::Pretend(kind);
        Detach(Family().GoToAppsHubMenu());
        Settle();
        ASSERT_EQ(Scenes::Active()->name, "TamboroFamilyAppsHub");
    }
    static void Tap(Vector2 at, int finger = 0)
    {
        Input::PressFinger(finger, at);
        Engine::Step(3);
        Input::LiftFinger(finger);
        Engine::Step(3);
    }
    static Vector2 Middle() { return {float(Screen::Width()) / 2, float(Screen::Height()) / 2}; }
    static SceneObject* Closest() { return FindFirst<SnappingCarousel>()->ClosestItem(); }
    // The carousel gets 120 steps to come to rest, and a test that taps the middle relies on the
    // item being there.
    static void Turn(const char* to)
    {
        Find(to)->Get<Button>()->Click();
        Engine::Step(120);
        ASSERT_EQ(Closest(), Find(to));
    }
    static ParentsGateDialog* Gate()
    {
        Engine::Step(40);
        return FindFirst<ParentsGateDialog>();
    }
    // Takes the first address and drops the rest, so the next call sees what came after this one.
    // An empty text means nothing was opened.
    std::string Answer() { return opened.empty() ? "" : std::exchange(opened, {}).front(); }
};

TEST_F(AppsHubTest, LeadsToEachApp)
{
    Open();
    const std::string referrer = "referrerApp=com.veltrix.duvorov&referrerProfile=";
    auto& child = Family().ProfileManager;
    // The id holds an ampersand, which would split the query if it were not escaped: a&b must
    // arrive as a%26b.
    child->Add(std::make_shared<Tamboro::Profiles::Profile>("a&b", "Mia"));
    child->SetCurrent(child->Get("a&b"));

    Turn("item_1");                                        // installed: once more for each tap, and no gate
    Tap(Middle());
    EXPECT_EQ(Answer(), "com.example.music://?" + referrer + "a%26b");
    Family().isTestersOverlayShown = true;
    Tap(Middle());
    EXPECT_EQ(Answer(), "com.example.music://?" + referrer + "a%26b&QA=true");
    EXPECT_FALSE(Gate());

    Turn("item_2");                                        // not here: a child closes the gate, a parent passes it
    Tap(Middle());
    Tap(Middle());
    ASSERT_TRUE(Gate());
    EXPECT_EQ(FindAll<ParentsGateDialog>().size(), 1u);
    Tap({Middle().x, 20});                                 // beside it
    EXPECT_FALSE(Gate());
    EXPECT_EQ(Answer(), "");
    Tap(Middle());
    ASSERT_TRUE(Gate());
    Input::Type("1985");
    Engine::Step(60);
    EXPECT_EQ(Answer(), "https://play.google.com/store/apps/details?id=com.example.garden");

    Turn("item_0");                                        // this one: back into the game, which stands upright
    Tap(Middle());
    Tap(Middle());
    Settle();
    EXPECT_EQ(Scenes::Active()->name, "ScIntroMarket");
    EXPECT_EQ(Screen::Turned(), Orientation::Portrait);
    EXPECT_EQ(Answer(), "");
}
TEST_F(AppsHubTest, LinksNameWhereTheyLead)
{
    Open();
    // The link begins with the package on Android and with the first name on iOS, then come the
    // path and one slash: "level" and "level/" both end as level/. A deep link of its own replaces
    // all of that. On Linux nothing opens. No child is added here, and no referrerProfile follows.
    struct { Platform kind; const char *path, *deepLink, *opens; } cases[] = {
        {Platform::Android, "", "", "com.example.one://?referrerApp=com.veltrix.duvorov"},
        {Platform::Android, "level", "", "com.example.one://level/?referrerApp=com.veltrix.duvorov"},
        {Platform::Ios, "level/", "", "one.ios://level/?referrerApp=com.veltrix.duvorov"},
        {Platform::Ios, "level", "one://start", "one://start?referrerApp=com.veltrix.duvorov"},
        {Platform::Linux, "", "", ""}};
    for (auto& c : cases) {
        Device::Pretend(c.kind);
        AppItem app{"one.ios", "com.example.one", "17", c.path, c.deepLink};
        TamboroFamilyManagerAppSwitchExtension::TaskSwitchToApp(Family(), app.DeepLink(), app.path);
        EXPECT_EQ(Answer(), c.opens);
    }
    Device::Pretend(Platform::Ios);
    TamboroFamilyManagerAppSwitchExtension::OpenStorePage({"one.ios", "com.example.one", "17", "", ""});
    EXPECT_EQ(Answer(), "itms-apps://apps.apple.com/app/id17");
}
// Island and finger go the same way, whatever the screen; let go, one of them rests in the middle
TEST_F(AppsHubTest, IslandsKeepUpWithTheFinger)
{
    Open();
    for (Vector2 size : {Vector2{1024, 768}, {1600, 720}, {768, 1024}}) {
        SCOPED_TRACE(testing::PrintToString(size));
        Screen::Resize(int(size.x), int(size.y));
        Turn("item_1");
        auto ground = [] { return Camera::Main()->WorldToScreen(Find("Music")->Child("Land")->Position()).XY(); };
        Input::PressFinger(0, Middle());
        Engine::Step(3);
        // Twenty moves cover a fifth of the width together: at 1024 the island must follow 204.8
        // pixels, give or take 10.24.
        float before = ground().x, way = size.x / 5;
        for (int i = 1; i <= 20; ++i) {
            Input::MoveFinger(0, Middle() - Vector2{way * float(i) / 20, 0});
            Engine::Step(2);
        }
        EXPECT_NEAR(ground().x, before - way, way * 0.05f);
        Engine::Step(30);                                  // a finger that rests throws nothing
        Input::LiftFinger(0);
        Engine::Step(120);
        EXPECT_EQ(Closest(), Find("item_1"));
        EXPECT_NEAR(ground().x, size.x / 2, 2);
    }
}
TEST_F(AppsHubTest, ATapStopsAnIslandThatFliesPast)
{
    Open();
    Turn("item_1");
    Input::PressFinger(0, Middle());
    // 360 pixels in six steps throw the carousel, and it is still moving when the tap comes two
    // steps after the finger lifts. That tap may stop it but must not count as a choice.
    for (int i = 1; i <= 6; ++i) {
        Input::MoveFinger(0, Middle() - Vector2{60.f * float(i), 0});
        Engine::Step();
    }
    Input::LiftFinger(0);
    Engine::Step(2);
    Tap(Middle());
    EXPECT_FALSE(Gate());
    EXPECT_EQ(Scenes::Active()->name, "TamboroFamilyAppsHub");
    EXPECT_EQ(Answer(), "");
}
TEST_F(AppsHubTest, AHandOnTheGlassKeepsNobodyHere)
{
    Open();
    Input::PressFinger(3, {900, 60});
    Engine::Step(90);
    Tap(Find("Back")->Get<Button>()->Pixels().Centre(), 1);
    // Waits for the scene's name and not with Settle, so that Escape can fall into the end of the
    // transition. Finger 3 is still down.
    for (int i = 0; i < 600 && Scenes::Active()->name != "ScIntroMarket"; ++i) Engine::Step();
    Engine::Step(5);
    Input::PressKey(Key::Escape);                          // on the title it would end the app
    Settle();
    EXPECT_EQ(Scenes::Active()->name, "ScIntroMarket");
    EXPECT_FALSE(FindFirst<SceneTransitioner>());
}
TEST_F(AppsHubTest, WhoWantsTwoWaysAtOnceGoesOne)
{
    Open();
    Find("Parents")->Get<Button>()->Click();
    Engine::Step(2);
    // Escape comes two steps after the click, while the first change of scene is on its way; it
    // must not start a second transition.
    Input::PressKey(Key::Escape);
    Engine::Step(3);
    EXPECT_EQ(FindAll<SceneTransitioner>().size(), 1u);
    Settle();
    EXPECT_EQ(Scenes::Active()->name, "TamboroFamilyGameMenu");
}
TEST_F(AppsHubTest, ThePlanetComesWithTheSecondStart)
{
    for (int start : {1, 2}) {
        LoadScene("TamboroFamilyIntro");
        Settle();
        EXPECT_EQ(bool(FindFirst<TamboroFamilyAppsHubButton>()), start == 2);
        // The second start is not killed, for the planet in its scene is tapped below.
        if (start == 1) Kill();
    }
    auto* planet = Find("Planet");
    Tap(Camera::Main()->WorldToScreen(planet->Position()).XY());
    Settle();
    EXPECT_EQ(Scenes::Active()->name, "TamboroFamilyAppsHub");
    EXPECT_GT(Screen::Width(), Screen::Height());
}
