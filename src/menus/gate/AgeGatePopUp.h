#pragma once
#include "foundation/touch/IHasBackKey.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::AgeGate::Scripts {
// Keeps children out of what is for grown-ups: runs an action once somebody has passed. This one wants a finger held still
// for three seconds. A scene has one gate.
class AgeGatePopUp : public Component, public IHasBackKey {
    DESCRIBED(AgeGatePopUp)
public:
    using PassThroughAction = std::function<void()>;
    static inline Ref<AgeGatePopUp> Instance;
    Ref<Touchable> m_Tch;                                  // to be held

    virtual void Open(PassThroughAction action, const std::string& callingButton);
    virtual void Reset();                                  // closes it; the action is forgotten
    bool IsOpened() const { return m_IsOpen; }
    bool IsOpen() const override { return IsOpened(); }
    void InvokeAction() { if (auto action = m_Action) action(); }
    void ClearAction() { m_Action = nullptr; }
    void Created() override { Instance = this; }
    void Frame() override;
protected:
    PassThroughAction m_Action;
    bool m_IsOpen = false;
private:
    void TouchDown();
    void TouchUp() { Reset(); }
    double m_StartInputTime = 0;                           // 0: nobody holds it
    static constexpr double m_InputDuration = 3;
};
// Covers the screen behind a gate that is held: a touch beside it closes it
class AgeGateLocker : public Touchable {
    DESCRIBED(AgeGateLocker)
public:
    Ref<AgeGatePopUp> m_AgeGate;
    void Frame() override;
    void OnTouchUp() override;
};
}
namespace Veltrix::Duvorov { using AgeGate::Scripts::AgeGatePopUp; }
