#pragma once
#include "engine/content/Content.h"

namespace Veltrix::Duvorov {
// Makes what the whole game needs once in a run, such as the playing child's context, and goes.
// It is the first object of every game scene: the others find in their Created what it made.
class BootLoader : public Component {
    DESCRIBED(BootLoader)
public:
    std::shared_ptr<Template> prefab;
    bool m_KeepAlive = false;                              // what it makes stays when scenes change
    static inline std::vector<Ref<SceneObject>> uniqueInstances;
    static bool InstanceExist(const Template& prefab);
    void Created() override;
};
}
