#pragma once
#include "foundation/actions/ActionBase.h"
#include "foundation/touch/TouchManager.h"
#include "levels/tutorials/IGoalBiggerZone.h"

// A hand that shows where to tap, until the child has tapped there
namespace Veltrix::Duvorov::Core::Tuto {
class HandTutorial : public Component {
    DESCRIBED(HandTutorial)
public:
    Ref<SceneObject> m_Hand;
    ActionMgr m_ActMgr;
    Ref<TouchableRetention> m_TR;                          // what the child has touched just now
    bool m_IsDone = false;
    void Start() override;
protected:
    void ShowTap(Vector3 place, float before, float after, std::function<void()> then = nullptr);
    void Hide(std::function<void()> then = nullptr);
};
// It taps the first creature in the first lesson
class TutoClicFirstMozzle : public HandTutorial {
    DESCRIBED(TutoClicFirstMozzle)
public:
    Ref<SceneObject> m_Target;
    void Activate();
    void DeActivate() { Hide(); }
    void Frame() override;
};
// One that comes when the child has waited for a while, and comes again
class PatientHandTutorial : public HandTutorial {
    DESCRIBED(PatientHandTutorial)
public:
    Ref<SceneObject> m_Pipe;                               // what it points at
    float m_TimeToWait = 1, m_TimeRepeat = 2, m_Timer = 0, m_TimeStamp = 0;
    void Start() override;
protected:
    void ShowAfterAWhile(float below);
};
// The way home, for a child that has finished its first tower
class TutoClicBack : public PatientHandTutorial {
    DESCRIBED(TutoClicBack)
public:
    Ref<IGoalBiggerZone> m_GBZ;
    void Start() override;
    void Frame() override;
};
// The pipe, in the child's first game with a list of levels
class TutoClicPipe : public PatientHandTutorial {
    DESCRIBED(TutoClicPipe)
public:
    Ref<SceneObject> m_BtBack;                             // pops in once the pipe was found
    bool m_TutoIsFinished = false;
    TutoClicPipe() { m_TimeToWait = 10; }
    void Start() override;
    void Frame() override;
private:
    bool isUp = false;                                     // the curtain, in the last frame
    void Finish();
    void ShowBackButton();
};
}
