/*
 * Tests how raw input becomes the state of a frame. Presses, moves and lifts are queued between
 * steps, and Engine::Step turns them into touches, button and key edges, a pointer position and
 * calls of pointer hooks. Events that would hide each other in one frame are spread over several,
 * so the tables are read from top to bottom and each row depends on those before it. Frame() and
 * Pressed turn what happened into text, which makes order count as well.
 */
#include "engine/drawing/Camera.h"
#include "engine/device/Input.h"
#include "engine/objects/Layers.h"
#include "engine/bodies/Physics.h"
#include "engine/objects/SceneObject.h"
#include "engine/drawing/Screen.h"
#include "engine/widgets/Widget.h"
#include "support/EngineTest.h"

class InputTest : public EngineTest {};

// Steps once, then lists the touches as finger and phase, followed by the edges of the default
// mouse button. The phase is used as an index, so the names must stay in the order of its enum.
static std::string Frame()
{
    Engine::Step();
    static const char* const phases[] = {"began", "moved", "rests", "ended", "cancelled"};
    std::string s;
    for (auto& t : Input::Touches()) s += std::to_string(t.finger) + phases[int(t.phase)] + " ";
    if (Input::ButtonWentDown()) s += "down ";
    if (Input::ButtonWentUp()) s += "up ";
    return s;
}
TEST_F(InputTest, EachFingerTellsItsOwnStory)
{
    using namespace Input;
    // The press, lift and press of the first row take three frames, as each edge must be seen,
    // while the move and lift of the last row share one. From its start at 50 a finger still rests
    // at 51.9 and moves at 52.5. When finger 1 arrives as finger 0 leaves, the pointer changes
    // over one frame later, so that the button goes up before it goes down again.
    struct { std::function<void()> happens; const char* seen; Vector2 pointer; } frames[] = {
        {[] { PressFinger(0, {10, 10}); LiftFinger(0); PressFinger(0, {50, 50}); }, "0began down ", {10, 10}},      // a tap shorter than a frame
        {{}, "0ended up ", {10, 10}},
        {{}, "0began down ", {50, 50}},
        {[] { MoveFinger(0, {51, 50}); }, "0rests ", {50, 50}},                            // children's fingers tremble
        {[] { MoveFinger(0, {51.9f, 50}); }, "0rests ", {50, 50}},
        {[] { MoveFinger(0, {52.5f, 50}); PressFinger(1, {9, 9}); }, "0moved 1began ", {52.5f, 50}},
        {[] { LiftFinger(0); }, "0ended 1rests up ", {52.5f, 50}},
        {[] { MoveFinger(1, {30, 9}); }, "1moved ", {52.5f, 50}},                          // the second finger never leads the pointer
        {[] { LiftFinger(1, true); }, "1cancelled ", {52.5f, 50}},
        {{}, "", {52.5f, 50}},
        {[] { PressFinger(0, {1, 1}); }, "0began down ", {1, 1}},
        {[] { LiftFinger(0); PressFinger(1, {7, 7}); }, "0ended 1began up ", {1, 1}},      // but one that comes as the first goes does
        {{}, "1rests down ", {7, 7}},
        {[] { PressFinger(1, {8, 8}); }, "1cancelled up ", {7, 7}},                        // its end was never told
        {{}, "1began down ", {8, 8}},
        {[] { MoveFinger(1, {20, 8}); LiftFinger(1); }, "1ended up ", {20, 8}}};
    for (auto& f : frames) {
        if (f.happens) f.happens();
        EXPECT_EQ(Frame(), f.seen) << "frame " << &f - frames;
        EXPECT_EQ(PointerPosition(), f.pointer) << "frame " << &f - frames;
    }
    Screen::SetDotsPerInch(320);                           // a finger's width has more pixels there
    PressFinger(0, {10, 10});
    Frame();
    // Three pixels are more than the 2.5 that counted as a move above, but at twice the density
    // they are still a tremble.
    MoveFinger(0, {13, 10});
    EXPECT_EQ(Frame(), "0rests ");
    Screen::SetDotsPerInch(160);
}
TEST_F(InputTest, TheMouseIsNoTouchAndPressesWhereItWas)
{
    Input::MoveMouse({5, 5});
    Input::PressMouse();
    // This move must not carry the press along: it waits a frame, so the press is told at {5, 5}.
    Input::MoveMouse({90, 5});
    EXPECT_EQ(Input::PointerPosition(), Vector2{});        // counts from the next frame on
    EXPECT_EQ(Frame(), "down ");
    EXPECT_EQ(Input::PointerPosition(), (Vector2{5, 5}));
    EXPECT_EQ(Frame(), "");
    EXPECT_EQ(Input::PointerPosition(), (Vector2{90, 5}));
    EXPECT_TRUE(Input::ButtonHeld());
    // Frame() asks for the default button only, so a press of the right one leaves its text empty
    // and is checked by itself.
    Input::PressMouse(MouseButton::Right);
    Input::TurnWheel(2);
    EXPECT_EQ(Frame(), "");
    EXPECT_TRUE(Input::ButtonWentDown(MouseButton::Right));
    EXPECT_EQ(Input::Wheel(), 2);
    Input::LiftMouse();
    EXPECT_EQ(Frame(), "up ");
    // The wheel's turn counts for a single frame, unlike a held button.
    EXPECT_EQ(Input::Wheel(), 0);
}
TEST_F(InputTest, KeysHaveEdgesForOneFrame)
{
    Input::PressKey(Key::Escape);
    Input::LiftKey(Key::Escape);
    Input::PressKey(Key::A);
    // Escape is lifted before any step, yet its press gets a frame of its own and the lift follows
    // in the next. The press of A came after that lift and waits with it, so A is not held in the
    // first frame.
    struct { bool escapeDown, escapeUp, aHeld; } frames[] = {{true, false, false}, {false, true, true}, {false, false, true}};
    for (auto& f : frames) {
        Engine::Step();
        EXPECT_EQ(Input::KeyWentDown(Key::Escape), f.escapeDown);
        EXPECT_EQ(Input::KeyWentUp(Key::Escape), f.escapeUp);
        EXPECT_EQ(Input::KeyHeld(Key::A), f.aHeld);
    }
}

// Notes each hook with the name of its object in one text shared by all instances, which must be
// emptied before each frame.
struct Pressed : Component {
    void PointerDown() override { told += object().Name() + "down "; }
    void PointerUp() override { told += object().Name() + "up "; }
    void PointerOver() override { told += object().Name() + "over "; }
    static inline std::string told;
};
TEST_F(InputTest, PointerHooksGoToTheNearestAndStayWithThePressed)
{
    auto make = [](const char* name, Vector3 at, const char* layer) {
        auto* o = new SceneObject(name);
        o->SetPosition(at);
        o->SetLayer(LayerNamed(layer));
        o->Add<BoxCollider>();
        o->Add<Pressed>();
        return o;
    };
    (new SceneObject("Camera"))->Add<Camera>()->size = 5;
    // Stands behind near at the same place, so it is reached only once near is gone.
    make("far", {0, 0, 5}, "Default");
    auto* near = make("near", {0, 0, 3}, "Default");
    make("ground", {0, 0, 1}, "Ground");                   // neither takes nor hides a press
    make("aside", {2, 0, 3}, "Default");
    // With a camera size of 5, ten units fill the 1024 pixels of height. One unit is 102.4 pixels,
    // and aside, two units right of the middle, lies at x 588.8.
    Vector2 middle{384, 512}, aside{384 + 2 * 102.4f, 512}, nowhere{10, 10};
    // Starts switched off, so its button covers nothing until a row below activates it.
    auto* widgets = new SceneObject("widgets", nullptr, false);
    widgets->Add<ScreenLayer>();
    auto* button = new SceneObject("button", widgets);     // over the whole screen
    button->Add<WidgetRect>();
    button->Add<Button>();
    Engine::Step();

    using namespace Input;
    // Over follows the leading pointer, while up goes to the object that took the press: after the
    // finger has slid aside, the row tells asideover, and lifting it still tells nearup. A second
    // finger presses and releases for itself without moving over. The row that destroys near has
    // to stay last; near hears no release then, and far is the nearest left.
    struct { std::function<void()> happens; const char* told; } frames[] = {
        {{}, ""},                                          // no mouse has shown itself yet
        {[&] { PressFinger(0, middle); }, "neardown nearover "},             // in the frame in which the finger arrives
        {{}, "nearover "},
        {[&] { MoveFinger(0, aside); }, "asideover "},
        {[&] { LiftFinger(0); }, "nearup "},
        {{}, ""},                                          // the pointer stays, but no finger is there
        {[&] { PressFinger(0, aside); }, "asidedown asideover "},            // a palm
        {[&] { PressFinger(1, middle); }, "asideover neardown "},
        {[&] { LiftFinger(1); }, "asideover nearup "},
        {[&] { PressFinger(1, middle); LiftFinger(0); }, "asideup "},
        {{}, "neardown nearover "},                        // now this one leads, and has pressed once
        {[&] { LiftFinger(1); }, "nearup "},
        {[&] { MoveMouse(middle); }, "nearover "},
        {[&] { PressMouse(); }, "neardown nearover "},
        {[&] { MoveMouse(nowhere); }, ""},
        {[&] { widgets->SetActive(true); LiftMouse(); }, "nearup "},   // wherever the release happens
        {[&] { MoveMouse(middle); PressMouse(); }, ""},    // a widget has it
        {[&] { LiftMouse(); }, ""},
        {[&] { widgets->SetActive(false); }, "nearover "},
        {[&] { PressMouse(); }, "neardown nearover "},
        {[&] { DestroyNow(near); LiftMouse(); }, "farover "}};
    for (auto& f : frames) {
        Pressed::told.clear();
        if (f.happens) f.happens();
        Engine::Step();
        EXPECT_EQ(Pressed::told, f.told) << "frame " << &f - frames;
    }
}
