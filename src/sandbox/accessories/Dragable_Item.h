#pragma once
#include "creatures/items/InertiaCalculator.h"
#include "engine/objects/SceneObject.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::Furniture::Accessoire { class AccessoireBase; }
namespace Veltrix::Duvorov::Core::Menus::Interface::Purse {
// A handle: what it sits on follows the finger
class Dragable_Item : public Touchable {
    DESCRIBED(Dragable_Item)
public:
    Ref<Furniture::Accessoire::AccessoireBase> m_Accessoire;           // may correct where the finger leads
    Vector3 m_holdOffset;
    bool m_DragEnable = true, m_BlocAxis_X = false, m_BlocAxis_Y = false;
    static Vector3 FingerPoint(const Touchable& held);     // in the world, at depth 0
    static Vector2 ThrowSpeed(const InertiaCalculator& way);           // of what a finger lets go
    void OnTouchDown() override;
    void OnTouchUp() override;
    void ManualUpdate() override;
private:
    int finger = -1;                                       // that it follows
    void Follow();
};
}
namespace Veltrix::Duvorov { using namespace Core::Menus::Interface::Purse; }
