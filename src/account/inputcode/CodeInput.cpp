/*
 * Shows a short code as a row of cells, either typed by the user or given. For typing, a text
 * field receives the input, its change handler cleans and cuts the text, and OnValueChanged turns
 * the result into signs, cells and the button's state. Each cell keeps its content and a state,
 * and Refresh derives the visible parts from that state. Created must fill the row before text
 * arrives, since the cells limit how many signs are kept. The displayer uses the same cells
 * without any input.
 */
#include "account/inputcode/CodeInput.h"
#include "engine/base/Unicode.h"
#include "engine/content/Content.h"
#include "engine/device/Input.h"
#include "foundation/scene/SceneObjectExtension.h"

namespace Veltrix::AccountServices::Utilities::InputCodeComponent::Scripts {
namespace SceneObjectExtension = Duvorov::SceneObjectExtension;
using enum CodeInputItemView::CodeElementState;

// Splits by characters and not by bytes, so a letter stored in several bytes still fills one cell.
static std::vector<std::string> Signs(const std::string& text)
{
    std::vector<std::string> all;
    for (char32_t c : Unicode::Characters(text)) all.push_back(Unicode::From(c));
    return all;
}
// True for an empty text as well, since the search then finds nothing either.
static bool IsBlank(const std::string& text) { return text.find_first_not_of(' ') == std::string::npos; }
static std::string Joined(const std::vector<std::string>& signs)
{
    std::string text;
    for (auto& sign : signs) text += sign;
    return text;
}
static void Clear(const Ref<SceneObject>& row) { if (row) SceneObjectExtension::ClearAllChild(*row); }
static CodeInputItemView* NewCell(const std::shared_ptr<Template>& prefab, const Ref<SceneObject>& row) { return Copy(prefab, row.get())->Get<CodeInputItemView>(); }

// ---- a cell ------------------------------------------------------------------------------------------------------------
const std::string& CodeInputItemView::Content() const
{
    // Content returns a reference, so the empty result needs a string that outlives the call.
    static const std::string none;
    return itemContent ? itemContent->text : none;
}
void CodeInputItemView::Fulfill(std::string character)
{
    if (itemContent) itemContent->text = std::move(character);
    SetState(Fulfilled);
    // The punch belongs to Fulfill alone, so moving the cursor over a filled cell doesn't set it
    // off.
    if (itemContent) Punch(itemContent->object(), 0.3f, 0.3f);
}
void CodeInputItemView::Empty()
{
    if (itemContent) itemContent->text.clear();
    SetState(CodeElementState::Empty);
}
// Select and Deselect choose between two states by content, so the cursor can come and go without
// changing the character.
void CodeInputItemView::Select() { SetState(IsBlank(Content()) ? Selected : SelectedAndFulfilled); }
void CodeInputItemView::Deselect() { SetState(IsBlank(Content()) ? CodeElementState::Empty : Fulfilled); }
void CodeInputItemView::Refresh()
{
    // Each part is optional. In the state Fulfilled all three are hidden and only the text
    // remains.
    auto show = [](const Ref<SceneObject>& part, bool on) { if (part) part->SetActive(on); };
    show(placeHolder, state == CodeElementState::Empty);
    show(selectedAnimation, state == Selected);
    show(itemBackground, state == SelectedAndFulfilled);
}
DESCRIBE(CodeInputItemView, Component) { FIELDS(itemContent, placeHolder, selectedAnimation, itemBackground) }

// ---- typing ------------------------------------------------------------------------------------------------------------
void CodeInputView::Created()
{
    // Removes whatever the container already holds, so that the row has exactly codeSize cells.
    Clear(codeItemContainer);
    for (int i = 0; i < codeSize; ++i) items.emplace_back(NewCell(itemPrefab, codeItemContainer));
}
void CodeInputView::Start()
{
    if (codeInput) {
        // With codeSize 5, "ab 12 34" becomes "ab1234" and then "ab123". The field is corrected
        // silently, so the handler passes the text on to OnValueChanged itself.
        codeInput->Changed.Add(this, [this](std::string text) {
            std::erase(text, ' ');                         // no code has one
            codeInput->SetSilently(Unicode::Cut(text, 0, size_t(codeSize)));
            OnValueChanged(codeInput->Text());
        });
        // An edit can end in other ways too; only Return counts as a wish to send.
        codeInput->Ended.Add(this, [this](const std::string&) { if (Input::KeyWentDown(Key::Return)) OnReturn(); });
    }
    if (validateButton) {
        validateButton->Clicked.Add(this, [this] { Validate(); });
        // Starts disabled because no code is typed yet; OnValueChanged decides from then on.
        validateButton->interactable = false;
    }
    if (focusArea) focusArea->Clicked.Add(this, [this] { if (codeInput) codeInput->Focus(); });
}
// Focus is polled each frame, and only a difference from the remembered value leads to SetFocused.
void CodeInputView::Frame() { if (bool has = codeInput && codeInput->HasFocus(); has != isFocused) SetFocused(has); }
void CodeInputView::SetFocused(bool focused)
{
    isFocused = focused;
    if (focused) OnFocusIn(); else OnFocusOut();
    if (auto* cell = CursorCell()) { if (focused) cell->Select(); else cell->Deselect(); }
}
CodeInputItemView* CodeInputView::CursorCell() const
{
    size_t typed = Unicode::Length(code);
    // With five cells, two typed signs put the cursor on index 2. A full code would give 5, so it
    // is held at 4, the last cell.
    return items.empty() ? nullptr : items[std::min(typed, items.size() - 1)].get();
}
void CodeInputView::OnValueChanged(const std::string& text)
{
    auto signs = Signs(isCodeCaseSensitive ? text : Unicode::Upper(text));
    // Cut to the number of cells, so code never holds more than the row can show.
    if (signs.size() > items.size()) signs.resize(items.size());       // some letters become two when they grow
    code = Joined(signs);
    // Only cells whose sign changed are filled anew. If the row shows "AB" and the text is now
    // "AC", the first cell just loses the cursor, the second is filled with its punch, and the
    // rest are emptied.
    for (size_t i = 0; i < items.size(); ++i) {
        auto& cell = *items[i];
        if (i >= signs.size()) cell.Empty();
        else if (cell.Content() != signs[i]) cell.Fulfill(signs[i]);
        else cell.Deselect();
    }
    // Must follow the loop, which has taken the selection from every cell.
    if (auto* cell = CursorCell()) cell->Select();
    if (validateButton) validateButton->interactable = int(signs.size()) == codeSize;
}
void CodeInputView::OnReturn() { if (validateButton && validateButton->interactable) Validate(); else codeInput->Focus(); }
void CodeInputView::Validate()
{
    if (useSpinner) {
        if (spinner) spinner->SetVisible(true);
        // validateButton needs no check, because both ways into Validate, its click and OnReturn,
        // require it.
        validateButton->object().SetActive(false);
    }
    // Sends the code as the cells show it, in capitals unless isCodeCaseSensitive is set, and not
    // the field's raw text.
    OnValidateInputCode(code);
}
void CodeInputView::Reinitialize()
{
    code.clear();
    if (codeInput) codeInput->SetSilently("");
    // The field was emptied silently, so this call is what clears the cells and disables the
    // button.
    OnValueChanged("");
    if (spinner) spinner->SetVisible(false);
    if (validateButton) validateButton->object().SetActive(true);
    // Takes back the selection that OnValueChanged just gave the first cell. If the field still
    // has focus, the next Frame notices and selects it again.
    SetFocused(false);
}
DESCRIBE(CodeInputView, Component) { FIELDS(isCodeCaseSensitive, codeSize, itemPrefab, codeItemContainer, focusArea, codeInput, validateButton, spinner, useSpinner) }

// The row gets as many cells as the code has characters, with no change of case. A second call
// replaces the first, and an empty code leaves the row empty.
void CodeDisplayerView::Initialize(const std::string& code)
{
    Clear(codeItemContainer);
    for (auto& sign : Signs(code)) NewCell(itemPrefab, codeItemContainer)->Fulfill(sign);
}
DESCRIBE(CodeDisplayerView, Component) { FIELDS(itemPrefab, codeItemContainer) }
}
