/*
 * Feeds presses, moves and lifts into Input and reads back what the game sees frame by frame.
 * Frame makes one step and puts the touches and button changes into a short text; the last test
 * goes further and follows the pointer to the components that hear it.
 */
#include "engine/Camera.h"
#include "engine/Input.h"
#include "engine/Layers.h"
#include "engine/Physics.h"
#include "engine/SceneObject.h"
#include "support/EngineTest.h"

class InputTest : public EngineTest {};

static std::string Frame()
{
    Engine::Step();
    // Indexed by the number of the phase, so the order must be that of the enum.
    static const char* const phases[] = {"began", "moved", "rests", "ended", "cancelled"};
    std::string s;
    for (auto& t : Input::Touches()) s += std::to_string(t.finger) + phases[int(t.phase)] + " ";
    if (Input::ButtonWentDown()) s += "down ";
    if (Input::ButtonWentUp()) s += "up ";
    return s;
}
TEST_F(InputTest, ATapShorterThanAFrameStillTakesTwo)
{
    // Three events arrive before the first step but are handed out one a frame; otherwise a quick
    // tap would vanish. The pointer stays at the first tap until the second begins.
    Input::PressFinger(0, {10, 10});
    Input::LiftFinger(0);
    Input::PressFinger(0, {50, 50});
    EXPECT_EQ(Frame(), "0began down ");
    EXPECT_EQ(Frame(), "0ended up ");
    EXPECT_EQ(Input::PointerPosition(), (Vector2{10, 10}));
    EXPECT_EQ(Frame(), "0began down ");
    Input::MoveFinger(0, {51, 50});                        // children's fingers tremble
    EXPECT_EQ(Frame(), "0rests ");
    // Now 2.5 pixels from where it was pressed, which counts as a move; the single pixel before
    // did not. The second finger brings no "down" of its own.
    Input::MoveFinger(0, {52.5f, 50});
    Input::PressFinger(1, {9, 9});
    EXPECT_EQ(Frame(), "0moved 1began ");
    Input::LiftFinger(0);
    EXPECT_EQ(Frame(), "0ended 1rests up ");
    // A cancelled touch reports no "up".
    Input::LiftFinger(1, true);
    EXPECT_EQ(Frame(), "1cancelled ");
    Input::MoveMouse({5, 5});
    Input::PressMouse();
    EXPECT_EQ(Frame(), "down ");                           // never appears as a touch
    Input::PressKey(Key::Escape);
    Engine::Step();
    EXPECT_TRUE(Input::KeyWentDown(Key::Escape));
    Engine::Step();
    EXPECT_TRUE(Input::KeyHeld(Key::Escape) && !Input::KeyWentDown(Key::Escape));
}
struct Pressed : Component {
    void PointerDown() override { told += object().Name() + "down "; }
    void PointerUp() override { told += object().Name() + "up "; }
    void PointerOver() override { if (!told.ends_with("over ")) told += object().Name() + "over "; }
    // Shared by all the objects, so one text shows the order between them; a test has to clear it
    // first.
    static inline std::string told;
};
TEST_F(InputTest, PointerHooksGoToTheNearestAndStayWithThePressed)
{
    Pressed::told.clear();
    (new SceneObject("Camera"))->Add<Camera>()->size = 5;
    auto make = [](const char* name, Vector3 at, const char* layer) {
        auto* o = new SceneObject(name);
        o->SetPosition(at);
        o->SetLayer(LayerNamed(layer));
        o->Add<BoxCollider>();
        o->Add<Pressed>();
    };
    make("far", {0, 0, 5}, "Default");
    make("near", {0, 0, 3}, "Default");
    // Lies at z = 1, before the other two, and yet hears nothing: the pointer passes the Ground
    // layer by.
    make("ground", {0, 0, 1}, "Ground");
    Engine::Step();
    Input::PressFinger(0, {384, 512});
    Engine::Step(2);
    // Far away from the boxes, yet "near" still gets the "up", because it was the one pressed.
    Input::MoveFinger(0, {10, 10});
    Engine::Step();
    Input::LiftFinger(0);
    Engine::Step(2);
    EXPECT_EQ(Pressed::told, "neardown nearover nearup ");
}
