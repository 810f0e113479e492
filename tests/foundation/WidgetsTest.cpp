/*
 * Runs widgets, screen effects, routines and ambient sound on simulated time and reads their state
 * between frames. Make puts one component on a new object and Wait turns seconds into engine
 * steps, so a test can stop in the middle of a fade or swing and look at it. Times are chosen a
 * little before or after the moment of change, since that moment falls on a whole frame.
 */
#include "engine/base/Clock.h"
#include "engine/content/Content.h"
#include "foundation/sound/SoundAmbiance.h"
#include "foundation/sound/SoundMgr.h"
#include "foundation/utilities/Routines.h"
#include "foundation/widgets/Buttons.h"
#include "foundation/widgets/Controls.h"
#include "foundation/widgets/Layout.h"
#include "foundation/widgets/ScreenEffects.h"
#include "support/EngineTest.h"
#include <algorithm>

using namespace Veltrix::Duvorov;

struct WidgetsTest : EngineTest {
    template<class T> static T* Make(const char* name = "", SceneObject* parent = nullptr) { return (new SceneObject(name, parent))->Add<T>(); }
    // Rounds to whole frames at 60 a second: 0.25 gives 15 steps, 0.08 gives 5.
    static void Wait(float seconds) { Engine::Step(int(std::lround(seconds * 60))); }
};
TEST_F(WidgetsTest, TextsShrinkAsTheyGrow)
{
    auto* label = Make<TextLabel>();
    auto* linear = label->object().Add<AdaptFontSize>();
    linear->m_Min = 0.5f;
    linear->m_Max = 1.5f;
    linear->m_NbrBase = 10;
    auto* other = Make<TextLabel>();
    other->object().Add<AdaptFontSize2>()->m_NbrBase = 5;
    // In the last column the base of 5 is divided by the length: six marks give 5/6. Four are
    // fewer than the base and stay at 1; twelve would give 0.42 but stop at 0.7.
    const struct { const char* text; float size, size2; } cases[] = {{"twelve marks", 0.5f, 0.7f}, {"four", 1.5f, 1}, {"sixsix", 1.5f, 5 / 6.f}, {"nine mark\nab", 1.5f, 0.7f}, {"", 1.5f, 0.7f}};
    for (auto& c : cases) {
        label->text = other->text = c.text;
        // The sizes follow in the next frame, not when the text is assigned.
        Engine::Step();
        EXPECT_FLOAT_EQ(label->characterSize, c.size) << c.text;
        EXPECT_FLOAT_EQ(other->characterSize, c.size2) << c.text;
    }
}
TEST_F(WidgetsTest, FadesTakeTheirTime)
{
    auto* sheet = Make<SpriteRenderer>();
    auto* fade = sheet->object().Add<Fade>();
    Wait(1.1f);                                            // the scene opens out of the dark
    EXPECT_EQ(sheet->OwnMaterial().tint.a, 0);
    int over = 0;
    // The sheet reads 0.25 after a quarter of a second and its full 0.5 at 0.95. The callback does
    // not come with the full value but later, before 1.15 seconds.
    Fade::Instance->StartOut([&] { ++over; });
    Wait(0.25f);
    EXPECT_NEAR(sheet->OwnMaterial().tint.a, 0.25f, 0.02f);
    Wait(0.7f);
    EXPECT_EQ(sheet->OwnMaterial().tint.a, 0.5f);
    EXPECT_EQ(over, 0);
    Wait(0.2f);
    EXPECT_EQ(over, 1);
    EXPECT_EQ(fade->m_StartTime, -1);

    // The label removes itself at the end of its fade. A Ref turns empty then, where a plain
    // pointer would dangle.
    Ref<FadeOutAlpha> word = Make<TextLabel>()->object().Add<FadeOutAlpha>();
    word->Go();
    Wait(0.5f);
    // Had this call begun the fade anew, the label would still be there 0.6 seconds later.
    word->Go();                                            // does not begin again
    EXPECT_NEAR(word->object().Get<TextLabel>()->colour.a, 0.5f, 0.02f);
    Wait(0.6f);
    EXPECT_FALSE(word);

    auto* book = Make<SpriteRenderer>()->object().Add<AnimationScript>();
    for (int i = 0; i < 4; ++i) book->LTexture.push_back(Picture::Make(1, 1));
    book->DeltaTime = 0.25f;
    book->isLooping = false;
    auto page = [&] { return std::ranges::find(book->LTexture, book->object().Get<SpriteRenderer>()->picture) - book->LTexture.begin(); };
    // 0.6 seconds at 0.25 a page is page 2. After 1.6 seconds a looping book would have come round
    // to page 2 again; this one stays on its last.
    Wait(0.6f);
    EXPECT_EQ(page(), 2);
    Wait(1);
    EXPECT_EQ(page(), 3);
}
TEST_F(WidgetsTest, AnchorsKeepTheirPlaceOnTheScreen)
{
    auto* camera = Make<Camera>("Camera");
    auto* anchor = Make<GUIAnchor>();
    anchor->m_CamName = "Camera";
    anchor->useSafeArea = true;
    anchor->m_ViewportPosition = {0.5f, 0.9f, 10};
    Engine::Step();
    // The view is 10 units high, so 0.9 lies 0.4 of it, 4 units, above the middle.
    EXPECT_NEAR(anchor->object().Position().y, 4, 1e-4);   // above stays above
    camera->object().SetPosition({0, 100, 0});
    // A place below the screen is moved to its lower edge, 5 units under the camera at 100, and
    // the corrected 0 is written back into the field.
    anchor->m_ViewportPosition.y = -1;
    Engine::Step();
    EXPECT_NEAR(anchor->object().Position().y, 95, 1e-4);
    EXPECT_EQ(anchor->m_ViewportPosition.y, 0);
}
TEST_F(WidgetsTest, AButtonThatIsTappedQuicklyKeepsItsSize)
{
    auto *springs = Make<Button>(), *punched = Make<Button>();
    springs->object().Add<Veltrix::AccountServices::Utilities::ButtonPunchScale>();
    punched->Clicked += [punched] { Punch(punched->object(), 0.3f, 0.4f); };
    Engine::Step();
    for (auto* button : {springs, punched}) {
        // A tap begins 0.08 seconds after the last one ended, while that one's swing still runs. A
        // swing that took the momentary size as its base would leave the button a little off after
        // each tap; after five taps and a second's rest the size must be exactly 1.
        for (int tap = 0; tap < 5; ++tap) {
            button->PressBegan({});
            Wait(0.4f);                                    // the last tap's swing ends meanwhile
            button->PressEnded({}, true);
            Wait(0.08f);
        }
        Wait(1);
        EXPECT_EQ(button->object().LocalScale(), (Vector3{1, 1, 1}));
    }
}
TEST_F(WidgetsTest, Switches)
{
    auto* group = new SceneObject("Group");
    auto *a = Make<Checkbox>("a", group), *b = Make<Checkbox>("b", group);
    // Checkboxes under one parent exclude each other, and pressing the one that is on does not
    // turn it off.
    for (auto* pressed : {a, b, b}) {
        pressed->PointerDown();
        EXPECT_EQ(a->m_Value, pressed == a);
        EXPECT_EQ(b->m_Value, pressed == b);
    }
    auto* all = Make<MultiToogle>();
    auto *one = Make<Toggle>(), *two = Make<Toggle>();
    all->m_Toogle = Make<Toggle>();
    all->m_LToogle = {one, two};
    // With the common toggle off, Refresh turns on the first of the list; with it on, that one
    // goes off.
    all->Refresh();
    EXPECT_TRUE(one->IsSet() && !two->IsSet());
    all->m_Toogle->Set(true);
    all->Refresh();
    EXPECT_FALSE(one->IsSet());

    auto* value = Make<TweakableValue>();
    value->m_ValueList = {1, 2.5f, 4};
    value->SetValue(2.5f);
    EXPECT_EQ(value->GetValue(), 2.5f);
    // The nearest entry to 3 would be 2.5, so the value is not rounded to its neighbour.
    value->SetValue(3);                                    // not in the list
    EXPECT_EQ(value->GetValue(), 4);

    auto* field = Make<TextField>();
    field->object().Add<InputFieldASCIIFilter>();
    Engine::Step();
    // The exclamation mark goes as well, although it is ASCII.
    field->SetText("\u00c9mile 7!");
    EXPECT_EQ(field->Text(), "mile 7");

    auto* form = FormQuestion::Create("Go on?");
    EXPECT_EQ(form->m_Message->text, "Go on?");
    form->m_BTOk->Get<BT_OpenPanel>()->PointerUp();
    EXPECT_FALSE(form->object().IsActive());
}

// The text does not fit the number that is asked for and is passed over; 7 ends the routine, so
// the throw behind it must not be reached.
static Routine Finds()
{
    co_yield Pause::Frame();
    co_yield Pause::Value(std::string("no number"));
    co_yield Pause::Value(7);
    throw Failure("ran on");
}
static Routine Fails()
{
    throw Failure("lost");
    // Never reached, but without a co_yield in its body this would be a plain function that throws
    // in the caller instead of a routine that fails while it runs.
    co_yield Pause::Frame();
}
TEST_F(WidgetsTest, RoutinesEndWithAValueOrAFailure)
{
    auto* host = Make<Spinner>();
    auto found = RoutineExtension::StartValueRoutine<int>(*host, Finds());
    auto lost = RoutineExtension::StartValueRoutine<int>(*host, Fails());
    // Until a value has come the result reads as zero; a failure is kept and thrown when the value
    // is asked for.
    EXPECT_EQ(found->Value(), 0);
    Engine::Step(5);
    EXPECT_EQ(found->Value(), 7);
    EXPECT_THROW(lost->Value(), Failure);
    int asked = 0;
    PerFrameFuncCache<int> cache([&] { return ++asked; });
    // Three reads in one frame ask the function once, the next frame asks again.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(cache.Value(), 1);
    Engine::Step();
    EXPECT_EQ(cache.Value(), 2);
}
static Task<> Breaks()
{
    co_await Seconds(0.1f);
    throw Failure("broken");
}
TEST_F(WidgetsTest, TheSpinnerTurnsUntilTheOperationHasEnded)
{
    struct Box : Component, IErrorMessageBox { std::string shown; void DisplayMessage(const std::string& key, float) override { shown += key; } };
    auto* box = Make<Box>();
    auto* spinner = Make<Spinner>();
    spinner->m_Spinner = new SceneObject("Wheel");
    std::string told;                                      // by what a scene file has it call
    auto *begins = Make<Button>(), *ends = Make<Button>();
    spinner->m_CallBackStart = {{&begins->object(), "Click", {}}};
    spinner->m_CallBackEnd = {{&ends->object(), "Click", {}}};
    begins->Clicked += [&] { told += "("; };
    ends->Clicked += [&] { told += ")"; };
    auto around = std::make_shared<PromiseSpinner>(box, spinner);
    // The key stands for the message that a failure is turned into. The box appends what it shows,
    // so the second comparison also proves that "ERROR" came just once.
    for (std::string key : {"", "ERROR"}) {
        auto running = around->SpinAround(Breaks, [key](std::exception_ptr) { return key; });
        running.state->watched = true;
        // Breaks fails after 0.1 seconds: the first look at 0.05 finds the wheel turning, the
        // second at 0.15 finds it stopped.
        Wait(0.05f);
        EXPECT_TRUE(spinner->m_IsActive && spinner->m_Spinner->IsActive());
        Wait(0.1f);
        EXPECT_TRUE(running.Failed());
        EXPECT_FALSE(spinner->m_IsActive || spinner->m_Spinner->IsActive());
        EXPECT_EQ(box->shown, key);
    }
    // The end is called after a failure too, so the brackets pair up.
    EXPECT_EQ(told, "()()");
}
TEST_F(WidgetsTest, TheLastAmbianceTakesOver)
{
    Make<Camera>();
    Engine::Step();                                        // the app brings its own
    auto preferences = std::make_shared<MusicPreference>();
    preferences->musicVolume = 0.5f;
    SoundMgr::Initialize(preferences);
    auto make = [] {
        Ref<SoundAmbiance> a = Make<SoundAmbiance>();
        a->m_Sound = Content::Load<Clip>("Test/Beep");
        a->m_Volume = 0.8f;
        return a;
    };
    auto first = make(), second = make();                  // both start in the same frame
    Wait(1);
    // The full volume is 0.8 times the preference of 0.5, which is 0.4. After one second half of
    // it is reached; by 2.2 seconds the fade is over and the replaced ambiance has removed itself.
    EXPECT_NEAR(second->m_Source->volume, 0.2f, 0.02f);
    Wait(1.2f);
    EXPECT_FALSE(first);
    EXPECT_FLOAT_EQ(second->m_Source->volume, 0.4f);
    auto third = make();
    Wait(2.2f);
    EXPECT_FALSE(second);
    EXPECT_FLOAT_EQ(third->m_Source->volume, 0.4f);
}
