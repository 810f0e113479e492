#pragma once
#include "modes/preschool/dragon/DragonRequest.h"
#include "modes/preschool/rewards/Reward.h"

namespace Veltrix::Duvorov::Core::PreSchool {
// The dragon's 39 lessons, from a rod of 1 to numbers of 1000. A lesson that went well leads to the next, another is repeated;
// every second one brings a gift: a place on the map or a thing for the shelf. Until that is opened the dragon asks for nothing.
class DragonTutor {
public:
    using Records = IConfigRequester::Configs;
    using RewardDel = std::function<RewardRef()>;
    struct Step {
        NumDisplayType m_StepDisplayType;
        int m_StepTreshold;                                // wishes that complete it
        int m_StepNbr, m_StepValueMin, m_StepValueMax;     // numbers of each wish, and their range; -1: fixed ones
        float m_StepTimer;                                 // seconds for each wish; -1: no limit
        RewardDel m_StartReward;                           // what lies there at its beginning, or none
        bool m_ResetStart;                                 // and again when it is repeated
        std::vector<std::vector<int>> m_StepLValues;       // of each wish
    };
    static constexpr int LastStep = 38;

    DragonTutor(const RewardBk& book, Dragon& dragon);
    DragonTutor(const DragonTutor&) = delete;
    int m_Count = 0;                                       // wishes met in this step
    int m_CurrentStep = 0;
    float m_TimeLastReward = 0;                            // since when the child works on the present wish
    int m_CountPbSolved = 0, m_RewardTreshold = 2;         // steps completed since the last gift, and how many bring one
    bool m_CurrentStepIsValid = true;                      // nothing went wrong in it

    int CurrentStep() const { return m_CurrentStep; }
    bool IsActive() const { return m_IsActive; }
    void Active(bool on);
    NumDisplayType GetCurrnetDisplyType() const { return Present().m_StepDisplayType; }
    Records GetNextRequest() const;
    Records GetRandomNumsConfig(int count, int min, int max) const;        // max isn't drawn
    Records GetInitialCondition();
    void SetCurrentStep(int step);
    void ReceiveWrongInput();
    RewardRef AnswerIsComplete();                          // the gift that it brings, or null
    RewardRef TakeGift();                                  // the next one, or null; until it is opened the dragon asks for nothing
    void Upgrade();
    void Downgrade();
    void SetRewardThresholProgression(int index);
    RewardRef GenerateInitinialConditions();               // the very numbers that this step will ask for
    std::string ToString() const;
private:
    const Step& Present() const { return m_LStep[size_t(m_CurrentStep)]; }
    void ConfigureTutor();
    void ComputeNumValues(Step& step);
    std::shared_ptr<IConfig> GetNumsConfig_LL(int value) const;
    void PlaceStartReward();
    RewardRef GetGenericReward();
    static std::string MaptoUnlock(int index);

    Ref<Dragon> m_Dragon;
    std::array<Step, LastStep + 1> m_LStep;
    bool m_IsActive = false;
};
}
