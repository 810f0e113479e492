#pragma once
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov {
// Switches the view of a level between two sizes; the ground stays where it is
class SceneZoom : public Component {
    DESCRIBED(SceneZoom)
public:
    static inline Ref<SceneZoom> Instance;
    float m_TargetSize = 7, MinSize = 7, MaxSize = 14;     // of the camera
    bool m_askSwitch = false;                              // in the next frame
    void Action();
    void Created() override { Instance = this; }
    void Frame() override;
};
// The button on the same object
class BT_SwitchZoom : public Touchable { DESCRIBED(BT_SwitchZoom) public: void OnTouchUp() override; };
}
