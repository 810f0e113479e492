#pragma once
#include "engine/bodies/Physics.h"
#include "engine/device/Sound.h"
#include "foundation/touch/Touchable.h"

// What the dragon's mouth and the whirl share
namespace Veltrix::Duvorov::Core::PreSchool {
bool IsHeld(const Touchable& t);                           // a creature: anywhere along its chain
// Of a creature only the touch area counts: its solid box moves in depth when it is taken or let go. A gift is no food.
bool CountsAsFed(const Contact& c);
void End(Ref<SoundSource>& sound);
}
