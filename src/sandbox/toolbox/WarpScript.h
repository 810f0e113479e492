#pragma once
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
// A pipe that stands alone: as many taps, so long the rod that falls out when the child has stopped
class WarpScript : public Component {
    DESCRIBED(WarpScript)
public:
    int clickcount = 0;
    float m_timeLastClick = 0, m_MaxDelta = 0.8f;          // 0: nothing is counted; seconds that it waits
    bool m_BallMode = false;
    Ref<SceneObject> m_Spot;
    void Create_Barre(int n);
    void PointerDown() override;
    void Frame() override;
private:
    void CreateBalls(int number);
};
}
namespace Veltrix::Duvorov { using Core::Menus::Interface::Toolbox::WarpScript; }
