#pragma once
#include "engine/drawing/Picture.h"
#include "engine/widgets/Widget.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov {
// One of the boxes under a parent is checked
class Checkbox : public Component {
    DESCRIBED(Checkbox)
public:
    std::shared_ptr<Picture> m_Checked, m_Unchecked;
    bool m_Value = true;
    void PointerDown() override;
    void Frame() override;
};
// A toggle that stands for all of a list
class MultiToogle : public Component { DESCRIBED(MultiToogle) public: Ref<Toggle> m_Toogle; std::vector<Ref<Toggle>> m_LToogle; bool m_Enableempty = false; void Refresh(); };
class BT_EnablerSwitcher : public Component {
    DESCRIBED(BT_EnablerSwitcher)
public:
    static inline Ref<BT_EnablerSwitcher> Instance;
    std::vector<Ref<SceneObject>> m_LGo;
    bool state = true;
    void Clic(bool b);
    void Restore() { Clic(true); }
    void Start() override { Instance = this; }
    void PointerDown() override { Clic(false); }
};
class BT_ActiveGO : public Touchable { DESCRIBED(BT_ActiveGO) public: Ref<SceneObject> m_GoToActive; bool m_Active = true; void OnTouchDown() override; };
class BT_OpenPanel : public Component { DESCRIBED(BT_OpenPanel) public: Ref<SceneObject> m_Panel; bool isDestroyer = false; void PointerUp() override; void ClosePanel(); };
class HideMap : public Touchable { DESCRIBED(HideMap) public: void OnTouchDown() override; };
class HideDecor : public Touchable { DESCRIBED(HideDecor) public: void OnTouchDown() override; };
class FormQuestion : public Component {
    DESCRIBED(FormQuestion)
public:
    Ref<TextLabel> m_Message;
    Ref<SceneObject> m_BTOk, m_BTCancel;
    static FormQuestion* Create(const std::string& message);
};
// Shows that something is going on
class Spinner : public Component {
    DESCRIBED(Spinner)
public:
    Ref<SceneObject> m_BackGround, m_Spinner, m_ButtonCancel;
    std::vector<SceneCall> m_CallBackStart, m_CallBackEnd;
    bool m_IsActive = false;
    void Active(bool value);
    void PhysicsStep() override;
};

// Turns the spinner while an operation runs, and shows its failure if there is a text for it
struct IErrorMessageBox { virtual ~IErrorMessageBox() = default; virtual void DisplayMessage(const std::string& textKey, float seconds) = 0; };
class PromiseSpinner : public Shared {
public:
    using ToMessage = std::function<std::string(std::exception_ptr)>;  // a text key, or nothing
    PromiseSpinner(IErrorMessageBox* box, Spinner* spinner) : m_ErrorMessage(box), m_Spin(spinner) {}
    Task<> SpinAround(std::function<Task<>()> operation, ToMessage errorToMessage);        // ends as the operation does
    void FailCallback(std::exception_ptr failure, const ToMessage& errorToMessage);
private:
    Ref<IErrorMessageBox> m_ErrorMessage;
    Ref<Spinner> m_Spin;
};
}
