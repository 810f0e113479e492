/*
 * Finds which colliders touch after a physics step and calls their hit and trigger hooks.
 * TellContacts lets the search tree report new neighbours, merges them into the sorted list of
 * pairs, measures gaps and sorts what touches into begun, lasting and ended; only then do hooks
 * run. The solver adds its reports through Struck, and EndContacts ends contacts at once when a
 * collider goes. Pairs name colliders by their index in PhysicsCare::shapes, so they can't outlive
 * that list.
 */
#include "engine/base/Clock.h"
#include "engine/objects/ObjectCare.h"
#include "engine/bodies/PhysicsCare.h"
#include "engine/objects/SceneObject.h"
#include <algorithm>
#include <box2d/b2_broad_phase.h>
#include <unordered_set>

constexpr float Margin = 0.02f;                            // resting contact breathes within it

namespace {
// Two colliders that are near each other, of different bodies. Nothing is added or removed while hooks run.
struct Pair {
    enum Touch : uint8_t { Apart, Hit, Trigger };
    uint64_t order;                                        // by creation, of the older one first
    int a, b;
    Touch touch = Apart;
    uint8_t told = 0;                                      // sides that learned of the beginning
    // struck holds a report of the solver until the next TellContacts; over marks a pair that
    // leaves the list after the hooks.
    bool ignored = false, struck = false, over = false;
    Vector3 point{};
    Vector2 normal{}, speedA{}, speedB{};                        // when it began
};
struct Search {
    b2BroadPhase tree;
    std::vector<Pair> found;
    void AddPair(void* a, void* b) { Add(int(reinterpret_cast<intptr_t>(a)), int(reinterpret_cast<intptr_t>(b)), false); }
    void Add(int a, int b, bool struck);
};
std::unique_ptr<Search> search;
std::vector<Pair> pairs;                                   // in order
std::unordered_set<uint64_t> ignored;

PhysicsCare::Shape& At(int shape) { return PhysicsCare::shapes[size_t(shape)]; }
// The lower number fills the upper 32 bits, so both ways round give one key: 7 and 3 become 3 <<
// 32 | 7. Numbers have to stay below 2^32, or the halves mix.
uint64_t OrderOf(long a, long b) { return uint64_t(std::min(a, b)) << 32 | uint64_t(std::max(a, b)); }
// Gives the first pair not below this order, perhaps another one or the end, so callers compare
// again. Needs pairs sorted.
auto Where(uint64_t order) { return std::ranges::lower_bound(pairs, order, {}, &Pair::order); }

// ---- who is near whom -----------------------------------------------------------------------------
void Search::Add(int a, int b, bool struck)
{
    auto &x = At(a), &y = At(b);
    if (x.body == y.body) return;                          // also where neither has one
    uint64_t order = OrderOf(x.number, y.number);
    if (auto known = Where(order); known != pairs.end() && known->order == order) { known->struck |= struck; return; }
    if (x.number > y.number) std::swap(a, b);
    found.push_back({.order = order, .a = a, .b = b, .ignored = ignored.contains(order), .struck = struck});
}
void Track(PhysicsCare::Shape& s, int index)
{
    if (!s.on) {
        if (s.proxy >= 0) search->tree.DestroyProxy(std::exchange(s.proxy, -1));
        return;
    }
    // Add turned away neighbours of the same body. After a change of body the tree has to report
    // them again, even if nothing moved.
    if (std::exchange(s.newBody, false) && s.proxy >= 0) search->tree.TouchProxy(s.proxy);
    if (!std::exchange(s.newToSearch, false) && s.proxy >= 0) return;
    // With both boxes grown by 0.02, they still overlap at a gap of 0.04, so shapes within the
    // margin become candidates.
    b2AABB hull{{s.at.low.x - Margin, s.at.low.y - Margin}, {s.at.high.x + Margin, s.at.high.y + Margin}};
    if (s.proxy < 0) { s.proxy = search->tree.CreateProxy(hull, reinterpret_cast<void*>(intptr_t(index))); return; }
    Vector2 step = s.body ? s.body->velocity * PhysicsDuration() : Vector2{};
    search->tree.MoveProxy(s.proxy, hull, {step.x, step.y});
}
void FindPairs()
{
    for (size_t i = 0; i < PhysicsCare::shapes.size(); ++i) Track(PhysicsCare::shapes[i], int(i));
    search->tree.UpdatePairs(search.get());
    auto& found = search->found;
    if (found.empty()) return;
    // Tree and solver may both report a pair. Struck ones come first among equals, so unique keeps
    // the entry that knows of the impact.
    std::ranges::sort(found, [](auto& a, auto& b) { return a.order != b.order ? a.order < b.order : a.struck > b.struck; });
    found.erase(std::ranges::unique(found, {}, &Pair::order).begin(), found.end());
    auto middle = pairs.insert(pairs.end(), found.begin(), found.end());
    std::ranges::inplace_merge(pairs, middle, {}, &Pair::order);
    found.clear();
}

// ---- telling ----------------------------------------------------------------------------------------
enum class News { Began, Lasts, Ended };
void Call(Component& c, const Contact& contact, bool hit, News news)
{
    switch (news) {
    case News::Began: return hit ? c.HitBegan(contact) : c.TriggerBegan(contact);
    case News::Lasts: return hit ? c.HitLasts(contact) : c.TriggerLasts(contact);
    case News::Ended: return hit ? c.HitEnded(contact) : c.TriggerEnded(contact);
    }
}
void TellSide(const Contact& contact, bool hit, News news)
{
    auto hook = news != News::Lasts ? ~0u : hit ? HasHitLasts : HasTriggerLasts;
    auto& components = contact.own->object().Components();
    for (size_t i = 0; i < components.size(); ++i)
        if (auto* c = components[i]; ObjectCare::HasHook(*c, HookBits(hook)) && ObjectCare::Runs(*c)) ObjectCare::Call(*c, [&] { Call(*c, contact, hit, news); });
}
// Hardly anybody wants to hear in every step that two still touch
bool IsHeard(const Pair& p)
{
    if (p.touch == Pair::Apart) return false;
    auto hook = p.touch == Pair::Hit ? HasHitLasts : HasTriggerLasts;
    auto hears = [&](int shape) { return std::ranges::any_of(At(shape).collider->object().Components(), [&](auto* c) { return ObjectCare::HasHook(*c, hook); }); };
    return hears(p.a) || hears(p.b);
}
void SetTouch(Pair& p, Pair::Touch touch)
{
    int change = int(touch != Pair::Apart) - int(p.touch != Pair::Apart);
    At(p.a).touching += change;
    At(p.b).touching += change;
    p.touch = touch;
}
Body* BodyOf(const PhysicsCare::Shape& s) { return s.on ? s.body : s.collider->GetBody(); }
// Hooks may destroy either side, or end this very pair
void Tell(size_t index, News news, Contact::Ending ending = Contact::Ending::Parted)
{
    // A copy, since the entry turns Apart before the hooks of an ending run. A hook that leads
    // back into EndContacts then finds nothing left to tell.
    Pair p = pairs[index];
    if (p.touch == Pair::Apart) return;
    if (news == News::Ended) SetTouch(pairs[index], Pair::Apart);
    auto &x = At(p.a), &y = At(p.b);
    // The stored normal runs from a to b and is negated for a. With speeds (3, 0) and (-1, 0), a
    // learns the relative velocity (4, 0) and b (-4, 0).
    const Contact sides[] = {{x.collider, y.collider, BodyOf(y), p.point, -p.normal, p.speedA, p.speedA - p.speedB, ending},
        {y.collider, x.collider, BodyOf(x), p.point, p.normal, p.speedB, p.speedB - p.speedA, ending}};
    for (int side = 0; side < 2; ++side) {
        if (news == News::Began) {
            // If the first side's hook ended the pair, the second never hears of it: told was 1,
            // so the ending went to the first side alone.
            if (pairs[index].touch == Pair::Apart) return;
            pairs[index].told |= uint8_t(1 << side);
        } else if (!(p.told & 1 << side)) continue;
        TellSide(sides[side], p.touch == Pair::Hit, news);
    }
}
bool IsFree(const PhysicsCare::Shape& s) { return s.body && !s.body->kinematic; }
void Begin(Pair& p, Vector2 normal)
{
    auto &x = At(p.a), &y = At(p.b);
    // The middle of what both bounds share is the contact point: spans 0 to 2 and 1.5 to 4 give
    // 1.75. Across a gap low exceeds high, and the middle lies within the gap.
    Vector2 low{std::max(x.at.low.x, y.at.low.x), std::max(x.at.low.y, y.at.low.y)}, high{std::min(x.at.high.x, y.at.high.x), std::min(x.at.high.y, y.at.high.y)};
    float depth = (std::max(x.at.near, y.at.near) + std::min(x.at.far, y.at.far)) / 2;
    p.point = WithZ((low + high) * 0.5f, depth);
    p.normal = normal;
    p.speedA = x.body ? PhysicsCare::Of(*x.body).before : Vector2{};
    p.speedB = y.body ? PhysicsCare::Of(*y.body).before : Vector2{};
    p.told = 0;
}
}

void PhysicsCare::TellContacts()
{
    if (!search) search = std::make_unique<Search>();
    FindPairs();
    static std::vector<size_t> begins, lasts, ends;
    begins.clear(); lasts.clear(); ends.clear();
    for (size_t i = 0; i < pairs.size(); ++i) {
        auto& p = pairs[i];
        auto &x = At(p.a), &y = At(p.b);
        bool struck = std::exchange(p.struck, false), hit = x.look.solid && y.look.solid;
        if (!x.collider || !y.collider) {                  // destroyed; if it still touches, it went with its scene
            SetTouch(p, Pair::Apart);
            ignored.erase(p.order);
        }
        p.over = !x.on || !y.on || x.body == y.body;
        Gap gap{1, {}};
        if (!p.over && !p.ignored && DepthsMeet(x.at, y.at)) gap = GapBetween(x.at, y.at);
        bool touches = gap.distance <= Margin || (struck && hit);
        // The tree reports a pair only after one of its boxes was filed anew. A parted pair whose
        // tree boxes still overlap must stay listed, or its next touch could go unnoticed.
        if (!p.over && !touches) p.over = !search->tree.TestOverlap(x.proxy, y.proxy);
        auto kind = hit ? Pair::Hit : Pair::Trigger;
        // Solid pairs begin only if one side has a free body; triggers need none. A contact
        // already begun isn't asked again, so it outlasts a switch to kinematic.
        if (p.touch != Pair::Apart) (touches && p.touch == kind ? lasts : ends).push_back(i);     // solid became trigger: begins anew in the next step
        else if (touches && (!hit || IsFree(x) || IsFree(y))) {
            Begin(p, gap.direction);
            SetTouch(p, kind);
            begins.push_back(i);
        }
    }
    // Hooks of an earlier pair may have ended a later one; Tell finds it Apart and returns.
    // Indexes hold because pairs are erased only after the last hook.
    for (size_t i : ends) Tell(i, News::Ended, At(pairs[i].a).on && At(pairs[i].b).on ? Contact::Ending::Parted : Contact::Ending::Gone);
    for (size_t i : begins) Tell(i, News::Began);
    for (size_t i : lasts) if (IsHeard(pairs[i])) Tell(i, News::Lasts);
    std::erase_if(pairs, [](auto& p) { return p.over; });
}
void PhysicsCare::EndContacts(Collider& c)
{
    if (c.shape < 0 || ObjectCare::sceneGoes || Of(c)->touching == 0) return;
    for (size_t i = 0; i < pairs.size(); ++i) if (pairs[i].a == c.shape || pairs[i].b == c.shape) Tell(i, News::Ended, Contact::Ending::Gone);
}
void PhysicsCare::Struck(int a, int b) { if (search) search->Add(a, b, true); }
void PhysicsCare::Ignore(const Collider& a, const Collider& b, bool ignore)
{
    uint64_t order = OrderOf(ObjectCare::Number(a), ObjectCare::Number(b));
    if (ignore) ignored.insert(order); else ignored.erase(order);
    if (auto p = Where(order); p != pairs.end() && p->order == order) p->ignored = ignore;
}
bool PhysicsCare::Ignores(const Shape& a, const Shape& b) { return !ignored.empty() && ignored.contains(OrderOf(a.number, b.number)); }
void PhysicsCare::ResetContacts()
{
    pairs.clear();
    ignored.clear();
    search = nullptr;
}
