#pragma once
#include <functional>

// Asked in every frame before the pointer hooks of colliders: true while a widget has the pointer
void SetPointerTaker(std::function<bool()> taker);
