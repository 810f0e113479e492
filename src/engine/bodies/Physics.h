#pragma once
#include "engine/objects/Component.h"
#include "engine/objects/Layers.h"
#include "engine/base/Numbers.h"
#include "engine/content/Record.h"
#include <optional>
#include <vector>

class Body;
class Collider;
class b2Body;

// All motion is in the x-y plane; physics changes neither rotation nor depth.

// What a collider is made of; without one friction 0.6, bounce 0
struct Surface : Asset { float friction = 0.6f, bounce = 0; };

// Lets its object fall, be pushed and be thrown. Mass is always 1.
class Body : public Component {
public:
    Vector2 velocity;                                      // reads 0 once it rests
    bool gravity = true;
    bool kinematic = false;                                // moved by code only: ignores velocity, force and gravity
    void AddForce(Vector2 force) { kept.force += force; }  // acts in the next physics step only
    bool IsMoving() const { return velocity.x != 0 || velocity.y != 0; }

    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
private:
    friend struct PhysicsCare;
    struct Kept {                                          // from step to step
        b2Body* solver = nullptr;
        Vector2 force{}, before{};                           // before: velocity at the beginning of the step
        Vector2 told{}, placed{};                           // what physics last wrote: another velocity or position is the game's
        int slowSteps = 0;
    } kept;
};

// A shape that meets others of the same depth. Depth is the collision layer: two meet only where their z ranges share something.
class Collider : public Component {
public:
    bool trigger = false;                                  // tells who comes and goes, but stops nobody
    Vector3 centre;
    std::shared_ptr<Surface> surface;

    Bounds WorldBounds() const;
    bool Contains(Vector3 worldPoint) const;
    Body* GetBody() const;                                 // the nearest one at or above its object

    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
private:
    friend struct PhysicsCare;
    int shape = -1;                                        // what physics keeps of it
};
class BoxCollider : public Collider { public: Vector3 size{1, 1, 1}; };
class BallCollider : public Collider { public: float radius = 0.5f; };

// What a contact hook learns
struct Contact {
    Collider* own = nullptr;
    Collider* other = nullptr;
    Body* otherBody = nullptr;
    Vector3 point;                                         // the first one
    Vector2 normal;                                        // from the other to this one
    Vector2 velocity, relative;                            // own and relative velocity before the impact
    enum class Ending { Parted, Gone } ending = Ending::Parted;   // Gone: switched off, made inactive or destroyed
    SceneObject& object() const;                           // that carries the other collider
};

struct RayHit {
    Collider* collider = nullptr;
    Vector3 point, normal;
    float distance = 0;
};

namespace Physics {
    void Ignore(Collider& a, Collider& b, bool ignore = true);          // single pairs never meet

    // The nearest collider that is on, triggers too; of equally near ones the oldest. One that contains the start is not hit.
    std::optional<RayHit> RayZ(Vector3 from, float length, uint32_t layers = AllLayers, const Collider* only = nullptr);       // away from the viewer; a negative length looks toward him
    std::optional<RayHit> RayXY(Vector3 from, Vector2 direction, float length, uint32_t layers = AllLayers, const Collider* only = nullptr);
    std::vector<Collider*> At(Vector3 worldPoint, uint32_t layers = AllLayers);
    // From the main camera through a point of the screen
    std::optional<RayHit> Pick(Vector2 screenPoint, uint32_t layers);
    std::optional<RayHit> Pick(Vector2 screenPoint);                    // without the layers "Puzzle", "Ground" and "Ignore Raycast"
    uint32_t TouchableLayers();

    constexpr float Gravity = 9.81f;
    void Open();
    void Reset();
}
