#pragma once
#include "creatures/Neighbours.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/base/Routine.h"

namespace Veltrix::Duvorov {
namespace Core::Menus {
// Controls a block world with a goal: every receptor holds what it waits for, or all grumpy creatures are calmed. In the
// planets' rooms the rock then gives way, and once all stars are in the purse the view glides on.
class ScTetriBlock : public ScBase, public IScTetriBlock {
    DESCRIBED(ScTetriBlock)
public:
    Ref<SceneObject> Rocher, Sortie;                       // what closes the way on, and the open way
    bool m_IsLevelFinished = false;                        // set once
    static inline int IntroCameraDirection = 0;            // how the child came: 1 from behind, -1 from ahead, 0 neither
    Ref<NumSceneDirectoryServices> m_NSDS;
    void Created() override;
    void Start() override;
    void Frame() override { BaseUpdate(); }
    void BaseUpdate() override;
private:
    void EnterRoom();
    static void BringBasket();
    bool IsSolved() const;
    Routine StepSuccess();
    Routine StepExit();
    bool goesOn = false;
};
class ScTemplate : public ScTetriBlock { DESCRIBED(ScTemplate) public: Ref<SceneObject> m_CoinCounter; };
}
using Core::Menus::ScTetriBlock;
}
