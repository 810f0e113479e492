#pragma once
#include "creatures/items/BT_Ball_Item.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "foundation/actions/Composites.h"

// Steps that make, stack, chain and remove creatures. Each does all its work the moment it starts.
// They put a template's own origin, the middle of a rod's lowest cell, at the given place.
namespace Veltrix::Duvorov {
class Act_CreateNumb : public ActionDelegate {
public:
    Act_CreateNumb(int value, Vector3 position, int power);
    static BT_TetriBlock_Item* Action(int value, Vector3 position, int power);     // null above 10
};

class Act_CreateNumbList : public ActionDelegate {
public:
    // Values from the lowest rod upward; the single value -10 is a ten that appears
    Act_CreateNumbList(std::vector<int> values, Vector3 position, BT_Generic_Item* linkfrom, BT_Generic_Item* linkto, int power, bool linkinside);
    static BT_Generic_Item* Action(std::vector<int>& values, Vector3 position, BT_Generic_Item* linkfrom, BT_Generic_Item* linkto, int power, bool linkinside);
    Ref<BT_Generic_Item> LastReturn;                       // the topmost rod made
    std::vector<int> values;
private:
    Ref<BT_Generic_Item> linkfrom, linkto;
};

class Act_CreateBallList : public ActionDelegate {
public:
    Act_CreateBallList(int number, Vector3 position, bool fold);
    static BT_Ball_Item* Action(int number, Vector3 position, bool fold);          // the first ball; the units stand at the position
    static void LinkBall(BT_Ball_Item* higher, BT_Ball_Item* lower);
};

class Act_DestroyNumb : public ActionDelegate {
public:
    explicit Act_DestroyNumb(SceneObject* creature);       // it can't be cut any more from now on
};
}
