#pragma once
#include <functional>

// Asked in every frame before the pointer hooks of colliders: true while a widget has the pointer. `finger`: did a widget take
// this one, which comes down?
void SetPointerTaker(std::function<bool()> taker, std::function<bool(int)> finger);
