#pragma once
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Purse {
// A star that lies in a room: a tap sends it to the purse
class ClickToEarn : public Component {
    DESCRIBED(ClickToEarn)
public:
    Vector3 v;                                             // where the finger pressed it, in the world
    static inline std::vector<Ref<ClickToEarn>> m_LInstance;
    void Action();
    static void All();                                     // nothing is left behind when the child leaves
    void NotTapped() { v = {0, -1000, 0}; }                // a finger has drawn it out of the purse
    void Created() override;
};
}
namespace Veltrix::Duvorov { using namespace Core::Menus::Interface::Purse; }
