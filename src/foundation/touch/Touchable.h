#pragma once
#include "engine/objects/Component.h"
#include "engine/device/Input.h"
#include "foundation/utilities/Callback.h"

namespace Veltrix::Duvorov {
class TouchManager;

// The base of everything a child can press
class Touchable : public Component {
    DESCRIBED(Touchable)
public:
    int m_ID = -1;                                         // of the finger that pressed it
    bool Started = false;                                  // it has registered with the dispatcher
    Callback m_TouchDown, m_TouchUp, m_TouchOver, m_ClickedUp, m_Dragged, m_DraggedStart, m_Staionnary;
    bool m_Draged = false;                                 // since the last touch-down
    bool m_IsHoldLast = false, m_IsHold = false;
    TouchManager* m_TouchMgr = nullptr;

    virtual void OnTouchDown();
    virtual void OnTouchUp();                              // a press without any drag is a click
    virtual void OnDrag();
    virtual void OnStationnary();
    virtual void OnTouchOver();                            // in every frame in which the press continues
    virtual void ManualUpdate() {}

    bool IsHold() const { return m_IsHold; }
    bool IsTouchedUp() const { return isTouchedUp; }       // for the one frame in which the hold ended
    void SetIsTouchedUp(bool v) { isTouchedUp = v; }
    static bool IsFingerDown(int id);
    static Touch getTouchFromFingerID(int id);             // all zeros when there is none
    Vector3 GetMyTouchPosition() const;                    // pixels; the mouse's for one without a finger

    void Frame() override;
    void LateFrame() override;
    void Destroyed() override;
private:
    bool isTouchedUp = false;
};
}
