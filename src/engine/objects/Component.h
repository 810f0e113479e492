#pragma once
#include "Ref.h"
#include "engine/base/Tasks.h"
#include <cstdint>
#include <vector>

class Component;
class Container;
class Routine;
class RoutineHandle;
struct RoutineState;
class SceneObject;
struct Contact;

// One bit for each hook that runs often, so that the engine calls only those that a class has
enum HookBits : uint32_t {
    HasStart = 1, HasPhysicsStep = 2, HasFrame = 4, HasLateFrame = 8, HasHitLasts = 16, HasTriggerLasts = 32, HasPointerOver = 64
};

// What gives an object its behaviour. Hooks are called in the order in which components were made.
class Component : public Object {
public:
    Component();
    ~Component() override;

    SceneObject& object() const { return *owner; }         // its memory stays as long as the component's
    bool IsOn() const { return on; }
    void SetOn(bool on);
    bool IsActive() const { return enabled; }              // on, and its object active with all its parents
    CancellationToken Token() const;                       // fires when the component is destroyed
    Container& Services() const;                           // given at its copy, else the parent object's, else the scene's

    // A step sequence that ends when the component is destroyed or switched off. Its first stretch runs inside the call.
    RoutineHandle Begin(Routine routine);
    void EndRoutines();

    virtual void Created() {}                              // all fields and references are set
    virtual void Enabled() {}
    virtual void Start() {}                                // once, before the first step, contact or frame; read records here
    virtual void PhysicsStep() {}
    virtual void Frame() {}
    virtual void LateFrame() {}
    virtual void Disabled() {}
    virtual void Destroyed() {}

    virtual void Paused(bool) {}
    virtual void Focused(bool) {}
    virtual void Quitting() {}

    // Told for each pair of colliders: hits for two solid ones, triggers when either is one
    virtual void HitBegan(const Contact&) {}
    virtual void HitLasts(const Contact&) {}
    virtual void HitEnded(const Contact&) {}
    virtual void TriggerBegan(const Contact&) {}
    virtual void TriggerLasts(const Contact&) {}
    virtual void TriggerEnded(const Contact&) {}

    virtual void PointerDown() {}
    virtual void PointerUp() {}                            // told to the object that was pressed, wherever the release happens
    virtual void PointerOver() {}

private:
    friend class SceneObject;
    friend struct ObjectCare;                              // the engine's side of objects
    SceneObject* owner = nullptr;
    std::vector<std::shared_ptr<RoutineState>> routines;
    mutable std::unique_ptr<CancellationSource> ending;
    uint32_t hooks = ~0u;
    int startOrder = 0;
    long number = 0;                                       // in order of creation
    bool on = true, created = false, enabled = false, started = false, dying = false, waitsForStart = false;
};

// Which of the frequent hooks class T has. One that can't be seen from outside counts as there.
template<class T> constexpr uint32_t HooksOf() {
    uint32_t all = ~0u;
#define WITHOUT(hook, bit) if constexpr (requires { requires std::is_same_v<decltype(&T::hook), decltype(&Component::hook)>; }) all &= ~uint32_t(bit);
    WITHOUT(Start, HasStart) WITHOUT(PhysicsStep, HasPhysicsStep) WITHOUT(Frame, HasFrame) WITHOUT(LateFrame, HasLateFrame)
    WITHOUT(HitLasts, HasHitLasts) WITHOUT(TriggerLasts, HasTriggerLasts) WITHOUT(PointerOver, HasPointerOver)
#undef WITHOUT
    return all;
}
