#pragma once
#include "engine/drawing/Animator.h"
#include "engine/objects/SceneObject.h"
#include <map>

namespace Veltrix::Duvorov::Core::Tuto {
class TutoSelection;

// A child's first block world: a mole shows how to eat, then how to cut, and then that the world goes on to the right
class TutoFirst : public Component {
    DESCRIBED(TutoFirst)
public:
    enum class enumState {
        INIT, TRIGGER_TUTOEATING, START_TUTOEATING, TUTOEATING, END_TUTOEATING, TRIGGER_TUTOSLICING, START_TUTOSLICING, TUTOSLICING, END_TUTOSLICING,
        TRIGGER_TUTOSCROLLING, START_TUTOSCROLLING, TUTOSCROLLING, END_TUTOSCROLLING
    };
    enumState state = enumState::INIT;
    std::map<std::string, float> timers;                   // when something began
    float durationBeforeTutoEating = 1, durationBeforeTutoSlicing = 1, durationBeforeTutoScrolling = 1, durationBeforeHidingTuto = 1;
    Ref<SceneObject> world, animTuto;

    void CreateStartingTime(const std::string& name);
    float GetElapsedTimeSince(const std::string& name) const;
    bool IsTimerInitialized(const std::string& name) const { return timers.contains(name); }
    void Start() override;
    void Frame() override;
private:
    bool HasPassed(const std::string& since, float seconds) const { return GetElapsedTimeSince(since) > seconds; }
    int CountInWorld() const;
    void Show(const std::string& gesture);
    void PushTheWorld();
};

// Two buttons on one column: each press hands over to the other
class Tuto_ColOpened;
class Tuto_ColClosed : public Component {
    DESCRIBED(Tuto_ColClosed)
public:
    Ref<Animator> m_Animator;
    Ref<Tuto_ColOpened> Other;
    void PointerDown() override;
};
class Tuto_ColOpened : public Component {
    DESCRIBED(Tuto_ColOpened)
public:
    Ref<Animator> m_Animator;
    Ref<Tuto_ColClosed> Other;
    void PointerDown() override;
};
}
