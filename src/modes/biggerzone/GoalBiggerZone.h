#pragma once
#include "engine/content/Content.h"
#include "levels/tutorials/IGoalBiggerZone.h"
#include "sandbox/toolbox/BT_Toolbox_Warp.h"

namespace Veltrix::Duvorov {
struct GoalBiggerZoneStep {
    int m_NeededNum = 0, m_ToolBoxReward = 0;              // the size to reach; the rod that the pipe gives meanwhile
    std::vector<std::shared_ptr<Template>> m_GOReward;     // one of them falls down when the stage begins
    std::shared_ptr<Template> GetRandomReward() const;
};
// What the child builds up to: first 10, then 100 from ones, twos, threes. Each ten is celebrated.
class GoalBiggerZone : public Component, public IGoalBiggerZone {
    DESCRIBED(GoalBiggerZone)
public:
    static inline Ref<GoalBiggerZone> Instance;
    Ref<BT_ToolBox_Specific> m_ToolBox;                    // its parent hangs on the screen
    std::vector<GoalBiggerZoneStep> m_LStep;
    float lastNextTime = -1;                               // when the stage began
    float m_StartTime = -1, startVal = 0, endVal = 0;      // the pipe's slide; -1: none
    Ref<SceneObject> m_GOBT;                               // leads to the next stage
    Ref<SceneObject> m_Garland;                            // hangs where the tower shall end
    int m_TargetSize = 100;
    std::shared_ptr<Template> m_Fireworks1, m_Fireworks2;
    int lastHeight = 0;
    bool HasPlayOnce = false;                              // the cheer of this stage

    void NextState();
    void LaunchAnimationGoOut() override;
    void LaunchAnimationGoIn() override;
    static bool isSomeoneEating();
    bool CheckEndCondition();
    void ShowBTRestart();
    static void CleanScene();
    void Firework(int i);
    static std::vector<std::shared_ptr<Template>> GetLGO(const std::vector<std::string>& names);

    void Created() override;
    void Start() override;
    void Frame() override;
private:
    void UpdateAnim();
    void Slide(float from, float to);
    void CelebrateTens();
    const GoalBiggerZoneStep& Step() const { return m_LStep.at(size_t(m_CurrentStep)); }
};
}
