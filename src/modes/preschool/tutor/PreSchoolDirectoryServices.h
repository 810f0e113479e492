#pragma once
#include "creatures/designs/DesignFactories.h"
#include "modes/preschool/rewards/Reward.h"

namespace Veltrix::Duvorov::Core::PreSchool {
// What the dragon's world shares. It stands before all that asks it.
class PreSchoolDirectoryServices : public Component {
    DESCRIBED(PreSchoolDirectoryServices)
public:
    Instantiator instantiator;
    std::shared_ptr<RewardBk> m_RwdBk;
    std::shared_ptr<FactoryRegistry<IConfigurable>> m_Factory;
    void Created() override;
};
}
