#pragma once
#include "foundation/touch/Touchable.h"
#include "modes/runner/character/NewPerso.h"

// What the child holds: a row of numbers, and a button that makes the runner faster
namespace Veltrix::Duvorov::Core::Runner {
class RN_Keyboard : public Touchable {
    DESCRIBED(RN_Keyboard)
public:
    static inline Ref<RN_Keyboard> Instance;
    static inline float m_LastClickTime = 0;               // of anything that a finger did here
    std::vector<Ref<SceneObject>> m_ATouche;               // from left to right: 1, 2, 3 ...
    std::vector<float> m_AYTarget;
    int m_LastUpY = -1, nbTouchesToShow = 10;              // the key that is held; keys in use
    int FindHeadUnderTouch() const;                        // -1: beside the row
    void HighlightTouch(int index, bool active);
    void HighlightAllTouches(bool active);
    void KeyReleased();
    void SendTouchY(int index, float value) { if (index >= 0 && index < int(m_AYTarget.size())) m_AYTarget[size_t(index)] = value; }
    void SendAllTouchDown() { std::ranges::fill(m_AYTarget, 0.0f); }
    void Created() override;
    void Frame() override;
    void PhysicsStep() override;
    void Disabled() override { KeyReleased(); }
    void OnTouchDown() override;
    void OnDrag() override;
    void OnTouchUp() override;
private:
    void Hold(int key);
    int finger = -1;                                       // whose number is held
    float fit = 1;                                         // keys of a narrow window are smaller
};
class RunnerBooster : public Touchable {
    DESCRIBED(RunnerBooster)
public:
    static inline Ref<RunnerBooster> Instance;
    float m_Coeff = 1, bonus = 1;
    bool isHold = false;
    void Created() override { Instance = this; }
    void Frame() override;
    void OnTouchOver() override;
};
// Chooses faces or digits on the keys. Playing with as many fingers as the number is withdrawn: its button hides.
class BT_ChangeInputFinger : public Touchable {
    DESCRIBED(BT_ChangeInputFinger)
public:
    using InputStyle = NewPerso::InputStyle;
    Ref<SceneObject> m_HeadKeyboard, m_NumberKeyboard;
    InputStyle m_InputStyle = InputStyle::HeadKeyboard;
    Ref<SceneObject> m_PopUpChooseInput, m_PopUpMultiTouch, m_PopUpMultiTouch2;
    bool m_KeyboardSetOnce = false, m_AllowPopup = false;
    Ref<SceneObject> m_OffVersion;
    static bool IsMultitouchControlEnabled() { return false; }
    static void RefreshAllSelected(InputStyle style);
    void ShowKeyboard();
    void SelectMe();
    void Select();
    void Clicked() { if (m_PopUpMultiTouch) m_PopUpMultiTouch->SetActive(true); }
    void OpenSecondView() { if (m_PopUpMultiTouch2) m_PopUpMultiTouch2->SetActive(true); }
    void Created() override;
    void PhysicsStep() override;
    void OnTouchUp() override;
};
// The pages that introduce it
class BT_CloseAndOpenNext : public Component { DESCRIBED(BT_CloseAndOpenNext) public: Ref<SceneObject> m_Next; void PointerDown() override; };
class BT_CloseParent : public Component { DESCRIBED(BT_CloseParent) public: void PointerUp() override { object().Parent()->SetActive(false); } };
class BT_MultitouchHelp : public Component { DESCRIBED(BT_MultitouchHelp) public: Ref<BT_ChangeInputFinger> m_Target; void PointerDown() override { if (m_Target) m_Target->OpenSecondView(); } };
}
