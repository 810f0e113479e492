#pragma once
#include "engine/drawing/Animator.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
// A button that wants to be held, so that no child leaves a game by accident. Its object's name says what it does:
// "BT_Restart" begins the level anew, "BT_UnZoom" shows more while it is held, "Good" leads to the next level at once;
// "BT_Home", "BT_MenuTeacher" and "BT_Map" lead to other scenes.
class BT_Back : public Touchable {
    DESCRIBED(BT_Back)
public:
    Ref<Animator> loadAnim;                                // shows how long it still has to be held
    void Created() override;
    void OnTouchDown() override;
    void OnTouchUp() override;
    void Frame() override;
private:
    bool IsFingerInside() const;
    void ShowLoad(bool on);
    void Click();
    void HoldAction();
    void ReleaseAction();
    float m_start = 0;                                     // 0: not held
    float m_UnZoom_CamInitSize = 0;
    Vector3 m_UnZoom_CamInitPos;
};
}
