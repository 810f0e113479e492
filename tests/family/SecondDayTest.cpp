/*
 * Kills and restarts the app at awkward moments, with or without a network, and checks that coins
 * and names survive on this tablet and reach the other one. Restart sets the network before the
 * start, so the start itself already meets it.
 */
#include "family/FamilyTablet.h"

// The app ends whenever it likes, and starts again with what the tablet holds
struct FamilySecondDayTest : FamilyTablet {
    // Turns frames into seconds, 60 to one: 40 frames wait for two thirds of a second.
    static void Frames(int n) { Wait(n / 60.0f, [] { return false; }); }
    void Restart(bool online = true)
    {
        Kill();
        service.mood = online ? FamilyService::Fine : FamilyService::Cut;
        line->networkError = !online;
        Start(online);
        Wait(10, [] { return (Where() == "ScIntroMarket" || Where() == "TamboroFamilyGameMenu") && IsFree(); });
    }
};
TEST_F(FamilySecondDayTest, ALogoutThatIsCutShortLosesNoChildsGame)
{
    AddTwo();
    int coins = 42;
    // The logout is cut off at four points. If the parent is still logged in, the next round's
    // first check looks at the coins, otherwise the tablet must be empty until the login. Coins go
    // from 42 to 46.
    for (int frames : {0, 5, 9, 40}) {
        SCOPED_TRACE(frames);
        EXPECT_EQ(Coins("child1"), coins);
        ProfileContextManager::Status()->SetCoins(++coins);
        ASSERT_TRUE(Done(Family().GoToProfileMenu()));
        auto logout = Family().LoginAccessController->Logout();
        Frames(frames);
        Restart();
        if (Family().LoginAccessController->CurrentUserID() == "parent") continue;
        EXPECT_EQ(Family().ProfileManager->Count(), 0);
        EXPECT_EQ(ProfileContextManager::Status()->Coins(), 0);
        ASSERT_TRUE(Done(Family().GoToProfileMenu()) && LogIn());
    }
    EXPECT_EQ(Coins("child1"), coins);
    EXPECT_EQ(Coins("child2"), 0);
}
TEST_F(FamilySecondDayTest, DaysWithoutANetworkAddUpAndReachTheOtherTablet)
{
    AddTwo();
    for (int day = 0; day < 3; ++day) {
        Restart(false);
        // Each day adds one coin to what the tablet kept: child1 goes 43, 44, 45 and child2 1, 2,
        // 3.
        for (auto& [child, before] : {std::pair("child1", 42), std::pair("child2", 0)}) {
            EXPECT_EQ(Coins(child), before + day);
            ProfileContextManager::Status()->SetCoins(before + day + 1);
            ASSERT_TRUE(Done(Family().GoToProfileMenu()));
        }
    }
    line->delay = 6;                                       // children don't wait for that
    Restart();                                             // into one child's game: all are sent
    // 15 seconds, enough for replies that take 6.
    Frames(900);
    line->delay = 0.05f;
    Take(1);
    Play();
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(Coins("child1"), 45);
    EXPECT_EQ(Coins("child2"), 3);
}
// The service has the children, but no cloud had the game when they were added
TEST_F(FamilySecondDayTest, AFewCoinsOnTheOtherTabletReplaceNoGame)
{
    line->networkError = true;
    AddTwo();
    line->networkError = false;
    Take(1);
    Play();
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(Coins("child1"), 0);
    ProfileContextManager::Status()->SetCoins(3);
    ASSERT_TRUE(Done(Family().GoToProfileMenu()));
    ASSERT_TRUE(Done(Family().ProfileManager->Synchronize({}, nullptr)));
    Take(0);
    Start();
    ASSERT_TRUE(Wait(10, [] { return Where() == "TamboroFamilyGameMenu" && IsFree(); })) << Where();
    // The cloud holds 3 coins and this tablet 42 that never got there; the 42 must stay.
    EXPECT_EQ(Coins("child1"), 42);
}
TEST_F(FamilySecondDayTest, ANewNameStaysWithoutANetwork)
{
    AddTwo();
    Coins("child1");
    service.names["child1"] = "Mia";
    Restart();
    // Two seconds online to fetch the name, which the next start can only take from the tablet.
    Frames(120);
    Restart(false);
    EXPECT_EQ(Family().ProfileManager->Get("child1")->Nickname(), "Mia");
}
