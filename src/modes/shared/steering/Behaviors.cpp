/*
 * Works out the force that each kind of behaviour asks of its vehicle. Seek, flee, arrival,
 * wander, cohesion and separation choose a velocity and let Want turn it into the difference from
 * the present one; alignment and obstacle avoidance set m_Force themselves. The vehicle fills
 * m_LNeighbors before it calls CalculateForce, then weighs and adds the results.
 */
#include "modes/shared/steering/Behaviors.h"
#include "engine/base/Random.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Runner::Steering {
Vector3 StB_Seek::CalculateForce() { return Want(Toward(m_Target - m_Vehicle->m_Position)); }
Vector3 StB_Flee::CalculateForce() { return Want(Toward(m_Vehicle->m_Position - m_Target)); }
Vector3 StB_Arrival::CalculateForce()
{
    m_TargetOffset = m_Target - m_Vehicle->m_Position;
    // Exactly on the target there is no force, and the division by m_Distance below never meets
    // zero.
    if (m_TargetOffset == Vector3{}) return m_Force = {};
    m_Distance = m_TargetOffset.Length();
    // With m_MaxSpeed 1 and m_SlowingDistance 5, a target 2 away gives 0.4; one 10 away gives 2,
    // clipped to 1.
    m_RampedSpeed = m_Vehicle->m_MaxSpeed * m_Distance / m_SlowingDistance;
    m_ClippedSpeed = std::min(m_RampedSpeed, m_Vehicle->m_MaxSpeed);
    return Want(m_TargetOffset * (m_ClippedSpeed / m_Distance));
}
// Aims behind the followed object, against its own forward axis. When that object is gone, the
// last target stays.
void StB_Follow::Frame() { if (m_ToFollow) m_Target = m_ToFollow->Position() - m_ToFollow->DirectionToWorld({0, 0, 1}) * m_DistanceFromTarget; }

// ---- a path ------------------------------------------------------------------------------------------------------
void StB_PathFollowing::SetPath(std::vector<Ref<SceneObject>> points)
{
    // Otherwise Init would add the children of m_TPath to the points given here.
    m_TPath = nullptr;
    m_LTPath = std::move(points);
    Init();
}
void StB_PathFollowing::Init()
{
    m_LPath.clear();
    m_Index = 0;
    if (m_TPath) for (auto* point : m_TPath->Children()) m_LTPath.emplace_back(point);
    // Positions are copied, so a point that moves later doesn't bend the path. Empty entries drop
    // out, so m_Index counts in m_LPath, not in m_LTPath.
    for (auto& point : m_LTPath) if (point) m_LPath.push_back(point->Position());
    if (!m_LPath.empty()) m_Target = m_LPath.front();
}
Vector3 StB_PathFollowing::CalculateForce()
{
    int count = int(m_LPath.size());
    if (m_Index < count && Distance(m_Vehicle->m_Position, m_LPath[size_t(m_Index)]) < m_DstTargetValidation) {
        // After the last point the weight of 0 makes ComputeAcceleration pass over this behaviour
        // from the next frame on.
        if (m_Index + 1 < count) m_Target = m_LPath[size_t(++m_Index)]; else m_Weight = 0;
    }
    return StB_Arrival::CalculateForce();
}

// ---- by itself --------------------------------------------------------------------------------------------------
Vector3 StB_Wander::CalculateForce()
{
    // Drifts by at most m_AngleStep per call and wraps at a full turn: 350 with a draw of 365
    // becomes 5.
    m_CurrentAngle = std::fmod(Random::Shared().Float(m_CurrentAngle - m_AngleStep, m_CurrentAngle + m_AngleStep), 360.0f);
    // The power starts at 0, so with the default values the first call lifts it to m_PowerMin,
    // 0.5.
    m_CurrentPower = std::clamp(m_CurrentPower + Random::Shared().Float(-m_PowerStep, m_PowerStep), m_PowerMin, m_PowerMax);
    float a = m_CurrentAngle * ToRadians;
    auto ahead = m_Vehicle->m_Velocity.Normalized() * 5;   // the middle of the circle on which its next wish lies
    return Want(Toward(ahead + Vector3{std::cos(a), std::sin(a), std::sin(a)}) * m_CurrentPower);
}
Vector3 StB_ObstacleAvoidance::CalculateForce()
{
    auto from = object().Position();
    m_Hit = Physics::RayXY(from, m_Vehicle->m_Velocity.XY().Normalized(), m_DstDetection);
    bool isWall = m_Hit && m_Hit->collider->object().Tag() == "Wall";
    // Aims from the vehicle to a point off the wall along its normal. The huge factor lets the
    // force outgrow m_MaxForce, so after Truncate little but its direction counts. Zero tells the
    // vehicle that no wall is ahead.
    m_DesiredVelocity = isWall ? Toward(m_Hit->point + m_Hit->normal - m_Vehicle->m_Position) * 10000 : Vector3{};
    return m_Force = m_DesiredVelocity;
}

// ---- together ----------------------------------------------------------------------------------------------------
Vehicles StB_NeighborHooddBase::ComputeNeighbors(const Vehicles& all)
{
    Vehicles near;
    // The vehicle itself is in the list too and must be left out, or it would count as its own
    // neighbour.
    for (auto& v : all) if (v && v != m_Vehicle && Distance(v->m_Position, m_Vehicle->m_Position) < m_NeighborRayon) near.push_back(v);
    return near;
}
Vector3 StB_Alignement::CalculateForce()
{
    auto near = ComputeNeighbors(m_LNeighbors);
    Vector3 mean;
    for (auto& v : near) mean += v->m_Velocity / float(near.size());
    return m_Force = m_DesiredVelocity = near.empty() ? Vector3{} : Toward(mean - m_Vehicle->m_Velocity);
}
Vector3 StB_Cohesion::CalculateForce()
{
    auto near = ComputeNeighbors(m_LNeighbors);
    if (near.empty()) return m_Force = {};
    m_Target = {};
    for (auto& v : near) m_Target += v->m_Position / float(near.size());
    return Want(Toward(m_Target - m_Vehicle->m_Position));
}
Vector3 StB_Separation::CalculateForce()
{
    Vector3 away;
    for (auto& v : ComputeNeighbors(m_LNeighbors)) {
        auto e = m_Vehicle->m_Position - v->m_Position;
        // Each neighbour pushes with length m_NeighborRayon: at 1 or at 2 away it is 3, so only
        // the directions matter.
        if (float distance = e.Length(); distance > 0) away += e * (m_NeighborRayon / distance);       // one in the same place shows no way
    }
    return Want(Toward(away));
}
DESCRIBE(StB_Seek, StBehaviorBase) { FIELDS(m_Target) }
DESCRIBE(StB_Flee, StBehaviorBase) { FIELDS(m_Target) }
DESCRIBE(StB_Arrival, StBehaviorBase) { FIELDS(m_Target, m_SlowingDistance) }
DESCRIBE(StB_Follow, StB_Arrival) { FIELDS(m_ToFollow, m_DistanceFromTarget) }
DESCRIBE(StB_PathFollowing, StB_Arrival) { FIELDS(m_TPath, m_LTPath, m_DstTargetValidation) }
DESCRIBE(StB_Wander, StBehaviorBase) { FIELDS(m_AngleStep, m_CurrentAngle, m_CurrentPower, m_PowerStep, m_PowerMin, m_PowerMax) }
DESCRIBE(StB_ObstacleAvoidance, StBehaviorBase) { FIELDS(m_DstDetection) }
DESCRIBE(StB_NeighborHooddBase, StBehaviorBase) { FIELDS(m_NeighborRayon, m_NeighborAngle) }
DESCRIBE(StB_Alignement, StB_NeighborHooddBase) {}
DESCRIBE(StB_Cohesion, StB_NeighborHooddBase) {}
DESCRIBE(StB_Separation, StB_NeighborHooddBase) {}
}
