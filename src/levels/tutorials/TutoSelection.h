#pragma once
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
namespace Core::Tuto {
// Shows one of several animations: the gesture that a level teaches
class TutoSelection : public Component {
    DESCRIBED(TutoSelection)
public:
    std::vector<Ref<SceneObject>> tutos;
    void Select(const std::string& name);
    void DeselectAll();
};
}
using Core::Tuto::TutoSelection;
}
