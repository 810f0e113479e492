#pragma once
#include "engine/objects/Component.h"
#include "framework/scenes/SceneField.h"
#include "framework/scenes/Transitioners.h"

namespace Veltrix::Duvorov {
// On what the family layer has in another form: there it goes, or the components that are listed
class TamboroFamilyMode : public Component {
    DESCRIBED(TamboroFamilyMode)
public:
    std::vector<Ref<Component>> components;
    void Created() override;
};
// Leads on to another scene as soon as it starts, behind a cover if it has one
class SceneMonoLoader : public Component {
    DESCRIBED(SceneMonoLoader)
public:
    Ref<Transitions::SceneMonoTransitioner> transitioner;
    SceneFieldUtility::SceneField sceneField;
    void Start() override;
};
}
