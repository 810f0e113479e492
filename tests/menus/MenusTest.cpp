/*
 * Walks through the menus with taps, drags and the back key, and checks which scene is active or
 * what can be seen afterwards. Open loads a scene, waits for its curtain through Settle and leaves
 * the lesson behind if it is not done yet; OpenZone goes on from there through the parents' gate.
 * The tests act, let frames pass and only then look, because loading and movement take time. One
 * test reads the scene templates without playing them, to find buttons that lead nowhere.
 */
#include "creatures/services/ScLoading.h"
#include "foundation/widgets/ScreenEffects.h"
#include "engine/bodies/Physics.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/AnimMozzleWin.h"
#include "levels/catalogue/LevelBrowser.h"
#include "menus/BT_Back.h"
#include "menus/BT_Home.h"
#include "menus/bubbles/MenuBubble.h"
#include "menus/gate/AgeGatePopUpNum.h"
#include "menus/messages/ErrorMessageBox.h"
#include "menus/messages/Form_Question.h"
#include "menus/parents/AddPannel.h"
#include "menus/parents/ParentButtons.h"
#include "menus/parents/Pn_ParentZone.h"
#include "shell/ProfileContextManager.h"
#include "support/EngineTest.h"
#include <gmock/gmock.h>

using namespace Veltrix::Duvorov;
using namespace Core;
using namespace AgeGate::Scripts;
using Core::Menus::Interface::BT_Home;
using PreSchool::MenuBubble::BubbleChild;

class MenusTest : public EngineTest {
protected:
    static void Settle()                                   // until the curtain has fallen away
    {
        // Loading that a tap or key has just asked for gets a few frames to begin; without them
        // the loop below could find no curtain yet and end at once.
        Engine::Step(5);
        auto darkens = [] { return Fade::Instance && Fade::Instance->m_FadeType == Fade::FadeType::Out; };
        // Gives up after 1200 frames, twenty seconds, so that a curtain that stays cannot hang the
        // test. The check on the scene that follows then fails instead.
        for (int i = 0; i < 1200 && (ScLoading::loader || darkens()); ++i) Engine::Step();
        Engine::Step(60);
    }
    static const std::string& Where() { return Scenes::Active()->name; }
    static void BackKey()
    {
        Input::PressKey(Key::Escape);
        Engine::Step();
        Input::LiftKey(Key::Escape);
        Engine::Step();
    }
    static void Open(const char* scene)
    {
        LoadScene(scene);
        Settle();
        // Only the puzzle scene with the lesson still undone needs the back key. Pressed in the
        // finished menu, it would lead to the market scene.
        if (Where() != "ScIntroPuzzle" || ProfileContextManager::Status()->TutorialDone()) return;
        BackKey();                                         // a new child would meet the lesson
        Settle();
    }
    // Works by object name and dereferences what Find gives, so the object has to exist. The
    // finger stays down for four frames and two more pass after it is lifted, but a scene change
    // still needs Settle.
    static void Tap(const char* name)
    {
        auto at = Camera::Main()->WorldToScreen(Find(name)->Position()).XY();
        Input::PressFinger(0, at);
        Engine::Step(4);
        Input::LiftFinger(0);
        Engine::Step(2);
    }
    // Tells scenes that lie in the folder of test assets from the others by the beginning of their
    // file path, so that checks on the game's own scenes can pass over them.
    static bool IsOfTests(const std::string& scene) { return Content::FileOf("Scenes/" + scene).string().starts_with(TestAssets().string()); }
    static AgeGatePopUpNum& Gate() { return *FindFirst<AgeGatePopUpNum>(); }
    static void Ask(const std::string& first, const std::string& second)
    {
        // Draws new questions until the wished pair comes up. There is no limit, so the pair must
        // be one that Randomize can give, in this order.
        do Gate().Randomize(); while (Gate().m_LabelX->text != first || Gate().m_LabelY->text != second);
    }
    static void OpenZone()
    {
        Tap("Parents");
        Engine::Step(60);
        // The question is fixed before the first digit, as the answer would otherwise be unknown.
        // The digits are then tapped in the order of the two words.
        Ask("three", "seven");
        for (auto* digit : {"3", "7"}) { Tap(digit); Engine::Step(40); }
    }
};

TEST_F(MenusTest, TheGateOpensToThoseWhoRead)
{
    // The order counts, so 7 and 3 fail. A wrong 5 is not forgiven when the right two follow it,
    // and one right digit pressed twice is not enough.
    struct { std::vector<const char*> pressed; bool opens; } table[] = {{{"3", "7"}, true}, {{"7", "3"}, false}, {{"5", "3", "7"}, false}, {{"3", "3"}, false}};
    for (auto& row : table) {
        Open("ScIntroPuzzle");
        bool passed = false;
        Gate().Open([&] { passed = true; }, "");
        Engine::Step(60);
        Ask("three", "seven");
        for (auto* digit : row.pressed) { Tap(digit); Engine::Step(40); }
        EXPECT_EQ(passed, row.opens) << row.pressed[0];
        // A wrong answer leaves the gate open, so passed and IsOpened() must differ in each row.
        EXPECT_EQ(Gate().IsOpened(), !row.opens);
    }
}
TEST_F(MenusTest, TheBackKeyClosesWhatIsInFrontAndNothingElse)
{
    Open("ScIntroPuzzle");
    Tap("Parents");
    Engine::Step(60);
    ASSERT_TRUE(Gate().IsOpened());
    BackKey();
    EXPECT_FALSE(Gate().IsOpened());
    OpenZone();
    auto* zone = Find("ParentsZone");
    ASSERT_TRUE(zone->IsActiveInTree());
    BackKey();
    EXPECT_FALSE(zone->IsActiveInTree());
    // Waits before looking at the scene, so that a change wrongly started by the same key press
    // would have had time to show.
    Settle();
    EXPECT_EQ(Where(), "ScIntroPuzzle");
    BackKey();
    Settle();
    EXPECT_EQ(Where(), "ScIntroMarket");
    Tap("Play");
    BackKey();                                             // here it ends the app, but not for who is on the way to play
    Settle();
    EXPECT_EQ(Where(), "ScIntroPuzzle");
}

TEST_F(MenusTest, TheTeacherLeadsToTheTitleFromTheOpenZoneToo)
{
    Open("ScIntroPuzzle");
    ProfileContextManager::Status()->SetHasPlayedPuzzle(true);
    OpenZone();
    Engine::Step(240);
    auto at = Camera::Main()->WorldToScreen(Find("Teacher")->Position()).XY();
    // Tap would press at this point even if it lay beyond the edge of the screen, where no finger
    // could reach it.
    EXPECT_LT(at.y, float(Screen::Height()));
    Tap("Teacher");
    Settle();
    EXPECT_EQ(Where(), "ScIntroMarket");
}
TEST_F(MenusTest, AGateThatIsHeldOpensAfterThreeSeconds)
{
    Open("EmptyWorld");
    // Puts a ball in the middle of the view at the given depth. The small area and the wide sheet
    // behind it thus share a centre, and a touch two units aside misses the area's radius of 1 but
    // still meets the sheet's radius of 3.
    auto make = [](const char* name, float radius, float depth) {
        auto* o = new SceneObject(name);
        o->SetPosition(WithZ(Camera::Main()->object().Position().XY(), depth));
        o->Add<BallCollider>()->radius = radius;
        return o;
    };
    auto *area = make("Area", 1, -3), *sheet = make("Sheet", 3, 3);
    auto* gate = area->Add<AgeGatePopUp>();
    gate->m_Tch = area->Add<Touchable>();
    sheet->Add<AgeGateLocker>()->m_AgeGate = gate;
    int passed = 0;
    // Opens the gate, holds a finger for the given number of frames and lets go. The gate must be
    // closed afterwards whether or not it let the child through; only the counter tells the two
    // apart.
    auto hold = [&](Vector3 at, int frames) {
        gate->Open([&] { ++passed; }, "");
        Engine::Step(2);
        Input::PressFinger(0, Camera::Main()->WorldToScreen(at).XY());
        Engine::Step(frames);
        Input::LiftFinger(0);
        Engine::Step(2);
        EXPECT_FALSE(gate->IsOpened());
    };
    // At sixty frames a second, 150 frames are 2.5 seconds and fall short of the three, while 200
    // are about 3.3 and suffice.
    hold(area->Position(), 150);                           // let go too early
    hold(area->Position() + Vector3{2, 0, 0}, 200);        // beside it
    EXPECT_EQ(passed, 0);
    hold(area->Position(), 200);
    EXPECT_EQ(passed, 1);
}

// Every game that a child can open has a way back, whether it has won a puzzle or not
TEST_F(MenusTest, FromEveryBubbleKeyAndButtonLeadHome)
{
    for (bool hasPlayed : {false, true}) {
        // The scene is opened once to get past the lesson and again after the flag is set, so that
        // the bubbles start with the new value.
        Open("ScIntroPuzzle");
        ProfileContextManager::Status()->SetHasPlayedPuzzle(hasPlayed);
        Open("ScIntroPuzzle");
        // Names are kept rather than pointers, because the bubbles go with their scene as soon as
        // the first game is opened.
        std::vector<std::string> games;
        for (auto* bubble : FindAll<BubbleChild>()) {
            if (bubble->m_SceneToLoad.empty() || IsOfTests(bubble->m_SceneToLoad)) continue;
            if (bubble->isBubbleActive()) games.push_back(bubble->object().Name());
            // A game that cannot be played yet must be covered by its m_Cache. That is read only
            // if the bubble is inactive, so an open bubble may do without one.
            EXPECT_TRUE(bubble->isBubbleActive() || bubble->m_Cache->IsActiveInTree()) << bubble->object().Name();
        }
        Engine::Step(180);                                 // pockets of games that have just opened fall
        for (auto* bubble : FindAll<BubbleChild>()) EXPECT_FALSE(bubble->isBubbleActive() && bubble->m_Cache && bubble->m_Cache->IsActiveInTree()) << bubble->object().Name();
        EXPECT_FALSE(games.empty());
        for (auto& game : games) {
            SCOPED_TRACE(game);
            auto scene = Find(game)->Get<BubbleChild>()->m_SceneToLoad;
            Tap(game.c_str());
            Settle();
            ASSERT_EQ(Where(), scene);
            BackKey();
            Settle();
            if (Where() == scene) {                        // it has lifted a curtain
                BackKey();
                Settle();
            }
            ASSERT_EQ(Where(), "ScIntroPuzzle");
            Tap(game.c_str());
            Settle();
            // The second visit leaves by a button instead of the key. Several names are tried,
            // since scenes differ in which one they have; OnTouchDown is called directly, so it
            // does not matter where the button stands.
            for (auto* button : {"BT_Home", "Back", "BT_BackPzl"}) if (auto* o = Find(button); o && o->IsActiveInTree() && o->Get<Touchable>()) o->Get<Touchable>()->OnTouchDown();
            if (Find("WayOut")) Tap("WayOut/Button");
            Settle();
            ASSERT_EQ(Where(), "ScIntroPuzzle");
        }
    }
}
TEST_F(MenusTest, EveryButtonLeadsSomewhere)
{
    for (auto& path : Content::PathsIn("Scenes")) {
        if (IsOfTests(path.substr(path.rfind('/') + 1))) continue;
        SCOPED_TRACE(path);
        auto scene = Content::Load<Template>(path);
        ASSERT_TRUE(scene);
        auto exists = [](const std::string& name) { EXPECT_TRUE(Scenes::Exists(name)) << name; };
        for (auto* home : scene->root->AllBelow<BT_Home>(true)) exists(home->m_SceneToLaunch);
        // A button with a level id is passed over; the scene name is checked only where the id is
        // empty.
        for (auto* level : scene->root->AllBelow<Core::Menus::BT_GoToTetriBlock>(true)) if (level->m_LevelId.empty()) exists(level->m_SceneName);
        for (auto* bubble : scene->root->AllBelow<BubbleChild>(true)) EXPECT_TRUE(Scenes::Exists(bubble->m_SceneToLoad) || bubble->m_SceneToLoad.empty() || bubble->m_Cache) << bubble->object().Name();
        // A BT_Back under another name fails here until it is added to the list.
        for (auto* held : scene->root->AllBelow<Core::Menus::Interface::BT_Back>(true)) EXPECT_THAT(held->object().Name(), testing::AnyOf("BT_Restart", "Good", "BT_UnZoom"));
    }
}

TEST_F(MenusTest, MusicThatIsTurnedOffStaysOff)
{
    // Without a music source this gives -1, which passes neither the check for sound nor the one
    // for silence. A missing source is thus not mistaken for music turned off.
    auto loudness = [] { return SoundMgr::m_MusicAudio ? SoundMgr::m_MusicAudio->volume : -1; };
    Open("ScIntroPuzzle");
    Engine::Step(180);
    EXPECT_GT(loudness(), 0);
    OpenZone();
    auto* camera = Camera::Main();
    auto knob = camera->WorldToScreen(Find("Knob")->Position()).XY();
    Input::PressFinger(0, knob);
    Engine::Step();
    // Drags the knob to the left edge of the screen at its own height, which must bring the volume
    // down to 0 while the finger is still on it.
    Input::MoveFinger(0, {0, knob.y});
    Engine::Step(2);
    EXPECT_EQ(loudness(), 0);
    Input::LiftFinger(0);
    Engine::Step(2);
    // The data folder is left alone here, so the setting has to outlive the reset.
    Engine::Reset();
    Open("ScIntroPuzzle");
    Engine::Step(180);
    EXPECT_EQ(loudness(), 0);
    // These rooms have tunes on sound sources of their own, found by object name. They are looked
    // at after twenty seconds, so that a tune that is turned up late is caught too.
    for (auto [room, tune] : {std::pair{"ScPreSchool_Dragon", "Sound : dragon"}, {"ScGoose", "Sound : boucleGen"}}) {
        Open(room);
        if (auto& win = AnimMozzleWin::Instance) win->ComputeEndAction();
        Engine::Step(1200);
        EXPECT_EQ(Find(tune)->Get<SoundSource>()->volume, 0) << tune;
    }
}
TEST_F(MenusTest, TabsShowOnePageEachAndTheCardsKeepTheirArrows)
{
    Open("ScIntroPuzzle");
    OpenZone();
    auto tap = [](const char* tab) { Tap(tab); Engine::Step(40); };
    // Goes round twice, so that the second round starts from what the first has left behind.
    for (int i = 0; i < 2; ++i) {
        tap("bouton2");
        EXPECT_FALSE(Find("Onglet0")->IsActiveInTree());
        EXPECT_TRUE(Find("Onglet1/On")->IsActiveInTree() && Find("Onglet1/Back")->IsActiveInTree());
        tap("bouton1");
        EXPECT_TRUE(Find("Onglet0")->IsActiveInTree() && !Find("Onglet1")->IsActiveInTree());
    }
    tap("bouton2");
    auto* cards = Find("Onglet1")->Get<AddPannel>();
    auto current = [&] { return cards->m_Current->object().Name(); };
    // The third "On" finds the last card already shown and must leave it there; "Back" then leads
    // from card 3 to card 2.
    for (auto [arrow, card] : {std::pair{"On", "Card 2"}, {"On", "Card 3"}, {"On", "Card 3"}, {"Back", "Card 2"}}) {
        tap(arrow);
        EXPECT_EQ(current(), card);
        EXPECT_EQ(cards->m_Current->object().Position(), cards->m_Center->Position());
    }
    cards->Prec();                                         // one more before the last step is over
    cards->Next();
    Engine::Step(60);
    EXPECT_EQ(current(), "Card 2");
    // The other two cards must wait to the left or the right of the current one. A card lost or
    // doubled by the two quick steps would change this sum.
    EXPECT_EQ(cards->m_LBtAddLeft.size() + cards->m_LBtAddRight.size(), 2u);
}

TEST_F(MenusTest, AnAnswerLetsTheGameGoOn)
{
    Open("BlockWorld");
    auto* form = Core::Menus::Util::Form_Question::Create();
    // Starts at a value that stands for no answer, so the 1 checked below can only come from the
    // callback.
    int answer = -1;
    form->OpenQuestion("Again?", "Yes", "No", [&](int which) { answer = which; });
    form->OpenQuestion();
    Engine::Step();
    EXPECT_TRUE(TouchManager::m_BlockInput);
    Tap("Cancel");
    EXPECT_EQ(answer, 1);
    EXPECT_FALSE(TouchManager::m_BlockInput || form->object().IsActive());
}
TEST_F(MenusTest, ANoteSaysWhatWentWrongAndLeaves)
{
    Open("ScIntroPuzzle");
    auto* box = Copy(Content::Load<Template>("Prefab/Menu/ErrorMessageBox"))->Get<Core::Menus::Intro::ErrorMessageBox>();
    // The note counts as seen once the upper edge of its text is below the top of the view, where
    // y is 1.
    auto isSeen = [&] { return Camera::Main()->WorldToView(box->m_Text->WorldBounds().max).y < 1; };
    Engine::Step(2);
    EXPECT_FALSE(isSeen());
    box->DisplayMessage("Message.Offline", 5);
    Engine::Step(30);
    box->DisplayMessage("Message.Failed", 1);              // the newer one counts
    Engine::Step(30);
    EXPECT_EQ(box->m_Text->text, "That didn’t work.\nPlease try again.");
    EXPECT_TRUE(isSeen());
    // 100 frames have now passed since the second message, more than its one second. The first had
    // asked for five and would still be on show if its time counted.
    Engine::Step(70);
    EXPECT_FALSE(isSeen());
}
