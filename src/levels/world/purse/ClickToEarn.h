#pragma once
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Purse {
// A star that lies in a room: a tap sends it to the purse
class ClickToEarn : public Component {
    DESCRIBED(ClickToEarn)
public:
    Vector3 v;                                             // where it was pressed, in the world
    static inline std::vector<Ref<ClickToEarn>> m_LInstance;
    void Action();
    static Vector3 Pointer();                              // in the world, at depth 0
    static void All();                                     // nothing is left behind when the child leaves
    void Created() override { m_LInstance.emplace_back(this); }
    void PointerDown() override;
    void PointerUp() override;
};
}
namespace Veltrix::Duvorov { using namespace Core::Menus::Interface::Purse; }
