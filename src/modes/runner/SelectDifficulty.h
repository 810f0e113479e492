#pragma once
#include "engine/widgets/Widget.h"

namespace Veltrix::Duvorov::Core::Runner {
// A button for one of the four difficulties, and which of them is chosen. They differ in speed.
class SelectDifficulty : public Component {
    DESCRIBED(SelectDifficulty)
public:
    static inline int m_DifficultyLevel = 1, m_DifficultyLastLaunch = 1;           // 0 to 3; the latter: of the level as it was built
    int m_Difficulty = 0;
    static void InitDifficulty();
    static float Getcoeff();
    static void OnLaunchLevel() { m_DifficultyLastLaunch = m_DifficultyLevel; }
    static void OnTiretteOpen();
    static void OnTiretteClose();
    static void DisableAll();
    static void SelectOne(int i, const std::string& methode);
    void PointerDown() override;
};
// Carries the speed from a slider to the runner
class RN_SliderSpeed : public Component {
    DESCRIBED(RN_SliderSpeed)
public:
    static inline Ref<RN_SliderSpeed> Instance;
    Ref<Slider> m_Slider;
    void Created() override;
    void Frame() override;
};
}
