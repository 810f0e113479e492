/*
 * Keeps a record of each collider and runs the physics step over these records. Step settles which
 * body each shape belongs to, refreshes places, lets the solver move the bodies, refreshes the
 * moved shapes and then tells contacts. Solver and contact search know a collider by its index in
 * shapes, so Join and Leave hand out and take back places without shifting others. Open enters
 * Step and Reset into the engine's loop.
 */
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/objects/ObjectCare.h"
#include "engine/bodies/PhysicsCare.h"
#include "engine/objects/SceneObject.h"
#include "engine/content/Types.h"
#include <algorithm>

std::vector<PhysicsCare::Shape> PhysicsCare::shapes;
std::vector<Body*> PhysicsCare::bodies;
static std::vector<int> freeShapes, leaving;               // those of destroyed colliders are free again after the next step
static long bodyChanges = 0, groupingSeen = -1;

// ---- colliders ----------------------------------------------------------------------------------
void Collider::Enabled() { PhysicsCare::Join(*this); }
void Collider::Disabled() { PhysicsCare::Of(*this)->on = false; }
void Collider::Destroyed() { PhysicsCare::Leave(*this); }

Body* Collider::GetBody() const
{
    // A body that is switched off is passed over, and one further up takes its place.
    for (auto* o = &object(); o; o = o->Parent()) if (auto* b = o->Get<Body>(); b && b->IsOn()) return b;
    return nullptr;
}
static Placed PlaceOf(const Collider& c)
{
    // The kept record serves only while the collider is on; otherwise the place is worked out
    // without storing it.
    if (auto* s = PhysicsCare::Of(c); s && s->on) return PhysicsCare::Fresh(*s).at;
    if (auto* ball = dynamic_cast<const BallCollider*>(&c)) return PlaceBall(c.object(), c.centre, ball->radius);
    auto* box = dynamic_cast<const BoxCollider*>(&c);
    return PlaceBox(c.object(), c.centre, box ? box->size : Vector3{});
}
Bounds Collider::WorldBounds() const
{
    auto p = PlaceOf(*this);
    return {WithZ(p.low, p.near), WithZ(p.high, p.far)};
}
bool Collider::Contains(Vector3 at) const { return PlaceOf(*this).Contains(at); }
SceneObject& Contact::object() const { return other->object(); }

void PhysicsCare::Join(Collider& c)
{
    if (c.shape < 0) {
        if (freeShapes.empty()) { freeShapes.push_back(int(shapes.size())); shapes.emplace_back(); }
        c.shape = freeShapes.back();
        freeShapes.pop_back();
        shapes[size_t(c.shape)] = {.collider = &c, .box = dynamic_cast<BoxCollider*>(&c), .ball = dynamic_cast<BallCollider*>(&c), .number = ObjectCare::Number(c)};
    }
    auto& s = *Of(c);
    s.on = true;
    s.body = c.GetBody();
    s.look.moves = ObjectCare::Moves(c.object()) - 1;      // looked at before its next use
}
void PhysicsCare::Leave(Collider& c)
{
    if (c.shape < 0) return;
    // Has to come before the collider is cleared, since the hooks' contacts are built from it.
    EndContacts(c);
    Of(c)->collider = nullptr;
    leaving.push_back(std::exchange(c.shape, -1));
}
const PhysicsCare::Shape& PhysicsCare::Fresh(Shape& s)
{
    auto& c = *s.collider;
    Shape::Look look{ObjectCare::Moves(c.object()), c.centre, s.box ? s.box->size : s.ball ? Vector3{s.ball->radius, 0, 0} : Vector3{}, !c.trigger,
        c.surface ? c.surface->friction : 0.6f, c.surface ? c.surface->bounce : 0};
    // The look holds all that place and solver depend on. If it is unchanged, neither the solver
    // nor the search has to hear of the shape.
    if (look == s.look) return s;
    s.look = look;
    s.at = s.ball ? PlaceBall(c.object(), c.centre, s.ball->radius) : PlaceBox(c.object(), c.centre, look.size);
    s.newToSolver = s.newToSearch = true;
    return s;
}

// ---- bodies -------------------------------------------------------------------------------------
void Body::Enabled()
{
    PhysicsCare::bodies.push_back(this);
    ++bodyChanges;
}
void Body::Disabled()
{
    std::erase(PhysicsCare::bodies, this);
    PhysicsCare::Forget(*this);
    ++bodyChanges;
}
void Body::Destroyed() { PhysicsCare::Forget(*this); }
static int Depth(const Body* b)
{
    int depth = 0;
    for (auto* o = b->object().Parent(); o; o = o->Parent()) ++depth;
    return depth;
}
void PhysicsCare::FindBodies()
{
    if (long now = bodyChanges + ObjectCare::regroupings; std::exchange(groupingSeen, now) == now) return;
    for (auto& s : shapes) {
        auto* body = s.on ? s.collider->GetBody() : nullptr;
        // The fixture must move to another solver body, and the search must look at its neighbours
        // again.
        if (std::exchange(s.body, body) != body) s.newToSolver = s.newBody = true;
    }
    // Bodies of equal depth follow their age, so the order doesn't depend on when they were
    // switched on.
    std::ranges::sort(bodies, {}, [](auto* b) { return std::pair(Depth(b), ObjectCare::Number(*b)); });
}

void PhysicsCare::Step()
{
    FindBodies();
    for (auto& s : shapes) if (s.on) Fresh(s);
    // Speed is capped at 100 with its direction kept: (120, 160) has length 200 and becomes (60,
    // 80). before is taken after that and ahead of the solver, for the contacts.
    for (auto* b : bodies) {
        if (b->kinematic) b->velocity = b->kept.force = {};
        else if (float speed = b->velocity.Length(); speed > 100) b->velocity *= 100 / speed;
        b->kept.before = b->velocity;
    }
    Move(PhysicsDuration());
    // Cleared before the hooks run, so a force added in one of them acts in the next step.
    for (auto* b : bodies) b->kept.force = {};
    for (auto& s : shapes) if (s.on && s.body) {
        Fresh(s);
        s.newToSolver = false;                             // it moved as a whole
    }
    // Pairs may still name these places until TellContacts has dropped them. Colliders destroyed
    // by its hooks gather in the emptied list and wait for another step, since their pairs were
    // already looked through.
    auto left = std::exchange(leaving, {});
    TellContacts();
    freeShapes.insert(freeShapes.end(), left.begin(), left.end());
}

namespace Physics {
void Ignore(Collider& a, Collider& b, bool ignore)
{
    PhysicsCare::Ignore(a, b, ignore);
    // One side is enough, as Box2D then asks again about each contact of that fixture.
    PhysicsCare::Refilter(a);
}

void Open()
{
    ObjectCare::beforeEnd = [](Component& c) { if (auto* collider = dynamic_cast<Collider*>(&c)) PhysicsCare::EndContacts(*collider); };
    Engine::AddPart(Engine::Place::Physics, PhysicsCare::Step);
    Engine::AddPart(Engine::Place::Reset, Reset);
}
void Reset()
{
    // Pairs and solver hold indexes into shapes, so they go before the list is cleared.
    PhysicsCare::ResetContacts();
    PhysicsCare::ResetSolver();
    PhysicsCare::shapes.clear();
    freeShapes.clear();
    leaving.clear();
}
}

DESCRIBE(Surface, Asset) { FIELDS(friction, bounce) }
DESCRIBE(Body, Component)
{
    FIELDS(gravity, kinematic)
    // Not a field of files: copies begin at rest
    type.Add("velocity", KindOf<Vector2>(), [](const void* b, void* v) { *static_cast<Vector2*>(v) = static_cast<const Body*>(b)->velocity; },
        [](void* b, const void* v) { static_cast<Body*>(b)->velocity = *static_cast<const Vector2*>(v); }, 0);
}
DESCRIBE(Collider, Component) { FIELDS(trigger, centre, surface) }
DESCRIBE(BoxCollider, Collider) { FIELDS(size) }
DESCRIBE(BallCollider, Collider) { FIELDS(radius) }
