/*
 * Builds the services that the dragon's scene shares: the container, the reward book and the
 * factory, which is given that container.
 */
#include "modes/preschool/tutor/PreSchoolDirectoryServices.h"
#include "modes/preschool/dragon/DragonRequest.h"
#include "modes/preschool/rewards/RewardGenerator.h"
#include "modes/preschool/saves/FactoryRPS.h"

namespace Veltrix::Duvorov::Core::PreSchool {
void PreSchoolDirectoryServices::Created()
{
    // The empty deleter leaves the container to its owner.
    instantiator = std::shared_ptr<Container>(&Services(), [](auto*) {});
    m_RwdBk = std::make_shared<RewardBk>(std::make_shared<DragonCfMatcher>());
    m_Factory = std::make_shared<FactoryRPS>(instantiator);
    RewardGenerator fills(*m_RwdBk);
}
DESCRIBE(PreSchoolDirectoryServices, Component) {}
}
