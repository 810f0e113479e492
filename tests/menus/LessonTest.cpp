/*
 * Plays the intro lesson with simulated fingers and checks that it ends with the menu open. The
 * fixture enters the scene and offers moves (merge, stack, cut, tap the pipe) that choose among
 * the rods lying free at that moment. PlayedThrough repeats a play built from these moves until
 * the menu is open or ten minutes have passed. Other tests look at single moments, such as a held
 * rod, a spoken reminder, the back key or a rating request. Tests that play several rounds reset
 * the engine and delete the data folder before each one, because a finished lesson is remembered.
 */
#include "creatures/WildHands.h"
#include "creatures/Voice.h"
#include "creatures/rules/RlEat.h"
#include "creatures/services/ScLoading.h"
#include "engine/base/Random.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Screen.h"
#include "levels/tutorials/TutoOneEatOne.h"
#include "levels/tutorials/TutoSlice.h"
#include "levels/tutorials/intro/TutoIntro.h"
#include "menus/bubbles/MenuBubble.h"
#include "sandbox/toolbox/BT_Toolbox_Warp.h"
#include "shell/layers/DefaultServiceLayer.h"
#include <cstdlib>

using Core::PreSchool::MenuBubble::MenuBubble;

// A child's first start: whatever it does, the menu opens in the end. Pictures of each step: MOZZLES_PICTURES=FOLDER
class LessonTest : public WildHands {
protected:
    void SetUp() override
    {
        // EngineTest's set-up is called by name, so a SetUp that WildHands has of its own would
        // not run here.
        EngineTest::SetUp();
        Enter();
    }
    static void Enter()
    {
        LoadScene("ScIntroPuzzle");
        Engine::Step(5);
    }
    static int Step() { return TutoIntro::Instance->StepM->CurrentMode; }
    // Instance is tested before Step(), which dereferences it without a check. Step 15 alone is
    // not enough: a MenuBubble has to exist as well.
    static bool MenuIsOpen() { return TutoIntro::Instance && Step() == 15 && FindFirst<MenuBubble>(); }
    static void Picture()                                  // of each step, when it has begun to show something
    {
        static int taken = -1;
        auto* folder = std::getenv("MOZZLES_PICTURES");
        // The exchange stands last, so a step is marked as taken only once it has run for 1.5
        // seconds. The first call after that still finds the old number and saves; later calls
        // find the same number and return.
        if (!folder || Now() < TutoIntro::Instance->StepM->StartModeTime + 1.5f || std::exchange(taken, Step()) == Step()) return;
        Engine::SavePicture(std::string(folder) + "/" + std::to_string(Screen::Width()) + "-step" + std::to_string(Step()) + ".png");
    }
    // Goes in rounds of ten frames, six to a second, and looks for a picture after each round.
    // Wait(0.5f) makes three rounds; a remainder shorter than a sixth of a second is dropped.
    static void Wait(float seconds) { for (int i = 0; i < int(seconds * 6); ++i) { Engine::Step(10); Picture(); } }

    static std::vector<BT_Generic_Item*> Free()
    {
        auto all = Items();
        std::erase_if(all, [](auto* rod) { return rod->m_TetriFrom || rod->m_CellsToCome; });
        return all;
    }
    // Gives null for an empty list, which the callers test before they use it. The index relies on
    // Int leaving out its upper bound: three rods give 0, 1 or 2.
    BT_Generic_Item* Any(const std::vector<BT_Generic_Item*>& all) { return all.empty() ? nullptr : all[size_t(random.Int(0, int(all.size())))]; }
    static Vector2 At(const BT_Generic_Item& rod) { return rod.object().Position().XY(); }
    // While a TutoOneEatOne exists, its m_BloclOne has to be the one that eats; otherwise any free
    // rod will do. The eater is taken out of the list before the second choice, so that no rod is
    // dragged onto itself. With fewer than two to choose from nothing happens.
    void Merge()
    {
        auto* hungry = FindFirst<TutoOneEatOne>();
        auto others = Free();
        auto* eater = hungry ? hungry->m_BloclOne.get() : Any(others);
        std::erase(others, eater);
        if (auto* eaten = Any(others); eater && eaten) Drag(At(*eaten), At(*eater));
    }
    void Stack()                                           // sets one on another's head, as the mole shows it
    {
        auto* hungry = FindFirst<TutoOneEatOne>();
        auto others = Free();
        auto heads = others;
        // A rod that already carries another is no target, since the new one could not come to
        // stand on its head.
        std::erase_if(heads, [](auto* rod) { return RlEat::WhoStandsOn(static_cast<BT_TetriBlock_Item&>(*rod)); });
        auto* lower = hungry ? hungry->m_BloclOne.get() : Any(heads);
        std::erase(others, lower);
        auto* upper = Any(others);
        // Positions are centres and a rod is as high as its value. For a 3 below and a 1 above,
        // the centres must be 2 apart, and 0.1 more lets the upper one drop onto the lower.
        if (lower && upper) Drag(At(*upper), At(*lower) + Vector2{0.1f, float(lower->m_Value + upper->m_Value) / 2 + 0.1f});
    }
    void Cut()
    {
        auto all = Free();
        std::erase_if(all, [](auto* rod) { return rod->m_Value < 2; });
        auto* rod = Any(all);
        if (!rod) return;
        // The cut runs along a border between two cells. In a 4 the centre is such a border; in a
        // 3 the centre lies inside the middle cell, so half a cell is added and the swipe passes
        // between the second and the third.
        auto at = At(*rod) + Vector2{0, rod->m_Value % 2 ? 0.5f : 0.0f};
        Press(0, at - Vector2{1.8f, 0});
        Move(0, at - Vector2{1.8f, 0}, at + Vector2{1.8f, 0}, 12);
        Lift(0);
    }
    static void TapPipe()
    {
        auto* pipe = FindFirst<BT_Toolbox_Warp>();
        if (!pipe) return;
        Press(0, pipe->object().Position().XY() + Vector2{0, 1});
        Lift(0);
    }
    // The play must let frames pass, as the limit of 600 seconds is read from Now(). A play that
    // returned without stepping the engine would keep this loop running for ever if the menu
    // stayed shut.
    template<class Play> void PlayedThrough(Play play)
    {
        float start = Now();
        while (!MenuIsOpen() && Now() - start < 600) play();
        EXPECT_TRUE(MenuIsOpen()) << "stuck in step " << Step() << " with " << World();
    }
    // Enter steps only five frames, so the menu can be there this early only if the finished
    // lesson was kept across Kill().
    void ComesBack()
    {
        Wait(3);
        Kill();
        Enter();
        EXPECT_TRUE(MenuIsOpen());
    }
};

TEST_F(LessonTest, ASlowChildDoesWhatItSees)
{
    for (int width : {768, 480}) {
        Engine::Reset();
        std::filesystem::remove_all(data);
        Screen::Resize(width, width == 768 ? 1024 : 1067);
        Enter();
        PlayedThrough([&] {
            Wait(8);
            if (FindFirst<TutoSlice>()) Cut();
            else if (Step() == 13 && random.Int(0, 2)) TapPipe();
            else Merge();
        });
        ComesBack();
    }
}
// As the mole's hand does it: nobody is ever put into another
TEST_F(LessonTest, OneThatOnlyStacks)
{
    for (int child = 0; child < 5; ++child) {
        Engine::Reset();
        std::filesystem::remove_all(data);
        random = Random(uint64_t(child + 1));
        Enter();
        constexpr float overItsHead = -2.9f;               // there it holds up what it shows
        bool seen = false;
        PlayedThrough([&] {
            Wait(3);
            // Looked at once per child, when the mole is first seen active: the exchange is
            // reached only then. A rod must stand more than 1.5 to the side or end below -2.9. The
            // ground is at -5, so a 2 standing there ends at -3 and may stay under the mole, while
            // a 3 ends at -2 and may not.
            if (auto* mole = Find("Step 13/Mole"); mole && mole->IsActiveInTree() && !std::exchange(seen, true))
                for (auto* rod : Items()) { EXPECT_TRUE(std::fabs(At(*rod).x - mole->Position().x) > 1.5f || At(*rod).y + float(rod->m_Value) / 2 < overItsHead) << child; }
            // With fewer than two free rods Stack would do nothing, so in step 13 the pipe is
            // tapped for certain then, and half the time otherwise.
            if (FindFirst<TutoSlice>()) Cut();
            else if (Step() == 13 && (Free().size() < 2 || random.Int(0, 2))) TapPipe();
            else Stack();
        });
    }
}
TEST_F(LessonTest, WhoIsHeldAsTheNextTaskBeginsFalls)
{
    struct { int from, value, task; float up; } cases[] = {{3, 1, 6, 5}, {7, 1, 9, 0}, {9, 4, 10, 5}};     // the second is caught as it falls in
    // The rows share one run of the lesson without a reset, so their steps have to ascend.
    for (auto& c : cases) {
        BT_Generic_Item* held = nullptr;
        while (!held) {
            // Merging in steps 6 and 9 carries the lesson on while the loop waits for a free rod
            // of the wished value that has come low enough.
            if ((Step() == 6 || Step() == 9) && Free().size() > 1) Merge();
            Engine::Step();
            for (auto* rod : Free()) if (Step() >= c.from && rod->m_Value == c.value && At(*rod).y < 7.4f && !Busy()) held = rod;
        }
        // The touch is kept at 7 or below. A 1 whose centre is at 7.3 reaches down to 6.8, so a
        // finger at 7 still meets it.
        Vector2 from{At(*held).x, std::min(At(*held).y, 7.0f)}, to = from + Vector2{0, c.up};
        Press(0, from);
        Move(0, from, to);
        EXPECT_GT(At(*held).y, 0) << c.task;
        while (Step() < c.task) Engine::Step();
        Engine::Step(10);
        // The finger lets go ten frames after the next task has begun. The rod must then come to
        // rest on the ground at -5: a 4 ends with its centre at -3.
        Lift(0);
        Wait(2);
        EXPECT_NEAR(At(*held).y, float(c.value) / 2 - 5, 0.1f) << c.task;
    }
}
TEST_F(LessonTest, WhoIsTouchedJustAsItGetsHungryFalls)
{
    while (!FindFirst<TutoOneEatOne>()) Engine::Step();
    int finger = 0;
    // Each rod gets a finger of its own, and none is lifted. The body of the one that is to eat
    // must have its gravity on even so.
    for (auto* rod : Items()) Input::PressFinger(finger++, Pixels(At(*rod)));
    Engine::Step(2);
    EXPECT_TRUE(FindFirst<TutoOneEatOne>()->m_BloclOne->m_Rigidbody->gravity);
}
TEST_F(LessonTest, AReminderWaitsUntilASumHasBeenSaid)
{
    constexpr float due = 15;                              // seconds after a step has begun
    while (Step() != 6 || Now() < TutoIntro::Instance->StepM->StartModeTime + due - 1) Engine::Step();
    Sound::TakeBegun();
    // The sum begins one second before the reminder is due, so the two would overlap if the
    // reminder did not wait.
    Voice::Say({"1", "PLUS", "1", "2"}, Voice::Option::WIN);
    Wait(5);
    std::string said;
    // Keeps what follows the last slash, so the text compared below shows the words in the order
    // in which they began.
    for (auto& path : Sound::TakeBegun()) if (path.find("Duvorov/en") != path.npos) said += path.substr(path.rfind('/') + 1) + ", ";
    EXPECT_EQ(said, "1 LIAISON, PLUS, 1 LIAISON, 2 WIN, THE MOZZLE IS HUNGRY, ");
}
TEST_F(LessonTest, ALateReminderIsNotRepeatedAtOnce)
{
    constexpr float due = 15, next = 25;
    auto waited = [] { return Now() - TutoIntro::Instance->StepM->StartModeTime; };
    while (Step() != 6 || waited() < due - 0.5f) Engine::Step();
    // Speaking every 20 frames, from half a second before the first reminder is due until a second
    // before the next, holds the first one back. The five seconds after that pass the 25 second
    // mark, where a second reminder would follow right behind the late one.
    while (waited() < next - 1) {                          // a child that plays on and on
        Voice::Say({"1"}, Voice::Option::BASE);
        Engine::Step(20);
    }
    Wait(5);
    EXPECT_EQ(std::ranges::count(Sound::TakeBegun(), "Sound/Duvorov/en/WORDS/THE MOZZLE IS HUNGRY"), 1);
}
TEST_F(LessonTest, OneThatMergesAllItGets)
{
    PlayedThrough([&] {
        Wait(0.5f);
        if (Free().size() > 1 && !FindFirst<TutoSlice>()) Merge();
        else if (Step() == 13) TapPipe();
        else Cut();
    });
    ComesBack();
}
TEST_F(LessonTest, OneThatCutsEverything)
{
    PlayedThrough([&] {
        Wait(0.5f);
        if (Step() == 13 && random.Int(0, 3) == 0) TapPipe();
        else if (random.Int(0, 2) && TutoIntro::countBlocksMinOf(2)) Cut();
        else Merge();
    });
    ComesBack();
}
// More: MOZZLES_CHILDREN=60
TEST_F(LessonTest, SoDoesOneWhoJustPlays)
{
    places = {{2.3f, 5}, {0, -4.5f}, {-5, -5}, {5, -5}, {-5, -6.5f}, {5, -6}, {2, -6}};      // the pipe, the corners, the ground
    for (int child = 0; child < Setting("MOZZLES_CHILDREN", 4); ++child) {
        Engine::Reset();
        std::filesystem::remove_all(data);
        random = Random(uint64_t(child + 1));
        Enter();
        PlayedThrough([&] { Act(); });
    }
}
TEST_F(LessonTest, TheBackKeyLeadsToTheMenuAndFromThereHome)
{
    auto back = [] {
        Input::PressKey(Key::Escape);
        Engine::Step();
        Input::LiftKey(Key::Escape);
        Wait(0.5f);
    };
    // Goes through ScLoading so that there is a curtain. The loop ends while the loader still
    // exists, which is when the first press has to come.
    ScLoading::LoadScene("ScIntroPuzzle");
    while (!TutoIntro::Instance || Scenes::Active()->name != "ScIntroPuzzle" || !ScLoading::loader) Engine::Step();
    back();                                                // the curtain is still falling away: that would lead nowhere
    EXPECT_FALSE(MenuIsOpen());
    Wait(6);
    back();
    Wait(4);
    EXPECT_TRUE(MenuIsOpen());
    back();
    Wait(4);
    EXPECT_EQ(Scenes::Active()->name, "ScIntroMarket");
}
TEST_F(LessonTest, ThreeQuickTapsOnThePlumButtonSkipIt)
{
    auto tap = [] {
        auto at = Find("Skip")->Position().XY();
        Press(0, at);
        Lift(0);
    };
    // Four taps with 1.5 seconds between them must not add up; three without a pause must.
    for (int i = 0; i < 4; ++i) { tap(); Wait(1.5f); }
    EXPECT_FALSE(ProfileContextManager::Status()->TutorialDone());
    for (int i = 0; i < 3; ++i) tap();
    Wait(4);
    EXPECT_TRUE(MenuIsOpen());
}

// Asks for a rating after the lesson
struct AskingLayer : DefaultServiceLayer {
    AskingLayer() : DefaultServiceLayer(nullptr, nullptr) {}
    Completion<> answer;
    bool CanShowRateAppDialogAfterTutorial() override { return true; }
    // Stays suspended until the test sets the answer. In the round where the child leaves, it is
    // not set at all, and input has to be freed all the same.
    Task<> RequestRateApp() override { co_await answer.Wait(); }
};
TEST_F(LessonTest, ARatingHoldsFingersBackUntilItIsAnsweredOrTheChildLeaves)
{
    for (bool leaves : {false, true}) {
        auto layer = std::make_shared<AskingLayer>();
        AppContextLayerHelper::implementation = layer;
        // The first round ends with the menu open, so the lesson must be marked as not done before
        // the scene is entered again.
        ProfileContextManager::Status()->SetTutorialDone(false);
        Enter();
        TutoIntro::Instance->StepM->SetMode(14);
        Wait(1);
        EXPECT_TRUE(TouchManager::m_BlockInput);
        EXPECT_FALSE(MenuIsOpen());
        if (leaves) LoadScene("ScIntroMarket");
        else layer->answer.Set();
        Wait(0.5f);
        EXPECT_FALSE(TouchManager::m_BlockInput);
        EXPECT_EQ(MenuIsOpen(), !leaves);
    }
}
