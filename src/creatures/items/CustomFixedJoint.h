#pragma once
#include "creatures/items/BT_TetriBlock_Item.h"

namespace Veltrix::Duvorov {
// Holds a rod below another one. Only the top rod of a stack falls and meets others; it carries the rest.
class CustomFixedJoint : public Component {
    DESCRIBED(CustomFixedJoint)
public:
    Ref<Body> connectedBody;                               // of the rod below
    Vector3 m_OffsetPos;                                   // from centre to centre
    bool isPassive = false;
    Ref<BT_TetriBlock_Item> bti;                           // its own rod

    void Refresh();
    void Kill();                                           // the rod below gets its physics back
    void UpdatePosition();
    BT_Generic_Item* Held() const;

    void Start() override { Refresh(); }
    void LateFrame() override { UpdatePosition(); }
    void Destroyed() override { Kill(); }
};
}
