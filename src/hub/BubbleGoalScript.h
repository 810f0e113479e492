#pragma once
#include "engine/base/Routine.h"
#include "engine/objects/Component.h"

namespace Veltrix::Duvorov::Core {
// The bubble that names a level's goal: one to three numbers, each as digits or as a Mozzle's head ("3+h4")
class BubbleGoalScript : public Component {
    DESCRIBED(BubbleGoalScript)
public:
    Ref<SceneObject> m_BG;
    static inline Ref<BubbleGoalScript> Instance;
    std::string m_Goal;
    float m_LastTick = 0;                                  // when the background last moved

    void Init(const std::string& goal);                    // shows and speaks it; "" hides the bubble
    void Tilt();                                           // bounces
    void ShowHead(SceneObject* head, int n, const std::string& slot, bool isPicture);
    void Created() override;
    void Frame() override;
private:
    void Reset();
    Routine SayInTurn(std::vector<std::string> sentence);
};
}
namespace Veltrix::Duvorov { using Core::BubbleGoalScript; }
