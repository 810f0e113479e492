/*
 * Opens levels of the catalogue and holds them to common rules: each is unsolved at first, is
 * solved when its receptors are filled, and loses nothing when its creatures are thrown about.
 * Open stores the index in the shared LevelGenerator before it loads the template scene, as the
 * scene builds the level found there. Fill makes what a receptor wants, and IsSolved asks the
 * scene's controller. The remaining tests take single levels for physics and layout, and the menus
 * that lead to levels.
 */
#include "creatures/BlockWorldTest.h"
#include "creatures/services/ScLoading.h"
#include "creatures/world/WorldParts.h"
#include "engine/base/Random.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Text.h"
#include "levels/LevelGenerator.h"
#include "levels/LevelGenerator_Player.h"
#include "levels/ScTetriBlock.h"
#include "levels/SceneZoom.h"
#include "levels/catalogue/LevelBrowser.h"
#include "sandbox/devices/Cardinette.h"
#include "sandbox/props/MovableProps.h"
#include "sandbox/receptors/ReceptorContainers.h"
#include <set>

class LevelsTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        Screen::Turn(Orientation::LandscapeRight);
    }
    static int Place(const std::string& level)
    {
        int index = LevelGenerator::Instance().IndexOf(level);
        // A level that was renamed or taken out fails here by name, instead of being opened as an
        // index below zero.
        if (index < 0) throw std::invalid_argument("there is no level " + level);
        return index;
    }
    static void Open(const std::string& level) { Open(Place(level)); }
    static void Open(int index)
    {
        LevelGenerator::Instance().Index = index;
        LoadScene("ScTest_Template");
        Engine::Step(60);
    }
    // A creature such as the receptor waits for, where it belongs
    static void Fill(ReceptorBase& r)
    {
        auto& levels = LevelGenerator::Instance();
        auto at = r.object().Position();
        if (r.m_RcptType == ReceptorBase::ReceptorType::BALL) {
            levels.CreateNum(NumType::BALL, r.m_NeededNumb, at + Vector3{0, 0.3f, 0}, r.m_TenPow > 0);
            for (auto* ball : FindAll<BT_Ball_Item>()) ball->TouchUpTime = Now();      // as if a finger had brought it
            return;
        }
        // Rods are given as a count of units of one power of ten: a needed 30 with m_TenPow 1
        // gives 3 tens, with their middle 1.55 above the receptor.
        int count = r.m_NeededNumb / PowerOfTen(r.m_TenPow);
        NumFactory::Instance().Create_Teriblock_LLL(count, r.m_TenPow, at + Vector3{0, float(count) / 2 + 0.05f, 0});
    }
    static bool IsSolved() { return static_cast<ScTetriBlock*>(ScBase::Instance.get())->m_IsLevelFinished; }
    // Takes the list of begun sounds, so each call counts just the doors that opened since the
    // last one.
    static int Doors() { auto all = Sound::TakeBegun(); return int(std::ranges::count_if(all, [](auto& s) { return s.find("doorStone") != s.npos; })); }
};
TEST_F(LevelsTest, EachIsSolvedWhenEveryReceptorHasWhatItWaitsFor)
{
    auto& levels = LevelGenerator::Instance();
    // What stands before the first folder is free play, so this index tells which levels must have
    // receptors. The result is read unchecked, so the catalogue needs at least one folder.
    auto firstFolder = std::ranges::find_if(levels.items, [](auto& i) { return i.folderName.has_value(); })->index;
    bool first = true;
    for (auto& item : levels.items) {
        // Titles and folders have no function to build a level and are passed over.
        if (!item.level || !*item.level) continue;
        SCOPED_TRACE(levels.GetItemName(item.index));
        Open(item.index);
        // exchange returns true just once, so the log is forgiven for the first level alone and
        // checked for all later ones.
        if (std::exchange(first, false)) log.clear();      // of a first start
        for (auto& entry : log) EXPECT_EQ(entry.type, LogType::Log) << entry.text;
        log.clear();
        // Takes away the level's own creatures, so that nothing but Fill can satisfy a receptor.
        for (auto* creature : WorldContent::All<BT_Generic_Item>()) creature->Destroy(true);
        Engine::Step(20);
        auto receptors = FindAll<ReceptorBase>();
        EXPECT_EQ(receptors.empty(), item.index < firstFolder);          // free play has no goal
        if (receptors.empty()) continue;
        // All but the last are filled at first. The level must still be unsolved and its door
        // shut, which shows that each level really waits for its last receptor. With a single
        // receptor nothing is filled here.
        for (auto* r : receptors) if (r != receptors.back()) Fill(*r);
        Engine::Step(90);
        EXPECT_FALSE(IsSolved());
        EXPECT_EQ(Doors(), 0);
        Fill(*receptors.back());
        Engine::Step(90);
        EXPECT_TRUE(IsSolved());
        // The earlier call has emptied the list, so the 1 is a door that opened after the last
        // receptor was filled.
        EXPECT_EQ(Doors(), 1);
    }
}
TEST_F(LevelsTest, EachBeginsUnsolvedWithAllOfItsCreaturesInReach)
{
    auto& levels = LevelGenerator::Instance();
    auto all = [] {                                        // but what a counting machine shows while a stone rolls over its glass
        auto creatures = WorldContent::All<BT_Generic_Item>();
        std::erase_if(creatures, [](auto* i) { return i->m_RootName == "/"; });
        return creatures;
    };
    for (auto& item : levels.items) {
        if (!item.level || !*item.level) continue;
        SCOPED_TRACE(levels.GetItemName(item.index));
        Open(item.index);
        // The number is compared after 120 frames, since creatures that start too close could eat
        // each other or be lost without any finger.
        auto count = all().size();
        Engine::Step(120);
        EXPECT_EQ(all().size(), count);
        EXPECT_FALSE(IsSolved());
        // A ball that starts on a receptor would give part of the answer away.
        for (auto* r : FindAll<ReceptorBase>()) EXPECT_FALSE(r->m_RcptType == ReceptorBase::ReceptorType::BALL && r->m_Num);
        auto reach = FindFirst<WorldBorder>()->Reach();
        for (auto* creature : all()) {
            auto at = creature->object().Position();
            // The sides need a margin of 0.4, as half of a creature would otherwise stick out:
            // with a reach from -8 to 8, x must lie between -7.6 and 7.6. Height has no margin.
            EXPECT_TRUE(at.x > reach.x + 0.4f && at.x < reach.x + reach.width - 0.4f && at.y > reach.y && at.y < reach.y + reach.height) << creature->m_Value << " at " << at.x << " " << at.y;
        }
    }
}
TEST_F(LevelsTest, WhatIsThrownAboutStaysInTheLevel)
{
    // The fixed seed repeats the same throws in each run, so a failure can be reproduced.
    Random dice{6};
    for (auto* level : {"Lvl_TutoMoving", "Lvl_VerticallyWrittenAdditionRods09", "Lvl_VerticallyWrittenAdditionBalls06"}) {          // one screen, the widest view, balls
        SCOPED_TRACE(level);
        Open(level);
        // Creatures marked as taken are left out, as they would otherwise be counted in the sum or
        // picked for a throw.
        auto creatures = [] { auto all = WorldContent::All<BT_Generic_Item>(); std::erase_if(all, [](auto* i) { return i->m_IsTaken; }); return all; };
        // The sum is kept and not the number of creatures, because those that meet may join: a 2
        // and a 3 become one 5, and the sum is 5 before and after.
        auto worth = [&] { int sum = 0; for (auto* i : creatures()) sum += i->GetWorth(); return sum; };
        int before = worth();
        for (int i = 0; i < 60; ++i) {
            auto all = creatures();
            auto* camera = Camera::Main();
            // The upper bound of Int must be exclusive, since the result is used as an index.
            // There must also be a creature left to pick.
            auto from = camera->WorldToScreen(all[size_t(dice.Int(0, int(all.size())))]->object().Position()).XY();
            Vector2 to{dice.Float(0, float(Screen::Width())), dice.Float(0.2f, 0.8f) * float(Screen::Height())};
            if (!dynamic_cast<BT_Generic_Item*>(TouchManager::GetTouchableAtPosition(from))) continue;     // a button is in front of it
            int frames = dice.Int(3, 30);
            Input::PressFinger(0, from);
            // Leads the finger in equal parts, so that the last one ends exactly at the target.
            // Few frames make a fast throw, many a slow drag. The step after the loop lets the
            // engine see the last place before the finger lifts.
            for (int f = 1; f <= frames; ++f) { Engine::Step(); Input::MoveFinger(0, from + (to - from) * (float(f) / float(frames))); }
            Engine::Step();
            Input::LiftFinger(0);
            Engine::Step(dice.Int(2, 60));
        }
        // Whatever is still flying has to land before sum and places are compared.
        Engine::Step(300);
        EXPECT_EQ(worth(), before);
        auto reach = FindAll<WorldBorder>().front()->Reach();
        for (auto* i : creatures()) EXPECT_TRUE(i->object().Position().x > reach.x && i->object().Position().x < reach.x + reach.width) << i->object().Position().x;
    }
}
TEST_F(LevelsTest, WhatLiesAtTheEdgeOfTheWideViewComesBackWithTheView)
{
    Open("Lvl_Sandbox_MultiplicationTool");
    // The same call switches to the wide view here and back to the near one below.
    SceneZoom::Instance->Action();
    Engine::Step(60);
    // Read anew at each use, because the reach changes with the view.
    auto border = [] { return FindAll<WorldBorder>().front()->Reach(); };
    // One unit inside either side of the wide view, where the near view no longer reaches. The
    // ball is put as close to the top.
    Vector2 edges{border().x + 1, border().x + border().width - 1};
    std::vector<BT_Generic_Item*> items{NumFactory::Instance().Create<BT_Ball_Item>(3, {0, border().y + border().height - 1, 0}, false)};
    for (float x : {edges.x, edges.y}) items.push_back(NumFactory::Instance().Create_Teriblock_LLL(2, 0, {x, 1, 0}));
    Engine::Step(60);
    SceneZoom::Instance->Action();
    Engine::Step(240);
    for (auto* item : items) EXPECT_TRUE(border().Contains(item->object().Position().XY())) << item->object().Position().x << " " << item->object().Position().y;
}
TEST_F(LevelsTest, NumbersFloatOutFromBehindButtonsAndPads)
{
    Open("Lvl_TutoWritingRandom");
    // The 4 has one digit and the 20 has two, so a chain must bring out each of its digits and not
    // just the first.
    for (auto* name : {"BT_Home", "Good", "Write/Box 2", "Write/Box 0"}) for (int value : {4, 20}) {
        SCOPED_TRACE(name);
        auto hides = Find(name)->Get<Collider>()->WorldBounds();
        auto* ball = NumFactory::Instance().Create<BT_Ball_Item>(value, WithZ(hides.Centre().XY(), 0), false);
        Engine::Step(180);
        for (auto* digit : ball->Chain()) {
            auto at = digit->object().Position();
            // The digit is given the depth of the button, so that x and y alone decide. With its
            // own depth it could count as outside while it is still hidden.
            EXPECT_FALSE(hides.Contains({at.x, at.y, hides.Centre().z})) << at.x << " " << at.y;
        }
        // Clears the place, or the next number would be pushed by this one.
        ball->DestroyAllChain();
    }
}
TEST_F(LevelsTest, WhoTouchesANeighboursHeadStandsInItsBellAllTheSame)
{
    Open("Lvl_TutoTenReduction03");
    auto all = FindAll<ReceptorBase>();
    // Picks the middle receptor of the upper row by its place. The result is read unchecked, so a
    // change to this level's layout must be followed here.
    auto* between = *std::ranges::find_if(all, [](auto* r) { return r->object().Position().x == 0 && r->object().Position().y > 5; });
    Fill(*between);                                        // the tens beside it are a little higher than its plate
    Engine::Step(180);
    EXPECT_TRUE(between->IsValide());
}
TEST_F(LevelsTest, TallRodsStandOnTheGroundBelowShelvesAndBars)
{
    for (auto* level : {"Lvl_Sandbox_Props", "Lvl_VerticallyWrittenAdditionRods"}) {
        Open(level);
        // A rod of 10 has its middle at 5 when it stands on the ground, so it starts half a unit
        // above that.
        auto* rod = NumFactory::Instance().Create_Teriblock_LLL(10, 0, {5, 5.5f, 0});
        // The middle at 12.5 puts the 4 exactly on top of the 10: 5.5 + 5 + 2. Joined, the two are
        // taller than the shelf, which must not hold them up.
        auto* above = NumFactory::Instance().Create_Teriblock_LLL(4, 0, {5, 12.5f, 0});
        above->CreateJoint(rod);
        Engine::Step(180);
        EXPECT_NEAR(rod->object().Position().y, 5, 0.05f) << level;
        // A short rod dropped from above must come to rest on the shelf. If it fell through, its
        // middle would be at 1.
        auto* on = NumFactory::Instance().Create_Teriblock_LLL(2, 0, {2, 14, 0});
        Engine::Step(180);
        EXPECT_GT(on->object().Position().y, 10) << level;             // they carry all the same
    }
}
TEST_F(LevelsTest, TheCountingMachineThrowsItsStonesIntoView)
{
    Screen::Resize(1024, 768);
    auto& levels = LevelGenerator::Instance();
    auto& three = *std::ranges::find_if(levels.items, [&](auto& item) { return levels.GetItemName(item.index) == "Lvl_Cardinality01"; });
    // Stones don't fly the same way each time, so one good throw would prove little.
    for (int game = 0; game < 8; ++game) {
        Open(three.index);
        auto* machine = FindFirst<Core::Furniture::Cardinette::CardiScript>();
        auto stones = FindAll<Core::Furniture::MovableItem>();
        for (auto* stone : stones) {
            // The stones fall in one at a time, with 90 frames for each to be counted. The value
            // of 3 is needed before the throw means anything.
            stone->object().SetPosition(machine->m_CardiDropArea->object().Position() + Vector3{0, 9, 0});
            Engine::Step(90);
        }
        ASSERT_EQ(machine->Value, 3);
        // The finger takes hold of the number that the machine shows, not of a stone.
        auto from = Camera::Main()->WorldToScreen(machine->m_CardiSpot->m_Bti->object().Position()).XY();
        Input::PressFinger(0, from);
        // Each frame adds -10 in x and 5 in y, so the last place is 290 pixels to the left of the
        // start and 145 further in y.
        for (int f = 0; f < 30; ++f) { Engine::Step(); Input::MoveFinger(0, from - Vector2{10, -5} * float(f)); }
        Input::LiftFinger(0);
        Engine::Step(300);
        EXPECT_EQ(machine->Value, 0);
        // The view runs from 0 to 1 with its middle at 0.5, so a stone passes between 0.01 and
        // 0.99.
        for (auto* stone : stones) EXPECT_LT(std::fabs(Camera::Main()->WorldToView(stone->object().Position()).x - 0.5f), 0.49f) << game;
    }
}
TEST_F(LevelsTest, NumbersThatBeginAnywhereBeginApart)
{
    Open("Lvl_AdditionBall14");                            // the fullest
    // Fetches the level's building function, so that a hundred beginnings can be made in one scene
    // without loading it each time.
    auto build = LevelGenerator::Instance().GetItemLevel(Place("Lvl_AdditionBall14"));
    // The level draws from the shared generator, so seeding it makes all hundred beginnings
    // repeatable.
    Random::Shared().Seed(1);
    for (int game = 0; game < 100; ++game) {
        for (auto* ball : FindAll<BT_Ball_Item>()) Destroy(&ball->object());
        // The old balls need a frame to be gone, or they would be found among the new ones.
        Engine::Step();
        build();
        auto balls = FindAll<BT_Ball_Item>();
        // Digits with the same first one belong to one number and may stand close together. All
        // others must be more than 2 apart.
        for (auto* a : balls) for (auto* b : balls) if (a->GetFirst() != b->GetFirst()) { ASSERT_GT(Distance(a->object().Position().XY(), b->object().Position().XY()), 2) << game; }
    }
}
TEST_F(LevelsTest, TheCountingMachineAndTheButtonsBesideItAreSeen)
{
    Screen::Resize(1024, 768);
    // Tests for overlap in x and y only, and bounds that just touch don't count. Depth is left to
    // the caller.
    auto meet = [](Bounds a, Bounds b) { return a.min.x < b.max.x && b.min.x < a.max.x && a.min.y < b.max.y && b.min.y < a.max.y; };
    for (auto* level : {"Lvl_Cardinality01", "Lvl_Cardinality02", "Lvl_Sandbox_CardinalityRods", "Lvl_Sandbox_CardinalityBalls"}) {
        SCOPED_TRACE(level);
        Open(level);
        auto* machine = FindFirst<Core::Furniture::Cardinette::CardiScript>();
        auto* again = Find("BT_Restart")->Below<Renderer>();
        // A part may overlap the button if it is switched off or lies behind it, which here means
        // a greater z.
        for (auto* part : machine->object().AllBelow<Renderer>())
            EXPECT_TRUE(!part->IsOn() || !meet(part->WorldBounds(), again->WorldBounds()) || part->object().Position().z > again->object().Position().z) << part->object().Name();
        if (!machine->m_ModeRod) continue;
        // A 9 is the tallest single rod, so if it leaves the arrow free, the smaller numbers do as
        // well.
        machine->m_CardiSpot->Refresh(9);
        EXPECT_FALSE(meet(machine->m_CardiSpot->m_Bti->object().Get<Collider>()->WorldBounds(), Find("To the right")->Get<Renderer>()->WorldBounds()));
    }
}
TEST_F(LevelsTest, GrownUpsFindTheLevelPlayedLast)
{
    auto last = [] { return Find("Last level"); };
    LoadScene("ScIntro");
    Engine::Step(5);
    // Nothing has been played yet, so there is no level to offer.
    EXPECT_FALSE(last()->IsActiveInTree());
    EXPECT_TRUE(Find("Player")->Get<TextLabel>()->text.starts_with("Player : "));
    Open("Lvl_TutoMoving");
    // The intro must be loaded again, as its texts are looked at after the level has been opened.
    LoadScene("ScIntro");
    Engine::Step(5);
    EXPECT_EQ(last()->Below<TextLabel>()->text, "Last Level: Number Sense <= 10 (Handling Rods) 1");
    EXPECT_EQ(last()->Get<Core::Menus::BT_GoToTetriBlock>()->m_LevelId, std::to_string(Place("Lvl_TutoMoving")));
}
TEST_F(LevelsTest, GrownUpsReadWhatALevelIsAbout)
{
    LoadScene("ScMenuProf");
    Engine::Step(5);
    auto* list = FindFirst<Core::Menus::Teacher::FileLoader_Chapter>();
    // Starts with the folder shown at first and adds those named by its rows, so that each is
    // visited once even when several rows name the same.
    std::set<std::string> folders{list->currentFolder}, texts;
    for (auto* row : list->object().AllBelow<Core::Menus::BT_GoToFolderTetriBlock>()) folders.insert(row->folder);
    for (auto& folder : folders) {
        list->currentFolder = folder;
        // The list is drawn anew for the folder just set; the frame after it lets the old rows go
        // before the new ones are counted.
        list->DrawMenu();
        Engine::Step();
        auto levels = list->object().AllBelow<Core::Menus::BT_GoToTetriBlock>();
        EXPECT_FALSE(levels.empty()) << folder;
        for (auto* row : levels) {
            auto& text = row->object().Below<TextLabel>()->text;
            // insert reports false for a text that is already there, so no two levels in any of
            // the folders may read alike. An underscore, as in Lvl_TutoMoving, would mean that a
            // bare name is shown.
            EXPECT_TRUE(texts.insert(text).second && text.find('_') == text.npos && !text.starts_with("Levels.")) << text;
        }
    }
}
TEST_F(LevelsTest, NextLeadsPastTitlesAndFoldersOneLevelATap)
{
    auto& levels = LevelGenerator::Instance();
    int moving = Place("Lvl_TutoMoving"), last = levels.GetNbItems() - 1;
    // Opening an entry without a level must move on to the next real one, and that one must be
    // remembered as the last played.
    Open(moving - 3);                                      // two titles and a folder
    EXPECT_EQ(levels.Index, moving);
    EXPECT_EQ(ScIntroScript::LastPlayed, "Lvl_TutoMoving");
    EXPECT_EQ(ScIntroScript::LastPlayedIndex, moving);
    // The calls come two frames apart, while the change to the next level is still under way. The
    // second and third must do nothing, so the index grows by 1 and not by 3.
    for (int i = 0; i < 3; ++i) { LevelGenerator_Player::Instance->Next(); Engine::Step(2); }          // an impatient finger
    Engine::Step(600);
    EXPECT_EQ(levels.Index, moving + 1);
    Open(last);
    // There is nothing after the last level, so this leads to the teachers' menu and the level
    // played last stays the same.
    LevelGenerator_Player::Instance->Next();
    Engine::Step(1200);
    EXPECT_EQ(Scenes::Active()->name, "ScMenuProf");
    EXPECT_EQ(ScIntroScript::LastPlayedIndex, last);
}
