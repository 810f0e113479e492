#pragma once
#include "Shapes.h"
#include <vector>

// What one physics step works on. Box2D only moves the bodies; contacts are found by a pass of our own, since it knows
// neither depth nor triggers of kinematic bodies.
struct PhysicsCare {
    // What is kept of a collider. Its place is worked out anew only when it, or anything above it, changed.
    struct Shape {
        struct Look {
            unsigned moves = 0;
            Vector3 centre, size;                          // of a ball the radius
            bool solid = true;
            float friction = 0, bounce = 0;
            bool operator==(const Look&) const = default;
        };
        Collider* collider = nullptr;                      // null once it is destroyed
        const BoxCollider* box = nullptr;
        const BallCollider* ball = nullptr;
        Body* body = nullptr;                              // null for what stands still
        long number = 0;                                   // in order of creation
        Look look{};
        Placed at{};
        bool on = false;
        bool newToSolver = true, newToSearch = true, newBody = false;          // since they last looked
        int proxy = -1;                                    // in the search for neighbours
        int touching = 0;                                  // how many others
    };
    static std::vector<Shape> shapes;                      // known by their places here, which stay as long as they live
    static std::vector<Body*> bodies;                      // that are on, parents first

    static Shape* Of(const Collider& c) { return c.shape < 0 ? nullptr : &shapes[size_t(c.shape)]; }
    static Body::Kept& Of(Body& b) { return b.kept; }
    static const Shape& Fresh(Shape& s);                   // looks at the collider again
    static void Join(Collider& c);
    static void Leave(Collider& c);                        // destroyed
    static void FindBodies();                              // after changes of family
    static void Step();

    // The solver
    static void Move(float duration);
    static void Forget(Body& b);                           // switched off or destroyed
    static void Refilter(const Collider& c);
    static void ResetSolver();

    // Contacts
    static void Struck(int a, int b);                      // the solver brought these together: a bounce may begin and end within a step
    static void TellContacts();
    static void EndContacts(Collider& c);                  // tells the other sides that it is gone
    static void Ignore(const Collider& a, const Collider& b, bool ignore);
    static bool Ignores(const Shape& a, const Shape& b);
    static void ResetContacts();
};
