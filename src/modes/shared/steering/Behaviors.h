#pragma once
#include "engine/bodies/Physics.h"
#include "modes/shared/steering/StVehicleBase.h"
#include <optional>

// What vehicles can be told to do
namespace Veltrix::Duvorov::Core::Runner::Steering {
class StB_Seek : public StBehaviorBase {                   // rushes to a place
    DESCRIBED(StB_Seek)
public:
    Vector3 m_Target;
    Vector3 CalculateForce() override;
};
class StB_Flee : public StBehaviorBase {
    DESCRIBED(StB_Flee)
public:
    Vector3 m_Target;
    Vector3 CalculateForce() override;
};
class StB_Arrival : public StBehaviorBase {                // comes to a place and slows down before it
    DESCRIBED(StB_Arrival)
public:
    Vector3 m_Target;
    float m_SlowingDistance = 5;
    Vector3 m_TargetOffset;
    float m_Distance = 1, m_RampedSpeed = 1, m_ClippedSpeed = 1;
    Vector3 CalculateForce() override;
};
class StB_Follow : public StB_Arrival {                    // stays behind someone
    DESCRIBED(StB_Follow)
public:
    Ref<SceneObject> m_ToFollow;
    float m_DistanceFromTarget = 0;
    void Frame() override;
};
class StB_PathFollowing : public StB_Arrival {             // goes from point to point, and has no more say after the last
    DESCRIBED(StB_PathFollowing)
public:
    Ref<SceneObject> m_TPath;                              // its children are the points
    std::vector<Ref<SceneObject>> m_LTPath;
    std::vector<Vector3> m_LPath;
    int m_Index = 0;
    float m_DstTargetValidation = 1;                       // as near as this counts as there
    void Init();
    void SetPath(std::vector<Ref<SceneObject>> points);
    Vector3 CalculateForce() override;
    void Start() override { Init(); }
};
class StB_Wander : public StBehaviorBase {                 // strolls about
    DESCRIBED(StB_Wander)
public:
    float m_AngleStep = 0, m_CurrentAngle = 0;             // degrees
    float m_CurrentPower = 0, m_PowerStep = 0.1f, m_PowerMin = 0.5f, m_PowerMax = 1;
    Vector3 CalculateForce() override;
};
class StB_ObstacleAvoidance : public StBehaviorBase {      // turns away from what is tagged "Wall"
    DESCRIBED(StB_ObstacleAvoidance)
public:
    float m_DstDetection = 2;
    std::optional<RayHit> m_Hit;
    Vector3 CalculateForce() override;
};

// ---- together with those nearby -------------------------------------------------------------------------------
class StB_NeighborHooddBase : public StBehaviorBase {
    DESCRIBED(StB_NeighborHooddBase)
public:
    float m_NeighborRayon = 3, m_NeighborAngle = 0;
    virtual Vehicles ComputeNeighbors(const Vehicles& all);
};
class StB_Alignement : public StB_NeighborHooddBase {      // the way they all go
    DESCRIBED(StB_Alignement)
public:
    Vector3 CalculateForce() override;
};
class StB_Cohesion : public StB_NeighborHooddBase {        // to their middle
    DESCRIBED(StB_Cohesion)
public:
    Vector3 m_Target;
    Vector3 CalculateForce() override;
};
class StB_Separation : public StB_NeighborHooddBase {      // not too close
    DESCRIBED(StB_Separation)
public:
    Vector3 m_Target;
    Vector3 CalculateForce() override;
};
}
