/*
 * Follows coins through the purse: dragged onto a level's price, dropped, given back, won and
 * saved. The tests share one idea of ownership, where a coin is in the balance, on its way, or
 * already paid into a price that isn't settled. Balance, price and save file are read at chosen
 * frames to see that no coin is lost or counted twice between these places. The last test does the
 * same with hundreds of random touches.
 */
#include "creatures/Voice.h"
#include "creatures/services/ScLoading.h"
#include "engine/base/Files.h"
#include "hub/HubRoom.h"
#include "hub/puzzle/ScPuzzle.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
// The shared header only announces the description of GameBehind; it is given here.
DESCRIBE(GameBehind, Component) {}
using State = IBT_Tirette::State;

class PurseTest : public HubRoom {
protected:
    // A level that costs so much, its page turned to
    std::string LevelFor(int price)
    {
        // Entries can be null, since short pages are filled up. The page is turned at once,
        // because the callers go on to aim at the level's button.
        for (size_t page = 0; page < List().shownCategories.size(); ++page) for (auto& entry : List().shownCategories[page].m_LOnePuzzle)
            if (entry && entry->m_Price == price) { TurnTo(int(page)); return entry->m_Filename; }
        ADD_FAILURE() << "no level costs " << price;
        return "";
    }
    // The level's page must be showing, and the name must be known: GetIndex answers -1 for
    // others, which is no index into the buttons.
    static Vector2 Button(const std::string& level) { return Pixels(List().m_LBTLaunchPzl[size_t(List().GetIndex(level))]->object().Position()); }
    // Column 0 holds the ones, column 1 the tens.
    static Vector2 Coin(int column) { return Pixels(("Columns/Column" + std::to_string(column) + "/Top").c_str()); }
    static int CoinsInFile()
    {
        auto text = Files::ReadText(Files::DataFolder() / "data" / ("profile_" + ProfileContextManager::Instance->Profile->Id() + ".json"));
        return std::stoi(text.substr(text.find("\"m_money\":") + 10));
    }
};

TEST_F(PurseTest, FiveCoinsOpenALevelForFive)
{
    Open(9);
    auto level = LevelFor(5);
    auto s = List().GetStatus(level);
    for (int left : {4, 3, 2, 1, 0}) {
        Drag(Coin(0), Button(level));
        // The price falls as soon as the coin is dropped, while its label is given 70 more frames
        // to follow.
        EXPECT_EQ(s->m_CurrentPrice, left);
        Engine::Step(70);
        auto& text = List().m_LBTLaunchPzl[size_t(List().GetIndex(level))]->m_TxtPrice->text;
        EXPECT_EQ(text, left ? std::to_string(left) : "");
    }
    // 9 - 5 = 4, in the file as well. The tap that follows starts the level and must not charge
    // again.
    EXPECT_EQ(Profile().Coins(), 4);
    EXPECT_EQ(CoinsInFile(), 4);
    Tap(Button(level));
    EXPECT_EQ(static_cast<GameBehind&>(*ILevelMode::Instance).level, level);
    EXPECT_EQ(Profile().Coins(), 4);
}
// Each coin lands while the tag is still swollen from the last one
TEST_F(PurseTest, QuickCoinsOpenALevelForSeven)
{
    Open(9);
    auto level = LevelFor(7);
    // With the 14 frames of the drag, a coin comes every 42 frames, against 84 in the test before.
    for (int i = 0; i < 7; ++i) { Drag(Coin(0), Button(level)); Engine::Step(28); }
    Engine::Step(60);
    Tap(Button(level));
    EXPECT_EQ(static_cast<GameBehind&>(*ILevelMode::Instance).level, level);
    EXPECT_EQ(Profile().Coins(), 2);
}
TEST_F(PurseTest, WhoLeavesWhilePayingHasAllCoinsAgain)
{
    Open(9);
    auto level = LevelFor(5);
    for (int i = 0; i < 3; ++i) { Drag(Coin(0), Button(level)); Engine::Step(60); }
    EXPECT_EQ(Profile().Coins(), 6);
    LoadScene("ScIntroMarket");
    Engine::Step(30);
    Enter();
    // Three coins were paid and 6 were left. The price wasn't settled, so leaving returns the
    // three and sets the price back to 5.
    EXPECT_EQ(Profile().Coins(), 9);
    EXPECT_EQ(List().GetStatus(level)->m_CurrentPrice, 5);
}
TEST_F(PurseTest, WhoTapsAPriceAgainHearsOneVoice)
{
    Open(9);
    auto level = LevelFor(5);
    auto purse = Pixels(Find("Purse/Front")->Position() - Vector3{0, 0.4f, 0});
    Voice::Say({"7", "PLUS", "3", "10"}, Voice::Option::WIN);         // as the curtain fell
    // Each pair is a place and the frames to wait before tapping it. The price is tapped twice and
    // the purse twice, at different distances, so a new voice meets an older one at several
    // moments.
    for (auto [at, wait] : {std::pair(Button(level), 55), {Button(level), 55}, {purse, 5}, {purse, 15}}) {
        Engine::Step(wait);
        Tap(at);
        Engine::Step(5);
        // Counts the sources now playing a spoken clip. More than one would mean that a tap didn't
        // silence the voice before it, none that it wasn't answered.
        EXPECT_EQ(std::ranges::count_if(FindAll<SoundSource>(), [](auto* s) { return s->IsPlaying() && s->clip->path.find("/Duvorov/") != std::string::npos; }), 1);
    }
}
TEST_F(PurseTest, WhatWasWonIsNamedAfterTheSumThatWonIt)
{
    Open(2);
    CoinManager coins(Content::Load<Template>("Prefab/Coin"), &*List().m_MP);
    coins.PlopCoin(1, {0, 6, 1});
    Engine::Step(5);
    Voice::Say({"7", "PLUS", "3", "10"}, Voice::Option::WIN);
    // Collecting starts while the sum is still being spoken, so the announcement of the coins has
    // to wait its turn.
    coins.GetAll();
    std::string heard;
    for (int i = 0; i < 300; ++i) {
        Engine::Step();
        for (auto& name : Sound::TakeBegun()) if (name.find("/Duvorov/") != name.npos) heard += name.substr(name.rfind('/') + 1) + " ";
    }
    // First the whole sum with its WIN, then the new balance: 2 coins plus the 1 that was won make
    // 3.
    EXPECT_EQ(heard, "7 LIAISON PLUS 3 LIAISON 10 WIN 3 WIN ");
}
TEST_F(PurseTest, ATenPaysAndChangeComesBack)
{
    Open(12);
    auto level = LevelFor(5);
    Drag(Coin(1), Button(level));
    Engine::Step(150);
    // The ten covers the price of 5 and the other 5 come back: 12 - 5 = 7. The long wait lets the
    // change arrive.
    EXPECT_EQ(Profile().Coins(), 7);
    EXPECT_EQ(List().GetStatus(level)->m_CurrentPrice, 0);
}
TEST_F(PurseTest, ACoinDroppedBesideComesBack)
{
    Open(10);
    EXPECT_EQ(BT_Purse::Instance->OnTheWay(), 0);
    Input::PressFinger(1, Coin(1));
    Engine::Step(3);
    // The held ten has left the balance, yet the file written on losing focus below must still
    // count it.
    EXPECT_EQ(Profile().Coins(), 0);
    EXPECT_EQ(BT_Coin::m_ACoinIsInMouse, 10);
    EXPECT_TRUE(::Find("Columns/Column1")->IsActive());    // the held coin keeps its place
    Engine::Focus(false);
    EXPECT_EQ(CoinsInFile(), 10);
    Engine::Focus(true);
    Input::LiftFinger(1);
    Engine::Step(90);
    EXPECT_EQ(Profile().Coins(), 10);
}
// A reward is the child's from the moment it pops
TEST_F(PurseTest, CoinsInTheAirAreSavedAtAPauseAndWhenTheSceneIsLeft)
{
    Open(2);
    auto coins = std::make_unique<CoinManager>(Content::Load<Template>("Prefab/Coin"), &*List().m_MP);
    coins->PlopCoin(23, {0, 6, 1});
    // 23 = 2 * 10 + 3 * 1, so five coins.
    EXPECT_EQ(coins->GetNbCoin(), 5);                      // two tens and three ones
    Engine::Step(5);
    coins->GetAll();
    Engine::Step(3);
    Engine::Pause(true);
    // The file holds 2 + 23 = 25 although the balance hasn't reached it yet, so saving has to
    // count the coins in flight.
    EXPECT_EQ(CoinsInFile(), 25);
    Engine::Pause(false);
    Engine::Step();
    EXPECT_LT(Profile().Coins(), 25);                      // they still fly
    Engine::Step(120);
    EXPECT_EQ(Profile().Coins(), 25);
    coins->PlopCoin(7, {0, 6, 1});
    Engine::Step(5);
    // These seven were never collected. Destroying their manager must hand them over, which gives
    // 25 + 7 = 32.
    coins.reset();
    LoadScene("ScIntroMarket");
    Engine::Step(30);
    EXPECT_EQ(Profile().Coins(), 32);
}
// Also of one that the child is surprised with a moment after the win, now and then
TEST_F(PurseTest, AWonPuzzleIsPaidThoughTheAppIsKilledAtAnyMoment)
{
    // What the child has at this moment, whether landed or still flying; the file has to match
    // this sum on each frame.
    auto owned = [] { return Profile().Coins() + BT_Purse::Instance->OnTheWay(); };
    int wins = 0;
    // The surprise comes by chance, so wins are repeated until one brings it. The limit lets the
    // test fail after 39 wins without a surprise instead of running on.
    for (bool surprised = false; !surprised; ) {
        ASSERT_LT(++wins, 40);
        LoadScene("ScPuzzle");
        Engine::Step(60);
        BT_Tirette::Instance->SetState(State::Up);
        Engine::Step(60);
        for (auto* piece : ScPuzzle::Instance->m_Pzl->GetFreePiece()) piece->Filled();
        Engine::Step(2);
        // Taken two frames after the win, when its normal reward is already counted. If the sum
        // grows within the next 60 frames, that was the surprise.
        int reward = owned();
        for (int i = 0; i < 60; ++i) {
            ASSERT_EQ(CoinsInFile(), owned()) << "after " << i << " frames";
            Engine::Step();
        }
        surprised = owned() > reward;
    }
}
TEST_F(PurseTest, RewardsPopAsFewCoins)
{
    Open(0);
    CoinManager coins(Content::Load<Template>("Prefab/Coin"), &*List().m_MP);
    // 14 still pops as ones, while 15 becomes five ones and a ten. 1234 gives 4 ones, 3 tens, 2
    // hundreds and a thousand, smallest first. Zero and negative counts pop nothing.
    struct { int count; std::vector<int> popped; } cases[] = {{14, std::vector<int>(14, 1)}, {15, {1, 1, 1, 1, 1, 10}}, {1234, {1, 1, 1, 1, 10, 10, 10, 100, 100, 1000}}, {0, {}}, {-3, {}}};
    for (auto& [count, popped] : cases) {
        coins.PlopCoin(count, {0, 6, 1});
        std::vector<int> values;
        for (auto& c : coins.coins) values.push_back(c->m_Value);
        EXPECT_EQ(values, popped) << count;
        coins.DestroyAllCoins();
    }
    // The coins were destroyed, not collected, and still they count: 14 + 15 + 1234 = 1263.
    EXPECT_EQ(Profile().Coins(), 14 + 15 + 1234);
}

// Wild hands on everything that the puzzle's scene has, its way out included: no coin is made, none is lost
TEST_F(PurseTest, CoinsAreConserved)
{
    auto enter = [] {
        LoadScene("ScPuzzle");
        Engine::Step(60);
    };
    enter();
    Profile().SetCoins(57);
    TurnTo(1);
    // A fixed seed, so that a failure after a certain touch can be repeated.
    Random chance(21);
    auto total = [&] {
        int sum = Profile().Coins() + BT_Purse::Instance->OnTheWay();
        // Coins paid into a level are the difference between its full and its current price. They
        // stay in the sum even when the level is open, so the total never changes by paying.
        for (auto& category : List().shownCategories) for (auto& entry : category.m_LOnePuzzle) if (entry) sum += entry->m_Price - List().GetStatus(entry->m_Filename)->m_CurrentPrice;
        return sum;
    };
    auto anywhere = [&]() -> Vector2 {
        switch (chance.Int(0, 30)) {
        case 0: return Pixels("BT_BackPzl");
        case 1: case 2: return Pixels("Handle");
        case 3: case 4: return Pixels(chance.Int(0, 2) ? "Left" : "Right");
        case 5: case 6: return {chance.Float(0, 768), chance.Float(900, 1024)};         // the strip
        case 7: case 8: return {chance.Float(0, 768), chance.Float(0, 1024)};
        // More than two thirds of the throws end up here, so that coins and level buttons get most
        // of the touches and prices really are paid.
        default: return chance.Int(0, 2) ? Coin(chance.Int(0, 2)) : Pixels(List().m_LBTLaunchPzl[size_t(chance.Int(0, 9))]->object().Position());
        }
    };
    int played = 0, left = 0;
    for (int i = 0; i < 250; ++i) {
        int finger = chance.Int(1, 3);                     // a second one comes now and then
        Input::PressFinger(finger, anywhere());
        Engine::Step(chance.Int(1, 4));
        // The scene can be left in the middle of a drag. The list is therefore checked before each
        // move, as anywhere() needs it to find its places.
        for (int moves = chance.Int(0, 4); moves > 0 && BT_ListPuzzle::Inst; --moves) { Input::MoveFinger(finger, anywhere()); Engine::Step(chance.Int(1, 6)); }
        // Now and then the finger is left on the screen and stays down into the touches that
        // follow.
        if (chance.Int(0, 12)) Input::LiftFinger(finger);
        Engine::Step(chance.Int(1, 30));
        if (Scenes::Active()->name != "ScPuzzle" || ScLoading::loader) {                // into the menu, and back
            Engine::Step(400);
            ASSERT_FALSE(BT_ListPuzzle::Inst);
            enter();
            ++left;
        }
        ASSERT_EQ(total(), 57) << "after touch " << i;
        // An open curtain means that a level was started. It is lowered again, so that the touches
        // go on meeting the purse and the list.
        if (BT_Tirette::Instance->m_State == State::Up) { BT_Tirette::Instance->SetState(State::Down); ++played; }
    }
    // Fingers may still be down from the loop. They are lifted and the last coins get time to land
    // before the purse must have nothing on the way.
    for (int finger : {1, 2}) Input::LiftFinger(finger);
    Engine::Step(200);
    if (!BT_ListPuzzle::Inst) enter();
    EXPECT_EQ(total(), 57);
    EXPECT_EQ(BT_Purse::Instance->OnTheWay(), 0);
    // These counts guard against an idle run: at least four levels played, the scene left twice
    // and two levels with a price paid in full. Otherwise an unchanged sum would prove little.
    EXPECT_GT(played, 3);
    EXPECT_GT(left, 1);
    EXPECT_GT(std::ranges::count_if(List().status->levels, [](auto& s) { return List().GetPtoPrice(s->m_Filename) > 0 && s->m_CurrentPrice == 0; }), 1);
    std::printf("%d levels played, the scene left %d times\n", played, left);
}
}
