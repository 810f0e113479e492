/*
 * Plays logins, games and log-outs through the app's scenes, kills or pauses the app at chosen
 * frames, and checks which coins, language and screen are found afterwards. The fixture's helpers
 * press buttons and wait, and each starts from the screen where the one before ended, so their
 * order within a test matters. The stubs for cloud, network and account server are shared state:
 * tests set delays and errors on them, and Restart carries the cloud's records into the next run.
 * In the tests about another tablet, Win sets the coins here, "OtherTablet" puts a game with ten
 * more into the cloud, and the final count tells which game opened.
 */
#include "account/Fakes.h"
#include "account/installers/AccountServicesScriptableInstaller.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/profiles/ProfileExtensions.h"
#include "account/teacher/ProfileImport.h"
#include "cloud/storage/CloudStorageStubs.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::AccountServices {
using Duvorov::ProfileContextManager;

// The app is killed at any step of a login or log-out, and starts again with what the tablet and the cloud hold
class SecondDayTest : public TrialSchoolTest {
protected:
    static bool IsOpen(const char* screen) { auto* o = Find(screen); return o && o->IsActiveInTree() && o->Get<nimbal::ViewSystem::View>()->Visible(); }
    // The frames before the touch let a screen that has just appeared settle. None follow it, so a
    // caller can count frames from the touch itself and kill the app partway through the login.
    static void Come(const char* way)
    {
        Engine::Step(30);
        Touch(way);
    }
    static void Press(const char* path)
    {
        Engine::Step(30);
        Find(path)->Get<Button>()->Click();
        Engine::Step(30);
    }
    // The cloud's records are copied out before Kill and added to the stub that is found after the
    // login scene has loaded and run a frame, so the cloud outlives the app. The mode is set on
    // the installer before that scene loads, which lets a test start the same tablet again as
    // another build.
    void Restart(const char* mode = "Account/Full")
    {
        auto cloud = The<Tamboro::CloudStorage::Stubs::ICloudStorageStub>()->All();
        Kill();
        Content::AddFolder(SourceFolder() / "tools/assets");
        auto root = Content::Load<Installers::AccountServicesScriptableInstaller>("Account/Root");
        root->loginAccessMode = Content::Load<Installers::LoginAccessMode>(mode);
        LoadScene("ScLoginAccess");
        Engine::Step();
        for (auto& r : cloud) The<Tamboro::CloudStorage::Stubs::ICloudStorageStub>()->Add(r);
    }
    static bool Plays() { return ProfileContextManager::Instance && Scenes::Active()->name.starts_with("ScIntro"); }
    // Answers whichever screen is open, one at a time, until the game's scene is active. It
    // therefore works from a first login, from the greeting and after a restart in the middle of
    // either, and callers need not know which screens will come.
    static bool PupilPlays()
    {
        auto next = [] {
            if (Asks()) Come("Satchel");
            else if (IsOpen("Welcome back")) Press("Welcome back/Column/Bag");
            else if (IsOpen("Join class")) Press("Join class/Later");
            else if (IsOpen("My picture")) Press("My picture/Column/Editor/Done");
            return Plays();
        };
        return WaitFor(next);
    }
    // Gets to the menu first, logging in as a teacher only if the app asks who comes. The pupil is
    // imported when the profile is missing, so later calls with the same id go straight to the
    // selector.
    static bool TeachersPupilPlays(const char* id)
    {
        if (!WaitFor([] { return Asks() || Scenes::Active()->name == "MainMenu"; })) return false;
        if (Asks()) Come("Teacher");
        if (!WaitFor([] { return Scenes::Active()->name == "MainMenu"; })) return false;
        auto profiles = The<Tamboro::Profiles::IProfileManager>();
        if (!profiles->Get(id)) {
            LoadScene("ProfileManagement");
            Press("Add pupils");
            Engine::Step(30);
            // Every row is set, not just the wanted one, so that a row which was selected before
            // is cleared and no other pupil is added along with this one.
            for (auto* row : FindFirst<Profiles::Views::ProfileImportView>()->ProfileItems()) row->SetSelected(row->Profile().id == id);
            Engine::Step(2);
            Press("Foot/Add");
            WaitFor([&] { return profiles->Get(id) != nullptr; });
            LoadScene("MainMenu");
        }
        Engine::Step(60);
        // The current profile is set directly instead of by a tap in the selector, and this has to
        // happen before Play is pressed.
        profiles->SetCurrent(profiles->Get(id));
        Press("Selector/Play");
        return WaitFor(Plays);
    }
    static void Win(int coins) { ProfileContextManager::Status()->SetCoins(coins); ProfileContextManager::Status()->Save(); }      // no file has them yet
    // Quit is started but not awaited; the frames that follow carry it out. With a slow or broken
    // network, sending may still be unfinished when this returns.
    static void Leave()
    {
        Detach(Tamboro::Profiles::Session::IProfileSessionManagerExtensions::GetCurrent(*The<Tamboro::Profiles::Session::IProfileSessionManager>())->Quit());
        Engine::Step(400);
    }
    // Leaves her playing with 4 coins while the cloud holds 14: she wins 4, another tablet adds
    // ten, and the network fails before she taps the greeting, so the old game opens. It has to be
    // void, because ASSERT_TRUE returns without a value.
    static void PlayTheOldOne()                            // the network comes back when she has begun
    {
        ASSERT_TRUE(PupilPlays());
        Win(4);
        Sleep(1);
        Leave();
        Press("OtherTablet");                              // ten coins
        auto line = The<Tamboro::CloudStorage::Stubs::INetworkStub>();
        line->networkError = true;
        Engine::Step(300);
        Press("Welcome back/Column/Bag");
        ASSERT_TRUE(WaitFor(Plays));
        Engine::Step(200);
        line->networkError = false;
    }
    static bool IsCovered() { return Find("MozzleWall(Clone)") != nullptr; }
    static Task<Nimbal::LoginAccess::User> LogOut(bool isForced = false) { return The<Nimbal::LoginAccess::ILoginAccessController>()->Logout({}, isForced); }
    // Waits for both the task and the login scene, as either may come before the other.
    static bool IsOut(Task<Nimbal::LoginAccess::User> logout) { return WaitFor([&] { return logout.Done() && Scenes::Active()->name == "ScLoginAccess"; }); }
    // With framesAfter at 0 the test gets control back before the first frame after waking, and
    // can watch or change what happens from there.
    static void Sleep(double seconds, int framesAfter = 300)
    {
        Engine::Pause(true);
        Engine::SleepFor(seconds);
        Engine::Pause(false);
        Engine::Step(framesAfter);
    }
    static auto Locales() { return The<Nimbal::Glocalization::LocaleManager>(); }
    static std::string Language() { return Locales()->CurrentLocaleUI()->cultureName; }
};
TEST_F(SecondDayTest, APupilFindsTheCoinsWheneverTheAppIsKilled)
{
    int coins = 0;
    // Each round kills the app twice after the same number of frames, first during the log-out and
    // then during the login. Coins go up by one a round: the round with 25 frames must begin with
    // the 1 coin won in the round with 0.
    for (int steps : {0, 25, 60, 100, 200}) {
        SCOPED_TRACE(steps);
        ASSERT_TRUE(PupilPlays());
        EXPECT_EQ(ProfileContextManager::Status()->Coins(), coins);
        Win(++coins);
        auto logout = LogOut();
        Engine::Step(steps);
        Restart();

        ASSERT_TRUE(PupilPlays());
        EXPECT_EQ(ProfileContextManager::Status()->Coins(), coins);
        logout = LogOut();
        // This log-out is allowed to finish, since the second kill is meant to hit the login that
        // follows it.
        ASSERT_TRUE(WaitFor([&] { return logout.Done() && Asks(); }));
        Come("Satchel");
        Engine::Step(steps);
        Restart();
    }
    Take(LogType::Exception);                              // logged in, but without a profile
}
TEST_F(SecondDayTest, ATeachersLogoutKeepsWhatAChildHasJustWon)
{
    int coins = 0;
    for (int steps : {0, 30, 80, 200}) {
        SCOPED_TRACE(steps);
        ASSERT_TRUE(TeachersPupilPlays("p4"));
        EXPECT_EQ(ProfileContextManager::Status()->Coins(), coins);
        Win(++coins);
        auto logout = LogOut();
        Engine::Step(steps);
        Restart();
    }
    // Each round checks the coins of the round before, so the last kill, after 200 frames, needs
    // this extra look: 4 coins after four rounds.
    ASSERT_TRUE(TeachersPupilPlays("p4"));
    EXPECT_EQ(ProfileContextManager::Status()->Coins(), coins);
}
TEST_F(SecondDayTest, TheCoinInAChildsHandIsStillHersWhenTheServerRefusesTheSession)
{
    for (bool teaches : {false, true}) {
        SCOPED_TRACE(teaches);
        auto plays = [&] { return teaches ? TeachersPupilPlays("p4") : PupilPlays(); };
        ASSERT_TRUE(plays());
        Win(35);
        Sleep(1);
        LoadScene("ScPuzzle");
        Engine::Step(60);
        // Touching the column takes ten coins out of the purse, 35 to 25, and they are not spent
        // yet. The forced log-out comes at this moment, and the next login must show 35 again.
        Find("Columns/Column1/Top")->Get<Duvorov::Touchable>()->OnTouchDown();
        EXPECT_EQ(ProfileContextManager::Status()->Coins(), 25);
        ASSERT_TRUE(IsOut(LogOut(true)));
        ASSERT_TRUE(plays());
        EXPECT_EQ(ProfileContextManager::Status()->Coins(), 35);
        // An ordinary log-out brings the app back to the login, where the teacher's round has to
        // start.
        ASSERT_TRUE(IsOut(LogOut()));
    }
}

// ---- other tablets, other builds ------------------------------------------------------------------------------------
TEST_F(SecondDayTest, WhereNobodyPlaysTheNewestGameIsThereInTheMorning)
{
    struct { bool teaches; float line; int patience; bool isLate; double slept = 36000; float server = 0.3f; bool isCut = false; } cases[] = {         // the teacher's menu, or the greeting; seconds; frames; without a network at first; the account server's seconds; while it is taken
        {false, 0.1f, 300, false}, {true, 0.1f, 300, false}, {false, 1, 1, false}, {true, 2, 60, false}, {false, 0.1f, 60, true}, {true, 0.1f, 60, true}, {false, 1, 300, false, 0}, {true, 1, 300, false, 0},
        {false, 3, 300, false}, {true, 3, 300, false}, {false, 4, 60, false}, {false, 2, 300, false, 0}, {true, 2, 300, false, 0},          // on its way when she taps
        {false, 0.1f, 300, true, 0}, {true, 0.1f, 300, true, 0}, {false, 4, 300, false, 0, 0.3f, true},            // too late for her tap
        {false, 2, 300, false, 0, 60}, {true, 2, 300, false, 0, 60}};
    auto line = The<Tamboro::CloudStorage::Stubs::INetworkStub>();
    auto server = The<Nimbal::Backend::UserBackend::Testing::NetworkStub>();
    for (auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.teaches << " " << c.patience << " " << c.isLate << " " << c.slept);
        ASSERT_TRUE(c.teaches ? TeachersPupilPlays("p4") : PupilPlays());
        // The count is relative, because coins stay from one round to the next. A child who begins
        // with 0 wins 4 and gets ten from the other tablet, so 14 is expected.
        int coins = ProfileContextManager::Status()->Coins() + 4;
        Win(coins);
        Sleep(1);
        server->delay = c.server;
        Leave();
        Press("OtherTablet");                              // ten coins
        line->delay = c.line;
        line->networkError = c.isLate;
        line->singleError = c.isCut;
        Sleep(c.slept, c.patience);
        Press(c.teaches ? "Selector/Play" : "Welcome back/Column/Bag");
        ASSERT_TRUE(WaitFor(Plays));
        // Where the network is there from the beginning, the newest game must be open as soon as
        // she plays. In the other cases she may begin with the old one, and the count is checked
        // only further down.
        if (!c.isLate && !c.isCut) { EXPECT_EQ(ProfileContextManager::Status()->Coins(), coins + 10) << "her tap waits for it"; }
        line->networkError = false;
        if (c.isCut) {
            // The cover opens on the old game and closes again for the newer one. The network goes
            // at that moment and stays away, yet the ten coins must be there after the wait.
            ASSERT_TRUE(WaitFor([] { return !IsCovered(); }) && WaitFor(IsCovered));
            line->networkError = true;
            Engine::Step(600);
        }
        Engine::Step(600);
        EXPECT_EQ(ProfileContextManager::Status()->Coins(), coins + 10);
        // Set back before the log-out, which would otherwise meet the account server's 60 seconds
        // in the last two cases.
        server->delay = 0.3f;
        ASSERT_TRUE(IsOut(LogOut()));
    }
}
TEST_F(SecondDayTest, InClassATapWaitsForTheNewestGameThatWasRefusedWhileSheLastPlayed)
{
    ASSERT_TRUE(TeachersPupilPlays("p4"));
    Win(4);
    Sleep(1);
    Press("OtherTablet");
    // Her fifth coin is won on the old game, after the other tablet has stored 14. The newer game
    // replaces hers and is not added to it, so 14 is expected at the end, not 15.
    Win(5);
    Sleep(1, 120);
    The<Tamboro::CloudStorage::Stubs::INetworkStub>()->delay = 3;
    // Leave would run 400 frames here and could use up the three seconds that the tap is supposed
    // to wait for.
    Detach(Tamboro::Profiles::Session::IProfileSessionManagerExtensions::GetCurrent(*The<Tamboro::Profiles::Session::IProfileSessionManager>())->Quit());
    ASSERT_TRUE(WaitFor([] { return Scenes::Active()->name == "MainMenu" && !IsCovered(); }));
    Press("Selector/Play");
    ASSERT_TRUE(WaitFor(Plays));
    EXPECT_EQ(ProfileContextManager::Status()->Coins(), 14);
}
// She began without a network, and her tap waits for it
TEST_F(SecondDayTest, TheNewestGameClosesTheCoverOnceAfterARest)
{
    PlayTheOldOne();
    The<Tamboro::CloudStorage::Stubs::INetworkStub>()->delay = 3;
    Sleep(30, 0);
    float end = Now() + 15;
    int closed = 0;
    for (bool is = false, was = false; Now() < end; was = is) {
        Engine::Step();
        is = IsCovered();
        // Counts only the frames where the cover appears, not those where it stays: absent, there,
        // there, absent, there would make 2.
        closed += is && !was;
    }
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(ProfileContextManager::Status()->Coins(), 14);
}
TEST_F(SecondDayTest, TheNewestGameOpensThoughTheTabletIsLaidAsideAsItIsTaken)
{
    ASSERT_TRUE(PupilPlays());
    Win(4);
    Sleep(1);
    Press("OtherTablet");
    auto line = The<Tamboro::CloudStorage::Stubs::INetworkStub>();
    line->delay = 6;                                       // too slow to take it
    Sleep(30, 0);
    // The session is gone once the old game has been closed for the newer one. The second sleep
    // has to fall into this gap, when neither game is open.
    auto isTaken = [] { return !Tamboro::Profiles::Session::IProfileSessionManagerExtensions::GetCurrent(*The<Tamboro::Profiles::Session::IProfileSessionManager>()); };
    ASSERT_TRUE(WaitFor(isTaken));
    Engine::Step(60);
    line->delay = 0.1f;
    Sleep(30, 900);
    EXPECT_EQ(ProfileContextManager::Status()->Coins(), 14);
}
TEST_F(SecondDayTest, ALogoutIsCarriedOutWhileTheNewestGameIsAboutToOpen)
{
    PlayTheOldOne();
    The<Tamboro::CloudStorage::Stubs::INetworkStub>()->delay = 1;
    // The log-out starts when the cover has closed for the newer game, so both want to change the
    // scene at once, and the log-out has to win.
    ASSERT_TRUE(WaitFor(IsCovered));
    EXPECT_TRUE(IsOut(LogOut()));
}
TEST_F(SecondDayTest, TheGameOfAChildWhomTheServerRefusedStaysShut)
{
    ASSERT_TRUE(PupilPlays());
    Win(4);
    Locales()->SetLocaleUI("fi-FI");
    Sleep(1);
    ASSERT_TRUE(IsOut(LogOut(true)));
    Engine::Step(120);
    // The newer game reaches the cloud after the refusal. Neither this nor waking up may open a
    // game while the app asks who comes, and the child's Finnish must not stay behind for the next
    // one.
    Press("OtherTablet");
    Sleep(30);
    EXPECT_TRUE(Asks());
    EXPECT_FALSE(ProfileContextManager::Instance);
    EXPECT_EQ(Language(), "en-US");
}
// The server's answer comes while she taps
TEST_F(SecondDayTest, WhoeverIsRefusedAtTheGreetingFindsTheLogin)
{
    for (auto* tapped : {"Column/Bag", "Not me"}) for (int steps : {0, 30}) {
        SCOPED_TRACE(std::string(tapped) + " " + std::to_string(steps));
        ASSERT_TRUE(PupilPlays());
        Win(4);
        Sleep(1);
        LoadScene("ScLoginAccess");
        ASSERT_TRUE(WaitFor([] { return IsOpen("Welcome back"); }));
        Engine::Step(60);
        // Clicked directly, because Press would run 30 more frames and the round with 0 could not
        // refuse her right at the tap.
        Find(std::string("Welcome back/") + tapped)->Get<Button>()->Click();
        Engine::Step(steps);
        // "Not me" may have logged her out already, and then there is no session left to refuse.
        if (The<Nimbal::LoginAccess::ILoginAccessController>()->LoggedIn()) { ASSERT_TRUE(IsOut(LogOut(true))); }
        EXPECT_TRUE(WaitFor(Asks));
        // The login must still be there after these frames, so that a game which was already on
        // its way cannot open late.
        Engine::Step(300);
        EXPECT_TRUE(Asks());
        EXPECT_FALSE(ProfileContextManager::Instance);
        for (auto& line : Take(LogType::Exception)) ADD_FAILURE() << line;
    }
}
TEST_F(SecondDayTest, ATabletThatGetsAnotherBuildLetsTeachersIn)
{
    for (auto* mode : {"Account/Teachers", "Account/Offline"}) {
        SCOPED_TRACE(mode);
        ASSERT_TRUE(PupilPlays());
        ASSERT_TRUE(IsOut(LogOut()));
        Restart(mode);
        Engine::Step(90);
        Come("Satchel");
        EXPECT_TRUE(WaitFor([] { return Scenes::Active()->name == "MainMenu"; }));
        auto logout = LogOut();
        // Only the task is awaited here, not the login scene that IsOut asks for as well.
        ASSERT_TRUE(WaitFor([&] { return logout.Done(); }));
        Restart();
    }
}
TEST_F(SecondDayTest, APupilStaysOneWhenHerTabletGetsATeachersBuild)
{
    ASSERT_TRUE(PupilPlays());
    // She has not logged out, so the new build finds her session and must go on to the game
    // without asking.
    Restart("Account/Teachers");
    EXPECT_TRUE(WaitFor(Plays)) << "she would see the teacher's menu";
}
// There is no log-out: a language that got lost could never be chosen again
TEST_F(SecondDayTest, OfflineChildrenWhomATeacherAddsTheNextDaySpeakAsHeDidAtTheLogin)
{
    Restart("Account/Offline");
    Engine::Step(90);
    Locales()->SetLocaleUI("fi-FI");
    Come("Satchel");
    ASSERT_TRUE(WaitFor([] { return Scenes::Active()->name == "MainMenu"; }));
    Sleep(1);
    Restart("Account/Offline");
    // No tap is needed after this restart: the menu opens by itself, and the language chosen at
    // the login has to survive that way in.
    ASSERT_TRUE(WaitFor([] { return Scenes::Active()->name == "MainMenu"; }));
    LoadScene("ProfileManagement");
    Engine::Step();
    EXPECT_EQ(Language(), "fi-FI");
}
TEST_F(SecondDayTest, WhatAChildWinsOnATeachersTabletIsSentAtOnce)
{
    ASSERT_TRUE(TeachersPupilPlays("p4"));
    Restart("Account/Teachers");
    ASSERT_TRUE(TeachersPupilPlays("p4"));
    // Looks for the amount in the stored bytes of each record. It compares only the beginning of
    // the number, so "7" would fit 70 too; amounts in this test should stay single digits.
    auto isSent = [](const std::string& coins) {
        auto sent = The<Tamboro::CloudStorage::Stubs::ICloudStorageStub>()->All();
        return std::ranges::any_of(sent, [&](auto& r) { return std::string(r->data.begin(), r->data.end()).find("\"m_money\":" + coins) != std::string::npos; });
    };
    Win(7);
    Sleep(1);
    EXPECT_TRUE(isSent("7"));
    Win(8);
    Leave();
    EXPECT_TRUE(isSent("8")) << "another tablet would lack it";
    auto line = The<Tamboro::CloudStorage::Stubs::INetworkStub>();
    ASSERT_TRUE(TeachersPupilPlays("p4"));
    line->networkError = true;
    Win(9);
    Leave();
    // She wakes up still without a network, so the 9 coins can only be sent after it returns, when
    // no session is open to ask for it.
    Sleep(30, 60);
    line->networkError = false;
    Engine::Step(1500);
    EXPECT_TRUE(isSent("9")) << "nobody plays now";
    Locales()->SetLocaleUI("fi-FI");
    Engine::Step(60);
    ASSERT_TRUE(IsOut(LogOut()));
    EXPECT_EQ(Language(), "en-US") << "the next teacher's children would get it";
}
}
