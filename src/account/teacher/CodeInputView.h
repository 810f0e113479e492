#pragma once
#include "account/teacher/TeacherMode.h"
#include "engine/widgets/Widget.h"
#include "framework/views/View.h"
#include "menus/gate/AgeGatePopUp.h"

// Keys with digits, on which a grown-up types a code
namespace Veltrix::AccountServices::TeacherAccess::Views {
using nimbal::ViewSystem::View;

class CodeInputKeyView : public View {
    DESCRIBED(CodeInputKeyView)
public:
    Event<CodeInputKeyView&> onTouched;
    int Value() const { return value; }
    void SetValue(int digit);                              // also its text, if it has one, and its object's name
    void Start() override;
private:
    Ref<Button> button;
    int value = 0;
};
// Shows what the keys write: touching it opens no keyboard
class InputFieldWithoutKeyboard : public TextField {
    DESCRIBED(InputFieldWithoutKeyboard)
public:
    void Start() override;
};
class CodeInputView : public View {
    DESCRIBED(CodeInputView)
public:
    Ref<TextField> input;
    std::vector<Ref<TextWidget>> cells;                    // show its signs one by one
    Ref<SceneObject> keyContainer;                         // of the keys 1 to 9 and 0, in this order
    Ref<Button> delete_;
    int characterLimit = 5;
    int code = -1;                                         // one that is expected
    Event<int> OnCodeChanged;
    Event<> OnCodeValidated;
    int TypedNumber() const;
    bool IsFull() const { return input && int(input->Text().size()) >= characterLimit; }
    void Clear() { if (input) input->SetText(""); }
    void Refuse();                                         // a wrong code stays until it is erased
    void Start() override;
    Routine SetVisibleAnimation(bool visible) override;
private:
    void OnKeyTouched(int digit);
    void ShowSigns();
};
class TeacherCodeView : public View, public Duvorov::IHasBackKey {
    DESCRIBED(TeacherCodeView)
public:
    std::shared_ptr<TeacherMode> teacherMode;              // given by its maker
    int Code() const { return inputView ? inputView->TypedNumber() : 0; }
    void Clear() { if (inputView) inputView->Clear(); }
    const std::string& Explanation() const { return explanation; }
    void SetExplanation(std::string text);
    void Refresh();
    bool IsOpen() const override { return Visible(); }
    void Start() override;
    void LateFrame() override;                             // the back key closes it
private:
    Ref<CodeInputView> inputView;
    Ref<TextWidget> explanationText;
    std::string explanation;
};
}
