#pragma once
#include "creatures/items/BT_Generic_Item.h"

// What devices do with creatures that a finger holds
namespace Veltrix::Duvorov::HandOver {
bool IsMerging(BT_Generic_Item& item);                     // or gone already: whoever took it now would win or lose numbers
void LetGo(BT_Generic_Item& item);                         // who was near it shuts its mouth and floats on
void Drop(BT_Generic_Item& item);                          // it falls out of the hand
void Give(Touchable& old, Touchable& made);                // the finger goes on with the other one; letting go is no tap
}
