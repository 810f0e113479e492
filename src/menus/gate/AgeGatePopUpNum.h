#pragma once
#include "engine/drawing/Text.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/widgets/Layout.h"
#include "menus/gate/AgeGatePopUp.h"
#include "shell/texts/TextManager.h"

namespace Veltrix::Duvorov::AgeGate::Scripts {
class BT_AgeGateNum;

// The gate for those who can read: two digits stand there as words and are to be pressed in that order
class AgeGatePopUpNum : public AgeGatePopUp {
    DESCRIBED(AgeGatePopUpNum)
public:
    Ref<TextLabel> m_Title, m_Content, m_LabelX, m_LabelY;
    Ref<SceneObject> m_Root, m_Quad;                       // hidden while it is closed
    Ref<CamOrthoSync> m_CamOrthoSync;                      // lets go of the root's size while that pops up
    std::vector<Ref<BT_AgeGateNum>> m_LBT;

    void Open(PassThroughAction action, const std::string& callingButton) override;
    void Reset() override;
    void Randomize();
    void Test(int value);                                  // of the digit that was pressed
    void Created() override;
    void Frame() override { m_ActMgr.Update(); }
private:
    void PopUp();
    void Show(bool on);
    std::shared_ptr<Localization::TextManager> textManager;
    ActionMgr m_ActMgr;
    std::string m_CallingButton;
    bool m_CamOrthoSyncWasOn = false;
    int m_NbTestsSinceRandomize = -1, m_PrecValue = -1, m_TestX = 0, m_TestY = 0;
    static constexpr int m_NbTestsBeforeRandomize = 2;
};
// One of its nine digits
class BT_AgeGateNum : public Touchable {
    DESCRIBED(BT_AgeGateNum)
public:
    Ref<AgeGatePopUpNum> m_AgeGate;
    int m_Value = 1;
    void Init();
    void OnTouchUp() override;
    void Frame() override;
private:
    void SetDepth(float z);
    ActionMgr m_ActMgr;
};
class BT_CloseAgeGateNum : public Touchable {
    DESCRIBED(BT_CloseAgeGateNum)
public:
    Ref<AgeGatePopUpNum> m_AgeGate;
    void OnTouchUp() override;
    void LateFrame() override;
};
}
