#pragma once
#include "levels/world/Portals.h"
#include <string>

namespace Veltrix::Duvorov::Core::GameDesign {
// A door into another place. Who comes through it finds the view at the door of the same name there.
class DoorWarpScript : public Menus::Interface::Portal {
    DESCRIBED(DoorWarpScript)
public:
    std::string m_DoorName, m_SceneToOpen;
    static inline std::string CurrentDoor;                 // through which the child went last
    void Start() override;
protected:
    void Leave() override;
};
}
