#pragma once
#include "engine/objects/Component.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Map {
// On the way out of a place of the map: it leads back to the dragon's game. Who plays none goes home.
class BackToDragon : public Component { DESCRIBED(BackToDragon) public: void Created() override; };
}
