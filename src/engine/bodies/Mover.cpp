/*
 * Mirrors bodies and solid colliders in a Box2D world, steps it and copies the results back. Step
 * runs BodyIn first, so that a shape finds the solver body it hangs on, then drops and rebuilds
 * fixtures, lets the world move and ends with BodyOut. What the game changed in between is
 * recognised by comparing with the placed and told values of the last step. While the world moves,
 * Box2D calls back to filter pairs and to report those that met.
 */
#include "engine/bodies/PhysicsCare.h"
#include "engine/objects/SceneObject.h"
#include <box2d/box2d.h>

// Box2D in the service of our bodies. What it wants besides its documentation: the position set again after every change
// between free and kinematic, mass 1 set again after every change of kind or shape, boxes smaller by its skin.
namespace {
struct Solid {
    b2Fixture* fixture = nullptr;
    b2Body* owner = nullptr;                               // without a body of ours: the ground, or one of its own once it moved
    Placed at;                                             // seen from the owner
    float friction = 0, bounce = 0;
};
class Mover : public b2ContactFilter, public b2ContactListener {
public:
    Mover()
    {
        world.SetContactFilter(this);
        world.SetContactListener(this);
        world.SetAllowSleeping(false);
    }
    void Step(float duration);
    // A collider that joined since the last step may lie beyond the end of solids, and a shape of
    // -1 becomes a huge index; both are passed over.
    void Refilter(int shape) { if (size_t(shape) < solids.size()) if (auto* f = solids[size_t(shape)].fixture) f->Refilter(); }
    void Drop(b2Body* b)
    {
        // Destroying a body destroys its fixtures too, so their entries are emptied first. The
        // next Step sees them without a fixture and builds new ones.
        for (auto* f = b->GetFixtureList(); f; f = f->GetNext()) solids[size_t(ShapeOf(f))] = {};
        world.DestroyBody(b);
    }
private:
    // Has to stand before ground, which is created in it.
    b2World world{{0, -Physics::Gravity}};
    b2Body* ground = NewWall({0, 0});
    std::vector<Solid> solids;                             // one for each of PhysicsCare::shapes

    static int ShapeOf(b2Fixture* f) { return int(f->GetUserData().pointer); }
    bool ShouldCollide(b2Fixture* a, b2Fixture* b) override
    {
        auto &x = PhysicsCare::shapes[size_t(ShapeOf(a))], &y = PhysicsCare::shapes[size_t(ShapeOf(b))];
        return DepthsMeet(x.at, y.at) && !PhysicsCare::Ignores(x, y);
    }
    // Boxes that meet with hardly more than a corner glide past each other; else a rod sliding over a row of blocks stops at a seam
    void PreSolve(b2Contact* c, const b2Manifold*) override
    {
        if (c->GetManifold()->pointCount < 2) return;
        b2WorldManifold m;
        c->GetWorldManifold(&m);
        // Two contact points span the shared face. If it is shorter than 0.02 while both shapes
        // reach further than 0.05 along it, they only meet at a corner. A narrow shape keeps its
        // contact, since a short face is all it has. Box2D enables the contact again in the next
        // step, so this is decided each time.
        Vector2 face{m.points[1].x - m.points[0].x, m.points[1].y - m.points[0].y};
        if (face.SquaredLength() > 0.02f * 0.02f) return;
        Vector2 along{-m.normal.y, m.normal.x};
        auto isWide = [&](b2Fixture* f) { return Reach(PhysicsCare::shapes[size_t(ShapeOf(f))].at, along) > 0.05f; };
        if (isWide(c->GetFixtureA()) && isWide(c->GetFixtureB())) c->SetEnabled(false);
    }
    void BeginContact(b2Contact* c) override { PhysicsCare::Struck(ShapeOf(c->GetFixtureA()), ShapeOf(c->GetFixtureB())); }

    static void SetMass(b2Body* b)
    {
        if (b->GetType() != b2_dynamicBody) return;
        b2MassData one{1, {0, 0}, 0};
        b->SetMassData(&one);
    }
    b2Body* NewWall(b2Vec2 at)
    {
        b2BodyDef d;
        d.position = at;
        return world.CreateBody(&d);
    }
    bool IsAlone(const Solid& s) const { return s.owner->GetType() == b2_staticBody && s.owner != ground; }
    void Drop(Solid& s)
    {
        if (IsAlone(s)) world.DestroyBody(s.owner);
        else { s.owner->DestroyFixture(s.fixture); SetMass(s.owner); }
        s = {};
    }
    void BodyIn(Body& b);
    void ShapeIn(const PhysicsCare::Shape& shape, int index);
    static void BodyOut(Body& b);
};

void Mover::BodyIn(Body& b)
{
    auto& kept = PhysicsCare::Of(b);
    Vector2 at = b.object().Position().XY();
    if (!kept.solver) {
        b2BodyDef d;
        d.type = b2_dynamicBody;
        d.position = {at.x, at.y};
        d.fixedRotation = true;
        // Collected force and the velocity before the step survive; told returns to 0, which
        // matches the new solver body at rest.
        kept = {.solver = world.CreateBody(&d), .force = kept.force, .before = kept.before, .placed = at};
        SetMass(kept.solver);
    }
    b2Body* s = kept.solver;
    auto kind = b.kinematic ? b2_kinematicBody : b2_dynamicBody;
    if (s->GetType() != kind) {
        kept.told = {};
        s->SetType(kind);
        SetMass(s);
        s->SetTransform(s->GetPosition(), 0);
    }
    if (at.x != kept.placed.x || at.y != kept.placed.y) {
        s->SetTransform({at.x, at.y}, 0);
        kept.placed = at;
    }
    if (b.kinematic) return s->SetLinearVelocity({0, 0});
    s->SetGravityScale(b.gravity ? 1.f : 0.f);
    // Only a velocity the game has changed is passed on; otherwise the solver goes on with its
    // own.
    if (b.velocity.x != kept.told.x || b.velocity.y != kept.told.y) s->SetLinearVelocity({b.velocity.x, b.velocity.y});
    if (bool fast = b.velocity.SquaredLength() > 25 * 25; fast != s->IsBullet()) s->SetBullet(fast);     // else it passes through free ones
    if (kept.force.x != 0 || kept.force.y != 0) s->ApplyForceToCenter({kept.force.x, kept.force.y}, true);
}
static bool SameForm(const Placed& a, const Placed& b)
{
    // Centres are differences from the owner's position and pick up rounding; exact comparison
    // would rebuild fixtures for nothing.
    auto near = [](Vector2 a, Vector2 b) { return std::fabs(a.x - b.x) < 1e-4f && std::fabs(a.y - b.y) < 1e-4f; };
    return near(a.centre, b.centre) && near(a.half, b.half) && near(a.right, b.right) && a.radius == b.radius;
}
void Mover::ShapeIn(const PhysicsCare::Shape& shape, int index)
{
    Solid& s = solids[size_t(index)];
    Placed at = shape.at;
    // A shape without a body starts on the ground. When it changes, it gets a static body at its
    // own centre. A wall built at (5, 1) and moved to (6, 1) is rebuilt once; later moves only
    // shift that body.
    b2Body* owner = shape.body ? PhysicsCare::Of(*shape.body).solver : !s.fixture ? ground : nullptr;
    b2Vec2 origin = owner ? owner->GetPosition() : b2Vec2{at.centre.x, at.centre.y};
    at.centre -= {origin.x, origin.y};
    if (s.fixture && (owner ? s.owner == owner : IsAlone(s)) && SameForm(s.at, at) && s.friction == shape.look.friction && s.bounce == shape.look.bounce) {
        if (!owner) s.owner->SetTransform(origin, 0);
        // Box2D knows depth only through ShouldCollide and has to ask again when it changes.
        if (at.near != s.at.near || at.far != s.at.far) s.fixture->Refilter();
        s.at.near = at.near;
        s.at.far = at.far;
        return;
    }
    if (s.fixture) Drop(s);
    s = {nullptr, owner ? owner : NewWall(origin), at, shape.look.friction, shape.look.bounce};
    b2FixtureDef d;
    d.friction = s.friction;
    d.restitution = s.bounce;
    d.density = 0;
    d.userData.pointer = uintptr_t(index);
    // Declared outside the branches because d.shape points to one of them until CreateFixture has
    // copied it.
    b2PolygonShape box;
    b2CircleShape ball;
    b2Vec2 centre{at.centre.x, at.centre.y};
    if (at.IsBall()) { ball.m_p = centre; ball.m_radius = at.radius; d.shape = &ball; }
    else {                                                 // a box without width or height still carries weight
        box.SetAsBox(std::max(at.half.x - b2_polygonRadius, 0.01f), std::max(at.half.y - b2_polygonRadius, 0.01f), centre, std::atan2(at.right.y, at.right.x));
        d.shape = &box;
    }
    s.fixture = s.owner->CreateFixture(&d);
    SetMass(s.owner);
}
void Mover::BodyOut(Body& b)
{
    auto& kept = PhysicsCare::Of(b);
    if (b.kinematic) { kept.told = {}; return; }
    auto p = kept.solver->GetPosition(), v = kept.solver->GetLinearVelocity();
    auto& o = b.object();
    auto was = o.Position();
    if (was.x != p.x || was.y != p.y) o.SetPosition({p.x, p.y, was.z});
    kept.placed = o.Position().XY();
    // Two slow steps in a row under gravity: it lies on something. One without gravity is never taken for resting.
    kept.slowSteps = b.gravity && v.Length() < 0.01f ? kept.slowSteps + 1 : 0;
    // A throw is slow for a moment at its top, so one slow step still reports v. At rest the
    // solver may keep a tiny speed; velocity and told both read 0, so BodyIn leaves it alone.
    b.velocity = kept.told = kept.slowSteps > 1 ? Vector2{} : Vector2{v.x, v.y};
}
void Mover::Step(float duration)
{
    auto& shapes = PhysicsCare::shapes;
    solids.resize(shapes.size());
    for (auto* b : PhysicsCare::bodies) BodyIn(*b);
    auto isIn = [&](size_t i) { return shapes[i].on && shapes[i].look.solid; };
    for (size_t i = shapes.size(); i-- > 0;) if (solids[i].fixture && !isIn(i)) Drop(solids[i]);         // the latest first: Box2D finds it at once
    // The second condition also catches shapes whose fixture went with a destroyed body.
    for (size_t i = 0; i < shapes.size(); ++i) if (isIn(i) && (std::exchange(shapes[i].newToSolver, false) || !solids[i].fixture)) ShapeIn(shapes[i], int(i));
    world.Step(duration, 8, 3);
    // Parents come first, so a child's own result is written after its parent has carried it
    // along.
    for (auto* b : PhysicsCare::bodies) BodyOut(*b);
}

std::unique_ptr<Mover> mover;
}

void PhysicsCare::Move(float duration)
{
    if (!mover) mover = std::make_unique<Mover>();
    mover->Step(duration);
}
void PhysicsCare::Forget(Body& b)
{
    if (b.kept.solver) mover->Drop(std::exchange(b.kept.solver, nullptr));
    // Shapes must not point to this body until FindBodies looks again.
    for (auto& s : shapes) if (s.body == &b) s.body = nullptr;
}
void PhysicsCare::Refilter(const Collider& c) { if (mover) mover->Refilter(c.shape); }
void PhysicsCare::ResetSolver() { mover = nullptr; }
