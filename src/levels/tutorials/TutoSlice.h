#pragma once
#include "creatures/Neighbours.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "foundation/actions/ActionBase.h"

namespace Veltrix::Duvorov {
namespace Core::Tuto {
struct TutoSliceConfig : IConfig {
    std::optional<std::string> SliceHeight;                // where to cut, in cells from the rod's foot
    std::optional<std::string> RequestedNum;               // whole worth of the rod to mark
    TutoSliceConfig() { PrefabName = "TutoSlice"; }
};

// Shows on a rod where to cut it. Until the child has cut, that rod stays where it is and nobody eats.
class TutoSlice : public Component, public IConfigurable, public ITutoSlice {
    DESCRIBED(TutoSlice)
public:
    std::string SliceHeight, RequestedNum;
    Ref<BT_TetriBlock_Item> m_BloclOne;                    // the marked rod
    Ref<SceneObject> m_Scissors;                           // run along the line until the child does
    ActionMgr m_ActMgr;
    bool forceAnyone = false;                              // marks the first rod longer than 1

    bool CanConfig(const IConfig* config) const override { return dynamic_cast<const TutoSliceConfig*>(config); }
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override;
    void SetNum(BT_TetriBlock_Item* rod, int val);
    void Restore() override;                               // it was cut

    void Created() override { Instance = this; }
    void Start() override;
    void Frame() override;
    void Destroyed() override;                             // also with its rod: all may eat again
private:
    void FindRod();
    void Grow(float v);
    Action RunAlongTheLine();
    void MoveScissors(float way);
    bool isFromTheRight = false;
};
}
using Core::Tuto::TutoSlice;
using Core::Tuto::TutoSliceConfig;
}
