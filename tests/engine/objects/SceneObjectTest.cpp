/*
 * Checks how scene objects are found, how their places follow a parent and how physics steps fit
 * between frames. The first two tests ask the objects directly and need hardly a frame; the last
 * one counts the calls that a Watcher gets while game time runs, stands still or is paused. A Step
 * is one frame of 1/60 s.
 */
#include "engine/base/Clock.h"
#include "engine/objects/SceneObject.h"
#include "engine/content/Types.h"
#include "support/EngineTest.h"

class SceneObjectTest : public EngineTest {};

TEST_F(SceneObjectTest, FindsByNameAndPath)
{
    auto* a = new SceneObject("A");
    auto* b = new SceneObject("B", a);
    auto* slash = new SceneObject("A/B");
    auto* off = new SceneObject("Off", nullptr, false);
    // It is switched on itself but lies below an inactive parent, so it counts as inactive until
    // it is moved out.
    auto* offB = new SceneObject("B", off);
    // A name that contains a slash is found as it stands; the path from the root needs the slash
    // in front.
    EXPECT_EQ(Find("A/B"), slash);
    EXPECT_EQ(Find("/A/B"), b);
    EXPECT_EQ(Find("B"), b);
    b->SetActive(false);
    EXPECT_EQ(Find("B"), b);                               // the oldest inactive one
    offB->SetParent(nullptr);
    EXPECT_EQ(Find("B"), offB);                            // an active one comes first
    offB->SetName("C");
    EXPECT_EQ(Find("B"), b);
    EXPECT_EQ(Find("C"), offB);
    Destroy(offB);
    EXPECT_EQ(Find("C"), offB);                            // until the frame ends it is fully alive
    Engine::Step();
    EXPECT_EQ(Find("C"), nullptr);
    EXPECT_EQ(Find("Nobody"), nullptr);
}
TEST_F(SceneObjectTest, PlacesFollowTheirParents)
{
    auto* a = new SceneObject("a");
    auto* b = new SceneObject("b", a);
    a->SetLocalPosition({1, 2, 3});
    a->SetLocalRotation({0, 0, 90});
    a->SetLocalScale({2, 3, 1});
    b->SetLocalPosition({1, 1, 0});
    // Scale first, then turn, then shift: (1, 1) becomes (2, 3), turned by 90 degrees (-3, 2), and
    // with (1, 2, 3) added (-2, 4, 3).
    EXPECT_EQ(b->Position(), (Vector3{-2, 4, 3}));
    EXPECT_NEAR(b->Angle(), 90, 1e-3);
    EXPECT_EQ(a->ToLocal(b->Position()), (Vector3{1, 1, 0}));
    b->SetParent(nullptr);
    EXPECT_EQ(b->Position(), (Vector3{-2, 4, 3}));
    EXPECT_NEAR(b->Angle(), 90, 1e-3);
    // The local 90 degrees are kept; keeping the place in the world would have made them 0.
    b->SetParent(a, SceneObject::Keep::Local);
    EXPECT_NEAR(b->LocalRotation().z, 90, 1e-3);
    a->SetLocalRotation({0, 0, -90});
    EXPECT_EQ(a->LocalRotation().z, 270);
    a->SetLocalRotation({90, 0, 0});                       // a lying surface shows its depth as height once turned up
    a->SetLocalPosition({});
    EXPECT_NEAR(std::fabs(a->ToWorld({0, 0, 1}).y), 1, 1e-5);
    a->SetLocalRotation({270, 0, 0});
    b->SetParent(nullptr);
    b->SetRotation(a->Rotation());
    // One turn can be written with different angles, so directions are compared.
    EXPECT_NEAR(b->DirectionToWorld({0, 1, 0}).z, a->DirectionToWorld({0, 1, 0}).z, 1e-5);
}

struct Watcher : Component {
    void PhysicsStep() override { ++steps; exact &= Now() == PhysicsNow() && Now() > 0; }
    // Each frame must have a new time, so exact turns false for good once time stands still; the
    // test reads it before it sets the scale to 0.
    void Frame() override { ++frames; exact &= Now() > 0 && last != Now(); last = Now(); }
    int steps = 0, frames = 0;
    float last = 0;
    bool exact = true;
};
TEST_F(SceneObjectTest, PhysicsKeepsPaceWithTheFrame)
{
    auto* w = (new SceneObject("w"))->Add<Watcher>();
    for (int n = 1; n <= 600; ++n) {
        Engine::Step();
        // 50 steps a second against 60 frames: none after frame 1, one after frame 2, five after
        // frame 6.
        ASSERT_EQ(w->steps, n * 5 / 6) << n;
    }
    EXPECT_TRUE(w->exact);
    EXPECT_NEAR(Now(), 10, 1e-4);
    SetTimeScale(0);
    Engine::Step(30);
    // With scale 0 frames go on and physics doesn't; under Pause even the frames stop.
    EXPECT_EQ(w->frames, 630);
    EXPECT_EQ(w->steps, 500);
    EXPECT_NEAR(Now(), 10, 1e-4);
    EXPECT_EQ(FrameDuration(), 0);
    SetTimeScale(1);
    Engine::Pause(true);                                   // in the background only real time goes on
    double real = RealNow();
    Engine::Step(60);
    EXPECT_EQ(w->frames, 630);
    EXPECT_NEAR(Now(), 10, 1e-4);
    EXPECT_NEAR(RealNow() - real, 1, 1e-6);
    Engine::Pause(false);
}
