#pragma once
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov::Core::Runner::Steering {
class StVehicleBase;
using Vehicles = std::vector<Ref<StVehicleBase>>;

// One wish of a vehicle: where it would like to go. Sits on the vehicle's object, one of each class.
class StBehaviorBase : public Component {
    DESCRIBED(StBehaviorBase)
public:
    float m_Weight = 1;                                    // 0: it has no say
    Ref<StVehicleBase> m_Vehicle;
    Vector3 m_DesiredVelocity, m_Force;                    // of the last frame
    Vehicles m_LNeighbors;                                 // all vehicles; the vehicle tells it before it asks
    virtual Vector3 CalculateForce() { return {}; }
    void Created() override;
protected:
    Vector3 Want(Vector3 velocity);                        // as a force: what is missing to that velocity
    Vector3 Toward(Vector3 direction) const;               // at full speed
};

// Moves its object by a velocity that its behaviours bend a little in every frame
class StVehicleBase : public Component {
    DESCRIBED(StVehicleBase)
public:
    float m_Mass = 1;
    Vector3 m_Position, m_Velocity;                        // after its last move; per frame
    Vector3 m_AllowAcceleration{1, 1, 1}, m_AllowOrientation{1, 1, 1};             // 0: not along this axis
    Vector3 m_Acceleration;
    float m_MaxForce = 0.1f, m_MaxSpeed = 1;
    Vector3 m_SteeringForce;
    std::vector<Ref<StBehaviorBase>> m_LBehaviors;
    bool m_LookAtForward = true;                           // turns flat pictures edge-on: then they stand turned below it
    static inline Vehicles m_LNeighbors;                   // all there are

    Vector3 Velocity() const { return m_Velocity; }
    Vector3 Acceleration() const { return m_Acceleration; }
    bool RegisterBehavior(StBehaviorBase& behaviour);      // false: it has one of this class
    void ComputeAcceleration();
    void UpdateSteering();
    static Vector3 Truncate(Vector3 v, float max) { return v.Length() > max ? v * (max / v.Length()) : v; }

    void Start() override;
    void Frame() override { ComputeAcceleration(); }
    void LateFrame() override { UpdateSteering(); }
    void Destroyed() override;
};
}
