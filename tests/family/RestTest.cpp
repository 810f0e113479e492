/*
 * Sends a tablet shared by two children to sleep, wakes it, and checks who is asked for, whose
 * game is open and which scene stands afterwards. The tests on one tablet set up with Share, sleep
 * with Rest, then wait for the question with IsAsked and for its end with IsOver. The tests on two
 * tablets add a pair of cloud snapshots, with 42 and 50 coins for child1, and swap the later one
 * in at a chosen moment. Line, service and cloud are shared state, so when a test changes them
 * relative to the rest decides what it proves.
 */
#include "family/FamilyTablet.h"
#include "family/profiles/ProfileSyncTriggers.h"
#include <future>

// Two children share a tablet. After a rest it asks who has it now.
struct RestTest : FamilyTablet {
    // Coins is more than a check here: the tests that follow rely on child1's game being open
    // after it.
    void Share()
    {
        AddTwo();
        EXPECT_EQ(Coins("child1"), 42);
    }
    // Focus goes before the pause and comes back after it, and the question must wait for the
    // focus, not for the end of the pause. A larger focusLater widens the gap in which it must
    // stay hidden.
    static void Rest(float focusLater = 0)
    {
        Engine::Focus(false);
        Engine::Pause(true);
        Engine::SleepFor(60);
        Engine::Pause(false);
        // A condition that is never true makes Wait run its whole span.
        Wait(focusLater, [] { return false; });
        EXPECT_FALSE(Shown("Place 1/Bag(Clone)"));
        Engine::Focus(true);
    }
    // The question must be shown and the app free in the same check, so a tap may follow at once.
    // With 0 it tells whether the question stands right now.
    static bool IsAsked(float within = 6) { return Wait(within, [] { return Shown("Place 1/Bag(Clone)") && IsFree(); }); }
    static bool IsOver() { return Wait(5, [] { return !Shown("Place 1/Bag(Clone)") && IsFree(); }); }
    // Seven moves of 3 and 1, a frame after each, so the finger lifts 21 across and 7 along y from
    // where it went down.
    static void Slip(Vector2 at)
    {
        Input::PressFinger(0, at);
        for (int i = 1; i < 8; ++i) { Input::MoveFinger(0, at + Vector2{3.f * i, 1.f * i}); Engine::Step(); }
        Input::LiftFinger(0);
        Engine::Step(4);
    }
    static void BackKey()
    {
        Input::PressKey(Key::Escape);
        Engine::Step();
        Input::LiftKey(Key::Escape);
        Engine::Step(3);
    }
    // Polled while games change, when there may be no Instance, hence the null check.
    static std::string Child() { return ProfileContextManager::Instance ? ProfileContextManager::Instance->Profile->Id() : "nobody"; }
};
TEST_F(RestTest, TheOneWhoTapsFindsTheirOwnGame)
{
    Share();
    // Kept only to compare addresses: going back must keep this very game, not open an equal one.
    auto* game = ProfileContextManager::Instance.get();
    std::pair<const char*, std::function<void()>> same[] = {
        {"a tap", [this] { Tap("Place 1/Bag(Clone)"); }}, {"a finger that slips", [] { Slip(Shown("Place 1/Bag(Clone)")->Get<WidgetRect>()->Pixels().Centre()); }},
        {"the back key", [] { BackKey(); }}, {"the arrow", [this] { Tap("Front/Back"); }},
        {"after a look at the form", [this] { Tap("NewBag(Clone)"); BackKey(); EXPECT_TRUE(IsAsked()); BackKey(); }}};
    for (auto& [way, goBack] : same) {
        SCOPED_TRACE(way);
        Rest(2);
        ASSERT_TRUE(IsAsked());
        Engine::Step(40);
        goBack();
        EXPECT_TRUE(IsOver());
        EXPECT_EQ(ProfileContextManager::Instance.get(), game);
        EXPECT_EQ(Where(), "ScIntroMarket");
    }
    Rest();
    // The tap is tried only once the question is up.
    ASSERT_TRUE(IsAsked() && Tap("Place 2/Bag(Clone)"));
    ASSERT_TRUE(IsOver() && Wait(5, [] { return Child() == "child2"; })) << Child();
    EXPECT_EQ(ProfileContextManager::Status()->Coins(), 0);

    line->delay = 60;                                      // nobody answers: the children play all the same
    service.mood = FamilyService::Silent;
    Rest();
    ASSERT_TRUE(IsAsked() && Tap("Place 1/Bag(Clone)"));
    // 8 is far less than the delay of 60, so the game can't have waited for an answer.
    ASSERT_TRUE(Wait(8, [] { return Child() == "child1" && IsFree(); })) << Child();
    EXPECT_EQ(ProfileContextManager::Status()->Coins(), 42);
}
// A desktop tells nothing of its sleep, but that a lock screen took the focus, if one came up
TEST_F(RestTest, AfterTheTabletsOwnSleepItAsksToo)
{
    Share();
    double slept = 0;
    Slot listening;
    // A pause subtracts the clock and its end adds it: from 100 to 160 gives -100 + 160 = 60. The
    // handler refers to slept, which is declared before listening and so outlives it.
    listening = Engine::Paused() += [&](bool paused) { slept += paused ? -RealNow() : RealNow(); };
    for (bool isLocked : {false, true}) {
        SCOPED_TRACE(isLocked);
        Engine::Focus(!isLocked);
        Engine::SleepFor(60);
        // Forgets what SleepFor may have added, so that only the sleep told by HasSlept is
        // measured.
        slept = 0;
        Engine::HasSlept(60);
        EXPECT_NEAR(slept, 60, 1e-6);
        // Without a lock screen the question comes at once. With one the focus is still away, and
        // it may come only after the next line.
        EXPECT_EQ(IsAsked(), !isLocked);
        Engine::Focus(true);
        ASSERT_TRUE(IsAsked());
        BackKey();
        ASSERT_TRUE(IsOver());
    }
}
// The list has come, the games are still on their way
TEST_F(RestTest, WhoGoesOnBeforeTheCloudHasAnsweredPlays)
{
    Share();
    // Set after Share, so only the rest and what follows it are slow.
    line->delay = 2;
    Rest();
    ASSERT_TRUE(IsAsked(10));
    Engine::Step(40);
    BackKey();
    EXPECT_TRUE(IsOver());
    ASSERT_TRUE(Done(Family().GoToProfileMenu()) && PassGate());
    ASSERT_TRUE(Tap("Place 2/Bag(Clone)"));
    ASSERT_TRUE(Wait(9, [] { return Child() == "child2" && IsFree(); })) << Child();
}
TEST_F(RestTest, AGameThatWasJustOpeningOpensFirst)
{
    Share();
    // The rest cuts into the loading at three different points.
    for (int steps : {3, 40, 90}) {
        SCOPED_TRACE(steps);
        // Picks a scene other than the present one, so each round really has something to load.
        const char* scene = Where() == "ScPuzzle" ? "ScGoose" : "ScPuzzle";
        ScLoading::LoadScene(scene);
        Engine::Step(steps);
        Rest();
        ASSERT_TRUE(IsAsked(10));
        EXPECT_EQ(Where(), scene);
        ASSERT_TRUE(Tap("Place 1/Bag(Clone)") && IsOver());
        EXPECT_EQ(Where(), scene);
    }
}
TEST_F(RestTest, AGameWhoseChildHasGoneIsLeft)
{
    Share();
    service.children.erase("child1");                      // on another tablet
    Rest();
    ASSERT_TRUE(IsAsked());
    // Back is pressed only when the tablet knows that child1 is gone. Before that, the game would
    // still have its child.
    ASSERT_TRUE(Wait(8, [] { return Family().ProfileManager->Count() == 1; }));
    BackKey();
    ASSERT_TRUE(Wait(5, [] { return Where() == "TamboroFamilyGameMenu" && IsFree(); })) << Where();
    Engine::Step(40);
    TapAt(*FindFirst<ParentsGateDialog>()->closeButton);   // nobody who plays may log out, but all may choose
    // The places have closed up: the first one now belongs to child2.
    ASSERT_TRUE(Tap("Place 1/Bag(Clone)"));
    EXPECT_FALSE(Shown("Account/Log out"));
    ASSERT_TRUE(Wait(5, [] { return Child() == "child2" && IsFree(); })) << Child();
}
TEST_F(RestTest, WhereAllChildrenHaveGoneTheOneWhoIsHerePlaysOn)
{
    Share();
    service.children.clear();
    Rest();
    ASSERT_TRUE(Wait(12, [] { return Where() == "TamboroFamilyGameMenu" && IsFree(); })) << Where();
    Engine::Step(40);
    TapAt(*FindFirst<ParentsGateDialog>()->closeButton);
    ASSERT_TRUE(Wait(5, [] { return Where() == "ScIntroMarket" && IsFree(); })) << Where();
    // Neither of the two children: play goes on under the id "auto".
    EXPECT_EQ(Child(), "auto");
}
// While this tablet lies aside, in a game or in the menu, the first child wins on the other one
struct TwoTabletsTest : RestTest {
    // The cloud after the win, with 50 coins. It is empty until PlayOnBoth has run, so
    // WinElsewhere must come after that.
    std::shared_ptr<Tamboro::CloudStorage::Stubs::CloudStorageStub> later;
    // Copies each resource, not just the pointers, so a later change to one in the live cloud
    // leaves the snapshot as it was.
    static auto CopyOf(const std::shared_ptr<Tamboro::CloudStorage::Stubs::CloudStorageStub>& from)
    {
        auto to = std::make_shared<Tamboro::CloudStorage::Stubs::CloudStorageStub>();
        for (auto& r : from->All()) to->Add(std::make_shared<Tamboro::CloudStorage::Stubs::Resource>(*r));
        return to;
    }
    // The first tablet sends 42 and the cloud is copied. The second logs in, raises 42 to 50 and
    // sends that, which becomes later. Then the older copy is put back and the first tablet plays
    // on with 42. An ASSERT that fails in here ends only this method, not the test that called it.
    void PlayOnBoth()
    {
        Share();
        ASSERT_TRUE(Done(Family().ProfileManager->Synchronize({}, nullptr)));
        auto now = CopyOf(cloud);
        Take(1);
        Play();
        ASSERT_TRUE(LogIn());
        EXPECT_EQ(Coins("child1"), 42);
        ProfileContextManager::Status()->SetCoins(50);
        ASSERT_TRUE(Done(Family().GoToProfileMenu()));
        ASSERT_TRUE(Done(Family().ProfileManager->Synchronize({}, nullptr)));
        later = CopyOf(cloud);
        cloud = now;                                       // as it was when the first tablet was laid aside
        Take(0);
        Play();
        EXPECT_EQ(Coins("child1"), 42);
    }
    // Changes what the cloud holds and not the pointer, so whoever already has this cloud sees the
    // win too.
    void WinElsewhere()
    {
        // Walks over a copy of the list, since Remove changes the cloud meanwhile.
        for (auto all = cloud->All(); auto& r : all) cloud->Remove(r);
        for (auto& r : later->All()) cloud->Add(r);
    }
    // Only the second tablet ever set 50, so this number shows that its game has arrived. Instance
    // is checked before Status is asked.
    static bool IsNewest() { return IsFree() && ProfileContextManager::Instance && ProfileContextManager::Status()->Coins() == 50; }
    void RestWithoutANetwork()                             // it is back soon after; nobody is asked who plays
    {
        WinElsewhere();
        line->networkError = true;
        Rest();
        EXPECT_FALSE(IsAsked(3));
        line->networkError = false;
    }
    // Its future can be taken only once, so a test may call ExpireSession once at most.
    std::promise<void> renewal;
    void ExpireSession()                                   // the service renews it when the test says so
    {
        // The reply blocks until renewal is set, and from then on comes at once. The future is
        // shared because the handler has to be copyable.
        service.web.On("POST", "/token", [mayAnswer = renewal.get_future().share(), grant = service.Grant("parent")](auto&) { mayAnswer.wait(); return Says(200, grant); });
        Family().Session->Data->token->SetIssuedAt(DateTime::Now() + TimeSpan::Seconds(-7200));
    }
};
TEST_F(TwoTabletsTest, WhatWasWonThereIsHereBeforeTheQuestion)
{
    PlayOnBoth();
    WinElsewhere();
    Rest();
    ASSERT_TRUE(IsAsked());
    // Nobody has tapped yet: the newer game is already in place behind the question.
    EXPECT_EQ(Child(), "child1");
    EXPECT_EQ(ProfileContextManager::Status()->Coins(), 50);
}
TEST_F(TwoTabletsTest, AfterANightInTheMenuItIsHereBeforePlay)
{
    PlayOnBoth();
    ASSERT_TRUE(Done(Family().GoToProfileMenu()));
    WinElsewhere();
    Family().Session->Data->token->SetIssuedAt(DateTime::Now() + TimeSpan::Seconds(-7200));
    EXPECT_EQ(Coins("child1"), 50);
}
TEST_F(TwoTabletsTest, ItDoesNotOpenOverTheApps)
{
    PlayOnBoth();
    ASSERT_TRUE(Done(Family().GoToAppsHubMenu()));
    WinElsewhere();
    Rest();
    Engine::Step(300);
    EXPECT_EQ(Where(), "TamboroFamilyAppsHub");
    EXPECT_EQ(Coins("child1"), 50);
}
TEST_F(TwoTabletsTest, ItDoesNotOpenOverAppsThatAreJustOpening)
{
    PlayOnBoth();
    WinElsewhere();
    line->delay = 1;
    Detach(Family().GoToAppsHubMenu());
    Engine::Step(30);
    Rest();
    // Waits the full 15, so that a game opening late would be noticed.
    Wait(15, [] { return false; });
    EXPECT_EQ(Where(), "TamboroFamilyAppsHub");
}
TEST_F(TwoTabletsTest, ItIsHereForWhoeverTapsBeforeTheListHasCome)
{
    PlayOnBoth();
    WinElsewhere();
    line->delay = 4;
    service.web.On("GET", "/users/parent/family", {200, R"({"profiles":[{"id":"child1","nickname":"Ottokar"},{"id":"child2","nickname":"Ottokar"}]})", {}, 0.5f});
    ASSERT_TRUE(Done(Family().GoToProfileMenu()) && PassGate() && Tap("Place 1/Bag(Clone)"));
    ASSERT_TRUE(Wait(15, [] { return Child() == "child1" && IsFree(); })) << Child();
    EXPECT_EQ(ProfileContextManager::Status()->Coins(), 50);
}
TEST_F(TwoTabletsTest, ItOpensAsSoonAsTheNetworkIsBack)
{
    PlayOnBoth();
    WinElsewhere();
    line->networkError = true;
    EXPECT_EQ(Coins("child1"), 42);
    // 70 seconds at 60 frames each, all without a network.
    Engine::Step(60 * 70);
    line->networkError = false;
    EXPECT_TRUE(Wait(35, IsNewest));
}
TEST_F(TwoTabletsTest, ItOpensWhereTheTabletStartedWithoutANetwork)
{
    PlayOnBoth();
    WinElsewhere();
    Family().Session->Data->token->SetIssuedAt(DateTime::Now() + TimeSpan::Seconds(-7200));
    // Saved before the tablet starts again, so that the start finds the outdated token.
    Family().Session->Save();
    Take(0);
    service.mood = FamilyService::Cut;
    line->networkError = true;
    Play();
    EXPECT_EQ(ProfileContextManager::Status()->Coins(), 42);
    service.mood = FamilyService::Fine;
    line->networkError = false;
    EXPECT_TRUE(Wait(20, IsNewest));
}
TEST_F(TwoTabletsTest, ItOpensThoughTheSessionIsRenewedMeanwhile)
{
    PlayOnBoth();
    WinElsewhere();
    ExpireSession();
    line->delay = 2;
    EXPECT_EQ(Coins("child1"), 42);
    // Waits until the cover is there and the exchange still runs, so the renewal falls right into
    // it.
    ASSERT_TRUE(Wait(20, [] { return FindFirst<SceneTransitioner>() && Family().ProfileManager->IsGameSynchronizing(Family().ProfileManager->Current()); }));
    renewal.set_value();
    EXPECT_TRUE(Wait(20, IsNewest));
}
TEST_F(TwoTabletsTest, ItIsHereForWhoeverTapsWhileTheSessionIsRenewed)
{
    PlayOnBoth();
    ExpireSession();
    ASSERT_TRUE(Done(Family().GoToAppsHubMenu()));         // its exchange, too, waits for that
    WinElsewhere();
    // Not awaited yet, because the token's reply is held until renewal is set below.
    auto going = Family().GoToGame();
    Engine::Step(60);
    renewal.set_value();
    ASSERT_TRUE(Done(going));
    EXPECT_EQ(ProfileContextManager::Status()->Coins(), 50);
}
TEST_F(TwoTabletsTest, ItDoesNotOpenAsItsChildLeaves)
{
    namespace Synchronization = Tamboro::Profiles::Synchronization;
    PlayOnBoth();
    WinElsewhere();
    line->networkError = true;
    EXPECT_EQ(Coins("child1"), 42);
    line->networkError = false;
    auto game = Synchronization::State::OfGame(*Family().ProfileSynchronizerManager, Family().ProfileManager->Current());
    // Catches the short moment when the conflict is known but no cover has come up.
    ASSERT_TRUE(Wait(20, [&] { return Synchronization::Triggers::HasConflict(*game); }));
    ASSERT_FALSE(FindFirst<SceneTransitioner>());          // its cover is about to close
    auto leaving = Family().GoToProfileMenu();
    ASSERT_FALSE(Wait(2, [] { return FindAll<SceneTransitioner>().size() > 1; })) << "the two would get in each other's way";
    EXPECT_TRUE(leaving.Done());
    EXPECT_EQ(Where(), "TamboroFamilyGameMenu");
}
TEST_F(TwoTabletsTest, ItOpensForWhoeverGoesBackToTheGame)
{
    PlayOnBoth();
    Rest();
    ASSERT_TRUE(IsAsked());
    WinElsewhere();                                        // the question stands open
    BackKey();
    EXPECT_TRUE(Wait(20, IsNewest));
}
TEST_F(TwoTabletsTest, ItLeavesTheQuestionOpen)
{
    PlayOnBoth();
    WinElsewhere();
    line->networkError = true;
    ASSERT_TRUE(Done(Family().GoToProfileMenu()) && PassGate() && Tap("Place 1/Bag(Clone)"));
    Engine::Step(20);
    Rest();                                                // her game is just opening
    ASSERT_TRUE(IsAsked());
    line->networkError = false;
    Wait(4, [] { return false; });
    EXPECT_TRUE(IsAsked(0));
}
TEST_F(TwoTabletsTest, ItOpensForAnOnlyChildWhoseTabletWokeUpWithoutANetwork)
{
    PlayOnBoth();
    // With one child left there is nobody to choose between, so no question is due.
    Family().ProfileManager->Remove(Family().ProfileManager->Get("child2"));
    RestWithoutANetwork();
    EXPECT_TRUE(Wait(20, IsNewest));
}
TEST_F(TwoTabletsTest, ItOpensBehindOneCoverThoughTheTabletRestsMeanwhile)
{
    PlayOnBoth();
    Family().ProfileManager->Remove(Family().ProfileManager->Get("child2"));
    WinElsewhere();
    line->networkError = true;
    EXPECT_EQ(Coins("child1"), 42);
    Rest();
    line->networkError = false;
    // Watches for ten seconds that there are never two covers at once; false is the good result.
    EXPECT_FALSE(Wait(10, [] { return FindAll<SceneTransitioner>().size() > 1; }));
    EXPECT_TRUE(IsNewest());
}
TEST_F(TwoTabletsTest, ItOpensForARunnerWhoseTabletWokeUpWithoutANetwork)
{
    PlayOnBoth();
    ScLoading::LoadScene("ScRunnerMain");
    ASSERT_TRUE(Wait(15, [] { return Where() == "ScRunnerMain" && IsFree(); })) << Where();
    RestWithoutANetwork();
    EXPECT_TRUE(Wait(20, IsNewest));
}
TEST_F(RestTest, TheBackKeyClosesOnlyTheQuestion)
{
    Share();
    // Stays false to the end if the back key reaches only the question and not the scene beneath.
    ProfileContextManager::Status()->SetTutorialDone(false);
    for (auto scene : {"ScIntroPuzzle", "ScPuzzle", "ScDorazoz_Map", "ScBiggerZone", "ScMenuSave"}) {
        SCOPED_TRACE(scene);
        ScLoading::LoadScene(scene);
        ASSERT_TRUE(Wait(15, [&] { return Where() == scene && IsFree(); })) << Where();
        Rest();
        ASSERT_TRUE(IsAsked());
        Engine::Step(40);
        BackKey();
        EXPECT_TRUE(IsOver());
        // Gives a scene change set off by the key time to show.
        Wait(1, [] { return false; });
        EXPECT_EQ(Where(), scene);
        EXPECT_FALSE(ScLoading::loader || ProfileContextManager::Status()->TutorialDone());
    }
}
