#pragma once
#include "creatures/Neighbours.h"
#include "creatures/items/BT_TetriBlock_Item.h"

namespace Veltrix::Duvorov {
// A shelf that takes along the rods that stand on it
class GoosePlateform : public Component, public IGoosePlateform {
    DESCRIBED(GoosePlateform)
public:
    struct OriInfo {
        Vector3 m_Pos;                                     // the rod's foot, seen from the shelf
        float ScaleRef = 0;                                // the camera's size at that moment
    };
    static inline Ref<GoosePlateform> Instance;
    std::vector<std::pair<Ref<BT_TetriBlock_Item>, OriInfo>> m_LBt;
    bool ContainOneItem(const std::vector<BT_Generic_Item*>& items) override;

    void Created() override;
    void TriggerLasts(const Contact& c) override;
    void TriggerEnded(const Contact& c) override;
    void LateFrame() override;
private:
    OriInfo Offset(const BT_TetriBlock_Item& rod) const;
    void Carry(BT_TetriBlock_Item& rod, const OriInfo& at) const;
    Collider* Volume() const;
    Vector3 _lastpos;
};
}
