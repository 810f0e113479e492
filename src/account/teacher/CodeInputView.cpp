/*
 * Turns presses on digit keys into text in a field, and shows that text sign by sign in separate
 * cells. The input view wires the keys, the field and the cells together when it starts, then
 * reports the number after each accepted digit. The teacher panel listens to that number and lets
 * its TeacherMode judge it once the field is full.
 */
#include "account/teacher/CodeInputView.h"
#include "engine/content/Types.h"
#include "engine/device/Input.h"

namespace Veltrix::AccountServices::TeacherAccess::Views {
void CodeInputKeyView::SetValue(int digit)
{
    value = digit;
    if (auto* text = object().Below<TextWidget>(true)) text->text = std::to_string(value);
    object().SetName(std::to_string(value));
}
void CodeInputKeyView::Start()
{
    View::Start();
    if (!button) button = object().Get<Button>();
    if (button) button->Clicked.Add(this, [this] { onTouched(*this); });
}
void InputFieldWithoutKeyboard::Start()
{
    // The keys write through SetText, so the field needs no presses of its own.
    interactable = takesPresses = false;
    TextField::Start();
}

void CodeInputView::Start()
{
    View::Start();
    auto keys = keyContainer ? keyContainer->AllBelow<CodeInputKeyView>(true) : std::vector<CodeInputKeyView*>();
    for (size_t i = 0; i < keys.size(); ++i) {
        // Index 0 becomes 1, index 8 becomes 9 and index 9 becomes 0.
        keys[i]->SetValue(i == 9 ? 0 : int(i) + 1);
        keys[i]->onTouched.Add(this, [this](CodeInputKeyView& key) { OnKeyTouched(key.Value()); });
    }
    if (delete_) delete_->Clicked.Add(this, [this] { Clear(); });
    if (input) input->Changed.Add(this, [this](auto&) { ShowSigns(); });
}
// With "42" typed and five cells, they show 4, 2 and three blanks.
void CodeInputView::ShowSigns() { for (size_t i = 0; i < cells.size(); ++i) if (cells[i]) cells[i]->text = i < input->Text().size() ? input->Text().substr(i, 1) : ""; }
void CodeInputView::Refuse() { if (delete_) Punch(delete_->object(), 0.3f, 0.4f); }
// Leading zeros are lost: "007" gives 7, and an empty field gives 0 just as "0" does.
int CodeInputView::TypedNumber() const { return input && !input->Text().empty() ? std::atoi(input->Text().c_str()) : 0; }
void CodeInputView::OnKeyTouched(int digit)
{
    if (!input || IsFull()) return;
    input->SetText(input->Text() + std::to_string(digit));
    OnCodeChanged(TypedNumber());
    // -1 stands for no expected code. The test follows each key, so an expected 42 is validated as
    // soon as 42 is typed, even below the limit.
    if (code != -1 && code == TypedNumber()) OnCodeValidated();
}
Routine CodeInputView::SetVisibleAnimation(bool visible)
{
    if (!visible) Clear();
    co_yield Pause::For(View::SetVisibleAnimation(visible));
}

void TeacherCodeView::SetExplanation(std::string text)
{
    explanation = std::move(text);
    Refresh();
}
void TeacherCodeView::Refresh() { if (explanationText) explanationText->text = explanation + (teacherMode ? teacherMode->GetHumanizedCodeIndex() : ""); }
void TeacherCodeView::Start()
{
    View::Start();
    if (teacherMode) teacherMode->onTeacherCodeChanged.Add(this, [this] { Refresh(); });
    // Unfinished codes are not judged. A refused one keeps the field full, so further digits are
    // ignored until it is erased.
    if (teacherMode && inputView) inputView->OnCodeChanged.Add(this, [this](int code) { if (inputView->IsFull() && !teacherMode->CheckCode(code)) inputView->Refuse(); });
}
void TeacherCodeView::LateFrame() { if (Visible() && Input::KeyWentDown(Key::Escape)) SetVisible(false); }
DESCRIBE(CodeInputKeyView, View) { FIELDS(button, value) }
DESCRIBE(InputFieldWithoutKeyboard, TextField) {}
DESCRIBE(CodeInputView, View) { FIELDS(input, cells, keyContainer, delete_, characterLimit, code) }
DESCRIBE(TeacherCodeView, View) { FIELDS(inputView, explanationText, explanation) }
}
