#pragma once
#include "engine/base/Numbers.h"
#include "engine/objects/Component.h"

namespace Veltrix::Duvorov {
// On the camera of a menu: on every shape of screen at least this much is seen
class CameraFit : public Component {
    DESCRIBED(CameraFit)
public:
    float m_Height = 14.222f, m_Width = 10.667f;           // in world units
    void Created() override { Frame(); }
    void Frame() override;
};
// Moves its object up by a share of what a tall screen shows more than that
class TallShift : public Component {
    DESCRIBED(TallShift)
public:
    float m_Share = 0;                                     // below 0: down
    void Created() override;
    void Frame() override;
private:
    Vector3 m_Place;
};
Vector3 PointerInView();                                   // 0 to 1 over the main camera's view
}
