/*
 * Plays whole days of a family on a simulated tablet: accounts are stored, the app is started,
 * killed and started again, while a scripted service answers well, badly or not at all. Tests set
 * the service's mood and children and also read from it what the far side holds. Account, children
 * and bridges are set before Start or Play. Waits have a limit, so a login that hangs fails a
 * check.
 */
#include "family/FamilyTablet.h"

struct StartsTest : FamilyTablet {};
TEST_F(StartsTest, ChildrenPlayWhateverTheServiceSays)
{
    // An empty who is a tablet without an account, and then is the user id expected after the
    // start. An expired anon0 keeps its id through silence or a missing network; it gives way to
    // anon1 when the service refuses it.
    struct Case { const char *what, *who; bool expired, refused, online; int mood; const char* then; } cases[] = {
        {"a new tablet", "", false, false, true, FamilyService::Fine, "anon1"}, {"new, no network", "", false, false, false, FamilyService::Fine, ""},
        {"new, silence", "", false, false, true, FamilyService::Silent, ""}, {"new, 500", "", false, false, true, FamilyService::Broken, ""},
        {"new, a hotel's page", "", false, false, true, FamilyService::Nonsense, ""}, {"new, cut after the token", "", false, false, true, FamilyService::CutAfterToken, ""},
        {"anonymous", "anon0", false, false, true, FamilyService::Fine, "anon0"}, {"anonymous, expired", "anon0", true, false, true, FamilyService::Fine, "anon0"},
        {"anonymous, refused", "anon0", true, true, true, FamilyService::Fine, "anon1"}, {"anonymous, expired, silence", "anon0", true, false, true, FamilyService::Silent, "anon0"},
        {"anonymous, expired, no network", "anon0", true, false, false, FamilyService::Fine, "anon0"},
        {"parent", "parent", false, false, true, FamilyService::Fine, "parent"}, {"parent, expired", "parent", true, false, true, FamilyService::Fine, "parent"},
        {"parent, expired, no network", "parent", true, false, false, FamilyService::Fine, "parent"}, {"parent, silence", "parent", false, false, true, FamilyService::Silent, "parent"},
        {"parent, expired, silence", "parent", true, false, true, FamilyService::Silent, "parent"}, {"parent, 500", "parent", false, false, true, FamilyService::Broken, "parent"},
        {"parent, a hotel's page", "parent", true, false, true, FamilyService::Nonsense, "parent"}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        // The account is stored while the service is Fine and the case's own mood comes
        // afterwards, so the trouble begins with the start. The counter goes back to 0 so that the
        // first anonymous sign-in is anon1 in each case.
        service.mood = FamilyService::Fine;
        service.anonymous = 0;
        service.children = {"child1"};
        std::string who = c.who;
        if (!who.empty()) Store(who, c.expired, c.refused);
        service.mood = c.mood;
        Start(c.online);
        EXPECT_TRUE(Wait(10, [] { return Where() == "ScIntroMarket" && IsFree(); })) << Where();
        // Without a parent's account the child plays as auto, a profile that ProfileManager
        // doesn't count: Count is 0 for it below.
        EXPECT_EQ(ProfileContextManager::Instance ? ProfileContextManager::Instance->Profile->Id() : "nobody", who == "parent" ? "child1" : "auto");
        // The address of the running game is kept, because an answer that comes late must not
        // replace it during play. The condition of the next wait is always false, so its full time
        // passes.
        auto* game = ProfileContextManager::Instance.get();
        Wait(c.mood == FamilyService::Silent ? 24 : 2, [] { return false; });      // late answers
        EXPECT_EQ(ProfileContextManager::Instance.get(), game);
        EXPECT_FALSE(FindFirst<Veltrix::AccountServices::UserDialog::Choice::UserChoiceDialog>(true));
        EXPECT_TRUE(Family().Spinner()->Sources().empty());
        EXPECT_EQ(Family().LoginAccessController->CurrentUserID(), c.then);
        EXPECT_EQ(Family().ProfileManager->Count(), who == "parent" ? 1 : 0);
        if (c.mood != FamilyService::Fine && who.empty()) {            // the next start signs in
            service.mood = FamilyService::Fine;
            Kill();
            Start();
            Wait(10, [] { return Where() == "ScIntroMarket" && IsFree(); });
            EXPECT_TRUE(Family().LoginAccessController->CurrentUserIsStubUser());
        }
        for (auto& e : log) for (auto secret : {"secret-", "refresh-", "id-anon", "id-parent", "Ottokar", "eyJ"}) EXPECT_EQ(e.text.find(secret), std::string::npos) << e.text;
        // The test framework calls SetUp before the test and TearDown after it. Calling them here
        // the other way round gives each case a new tablet and leaves the pairs balanced.
        TearDown();
        SetUp();
    }
}

struct FamilyDayTest : FamilyTablet {};
TEST_F(FamilyDayTest, EachChildFindsItsOwnOnEachTablet)
{
    AddTwo();
    EXPECT_EQ(Coins("child1"), 42);
    EXPECT_EQ(Coins("child2"), 0);
    Kill();
    Play();
    EXPECT_EQ(Coins("child1"), 42);

    Take(1);                                               // new children come, with what they have won
    Play();
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(Coins("child1"), 42);
    EXPECT_EQ(Coins("child2"), 0);
    service.children.erase("child2");
    // The login brings the children as the service has them now. For the erased one Coins gives
    // -1, which differs from the 0 of a child without coins.
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(Coins("child2"), -1);

    Take(0);                                               // deleted there, gone here; after a log-out all are back
    Play();
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(Family().ProfileManager->Count(), 1);
    ASSERT_TRUE(Done(Family().GoToProfileMenu()));
    ASSERT_TRUE(Done(Family().LoginAccessController->Logout()));
    EXPECT_EQ(Family().ProfileManager->Count(), 0);
    EXPECT_FALSE(Family().LoginAccessController->LoggedIn());
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(Coins("child1"), 42);

    Engine::Focus(false);                                  // after a rest the cloud is asked again, for a moment
    Engine::SleepFor(6);
    // The spinner has to show by the time Focus returns, as no frame is stepped before the check.
    Engine::Focus(true);
    EXPECT_FALSE(Family().Spinner()->Sources().empty());
    EXPECT_TRUE(Wait(6, [] { return Family().Spinner()->Sources().empty(); }));
}
TEST_F(FamilyDayTest, WhatIsRefreshedDuringPlayCountsAtTheNextStart)
{
    Store("parent", false, false);
    service.children = {"child1"};
    Play();
    auto old = service.refresh["parent"];
    // The refresh puts a new refresh token in place of the old one at the service. No save is
    // asked for before Kill, so the refresh itself must store the new one, or the next start would
    // come with the old.
    auto refresh = Family().LoginAccessController->RefreshSession();
    ASSERT_TRUE(Done(refresh));
    EXPECT_NE(service.refresh["parent"], old);
    Kill();
    Play();
    EXPECT_EQ(Family().Session->Data->token->refresh_token, service.refresh["parent"]);
    EXPECT_TRUE(Done(Family().LoginAccessController->RefreshSession()));
}
struct Notes : CrashNotes {
    std::string user;
    void Note(std::string_view key, std::string_view value) override { if (key == "userid") user = value; }
};
TEST_F(FamilyDayTest, AFailedLoginChangesNothing)
{
    auto notes = std::make_shared<Notes>();
    // Set before Play, because the user id is noted during the start.
    TheBridges().crashNotes = notes;
    Store("parent", false, false);
    service.children = {"child1"};
    Play();
    EXPECT_EQ(notes->user, "parent");
    auto& data = *Family().Session->Data;
    auto token = data.token;
    for (auto mood : {FamilyService::Broken, FamilyService::CutAfterToken, FamilyService::Nonsense}) {
        // The token is granted directly, so the login already holds one and fails in what comes
        // after it.
        auto stranger = std::make_shared<AuthorizationToken>(FromJson<AuthorizationToken>(service.Grant("anon2"), JsonForm::Save));
        service.mood = mood;
        auto login = Family().LoginService->LoginWithBrowserToken(stranger);
        ASSERT_TRUE(Wait(5, [] { return Family().UserDialogManager()->RequestCount() == 1; }));    // the parent reads it
        Family().UserDialogManager()->DestroyAllRequests();
        ASSERT_TRUE(Wait(5, [&] { return login.Done(); }));
        EXPECT_TRUE(login.Failed());
        login.state->watched = true;
        EXPECT_EQ(Family().LoginAccessController->CurrentUserID(), "parent");
        // Compares pointers: the very token object from before must still be in place.
        EXPECT_EQ(data.token, token);
        EXPECT_EQ(data.deviceSecret, "secret-parent");
        EXPECT_EQ(data.userId(), "parent");
        EXPECT_EQ(Family().ProfileManager->Count(), 1);
    }
}
