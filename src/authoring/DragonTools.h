#pragma once
#include "engine/drawing/Text.h"
#include "modes/preschool/dragon/Dragon.h"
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
// Says how far the dragon's tutor is
class TutorText : public Component {
    DESCRIBED(TutorText)
public:
    Ref<PreSchool::Dragon> m_Dragon;
    Ref<TextLabel> m_DebugInfo;
    void Frame() override;
};
// The keys A and Z open a screen to the left and to the right
class ScreenKeys : public Component { DESCRIBED(ScreenKeys) public: void Frame() override; };
}
