/*
 * Checks the steering behaviours on bare vehicles. Each behaviour is a component on the vehicle's
 * object and yields a force; the vehicle weighs and adds them, cuts the sum to its greatest speed
 * and moves by it. Some tests call the calculation directly, others step the engine and look where
 * the vehicle ends.
 */
#include "engine/objects/Scenes.h"
#include "modes/shared/steering/Behaviors.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov::Core::Runner::Steering;

class SteeringTest : public EngineTest {
protected:
    static StVehicleBase& Vehicle(Vector3 at = {})
    {
        auto* o = new SceneObject("Vehicle");
        o->SetPosition(at);
        auto* vehicle = o->Add<StVehicleBase>();
        // Turning is off, so that these tests see movement alone; ItLooksWhereItGoes switches it
        // on.
        vehicle->m_LookAtForward = false;
        return *vehicle;
    }
    template<class T> static T& Give(StVehicleBase& vehicle) { return *vehicle.object().Add<T>(); }
};
TEST_F(SteeringTest, ItSlowsDownWhereItArrives)
{
    auto& vehicle = Vehicle();
    auto& arrival = Give<StB_Arrival>(vehicle);
    Engine::Step();
    // Half the force at 2.5 away, the full one at 10, none at 0, where there is no direction to
    // divide out.
    for (auto [x, speed] : {std::pair{2.5f, 0.5f}, {10, 1}, {0, 0}}) {
        arrival.m_Target = vehicle.m_Position + Vector3{x, 0, 0};
        vehicle.m_Velocity = {};
        EXPECT_FLOAT_EQ(arrival.CalculateForce().x, speed) << x;
    }
    arrival.m_Target = {20, 0, 0};
    Engine::Step(300);
    EXPECT_NEAR(vehicle.object().Position().x, 20, 0.1f);
}
TEST_F(SteeringTest, ForcesAddUpToTheGreatestOne)
{
    auto& vehicle = Vehicle();
    vehicle.m_MaxSpeed = 0.1f;
    Give<StB_Seek>(vehicle).m_Target = {100, 0, 0};
    auto& away = Give<StB_Flee>(vehicle);
    away.m_Target = {0, -100, 0};
    away.m_Weight = 0.5f;
    EXPECT_FALSE(Give<StB_Seek>(vehicle).IsOn());          // one of each kind
    vehicle.ComputeAcceleration();
    EXPECT_FLOAT_EQ(vehicle.m_SteeringForce.Length(), 0.1f);
    // Seek pulls along x with its full weight, Flee pushes along y with half, so x is twice y.
    // Cutting the sum to 0.1 must keep that ratio: about 0.089 and 0.045.
    EXPECT_FLOAT_EQ(vehicle.m_SteeringForce.x, 2 * vehicle.m_SteeringForce.y);
    vehicle.m_AllowAcceleration = {1, 0, 1};
    vehicle.ComputeAcceleration();
    EXPECT_EQ(vehicle.m_Acceleration.y, 0);
}
TEST_F(SteeringTest, APathEndsAtItsLastPoint)
{
    auto& vehicle = Vehicle();
    auto& path = Give<StB_PathFollowing>(vehicle);
    std::vector<Ref<SceneObject>> points;
    for (Vector3 at : {Vector3{5, 0, 0}, {5, 5, 0}, {0, 5, 0}}) points.emplace_back(new SceneObject("Point")), points.back()->SetPosition(at);
    path.SetPath(points);
    Engine::Step(600);
    EXPECT_EQ(path.m_Index, 2);
    // At index 2, the last of three points, the path gives up its weight and so no longer pulls.
    EXPECT_EQ(path.m_Weight, 0);
}
TEST_F(SteeringTest, AWallStopsAllOtherWishes)
{
    auto* wall = new SceneObject("Wall");
    wall->SetTag("Wall");
    wall->SetPosition({3, 0, 0});
    wall->Add<BoxCollider>()->size = {1, 10, 1};
    auto& vehicle = Vehicle();
    Give<StB_ObstacleAvoidance>(vehicle);
    Give<StB_Seek>(vehicle).m_Target = {100, 0, 0};
    Engine::Step(300);
    // The wall is 1 wide around x = 3, so its near face is at 2.5. Seek pulls towards 100 all the
    // while.
    EXPECT_LT(vehicle.object().Position().x, 2.5f);
}
TEST_F(SteeringTest, TwoInOnePlaceStayWhereTheyCanBeSeen)
{
    auto &one = Vehicle(), &other = Vehicle(), &third = Vehicle({1, 0, 0});
    // Both stand at the origin, where the difference between them is zero and normalizing it would
    // give no number. The third has no separation and must not be pushed.
    for (auto* vehicle : {&one, &other}) Give<StB_Separation>(*vehicle);
    Engine::Step(60);
    EXPECT_LT(one.object().Position().x, -1);
    EXPECT_TRUE(std::isfinite(other.object().Position().x));
    EXPECT_EQ(third.object().Position().x, 1);
}
TEST_F(SteeringTest, ItLooksWhereItGoes)
{
    auto& vehicle = Vehicle();
    vehicle.m_LookAtForward = true;
    for (Vector3 way : {Vector3{1, 0, 0}, {-1, 0, 0}, {0, 0.6f, 0.8f}}) {
        vehicle.m_Velocity = way;
        vehicle.UpdateSteering();
        // Exact comparison works because the three ways have length 1.
        EXPECT_EQ(vehicle.object().DirectionToWorld({0, 0, 1}), way);
        EXPECT_GE(vehicle.object().Right().z, -1e-4f);
    }
}
