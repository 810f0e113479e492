/*
 * Restarts the dragon's current step on touch, unless the button itself appeared less than 0.7
 * seconds ago.
 */
#pragma once
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::PreSchool {
class Dragon;

// Begins the dragon's present step again
class BT_DragonResetStep : public Touchable {
    DESCRIBED(BT_DragonResetStep)
public:
    Ref<Dragon> m_Dragon;
    void OnTouchDown() override;
    void Enabled() override;
private:
    float shownAt = 0;
};
}
