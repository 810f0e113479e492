#pragma once
#include "engine/widgets/Widget.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core {
namespace Menus::Interface {
// Skips the first lesson after three quick taps, which no child makes by accident
class BT_TutoDone : public Touchable {
    DESCRIBED(BT_TutoDone)
public:
    int NbCLicToOpen = 3, m_NbClic = 0;
    float m_LastTimeClic = 0;
    void OnTouchDown() override;
    void Frame() override;
};
// Speaks the number in a text field
class BT_SayNumber : public Component {
    DESCRIBED(BT_SayNumber)
public:
    Ref<TextField> m_Input;
    void SayNumber();
    void Created() override;
};
}
namespace BT {
// Moves a long world along while it is held, and a good step when it is tapped; not there where the world ends
class BT_CameraScroll : public Touchable {
    DESCRIBED(BT_CameraScroll)
public:
    static inline Ref<BT_CameraScroll> Instance;
    float m_Speed = 0.1f;                                  // world units a frame
    void Created() override { Instance = this; }
    void OnTouchDown() override;
    void Frame() override;
private:
    float stepEnds = 0;
};
}
}
