/*
 * Plays the puzzle scene from choosing a level to the stored reward, by tapping on the screen and
 * filling the pieces directly. The fixture opens the scene with a known purse, picks a slot in the
 * list and solves the picture. The tests then follow coins, stars and level states through the
 * curtain, a reload of the scene or the save file. The profile outlives a scene, so what one
 * opening stores is met by the next.
 */
#include "engine/base/Files.h"
#include "hub/HubRoom.h"
#include "hub/puzzle/ScPuzzle.h"
#include "support/Levels.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
using State = IBT_Tirette::State;

// The picture puzzle behind its curtain, from the choice to the star
class HubPlayTest : public HubRoom {
protected:
    static void OpenPuzzle(int coins = 0)
    {
        LoadScene("ScPuzzle");
        Engine::Step(30);
        // Set after the scene has come up, so it replaces the balance the profile brought along.
        // With the default of 0, later checks can name plain sums.
        Profile().SetCoins(coins);
        Engine::Step(30);
    }
    static BT_Tirette& Curtain() { return *BT_Tirette::Instance; }
    static void Choose(int slot)
    {
        Tap(Pixels(List().m_LBTLaunchPzl[size_t(slot)]->object().Position()));
        // Two seconds at 60 frames each let the curtain get out of the way; the first test finds
        // it Up right after this.
        Engine::Step(120);
    }
    static void FillAll()
    {
        // Walks over a copy, so the loop holds even if filling a piece changes the puzzle's own
        // list. Empty entries and pieces already filled are passed over.
        for (auto& piece : std::vector(ScPuzzle::Instance->m_Pzl->LPieces())) if (piece && !piece->IsFilled()) piece->Filled();
        Engine::Step(5);
    }
    static std::string SaveFile() { return Files::ReadText(Files::DataFolder() / "data" / ("profile_" + ProfileContextManager::Instance->Profile->Id() + ".json")); }
};

TEST_F(HubPlayTest, AWinBringsCoinsAndAStar)
{
    OpenPuzzle();
    EXPECT_EQ(Curtain().m_State, State::Down);
    Choose(1);
    auto& game = *ScPuzzle::Instance;
    EXPECT_EQ(game.LoadedLevel(), "rings");
    EXPECT_EQ(Curtain().m_State, State::Up);
    EXPECT_TRUE(game.m_Pzl->IsResponsive);
    FillAll();
    EXPECT_TRUE(game.m_Pzl->Finished());
    // Waits in steps of 60 frames, at most 20 times, until the five reward coins have popped.
    for (int seconds = 0; seconds < 20 && game.coinManager->GetNbCoin() < 5; ++seconds) Engine::Step(60);
    ASSERT_EQ(game.coinManager->GetNbCoin(), 5);
    // Coins that lie there are not yet in the balance; they enter it when they are collected.
    EXPECT_EQ(Profile().Coins(), 0);
    bool sawPurse = false;
    // The curtain's return ends the loop, but not within the first 600 frames. The limit of 2400
    // frames keeps a curtain that never comes down from hanging the test.
    for (int i = 0; i < 60 * 40 && !(Curtain().IsFullDown && i > 600); ++i) {
        // One coin per 20 frames is tapped, the first that still exists, again from a copy of the
        // list.
        if (i % 20 == 0) for (auto& coin : std::vector(game.coinManager->coins)) if (coin) { Tap(Pixels(coin->object().Position())); break; }
        Engine::Step();
        sawPurse |= Curtain().m_State == State::Coin;
    }
    EXPECT_TRUE(sawPurse);
    EXPECT_TRUE(Curtain().IsFullDown);                     // the list is back by itself
    Engine::Step(240);
    EXPECT_EQ(Profile().Coins() % 5, 0);                   // one win in three pays twice
    EXPECT_GE(Profile().Coins(), 5);
    EXPECT_EQ(List().m_AStar[1].size(), 1u);
    EXPECT_EQ(StatusOf("rings").m_State, LevelStatus::State::Done);
}
TEST_F(HubPlayTest, APictureKeepsItsPageWhileTheNextOneComes)
{
    OpenPuzzle();
    Choose(1);
    Tap(Pixels("Handle"));
    Engine::Step(120);
    BT_ParseCategories::Instance->Move(1);
    Engine::Step(5);
    Tap(Pixels("Handle"));
    Engine::Step(2);
    Tap(Pixels("Page/Right"));                             // the curtain rises
    Engine::Step(120);
    EXPECT_EQ(Curtain().m_State, State::Up);
    // The page was set turning while the curtain was down, and the curtain rose again a few frames
    // later. Neither that nor the tap on the arrow may leave another category behind.
    EXPECT_EQ(List().m_CurrentCategorie, 0);
}
TEST_F(HubPlayTest, ABegunPictureKeepsItsNeedle)
{
    OpenPuzzle();
    Choose(1);
    ScPuzzle::Instance->m_Pzl->LPieces()[0]->Filled();
    Engine::Step(5);
    Tap(Pixels("BT_BackPzl"));
    Engine::Step(400);
    OpenPuzzle();
    // One filled piece is enough to mark the level as begun, and the mark must survive leaving the
    // scene and loading it again.
    EXPECT_TRUE(StatusOf("rings").m_IsWIP);
}
TEST_F(HubPlayTest, ARowIsPaidWithTheWinThatCompletesIt)
{
    OpenPuzzle();
    // These two are the neighbours of "rings", so winning it completes the row.
    for (auto* other : {"boat", "top"}) StatusOf(other).m_State = LevelStatus::State::Done;
    Choose(1);
    FillAll();
    Kill();
    LoadScene("ScPuzzle");
    Engine::Step(5);
    // Five coins for the win and two for the row. None was collected before the kill, so both sums
    // must have been stored with the win itself.
    EXPECT_EQ(Profile().Coins(), 5 + 2);
}
// Whatever comes in between
TEST_F(HubPlayTest, StarAndGainAreInTheSaveFile)
{
    enum { Pauses, Leaves, IsKilled, PausesAndIsKilled };
    struct { const char* what; int frames, how; } cases[] = {{"paused before the coins pop", 3, Pauses}, {"left before the coins pop", 3, Leaves}, {"paused while they lie there", 240, Pauses}, {"left while they lie there", 240, Leaves},
        {"killed at once", 6, IsKilled}, {"killed after 6 s", 360, IsKilled}, {"killed after a pause", 120, PausesAndIsKilled}};
    for (auto& t : cases) {
        OpenPuzzle(0);
        // Read anew for each case, because the cases before it have already added stars to the
        // same level.
        int stars = StatusOf("top").m_NbrStars;
        Choose(2);
        FillAll();
        Engine::Step(t.frames);
        if (t.how == Leaves) {
            Tap(Pixels("BT_BackPzl"));
            Engine::Step(400);
            ASSERT_FALSE(ScPuzzle::Instance) << t.what;
            // After leaving, the profile is written on request, once the puzzle is known to be
            // gone.
            ProfileContextManager::Instance->ProfileStorage->Save();
        } else if (t.how != IsKilled) Engine::Pause(true);
        if (t.how == PausesAndIsKilled) { Engine::Pause(false); Engine::Step(30); }
        // In the two plain kill cases nothing has asked for a save since the win, so the file must
        // already hold it at this moment.
        auto file = SaveFile();
        auto at = file.find("\"m_money\":");
        ASSERT_NE(at, std::string::npos);
        // 10 is the length of the key with its quotes and colon, so the number begins right behind
        // it; likewise 13 for the stars below.
        EXPECT_GE(std::stoi(file.substr(at + 10)), 5) << t.what;
        at = file.find("\"m_Filename\":\"top\"");
        ASSERT_NE(at, std::string::npos);
        // The search starts at the entry of "top", so the star count of a level listed earlier
        // isn't picked up.
        EXPECT_EQ(std::stoi(file.substr(file.find("\"m_NbrStars\":", at) + 13)), stars + 1) << t.what;
        // The engine has to run again before the next case opens its scene.
        if (t.how == Pauses) Engine::Pause(false);
    }
}
}
