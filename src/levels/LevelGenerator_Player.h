#pragma once
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
namespace Core::GameDesign {
// Builds the present level of the catalogue when its scene begins, and leads to the next
class LevelGenerator_Player : public Component {
    DESCRIBED(LevelGenerator_Player)
public:
    static inline Ref<LevelGenerator_Player> Instance;
    void Next();
    void Replay();
    void Start() override;
    void Frame() override;
private:
    bool m_IsOver = false;                                 // the last level is behind
};
}
using Core::GameDesign::LevelGenerator_Player;
}
