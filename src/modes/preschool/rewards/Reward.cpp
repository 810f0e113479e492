/*
 * Finds the first reward whose request matches the given records, and ignores a new one whose
 * request is already answered.
 */
#include "modes/preschool/rewards/Reward.h"

namespace Veltrix::Duvorov::Core::PreSchool {
RewardRef RewardBk::GetReward(const Reward::Records& records) const
{
    for (auto& reward : m_DRewards) if (ConfigRequester(m_ConfigMatcher, reward->m_LRequest).ConfigMatch(records)) return reward;
    return nullptr;
}
void RewardBk::RegisterReward(RewardRef reward) { if (!GetReward(reward->m_LRequest)) m_DRewards.push_back(std::move(reward)); }
}
