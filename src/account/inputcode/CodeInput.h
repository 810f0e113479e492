#pragma once
#include "engine/content/Content.h"
#include "framework/views/View.h"

// A short code, such as that of a class, in a row of cells
namespace Veltrix::AccountServices::Utilities::InputCodeComponent::Scripts {
using nimbal::ViewSystem::View;

class CodeInputItemView : public Component {
    DESCRIBED(CodeInputItemView)
public:
    enum class CodeElementState { Empty, Selected, Fulfilled, SelectedAndFulfilled };      // selected: the cursor is here
    CodeElementState State() const { return state; }
    void SetState(CodeElementState to) { state = to; Refresh(); }
    const std::string& Content() const;                    // one character, or none
    void Fulfill(std::string character);
    void Empty();
    void Select();
    void Deselect();
    void Refresh();
    void Start() override { Refresh(); }
private:
    Ref<TextWidget> itemContent;
    Ref<SceneObject> placeHolder, selectedAnimation, itemBackground;
    CodeElementState state = CodeElementState::Empty;
};

// A text field out of sight takes the typing, the cells show it
class CodeInputView : public Component {
    DESCRIBED(CodeInputView)
public:
    Event<> OnFocusIn, OnFocusOut;
    Event<const std::string&> OnValidateInputCode;
    const std::string& Code() const { return code; }
    void SetCode(const std::string& to) { if (codeInput) codeInput->SetText(to); }
    void Reinitialize();                                   // empty, as at first
    void Focus() { if (codeInput) codeInput->Focus(); }
    const std::vector<Ref<CodeInputItemView>>& Items() const { return items; }
    void Created() override;
    void Start() override;
    void Frame() override;
private:
    void OnValueChanged(const std::string& text);
    void SetFocused(bool focused);
    CodeInputItemView* CursorCell() const;
    void OnReturn();                                       // sends a whole code; the rest of another can still be typed
    void Validate();
    bool isCodeCaseSensitive = false;
    int codeSize = 5;
    std::shared_ptr<Template> itemPrefab;
    Ref<SceneObject> codeItemContainer;
    Ref<Button> focusArea, validateButton;
    Ref<TextField> codeInput;
    Ref<View> spinner;
    bool useSpinner = false;
    std::vector<Ref<CodeInputItemView>> items;
    bool isFocused = false;
    std::string code;
};

// Shows a given code in the same cells
class CodeDisplayerView : public Component {
    DESCRIBED(CodeDisplayerView)
public:
    void Initialize(const std::string& code);
private:
    std::shared_ptr<Template> itemPrefab;
    Ref<SceneObject> codeItemContainer;
};
}
