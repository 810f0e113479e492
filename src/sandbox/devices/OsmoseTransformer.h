#pragma once
#include "creatures/items/BT_TetriBlock_Item.h"
#include "engine/bodies/Physics.h"
#include "foundation/actions/Composites.h"

// A machine with pockets for ones, tens and hundreds: a press on its button turns the rods in them into one written number
namespace Veltrix::Duvorov::Core::Furniture {
class OsmoseTrSlot : public Component {
    DESCRIBED(OsmoseTrSlot)
public:
    int m_TenPow = 0;
    Ref<BT_TetriBlock_Item> m_Nums;                        // the rod that stands in it
    BT_TetriBlock_Item* Nums() const { return m_Nums.get(); }
    bool Fit(const BT_TetriBlock_Item& rod) const;
    void Reject(BT_TetriBlock_Item& rod) const;
    void Reset();
    void TriggerLasts(const Contact& c) override;
    void TriggerEnded(const Contact& c) override;
};
class OsmoseTransformer : public Component {
    DESCRIBED(OsmoseTransformer)
public:
    std::vector<Ref<OsmoseTrSlot>> m_LSlot;                // ones first
    ActionMgr m_ActMgr;
    void ComputeTransform();
    Action ComputeTransformAction();
    void Start() override { m_ActMgr.Start(); }
    void Frame() override { m_ActMgr.Update(); }
private:
    Action Rise(OsmoseTrSlot& slot) const;
    void MakeBalls(int total) const;
};
class BT_OsmoseTr : public Component {
    DESCRIBED(BT_OsmoseTr)
public:
    Ref<Touchable> m_Tch;
    Ref<OsmoseTransformer> m_OsTr;
    void Start() override;
};
}
namespace Veltrix::Duvorov {
using Core::Furniture::OsmoseTransformer;
using Core::Furniture::OsmoseTrSlot;
}
