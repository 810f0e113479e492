#pragma once
#include "creatures/Neighbours.h"
#include "creatures/services/NumSceneDirectoryServices.h"

namespace Veltrix::Duvorov {
namespace Core::Menus {
// Controls a block world with a goal: once every receptor holds what it waits for, a stone door rumbles
class ScTetriBlock : public ScBase, public IScTetriBlock {
    DESCRIBED(ScTetriBlock)
public:
    bool m_IsLevelFinished = false;                        // set once
    static inline int IntroCameraDirection = 0;            // how the child came: 1 from behind, -1 from ahead, 0 neither
    Ref<NumSceneDirectoryServices> m_NSDS;
    void Start() override;
    void Frame() override { BaseUpdate(); }
    void BaseUpdate() override;
private:
    static void BringBasket();
};
class ScTemplate : public ScTetriBlock { DESCRIBED(ScTemplate) public: Ref<SceneObject> m_CoinCounter; };
}
using Core::Menus::ScTetriBlock;
}
