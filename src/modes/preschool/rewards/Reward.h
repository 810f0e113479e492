#pragma once
#include "foundation/records/ConfigRequester.h"
#include "foundation/utilities/Callback.h"

namespace Veltrix::Duvorov::Core::PreSchool {
// What the play area receives: creatures, tools, things, another view, and perhaps something that then happens
struct Reward {
    using Records = IConfigRequester::Configs;
    Records m_LRequest;                                    // earn it, in the reward book
    Records m_LRewards;
    Callback m_Event;
    explicit Reward(std::function<void()> event) { m_Event = std::move(event); }
    explicit Reward(Records rewards) : m_LRewards(std::move(rewards)) {}
    Reward(Records request, Records rewards) : m_LRequest(std::move(request)), m_LRewards(std::move(rewards)) {}
};
using RewardRef = std::shared_ptr<Reward>;

// Which numbers the vortex rewards, and how
class RewardBk {
public:
    explicit RewardBk(std::shared_ptr<IMatcherConfig> matcher) : m_ConfigMatcher(std::move(matcher)) {}
    RewardRef GetReward(const Reward::Records& records) const;             // the first whose request covers them, or null
    void RegisterReward(RewardRef reward);                                 // the first for a request stays
    void RegisterReward(const Reward::Records& request, const Reward::Records& rewards) { RegisterReward(std::make_shared<Reward>(request, rewards)); }
    void AddRewards(const std::vector<RewardRef>& rewards) { for (auto& reward : rewards) RegisterReward(reward); }
private:
    std::shared_ptr<IMatcherConfig> m_ConfigMatcher;
    std::vector<RewardRef> m_DRewards;                     // in the order in which they came
};
}
