#pragma once
#include "engine/bodies/Physics.h"
#include "engine/objects/SceneObject.h"
#include "foundation/records/IConfig.h"
#include "foundation/touch/Touchable.h"
#include <memory>

namespace Veltrix::Duvorov::Core::Furniture {
// Carries creatures and things from one room to the next: what lies on the platform that hangs from the view comes along,
// whatever else there is stays behind. Carried ones travel as records and are made anew: what was started in one scene
// has neither shadow nor links in the next, and can't be cut there.
struct Basket {
    static inline Ref<SceneObject> Inst;                   // the platform to which something was brought last
    static inline std::vector<std::shared_ptr<IConfig>> m_LContent;    // on its way
    static inline std::vector<Vector3> m_LContentPos;      // where each lay, seen from the platform
    static inline bool m_IsOpen = true;                    // lowered into view
    static inline float m_DecalY = 6;                      // how much higher it hangs when it is closed

    static SceneObject* Platform();                        // null in rooms without one
    static bool IsInBasket(const SceneObject& platform, Vector3 point);
    static std::vector<SceneObject*> FindBasketContent(Vector3 lag = {});          // that far behind the platform
    static void MoveBasket(Vector3 delta, Vector3 lag = {});           // what lies in it
    static void Toggle() { m_IsOpen = !m_IsOpen; }         // the handle then moves it, with all that lies in it
    static void LeaveScene();                              // takes along what lies in it, and clears the room
    static void StartScene();                              // closed, with all that was taken along
};

// The handle: a tap opens or closes the basket. Each room begins with a closed one.
class BasketCommand : public Touchable {
    DESCRIBED(BasketCommand)
public:
    void Start() override;
    void OnTouchDown() override;
    void LateFrame() override;                             // what lies in it goes with the view, whatever moves that
private:
    Vector3 m_At;                                          // of the platform in the last frame
};

// The basket's floor, a shelf, a bar: a tall rod that stands below it is no burden, it would be pressed into the ground
class HangingFloor : public Component {
    DESCRIBED(HangingFloor)
public:
    void PhysicsStep() override;
private:
    std::vector<Ref<Collider>> m_Below;
};
}
namespace Veltrix::Duvorov { using Core::Furniture::Basket; }
