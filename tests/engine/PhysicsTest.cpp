/*
 * Drops, pushes and overlaps boxes and checks how the physics moves them and which hooks it calls.
 * Box and its short forms Rod and Floor build the things, each with a Diary that writes the hooks
 * down as letters, so a test can compare a whole course of events with one short text. Physics
 * runs at its own pace: 60 engine steps hold 50 physics steps, and many expected numbers rest on
 * that.
 */
#include "engine/Clock.h"
#include "engine/Physics.h"
#include "engine/SceneObject.h"
#include "support/EngineTest.h"

// Writes down what its object's colliders meet: b(egan) e(nded) g(one); capitals for triggers; D(isabled)
struct Diary : Component {
    std::string told;
    int hitLasts = 0, triggerLasts = 0;
    Contact first;
    // Called after the letter is written, so a hook that destroys something finds its own
    // beginning already in the text.
    std::function<void(const Contact&)> onBegan;
    void Add(char c) { told += c; }
    void HitBegan(const Contact& c) override { if (told.empty()) first = c; Add('b'); if (onBegan) onBegan(c); }
    void HitLasts(const Contact&) override { ++hitLasts; }
    void HitEnded(const Contact& c) override { Add(c.ending == Contact::Ending::Gone ? 'g' : 'e'); }
    void TriggerBegan(const Contact& c) override { Add('B'); if (onBegan) onBegan(c); }
    void TriggerLasts(const Contact&) override { ++triggerLasts; }
    void TriggerEnded(const Contact& c) override { Add(c.ending == Contact::Ending::Gone ? 'G' : 'E'); }
    void Disabled() override { Add('D'); }
};
struct Thing { SceneObject* o; BoxCollider* box; Body* body; Diary* diary; };
static Thing Box(Vector3 at, Vector3 size, bool hasBody = true, bool trigger = false)
{
    // Made inactive and switched on at the end, so that size and trigger are set before the object
    // takes part.
    auto* o = new SceneObject("box", nullptr, false);
    o->SetPosition(at);
    Thing t{o, o->Add<BoxCollider>(), hasBody ? o->Add<Body>() : nullptr, o->Add<Diary>()};
    t.box->size = size;
    t.box->trigger = trigger;
    o->SetActive(true);
    return t;
}
static Thing Rod(float x, float y, int value)
{
    auto t = Box({x, y, 0}, {1, 1, 1});
    // The collider stays 1 by 1 and the scale gives the height, so a rod of 10 at y = 5 stands on
    // 0.
    t.o->SetLocalScale({1, float(value), 1});
    return t;
}
// The middle is at -0.5 and the height is 1, which puts the top at 0.
static Thing Floor() { return Box({0, -0.5f, 0}, {200, 1, 4}, false); }

class PhysicsTest : public EngineTest {};

TEST_F(PhysicsTest, ForcesActForOneStepAndAddUp)
{
    auto b = Box({}, {1, 1, 1});
    b.body->gravity = false;
    b.body->AddForce({100, 0});
    b.body->AddForce({50, 50});
    Engine::Step(9);
    // The forces add up to 150 and 50, and one physics step of 0.02 turns them into 3 and 1. If
    // they lasted longer, the speed would go on growing over the 9 steps.
    EXPECT_NEAR(b.body->velocity.x, 3, 1e-4);
    EXPECT_NEAR(b.body->velocity.y, 1, 1e-4);
}
TEST_F(PhysicsTest, RodsLandAndComeToRest)
{
    Floor();
    // The foot starts at 8.26 - 5 = 3.26 above the floor, and a fall from there ends at about the
    // root of 2 * 9.81 * 3.26, which is 8.
    auto r = Rod(0, 8.26f, 10);
    while (r.diary->told.empty() && Now() < 5) Engine::Step();
    EXPECT_NEAR(r.diary->first.velocity.Length(), 8, 0.3);     // before the impact
    EXPECT_EQ(r.diary->first.object().Name(), "box");
    Engine::Step(30);
    EXPECT_EQ(r.body->velocity.Length(), 0);
    EXPECT_NEAR(r.o->Position().y, 5, 0.01);
    int lasts = r.diary->hitLasts;
    Engine::Step(60);
    EXPECT_EQ(r.diary->hitLasts, lasts + 50);              // in every step, also at rest
    for (int i = 0; i < 20; ++i) {                         // frozen and freed again and again
        r.body->kinematic = true;
        Engine::Step(24);
        r.body->kinematic = false;
        Engine::Step(5);
    }
    // Freezing and freeing a resting rod must not look like a new landing: there is still one
    // beginning and no end.
    EXPECT_EQ(r.diary->told, "b");
    EXPECT_NEAR(r.o->Position().y, 5, 0.01);
}
TEST_F(PhysicsTest, WhatLosesItsSupportFalls)
{
    // Each entry takes the shelf away in another way. After "destroyed" its pointers are stale, so
    // nothing may read the shelf again.
    struct { const char* what; void (*goes)(Thing&); } cases[] = {
        {"moved away", [](Thing& t) { t.o->SetPosition({50, 0, 0}); }}, {"switched off", [](Thing& t) { t.box->SetOn(false); }}, {"destroyed", [](Thing& t) { DestroyNow(t.o); }},
        {"made a trigger", [](Thing& t) { t.box->trigger = true; }}, {"squeezed to depth 0", [](Thing& t) { t.box->size.z = 0; }}, {"inactive", [](Thing& t) { t.o->SetActive(false); }}, {"moved in z", [](Thing& t) { t.o->SetPosition({0, -0.5f, 2}); }}};
    for (auto& c : cases) {
        auto shelf = Box({0, -0.5f, 0}, {4, 1, 1}, false);
        auto r = Rod(0, 1, 2), top = Rod(0, 3, 2);
        Engine::Step(120);
        ASSERT_EQ(r.body->velocity.Length(), 0) << c.what;
        c.goes(shelf);
        Engine::Step(3);
        // One physics step of falling gives about 9.81 * 0.02 = 0.2, so this is reached as soon as
        // the rod is awake. The upper rod touches no shelf and must be woken through the lower
        // one.
        EXPECT_LT(r.body->velocity.y, -0.15f) << c.what;
        EXPECT_LT(top.body->velocity.y, -0.15f) << c.what;
        Engine::Reset();
    }
}
TEST_F(PhysicsTest, DepthIsTheCollisionLayer)
{
    Floor();
    auto r = Rod(0, 3, 2);
    // A box without depth meets nothing solid: the rod falls through the floor without a single
    // hook, though a ray still finds it.
    r.box->size.z = 0;
    r.box->centre.z = -2;
    Engine::Step(120);
    EXPECT_LT(r.o->Position().y, -5);
    EXPECT_EQ(r.diary->told, "");
    auto hit = Physics::RayZ(WithZ(r.o->Position().XY(), -100), 1000);
    EXPECT_TRUE(hit && hit->collider == r.box);            // held creatures are still touched
    auto hat = Box({5, 3, 0}, {0.2f, 0, 1});               // without height it still carries weight
    Engine::Step(120);
    EXPECT_NEAR(hat.o->Position().y, 0, 0.03);
}
TEST_F(PhysicsTest, TriggersTellOfEachPairAndOfTheKinematic)
{
    auto zone = Box({}, {2, 2, 1}, false, true);
    auto rod = Rod(0.5f, 0, 1);
    rod.o->Add<BoxCollider>()->trigger = true;             // a touch box beside the solid one
    rod.body->kinematic = true;
    Engine::Step(12);
    EXPECT_EQ(zone.diary->told, "BB");
    EXPECT_EQ(rod.diary->told, "BB");
    // The 12 engine steps hold 10 physics steps. The first one begins both pairs and the other
    // nine each tell of both.
    EXPECT_EQ(zone.diary->triggerLasts, 2 * 9);
    rod.o->SetPosition({9, 0, 0});
    Engine::Step(2);
    EXPECT_EQ(zone.diary->told, "BBEE");
    rod.o->SetPosition({0, 0, 0});
    Engine::Step(2);
    Destroy(rod.o);
    Engine::Step();
    EXPECT_EQ(zone.diary->told, "BBEEBBGG");               // eaten: gone, not parted
}
TEST_F(PhysicsTest, HooksMayDestroyEitherSide)
{
    auto mouth = Box({}, {2, 2, 1}, false, true);
    mouth.diary->onBegan = [](const Contact& c) { DestroyNow(&c.object()); };
    Rod(0, 0, 1).body->kinematic = true;
    Rod(0.5f, 0, 1).body->kinematic = true;
    Engine::Step(4);
    // The end of the first comes before the beginning of the second, so destroying inside a hook
    // reports at once, and the round goes on to the other rod.
    EXPECT_EQ(mouth.diary->told, "BGBG");
}
TEST_F(PhysicsTest, AHitNeedsAFreeSideAndAFastOneStops)
{
    auto a = Rod(0, 0, 1), b = Rod(0.9f, 0, 1);
    a.body->kinematic = b.body->kinematic = true;
    Engine::Step(10);
    // They overlap by 0.1, but two kinematic bodies do not hit each other; one of them has to be
    // free.
    EXPECT_EQ(a.diary->told, "");
    b.body->kinematic = false;
    Engine::Step(2);
    EXPECT_EQ(a.diary->told, "b");
    Engine::Reset();
    Box({}, {20, 0.4f, 1}, false);
    auto fast = Rod(0, 10, 1);
    // At this speed a physics step covers 2 units, more than the plate of 0.4 and the rod of 1
    // together, so checking only the places after each step could miss the plate.
    fast.body->velocity = {0, -100};
    Engine::Step(60);
    EXPECT_GT(fast.o->Position().y, 0);
}
TEST_F(PhysicsTest, FloatingBodiesGatherSmallPushes)
{
    struct Bob : Component { void PhysicsStep() override { auto* b = object().Get<Body>(); b->velocity = b->velocity * 0.99f + Vector2{0, 0.005f}; } };
    auto b = Box({}, {1, 1, 1});
    b.body->gravity = false;
    b.o->Add<Bob>();
    Engine::Step(60);
    // Each push adds just 0.005, little enough to be taken for rest. Over 50 physics steps with
    // the damping they gather to about 0.2, so the body must not be put to sleep.
    EXPECT_GT(b.body->velocity.y, 0.15f);
}
TEST_F(PhysicsTest, RaysMeetTheNearestButNotWhereTheyBegin)
{
    // Reaches from z = -10 to 20, so the rays along z begin inside it and must pass it by.
    Box({0, 0, 5}, {10, 10, 30}, false);
    auto t = Box({0, 0, 3}, {1, 1, 1}, false, true), f = Box({0, 0, 8}, {1, 1, 1}, false);
    EXPECT_EQ(Physics::RayZ({0, 0, 0}, 100)->collider, t.box);
    // The last argument limits the ray to that one collider; otherwise it would meet the big box
    // first, at x = -5.
    auto side = Physics::RayXY({-30, 0.2f, 8}, {1, 0}, 100, AllLayers, f.box);
    EXPECT_EQ(side->point, (Vector3{-0.5f, 0.2f, 8}));
    EXPECT_EQ(side->normal, (Vector3{-1, 0, 0}));
    t.o->SetPosition({70, 0, 3});                          // moved by code: the next ray meets it there
    EXPECT_EQ(Physics::RayZ({70, 0, 0}, 100)->collider, t.box);
}
