/*
 * Keeps the enabled colliders and bodies, runs the physics step, tells components when contacts
 * begin, last and end, and answers rays and point queries. PhysicsCare::Step fixes the order:
 * collect `live`, find pairs that may meet, let the bodies move, place their colliders anew, then
 * compare the pairs with `touching`, which carries contacts from step to step. Pairs are indices
 * into `live`, so it must keep its order from FindPairs to Contacts. Rays and point queries go
 * through `colliders` and compute each place afresh, so they also see changes made between steps.
 */
#include "engine/Physics.h"
#include "engine/Camera.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/ObjectCare.h"
#include "engine/PhysicsCare.h"
#include "engine/SceneObject.h"
#include "engine/Types.h"
#include <algorithm>

constexpr float Margin = 0.02f;                            // resting contact breathes within it

std::vector<PhysicsCare::Live> PhysicsCare::live;
std::vector<Body*> PhysicsCare::bodies;
std::unordered_set<uint64_t> PhysicsCare::ignored, PhysicsCare::pushed;

// ---- who takes part -------------------------------------------------------------------------
static std::vector<Collider*> colliders;                   // that are on, in order of creation
// Sorted by creation number, so a collider switched off and on again returns to its old place, and
// the order of contacts and ray ties does not depend on when things were enabled.
template<class T> static void Insert(std::vector<T*>& list, T* c)
{
    list.insert(std::upper_bound(list.begin(), list.end(), c, [](auto* a, auto* b) { return ObjectCare::Number(*a) < ObjectCare::Number(*b); }), c);
}
void Collider::Enabled() { Insert(colliders, this); }
void Collider::Disabled() { std::erase(colliders, this); }
void Collider::Destroyed() { PhysicsCare::Forget(*this); }
void Body::Enabled() { Insert(PhysicsCare::bodies, this); }
void Body::Disabled() { std::erase(PhysicsCare::bodies, this); }
void Body::Destroyed() { PhysicsCare::Forget(*this); }

Body* Collider::GetBody() const { return object().Above<Body>(); }
Bounds Collider::WorldBounds() const
{
    auto p = Place(*this);
    return {WithZ(p.low, p.near), WithZ(p.high, p.far)};
}
// A radius of 0 marks a box. The offset is measured along the box's own axes, so a turned box
// needs no special case; the edge counts as inside.
static bool InsideFlat(const Placed& p, Vector2 at)
{
    Vector2 d = at - p.centre;
    return p.radius != 0 ? d.SquaredLength() <= p.radius * p.radius : std::fabs(Dot(d, p.right)) <= p.half.x && std::fabs(Dot(d, p.up)) <= p.half.y;
}
bool Collider::Contains(Vector3 at) const
{
    auto p = Place(*this);
    if (at.z < p.near || at.z > p.far) return false;
    if (p.radius == 0) return InsideFlat(p, at.XY());
    // A ball is round in depth too: with radius 1, a point 0.8 in front of the middle must lie
    // within 0.6 of the centre.
    return (at - WithZ(p.centre, (p.near + p.far) / 2)).SquaredLength() <= p.radius * p.radius;
}
SceneObject& Contact::object() const { return other->object(); }

// The same for both orders: 3 and 7 give 3 << 32 | 7 either way. Each number has to fit into 32
// bits. Sorted keys follow the order of creation.
uint64_t PhysicsCare::Key(const Collider& a, const Collider& b)
{
    auto x = uint64_t(ObjectCare::Number(a)), y = uint64_t(ObjectCare::Number(b));
    return x < y ? x << 32 | y : y << 32 | x;
}

// ---- contacts ---------------------------------------------------------------------------------
struct Touching {
    Collider *a, *b;
    bool hit;                                              // else one is a trigger
    long step;                                             // in which it was last seen
    // Bit 1 stands for a, bit 2 for b, so 3 means both.
    int told;                                              // sides that learned of the beginning
    Vector3 point;
    // The speeds are those from before the step, since the solver has already changed the present
    // ones.
    Vector2 normal, speedA, speedB;
    Ref<Body> bodyA, bodyB;
};
static std::unordered_map<uint64_t, Touching> touching;
static std::vector<std::pair<size_t, size_t>> pairs;       // of PhysicsCare::live that may touch in this step
static long steps = 0;

static void Gather()
{
    auto& live = PhysicsCare::live;
    live.clear();
    for (auto* c : colliders) live.push_back({c, c->GetBody(), Place(*c), !c->trigger});
}
// A sweep along x; hulls are widened by this step's motion
static void FindPairs()
{
    struct Span { float low, high, bottom, top; size_t index; };
    static std::vector<Span> spans;
    spans.clear();
    pairs.clear();
    auto& live = PhysicsCare::live;
    constexpr float dt = PhysicsDuration();
    for (size_t i = 0; i < live.size(); ++i) {
        auto& l = live[i];
        Vector2 m;
        if (l.body && !l.body->kinematic) {
            auto f = PhysicsCare::Force(*l.body);
            // Twice the step's length goes in: once to turn force into speed (mass is 1), once to
            // turn speed into a distance. A speed of 5 with a step of 0.02 widens the hull by 0.1
            // on each side. Gravity is added for bodies without it too, which only makes the hull
            // larger.
            m = {(std::fabs(l.body->velocity.x) + std::fabs(f.x) * dt) * dt, (std::fabs(l.body->velocity.y) + (std::fabs(f.y) + Physics::Gravity) * dt) * dt};
        }
        spans.push_back({l.at.low.x - m.x - Margin, l.at.high.x + m.x + Margin, l.at.low.y - m.y - Margin, l.at.high.y + m.y + Margin, i});
    }
    // Equal beginnings fall back to the index, so that the order is the same in each run.
    std::sort(spans.begin(), spans.end(), [](auto& a, auto& b) { return a.low != b.low ? a.low < b.low : a.index < b.index; });
    // The inner loop may stop at the first span that begins beyond this one's end, as all later
    // ones begin no earlier. With 0 to 2, 1 to 3 and 2.5 to 4, the first meets only the second,
    // and the second also meets the third.
    for (size_t i = 0; i < spans.size(); ++i)
        for (size_t j = i + 1; j < spans.size() && spans[j].low <= spans[i].high; ++j) {
            if (spans[i].bottom > spans[j].top || spans[j].bottom > spans[i].top) continue;
            // The lower index comes first, so the older collider is always side a when a contact
            // begins.
            auto a = std::min(spans[i].index, spans[j].index), b = std::max(spans[i].index, spans[j].index);
            auto &x = live[a], &y = live[b];
            if (x.body == y.body || !DepthsMeet(x.at, y.at)) continue;      // of one body, or both without one
            if (!PhysicsCare::ignored.empty() && PhysicsCare::ignored.contains(PhysicsCare::Key(*x.collider, *y.collider))) continue;
            pairs.emplace_back(a, b);
        }
}
enum class News { Began, Lasts, Ended };
// Callers pass a copy of the entry, because the hooks called here may erase it from `touching`.
static void Tell(uint64_t key, const Touching& t, News news, Contact::Ending ending = Contact::Ending::Parted)
{
    // Each side sees itself as `own`, with the normal turned round and the relative speed taken
    // from its own point of view.
    const Contact sides[] = {{t.a, t.b, t.bodyB.get(), t.point, -t.normal, t.speedA, t.speedA - t.speedB, ending}, {t.b, t.a, t.bodyA.get(), t.point, t.normal, t.speedB, t.speedB - t.speedA, ending}};
    for (int side = 0; side < 2; ++side) {
        auto& c = sides[side];
        // The bit is set in the map, not in the copy. If a's hook ends the contact, `told` is 1: a
        // learns of the end, and b hears neither beginning nor end.
        if (news == News::Began) {
            auto f = touching.find(key);
            if (f == touching.end()) return;               // ended inside the other side's hook
            f->second.told |= 1 << side;
        } else if (!(t.told & 1 << side)) continue;
        auto& components = c.own->object().Components();
        // Counted by index with the size read anew, since a hook may add components to the object.
        for (size_t i = 0; i < components.size(); ++i) {
            auto* k = components[i];
            if (!ObjectCare::Runs(*k)) continue;
            if (news == News::Lasts && !ObjectCare::HasHook(*k, t.hit ? HasHitLasts : HasTriggerLasts)) continue;
            ObjectCare::Call(*k, [&] {
                if (news == News::Began) t.hit ? k->HitBegan(c) : k->TriggerBegan(c);
                else if (news == News::Lasts) t.hit ? k->HitLasts(c) : k->TriggerLasts(c);
                else t.hit ? k->HitEnded(c) : k->TriggerEnded(c);
            });
        }
    }
}
static bool IsFree(const PhysicsCare::Live& l) { return l.body && !l.body->kinematic; }
static void Contacts()
{
    static std::vector<uint64_t> begins, lasts, ends;
    begins.clear(); lasts.clear(); ends.clear();
    for (auto [i, j] : pairs) {
        auto &x = PhysicsCare::live[i], &y = PhysicsCare::live[j];
        auto gap = GapBetween(x.at, y.at);
        auto key = PhysicsCare::Key(*x.collider, *y.collider);
        bool hit = x.solid && y.solid;
        // Pairs come from widened hulls, so most of the real test happens here, after the move. A
        // pair that the solver pushed apart did touch, even if a gap is left.
        if (gap.distance > Margin && !(hit && PhysicsCare::pushed.contains(key))) continue;
        if (auto f = touching.find(key); f != touching.end()) {
            // Its step number stays old, which puts it among the ends below; with the entry gone,
            // the next step can begin it in its new form.
            if (f->second.hit != hit) continue;            // solid became trigger: ends now, begins in the next step
            f->second.step = steps;
            lasts.push_back(key);
            continue;
        }
        // Two things that the solver does not move cannot hit each other, but a trigger still
        // notices them.
        if (hit && !IsFree(x) && !IsFree(y)) continue;
        // The point of contact is the middle of the overlap of both bounds: 0 to 2 and 1.9 to 4
        // give 1.95.
        Vector2 low{std::max(x.at.low.x, y.at.low.x), std::max(x.at.low.y, y.at.low.y)}, high{std::min(x.at.high.x, y.at.high.x), std::min(x.at.high.y, y.at.high.y)};
        float depth = (std::max(x.at.near, y.at.near) + std::min(x.at.far, y.at.far)) / 2;
        touching[key] = {x.collider, y.collider, hit, steps, 0, WithZ((low + high) * 0.5f, depth), gap.direction,
            x.body ? PhysicsCare::Before(*x.body) : Vector2{}, y.body ? PhysicsCare::Before(*y.body) : Vector2{}, x.body, y.body};
        begins.push_back(key);
    }
    // Whatever was not stamped with this step's number has parted, is ignored now, or has lost its
    // collider from `live`.
    for (auto& [key, t] : touching) if (t.step != steps) ends.push_back(key);
    // `touching` has no order of its own; sorted keys make the calls come in the same order each
    // time.
    for (auto* list : {&begins, &lasts, &ends}) std::sort(list->begin(), list->end());
    // Ends are told before begins and lasts. Each key is looked up again, because an earlier hook
    // may have removed the contact. The entry is erased before the call, so that a hook which
    // destroys a side does not have the end told twice.
    for (auto key : ends) if (auto f = touching.find(key); f != touching.end()) {
        Touching t = f->second;
        touching.erase(f);
        Tell(key, t, News::Ended, t.a->IsActive() && t.b->IsActive() ? Contact::Ending::Parted : Contact::Ending::Gone);
    }
    for (auto key : begins) if (auto f = touching.find(key); f != touching.end()) { Touching t = f->second; Tell(key, t, News::Began); }
    for (auto key : lasts) if (auto f = touching.find(key); f != touching.end()) { Touching t = f->second; Tell(key, t, News::Lasts); }
}
// One side dies: the other learns it while both can still be read
static void EndContactsOf(Component& c)
{
    // Runs for any component that ends, as ObjectCare::beforeEnd; only colliders have contacts.
    auto* collider = dynamic_cast<Collider*>(&c);
    if (!collider) return;
    // Keys are collected first, since the hooks called by Tell may change the map.
    std::vector<uint64_t> keys;
    for (auto& [key, t] : touching) if (t.a == collider || t.b == collider) keys.push_back(key);
    std::sort(keys.begin(), keys.end());
    for (auto key : keys) if (auto f = touching.find(key); f != touching.end()) {
        Touching t = f->second;
        touching.erase(f);
        // When the whole scene goes, the contact is dropped without a word to either side.
        if (!ObjectCare::sceneGoes) Tell(key, t, News::Ended, Contact::Ending::Gone);
    }
}

void PhysicsCare::Step()
{
    ++steps;
    Gather();
    for (auto* b : bodies) {
        // A kinematic body moves only by having its position set. Others are held to a speed of
        // 100 with the direction kept: (300, 400) has length 500 and becomes (60, 80).
        if (b->kinematic) b->velocity = b->force = {};
        else if (float speed = b->velocity.Length(); speed > 100) b->velocity *= 100 / speed;
        // Noted after the limit and before the move, so that contacts can report the speed of the
        // impact.
        b->before = b->velocity;
    }
    // Emptied before Move, which fills it, and read by Contacts afterwards.
    pushed.clear();
    FindPairs();
    Move(PhysicsDuration());
    // A force lasts for one step. It must stand until here, because both FindPairs and Move read
    // it.
    for (auto* b : bodies) b->force = {};
    // Move changes only objects with a body; the other places are still right.
    for (auto& l : live) if (l.body) l.at = Place(*l.collider);
    Contacts();
}

// ---- rays ------------------------------------------------------------------------------------
namespace Physics {
void Ignore(Collider& a, Collider& b, bool ignore)
{
    // FindPairs skips an ignored pair, so a contact that already exists ends in the next step.
    // Refilter makes Box2D ask again about fixtures it already holds together.
    if (ignore) PhysicsCare::ignored.insert(PhysicsCare::Key(a, b)); else PhysicsCare::ignored.erase(PhysicsCare::Key(a, b));
    PhysicsCare::Refilter(a);
}
template<class F> static void Each(uint32_t layers, const Collider* only, F f)
{
    for (auto* c : colliders) if (layers >> c->object().Layer() & 1 && (!only || c == only)) f(*c, Place(*c));
}
// The sign of `length` chooses the direction. From z 0 with length -10, a box from -5 to -3 is met
// at its far face: distance 3, normal (0, 0, 1).
std::optional<RayHit> RayZ(Vector3 from, float length, uint32_t layers, const Collider* only)
{
    std::optional<RayHit> best;
    float way = length < 0 ? -1 : 1, nearest = std::fabs(length);
    Each(layers, only, [&](Collider& c, const Placed& p) {
        if (!InsideFlat(p, from.XY())) return;
        float near = p.near, far = p.far;
        if (p.radius != 0) {
            // Off its centre a ball is thinner: with radius 1 and a ray 0.6 to the side, it
            // reaches 0.8 before and behind the middle.
            float middle = (near + far) / 2, bow = std::sqrt(std::max(0.f, p.radius * p.radius - (from.XY() - p.centre).SquaredLength()));
            near = middle - bow; far = middle + bow;
        }
        float front = way > 0 ? near : far, distance = (front - from.z) * way;
        // Colliders come in order of creation, so at equal distance the older one wins.
        if (distance < 0 || distance > nearest || (best && distance == nearest)) return;    // behind, or the start lies inside
        nearest = distance;
        best = RayHit{&c, {from.x, from.y, front}, {0, 0, -way}, distance};
    });
    return best;
}
std::optional<RayHit> RayXY(Vector3 from, Vector2 direction, float length, uint32_t layers, const Collider* only)
{
    std::optional<RayHit> best;
    // Only with a unit direction is t a distance that can be compared with `length`.
    direction = direction.Normalized();
    float nearest = length;
    Each(layers, only, [&](Collider& c, const Placed& p) {
        if (from.z < p.near || from.z > p.far) return;
        Vector2 d = from.XY() - p.centre, n;
        float t;
        if (p.radius != 0) {
            // r2 belongs to the circle that the ball shows at this depth. It is negative when the
            // ray passes in front or behind; q is then negative too. For a centre 5 ahead and r2
            // of 1, b is -5, q is 1 and t is 4.
            float dz = from.z - (p.near + p.far) / 2, r2 = p.radius * p.radius - dz * dz, b = Dot(d, direction), q = b * b - d.SquaredLength() + r2;
            if (d.SquaredLength() <= r2 || q < 0) return;
            t = -b - std::sqrt(q);
            n = (d + direction * t).Normalized();
        } else {
            // The ray is inside the box once it has entered the strips of both axes: the latest
            // entry counts against the earliest exit. For a strip of half width 1 lying 5 ahead
            // these are 4 and 6.
            float in = -1e9f, out = 1e9f;
            for (int axis = 0; axis < 2; ++axis) {
                Vector2 u = axis ? p.up : p.right;
                float l = Dot(d, u), v = Dot(direction, u), h = axis ? p.half.y : p.half.x;
                // Parallel to the strip: either it lies within all the way, or it misses the box.
                if (std::fabs(v) < 1e-9f) { if (std::fabs(l) > h) return; continue; }
                float a = (-h - l) / v, b = (h - l) / v;
                Vector2 face = -u;
                if (a > b) { std::swap(a, b); face = u; }
                if (a > in) { in = a; n = face; }
                out = std::min(out, b);
            }
            // The first test is a miss, the second a start inside the box or beyond it.
            if (in > out || in < 0) return;
            t = in;
        }
        if (t < 0 || t > nearest || (best && t == nearest)) return;
        nearest = t;
        best = RayHit{&c, WithZ(from.XY() + direction * t, from.z), WithZ(n, 0), t};
    });
    return best;
}
std::vector<Collider*> At(Vector3 point, uint32_t layers)
{
    std::vector<Collider*> all;
    for (auto* c : colliders) if (layers >> c->object().Layer() & 1 && c->Contains(point)) all.push_back(c);
    return all;
}
std::optional<RayHit> Pick(Vector2 screenPoint, uint32_t layers)
{
    auto* camera = Camera::Main();
    // The positive length looks from the camera towards greater z. Without a camera nothing is
    // picked.
    return camera ? RayZ(camera->ScreenToWorld(screenPoint), 10000, layers) : std::nullopt;
}
uint32_t TouchableLayers()
{
    // Worked out once, on the first call: every layer except the three named.
    static const uint32_t layers = ~LayerMask({"Puzzle", "Ground", "Ignore Raycast"});
    return layers;
}
std::optional<RayHit> Pick(Vector2 screenPoint) { return Pick(screenPoint, TouchableLayers()); }

void Open()
{
    // Lets the contacts of an ending collider be told before it is gone.
    ObjectCare::beforeEnd = EndContactsOf;
    Engine::AddPart(Engine::Place::Physics, PhysicsCare::Step);
    Engine::AddPart(Engine::Place::Reset, Reset);
}
void Reset()
{
    // Open contacts vanish without an Ended call, and ignored pairs do not outlive a reset.
    // `colliders` and the bodies stay, as the Enabled and Disabled hooks look after them.
    touching.clear();
    PhysicsCare::live.clear();
    PhysicsCare::ignored.clear();
    PhysicsCare::ForgetAll();
    steps = 0;
}
}

DESCRIBE(Surface, Asset) { FIELDS(friction, bounce) }
DESCRIBE(Body, Component) { FIELDS(velocity, gravity, kinematic) }
DESCRIBE(Collider, Component) { FIELDS(trigger, centre, surface) }
DESCRIBE(BoxCollider, Collider) { FIELDS(size) }
DESCRIBE(BallCollider, Collider) { FIELDS(radius) }
