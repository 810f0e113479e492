#pragma once
#include "framework/scenes/Transitioners.h"

namespace Veltrix::Duvorov {
// The one way out of the games and into another child's: to a login, a menu, or a game that begins anew. A change of game
// under way arrives first, and none begins meanwhile; then the scene saves, the screen turns, and the playing child's context ends.
struct GameExit {
    static Task<> Load(std::string scene);                 // whoever calls has covered the screen
    static Task<> Load(std::string scene, std::shared_ptr<Transitions::ITransitioner> cover);
};
}
