/*
 * Tests the level list behind the curtain: how stored states are fitted to the current table, what
 * a win opens and pays, and how pages turn and become a quilt. A last test drives the curtain
 * itself. Most tests write level states directly and then ask the list to refresh or to celebrate,
 * so no picture has to be solved. The kind of game decides which stored collection is used and
 * whether levels open one after another, so it is set before the scene is entered.
 */
#include "engine/base/Clock.h"
#include "hub/HubRoom.h"
#include "hub/list/BT_ShowPicture.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
using enum LevelStatus::State;
using GameType = LevelStatus::GameType;

class LevelListTest : public HubRoom {
protected:
    static std::string Name(int page, int slot) { return List().shownCategories[size_t(page)].m_LOnePuzzle[size_t(slot)]->m_Filename; }
    static LevelStatus& Status(int page, int slot) { return *List().GetStatus(Name(page, slot)); }
    static void Win(int page, int slot, int stars = 1)
    {
        // Writes the state alone: no reward, no opened neighbour, no redrawn page. A test that
        // needs those calls the list itself afterwards.
        Status(page, slot).m_State = Done;
        Status(page, slot).m_NbrStars = stars;
    }
    // Levels as an earlier visit stored them, then the visit of today
    void Return(const std::vector<std::pair<std::string, LevelStatus::State>>& stored, int page = 0)
    {
        // The first visit provides the profile to write to, the second one reads what was written.
        // Without the second, the list would still show the states from before.
        Enter();
        auto kept = std::make_shared<LevelStatusCollection>();
        for (auto& [name, state] : stored) {
            auto s = std::make_shared<LevelStatus>();
            s->m_Filename = name;
            s->m_State = state;
            s->m_GameType = GameBehind::kind;
            kept->levels.push_back(s);
        }
        // The key depends on the kind, so GameBehind::kind must be right before Return is called.
        ProfileContextManager::Instance->ProfileStorage->Set(Progression::LevelStatusKey(GameBehind::kind), kept);
        GameBehind::kind == GameType::Goose ? Profile().SetGooseMenuCurrentCategory(page) : Profile().SetPuzzleMenuCurrentCategory(page);
        Enter();
    }
};

TEST_F(LevelListTest, StoredStatusesFitTheTableOfToday)
{
    Enter();
    // Taken before the kind changes; the names serve for both kinds. Page 9, slot 8 is the far end
    // of the table.
    auto a = Name(0, 0), b = Name(0, 1), c = Name(0, 2), last = Name(9, 8);
    GameBehind::kind = GameType::Goose;
    // The last level is in none of the stored lists, so its column shows what a new level gets:
    // Closed while nothing is won, Virgin once a stored level is Done. The same holds for the
    // first level when the table grew at its beginning, and it is opened in any case when nothing
    // was won.
    struct { const char* what; std::vector<std::pair<std::string, LevelStatus::State>> stored; LevelStatus::State first, second, third, end; } cases[] = {
        {"first visit to the ladder", {}, Virgin, Closed, Closed, Closed},
        {"nothing won yet", {{a, Virgin}, {b, Closed}, {c, Closed}}, Virgin, Closed, Closed, Closed},
        {"one won, the table grew at its end", {{a, Done}, {b, Virgin}, {c, Closed}}, Done, Virgin, Closed, Virgin},
        {"the table grew at its beginning", {{b, Done}, {c, Virgin}}, Virgin, Done, Virgin, Virgin},
        {"the old first level is gone", {{b, Closed}, {a, Closed}}, Virgin, Closed, Closed, Closed}};
    for (auto& t : cases) {
        Return(t.stored);
        EXPECT_EQ(List().GetStatus(a)->m_State, t.first) << t.what;
        EXPECT_EQ(List().GetStatus(b)->m_State, t.second) << t.what;
        EXPECT_EQ(List().GetStatus(c)->m_State, t.third) << t.what;
        EXPECT_EQ(List().GetStatus(last)->m_State, t.end) << t.what;
    }
    GameBehind::kind = GameType::Puzzle;
    Return({{a, Closed}, {b, Locked}, {c, Done}}, 77);     // a page that is gone
    // Puzzles don't open one after another: Closed and Locked both become Virgin here, while Done
    // is kept.
    EXPECT_EQ(Status(0, 0).m_State, Virgin);
    EXPECT_EQ(Status(0, 1).m_State, Virgin);
    EXPECT_EQ(Status(0, 2).m_State, Done);
    // Page 77 doesn't exist, so both the list and the strip fall back to the first page.
    EXPECT_EQ(List().m_CurrentCategorie, 0);
    EXPECT_EQ(BT_ParseCategories::Instance->m_CatToGo, 0);
}
TEST_F(LevelListTest, AWinOpensTheNextLevelsThatWereStored)
{
    GameBehind::kind = GameType::Goose;
    Open(0);
    Win(0, 0);
    // With nine levels on a page, ten steps from slot 0 pass the eight others here and two on the
    // next page. Slot 1 there is the last to open and slot 2 stays closed.
    List().UnlockXNextLevel(Name(0, 0), 10);
    EXPECT_EQ(Status(1, 1).m_State, Virgin);               // on the next page
    EXPECT_EQ(Status(1, 2).m_State, Closed);
    List().UnlockXNextLevel("nothing", 3);
    // The first level is Done, so the second is the first open one; the unknown name above has
    // changed nothing about that.
    EXPECT_EQ(BT_ListPuzzle::GetFirstOpenLevelName(GameType::Goose), Name(0, 1));
}
TEST_F(LevelListTest, RowsAndColumns)
{
    Open(0);
    // The flags ask for row, column and page. Slot 4 is the centre of the three by three: its row
    // gives 3, 4, 5 and its column adds 1 and 7, without naming 4 twice.
    EXPECT_EQ(List().GetBroIndex(Name(0, 4), true, true, false), (std::vector{3, 4, 5, 1, 7}));
    for (int slot : {3, 4, 5}) Win(0, slot);
    EXPECT_TRUE(List().IsCompete(Name(0, 4), true, false, false));
    EXPECT_FALSE(List().IsCompete(Name(0, 4), false, true, false));
    // The states were changed behind the list's back, so the links between the buttons are right
    // only after a refresh.
    List().RefreshCurrentCat();
    EXPECT_TRUE(List().m_PZLLinkH[1]->IsOn());
    EXPECT_FALSE(List().m_PZLLinkH[0]->IsOn() || List().m_PZLLinkV[1]->IsOn());
    EXPECT_EQ(List().GetIndex("nothing"), -1);
}
// The celebration pays what it promises, also to a child that doesn't wait for it
TEST_F(LevelListTest, BonusCoinsArrive)
{
    // The row alone is worth 2, and column and page bring that to 7. In the last case the three
    // flags are off, so its 12 coins come from the stars.
    struct { const char* what; bool line, column, page; int stars, coins; } cases[] = {
        {"a first star", false, false, false, 1, 0}, {"a row", true, false, false, 1, 2}, {"row, column and page", true, true, true, 1, 7}, {"a page of three stars", false, false, false, 3, 12}};
    // Each case runs twice, once for 16 seconds to the end and once aborted after 20 frames. Both
    // must pay the same, so the abort has to hand over what is still owed.
    for (bool waits : {true, false}) for (auto& t : cases) {
        Open(0);
        // The whole page is won even for "a first star", which must pay 0. So the bonuses for row,
        // column and page follow the arguments of PuzzleIsDone, not the states on the page.
        for (int slot = 0; slot < 9; ++slot) Win(0, slot, t.stars);
        List().RefreshCurrentCat();
        List().PuzzleIsDone(Name(0, 4), true, t.line, t.column, t.page);
        Engine::Step(waits ? 60 * 16 : 20);
        if (!waits) List().AbortActMgr();
        EXPECT_EQ(Profile().Coins(), t.coins) << t.what << (waits ? "" : ", cut short");
        EXPECT_EQ(List().lastLevelWon, Name(0, 4));
        EXPECT_EQ(BT_Purse::Instance->OnTheWay(), 0);
        // A celebration cut short must not leave a button swollen.
        for (auto& button : List().m_LBTLaunchPzl) EXPECT_NEAR(button->object().LocalScale().x, 1, 0.001f);
    }
}
TEST_F(LevelListTest, TheStripTurnsPages)
{
    Open(0);
    auto& strip = *BT_ParseCategories::Instance;
    auto middle = Pixels(strip.object().Parent()->Position() + Vector3{0, 5.6f, 0});
    // Each move starts from the page the last one reached: the tap goes from 0 to 1, the slow drag
    // to 2, the fling to 9. Speed makes the difference, with 200 pixels in 4 frames against 140 in
    // 60. The last drag would go further but stays on 9, the final page.
    struct { const char* what; Vector2 from, to; int frames, page; } moves[] = {
        {"a tap on the next tab", middle + Vector2{150, 0}, middle + Vector2{150, 0}, 3, 1}, {"a slow drag", middle, middle - Vector2{140, 0}, 60, 2},
        {"a fling", middle, middle - Vector2{200, 0}, 4, 9}, {"past the end", middle, middle - Vector2{300, 0}, 30, 9}};
    for (auto& m : moves) {
        Input::PressFinger(1, m.from);
        // The share i / frames reaches 1 in the last round, so the finger ends exactly on the
        // target. For the tap both points are equal and it doesn't move at all.
        for (int i = 1; i <= m.frames; ++i) { Engine::Step(); Input::MoveFinger(1, m.from + (m.to - m.from) * (float(i) / float(m.frames))); }
        Engine::Step();
        Input::LiftFinger(1);
        Engine::Step(70);                                  // a glide takes a second at most
        EXPECT_FALSE(strip.IsMoving()) << m.what;
        EXPECT_EQ(strip.m_CatToGo, m.page) << m.what;
        EXPECT_EQ(List().m_CurrentCategorie, m.page) << m.what;
    }
    // The page reached is also noted in the profile, which is where the next visit finds it.
    EXPECT_EQ(Profile().PuzzleMenuCurrentCategory(), 9);
    EXPECT_FALSE(strip.CanMove(1));
}
TEST_F(LevelListTest, AFinishedPageBecomesAQuilt)
{
    Open(0);
    auto& quilt = *BT_ShowPicture::Instance;
    EXPECT_FALSE(quilt.lastShow);
    for (int slot = 0; slot < 9; ++slot) Win(0, slot);
    List().RefreshCurrentCat();
    Engine::Step(2);
    // The quilt shows up once the nine slots are Done and the list has been refreshed.
    EXPECT_TRUE(quilt.lastShow);
    Tap(Pixels("Quilt"));
    Engine::Step(180);
    auto& button = *List().m_LBTLaunchPzl[0];
    // Each button knows two places, one in the list and one in the picture; after three seconds it
    // must sit exactly on the latter.
    EXPECT_EQ(button.object().LocalPosition(), button.m_PositionAsPicture);
    EXPECT_NEAR(quilt.m_Cadre->LocalScale().x, 4.5f, 0.001f);
    Tap(Pixels(button.object().Position()));               // the first tap only takes it apart again
    Engine::Step(60);
    EXPECT_EQ(button.object().LocalPosition(), button.m_PositionAsLevel);
    EXPECT_EQ(ILevelMode::Instance->LoadedLevel(), "");
}

class CurtainTest : public HubRoom {};
TEST_F(CurtainTest, Slides)
{
    Open(0);
    using enum IBT_Tirette::State;
    auto& curtain = *BT_Tirette::Instance;
    EXPECT_TRUE(curtain.m_State == Down && curtain.IsFullDown);
    auto& game = static_cast<GameBehind&>(*ILevelMode::Instance);
    EXPECT_TRUE(game.isCovered);
    Tap(Pixels("Handle"));
    // The tap itself takes six frames, so the curtain is caught on its way, no longer fully down
    // and not yet up.
    EXPECT_TRUE(curtain.m_State == GoingUp && !curtain.IsFullDown);
    Engine::Step(100);
    EXPECT_EQ(curtain.m_State, Up);
    EXPECT_FALSE(game.isCovered);
    EXPECT_NEAR(curtain.m_Root->LocalPosition().y, -4.5f, 0.001f);
    // The stamp is set to the present right before the purse is shown. The state still holds after
    // 40 frames and has ended by itself 100 frames later.
    List().m_MP->timeStamp = Now();
    curtain.SetState(Coin);
    Engine::Step(40);
    EXPECT_EQ(curtain.m_State, Coin);
    curtain.SetState(Down);                                // only one that is up comes down
    EXPECT_EQ(curtain.m_State, Coin);
    Engine::Step(100);                                     // no coin comes: the purse has been seen
    EXPECT_TRUE(curtain.m_State == Up || curtain.m_State == GoingUp);
}
}
