/*
 * Feeds the dragon with simulated fingers and checks its round: it asks, eats what it wants, wins,
 * hands out gifts and asks again. Wanted reads the current wish, Bring holds one item in the mouth
 * and Feed does so for the whole wish. Within steps the engine until a condition holds and opens
 * gifts on the way, since Asks() is false while the map is open. Other tests speak to the tutor
 * directly, to check gifts and repeated lessons without any feeding. The last two check that the
 * lessons can be solved and that random play does not leave the dragon stuck.
 */
#include "creatures/WildHands.h"
#include "engine/drawing/Screen.h"
#include "handwriting/tracing/KoLetterAreaDraw.h"
#include "levels/GameDesign.h"
#include "menus/shelf/BT_Progression.h"
#include "menus/shelf/ProgressionDisplayer.h"
#include "modes/preschool/dragon/Dragon.h"
#include "modes/preschool/map/BT_MapMain.h"
#include "modes/preschool/rewards/BoxCadeau.h"
#include "modes/preschool/tutor/DragonTutor.h"
#include "modes/preschool/tutor/PreSchoolDirectoryServices.h"
#include "modes/preschool/tutor/ScPreSchool.h"
#include "sandbox/toolbox/ToolBox.h"
#include <set>

using namespace Veltrix::Duvorov::Core::PreSchool;
using Veltrix::Duvorov::Core::BT::BT_Progression;
using Veltrix::Duvorov::Core::GameDesign::Ventilateur;
using Veltrix::Duvorov::Core::ProgressionDisplayer;
using Veltrix::Duvorov::Core::Menus::PreSchoolConfig;
using Veltrix::Duvorov::Core::Menus::Interface::Map::BT_MapMain;

// The dragon that ships, fed by a finger
class DragonTest : public WildHands {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        Screen::Resize(1366, 1024);
        LoadScene("ScPreSchool_Dragon");
        Engine::Step(60);
    }
    static Dragon& TheDragon() { return *FindFirst<Dragon>(); }
    static Vector2 Mouth() { return TheDragon().m_MouthCollider->object().Position().XY(); }
    static Vector2 Tail() { return Find("Dragon/Figure/Tail/Tip")->Position().XY() + Vector2{-0.2f, 2.6f}; }
    // Copies the values, so that Feed can walk through them while the dragon's own request changes
    // as it eats. The records must be NumConfig, as the result of the cast is used without a
    // check.
    static std::vector<int> Wanted()
    {
        std::vector<int> values;
        for (auto& record : TheDragon().m_CurrentRequest) values.push_back(std::dynamic_pointer_cast<NumConfig>(record)->FullValue);
        return values;
    }
    // Returns with finger 0 still down, so the caller decides when to let go and must do so before
    // the next Bring.
    static BT_Generic_Item* Bring(int value)               // one that lies there, or else a new one; held in its mouth
    {
        BT_Generic_Item* item = nullptr;
        for (auto* there : Items()) if (there->GetFullValue() == value) item = there;
        if (!item) {
            // What lies about is cleared first, so that the new item has room to appear and a free
            // way to the mouth.
            TheDragon().RemoveAllNums();
            Engine::Step(2);
            bool isRod = value <= 10;
            // Values up to 10 come as rods, larger ones as balls. A rod's centre is set so that
            // its foot is at 1.1: a 4 gets 3.1.
            item = NumFactory::Instance().Create(value, isRod ? NumType::BLOC : NumType::BALL, {2, isRod ? 1.1f + float(value) / 2 : 4, 0}, false);
            Engine::Step(20);
        }
        auto from = item->object().Position().XY();
        Press(0, from);
        Move(0, from, Mouth(), 30);
        Engine::Step(5);
        return item;
    }
    static void Feed()                                     // all that it wants
    {
        for (int value : Wanted()) { Bring(value); Lift(0); Engine::Step(5); }
    }
    static bool MapIsOpen() { return FindFirst<BT_MapMain>()->m_ButtonRoot->IsActive(); }
    static void OpenGift()                                 // that has come down, and leave the map that it opens
    {
        auto* gift = FindFirst<BoxCadeau>();
        // An open map is left through its "dragon" place, and the gift is not touched in the same
        // call.
        if (MapIsOpen()) return Tap(FindFirst<BT_MapMain>()->GetBT("dragon")->object().Position().XY());
        // A gift above the upper edge of the view is left alone until it has come down: the
        // camera's size is half the height of the view.
        if (gift && gift->object().Position().y < Camera::Main()->object().Position().y + Camera::Main()->size) Tap(gift->object().Position().XY());
    }
    // Uses finger 2, so that it doesn't disturb an item held by finger 0 or a hand on the tail
    // with finger 1.
    static void Tap(Vector2 at) { Press(2, at); Lift(2); }
    // The condition is tested before each frame, so one that already holds costs no time. OpenGift
    // gets its turn once in sixty frames, the first time at the start; after the given seconds the
    // result is false.
    template<class F> static bool Within(float seconds, F f)
    {
        for (int i = 0; i < int(seconds * 60); ++i) {
            if (f()) return true;
            if (i % 60 == 0) OpenGift();
            Engine::Step();
        }
        return false;
    }
    static std::string State()
    {
        auto& d = TheDragon();
        auto* gift = FindFirst<BoxCadeau>();
        return d.m_Animator->Current() + (d.m_IsHungry ? " hungry" : " fed") + (d.RequestInProgress() ? " wants something, " : " wants nothing, ") + World() + (gift ? " gift at " + ToText(gift->object().Position().x) + " " + ToText(gift->object().Position().y) : "")
            + (d.TutorIsActive() ? " active" : " inactive") + (MapIsOpen() ? " map" : "");
    }
    static bool Asks() { return !MapIsOpen() && TheDragon().RequestInProgress() && TheDragon().RequestDsiplayer->m_Content->IsActiveInTree(); }
};

TEST_F(DragonTest, EatsItsWayThroughAllLessons)
{
    for (int wish = 0, last = 0; last < 4; ++wish) {
        ASSERT_TRUE(Within(20, Asks)) << wish << " " << State();
        // Adds 1 for each wish that belongs to the last step. The loop thus goes on until that
        // lesson has been met four times, so its reward comes up repeatedly.
        last += TheDragon().GetCurrentTutorStep() == DragonTutor::LastStep;
        Engine::Step(60);                                  // until the map is closed and all have landed
        int sum = 0;
        for (int value : Wanted()) sum += value;
        Feed();
        ASSERT_FALSE(TheDragon().RequestInProgress()) << wish << " " << State();
        ASSERT_TRUE(Within(5, [] { return TheDragon().m_GameState == Dragon::GameState::DragonWin; }));
        EXPECT_EQ(TheDragon().m_RequestValue, sum);
    }
    EXPECT_EQ(FindAll<Ventilateur>().size(), 1u);          // the last lesson's reward, however often it is repeated
}
TEST_F(DragonTest, AClosedShelfLeadsToTheViewOfNow)
{
    auto& shelf = *BT_Progression::Instance;
    shelf.Open();
    Engine::Step(30);
    FindFirst<Core::Menus::ScPreSchool>()->SetZoom(1);           // the dragon steps back meanwhile
    Engine::Step(30);
    // The change of zoom must not pull the view away from the open shelf. Closing then has to lead
    // to the view of zoom 1, not to the one from which the shelf was opened.
    EXPECT_GT(Camera::Main()->object().Position().y, 20);
    shelf.Close();
    Engine::Step(30);
    auto far = Core::Menus::ScPreSchool::ComputeZoomInfo(1);
    EXPECT_EQ(Camera::Main()->size, far.size);
    EXPECT_EQ(Camera::Main()->object().Position(), far.camera);
}
TEST_F(DragonTest, WhoLandsAtTheEdgeOfTheWideViewComesBackWithTheNearOne)
{
    auto& shelf = *BT_Progression::Instance;
    shelf.Open();
    Engine::Step(30);
    // One unit inside the border of the wide view, which is outside the near one. The second item
    // starts at a height of 130, to come down far from where it can be reached after the shelf is
    // closed.
    float edge = Camera::Main()->Width() / 2 - 1;
    for (Vector3 at : {Vector3{-edge, 2.1f, 0}, Vector3{edge, 130, 0}}) NumFactory::Instance().Create(2, NumType::BLOC, at, false);       // one was thrown up
    Engine::Step(60);
    shelf.Close();
    Engine::Step(120);
    for (auto* item : Items()) EXPECT_LT(std::fabs(item->object().Position().x), Camera::Main()->Width() / 2);
}
TEST_F(DragonTest, TheSumCanBeTracedInsteadOfShown)
{
    auto* pad = Copy(Content::Load<Template>("Prefab/TracingPad"), Vector3{0, 4, -3})->Below<KoLetterAreaDraw>();
    // The pad is hidden before the dragon gets it, so that finding it active later shows that the
    // dragon has brought it out.
    pad->object().SetActive(false);
    TheDragon().m_LetterDrawArea = pad;
    TheDragon().m_WinDragonChoice = Dragon::WinDragonChoice::DrawLetter;
    Feed();
    EXPECT_TRUE(Within(5, [&] { return pad->object().IsActiveInTree(); }));
    EXPECT_FALSE(Within(10, Asks));                        // it waits for the child
    // Sets the state by hand instead of tracing the strokes. The dragon must then put the pad away
    // and ask again.
    pad->m_State = KoLetterAreaDraw::State::Explosion;
    EXPECT_TRUE(Within(10, Asks));
    EXPECT_FALSE(pad->object().IsActiveInTree());
}
TEST_F(DragonTest, CriesAsLongAsAWrongOneIsInItsMouth)
{
    int wrong = Wanted()[0] + 1;
    auto* item = Bring(wrong);
    EXPECT_TRUE(TheDragon().m_Crying);
    EXPECT_FALSE(Asks());
    // The item goes while the finger is still down, so the crying has to end without anything
    // being let go.
    item->DestroyAllChain();                               // merged, or taken away by a device
    Engine::Step(3);
    EXPECT_FALSE(TheDragon().m_Crying);
    Lift(0);
    EXPECT_TRUE(Within(1, Asks));

    // The other way out: the wrong item is let go in the mouth. The dragon must ask again and push
    // it at least one unit to the right.
    item = Bring(wrong);
    Lift(0);
    EXPECT_TRUE(Within(1, Asks));
    EXPECT_FALSE(TheDragon().m_Crying);
    EXPECT_TRUE(Within(3, [&] { return item->object().Position().x > Mouth().x + 1; }));       // it is pushed out
}
TEST_F(DragonTest, PushesOutWhatIsNotWantedAlsoWhenAnotherStandsInTheWay)
{
    TheDragon().RemoveAllNums();
    Engine::Step(2);
    // Both rods stand with their feet at 1.1, and their centres are 1.05 apart. The 3 cannot get
    // past x + 2 without moving the 4 that stands in front of it.
    auto* inside = NumFactory::Instance().Create(3, NumType::BLOC, {Mouth().x + 1.2f, 2.6f, 0}, false);
    NumFactory::Instance().Create(4, NumType::BLOC, {Mouth().x + 2.25f, 3.1f, 0}, false);
    EXPECT_TRUE(Within(10, [&] { return inside->object().Position().x > Mouth().x + 2; })) << World();
}
TEST_F(DragonTest, EatsAllThatIsLetGoInItsMouthAtOnce)
{
    TheDragon().SetCurrentRequest(4);                      // three of 1
    Engine::Step(120);
    auto ones = Items();
    ASSERT_EQ(ones.size(), 3u);
    for (int finger = 0; finger < 3; ++finger) {
        auto from = ones[size_t(finger)]->object().Position().XY();
        Press(finger, from);
        // The three are held side by side, 1.2 apart around the middle of the mouth, so that they
        // don't push each other away.
        Move(finger, from, Mouth() + Vector2{float(finger - 1) * 1.2f, 0}, 20);
    }
    // The fingers are lifted with no Engine::Step between them, so the dragon finds all three let
    // go at once.
    for (int finger = 0; finger < 3; ++finger) Input::LiftFinger(finger);
    Engine::Step(10);
    EXPECT_FALSE(TheDragon().RequestInProgress()) << State();
}
TEST_F(DragonTest, AHandOnItsTailDoesNotKeepItFromAskingAgain)
{
    Feed();
    Press(1, Tail());
    // Moves the finger up and down by 0.2 in each frame for ten seconds, so that the hand never
    // rests on the tail.
    for (int i = 0; i < 600; ++i) { Input::MoveFinger(1, Pixels(Tail() + Vector2{0, i % 2 * 0.2f})); Engine::Step(); }
    Lift(1);
    EXPECT_TRUE(Within(10, Asks));
}
TEST_F(DragonTest, SleepsWhenLeftAloneAndWakesWhenTouched)
{
    // One second more than a minute without a touch.
    Engine::Step(61 * 60);
    EXPECT_TRUE(TheDragon().m_Ronflement);
    EXPECT_FALSE(Asks());
    auto face = Find("Dragon/Figure/Head/Lean/Crown/Face")->Position().XY();
    Press(0, face);
    Engine::Step(5);
    Lift(0);
    EXPECT_TRUE(Within(1, Asks));
    EXPECT_FALSE(TheDragon().m_Ronflement);
}
TEST_F(DragonTest, GiftsComeDownWhereAFingerOpensThem)
{
    for (int zoom : {0, 1}) for (float x : {-6.0f, -3.0f, 5.0f}) {
        FindFirst<Veltrix::Duvorov::Core::Menus::ScPreSchool>()->SetZoom(zoom);
        int opened = 0;
        // A Ref can still be asked after the box has been destroyed: it turns false then, which is
        // what the last check of the round reads.
        Ref<BoxCadeau> gift = BoxCadeau::CreateBox(std::make_shared<Reward>([&] { ++opened; }), TheDragon().m_PSDS->m_Factory);
        gift->object().SetPosition({x, 15, 0});
        Engine::Step(400);
        Tap(gift->object().Position().XY());
        Engine::Step(2);
        EXPECT_EQ(opened, 1) << zoom << " " << x;
        EXPECT_FALSE(gift);
    }
}
TEST_F(DragonTest, NoPipeCoversAnother)
{
    FindFirst<Veltrix::Duvorov::Core::Menus::ScPreSchool>()->SetZoom(1);
    for (int step : {15, 18, 29, 33, 35}) TheDragon().SetCurrentRequest(step);
    auto five = std::make_shared<NumConfig>();             // what the whirl gives for it
    five->FullValue = 5;
    for (auto& record : TheDragon().m_PSDS->m_RwdBk->GetReward({five})->m_LRewards) TheDragon().m_PSDS->m_Factory->FindOrInstantiate(record);
    Engine::Step(5);
    for (auto* pipe : {"ToolBoxRight/Block/Ones", "ToolBox2/RodFaceD", "ToolBox3/RodFaceC"}) {
        Tap(Find(pipe)->Position().XY());
        Engine::Step(120);
    }
    // One item from each pipe: 1 + 10 + 100. If a tap had met a pipe lying over another, one of
    // these would be missing.
    EXPECT_EQ(Total(), 111);
}
static std::string Gift(DragonTutor& tutor)                // the next one, and what it opens
{
    RewardRef gift;
    // Answers up to thirty wishes in a row, as a gift comes only after several of them.
    for (int i = 0; i < 30 && !gift; ++i) gift = tutor.AnswerIsComplete();
    if (!gift) return "none";
    std::set<std::string> before;
    // Collects the names of the open places on the map and the numbers of the open slots on the
    // shelf. The difference between before and after is what the gift has opened.
    auto open = [] {
        std::set<std::string> all;
        for (auto& place : FindFirst<BT_MapMain>()->m_TheButtons) if (!place->IsLocked()) all.insert(place->object().Name());
        for (auto& slot : ProgressionDisplayer::m_LSlot) if (!slot->m_IsLocked) all.insert(std::to_string(slot->m_Index));
        return all;
    };
    before = open();
    gift->m_Event();
    Engine::Step(130);                                     // a place opens after two seconds
    std::string opened;
    // Names are joined without a gap, so a gift that opened two things at once would match none of
    // the single names expected.
    for (auto& one : open()) if (!before.contains(one)) opened += one;
    return opened;
}
TEST_F(DragonTest, GiftsOpenPlacesAndThings)
{
    auto& tutor = *TheDragon().m_Tutor;
    // Each gift is opened before the next is asked for, so the order of this list matters. The
    // threshold stays at 2 for these and is 3 from "PS_4" on.
    for (auto* next : {"PS_3", "0", "1", "2", "3", "chateau", "4", "5", "6", "PS_1", "7", "8", "9"}) { ASSERT_EQ(Gift(tutor), next); EXPECT_EQ(tutor.m_RewardTreshold, 2); }
    for (auto* next : {"PS_4", "10", "11"}) { ASSERT_EQ(Gift(tutor), next); EXPECT_EQ(tutor.m_RewardTreshold, 3); }
    EXPECT_TRUE(tutor.TakeGift());
    EXPECT_EQ(Gift(tutor), "none") << "one lies there unopened";
}
TEST_F(DragonTest, ALessonThatWentWrongIsRepeated)
{
    auto& tutor = *TheDragon().m_Tutor;
    // Waits the given seconds before each answer, and answers at least once, since the count may
    // already be 0 at the start. It ends when the count is back at 0, which means that the step
    // has been judged.
    auto answer = [&](int step, bool wrong, float seconds) {           // all wishes of a step; answers the next step
        tutor.SetCurrentStep(step);
        tutor.m_CurrentStepIsValid = true;
        if (wrong) tutor.ReceiveWrongInput();
        do { Engine::Step(int(seconds * 60)); tutor.AnswerIsComplete(); } while (tutor.m_Count > 0);
        Engine::Step(2);
        return tutor.CurrentStep();
    };
    EXPECT_EQ(answer(0, true, 0), 0);
    EXPECT_EQ(Total(), 1);                                 // there is another one to feed
    EXPECT_EQ(answer(0, false, 0), 1);
    EXPECT_EQ(Total(), 2);
    EXPECT_EQ(answer(4, true, 0), 5);                      // far away nobody minds
    EXPECT_EQ(Total(), 14);
    EXPECT_EQ(answer(5, false, 71), 5);                    // too slow
    EXPECT_EQ(answer(5, false, 10), 6);
    // The last lesson follows itself, even when it went well.
    EXPECT_EQ(answer(38, false, 0), 38);
}
// Restored from what a game keeps: with what lies there and the open pipes each wish can be met
TEST_F(DragonTest, EveryLessonCanBeMastered)
{
    using Tool = ToolBox::ToolBoxType;
    const std::map<Tool, int> pipes{{Tool::PipeRodDestructor, 1}, {Tool::RodFaceU, 1}, {Tool::RodFaceD, 10}, {Tool::RodFaceC, 100}};
    auto toolboxes = [] { return std::vector{ToolBoxMgr::GetToolBox("ToolBoxRight"), ToolBoxMgr::GetToolBox("ToolBox2"), ToolBoxMgr::GetToolBox("ToolBox3"), ToolBoxMgr::GetToolBox("ToolBox4")}; };
    for (int step = 0; step <= DragonTutor::LastStep; ++step) {
        // The tool boxes are read before the scene is loaded anew, so that pipes opened by earlier
        // steps are there in later ones, as in a game that is played on.
        std::vector<std::shared_ptr<IConfig>> kept;
        for (auto* toolbox : toolboxes()) kept.push_back(toolbox->GetConfig());
        auto game = std::make_shared<PreSchoolConfig>();
        game->CurrentStep = step;
        game->Zoom = step > 4;
        kept.push_back(game);
        LoadScene("ScPreSchool_Dragon");
        Engine::Step(2);                                   // it is there
        for (auto& record : kept) TheDragon().m_PSDS->m_Factory->FindOrInstantiate(record);
        Engine::Step(5);
        ASSERT_EQ(TheDragon().GetCurrentTutorStep(), step);
        ASSERT_TRUE(Asks()) << step;

        // Sorted from the greatest worth down, because the reckoning below uses the largest pipes
        // first.
        std::set<int, std::greater<>> worths;
        // A tool counts only if it is one of the pipes above and the first m_BouchonState of its
        // box is false.
        for (auto* toolbox : toolboxes()) for (auto tool : toolbox->m_LState) if (auto pipe = pipes.find(tool); pipe != pipes.end() && !toolbox->m_BouchonState[0]) worths.insert(pipe->second);
        int there = 0, wanted = 0;
        for (auto* item : Items()) there += item->GetWorth();
        for (int value : Wanted()) {
            int rest = value;
            // With pipes of 10 and 1, a 45 takes four tens and five ones and nothing is left. With
            // ones alone it would take 45 items, more than the 30 allowed, so the rest stays and
            // the whole 45 has to be covered by what lies there.
            for (int worth : worths) if (rest / worth <= 30) rest %= worth;        // no pipe gives more than a few dozen
            if (rest != 0) wanted += value;
        }
        EXPECT_GE(there, wanted) << "step " << step << ", " << World() << ", pipes: " << worths.size();
    }
}
// Ten minutes: MOZZLES_SECONDS=600 MOZZLES_SEED=7 MOZZLES_STEP=12
TEST_F(DragonTest, WhateverARestlessChildDoesItAsksAgain)
{
    // A fixed seed makes the run repeatable; another seed, length or first lesson comes from the
    // settings.
    random = Random(uint64_t(Setting("MOZZLES_SEED", 1)));
    Destroy(Find("Upper left"));                           // the ways to other places
    if (Setting("MOZZLES_STEP", 0)) TheDragon().SetCurrentRequest(Setting("MOZZLES_STEP", 0));
    // The places on the map lead back to this very scene, so that a random tap there doesn't take
    // the dragon away.
    for (auto& place : FindFirst<BT_MapMain>()->m_TheButtons) place->m_SceneToLaunch = "ScPreSchool_Dragon";
    places = {Mouth(), Tail(), Mouth() + Vector2{0, 3}, {5, 1}};
    float end = Now() + float(Setting("MOZZLES_SECONDS", 100));
    for (int i = 0; Now() < end; ++i) {
        Act();
        // An open shelf would hold the view up, away from the dragon, so it is closed after each
        // act.
        if (auto& shelf = BT_Progression::Instance; shelf && shelf->isOpen) shelf->Close();
        // Keeps the items from piling up until they block the way to the mouth.
        if (Items().size() > 12) TheDragon().RemoveAllNums();
        if (random.Int(0, 4) == 0 && Asks()) Feed();
        // After every tenth act the dragon gets thirty seconds to ask again. If it fails to, its
        // state and the history of what was done are printed.
        if (i % 10 == 0) { ASSERT_TRUE(Within(30, Asks)) << i << " " << State() << "\n" << history; }
    }
}
