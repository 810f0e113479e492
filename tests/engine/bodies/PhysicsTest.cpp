/*
 * Checks bodies, contacts and rays in a running engine. Make builds a thing with a collider,
 * perhaps a body, and a Diary that writes a letter for each contact hook; Steps then advances the
 * physics, and the tests compare positions, speeds and the letters. Most scenes lie in the x-y
 * plane, where z decides only whether two things are deep enough in each other to collide. Tables
 * of cases call Engine::Reset after each round, so that no thing is left over for the next.
 */
#include "engine/base/Clock.h"
#include "engine/content/Content.h"
#include "engine/objects/Layers.h"
#include "engine/bodies/Physics.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "support/EngineTest.h"

// Writes down what its object's colliders meet: b(egan) e(nded) g(one); capitals for triggers; D(isabled)
struct Diary : Component {
    std::string told;
    int hitLasts = 0, triggerLasts = 0;
    std::optional<Contact> first;
    std::function<void(const Contact&)> onBegan, onEnded;
    // Shared by all diaries, so it shows the order across objects. It outlives Engine::Reset, so a
    // test clears it before use.
    static inline std::string all;                         // of everybody in order, lasting ones too
    void Add(char c) { told += c; all += c; }
    // The letter is written before onBegan runs, and nothing of the diary is touched afterwards,
    // since the callback may destroy the diary's own object.
    void Began(char c, const Contact& contact) { if (!first) first = contact; Add(c); if (onBegan) onBegan(contact); }
    void Ended(char parted, char gone, const Contact& contact) { Add(contact.ending == Contact::Ending::Gone ? gone : parted); if (onEnded) onEnded(contact); }
    void HitBegan(const Contact& c) override { Began('b', c); }
    void HitLasts(const Contact&) override { ++hitLasts; all += 'l'; }
    void HitEnded(const Contact& c) override { Ended('e', 'g', c); }
    void TriggerBegan(const Contact& c) override { Began('B', c); }
    void TriggerLasts(const Contact&) override { ++triggerLasts; all += 'L'; }
    void TriggerEnded(const Contact& c) override { Ended('E', 'G', c); }
    void Disabled() override { Add('D'); }
    // Kept outside the object, so a test can still read the letters after the diary is gone.
    void Destroyed() override { lastWords = told; }
    static inline std::string lastWords;
};
// The pointers don't own and aren't cleared when the object is destroyed. The body is null for
// Wall and Zone.
struct Thing { SceneObject* o; BoxCollider* box; Body* body; Diary* diary; float X() const { return o->Position().x; } float Y() const { return o->Position().y; } };
// The order carries meaning for Make: odd values are triggers, from Free on there is a body, and
// from Held on it is kinematic.
enum Sort { Wall, Zone, Free, FreeZone, Held, HeldZone };  // solid or trigger; without, with a free and with a kinematic body
static Thing Make(Sort sort, Vector3 at, Vector3 size)
{
    // Made inactive, so that size, trigger and kinematic are all set before the physics first sees
    // the thing.
    auto* o = new SceneObject("thing", nullptr, false);
    o->SetPosition(at);
    Thing t{o, o->Add<BoxCollider>(), sort >= Free ? o->Add<Body>() : nullptr, o->Add<Diary>()};
    t.box->size = size;
    t.box->trigger = sort % 2;
    if (t.body) t.body->kinematic = sort >= Held;
    o->SetActive(true);
    return t;
}
static Thing Rod(float x, float y, int value, Sort sort = Free)
{
    auto t = Make(sort, {x, y, 0}, {1, 1, 1});
    // The length comes from the object's scale while the box stays 1 by 1, so each rod also tests
    // scaled colliders.
    t.o->SetLocalScale({1, float(value), 1});
    return t;
}
// The upper face lies at y = 0, so a rod of length 2 at rest has its middle at y = 1.
static Thing Floor() { return Make(Wall, {0, -0.5f, 0}, {200, 1, 4}); }
static float Speed(const Thing& t) { return t.body->velocity.Length(); }
static std::shared_ptr<Surface> SurfaceOf(float friction, float bounce)
{
    auto s = std::make_shared<Surface>();
    s->friction = friction;
    s->bounce = bounce;
    return s;
}
static void Steps(int n) { for (float until = PhysicsNow() + (float(n) - 0.5f) * PhysicsDuration(); PhysicsNow() < until;) Engine::Step(); }

class PhysicsTest : public EngineTest {};

// ---- bodies -------------------------------------------------------------------------------------
TEST_F(PhysicsTest, ForcesActForOneStepAndAddUp)
{
    auto free = Make(Free, {}, {1, 1, 1}), held = Make(Held, {5, 0, 0}, {1, 1, 1});
    free.body->gravity = false;
    // The forces add up to (150, 50). On mass 1 over one step of 0.02 seconds that gives (3, 1),
    // and the six steps that follow must not add to it.
    for (auto* b : {free.body, held.body}) { b->AddForce({100, 0}); b->AddForce({50, 50}); }
    held.body->velocity = {3, 3};
    Steps(1);
    held.body->kinematic = false;                          // what was told to it before is forgotten
    held.body->gravity = false;
    Steps(6);
    EXPECT_EQ(free.body->velocity, (Vector2{3, 1}));
    EXPECT_EQ(held.body->velocity, Vector2{});
    EXPECT_EQ(held.o->Position(), (Vector3{5, 0, 0}));
}
TEST_F(PhysicsTest, MassStaysOneWhateverItsCollidersDo)
{
    // Five steps of gravity give 9.81 * 0.02 * 5 = 0.981. The big second box must not change that,
    // nor must having no collider switched on at all.
    auto r = Rod(0, 50, 1);
    r.o->Add<BoxCollider>()->size = {9, 9, 1};
    Steps(5);
    EXPECT_NEAR(r.body->velocity.y, -0.981f, 1e-3f);
    for (auto* c : r.o->GetAll<Collider>()) c->SetOn(false);
    Steps(5);
    EXPECT_NEAR(r.body->velocity.y, -1.962f, 1e-3f);
}
TEST_F(PhysicsTest, RodsLandAndComeToRest)
{
    Floor();
    for (int value : {1, 5, 10}) {
        // The lower end starts 3.26 above the floor whatever the length, so each rod lands with
        // the square root of 2 * 9.81 * 3.26, about 8.
        auto r = Rod(float(value) * 3, float(value) / 2 + 3.26f, value);
        while (r.diary->told.empty()) Steps(1);
        EXPECT_NEAR(r.diary->first->velocity.y, -8, 0.2f); // before the impact
        // The floor stands still, so the relative velocity is the rod's own.
        EXPECT_EQ(r.diary->first->relative, r.diary->first->velocity);
        EXPECT_EQ(r.diary->first->normal, (Vector2{0, 1}));
        EXPECT_NEAR(r.diary->first->point.y, 0, 0.2f);
        Steps(25);                                         // half a second
        EXPECT_EQ(Speed(r), 0) << value;
        EXPECT_NEAR(r.Y(), float(value) / 2, 0.01f);
        int lasts = r.diary->hitLasts;
        Steps(50);
        EXPECT_EQ(r.diary->hitLasts, lasts + 50);          // in every step, also at rest
        EXPECT_EQ(r.diary->told, "b");
    }
}
TEST_F(PhysicsTest, FrozenAndFreedAgainNothingStirs)
{
    Floor();
    auto r = Rod(0, 1, 2);
    Steps(50);
    float y = r.Y(), fastest = 0;
    // Switching between kinematic and free must neither give the rod a push nor end its contact
    // with the floor, which is why its diary still reads "b".
    for (int i = 0; i < 40; ++i) {
        r.body->kinematic = true;
        Engine::Step(24);
        r.body->kinematic = false;
        for (int k = 0; k < 5; ++k) {
            Engine::Step();
            fastest = std::max(fastest, Speed(r));
            EXPECT_NEAR(r.Y(), y, 0.002f);
        }
    }
    EXPECT_LT(fastest, 0.06f);                             // else it would not be frozen again
    EXPECT_EQ(r.diary->told, "b");
}
TEST_F(PhysicsTest, AStackComesToRestAndFallsWithItsSupport)
{
    // Each case takes the shelf from under a stack at rest, and the rods must notice although
    // nothing touched them. isGone marks the cases in which the shelf's collider left the world
    // and the end reads g instead of e. Made thinner, its upper face sinks from 0 to -0.4.
    struct { const char* what; void (*goes)(Thing&); bool isGone = false; } cases[] = {{"moved away", [](Thing& t) { t.o->SetPosition({50, 0, 0}); }},
        {"switched off", [](Thing& t) { t.box->SetOn(false); }, true}, {"destroyed", [](Thing& t) { DestroyNow(t.o); }, true}, {"made a trigger", [](Thing& t) { t.box->trigger = true; }},
        {"squeezed to depth 0", [](Thing& t) { t.box->size.z = 0; }}, {"inactive", [](Thing& t) { t.o->SetActive(false); }, true}, {"moved in z", [](Thing& t) { t.o->SetPosition({0, -0.5f, 2}); }},
        {"lowered", [](Thing& t) { t.o->Move({0, -0.5f, 0}); }}, {"made thinner", [](Thing& t) { t.box->size.y = 0.2f; }}};
    for (auto& c : cases) {
        auto shelf = Make(Wall, {0, -0.5f, 0}, {4, 1, 1});
        std::vector<Thing> rods;
        // Each rod starts 0.1 above the one below and is shifted sideways in turn, so the stack
        // has to settle first.
        for (int i = 0; i < 4; ++i) rods.push_back(Rod(0.1f * float(i % 2), 1 + float(i) * 2.1f, 2));
        Steps(120);
        for (auto& r : rods) ASSERT_EQ(Speed(r), 0) << c.what;
        c.goes(shelf);
        Steps(1);
        // One step of free fall gives about -0.196, so even the top rod has to start falling in
        // the same step.
        for (auto& r : rods) EXPECT_LT(r.body->velocity.y, -0.15f) << c.what;
        Steps(8);
        EXPECT_EQ(rods[0].diary->told.substr(0, 3), c.isGone ? "bbg" : "bbe") << c.what;             // shelf, next rod, no shelf
        Engine::Reset();
    }
}
TEST_F(PhysicsTest, FloatingBodiesGatherSmallPushes)
{
    // Each step keeps 99 percent of the speed and adds 0.005. After 50 steps that makes about 0.2,
    // unless so slow a body is taken to be at rest and stopped.
    struct Bob : Component { void PhysicsStep() override { auto* b = object().Get<Body>(); b->velocity = b->velocity * 0.99f + Vector2{0, 0.005f}; } };
    auto b = Make(Free, {}, {1, 1, 1});
    b.body->gravity = false;
    b.o->Add<Bob>();
    Steps(50);
    EXPECT_GT(b.body->velocity.y, 0.15f);
}
TEST_F(PhysicsTest, NothingFastPassesThrough)
{
    // At 500 a body would cover 10 units in a step, far more than the plank's 0.4. The three
    // heights let the steps fall differently against the plank.
    for (float speed : {20.f, 60.f, 500.f}) for (float start : {10.f, 10.3f, 10.7f}) {
        Make(Wall, {0, 0, 0}, {20, 0.4f, 1});
        auto resting = Rod(5, 0.71f, 1);
        Steps(10);
        auto onPlank = Rod(0, start, 1), onRod = Rod(5, start, 1);
        onPlank.body->velocity = onRod.body->velocity = {0, -speed};
        Steps(60);
        EXPECT_GT(onPlank.Y(), 0) << speed;
        EXPECT_GT(onRod.Y(), resting.Y() + 0.5f) << speed;
        // Speeds are held to 100, which is still 2 units a step.
        EXPECT_NEAR(onPlank.diary->first->velocity.y, -std::min(speed, 100.f), 6) << speed;
        Engine::Reset();
    }
}
TEST_F(PhysicsTest, OfTwoBouncesTheGreaterCounts)
{
    // The rod's lower edge falls 5. With the greater bounce, 0.8, it leaves at 0.8 of its speed
    // and so rises to 0.64 of the height, 3.2; with 0.1 it would hardly rise.
    Floor().box->surface = SurfaceOf(0.6f, 0.8f);
    auto r = Rod(0, 5.5f, 1);
    r.box->surface = SurfaceOf(0.6f, 0.1f);
    float top = 0;
    // Heights count only on the way up, otherwise the start would be the highest.
    for (int i = 0; i < 150; ++i) { Steps(1); if (r.body->velocity.y > 0) top = std::max(top, r.Y() - 0.5f); }
    EXPECT_NEAR(top, 5 * 0.8f * 0.8f, 0.35f);
    EXPECT_EQ(r.diary->told.substr(0, 3), "beb");          // each bounce begins and ends within a step or two
}
TEST_F(PhysicsTest, LooseRodsPartGentlyAndGlideOverSeams)
{
    Floor();
    std::vector<Thing> rods;
    for (int i = 0; i < 5; ++i) rods.push_back(Rod(float(i) * 1.02f, 2.5f, 5));
    Steps(50);
    // The row stands 1.02 apart, so this rod overlaps those at 2.04 and 3.06. They must be pushed
    // apart without being flung away.
    rods.push_back(Rod(2.4f, 2.5f, 5));                    // let go inside the row
    float fastest = 0;
    for (int i = 0; i < 150; ++i) { Steps(1); for (auto& r : rods) fastest = std::max(fastest, Speed(r)); }
    EXPECT_LT(fastest, 6);
    // Rods are 1 wide and 5 long, so two of them are clear of each other if they are that far
    // apart in one direction, less 0.02 of tolerance.
    for (auto& a : rods) for (auto& b : rods) EXPECT_TRUE(a.o == b.o || std::fabs(a.X() - b.X()) > 0.98f || std::fabs(a.Y() - b.Y()) > 4.98f);
    for (float row : {10, 15, 20}) {
        for (int i = 0; i < 20; ++i) Make(Wall, {float(i) + 30, row, 0}, {1, 1, 1});
        // It stands on the row, 1 above the middles of the boxes. Without friction, 6 a second for
        // one second carries it 6 further, unless it catches on a seam between two boxes.
        auto slider = Rod(row + 20, row + 1, 1);
        slider.box->surface = SurfaceOf(0, 0);
        Steps(20);
        slider.body->velocity = {6, 0};
        Steps(50);
        EXPECT_NEAR(slider.X(), row + 26, 0.1f);
    }
    // Every other box sticks out by 0.004, which gives small ledges right beside the falling rod.
    for (int i = 0; i < 6; ++i) Make(Wall, {49 + (i % 2 ? 0.004f : 0), 0.5f + float(i), 0}, {1, 1, 1});
    auto falling = Rod(50, 9, 1);
    Steps(80);
    EXPECT_NEAR(falling.Y(), 0.5f, 0.01f);                 // along an uneven wall
}
TEST_F(PhysicsTest, BodiesInATreeMoveByThemselves)
{
    // A free body ignores its parent's movement, so the child stays at 0 while the parent goes
    // from 5 to 6. The kinematic one is carried along.
    auto child = Make(Free, {0, 0, 0}, {1, 1, 1}), parent = Make(Free, {5, 0, 0}, {1, 1, 1}), held = Make(Held, {5, 3, 0}, {1, 1, 1});
    child.body->gravity = parent.body->gravity = false;
    child.o->SetParent(parent.o);
    held.o->SetParent(parent.o);
    parent.body->velocity = {1, 0};
    Steps(50);
    EXPECT_NEAR(parent.X(), 6, 0.01f);
    EXPECT_NEAR(child.X(), 0, 0.01f);
    EXPECT_NEAR(held.X(), 6, 0.01f);                       // only code moves it, and its parent does
}
TEST_F(PhysicsTest, WhatWasInactiveGoesOnFromItsPlace)
{
    Floor();
    auto r = Rod(0, 5, 1);
    Steps(5);
    float y = r.Y();
    r.o->SetActive(false);
    Steps(50);
    // It must neither have fallen while inactive nor jump when it comes back.
    r.o->SetActive(true);
    Steps(1);
    EXPECT_NEAR(r.Y(), y, 0.1f);
    auto* thrown = new SceneObject("thrown");
    thrown->Add<Body>()->velocity = {5, 5};
    // The speed is a passing state and isn't copied with the object.
    EXPECT_EQ(Copy(thrown)->Get<Body>()->velocity, Vector2{});
}

TEST_F(PhysicsTest, FilesMakeBodies)
{
    // The numbers below repeat what the template holds, so a change to it has to be followed here.
    auto* toy = Copy(Content::Load<Template>("Test/Physics/Toy"));
    auto* box = toy->Get<BoxCollider>();
    auto* ball = toy->Get<BallCollider>();
    EXPECT_EQ(box->WorldBounds().max, (Vector3{2, 0.5f, 0.5f}));
    EXPECT_EQ(ball->WorldBounds().min, (Vector3{-3, -3, -3}));
    EXPECT_TRUE(ball->trigger && ball->GetBody() == toy->Get<Body>() && !toy->Get<Body>()->gravity);
    ASSERT_TRUE(box->surface);
    EXPECT_EQ(std::pair(box->surface->friction, box->surface->bounce), std::pair(0.6f, 0.9f));
}

// ---- contacts -----------------------------------------------------------------------------------
TEST_F(PhysicsTest, WhoMeetsWhom)
{
    // The boxes overlap by 0.4. Two solids tell each other only if one of them is free. With a
    // trigger one body of any sort is enough, even a kinematic one, but two without a body stay
    // silent.
    struct { Sort a, b; const char *aHears, *bHears; } cases[] = {{Wall, Free, "b", "b"}, {Free, Free, "b", "b"}, {Held, Free, "b", "b"}, {Held, Held, "", ""}, {Held, Wall, "", ""}, {Zone, Wall, "", ""},
        {Zone, Zone, "", ""}, {Zone, Held, "B", "B"}, {Zone, HeldZone, "B", "B"}, {HeldZone, HeldZone, "B", "B"}, {HeldZone, Wall, "B", "B"}, {FreeZone, Zone, "B", "B"}};
    for (auto& c : cases) {
        auto a = Make(c.a, {}, {1, 1, 1}), b = Make(c.b, {0.6f, 0, 0}, {1, 1, 1});
        for (auto* body : {a.body, b.body}) if (body) body->gravity = false;
        Steps(1);
        EXPECT_EQ(a.diary->told, c.aHears) << c.a << " and " << c.b;
        EXPECT_EQ(b.diary->told, c.bHears) << c.a << " and " << c.b;
        Engine::Reset();
    }
}
TEST_F(PhysicsTest, DepthIsTheCollisionLayer)
{
    Floor();
    auto held = Rod(0, 3, 2), behind = Rod(3, 3, 1), beside = Rod(6, 3, 1), hat = Make(Free, {9, 3, 0}, {0.2f, 0, 1}), wire = Make(Free, {12, 3, 0}, {0, 1, 1});
    // The floor reaches from z = -2 to 2. A box of depth 0 collides with nothing, even where it
    // lies within that range.
    held.box->size.z = 0;                                  // put out of play
    held.box->centre.z = -2;
    behind.o->SetPosition({3, 3, 2.5f});                   // faces merely coincide
    // This one reaches from 1.99 and so overlaps the floor by 0.01, while the one behind begins
    // exactly at 2 and falls.
    beside.o->SetPosition({6, 3, 2.49f});
    Steps(100);
    EXPECT_LT(held.Y(), -5);
    EXPECT_LT(behind.Y(), -5);
    EXPECT_NEAR(beside.Y(), 0.5f, 0.01f);
    EXPECT_NEAR(hat.Y(), 0, 0.03f);                        // without height or width it still carries weight
    EXPECT_NEAR(wire.Y(), 0.5f, 0.03f);
    // Rays still find the flat box, so something put out of play can be touched.
    auto hit = Physics::RayZ(WithZ(held.o->Position().XY(), -100), 1000);
    EXPECT_TRUE(hit && hit->collider == held.box);         // and is still touched
}
TEST_F(PhysicsTest, EachPairOfCollidersIsTold)
{
    auto zone = Make(Zone, {}, {2, 2, 1}), rod = Rod(0.5f, 0, 1, Held);
    rod.o->Add<BoxCollider>()->trigger = true;             // a touch box beside the solid one
    Steps(10);
    EXPECT_EQ(zone.diary->told, "BB");
    EXPECT_EQ(rod.diary->told, "BB");
    // Two pairs, and of the ten steps the first is the beginning and not a lasting one.
    EXPECT_EQ(zone.diary->triggerLasts, 2 * 9);
    EXPECT_EQ(zone.diary->first->otherBody, rod.body);
    rod.o->SetPosition({9, 0, 0});
    Steps(1);
    EXPECT_EQ(zone.diary->told, "BBEE");
}
TEST_F(PhysicsTest, FirstAllEndsThenBeginningsThenWhatLasts)
{
    // The wide box first covers the zones at 0 and 2, then those at -2 and 0. So one pair ends,
    // one begins and one lasts, and each pair writes two letters, one from either side.
    for (float x : {0, 2, -2}) Make(Zone, {x, 0, 0}, {1, 1, 1});
    auto wide = Make(HeldZone, {1, 0, 0}, {2, 0.5f, 1});
    Steps(2);
    // Forgets the beginnings from setting up.
    Diary::all.clear();
    wide.o->SetPosition({-1, 0, 0});
    Steps(1);
    EXPECT_EQ(Diary::all, "EEBBLL");
}
TEST_F(PhysicsTest, GoneOrParted)
{
    // Moving away or losing its depth is a parting, e, while a collider switched off or destroyed
    // is gone, g. An object made inactive hears only its own D, but one that is destroyed while
    // active hears the end first. Made solid, the rod still meets a trigger, so nothing changes.
    struct { const char* what; void (*goes)(Thing&); const char *zoneHears, *rodHears; } cases[] = {
        {"moved", [](Thing& r) { r.o->SetPosition({9, 0, 0}); }, "BE", "BE"},
        {"collider off", [](Thing& r) { r.box->SetOn(false); }, "BG", "BG"},
        {"off and on within a step", [](Thing& r) { r.box->SetOn(false); r.box->SetOn(true); }, "B", "B"},
        {"inactive", [](Thing& r) { r.o->SetActive(false); }, "BG", "BD"},
        {"destroyed at once", [](Thing& r) { DestroyNow(r.o); }, "BG", "BGD"},
        {"destroyed", [](Thing& r) { Destroy(r.o); }, "BG", "BGD"},
        {"inactive, then destroyed", [](Thing& r) { r.o->SetActive(false); Destroy(r.o); }, "BG", "BD"},
        {"made solid", [](Thing& r) { r.box->trigger = false; }, "B", "B"},
        {"put aside", [](Thing& r) { r.box->size.z = 0; }, "BE", "BE"}};
    for (auto& c : cases) {
        auto zone = Make(Zone, {}, {2, 2, 1}), rod = Make(HeldZone, {}, {1, 1, 1});
        // Even when the rod is going, the contact must still name its body.
        zone.diary->onEnded = [&](const Contact& contact) { EXPECT_EQ(contact.otherBody, rod.body); };
        Engine::Step(6);                                   // no physics step in the next frame
        // Empties itself when the diary is destroyed; then the last words are read instead.
        Ref<Diary> diary = rod.diary;
        c.goes(rod);
        Engine::Step(3);
        EXPECT_EQ(zone.diary->told, c.zoneHears) << c.what;
        EXPECT_EQ(diary ? diary->told : Diary::lastWords, c.rodHears) << c.what;
        Engine::Reset();
    }
}
TEST_F(PhysicsTest, TriggersSwitchedOnBeginAndASceneGoesInSilence)
{
    auto zone = Make(Zone, {}, {2, 2, 1}), rod = Rod(0, 0, 1, Held);
    // Switched off before the first physics step, so the rod hears nothing until the zone is
    // switched on around it.
    zone.box->SetOn(false);
    Steps(3);
    zone.box->SetOn(true);
    Steps(1);
    EXPECT_EQ(rod.diary->told, "B");
    // Only the rod is kept. The zone goes with its scene, and the rod must hear no end of it.
    KeepAcrossScenes(*rod.o);
    LoadScene("TestRoom");
    Engine::Step(10);
    EXPECT_EQ(rod.diary->told, "B");
}
TEST_F(PhysicsTest, HooksMayDestroyEitherSide)
{
    auto mouth = Make(Zone, {}, {2, 2, 1});
    mouth.diary->onBegan = [](const Contact& c) { DestroyNow(&c.object()); };
    mouth.o->Add<Diary>();                                 // hears only of the first, since the second hook is called after its end
    Rod(0, 0, 1, Held);
    // Each rod is destroyed inside the hook that tells of it, and its end must follow its
    // beginning before the next rod's does.
    Rod(0.5f, 0, 1, Held);
    Steps(3);
    EXPECT_EQ(mouth.diary->told, "BGBG");
    auto bomb = Make(Zone, {9, 0, 0}, {2, 2, 1}), near = Rod(9, 0, 1, Held);
    // Here the zone destroys itself in its own hook. Whether the rod hears of it depends on who is
    // told first, so both outcomes are allowed.
    bomb.diary->onBegan = [&](const Contact& c) { DestroyNow(&c.own->object()); };
    Steps(3);
    EXPECT_TRUE(near.diary->told == "BG" || near.diary->told.empty()) << near.diary->told;       // an end only for who was told the beginning
}
TEST_F(PhysicsTest, StartComesBeforeTheFirstContact)
{
    struct Late : Component { std::string told; void Start() override { told += 's'; } void HitBegan(const Contact&) override { told += 'b'; } };
    // The rod is made during the physics step and already stands on the floor. Its Start must
    // still come before the contact.
    struct Maker : Component { Late* made = nullptr; void PhysicsStep() override { if (!made) made = Rod(5, 0.5f, 1).o->Add<Late>(); } };
    auto* maker = Floor().o->Add<Maker>();
    Steps(5);
    EXPECT_EQ(maker->made->told, "sb");
}
TEST_F(PhysicsTest, PairsCanIgnoreEachOther)
{
    Floor();
    auto low = Rod(0, 1, 2), top = Rod(0, 3, 2);
    Steps(50);
    Physics::Ignore(*low.box, *top.box);
    Steps(50);
    // Once the pair is ignored, the upper rod falls through the lower one and ends on the floor in
    // the same place.
    EXPECT_NEAR(top.Y(), 1, 0.01f);
    EXPECT_EQ(top.diary->told, "beb");                     // left the rod, met the floor
    Physics::Ignore(*low.box, *top.box, false);
    Steps(50);
    // Now that they count for each other again, the two overlapping rods must push apart, in
    // whatever direction.
    EXPECT_GT(std::fabs(low.Y() - top.Y()) + std::fabs(low.X() - top.X()), 0.9f);
}

// ---- places and rays ------------------------------------------------------------------------------
TEST_F(PhysicsTest, CollidersFollowTheirObjects)
{
    // The corners can be followed by hand. Mirrored: centre 1 at scale -2 lies at -2 and the width
    // is 2, so it reaches from -3 to -1. Turned by 90 degrees: centre 0.5 at scale 4 lies 2 up,
    // which turns to 2 left, with a length of 4, so from -4 to 0.
    struct { Vector3 parentScale, scale; float angle; Vector3 centre, size; Vector2 low, high; } cases[] = {
        {{1, 1, 1}, {1, 5, 1}, 0, {}, {1, 1, 1}, {-0.5f, -2.5f}, {0.5f, 2.5f}},
        {{1, 1, 1}, {-2, 1, 1}, 0, {1, 0, 0}, {1, 1, 1}, {-3, -0.5f}, {-1, 0.5f}},          // mirrored
        {{1, 1, 1}, {1, 4, 1}, 90, {0, 0.5f, 0}, {1, 1, 1}, {-4, -0.5f}, {0, 0.5f}},
        {{1, 5, 1}, {1, 1, 1}, 90, {}, {1, 1, 1}, {-0.5f, -2.5f}, {0.5f, 2.5f}},           // stretched after it was turned
        {{1, 1, 1}, {1, 1, 1}, 45, {}, {2, 2, 1}, {-1.4142f, -1.4142f}, {1.4142f, 1.4142f}}};
    for (auto& c : cases) {
        auto* parent = new SceneObject("parent");
        parent->SetLocalScale(c.parentScale);
        auto* o = new SceneObject("o", parent);
        auto* box = o->Add<BoxCollider>();
        o->SetLocalScale(c.scale);
        o->SetAngle(c.angle);
        box->centre = c.centre;
        box->size = c.size;
        auto bounds = box->WorldBounds();
        EXPECT_NEAR(bounds.min.x, c.low.x, 1e-3f); EXPECT_NEAR(bounds.min.y, c.low.y, 1e-3f);
        EXPECT_NEAR(bounds.max.x, c.high.x, 1e-3f); EXPECT_NEAR(bounds.max.y, c.high.y, 1e-3f);
        // No step runs in between, so the queries below must themselves notice that the parent has
        // moved.
        parent->Move({7, 0, 0});                           // moved by code: the next question meets it there
        Vector3 middle = (bounds.min + bounds.max) * 0.5f + Vector3{7, 0, 0};
        EXPECT_TRUE(box->Contains(middle));
        // The box is 1 deep, so 0.6 from its middle is outside.
        EXPECT_FALSE(box->Contains(middle + Vector3{0, 0, 0.6f}));
        EXPECT_EQ(Physics::At(middle), std::vector<Collider*>{box});
        DestroyNow(parent);
    }
}
TEST_F(PhysicsTest, RaysMeetTheNearestThatTheyEnter)
{
    // The room reaches from z = -10 to 20 and holds the other boxes, so rays that start inside it
    // must pass over it. far and twin share one place, and far is older.
    auto room = Make(Wall, {0, 0, 5}, {10, 10, 30}), zone = Make(Zone, {0, 0, 3}, {1, 1, 1}), far = Make(Wall, {0, 0, 8}, {1, 1, 1}), twin = Make(Wall, {0, 0, 8}, {1, 1, 1});
    far.o->SetLayer(LayerNamed("Ground"));
    auto* ball = (new SceneObject("ball"))->Add<BallCollider>();
    ball->object().SetPosition({0, 20, 8});
    // On the ball, 0.3 beside the middle, the surface lies 0.4 in front of z = 8, so at 7.6. The
    // ray at (0.4, 0.4) from the middle is 0.57 away, beyond the radius of 0.5. A length of 3 from
    // z = 4 ends at 7, short of the box at 7.5.
    struct { Vector3 from; float length; uint32_t layers; const Collider *only, *hit; float z; } alongZ[] = {
        {{0, 0, 0}, 100, AllLayers, nullptr, zone.box, 2.5f},              // triggers too; not what contains the start
        {{0, 0, -100}, 1000, AllLayers, nullptr, room.box, -10},
        {{0, 0, 4}, 100, AllLayers, nullptr, far.box, 7.5f},               // the older of two as near
        {{0, 0, 4}, 100, ~LayerMask({"Ground"}), nullptr, twin.box, 7.5f},
        {{0, 0, 0}, 100, AllLayers, twin.box, twin.box, 7.5f},
        {{0, 0, 4}, 3, AllLayers, nullptr, nullptr, 0},
        {{0, 0, 6}, -100, AllLayers, nullptr, zone.box, 3.5f},             // towards the viewer
        {{0.3f, 20, 0}, 100, AllLayers, nullptr, ball, 7.6f},
        {{0.4f, 20.4f, 0}, 100, AllLayers, nullptr, nullptr, 0}};
    for (auto& c : alongZ) {
        auto hit = Physics::RayZ(c.from, c.length, c.layers, c.only);
        EXPECT_EQ(hit ? hit->collider : nullptr, c.hit);
        EXPECT_NEAR(hit ? hit->point.z : 0, c.z, 1e-4f);
    }
    // The way need not have length 1. At z = 8.3 the ball is cut 0.3 off its middle, where its
    // radius is 0.4; the normal points from the middle to that spot, hence (-0.8, 0, 0.6). A ray
    // that starts within the ball doesn't meet it.
    struct { Vector3 from; Vector2 way; const Collider* hit; Vector3 point, normal; } inPlane[] = {
        {{-3, 0.2f, 8}, {2, 0}, far.box, {-0.5f, 0.2f, 8}, {-1, 0, 0}}, {{0, 3, 3}, {0, -1}, zone.box, {0, 0.5f, 3}, {0, 1, 0}}, {{0, 3, 5}, {0, -1}, nullptr, {}, {}},
        {{-3, 20, 8}, {1, 0}, ball, {-0.5f, 20, 8}, {-1, 0, 0}}, {{-3, 20, 8.3f}, {1, 0}, ball, {-0.4f, 20, 8.3f}, {-0.8f, 0, 0.6f}}, {{3, 20, 8}, {1, 0}, nullptr, {}, {}}, {{0, 20, 8}, {1, 0}, nullptr, {}, {}}};
    for (auto& c : inPlane) {
        auto hit = Physics::RayXY(c.from, c.way, 100);
        ASSERT_EQ(hit ? hit->collider : nullptr, c.hit);
        if (hit) { EXPECT_EQ(hit->point, c.point); EXPECT_EQ(hit->normal, c.normal); }
    }
}
