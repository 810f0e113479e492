#pragma once
#include "creatures/animation/FlashManager.h"
#include "foundation/actions/ActionBase.h"
#include "creatures/designs/DesignFactories.h"

namespace Veltrix::Duvorov {
// What a block world shares: its running sequences, who is drawn in front, and the makers of its things
class NumSceneDirectoryServices : public Component {
    DESCRIBED(NumSceneDirectoryServices)
public:
    static inline Ref<NumSceneDirectoryServices> Instance;
    ActionMgr actionManager;
    FlashManager flashManager;
    Instantiator instantiator;
    std::shared_ptr<FactoryRDesign> designFactory;
    static ActionMgr* Actions() { return Instance ? &Instance->actionManager : nullptr; }

    void Created() override;
    void Frame() override;
    void PhysicsStep() override { actionManager.FixedUpdate(); }
};
// The controller of the present scene
class ScBase : public Component {
public:
    static inline Ref<ScBase> Instance;
    void BaseStart() { Instance = this; }
    virtual void BaseUpdate() {}
    virtual void BaseFixedUpdate() {}
};
}
