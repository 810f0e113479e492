#pragma once
#include "modes/preschool/map/BT_MapMain.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
namespace Map {
// Opens all places of the map, and closes them again
class BT_Debug : public Touchable {
    DESCRIBED(BT_Debug)
public:
    Ref<BT_MapMain> m_Map;
    bool m_value = false;
    void OnTouchDown() override;
};
}
// The keys A and Z open a screen to the left and to the right
class ScreenKeys : public Component { DESCRIBED(ScreenKeys) public: void Frame() override; };
}
