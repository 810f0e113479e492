#pragma once
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov::Core::GameDesign {
// The view glides into a room, and on to the next one. Stands on the main camera; does nothing until it is called.
class IntroScroll : public Component {
    DESCRIBED(IntroScroll)
public:
    float m_Duration = 1, m_StartTime = -1;
    Vector3 m_From, m_To;
    bool finished = true;
    void FromLeftToCenter();
    void FromCenterToRightExit(float duration);
    void FromRightToCenter();
    void Frame() override;
private:
    void Go(Vector3 from, Vector3 to);
};
}
