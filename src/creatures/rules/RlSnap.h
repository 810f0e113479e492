#pragma once
#include "creatures/items/BT_TetriBlock_Item.h"
#include "creatures/rules/RlDragNDrop.h"

namespace Veltrix::Duvorov {
// What stacking and merging side by side share: a partner in reach, a sparkle between the two, and a sound
class RlAttach : public RlDragNDrop {
public:
    Ref<BT_Generic_Item> m_Item, m_LastInChain, m_Selected;            // the dragged one, the lowest of its chain, the partner
    std::vector<Ref<BT_Generic_Item>> m_LAtRangeAtStart;               // in reach when the touch began: ignored until they leave it
    Ref<SoundSource> m_EtincelleEffect;

    void InitTouch() override;
    void ManualStart() override;
    void ManualEnd() override;
    bool WantToBeCurrent() override;
protected:
    virtual bool HasGoodPositionForSnap(BT_Generic_Item* item) = 0;
    virtual bool Accepts(BT_Generic_Item& item) = 0;
    void ShowFeedBack(Vector3 at);
    Vector3 Between() const;                               // the foot of the lowest item and the top of the partner
};

// Stacks a rod onto another one
class RlSnap : public RlAttach {
public:
    void ManualUpdate() override;
    void TouchUp() override;
    bool HasGoodPositionForSnap(BT_Generic_Item* item) override;
    Vector3 SnapFeedBack() const { return Between(); }
    Vector3 SnapPosition() const;
protected:
    bool Accepts(BT_Generic_Item& item) override;
};

// Points of a scene that can tell the nearest rod
class SnapPoint : public Component {
    DESCRIBED(SnapPoint)
public:
    Vector3 Offset;
    BT_TetriBlock_Item* GetSnapped() const;
};
class SlotScript : public Component {
    DESCRIBED(SlotScript)
public:
    static inline float SnappingDistance = 1;
    BT_TetriBlock_Item* GetSnapped() const;
};
}
