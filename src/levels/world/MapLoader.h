#pragma once
#include "engine/objects/Component.h"
#include <map>
#include <string>

namespace Veltrix::Duvorov {
namespace Core::GameDesign {
// Builds what a scene of the world map holds, and leads from one to the next. Places keep what a child leaves in them;
// the planets' rooms are made anew each time.
class MapLoader : public Component {
    DESCRIBED(MapLoader)
public:
    static inline std::map<std::string, int> m_Dico;       // how often each place was entered, by its scene's name
    static inline std::string NextScene;                   // where the way out leads; set it, then call ExitScene

    static void ExitScene(int progression);                // 1: to the room ahead, -1: to the one behind, 0: elsewhere
    static void NextLevel();
    static void PreviousLevel();
    static void aaaa();                                    // it is dark: keeps the place and opens the next scene
    static std::string Planet();                           // scene of the present one: "ScDorazoz_Pyramid"
    static bool IsRoom();                                  // the child is on a planet
    void Start() override;
};
}
using Core::GameDesign::MapLoader;
}
