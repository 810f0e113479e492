/*
 * Moves a vehicle by the weighted forces of its behaviours. These register themselves when
 * created; Frame adds up their forces into an acceleration, and LateFrame adds that to the
 * velocity, moves the object and notes its new position for the next round. Vehicles know of each
 * other through the static m_LNeighbors, which Start and Destroyed keep up to date.
 */
#include "modes/shared/steering/StVehicleBase.h"
#include "engine/Engine.h"
#include "modes/shared/steering/Behaviors.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Runner::Steering {
RESETS(StVehicleBase::m_LNeighbors)

void StBehaviorBase::Created()
{
    m_Vehicle = object().Get<StVehicleBase>();
    // Without a vehicle, or as the second of its class, it switches itself off and is never asked
    // for a force.
    if (!m_Vehicle || !m_Vehicle->RegisterBehavior(*this)) SetOn(false);
}
Vector3 StBehaviorBase::Want(Vector3 velocity)
{
    m_DesiredVelocity = velocity;
    return m_Force = velocity - m_Vehicle->m_Velocity;
}
Vector3 StBehaviorBase::Toward(Vector3 direction) const { return direction.Normalized() * m_Vehicle->m_MaxSpeed; }

void StVehicleBase::Start()
{
    m_Position = object().Position();
    m_LNeighbors.emplace_back(this);
}
void StVehicleBase::Destroyed() { std::erase_if(m_LNeighbors, [&](auto& v) { return !v || v == this; }); }
bool StVehicleBase::RegisterBehavior(StBehaviorBase& behaviour)
{
    // Gives the actual class, so a StB_Follow and a StB_Arrival can sit on one vehicle although
    // one derives from the other.
    auto& type = typeid(behaviour);
    if (std::ranges::any_of(m_LBehaviors, [&](auto& b) { return b && typeid(*b) == type; })) return false;
    m_LBehaviors.emplace_back(&behaviour);
    return true;
}
void StVehicleBase::ComputeAcceleration()
{
    m_SteeringForce = {};
    for (auto& behaviour : m_LBehaviors) {
        if (!behaviour || behaviour->m_Weight == 0) continue;
        behaviour->m_LNeighbors = m_LNeighbors;
        auto force = behaviour->CalculateForce() * behaviour->m_Weight;
        // Replaces what earlier behaviours added, and later ones aren't asked. The speed halves in
        // every frame that this lasts.
        if (dynamic_cast<StB_ObstacleAvoidance*>(behaviour.get()) && force != Vector3{}) {         // nothing else counts before a wall
            m_SteeringForce = force;
            m_Velocity *= 0.5f;
            break;
        }
        m_SteeringForce += force;
    }
    // Limited before the mass counts: a force of 0.5 with m_MaxForce 0.1 and mass 2 accelerates by
    // 0.05.
    m_SteeringForce = Truncate(m_SteeringForce, m_MaxForce);
    m_Acceleration = m_SteeringForce / std::max(0.0001f, m_Mass);
    if (m_AllowAcceleration.x == 0) m_Acceleration.x = 0;
    if (m_AllowAcceleration.y == 0) m_Acceleration.y = 0;
    if (m_AllowAcceleration.z == 0) m_Acceleration.z = 0;
}
void StVehicleBase::UpdateSteering()
{
    m_Velocity = Truncate(m_Velocity + m_Acceleration, m_MaxSpeed);
    object().Move(m_Velocity);
    m_Position = object().Position();
    if (!m_LookAtForward || m_Velocity == Vector3{}) return;
    auto d = m_Velocity.Normalized();
    // Rounding can push d.y just past 1, where asin has no answer; hence the clamp. Moving along x
    // alone gives a yaw of 90.
    Vector3 turned{-std::asin(std::clamp(d.y, -1.0f, 1.0f)) * ToDegrees, std::atan2(d.x, d.z) * ToDegrees, 0};
    object().SetRotation(turned);
    if (object().Right().z < 0) object().SetRotation(turned + Vector3{0, 0, 180});
}
DESCRIBE(StBehaviorBase, Component) { FIELDS(m_Weight) }
DESCRIBE(StVehicleBase, Component) { FIELDS(m_Mass, m_AllowAcceleration, m_AllowOrientation, m_MaxForce, m_MaxSpeed, m_LookAtForward) }
}
