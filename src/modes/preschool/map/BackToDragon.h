#pragma once
#include "engine/objects/Component.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Map {
// On the way out of a place of the map: who came from the dragon's game is led back to it, all others home.
class BackToDragon : public Component {
    DESCRIBED(BackToDragon)
public:
    static inline std::string m_Place;                     // the last one that had such a way
    static inline bool m_FromDragon = false;
    void Created() override;
};
}
