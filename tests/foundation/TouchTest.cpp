/*
 * Drives the touch dispatcher with simulated fingers and a mouse, one engine frame per moment.
 * Toys append each callback to one shared text, Frame clears it, steps the engine and adds the
 * dispatcher's static state, and Play compares the result with the expected line. The fixture
 * binds an app-wide TouchManager and places a camera so that scene positions turn into known
 * pixels. Moments build on one another: a finger stays down, where it is, until a later moment
 * moves or lifts it.
 */
#include "engine/drawing/Camera.h"
#include "engine/base/Clock.h"
#include "engine/content/Content.h"
#include "engine/device/Input.h"
#include "engine/objects/Layers.h"
#include "engine/bodies/Physics.h"
#include "engine/objects/Scenes.h"
#include "engine/widgets/Widget.h"
#include "foundation/touch/TouchManager.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;

// Writes down all that it is told
struct Toy : Touchable {
    // Shared by all toys, so the text also keeps the order in which different toys are told.
    static inline std::string told;
    void Created() override
    {
        // This table of references lasts only for the call. What stays in each member is a
        // callback with its own copy of the word.
        struct { Callback& callback; const char* word; } all[] = {{m_TouchDown, "down"}, {m_TouchUp, "up"}, {m_ClickedUp, "click"}, {m_DraggedStart, "starts"}, {m_Dragged, "drag"}, {m_Staionnary, "rest"}, {m_TouchOver, "over"}};
        for (auto& [callback, word] : all) callback = [this, word = std::string(word)] { told += object().Name() + "." + word + " "; };
    }
};
class TouchTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        auto services = std::make_shared<Container>("app");
        services->Bind(app = std::make_shared<TouchManager>());
        Scenes::SetAppServices(services);
        auto* camera = new SceneObject("Camera");
        camera->SetPosition({0, 0, -10});
        camera->Add<Camera>()->size = 5;
        Engine::Step();
    }
    void TearDown() override
    {
        // The fixture's own reference would otherwise keep the dispatcher alive until after the
        // base class has taken the engine down.
        app = nullptr;
        EngineTest::TearDown();
    }
    // The collider is what a press is tested against, so without it the toy could not be hit. The
    // scene owns the object; the pointer is good until it is destroyed.
    static Toy* Make(const char* name, Vector3 at, const char* layer = "Default")
    {
        auto* o = new SceneObject(name);
        o->SetPosition(at);
        o->SetLayer(LayerNamed(layer));
        o->Add<BoxCollider>();
        return o->Add<Toy>();
    }
    // The camera's size of 5 covers the 512 pixels from the middle of the screen to its top, which
    // makes 102.4 pixels a unit. Pixel(-2, 0) is (179.2, 512).
    static Vector2 Pixel(float x, float y) { return {384 + x * 102.4f, 512 + y * 102.4f}; }
    // What was told in one frame, then the state that others read
    static std::string Frame()
    {
        Toy::told.clear();
        Engine::Step();
        // Indexed by the number of CurrentState, so the order here must follow that of the enum.
        static const char* const states[] = {"ClickDown", "ClickUp", "Stationnary", "Drag", "None"};
        auto& current = TouchManager::CurrentTouchable;
        return Toy::told + "| " + states[int(TouchManager::CurrentState)] + (current ? " " + current->object().Name() : "") + (TouchManager::HasStartDraging ? " dragging" : "");
    }
    // The words before the bar are callbacks in the order they came, those behind it the state
    // left at the end of the frame. "a.rest a.over b.down | ClickDown b" means that a heard two
    // calls, then b one, and that the state is that of b's press.
    struct Moment { std::function<void()> happens; const char* told; };
    // A moment without an action lets a frame pass with the fingers as they are. A mismatch names
    // the moment's index, taken from its distance to the start of the list.
    static void Play(const std::vector<Moment>& moments)
    {
        for (auto& m : moments) {
            if (m.happens) m.happens();
            EXPECT_EQ(Frame(), m.told) << "frame " << &m - moments.data();
        }
    }
    std::shared_ptr<TouchManager> app;
};

TEST_F(TouchTest, EachFingerHasItsOwnTouchable)
{
    using namespace Input;
    auto* a = Make("a", {-2, 0, 0});
    Make("b", {2, 0, 0});
    // With two fingers down, CurrentState and CurrentTouchable show the one handled last, while
    // HasStartDraging speaks for both: in the third row b rests and the flag is set by the finger
    // on a. A toy keeps its finger wherever that goes, so a is told "up" although its finger ends
    // on b. In the last row the toy is destroyed before the lift, which then tells nobody and
    // leaves no name in the state.
    Play({{[] { PressFinger(0, Pixel(-2, 0)); }, "a.down | ClickDown a"},
        {[] { PressFinger(1, Pixel(2, 0)); }, "a.rest a.over b.down | ClickDown b"},
        {[] { MoveFinger(0, Pixel(0, 0)); }, "a.starts a.drag a.over b.rest b.over | Stationnary b dragging"},
        {[] { LiftFinger(1); }, "a.rest a.over b.up b.click | ClickUp b dragging"},
        {[] { MoveFinger(0, Pixel(2, 0)); }, "a.drag a.over | Drag a dragging"},
        {[] { LiftFinger(0); }, "a.up | ClickUp a dragging"},                  // a drag is no click, wherever it ends
        {{}, "| None"},
        {[] { PressFinger(0, Pixel(0, 0)); }, "| ClickDown"},                  // begun on nothing, it reaches nothing
        {[] { MoveFinger(0, Pixel(-2, 0)); }, "| Drag dragging"},
        {[] { LiftFinger(0, true); }, "| ClickUp dragging"},
        {[] { PressFinger(0, Pixel(-2, 0)); PressFinger(1, Pixel(-2, 0)); }, "a.down a.down | ClickDown a"},
        {[] { LiftFinger(0); }, "a.rest a.over | Stationnary a"},              // the second finger has taken it over
        {[a] { DestroyNow(&a->object()); LiftFinger(1); }, "| ClickUp"}});
}
TEST_F(TouchTest, TheFirstFingerGoesOnWhenTheSecondLifts)
{
    using namespace Input;
    // The box reaches 0.5 from its centre: a finger at 0.3 or 0.4 is still on the toy, one at 1 or
    // 2 is off it.
    Make("a", {0, 0, 0});
    // While the second finger has the toy, a move of the first only sets the common drag flag. If
    // the second lifts without having moved, the toy hears nothing, and the first finger's next
    // move brings "starts" and "drag". If the second has dragged, as in the last rows, its lift
    // tells "up" and the first finger no longer reaches the toy. Two fingers that lift in one
    // frame give a single "up" and "click".
    Play({{[] { PressFinger(0, Pixel(0, 0)); }, "a.down | ClickDown a"},
        {[] { PressFinger(1, Pixel(0.3f, 0)); }, "a.rest a.over a.down | ClickDown a"},
        {[] { MoveFinger(0, Pixel(0, 1)); }, "a.rest a.over | Stationnary a dragging"},
        {[] { LiftFinger(1); }, "| ClickUp a dragging"},
        {[] { MoveFinger(0, Pixel(0, 2)); }, "a.starts a.drag a.over | Drag a dragging"},
        {[] { LiftFinger(0); }, "a.up | ClickUp a dragging"},
        {[] { PressFinger(0, Pixel(0, 0)); PressFinger(1, Pixel(0, 0)); }, "a.down a.down | ClickDown a"},
        {[] { LiftFinger(0); LiftFinger(1); }, "a.up a.click | ClickUp a"},
        {[] { PressFinger(0, Pixel(0, 0)); }, "a.down | ClickDown a"},
        {[] { MoveFinger(0, Pixel(0, 0.4f)); }, "a.starts a.drag a.over | Drag a dragging"},
        {[] { PressFinger(1, Pixel(0, 0)); }, "a.rest a.over a.down a.starts | ClickDown a"},
        {[] { LiftFinger(1); }, "a.starts | ClickUp a"},                               // each goes on from where it is
        {[] { PressFinger(1, Pixel(0, 0)); }, "a.rest a.over a.down a.starts | ClickDown a"},
        {[] { LiftFinger(0); LiftFinger(1); }, "a.up | ClickUp a"},            // it was carried: no click
        {[] { PressFinger(0, Pixel(0, 0)); }, "a.down | ClickDown a"},
        {[] { PressFinger(1, Pixel(0, 0)); }, "a.rest a.over a.down | ClickDown a"},
        {[] { MoveFinger(1, Pixel(0, 0.4f)); MoveFinger(0, Pixel(0, 2)); }, "a.starts a.drag a.over | Drag a dragging"},
        {[] { LiftFinger(1); }, "a.up | ClickUp a dragging"},                  // the first one lies elsewhere by now
        {[] { LiftFinger(0); }, "| ClickUp a dragging"}});
}
TEST_F(TouchTest, WhatAWidgetTakesReachesNothingBehindIt)
{
    Make("a", {0, 0, 0});
    auto* layer = new SceneObject("layer");
    layer->Add<ScreenLayer>();
    auto* dialog = new SceneObject("dialog");
    dialog->SetParent(layer);
    dialog->Add<WidgetRect>();
    auto* button = dialog->Add<Button>();
    // The button has no callback here; what counts is that it takes the press away from the toy
    // behind it. The dispatcher still goes through its states, but without a toy's name, and once
    // the dialog is inactive the same pixel reaches the toy.
    button->takesPresses = true;
    Play({{[] { Input::PressFinger(0, Pixel(0, 0)); }, "| ClickDown"},
        {[] { Input::PressFinger(1, Pixel(0, 0)); }, "| ClickDown"},           // which presses no widget either
        {[] { Input::LiftFinger(0); Input::LiftFinger(1); }, "| ClickUp"},
        {[] { Input::MoveMouse(Pixel(0, 0)); Input::PressMouse(); }, "| ClickDown"},
        {[] { Input::LiftMouse(); }, "| ClickUp dragging"},
        {[dialog] { dialog->SetActive(false); Input::PressFinger(0, Pixel(0, 0)); }, "a.down | ClickDown a"}});
}
TEST_F(TouchTest, WhatLiesInFront)
{
    // The camera stands at z = -10, so the smaller z is nearer: the wall at 3 covers the toy at 5.
    Make("hidden", {0, 2, 5});
    auto* wall = new SceneObject("wall");                  // touchable or not, it hides what is behind
    wall->SetPosition({0, 2, 3});
    wall->Add<BoxCollider>();
    Make("puzzle", {0, -2, 3}, "Puzzle");                  // neither pressed nor hiding
    Make("behind", {0, -2, 5});
    Play({{[] { Input::PressFinger(0, Pixel(0, 2)); }, "| ClickDown"}, {[] { Input::PressFinger(1, Pixel(0, -2)); }, "behind.down | ClickDown behind"}});
}
TEST_F(TouchTest, HoldIsKnownForAFrameAfterItsEnd)
{
    auto* a = Make("a", {0, 0, 0});
    auto state = [&] { Engine::Step(); return std::pair(a->IsHold(), a->IsTouchedUp()); };
    Input::PressFinger(0, Pixel(0, 0));
    // The frame of the press is not yet a hold, the next one is. In the frame of the lift IsHold
    // turns false and IsTouchedUp true, for that frame alone.
    EXPECT_EQ(state(), std::pair(false, false));
    EXPECT_EQ(state(), std::pair(true, false));
    // The position is in screen pixels, not in scene units.
    EXPECT_EQ(a->GetMyTouchPosition(), WithZ(Pixel(0, 0), 0));
    Input::LiftFinger(0);
    EXPECT_EQ(state(), std::pair(false, true));
    EXPECT_EQ(state(), std::pair(false, false));
    Input::PressFinger(0, Pixel(0, 0));
    Input::LiftFinger(0);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(state(), std::pair(false, false));       // a tap is never held
    auto* held = (new SceneObject("held"))->Add<Touchable>();
    // Puts the toy into the held state by hand, so there is something the copy could wrongly take
    // over.
    held->m_ID = 0;
    held->OnTouchOver();
    auto* copy = Copy(&held->object())->Get<Touchable>();
    EXPECT_TRUE(copy->m_ID == -1 && !copy->IsHold());      // no finger is on it
}
TEST_F(TouchTest, TheMouseDragsFromTwoPixelsOn)
{
    using namespace Input;
    Make("a", {0, 0, 0});
    auto* b = Make("b", {2, 0, 0});
    auto to = [](float x) { MoveMouse(Pixel(0, 0) + Vector2{x, 0}); };
    // At 2 pixels from the press the mouse still rests, at 3 it drags. The second step is only one
    // pixel long, so the way is counted from the press and not from the last frame.
    Play({{[&] { to(0); PressMouse(); }, "a.down | ClickDown a"},
        {[&] { to(2); }, "a.rest a.over | Stationnary a"},
        {[&] { to(3); }, "a.starts a.drag a.over | Drag a dragging"}});
    // 32 frames are 0.53 seconds. The drag then reads as resting, yet HasStartDraging stays set up
    // to the frame of the lift.
    Engine::Step(32);                                      // rests for more than half a second
    // Changing the focus changes who is told, not CurrentTouchable, which goes on naming a.
    Play({{{}, "a.rest a.over | Stationnary a dragging"},
        {[&] { TouchManager::focused = b; }, "b.rest b.over | Stationnary a dragging"},        // other code hands the press over
        {[] { LiftMouse(); }, "b.rest b.over b.up b.click | ClickUp a dragging"},
        {{}, "| None"}});
}
TEST_F(TouchTest, ABlockEndsPressesWithoutAClick)
{
    using namespace Input;
    Make("a", {-2, 0, 0});
    Make("b", {2, 0, 0});
    auto block = [](bool on) { TouchManager::m_BlockInput = on; };
    // During a block no toy is told anything and the state reads None; the changes are settled in
    // the first frame after it. There a, whose finger has lifted, gets its late "up" without
    // "click", and b goes on resting although its finger was moved meanwhile.
    Play({{[] { PressFinger(0, Pixel(-2, 0)); PressFinger(1, Pixel(2, 0)); }, "a.down b.down | ClickDown b"},
        {[&] { block(true); MoveFinger(1, Pixel(2, 1)); }, "| None"},
        {[] { LiftFinger(0); }, "| None"},
        {[] { PressFinger(0, Pixel(2, 0)); }, "| None"},   // the same finger id again, on another
        {[&] { block(false); }, "a.up b.rest b.over | Stationnary b"},
        {[] { LiftFinger(0); LiftFinger(1); }, "b.up b.click | ClickUp b"},
        {[] { PressFinger(0, Pixel(-2, 0)); PressFinger(1, Pixel(-2, 0)); }, "a.down a.down | ClickDown a"},
        {[&] { block(true); LiftFinger(0); }, "| None"},
        {[&] { block(false); }, "a.rest a.over | Stationnary a"},
        {[] { LiftFinger(1); }, "a.up a.click | ClickUp a"},           // the first one has gone
        {[] { MoveMouse(Pixel(-2, 0)); PressMouse(); }, "a.down | ClickDown a"},
        {[&] { block(true); LiftMouse(); }, "| None"},
        {[] { PressMouse(); }, "| None"},                  // held again, but not on what was pressed
        {[&] { block(false); }, "a.up | None"},
        {[] { LiftMouse(); }, "| ClickUp"}});
}
TEST_F(TouchTest, AScenesOwnDispatcherTellsNothingTwice)
{
    // Owns a second dispatcher and drives it by hand, so for a while two of them could see the
    // same finger.
    struct Menu : Component {
        std::shared_ptr<TouchManager> own = std::make_shared<TouchManager>();
        void Start() override { own->ManualStart(); }
        void Frame() override { own->ManualUpdate(); }
    };
    Make("a", {0, 0, 0});
    Engine::Step();
    auto* menu = (new SceneObject("menu"))->Add<Menu>();
    Engine::Step();
    EXPECT_EQ(TouchManager::Instance, menu->own.get());
    // If both dispatched, "a.down" would stand here twice.
    Play({{[] { Input::PressFinger(0, Pixel(0, 0)); }, "a.down | ClickDown a"}, {[] { Input::LiftFinger(0); }, "a.up a.click | ClickUp a"}});
    DestroyNow(&menu->object());
    Engine::Step();
    // Once the scene's dispatcher is gone the app's must be in charge again, or presses would
    // reach nothing.
    EXPECT_EQ(TouchManager::Instance, app.get());
    Play({{[] { Input::PressFinger(0, Pixel(0, 0)); }, "a.down | ClickDown a"}});
}
TEST_F(TouchTest, RetentionRemembersForASecond)
{
    auto* a = Make("a", {0, 0, 0});
    auto* memory = (new SceneObject("memory"))->Add<TouchableRetention>();
    Input::PressFinger(0, Pixel(0, 0));
    Engine::Step();
    Input::LiftFinger(0);
    // 55 frames after the lift are 0.92 seconds and the toy is still known; ten more make 1.08 and
    // it is forgotten.
    Engine::Step(55);
    EXPECT_EQ(memory->GetTouchableAs<Toy>(), a);
    Engine::Step(10);
    EXPECT_EQ(memory->GetTouchable(), nullptr);
}
