/*
 * Moves the bodies by mirroring them in a Box2D world: bodies become b2Body, solid colliders
 * become fixtures. Each step carries our state in, drops shapes that no longer count, renews the
 * others, simulates, and carries positions and velocities out again. Bodies go in before shapes,
 * because a fixture hangs on the b2Body that BodyIn made. The maps are keyed by address, so a
 * collider or body has to be forgotten when it is destroyed. Fixtures know their collider only by
 * its index in PhysicsCare::live, which holds for one step.
 */
#include "engine/PhysicsCare.h"
#include "engine/ObjectCare.h"
#include "engine/SceneObject.h"
#include <box2d/box2d.h>

// Box2D in the service of our bodies. What it wants besides its documentation: the position set again after every change
// between free and kinematic, mass 1 set again after every change of kind or shape, boxes smaller by its skin.
namespace {
// Remembers what a fixture was built from, so that ShapeIn can tell whether it still fits.
struct Shape {
    b2Fixture* fixture = nullptr;
    b2Body* owner = nullptr;
    Placed relative;
    float friction = 0, bounce = 0;
    bool alone = false;                                    // the owner was made for it
};
class Mover : public b2ContactFilter, public b2ContactListener {
public:
    Mover()
    {
        world.SetContactFilter(this);
        world.SetContactListener(this);
        world.SetAllowSleeping(false);
    }
    // Box2D is flat, so depth is judged here. It asks when two fixtures come near each other, not
    // in every step; a change to the ignored pairs therefore needs Refilter.
    bool ShouldCollide(b2Fixture* a, b2Fixture* b) override
    {
        auto &x = Of(a), &y = Of(b);
        return DepthsMeet(x.at, y.at) && !PhysicsCare::ignored.contains(PhysicsCare::Key(*x.collider, *y.collider));
    }
    // Notes each pair the solver worked on; Contacts counts it as touching even if the measured
    // gap exceeds its margin.
    void PostSolve(b2Contact* c, const b2ContactImpulse*) override { PhysicsCare::pushed.insert(PhysicsCare::Key(*Of(c->GetFixtureA()).collider, *Of(c->GetFixtureB()).collider)); }

    void Step(float duration);
    void Forget(const Collider& c)
    {
        auto f = shapes.find(&c);
        if (f == shapes.end()) return;
        Shape s = f->second;
        shapes.erase(f);
        Drop(s);
    }
    void Forget(const Body& b)
    {
        auto f = bodies.find(&b);
        if (f == bodies.end()) return;
        // DestroyBody takes the fixtures with it, so the entries that point to them must go too.
        std::erase_if(shapes, [&](auto& s) { return s.second.owner == f->second; });
        world.DestroyBody(f->second);
        bodies.erase(f);
    }
    void Refilter(const Collider& c) { if (auto f = shapes.find(&c); f != shapes.end()) f->second.fixture->Refilter(); }
private:
    b2World world{{0, -Physics::Gravity}};
    std::unordered_map<const Body*, b2Body*> bodies;
    std::unordered_map<const Collider*, Shape> shapes;

    static const PhysicsCare::Live& Of(b2Fixture* f) { return PhysicsCare::live[f->GetUserData().pointer]; }
    // With mass 1 a force is an acceleration: 10 for a step of 0.02 adds 0.2 to the speed.
    // FindPairs reckons with that too.
    static void SetMass(b2Body* b)
    {
        if (b->GetType() != b2_dynamicBody) return;
        b2MassData one{1, {0, 0}, 0};
        b->SetMassData(&one);
    }
    void Drop(Shape& s)
    {
        if (s.alone) return world.DestroyBody(s.owner);
        s.owner->DestroyFixture(s.fixture);
        SetMass(s.owner);
    }
    void BodyIn(Body& b, Vector2 at);
    void ShapeIn(const PhysicsCare::Live& l, size_t index);
    void BodyOut(Body& b);
};

void Mover::BodyIn(Body& b, Vector2 at)
{
    // A reference into the map: assigning q below stores the new b2Body.
    auto*& q = bodies[&b];
    if (!q) {
        b2BodyDef d;
        d.type = b2_dynamicBody;
        d.position = {at.x, at.y};
        d.fixedRotation = true;
        q = world.CreateBody(&d);
        PhysicsCare::Placed_(b) = at;
        SetMass(q);
    }
    auto kind = b.kinematic ? b2_kinematicBody : b2_dynamicBody;
    if (q->GetType() != kind) {
        // A kinematic b2Body stands at velocity 0. `told` has to say the same, or a velocity equal
        // to the old one would not be sent when the body becomes free.
        PhysicsCare::Told(b) = {};
        q->SetType(kind);
        SetMass(q);
        q->SetTransform(q->GetPosition(), 0);
    }
    // Differs only if other code moved the object since BodyOut noted its place.
    if (auto& placed = PhysicsCare::Placed_(b); at.x != placed.x || at.y != placed.y) q->SetTransform({at.x, at.y}, 0);
    if (b.kinematic) { q->SetLinearVelocity({0, 0}); return; }
    q->SetGravityScale(b.gravity ? 1.f : 0.f);
    // `told` is what BodyOut reported, not what Box2D holds: a resting body was told 0 while the
    // solver keeps its tiny speed, and that speed is left alone here.
    if (auto& told = PhysicsCare::Told(b); b.velocity.x != told.x || b.velocity.y != told.y) q->SetLinearVelocity({b.velocity.x, b.velocity.y});
    if (bool fast = b.velocity.SquaredLength() > 25 * 25; fast != q->IsBullet()) q->SetBullet(fast);     // else it passes through free ones
    if (auto f = PhysicsCare::Force(b); f.x != 0 || f.y != 0) q->ApplyForceToCenter({f.x, f.y}, true);
}
void Mover::ShapeIn(const PhysicsCare::Live& l, size_t index)
{
    Placed r = l.at;
    // Fixtures are placed relative to their body: a collider at (5, 3) on a body at (4, 3) sits at
    // (1, 0). So a moving body keeps its fixtures.
    if (l.body) r.centre -= l.body->object().Position().XY();
    float friction = l.collider->surface ? l.collider->surface->friction : 0.6f, bounce = l.collider->surface ? l.collider->surface->bounce : 0;
    Shape& s = shapes[l.collider];
    b2Body* owner = l.body ? bodies[l.body] : nullptr;
    // The subtraction above leaves rounding errors; an exact comparison would rebuild fixtures of
    // moving bodies again and again.
    auto near = [](Vector2 a, Vector2 b) { return std::fabs(a.x - b.x) < 1e-4f && std::fabs(a.y - b.y) < 1e-4f; };
    auto& o = s.relative;
    if (s.fixture && (owner ? s.owner == owner : s.alone) && near(o.centre, r.centre) && near(o.half, r.half) && near(o.right, r.right)
        && o.radius == r.radius && o.near == r.near && o.far == r.far && s.friction == friction && s.bounce == bounce) {
        // live is rebuilt in each step, so even a kept fixture needs its new index before the
        // world runs.
        s.fixture->GetUserData().pointer = index;
        return;
    }
    if (s.fixture) Drop(s);
    s = {nullptr, owner, r, friction, bounce, !owner};
    // The default definition is a static body at the origin, so world coordinates serve as
    // relative ones.
    if (!owner) { b2BodyDef d; s.owner = world.CreateBody(&d); }
    b2FixtureDef d;
    d.friction = friction;
    d.restitution = bounce;
    d.density = 0;
    d.userData.pointer = index;
    b2PolygonShape box;
    b2CircleShape ball;
    if (r.radius != 0) { ball.m_p = {r.centre.x, r.centre.y}; ball.m_radius = r.radius; d.shape = &ball; }
    else {                                                 // a box without width or height still carries weight
        box.SetAsBox(std::max(r.half.x - b2_polygonRadius, 0.01f), std::max(r.half.y - b2_polygonRadius, 0.01f), {r.centre.x, r.centre.y}, std::atan2(r.right.y, r.right.x));
        d.shape = &box;
    }
    s.fixture = s.owner->CreateFixture(&d);
    if (owner) SetMass(owner);
}
void Mover::BodyOut(Body& b)
{
    b2Body* q = bodies[&b];
    auto p = q->GetPosition(), v = q->GetLinearVelocity();
    if (b.kinematic) { b.velocity = PhysicsCare::Told(b) = {}; PhysicsCare::Placed_(b) = {p.x, p.y}; return; }
    auto& o = b.object();
    auto was = o.Position();
    if (was.x != p.x || was.y != p.y) o.SetPosition({p.x, p.y, was.z});
    // Read back from the object, not taken from p, because BodyIn compares with what the object
    // returns.
    PhysicsCare::Placed_(b) = o.Position().XY();
    // Two slow steps in a row under gravity: it lies on something. One without gravity is never taken for resting.
    int& slow = PhysicsCare::SlowSteps(b);
    // The first slow step makes 1 and still passes the tiny speed on; the second makes 2 and
    // reports 0. A body that stands still for one step at the top of a jump is thus not taken for
    // resting.
    slow = b.gravity && v.Length() < 0.01f ? slow + 1 : 0;
    b.velocity = PhysicsCare::Told(b) = slow > 1 ? Vector2{} : Vector2{v.x, v.y};
}
void Mover::Step(float duration)
{
    for (auto* b : PhysicsCare::bodies) BodyIn(*b, b->object().Position().XY());
    static std::vector<const Collider*> gone;
    gone.clear();
    for (auto& [c, s] : shapes) if (!c->IsActive() || c->trigger) gone.push_back(c);
    // Forget erases from `shapes`, which would break the loop above; hence the list in between.
    for (auto* c : gone) Forget(*c);
    for (size_t i = 0; i < PhysicsCare::live.size(); ++i) if (PhysicsCare::live[i].solid) ShapeIn(PhysicsCare::live[i], i);
    world.Step(duration, 8, 3);
    for (auto* b : PhysicsCare::bodies) BodyOut(*b);
}

std::unique_ptr<Mover> mover;
Mover& TheMover()
{
    if (!mover) mover = std::make_unique<Mover>();
    return *mover;
}
}

void PhysicsCare::Move(float duration) { TheMover().Step(duration); }
// Tests `mover` instead of calling TheMover, so that forgetting never creates a world.
void PhysicsCare::Forget(const Collider& c) { if (mover) mover->Forget(c); }
void PhysicsCare::Forget(const Body& b) { if (mover) mover->Forget(b); }
void PhysicsCare::Refilter(const Collider& c) { if (mover) mover->Refilter(c); }
void PhysicsCare::ForgetAll() { mover = nullptr; }
