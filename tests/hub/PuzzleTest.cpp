/*
 * Plays the picture puzzle in its scene with simulated fingers and checks what fills a piece, what
 * becomes of rods and stars, what is saved and when a picture is won. The fixture loads the scene,
 * raises the curtain and keeps the writing task away; Begin then starts a level, and small helpers
 * stand, tap, merge and cut rods. FillOne joins these helpers with Recipe to play one piece as a
 * child would. Two parameterised suites repeat the writing on two screens and a full game on
 * several levels. The last test walks the whole table of levels without touching a rod.
 */
#include "creatures/rules/RlEat.h"
#include "creatures/world/SliceManager.h"
#include "engine/base/Unicode.h"
#include "engine/drawing/Screen.h"
#include "hub/PuzzleChild.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/puzzle/BonusMgr.h"
#include "hub/puzzle/PuzzleBonus.h"
#include "hub/puzzle/WriteLetterMgr.h"
#include "handwriting/tracing/KoLetterAreaDraw.h"
#include "foundation/sound/SoundAmbiance.h"
#include "foundation/touch/TouchManager.h"
#include "support/SourceFolder.h"
#include <fstream>

// The picture puzzle as it ships
class PuzzleTest : public BlockWorldTest {
protected:
    // Goes straight to EngineTest, so whatever BlockWorldTest would set up does not run; the
    // puzzle scene takes its place.
    void SetUp() override
    {
        EngineTest::SetUp();
        Open();
    }
    // Tests call this again to leave the scene and come back. It sets m_Range anew each time, so a
    // test that wants another range has to set it after this call.
    static void Open()
    {
        LoadScene("ScPuzzle");
        Engine::Step(60);
        Core::Menus::Puzzle::BT_Tirette::Instance->SetState(IBT_Tirette::State::Up);
        Engine::Step(100);
        ScPuzzle::Instance->m_WtLMgr->m_Range = 1000;      // nothing to write
    }
    static void Begin(const std::string& level)
    {
        ScPuzzle::Instance->StartLevel(level);
        if (!ScPuzzle::Instance->m_Pzl) throw Failure("there is no puzzle \"" + level + "\"");
        Engine::Step(10);
    }
    static Core::PreSchool::Puzzle& Shown() { return *ScPuzzle::Instance->m_Pzl; }
    static int Filled() { return int(Shown().LPieces().size() - Shown().GetFreePiece().size()); }
    // Gives the first free piece of that value or null. Once that piece is filled, the same call
    // finds another one, so tests keep the pointer.
    static PuzzlePiece* Free(int value)
    {
        for (auto* piece : Shown().GetFreePiece()) if (piece->Value() == value) return piece;
        return nullptr;
    }
    static Vector2 At(const PuzzlePiece* piece) { return piece->object().Position().XY(); }
    // Passes over rods that are taken or have an m_TetriFrom. `other` leaves one rod out, so that
    // merging a 2 with a 2 finds two different rods.
    static BT_TetriBlock_Item* Rod(int value, const BT_TetriBlock_Item* other = nullptr)
    {
        for (auto* rod : FindAll<BT_TetriBlock_Item>()) if (!rod->m_TetriFrom && !rod->m_IsTaken && rod != other && rod->GetFullValue() == value) return rod;
        return nullptr;
    }
    static Vector2 Middle(const BT_TetriBlock_Item* rod) { return rod->ComputeCenterPosition().XY(); }
    // The result is looked up by value, so when an equal rod already stands somewhere, that one
    // may come back instead of the new one.
    static BT_TetriBlock_Item* Stand(int value, float x)
    {
        auto floor = Find("Cube_Down")->Position().y + 0.5f;
        // The position is the middle of the rod, half its value above the floor: 1.5 for a 3.
        // Above 10 the rod is made of a ten and the rest, so 12 becomes a 2 with a further 10, and
        // the ten's half, 5, gives the height.
        NumFactory::Instance().Create_Teriblock_SubValue(value > 10 ? value - 10 : value, 0, {x, floor + (value > 10 ? 5 : float(value) / 2), 0}, value > 10 ? std::vector{10} : std::vector<int>{});
        Settle(60);
        return Rod(value);
    }

    // ---- the child: taps, drags and cuts ---------------------------------------------------------------
    static void Rest()                                     // until all have landed
    {
        // A rod that has not begun to fall would pass as landed, so some frames run before the
        // first look. After 300 more the wait ends even if something still moves.
        Settle(30);
        for (int i = 0; i < 300; ++i, Engine::Step())
            if (std::ranges::none_of(FindAll<BT_TetriBlock_Item>(), [](auto* rod) { return rod->m_Rigidbody && !rod->m_JoinedFrom && rod->m_Rigidbody->IsMoving(); })) return;
    }
    // Finger 0 holds one rod while finger 1 brings the other to 1.6 above its middle. Both lift
    // after only three frames, the upper one first, so the held rod is let go while the joining is
    // still under way.
    static void LetGoWhileItEats(BT_TetriBlock_Item* held, Vector2 there, BT_TetriBlock_Item* eaten)        // which the other hand puts on its head
    {
        Press(0, Middle(held));
        Move(0, Middle(held), there);
        Press(1, Middle(eaten));
        Move(1, Middle(eaten), Middle(held) + Vector2{0, 1.6f});
        Engine::Step(3);
        Lift(1);
        Lift(0);
        Settle();
    }
    static void Tap(int pipe)
    {
        for (auto* p : FindAll<BT_ToolBox_Specific>()) if (p->m_ForcedValue == pipe) {
            Press(0, p->object().Position().XY());
            Engine::Step(3);
            Lift(0);
            return Rest();
        }
        FAIL() << "no pipe gives " << pipe;
    }
    static void Merge(int a, int b)
    {
        auto* carried = Rod(a);
        auto* eater = Rod(b, carried);
        ASSERT_TRUE(carried && eater) << a << " and " << b << " of " << World();
        if (Middle(carried).y < Middle(eater).y) std::swap(carried, eater);            // it may stand on the other one's head
        Drag(Middle(carried), Middle(eater));
        Rest();
    }
    static void Cut(int a, int off)
    {
        auto* rod = Rod(a);
        ASSERT_TRUE(rod) << a << " of " << World();
        auto middle = Middle(rod);
        // Half the value below the middle is the foot of the rod, and the stroke crosses `off`
        // above it. For a 5 with its middle at 2.5 and `off` 2, that is 2.5 - 2.5 + 2 = 2, which
        // leaves a 2 below and a 3 above. The stroke starts on the right, unless another rod has
        // its middle within 3 on that side.
        float y = middle.y - float(a) / 2 + float(off), side = 1.5f;
        for (auto* other : FindAll<BT_TetriBlock_Item>())              // not from where it would take another one
            if (auto at = Middle(other); other != rod && at.x > middle.x && at.x < middle.x + 3) side = -1.5f;
        Press(0, {middle.x + side, y});
        Move(0, {middle.x + side, y}, {middle.x - side, y}, 10);
        Lift(0);
        Rest();
    }
    static void FillOne(PuzzlePiece* piece, const Core::Menus::ScPuzzleConfig& level)
    {
        int value = piece->Value();
        auto how = [&](bool cuts) { return Recipe::For(value, level.Tlbx.ForcedValue, level.Tlbx2.ForcedValue, int(level.MaxSize), cuts); };
        // A recipe without cuts wins even if it needs more touches; cutting is tried only when six
        // touches without it do not suffice.
        auto recipe = how(false) ? how(false) : how(true);
        ASSERT_TRUE(recipe);
        int filled = Filled();
        for (auto& step : recipe->steps) {
            if (Filled() > filled) return;                 // a star was quicker, or a rod on its way has filled the piece that it fits
            if (step.kind == Recipe::Step::Tap) Tap(step.a);
            else if (step.kind == Recipe::Step::Merge) Merge(step.a, step.b);
            else Cut(step.a, step.b);
            // A failed assertion in Tap, Merge or Cut leaves only that helper, so the failure has
            // to be looked for here to stop the recipe.
            if (testing::Test::HasFailure()) return;
        }
        // The last step can fill the piece by itself, and then there may be no rod left to drag.
        if (piece->IsFilled()) return;
        auto* rod = Rod(value);
        ASSERT_TRUE(rod) << value << " of " << World();
        Drag(Middle(rod), At(piece));
        Settle(30);
        // Recipe::For counts from an empty floor, so leftovers would not fit the next recipe.
        for (auto* left : FindAll<BT_TetriBlock_Item>()) left->DestroyAllChain();      // what a cut left over
        Engine::Step(2);
    }
};

TEST_F(PuzzleTest, AWrongRodFallsAndARightOneFills)
{
    Begin("boat");
    auto* three = Free(3);
    Drag(Middle(Stand(2, 5)), At(three));
    Settle();
    EXPECT_EQ(Filled(), 0);
    // World lists the rods that are left: the refused 2 stays in it, while the 3 that fills its
    // piece goes.
    EXPECT_EQ(World(), "2");
    Drag(Middle(Stand(3, 0)), At(three));
    Settle();
    EXPECT_TRUE(three->IsFilled());
    EXPECT_EQ(Filled(), 1);
    EXPECT_EQ(World(), "2");
}
TEST_F(PuzzleTest, WhoIsPutOnAHeadJoinsItButNotWhoFallsThere)
{
    Begin("boat");
    for (auto [above, left] : {std::pair(2.2f, "1 2"), std::pair(0.3f, "3")}) {
        auto* two = Stand(2, -1.5f);                       // beside the picture
        auto* one = Stand(1, 2);
        // Resting on the 2, the 1 would have its middle 1.5 higher, half of 2 plus half of 1. Let
        // go 2.2 above that, it falls and both stay apart; let go 0.3 above, it joins and makes a
        // 3.
        Drag(Middle(one), Middle(two) + Vector2{0, 1.5f + above});
        Settle();
        EXPECT_EQ(World(), left);
        ScPuzzle::Instance->DestroyAllNums();
        Engine::Step(5);
    }
}
TEST_F(PuzzleTest, ARightRodFillsItsPieceThoughAHeadIsBelow)
{
    Begin("house");
    auto* piece = Free(2);
    // Takes the rightmost free piece of value 2, since the spare rod is to stand 3.5 further
    // right.
    for (auto* other : Shown().GetFreePiece()) if (other->Value() == 2 && At(other).x > At(piece).x) piece = other;
    auto* below = Stand(2, At(piece).x);
    Stand(2, At(piece).x + 3.5f);
    // Two equal rods stand here, so the one to drag is found by leaving out `below`. It is let go
    // a little beside and under the piece's middle, towards the head of the lower rod, and still
    // the piece must get it.
    Drag(Middle(Rod(2, below)), At(piece) + Vector2{0.6f, -0.5f});
    Settle();
    EXPECT_TRUE(piece->IsFilled());
    EXPECT_EQ(World(), "2");
}
TEST_F(PuzzleTest, TheLessonInCuttingStandsWhereAFingerReachesBothSides)
{
    // Makes the last cut look long ago before the scene loads again, which then has to bring a 2
    // for the lesson by itself.
    SliceManager::m_LastTimeSlice = -1000;
    Open();
    Rest();
    auto* rod = Rod(2);
    ASSERT_TRUE(rod);
    // With 0.5 as the middle of the view, the rod has to stand between 0.2 and 0.8 of its width.
    EXPECT_LT(std::fabs(Camera::Main()->WorldToView(rod->object().Position()).x - 0.5f), 0.3f);
}
TEST_F(PuzzleTest, ATappedRodStaysWhereItIs)
{
    Begin("boat");
    auto* one = Free(1);
    auto floor = Find("Cube_Down")->Position().y + 0.5f;
    auto* rod = Stand(1, At(one).x);
    // The rod's head is 1 above the floor and half the piece is 0.5, so moving the piece's middle
    // to 1.5 puts its lower edge on the head. A press without a move must not fill it even from so
    // near.
    Shown().object().Move({0, floor + 1 + 0.5f - At(one).y, 0});       // its piece hangs right above it
    Press(0, Middle(rod));
    Engine::Step(5);
    Lift(0);
    Settle();
    EXPECT_EQ(Filled(), 0);
    EXPECT_EQ(World(), "1");
}
TEST_F(PuzzleTest, EachRodIsJudgedWhenItsOwnFingerLifts)
{
    Begin("boat");
    auto *three = Free(3), *one = Free(1);
    auto *first = Stand(3, -3), *second = Stand(1, 4);
    Press(0, Middle(first));
    Move(0, Middle(first), At(three), 20);
    Press(1, {-2, 1});                                     // a palm beside the picture
    Engine::Step(5);
    Press(2, Middle(second));                              // the other hand
    Move(2, Middle(second), At(one), 20);
    // Finger 2 still holds the 1 over its piece and finger 1 still rests on the empty spot. Only
    // the rod of the lifted finger may be judged now.
    Lift(0);
    Settle(20);
    EXPECT_TRUE(three->IsFilled());
    EXPECT_FALSE(one->IsFilled());
    Lift(2);
    Settle(20);
    EXPECT_TRUE(one->IsFilled());
    Lift(1);
}
TEST_F(PuzzleTest, WhoGetsAnotherOnItsHeadAndIsLetGoFillsNoPiece)
{
    Begin("boat");
    auto *piece = Free(2), *other = Free(3);
    // Leaves only a 2 and a 3 free: the first would fit the held rod as it was, the second fits it
    // once the 1 has joined. Neither may take it, so a 3 remains in the world.
    for (auto* p : Shown().GetFreePiece()) if (p != piece && p != other) p->Filled(false, false);
    auto *first = Stand(2, -3), *second = Stand(1, 4);
    LetGoWhileItEats(first, At(piece) + Vector2{1.2f, 0}, second);
    EXPECT_FALSE(piece->IsFilled());
    EXPECT_EQ(World(), "3");
}
TEST_F(PuzzleTest, WhoGetsAnotherOnItsHeadAndIsLetGoOverAThirdIsNotEaten)
{
    Begin("boat");
    auto *first = Stand(2, -3), *second = Stand(1, 4), *third = Stand(4, -6);
    // Half of the 4 is 2 and half of the held 2 is 1, so its foot hangs 3.3 - 2 - 1 = 0.3 above
    // the head of the 4. That is the gap at which a rod let go normally joins, yet here the new 3
    // and the 4 must stay apart.
    LetGoWhileItEats(first, Middle(third) + Vector2{0, 3.3f}, second);
    EXPECT_EQ(World(), "3 4");
}
TEST_F(PuzzleTest, ASleeveAnswersWhoeverStandsBeforeIt)
{
    Begin("boat");
    // The rods are never dragged away, so they gather before the pipe. Each tap must still add
    // one, and none may join another.
    for (int i = 0; i < 14; ++i) Tap(1);
    EXPECT_EQ(FindAll<BT_TetriBlock_Item>().size(), 14u);
}
TEST_F(PuzzleTest, ATallRodFillsThePatchAboveIt)
{
    Begin("queenscastle");
    auto* piece = Shown().GetFreePiece().back();
    for (auto* other : Shown().GetFreePiece()) if (At(other).y < At(piece).y) piece = other;
    auto* rod = Stand(piece->Value(), At(piece).x);
    ASSERT_TRUE(rod) << piece->Value();
    Drag(Middle(rod), At(piece));
    Settle(20);
    EXPECT_TRUE(piece->IsFilled()) << piece->Value();
}
TEST_F(PuzzleTest, ATwelveIsLaidIntoItsPieceInFrontOfAThree)
{
    PuzzlePiece* lying = nullptr;
    ScPuzzle::m_EditorMode = true;
    for (char name = 'a'; name <= 'z' && !lying; ++name) {             // it decides how long runs are cut
        ScPuzzle::m_PuzzleToCompute = Picture::Make(12, 2, {200, 0, 0, 255});
        // Twelve different greens keep this row from being one run. The other row has a single
        // colour and can come out as one piece of 12, if the name tried allows it.
        for (int x = 0; x < 12; ++x) ScPuzzle::m_PuzzleToCompute->Set(x, 1, {0, uint8_t(x), 0, 255});
        ScPuzzle::m_PuzzleToCompute->name = ScPuzzle::PuzzleName = name;
        ScPuzzle::Instance->LoadPuzzle();
        Engine::Step(10);
        lying = Free(12);
    }
    ASSERT_TRUE(lying);
    int value = lying->Value();
    auto floor = Find("Cube_Down")->Position().y + 0.5f;
    // Brings the middle of the piece to 1.5 above the floor, where the 3 placed there has its own
    // middle, so the 12 has to lie across a standing rod.
    Shown().object().Move({0, floor + 1.5f - At(lying).y, 0});
    Stand(3, At(lying).x);
    auto* rod = Stand(value, At(lying).x + 3);
    auto from = Middle(rod), to = At(lying);
    Press(0, from);
    Move(0, from, to, 40);
    Engine::Step(60);
    std::set<int> angles;
    // Collects the whole degrees of 60 frames after the rod had time to turn. A single 270 shows
    // that it neither swings nor keeps switching between standing and lying.
    for (int i = 0; i < 60; ++i) { Engine::Step(); angles.insert(Round(rod->object().Angle())); }
    EXPECT_EQ(angles, std::set<int>{270});                 // it lies still
    Lift(0);
    Settle();
    EXPECT_TRUE(lying->IsFilled());
    EXPECT_EQ(World(), "3");
}
TEST_F(PuzzleTest, WhoIsHeldAtAPieceAsTheCurtainFallsStandsUpAgain)
{
    Begin("boat");
    auto* rod = Stand(3, 0);
    PuzzlePiece* lying = nullptr;
    // Looks for a 3 that lies, because only there does the held rod turn to 270 and have something
    // to undo.
    for (auto* piece : Shown().GetFreePiece()) if (piece->Value() == 3 && piece->GetRotation() > 1) lying = piece;
    ASSERT_TRUE(lying);
    auto from = Middle(rod), to = At(lying);
    Press(0, from);
    Move(0, from, to);
    Engine::Step(60);
    EXPECT_NEAR(rod->object().Angle(), 270, 1);
    auto& curtain = *Core::Menus::Puzzle::BT_Tirette::Instance;
    // The finger stays down while the curtain falls and lifts only after 120 frames; in the second
    // round it is already up. The rod must end upright and with its RlEat rule.
    for (auto state : {IBT_Tirette::State::Down, IBT_Tirette::State::Up}) {
        curtain.SetState(state);
        Engine::Step(120);
        Lift(0);
    }
    EXPECT_EQ(rod->object().Angle(), 0);
    EXPECT_TRUE(rod->m_RlMgr->GetRule<RlEat>());
}
TEST_F(PuzzleTest, WhatIsFilledIsThereAgain)
{
    Begin("boat");
    auto* status = ProfileContextManager::Status();
    int coins = status->Coins();
    auto* conf = ProfileContextManager::Instance->PuzzleDataManager->GetPuzzleConfig("boat").get();
    for (int i = 0; i < 3; ++i) FillOne(Shown().GetFreePiece().back(), *conf);
    // Kept piece by piece, since the same number filled could also hide that other pieces came
    // back.
    std::vector<bool> before, after;
    for (auto& piece : Shown().LPieces()) before.push_back(piece->IsFilled());
    EXPECT_EQ(Filled(), 3);
    Begin("rings");
    EXPECT_EQ(Filled(), 0);
    Begin("boat");
    for (auto& piece : Shown().LPieces()) after.push_back(piece->IsFilled());
    EXPECT_EQ(before, after);
    auto* storage = ProfileContextManager::Instance->ProfileStorage.get();
    // The entry exists while the picture is partly filled and must be gone once it is finished, or
    // the old state would come back on the next start.
    EXPECT_TRUE(storage->HasKey("Puzzle/boat"));
    while (!Shown().GetFreePiece().empty() && !HasFailure()) FillOne(Shown().GetFreePiece()[0], *conf);
    Engine::Step(30);
    EXPECT_FALSE(storage->HasKey("Puzzle/boat"));
    Begin("rings");                                        // the celebration pays, wherever the child goes
    Settle(600);
    EXPECT_GE(status->Coins(), coins + 5);
}
TEST_F(PuzzleTest, WhoLeavesAsTheLastPieceIsFilledWinsItOnReturn)
{
    Begin("boat");
    for (auto* piece : Shown().GetFreePiece()) piece->Filled(false, false);
    // Stops at the very frame in which the puzzle is finished, so that the scene is left before
    // the win is booked. Loading it again must then grant the star, and only once.
    for (int i = 0; i < 60 && !Shown().Finished(); ++i) Engine::Step();
    auto stars = [] { return Core::Menus::Puzzle::BT_ListPuzzle::Inst->GetStatus("boat")->m_NbrStars; };
    EXPECT_EQ(stars(), 0);                                 // the win follows in the next frame
    Open();
    EXPECT_EQ(stars(), 1);
}
TEST_F(PuzzleTest, APatchThatStillBouncedIsThereAgain)
{
    Begin("magiclamp");
    Shown().LPieces()[0]->Filled();
    Engine::Step(16);                                      // it is large and near
    Begin("rings");
    Begin("magiclamp");
    EXPECT_EQ(Filled(), 1);
}

TEST_F(PuzzleTest, StarsFillOthersAndGoWithTheirPuzzle)
{
    using Core::PreSchool::PuzzleBonus, Core::PreSchool::BonusStar;
    Begin("boat");
    EXPECT_FALSE(FindFirst<PuzzleBonus>());
    Begin("rainbow");
    auto* bonus = FindFirst<PuzzleBonus>();
    ASSERT_TRUE(bonus);
    int stars = bonus->m_NbrSubBonus;
    bonus->m_PzlPce->Filled(false, false);
    Engine::Step(600);
    // The piece with the bonus counts as one and every star must fill at least one more: with 3
    // stars at least 4 are filled.
    EXPECT_GE(Filled(), 1 + stars);
    Begin("balloon");
    // Waits until a star has no parent any more and so would not go merely because its holder
    // does. Starting another puzzle must remove it all the same.
    FindFirst<PuzzleBonus>()->m_PzlPce->Filled(false, false);
    while (std::ranges::none_of(FindAll<BonusStar>(), [](auto* s) { return !s->object().Parent(); })) Engine::Step();      // one flies
    Begin("boat");
    EXPECT_FALSE(FindFirst<BonusStar>());
}
// The pair is the width and height of the screen. On the wide one the test also lowers and raises
// the curtain after the writing.
class WritingTest : public PuzzleTest, public testing::WithParamInterface<std::pair<int, int>> {};
INSTANTIATE_TEST_SUITE_P(Screens, WritingTest, testing::Values(std::pair(768, 1024), std::pair(1600, 720)));
TEST_P(WritingTest, ANumberIsWrittenAndThanksWithStars)
{
    Screen::Resize(GetParam().first, GetParam().second);
    Open();
    auto& asks = *ScPuzzle::Instance->m_WtLMgr;
    // Takes back the 1000 from Open, so that the next piece filled brings up the pad without
    // depending on chance.
    asks.m_Range = asks.m_RandStep = 0;
    // Fills a 5 and checks that the pad has come and the picture no longer responds, while the
    // back button and the curtain's handle are still what a touch finds. The assertion leaves only
    // this lambda.
    auto ask = [&] {
        Begin("rainbow");
        Free(5)->Filled();
        Engine::Step(90);
        ASSERT_TRUE(asks.m_KLAD->object().IsActiveInTree());
        EXPECT_FALSE(Shown().IsResponsive);
        for (auto* button : {"BT_BackPzl", "Handle"}) {                // the child may do something else
            auto* under = TouchManager::GetTouchableAtPosition(Pixels(Find(button)->Position().XY()));
            EXPECT_TRUE(under && under->object().Name() == button) << button;
        }
    };
    ask();
    Begin("rainbow");                                      // it ends with its puzzle
    EXPECT_FALSE(asks.m_KLAD->object().IsActiveInTree());
    EXPECT_TRUE(Shown().IsResponsive && ScPuzzle::Instance->m_Tlbx->object().IsActiveInTree());
    Engine::Step(120);
    auto& tune = *FindFirst<SoundAmbiance>()->m_Source;
    EXPECT_GT(tune.volume, 0);
    ask();
    auto& pad = *asks.m_KLAD;
    for (int i = 0; i < 1200 && !pad.IsAnimTutorFinished(); ++i) Engine::Step();       // it is shown how
    // Turns a point of the letter's spline into the pad's own space and then into the world, where
    // the fingers act, so the tracing fits both screens.
    auto point = [&](int i) {
        Colour colour;
        auto at = pad.m_CurrentLetter->GetSplinePnt(i, colour);
        return pad.object().ToWorld(pad.PntInfoToWorld(at.x, at.y)).XY();
    };
    Press(0, point(0));
    // Every move starts and ends on the same point, so the finger hops along the spline in order
    // and rests two frames on each point.
    for (int i = 0; i < pad.m_CurrentLetter->GetNbSplinePnt(); ++i) Move(0, point(i), point(i), 2);
    Lift(0);
    EXPECT_EQ(tune.volume, 0);                             // another one plays meanwhile
    int before = Filled();
    if (GetParam().first > 1000) for (auto state : {IBT_Tirette::State::Down, IBT_Tirette::State::Up}) {        // written is written
        Core::Menus::Puzzle::BT_Tirette::Instance->SetState(state);
        Engine::Step(90);
    }
    Engine::Step(900);
    EXPECT_TRUE(Shown().IsResponsive);
    // The 5 is already in `before`, so the two more must come from the stars that thank for the
    // writing.
    EXPECT_GE(Filled(), before + 2);
    EXPECT_GT(tune.volume, 0);
}
TEST_F(PuzzleTest, APictureThatStarsFinishBehindTheCurtainIsWonOnceItIsSeen)
{
    // The second round leaves for another puzzle and returns behind the lowered curtain, so the
    // win must also survive being loaded from storage.
    for (bool playsAnother : {false, true}) {
        Open();
        auto& asks = *ScPuzzle::Instance->m_WtLMgr;
        ScPuzzle::Instance->m_BonusMgr->m_PuzzleMinSize = 1000;        // no stars but those for writing
        asks.m_Range = asks.m_RandStep = 0;
        Begin("rainbow");
        auto* written = Free(5);
        // Stops at three free pieces, the 5 among them. Filling that one leaves two for the stars
        // to finish.
        for (auto* piece : Shown().GetFreePiece()) if (piece != written && Shown().GetFreePiece().size() > 3) piece->Filled(false, false);
        written->Filled();
        Engine::Step(90);
        ASSERT_TRUE(asks.m_KLAD->object().IsActiveInTree());
        asks.m_KLAD->m_State = KoLetterAreaDraw::State::Explosion;     // written
        for (int i = 0; i < 300 && asks.m_KLAD->object().IsActiveInTree(); ++i) Engine::Step();
        auto& curtain = *Core::Menus::Puzzle::BT_Tirette::Instance;
        curtain.SetState(IBT_Tirette::State::Down);
        Engine::Step(600);
        // All pieces are filled, but the win waits for the curtain. The saved entry must already
        // name every piece, because nothing else would carry the win over a restart.
        EXPECT_TRUE(Shown().IsComplete() && !Shown().Finished());
        auto saved = ProfileContextManager::Instance->ProfileStorage->Get<Core::PreSchool::PuzzleConfig>("Puzzle/rainbow");
        EXPECT_EQ(saved->lPieceFilled.size(), Shown().LPieces().size());       // the app may be killed now
        if (playsAnother) {
            Begin("rings");
            Begin("rainbow");
        }
        curtain.SetState(IBT_Tirette::State::Up);
        Engine::Step(10);
        EXPECT_TRUE(Shown().Finished()) << playsAnother;
    }
}

class ChildTest : public PuzzleTest, public testing::WithParamInterface<std::string> {};
TEST_P(ChildTest, WinsWithTapsDragsAndCuts)
{
    Begin(GetParam());
    auto conf = ProfileContextManager::Instance->PuzzleDataManager->GetPuzzleConfig(GetParam());
    // Counts the calls of FillOne, not the pieces, as stars may fill some in between. The limit
    // ends a game that makes no progress after 59 calls, and the check below then fails.
    int drops = 0;
    while (!Shown().GetFreePiece().empty() && !HasFailure() && ++drops < 60) FillOne(Shown().GetFreePiece()[0], *conf);
    Engine::Step(10);
    EXPECT_TRUE(Shown().Finished()) << Filled() << " of " << Shown().LPieces().size();
    std::printf("%s: %d pieces, %d filled by the child\n", GetParam().c_str(), int(Shown().LPieces().size()), drops);
}
// One of each kind; with ALL_PUZZLES=1 it plays all of them
static std::vector<std::string> Played()
{
    if (!std::getenv("ALL_PUZZLES")) return {"boat", "pumpkin", "cactus", "plane", "egg", "sheep", "boot", "moon", "magiclamp"};
    std::vector<std::string> all;
    std::ifstream table(SourceFolder() / "assets/Puzzle/PuzzleProgression.csv");
    std::string line;
    // The first line is dropped. From the others comes what stands between the first slash and the
    // next comma, so "x/boat,3" gives "boat".
    std::getline(table, line);
    while (std::getline(table, line)) all.push_back(line.substr(line.find('/') + 1, line.find(',', line.find('/')) - line.find('/') - 1));
    return all;
}
// The list is made when the tests are registered, so ALL_PUZZLES has to be set before the program
// starts. Level names become test names, for which gtest takes only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(EachRow, ChildTest, testing::ValuesIn(Played()), [](auto& p) { return p.param; });

// ---- the whole table -----------------------------------------------------------------------------------
TEST_F(PuzzleTest, EveryLevelCanBePlayed)
{
    auto& levels = *ProfileContextManager::Instance->PuzzleDataManager;
    std::set<std::string> names;
    std::map<std::string, int> pages;
    int coins = 0;
    EXPECT_GE(levels.m_LPDI.size(), 90u);
    for (auto& row : levels.m_LPDI) {
        auto &entry = *row->m_PzLPto;
        auto& conf = *row->m_PzlConf;
        auto path = "Puzzle/" + entry.m_Directory + "/" + entry.m_Filename;
        SCOPED_TRACE(path);
        EXPECT_TRUE(names.insert(Unicode::Lower(entry.m_Filename)).second);
        EXPECT_LE(++pages[row->m_Category], Core::PreSchool::PuzzleDataManager::LevelsPerPage) << "the curtain doesn't show it";
        EXPECT_EQ(Content::FileOf(path).stem(), entry.m_Filename);
        auto pattern = Content::Load<Picture>(path);
        ASSERT_TRUE(pattern);
        // Directories are compared as text: "p04" may cut, "p03" may not. A piece that needs a cut
        // in an early level therefore gets no recipe and fails.
        bool mayCut = entry.m_Directory > "p03";           // later than that it is taught
        int cells = 0, sum = 0, touches = 0, cuts = 0, largest = 0;
        for (auto pixel : pattern->Pixels()) cells += pixel.a > 0;
        EXPECT_GT(cells, 0);

        // `coins` is what a child owns who has won every row above once. With 10 coins, a price of
        // 4 and a gain of 9 leave 10 - 4 + 9 = 15; the first row must cost nothing.
        EXPECT_GE(coins, entry.m_Price);
        coins += entry.m_GainMoney - entry.m_Price;
        EXPECT_GE(entry.m_GainMoney, entry.m_Price);

        Begin(entry.m_Filename);
        bool patches = conf.Area || ScPuzzle::m_PuzzleReal;
        auto& pieces = Shown().LPieces();
        for (size_t i = 0; i < pieces.size(); ++i) {
            int value = pieces[i]->Value();
            sum += value;
            largest = std::max(largest, value);
            auto recipe = Recipe::For(value, conf.Tlbx.ForcedValue, conf.Tlbx2.ForcedValue, int(conf.MaxSize), mayCut);
            EXPECT_TRUE(recipe) << value << " of " << conf.Tlbx.ForcedValue << " and " << conf.Tlbx2.ForcedValue;
            // The extra touch is the drag that lays the rod into the piece.
            if (recipe) { touches += int(recipe->steps.size()) + 1; cuts += recipe->cuts; }
            EXPECT_FALSE(patches && pieces[i]->GetDisplayType() == PuzzlePiece::DisplayType::None);
            // Each pair is measured once, by the middles; patches need more room than plain
            // pieces.
            for (size_t j = 0; j < i; ++j) EXPECT_GT(Distance(At(pieces[i].get()), At(pieces[j].get())), patches ? 1.27f : 0.94f);
        }
        // Every pixel that is not fully transparent is one cell, so the values of the pieces must
        // add up to their number.
        EXPECT_EQ(sum, cells);
        EXPECT_LE(largest, int(conf.MaxSize));
        std::printf("%-4s%-16s%3d cells in %2d pieces up to %2d, %3d touches, %2d cuts; %3d coins after it\n", entry.m_Directory.c_str(), entry.m_Filename.c_str(), cells, int(pieces.size()), largest, touches, cuts, coins);
    }
}
