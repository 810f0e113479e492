#pragma once
#include "creatures/items/BT_Generic_Item.h"
#include "engine/drawing/Picture.h"
#include "foundation/actions/ActionBase.h"

namespace Veltrix::Duvorov {
// Of the scene-wide rules
struct NumTools {
    static Action Eat(BT_Generic_Item* eater, BT_Generic_Item* eaten);             // not yet started; the eaten chain goes
    static bool CanEat(const BT_Generic_Item*, const BT_Generic_Item*) { return true; }
    static void OpenMouth(BT_Generic_Item* item, bool open);
};

// Makes a creature where a level designer put it
class NumCreator : public Component {
    DESCRIBED(NumCreator)
public:
    NumType m_Type = NumType::BLOC;
    int m_Value = 0;
    bool m_TenPow = false;                                 // rods: one for each digit; balls: folded
    void Start() override;
};
// Keeps the rods' pictures loaded
class NumPreloader : public Component {
    DESCRIBED(NumPreloader)
public:
    std::vector<std::shared_ptr<Picture>> LTexNums;
    void Created() override;
};
// A container of prepared creatures that the game switches on when it needs them
class PreLoadedNums : public Component {
    DESCRIBED(PreLoadedNums)
public:
    void Start() override;
};
}
