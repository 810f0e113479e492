#pragma once
#include "engine/objects/Component.h"
#include "engine/base/Numbers.h"

namespace Veltrix::Duvorov {
// Moves and shrinks something below its corner of the screen between a tablet (3:4) and a narrow phone (9:20)
class ScreenPlace : public Component {
    DESCRIBED(ScreenPlace)
public:
    Vector3 m_Wide{0, 0, 1}, m_Narrow{0, 0, 1};            // x, y, size
    float m_WideFrom = 0;                                  // width by height at which it leaps to the wide place; 0: it glides there
    void Created() override { Frame(); }
    void Frame() override;
};
}
