#pragma once
#include "Shapes.h"
#include <cstdint>
#include <unordered_map>
#include <unordered_set>
#include <vector>

// What one physics step works on. Box2D only moves the bodies; contacts are found by a pass of our own, since it knows
// neither depth nor triggers of kinematic bodies.
struct PhysicsCare {
    struct Live {
        Collider* collider;
        Body* body;                                        // null for what stands still
        Placed at;
        bool solid;
    };
    static std::vector<Live> live;                         // colliders that are on, in order of creation
    static std::vector<Body*> bodies;
    static std::unordered_set<uint64_t> ignored;           // pairs that never meet
    static std::unordered_set<uint64_t> pushed;            // pairs that the solver parted in this step: a bounce may begin and end within it

    static uint64_t Key(const Collider& a, const Collider& b);
    static void Step();

    // The mover
    static void Move(float duration);
    static void Forget(const Collider& c);
    static void Forget(const Body& b);
    static void Refilter(const Collider& c);
    static void ForgetAll();

    static Vector2& Force(Body& b) { return b.force; }
    static Vector2& Before(Body& b) { return b.before; }
    static Vector2& Told(Body& b) { return b.told; }
    static Vector2& Placed_(Body& b) { return b.placed; }
    static int& SlowSteps(Body& b) { return b.slowSteps; }
};
