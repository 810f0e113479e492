#pragma once
#include "engine/objects/Component.h"
#include <string>

// Buttons that lead from one scene of the world to another. What lies there is kept, and the basket comes along.
namespace Veltrix::Duvorov::Core::Menus::Interface {
class BT_OpenScene : public Component {
    DESCRIBED(BT_OpenScene)
public:
    std::string m_ToOpen;
    void PointerDown() override;
    void Frame() override;                                 // the back key leads there, too
};
}
