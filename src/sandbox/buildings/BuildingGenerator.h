#pragma once
#include "engine/drawing/Text.h"
#include "sandbox/buildings/BuildingBase.h"

namespace Veltrix::Duvorov::Core::Building {
inline namespace Generator {
// A place where a generator puts its goods
class BuildingGeneratorSlot : public BuildingBase {
    DESCRIBED(BuildingGeneratorSlot)
public:
    std::shared_ptr<EconomicData> m_Output = std::make_shared<EconomicData>(1, "Star");
    Ref<SceneObject> m_Slot;                               // what lies there
    bool AskReset = false;                                 // it was taken away
    bool isFull = false, lastIsFull = false;
    Ref<SceneObject> m_Particle;                           // twinkles while something lies there
    void Do() override;
    void Firework() { Sparkle("Prefab/Fx/Firework"); }
    void FireworkLoop() { m_Particle = Sparkle("Prefab/Fx/FireworkLoop"); }
    void Start() override { Fill(); }
    void Frame() override;
    void Disabled() override;                              // the machine has a new look: what lies ready drops to the ground
private:
    SceneObject* Sparkle(const char* effect) const;
};
// Makes goods by itself: a clock counts down, then they lie there until the child has taken all
class BuildingGenerator : public Component {
    DESCRIBED(BuildingGenerator)
public:
    float m_TimeStart = 0, m_Duration = 3;                 // -1: the clock stands
    Ref<TextLabel> m_TextMesh;
    std::vector<Ref<BuildingGeneratorSlot>> m_Slot;
    float f = 0;                                           // seconds left
    void StartTime();
    void StopTimer() { m_TimeStart = -1; }
    void ResetTimer();
    void OnTimerEnd();
    void OnTimerChange();
    void Start() override { StartTime(); }
    void Frame() override;
private:
    void ShowTime(bool on) const;
    bool ticked = false;
};
}
}
