#pragma once
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov::Core::TetriBlock {
// The steps of the first lesson: shows one object for each, and goes on to another step at once or after a while
class StepManager : public Component {
    DESCRIBED(StepManager)
public:
    static inline Ref<StepManager> Instance;
    static inline int askMode = 0;                         // the step last asked for
    static inline float askWait = 0;                       // and in how many seconds
    std::vector<Ref<SceneObject>> m_GO;                    // the first is seen during step 0, and so on
    int CurrentMode = -1;
    float StartModeTime = 0;
    void SetMode(int i);
    void WaitAndSet(float wait, int i);                    // one request waits at a time; only one for a later step replaces it
    void Created() override { Instance = this; }
    void Frame() override;                                 // the back key skips the lesson
private:
    Routine Go();
};
}
