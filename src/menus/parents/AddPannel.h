#pragma once
#include "engine/drawing/Renderer.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/touch/TouchManager.h"

namespace Veltrix::Duvorov::Core {
// One card of the stack below; only the front one can be read
class BT_AddPannel : public Component {
    DESCRIBED(BT_AddPannel)
public:
    Ref<SceneObject> m_Root;
    void Frame() override;
};

// A stack of cards to leaf through: one stands in the middle, those to come lie behind it, lower and fainter, those read higher
class AddPannel : public Component {
    DESCRIBED(AddPannel)
public:
    std::vector<Ref<BT_AddPannel>> m_LBtAdd, m_LBtAddLeft, m_LBtAddRight;          // the latter two the nearest first
    Ref<BT_AddPannel> m_Current;
    Ref<SceneObject> m_Center, m_Left, m_Right, m_BTLeft, m_BTRight;
    void Init();
    void Next();
    void Prec();
    Action ComputeAction(SceneObject& go, Vector3 p, float yRot, float alpha);
    Action ComputeAction(BT_AddPannel& bt, SceneObject& toGo, int v);              // v: -1 to the left, 0 into the middle, 1 to the right
    Action ComputeColorAct(SceneObject& go, Colour from, Colour to);
    void Start() override;
    void Enabled() override { ShowArrows(true); }
    void Disabled() override { ShowArrows(false); }
    void Frame() override { m_ActMgr.Update(); }
private:
    using Stack = std::vector<Ref<BT_AddPannel>>;
    void Step(Stack& from, SceneObject& to, int v);
    Action ShiftStacks(BT_AddPannel& leaving);
    void ShowArrows(bool on);
    ActionMgr m_ActMgr;
};

// Follows a finger up or down
class PannelSwipe {
public:
    void Begin();
    int Update();                                          // 1: went up, -1: down, 0: nothing new
    bool m_NextDone = false;                               // since the finger came down
private:
    bool m_UpdateDrag = false;
    Vector3 m_startDragPos, m_currenDragPos;               // in the view
};
// An arrow: a tap leads its own way, a swipe where it goes
class BT_AddNextPrec : public Touchable {
    DESCRIBED(BT_AddNextPrec)
public:
    Ref<AddPannel> m_Ctrl;
    int m_Sens = 1;                                        // less than 1: back
    bool m_AllowClick = true;
    void Next();
    void OnTouchDown() override;
    void OnTouchUp() override;
    void Frame() override;
private:
    PannelSwipe swipe;
};
// An area that can be swiped
class AddPanel_Drag : public Component {
    DESCRIBED(AddPanel_Drag)
public:
    Ref<AddPannel> m_Ctrl;
    Ref<Touchable> m_Tch;
    int m_Sens = 1;
    void Next();
    void Created() override;
    void Frame() override;
private:
    PannelSwipe swipe;
};
}
