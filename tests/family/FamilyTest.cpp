/*
 * Drives the family edition from its intro scene with simulated fingers and keys, then checks the
 * active scene, the open dialogs and the log. Time passes in engine steps, so the helpers that
 * touch, press or search also step the engine, and a check holds only after enough steps. The
 * intro has to be loaded before the family manager or the child's status is read. Tests that run
 * several cases either lead the app back to where the next case begins or call TearDown and SetUp
 * between them.
 */
#include "creatures/services/ScLoading.h"
#include "engine/base/Culture.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/dialogs/ParentsGateDialog.h"
#include "family/game/TamboroFamilyMode.h"
#include "family/localization/StringTables.h"
#include "family/login/menu/AuthenticationDialogs.h"
#include "family/screens/SceneTransitioner.h"
#include "framework/scenes/MozzleWall.h"
#include "menus/dialogs/UserChoiceDialog.h"
#include "menus/gate/AgeGatePopUp.h"
#include "shell/ProfileContextManager.h"
#include "support/EngineTest.h"
#include <gmock/gmock.h>

using namespace Tamboro::Family;
using namespace UserDialogSystem;
using Veltrix::AccountServices::UserDialog::Choice::UserChoiceDialog;
using Veltrix::Duvorov::AgeGatePopUp, Veltrix::Duvorov::ProfileContextManager, Veltrix::Duvorov::ScLoading;

// The family edition of the game, from its start on
struct FamilyTest : EngineTest {
    // Looks Instance up anew on each call and dereferences it unchecked, so a test loads the intro
    // first and asks again after a restart.
    static TamboroFamilyManager& Family() { return *TamboroFamilyManager::Instance; }
    static const std::string& Where() { return Scenes::Active()->name; }
    static void Settle()                                   // until covers and curtains have gone
    {
        // A cover that the last tap asked for may not exist yet; without these steps the loop
        // could end before the cover appears.
        Engine::Step(5);
        // The bound keeps a cover that stays from hanging the run: with the steps around the loop,
        // Settle takes 1235 at most. Running out of steps isn't reported here, so the check of the
        // scene afterwards has to catch it.
        for (int i = 0; i < 1200 && (ScLoading::loader || FindFirst<SceneTransitioner>()); ++i) Engine::Step();
        Engine::Step(30);
    }
    static void Start()
    {
        LoadScene("TamboroFamilyIntro");
        Settle();
    }
    // The key is down for one step and up for three, so that the press and the release are seen in
    // different frames.
    static void BackKey()
    {
        Input::PressKey(Key::Escape);
        Engine::Step();
        Input::LiftKey(Key::Escape);
        Engine::Step(3);
    }
    // A tap takes 8 steps, 4 with the finger down and 4 after it. Tests that touch something while
    // a cover closes count on this being short.
    static void Tap(Vector2 at)
    {
        Input::PressFinger(0, at);
        Engine::Step(4);
        Input::LiftFinger(0);
        Engine::Step(4);
    }
    static void Tap(const Ref<Button>& button) { Tap(button->Pixels().Centre()); }
    // For things that stand in the scene rather than on a dialog: the main camera turns their
    // world position into the pixel to touch.
    static void Tap(const char* name) { Tap(Camera::Main()->WorldToScreen(Find(name)->Position()).XY()); }
    // The menu of a child who has won a puzzle
    static void StartWithCoins()
    {
        // The status belongs to the profile that the start sets up, so it can't be filled earlier.
        // It is filled before OpenMenu, so that the menu scene loads with the values in place.
        Start();
        auto& status = *ProfileContextManager::Status();
        status.SetTutorialDone(true);
        status.SetHasPlayedPuzzle(true);
        status.SetCoins(42);
        OpenMenu();
    }
    static void OpenMenu()
    {
        ScLoading::LoadScene("ScIntroPuzzle");
        Settle();
    }
    // Runs 40 steps before it looks, so that dialogs on their way in or out have arrived. A dialog
    // that still exists but is closed is dropped, and an empty result means that nothing of this
    // type is open.
    template<class T> static std::vector<T*> Open()        // dialogs, the front one last
    {
        Engine::Step(40);
        auto all = FindAll<T>();
        std::erase_if(all, [](auto* d) { return !d->IsOpen(); });
        return all;
    }
};

TEST_F(FamilyTest, StartsWhateverIsStored)
{
    // Each case is a stored session, a launch link and whether the stored profiles outlive the
    // start. Cut-off JSON, or a list in place of an object, leaves them alone; a session from
    // environment 2 makes the start drop them, as they belong to another back end than the stub in
    // use.
    struct { const char *session, *link; bool keepsProfiles; } cases[] = {
        {"{\"backendEnvironment\":4,\"sessionCount\":3}", "", true}, {"{\"backendEnvironment\":4,\"sessionC", "", true}, {"[]", "", true}, {"", "", true},
        {"{\"backendEnvironment\":4}", "mozzles://open?testDomain=qa&bypass-sls=true", true}, {"{\"backendEnvironment\":2}", "", false}};
    for (auto& c : cases) {
        SCOPED_TRACE(std::string(c.session) + c.link);
        Nimbal::Persistence::DataPersistence store("TamboroFamily");
        // Session, profiles and link have to be in place before Start, since the start is what
        // reads them.
        store.SetString("Session", c.session);
        store.SetString("Profiles", R"({"profiles":[{"id":"theirs","nickname":"Ada"}],"current":""})");
        Device::SetLaunch(c.link, {});
        Start();
        EXPECT_EQ(Where(), "ScIntroMarket");
        EXPECT_EQ(ProfileContextManager::Instance->Profile->Id(), "auto");
        EXPECT_EQ(Family().BackendSettings()->backendEnvironment, BackendEnvironment::stub);
        EXPECT_EQ(store.GetString("Profiles").find("theirs") != std::string::npos, c.keepsProfiles);
        // The link's parameters must not show up in the log, whatever the start made of them.
        for (auto& entry : log) EXPECT_EQ(entry.text.find("testDomain"), std::string::npos);
        // Ends the app so that the next case starts from nothing. The framework itself calls
        // TearDown after the test body, so the loop has to finish with SetUp to keep the two in
        // pairs.
        TearDown();
        SetUp();
    }
}
struct Rejects : Shared, DeepLink::IDeepLinkListener {
    std::string told;
    // The co_return is out of reach, but it makes the function a coroutine, so the exception goes
    // to the task's promise instead of straight to the caller.
    Task<> OnLaunchWithDeepLink(std::string) override { throw DeepLink::DeepLinkException("not this one"); co_return; }
    // Adds a space after each address, so two links, or one told twice, would show in the text.
    void OnDeepLinkActivated(const std::string& url) override { told += url + " "; }
};
TEST_F(FamilyTest, ParentsReadTheLanguageThatWasChosenWithAFlag)
{
    using Localization::StringTables::SelectedLocale;
    for (auto& [device, own] : std::map<std::string, std::string>{{"uk-UA", "uk"}, {"de-DE", "de"}}) {
        SetLanguageOfDevice(device);
        Start();
        EXPECT_EQ(SelectedLocale(), own);
        // The keys are pointers, so the map sorts them by address and not by name. Both
        // expectations hold in either order: Polish switches to pl, and Danish gives the device's
        // own language even if Polish came before.
        for (auto& [flag, locale] : std::map<const char*, std::string>{{"Polish", "pl"}, {"Danish", own}}) {
            Tap(flag);
            EXPECT_EQ(SelectedLocale(), locale) << flag;
        }
        TearDown();
        SetLanguageOfDevice("");
        SetUp();
    }
}
TEST_F(FamilyTest, AnotherBackEndIsAskedAtItsOwnAddress)
{
    // The settings are changed before the intro loads, as the manager works out its addresses from
    // them at the start. With production domain tamboro.example and environment stage, the end
    // point's host becomes tamboro-stage.example, while scheme and path stay.
    auto settings = TamboroFamilyProductSettings::Load();
    auto& backend = *settings->backendSettings;
    backend.backendEnvironment = BackendEnvironment::stage;
    backend.productionDomain = "tamboro.example";
    backend.userDataEndPoint = "https://tamboro.example/users";
    LoadScene("TamboroFamilyIntro");
    Engine::Step();
    EXPECT_EQ(Family().BackendSettings()->userDataEndPoint, "https://tamboro-stage.example/users");
}
// These scenes need what the intro sets up. Loaded on their own they must log one exception and be
// gone within three steps, instead of standing there half working. Take has to remove what it
// returns, or the count would grow from scene to scene.
TEST_F(FamilyTest, WhatStandsBehindTheIntroOpensOnlyThere)
{
    for (auto* scene : {"TamboroFamilyAppsHub", "TamboroFamilyGameMenu", "TamboroFamilyLoginMenu", "TamboroFamilyQuickGameMenu", "TamboroFamilyVideo"}) {
        LoadScene(scene);
        Engine::Step(3);
        EXPECT_EQ(Take(LogType::Exception).size(), 1u) << scene;
        EXPECT_FALSE(Scenes::IsLoaded(scene)) << scene;
    }
}
TEST_F(FamilyTest, ARejectedLinkKeepsNobodyFromPlaying)
{
    Device::SetLaunch("mozzles://open?referrerApp=other&QA=true", {});
    LoadScene("TamboroFamilyIntro");
    // One step is enough for the manager to exist, and the launch link hasn't been handed out yet,
    // so the listener still comes in time to reject it.
    Engine::Step();
    auto listener = std::make_shared<Rejects>();
    Family().DeepLinkManager->AddListener(listener);
    Settle();
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
    EXPECT_EQ(Where(), "ScIntroMarket");
    // The referrer is taken from the link even though a listener has turned the link down.
    EXPECT_EQ(Family().ReferrerApp, "other");
    Device::OpenedBy("mozzles://later", 7);
    // Having thrown once doesn't cost the listener its place: it hears the later link, and only
    // that one, as the launch link went to the other method.
    EXPECT_EQ(listener->told, "mozzles://later ");
}
// Three requests are stacked up, the alert at the bottom, then the choice, then the gate. They are
// answered from the front: the gate by its button, the choice by the back key as a no, and the
// alert by the back key as a yes.
TEST_F(FamilyTest, TheFrontDialogHearsTheBackKey)
{
    Start();
    auto dialogs = Family().UserDialogManager();
    auto alert = UserChoiceDialogExtension::RequestAlert(dialogs, "No network", "Try again");
    CancellationSource asker;
    // Quietly turns the outcome into a value with a cancelled mark, so a cancelled request can be
    // checked without an exception.
    auto choice = Quietly(UserChoiceDialogExtension::RequestChoice(dialogs, "Title", "Really?", "Yes", "No", false, asker.Token()));
    auto gate = ParentsGateDialogProviderExtension::RequestCancellableParentsGateDialog(dialogs);
    EXPECT_EQ(dialogs->RequestCount(), 3);
    Engine::Step(40);
    Tap("Play");                                           // what lies behind hears no finger
    EXPECT_FALSE(ScLoading::loader);
    BackKey();                                             // the gate is in front, and doesn't mind
    EXPECT_FALSE(alert.Done() || choice.Done() || gate.Done());
    EXPECT_EQ(Where(), "ScIntroMarket");
    Tap(Open<ParentsGateDialog>().back()->closeButton);
    EXPECT_EQ(gate.state->value, ParentsGateDialogResult::CloseWithoutVerifyingAge);
    BackKey();
    ASSERT_TRUE(choice.Done());
    EXPECT_EQ(choice.state->value->value, false);
    EXPECT_FALSE(alert.Done());
    auto another = Quietly(UserChoiceDialogExtension::RequestCancellableAlert(dialogs, "No network", "Try again", asker.Token()));
    // The choice shares this token but has its answer already, so the cancelling takes away just
    // the newer alert. The first alert has no token and has to be there still for the next back
    // key.
    asker.Cancel();
    Engine::Step(3);
    EXPECT_TRUE(another.state->value->cancelled);
    BackKey();
    EXPECT_EQ(alert.state->value, true);
    Engine::Step(40);
    EXPECT_FALSE(FindFirst<UserChoiceDialog>(true));
    EXPECT_FALSE(AgeGatePopUp::IsAnyOpen());
}
TEST_F(FamilyTest, ASecondProviderTakesNothingAlong)
{
    Start();
    CopyPlace below;
    below.parent = &Family().object();
    auto* second = new SceneObject("Second", &Family().object());
    // The manager's object has a provider already, so this one must fail with one exception.
    second->Add<ParentsGateDialogProvider>();
    Engine::Step(2);
    EXPECT_THAT(Take(LogType::Exception), testing::ElementsAre(testing::HasSubstr("has already a provider")));
    // When the failed provider goes, it must not sign off the working one; the request below would
    // then find nobody to show its dialog.
    DestroyNow(second);
    auto gate = ParentsGateDialogProviderExtension::RequestParentsGateDialog(Family().UserDialogManager());
    ASSERT_EQ(Open<ParentsGateDialog>().size(), 1u);
}
TEST_F(FamilyTest, WhatNeedsTheInternetWaitsForIt)
{
    Start();
    // The provider asks this variable on each look, so changing it is enough to cut or restore the
    // network.
    bool online = false;
    Family().InternetReachabilityProvider = std::make_shared<Service::InternetReachabilityProvider>([&] { return online; });
    int ran = 0, closed = 0;
    auto& gate = *Family().InternetGate;
    auto first = gate.ShowNoConnectionPopup([&] { ++closed; }, false);
    first->Dispose();                                      // the asker has gone; others still may ask
    Engine::Step(3);
    // Runs the action once the network is there and keeps asking until then. With false the dialog
    // is pressed three times offline and comes back each time; with true, further down, its close
    // button gives up and the action is dropped.
    gate.EnsureInternetReachable([&] { ++ran; }, false);
    for (int i = 0; i < 3; ++i) {
        auto open = Open<UserChoiceDialog>();
        ASSERT_EQ(open.size(), 1u) << i;
        Tap(open[0]->okButton);
        EXPECT_EQ(ran, 0);
    }
    online = true;
    Tap(Open<UserChoiceDialog>()[0]->okButton);
    EXPECT_EQ(ran, 1);
    EXPECT_TRUE(Open<UserChoiceDialog>().empty());
    online = false;
    gate.EnsureInternetReachable([&] { ++closed; }, true);
    ASSERT_EQ(Open<UserChoiceDialog>().size(), 1u);
    BackKey();                                             // as the button: looks once more
    ASSERT_EQ(Open<UserChoiceDialog>().size(), 1u);
    Tap(Open<UserChoiceDialog>()[0]->closeButton);
    EXPECT_TRUE(Open<UserChoiceDialog>().empty());
    online = true;
    gate.EnsureInternetReachable([&] { ++ran; }, true);
    // The network is there, so the action runs at once, with no dialog: ran goes from 1 to 2.
    EXPECT_EQ(ran, 2);
    // Two callbacks could have raised this: that of the disposed popup and the action given up by
    // the close button.
    EXPECT_EQ(closed, 0);
}

// Takes the name by value, so that the coroutine has its own copy while it waits for the load.
static Task<> Opens(std::string scene)
{
    auto load = LoadScene(scene);
    co_await load->Wait();
}
static Task<> Fails() { co_await Seconds(0.2f); throw Failure("no way"); }
// Nine seconds outlast the steps the test makes, so this work ends by its token or not at all.
static Task<> Lasts(CancellationToken token) { co_await Seconds(9, token); }
TEST_F(FamilyTest, TheCoverGoesInEveryCase)
{
    Start();
    struct { const char* name; SceneTransitioner::Work work; bool cancels, fails; } cases[] = {
        {"done", [](CancellationToken) { return Opens("TamboroFamilyGameMenu"); }, false, false}, {"failed", [](CancellationToken) { return Fails(); }, false, true},
        {"cancelled", [](CancellationToken t) { return Lasts(t); }, true, true}, {"unknown scene", [](CancellationToken) { return Opens("Nowhere"); }, false, true}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        CancellationSource asker;
        // AllResults delivers a failure as a value, so a case that fails can be read from the
        // result instead of breaking off the test.
        auto change = AllResults(std::vector{SceneTransitioner::Start(c.work, asker.Token())});
        Engine::Step(30);
        // The cover is up by now in each case, even where the work has failed or the scene doesn't
        // exist.
        EXPECT_TRUE(FindFirst<SceneTransitioner>());
        if (c.cancels) asker.Cancel();
        Engine::Step(60);
        EXPECT_FALSE(FindFirst<SceneTransitioner>(true));
        ASSERT_TRUE(change.Done());
        EXPECT_EQ(bool((*change.state->value)[0].failure), c.fails);
    }
    // The first case left the game menu standing and the others didn't replace it, so its gate is
    // still there to be closed.
    Tap(Open<ParentsGateDialog>()[0]->closeButton);        // the screen takes touches
    Settle();
    EXPECT_EQ(Where(), "ScIntroMarket");
}

TEST_F(FamilyTest, ALoadersCoverGoesWithItsScene)
{
    using namespace Veltrix;
    Start();
    auto* loader = new SceneObject("Loader");
    // The object stays inactive until its parts know each other and the scene's name; otherwise
    // the loader could start with nothing to load.
    loader->SetActive(false);
    auto* cover = loader->Add<Transitions::SceneMonoTransitioner>();
    cover->settings.resourcePath = "Prefab/Transition/MozzleWall";
    auto* leads = loader->Add<Duvorov::SceneMonoLoader>();
    leads->transitioner = cover;
    leads->sceneField.sceneName = "TamboroFamilyGameMenu";
    loader->SetActive(true);
    Engine::Step(30);
    EXPECT_TRUE(FindFirst<Transitions::MozzleWall::MozzleTransitioner>());
    Engine::Step(400);
    EXPECT_EQ(Where(), "TamboroFamilyGameMenu");
    EXPECT_FALSE(FindFirst<Transitions::MozzleWall::MozzleTransitioner>(true));
}
TEST_F(FamilyTest, ParentsComeInAndChildrenPlayOn)
{
    StartWithCoins();
    // Goes once through the gate and once back from it. Both ways end in the market with the 42
    // coins, and OpenMenu then brings back the bubble that the next round taps.
    for (bool passes : {true, false}) {
        Tap("Parents");
        Settle();
        ASSERT_EQ(Where(), "TamboroFamilyGameMenu");
        EXPECT_FALSE(ProfileContextManager::Instance);     // nobody plays here
        auto* gate = Open<ParentsGateDialog>().at(0);
        // A year too recent for a parent. The gate must stay open and take a new entry.
        Input::Type("2019");
        Engine::Step(5);
        EXPECT_TRUE(gate->IsOpen());
        BackKey();                                         // whatever key she presses, she may go on typing
        Input::Type("85");
        Input::PressKey(Key::Return);
        Engine::Step(2);
        Input::LiftKey(Key::Return);
        Engine::Step(5);
        if (passes) {
            // Neither the refused year nor the unfinished 85 may stand in the way of this entry:
            // four digits are enough, without Return.
            Input::Type("1985");
            Engine::Step(60);
            bool again = false;
            Family().GoTroughParentGate([&] { again = true; }, {}, true);          // nobody is asked twice
            EXPECT_TRUE(again);
            Tap(Open<Login::AuthenticationChoicesDialog>().at(0)->skipButton);
            Tap(Open<Login::AuthenticationBenefitsDialog>().at(0)->skipButton);
        } else Tap(gate->closeButton);
        Settle();
        EXPECT_EQ(Where(), "ScIntroMarket");
        EXPECT_EQ(ProfileContextManager::Status()->Coins(), 42);
        OpenMenu();
    }
    // The year typed at the gate is personal, so it must not reach the log.
    for (auto& entry : log) EXPECT_TRUE(entry.type != LogType::Error && entry.text.find("1985") == std::string::npos) << entry.text;
}
// Whatever else is touched on the way out, the way leads to the gate, and from there back to the game
TEST_F(FamilyTest, NothingGetsInBetween)
{
    // The touches follow each other without Settle. A tap takes 8 steps, so in the second case the
    // back key comes 13 steps after the finger went down, with the cover still on its way.
    std::pair<const char*, std::function<void()>> cases[] = {
        {"another bubble first", [] { Tap("Puzzle"); Tap("Parents"); }},
        {"the back key while the cover closes", [] { Tap("Parents"); Engine::Step(5); BackKey(); }},
        {"another bubble while the cover closes", [] { Tap("Parents"); Tap("Puzzle"); }},
        {"twice", [] { Tap("Parents"); Tap("Parents"); }}};
    StartWithCoins();
    for (auto& [name, touch] : cases) {
        SCOPED_TRACE(name);
        touch();
        Settle();
        ASSERT_EQ(Where(), "TamboroFamilyGameMenu");
        auto gates = Open<ParentsGateDialog>();
        // Two taps on the same bubble must not stack two gates.
        ASSERT_EQ(gates.size(), 1u);
        Tap(gates[0]->closeButton);
        Settle();
        ASSERT_EQ(Where(), "ScIntroMarket");
        EXPECT_EQ(ProfileContextManager::Status()->Coins(), 42);
        OpenMenu();
        ASSERT_EQ(Where(), "ScIntroPuzzle");
    }
}
