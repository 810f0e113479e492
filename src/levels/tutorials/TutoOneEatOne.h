#pragma once
#include "creatures/Neighbours.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "foundation/actions/ActionBase.h"
#include "sandbox/props/Props.h"

namespace Veltrix::Duvorov {
namespace Core::Tuto {
// A hungry 1: it stays where it is and holds its mouth open until it has eaten
class TutoOneEatOne : public Props, public ITutoOneEatOne {
    DESCRIBED(TutoOneEatOne)
public:
    ActionMgr m_ActMgr;
    void SetNum(BT_TetriBlock_Item* rod);
    void Config_LL(const std::shared_ptr<IConfig>&) override {}        // it finds its rod by itself
    void Start() override;
    void Frame() override;
    void Destroyed() override;
private:
    void StayInView();
};
}
using Core::Tuto::TutoOneEatOne;
}
