#pragma once
#include "engine/base/Numbers.h"
#include "foundation/touch/Touchable.h"
#include <string>

// Buttons that lead from one scene of the world to another. What lies there is kept, and the basket comes along.
namespace Veltrix::Duvorov::Core::Menus::Interface {
class BT_OpenScene : public Touchable {
    DESCRIBED(BT_OpenScene)
public:
    std::string m_ToOpen;
    bool m_Stands = false;                                 // in the world, where swipes begin, too: only a tap opens it
    void OnTouchDown() override;
    void OnTouchUp() override;
    void Frame() override;                                 // the back key leads there, unless it stands in the world
private:
    void Open() const;
    Vector2 FingerPoint() const;                           // in the world
    Vector2 pressedAt;
};
}
