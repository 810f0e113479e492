#pragma once
#include "SceneObject.h"
#include <functional>

// The engine's side of objects: their lists, the order of their hooks, and their end
struct ObjectCare {
    // Calls a hook; a failure is logged and ends that one call only
    template<class F> static void Call(Component& c, F hook) {
        try { hook(); } catch (...) { Failed(c, std::current_exception()); }
    }
    static bool Runs(const Component& c) { return c.enabled && c.started && !c.dying; }
    static bool Lives(const Component& c) { return c.life->alive && !c.dying; }
    static bool WasCreated(const Component& c) { return c.created; }    // false for copies that are kept for show
    static bool HasHook(const Component& c, HookBits hook) { return c.hooks & hook; }
    static long Number(const Object& o);                   // in order of creation
    static long Number(const Component& c) { return c.number; }
    // For who keeps what follows from an object's place: it holds as long as the number stays, if it was worked out from ToWorld or the like
    static unsigned Moves(const SceneObject& o) { return o.moves; }
    static inline long regroupings = 0;                    // how often an object got another parent

    static void RunStarts();                               // also those that a Start brings about
    static void PhysicsSteps();
    static void Frames();
    static void LateFrames();
    static void EndFrame();                                // what was marked for destruction goes, memory is given back
    static void TellAll(std::function<void(Component&)> hook);          // pause, focus, quitting

    static SceneObject* NewDormant(std::string name, SceneObject* parent = nullptr);    // a template's objects never live
    static void Discard(SceneObject& dormant);
    static bool IsDormant(const SceneObject& o) { return o.dormant; }
    static void SetActiveFlag(SceneObject& o, bool active) { o.active = active; }       // without hooks, before Refresh
    static void SetOnFlag(Component& c, bool on) { c.on = on; }
    static void SetServices(SceneObject& o, std::shared_ptr<Container> services) { o.services = std::move(services); }
    static void WakeTogether(const std::vector<SceneObject*>& made);    // all Created before the first Enabled
    static void PutInScene(SceneObject& topmost, Scene* scene);
    static void DestroyScene(Scene& scene);                // with all hooks, at once
    static void Clear();                                   // everything, for tests and a new run

    // Told of each component that dies, before the first Disabled
    static std::function<void(Component&)> beforeEnd;
    static bool sceneGoes;                                 // a whole scene is being destroyed
private:
    friend class SceneObject;
    friend class Component;
    friend void DestroyNow(Object*);
    static void Failed(const Component& c, std::exception_ptr failure);
    static void Collect(const SceneObject& o, std::vector<Component*>& all);
    static void Wake(const std::vector<Component*>& all);  // Created, then Enabled or Disabled, as their state now asks
    static void Register(Component& c);
    static void UpdateActive(SceneObject& o);
    static void End(const std::vector<Component*>& all);
    static void Bury(SceneObject& o);                      // from now on every reference to it reads null
    static void Bury(Component& c);
    static void BuryMemory(SceneObject& o);
    static void LetGo(SceneObject& dead);                  // a task may keep its memory longer than that of its family and scene
    static void EndObject(SceneObject& o);
    static void EndComponent(Component& c);
};
