#pragma once
#include "creatures/animation/SWF_Animation.h"

namespace Veltrix::Duvorov {
// Who is drawn in front: the creature held or stacked last. List order becomes depth once a frame.
class FlashManager {
public:
    FlashManager() { m_Instance = this; }
    FlashManager(const FlashManager&) = delete;
    ~FlashManager() { if (m_Instance == this) m_Instance = nullptr; }
    void Add(SWF_Animation* t);
    void Remove(SWF_Animation* t);
    void ShowOnTop(SWF_Animation* t);
    void UpdatePriority();
    std::vector<Ref<SWF_Animation>> m_LTetriblock;         // the first in front
    static inline FlashManager* m_Instance = nullptr;
};

// Plays the movie that its object is named after
class SWFTest : public SWF_Animation {
    DESCRIBED(SWFTest)
public:
    int num = 0;
    void Start() override { LoadByName(3); }
};
}
