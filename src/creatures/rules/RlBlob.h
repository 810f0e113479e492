#pragma once
#include "creatures/rules/RlSnap.h"

namespace Veltrix::Duvorov {
// Merges a blob with a rod or blob that fits its side or its top
class RlBlob : public RlAttach {
public:
    enum { Nowhere, RightSide, LeftSide, OnTop };
    int SnapState = Nowhere;                               // where the dragged one stands beside the partner last tested
    void ManualUpdate() override;
    void TouchUp() override;
    bool HasGoodPositionForSnap(BT_Generic_Item* item) override;
    Vector3 SnapFeedBack() const { return Between(); }
    Vector3 SnapFeedBackBlob() const;
    Vector3 SnapPosition() const { return m_Selected->object().Position() + Vector3{1, 0, 0}; }
protected:
    bool Accepts(BT_Generic_Item& item) override;
};
}
