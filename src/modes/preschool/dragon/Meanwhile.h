#pragma once
#include "modes/preschool/dragon/Dragon.h"

// Until the tutor, its rewards and the effects have landed: a dragon that wants a 2, then a 3 and a 1, then a 4
namespace Veltrix::Duvorov::Core::PreSchool {
struct Reward;
struct DragonTutor {
    int count = 0;
    static std::shared_ptr<IConfig> Number(int v) { auto r = std::make_shared<NumConfig>(); r->Value = r->FullValue = v; return r; }
    IConfigRequester::Configs GetNextRequest() const
    {
        std::vector<std::vector<int>> all{{2}, {3, 1}, {4}, {1, 2, 5}, {30}, {23}, {1000}, {7}, {8}, {9}};
        IConfigRequester::Configs records;
        for (int v : all[size_t(count) % all.size()]) records.push_back(Number(v));
        return records;
    }
    NumDisplayType GetCurrnetDisplyType() const { return count == 4 ? NumDisplayType::HEAD : count == 5 ? NumDisplayType::OSMOSE : count == 6 ? NumDisplayType::WRITE : NumDisplayType::FULLROD; }
    int CurrentStep() const { return count; }
    void SetCurrentStep(int step) { count = step; }
    void ReceiveWrongInput() {}
    std::shared_ptr<Reward> AnswerIsComplete() { ++count; return nullptr; }
    bool IsActive() const { return true; }
};
}
