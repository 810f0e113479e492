#pragma once
#include "engine/drawing/Renderer.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
// One of two arrows that take the view sideways, a whole screen at a time, as far as screens were opened
class BT_ArrowCamera : public Touchable {
    DESCRIBED(BT_ArrowCamera)
public:
    ActionMgr m_ActionMgr;
    bool m_IsRightArrow = true;
    float m_TimeOfLastAction = 0;
    // Of both arrows, and of the next scene too, unless it restores its own
    static inline int m_DorazoZcreenOnRight = 0, m_DorazoZcreenOnLeft = 0;         // screens that were opened
    static inline int m_CurrentScreenPos = 0;              // negative: to the left
    static inline float m_MinStartingPos = 0, m_MaxStartingPos = 0;
    static inline Ref<SceneObject> m_MinGO, m_MaxGO;       // how far the view may go

    static void OpenOneScreen(bool right);
    static void SetMinAndMaxPosition();
    static float ComputeScreenDecal(bool right);           // the width of a screen, negative to the left
    static float ComputeCamPos(int index);                 // x of the view on that screen
    void UpdateShowArrow();
    void OnTouchDown() override;
    void Created() override;
    void Frame() override;
    void PhysicsStep() override { m_ActionMgr.FixedUpdate(); }
};
}
