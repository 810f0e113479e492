#pragma once
#include "engine/objects/Component.h"

namespace Veltrix::Duvorov {
// On objects that are there only where the service layer has a menu of sessions, or only where it has none
class ProfileSessionMenuVisibilityComponent : public Component {
    DESCRIBED(ProfileSessionMenuVisibilityComponent)
public:
    bool m_WithMenu = true;
    void Start() override;
};
// On objects that the professional edition does without
class DisableInProComponent : public Component {
    DESCRIBED(DisableInProComponent)
public:
    static bool IsPro();
    void Start() override;
};
}
