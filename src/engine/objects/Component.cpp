/*
 * Runs the life of components: wakes them, starts them, calls their frequent hooks and ends them.
 * Register files a component in the lists and class indexes, Wake brings it in line with its
 * object's state and queues it in waiting, RunStarts empties that queue, and Pass calls hooks only
 * where Runs allows it. An ending has two stages: hooks run and references then turn null at once,
 * while list entries and memory stay until EndFrame. Loops over the lists rely on that delay,
 * because a hook may destroy components while they run.
 */
#include "engine/objects/Component.h"
#include "engine/base/Container.h"
#include "engine/objects/ObjectCare.h"
#include "engine/objects/Scenes.h"
#include "engine/content/Types.h"
#include <algorithm>
#include <typeinfo>
#include <unordered_map>

// Those alive, in order of creation; the dead leave when the frame ends
static std::vector<Component*> present, waiting, physicsSteps, frames, lateFrames;
static std::vector<Object*> graves;                        // memory given back when the frame ends
static std::vector<RefBase> marked;                        // to be destroyed when the frame ends
struct Later { RefBase what; float at; };
static std::vector<Later> later;

std::function<void(Component&)> ObjectCare::beforeEnd;
bool ObjectCare::sceneGoes = false;

Component::Component() = default;
// Gives back the hold on the object that Attach took.
Component::~Component() { if (owner) DropMemory(*owner); }
void Component::SetOn(bool value)
{
    if (on == value) return;
    on = value;
    if (owner && !ObjectCare::IsDormant(*owner)) ObjectCare::Wake({this});
}
CancellationToken Component::Token() const
{
    // Made at the first request. One asked for when the end has already begun is cancelled from
    // the start, since End may have passed its own Cancel by then.
    if (!ending) {
        ending = std::make_unique<CancellationSource>();
        if (dying || !life->alive) ending->Cancel();
    }
    return ending->Token();
}
Container& Component::Services() const
{
    for (auto* o = owner; o; o = o->parent) if (o->services) return *o->services;
    auto* scene = owner->InScene();
    return scene && scene->services ? *scene->services : *Scenes::AppServices();
}
void ObjectCare::Failed(const Component& c, std::exception_ptr failure) { Log::Failure(failure, &c); }

// ---- finding by class ---------------------------------------------------------------------
struct ClassIndex {
    bool (*is)(Component&) = nullptr;
    std::unordered_map<const std::type_info*, bool> known; // classes already tried, by address: names take long to hash
    std::vector<Component*> all;
    void Try(Component& c)
    {
        auto [f, isNew] = known.try_emplace(&typeid(c), false);
        if (isNew) f->second = is(c);
        if (f->second) all.push_back(&c);
    }
};
static std::unordered_map<const std::type_info*, ClassIndex> byClass;
const std::vector<Component*>& ComponentsThatAre(const std::type_info& type, bool (*is)(Component&))
{
    // The first question about a class searches those present; from then on Register and Forget
    // keep the list up to date. Callers get the living list itself, so it can change under a loop
    // whose body makes or destroys components.
    auto& index = byClass[&type];
    if (!index.is) {
        index.is = is;
        for (auto* c : present) if (ObjectCare::Lives(*c)) index.Try(*c);
    }
    return index.all;
}
static void Forget(Component& c) { for (auto& [type, index] : byClass) if (auto f = index.known.find(&typeid(c)); f != index.known.end() && f->second) std::erase(index.all, &c); }

// ---- hooks ------------------------------------------------------------------------------------
void ObjectCare::Register(Component& c)
{
    if (auto* t = Type::Of(typeid(c))) c.startOrder = t->startOrder;
    present.push_back(&c);
    if (c.hooks & HasPhysicsStep) physicsSteps.push_back(&c);
    if (c.hooks & HasFrame) frames.push_back(&c);
    if (c.hooks & HasLateFrame) lateFrames.push_back(&c);
    for (auto& [type, index] : byClass) index.Try(c);
}
void ObjectCare::Wake(const std::vector<Component*>& all)
{
    // Two passes, so that all are created before the first is enabled. The flags are set before
    // the hook is called: a hook that leads back into Wake then finds the work done and does not
    // repeat it.
    for (auto* c : all)
        if (!c->created && Lives(*c) && c->owner->activeInTree) {
            c->created = true;
            Call(*c, [&] { c->Created(); });
        }
    for (auto* c : all) {
        bool now = c->created && Lives(*c) && c->on && c->owner->activeInTree;
        if (now == c->enabled) continue;
        c->enabled = now;
        if (now && !c->started && !std::exchange(c->waitsForStart, true)) waiting.push_back(c);
        Call(*c, [&] { now ? c->Enabled() : c->Disabled(); });
        if (!now) c->EndRoutines();
    }
}
void ObjectCare::RunStarts()
{
    while (!waiting.empty()) {
        auto all = std::exchange(waiting, {});
        // Reset before the hooks, so that one switched off before its turn can queue again when it
        // is next enabled. What a Start wakes lands in the new waiting list and is served in the
        // next round, after this whole batch.
        for (auto* c : all) c->waitsForStart = false;
        std::ranges::sort(all, [](auto* a, auto* b) { return a->startOrder != b->startOrder ? a->startOrder < b->startOrder : a->number < b->number; });
        for (auto* c : all) {
            // The exchange stands last, so one that is off now is not marked as started.
            if (!Lives(*c) || !c->enabled || std::exchange(c->started, true)) continue;
            if (c->hooks & HasStart) Call(*c, [&] { c->Start(); });
        }
    }
}
// Over those present at its beginning
static void Pass(std::vector<Component*>& list, void (Component::*hook)())
{
    // By index and with the length fixed: a hook may add components, which can move the vector's
    // memory, and the new ones wait for the next pass.
    for (size_t i = 0, n = list.size(); i < n; ++i)
        if (auto* c = list[i]; ObjectCare::Runs(*c)) ObjectCare::Call(*c, [&] { (c->*hook)(); });
}
void ObjectCare::PhysicsSteps() { Pass(physicsSteps, &Component::PhysicsStep); }
void ObjectCare::Frames() { Pass(frames, &Component::Frame); }
void ObjectCare::LateFrames() { Pass(lateFrames, &Component::LateFrame); }
void ObjectCare::TellAll(std::function<void(Component&)> hook)
{
    for (size_t i = 0, n = present.size(); i < n; ++i)
        if (auto* c = present[i]; Lives(*c) && c->enabled) Call(*c, [&] { hook(*c); });
}

// ---- endings -----------------------------------------------------------------------------------
void Destroy(Object* o) { if (o) marked.emplace_back(o); }
void DestroyAfter(Object* o, float seconds) { if (o) later.push_back({RefBase(o), Now() + seconds}); }
void DestroyNow(Object* o)
{
    if (!o || !o->life->alive) return;
    if (auto* s = dynamic_cast<SceneObject*>(o)) ObjectCare::EndObject(*s);
    else if (auto* c = dynamic_cast<Component*>(o)) ObjectCare::EndComponent(*c);
}
void ObjectCare::End(const std::vector<Component*>& all)
{
    if (beforeEnd) for (auto* c : all) beforeEnd(*c);      // one switched off a moment ago may still have a contact to end
    // All are marked before the first hook, so none of them can be woken, run or ended a second
    // time by a hook of another. Disabled goes to all that were enabled before the first
    // Destroyed.
    for (auto* c : all) c->dying = true;
    for (auto* c : all) if (std::exchange(c->enabled, false)) Call(*c, [&] { c->Disabled(); });
    for (auto* c : all) {
        c->EndRoutines();
        if (c->ending) c->ending->Cancel();
        if (std::exchange(c->created, false)) Call(*c, [&] { c->Destroyed(); });
    }
}
void ObjectCare::EndComponent(Component& c)
{
    if (c.dying) return;
    End({&c});
    std::erase(c.owner->components, &c);
    Bury(c);
}
void ObjectCare::Bury(Component& c)
{
    // Each grave entry gives back one hold, so a component may enter graves only once.
    if (!std::exchange(c.life->alive, false)) return;      // its own hooks may have taken its object along
    Forget(c);
    graves.push_back(&c);
}
void ObjectCare::BuryMemory(SceneObject& o) { graves.push_back(&o); }
void ObjectCare::EndFrame()
{
    for (auto& l : later) if (Now() >= l.at) marked.push_back(l.what);
    std::erase_if(later, [](auto& l) { return Now() >= l.at || !l.what; });
    // The list is taken out first: what these hooks mark for destruction waits for the next
    // EndFrame.
    for (auto& o : std::exchange(marked, {})) DestroyNow(o.Target());
    if (graves.empty()) return;
    auto dead = [](auto* c) { return !c->life->alive; };
    // Must come before memory is given back, since the test reads each component's life.
    for (auto* list : {&present, &waiting, &physicsSteps, &frames, &lateFrames}) std::erase_if(*list, dead);
    auto gone = std::exchange(graves, {});
    // A loop of its own, because the cast needs memory that is still there. An object with two
    // components has three holds: its own entry drops one, the destructors of the components the
    // other two, and the last one deletes it.
    for (auto* o : gone) if (auto* s = dynamic_cast<SceneObject*>(o)) LetGo(*s);
    for (auto* o : gone) DropMemory(*o);
}
void ObjectCare::DestroyScene(Scene& scene)
{
    sceneGoes = scene.goes = true;
    while (!scene.roots.empty()) EndObject(*scene.roots.front());
    sceneGoes = false;
}
void ObjectCare::Clear()
{
    marked.clear();
    later.clear();
    EndFrame();
}

DESCRIBE(Object) {}
DESCRIBE(Component, Object) {}
DESCRIBE(SceneObject, Object) {}
