/*
 * Shows buttons in shuffled colours and shapes and asks in words for one of them.
 * RequestInstruction subscribes to the buttons, deals the looks and picks the target, and
 * WriteInstruction puts it into words. A click goes to OnButtonClick, which either reports success
 * through Achieve or counts the miss and asks for a new puzzle. The subscriptions are dropped on
 * each click and on hiding, so clicks count just while a puzzle is open.
 */
#include "family/dialogs/ParentGateView.h"
#include "engine/base/Unicode.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/Screen.h"
#include "family/core/utilities/ListExtensions.h"
#include "family/core/TamboroFamilyManager.h"

namespace Tamboro::Family {
// Missing parts are skipped, but Color reads the background, so that one must be set.
void ParentGateButton::SetColor(Colour colour) { for (auto& part : {background, embossHighlight, embossShadow}) if (part) part->colour = colour; }
void ParentGateButton::Start() { button->Clicked.Add(this, [this] { OnClick(*this); }); }
DESCRIBE(ParentGateButton, Component) { FIELDS(button, shape, background, embossShadow, embossHighlight) }

void ParentGateView::Start()
{
    if (Screen::Height() > Screen::Width()) {
        auto now = centeredContent->offsetMax.y - centeredContent->offsetMin.y;
        centeredContent->SetSize({centeredContent->offsetMax.x - centeredContent->offsetMin.x, 900 - now});
    }
    View::Start();
}
Routine ParentGateView::SetVisibleAnimation(bool visible)
{
    // The puzzle is dealt before the view appears, and clicks are cut off before it fades, so none
    // counts during the way out.
    if (visible) RequestInstruction();
    else listening.Clear();
    co_yield Pause::For(View::SetVisibleAnimation(visible));
}

// ---- the puzzle --------------------------------------------------------------------------------------------------
void ParentGateView::RequestInstruction()
{
    // A miss leads back here, and old subscriptions would make one click count twice.
    listening.Clear();
    for (auto& button : buttons) listening += button->OnClick += [this](ParentGateButton& pressed) { OnButtonClick(pressed); };
    listening += closeButton->Clicked += [this] { OnClose(); };
    listening += Localization::StringTables::LocaleChanged() += [this] { WriteInstruction(); };
    ListExtensions::Shuffle(colors);
    ListExtensions::Shuffle(shapes);
    // Both lists must have entries. They repeat when there are more buttons: with three colours,
    // button 3 has the colour of button 0.
    for (size_t i = 0; i < buttons.size(); ++i) {
        buttons[i]->SetColor(colors[i % colors.size()].color);
        buttons[i]->SetShape(shapes[i % shapes.size()].shape);
    }
    // Choosing among the buttons, not the lists, guarantees that the wanted pair is on the screen.
    // Its colour and shape came from the lists, so both searches find an entry.
    auto& target = *ListExtensions::GetRandomElement(buttons);
    colorChoice = *std::ranges::find(colors, target.Color(), &ColorChoice::color);
    shapeChoice = *std::ranges::find(shapes, target.Shape(), &ShapeChoice::shape);
    WriteInstruction();
}
void ParentGateView::WriteInstruction()
{
    // The words stand out by a fifth more size: a font size of 40 gives 48 in the tag.
    auto strong = [this](const Localization::LocalizedString& word) { return "<size=" + ToText(instruction->fontSize * 1.2f) + "><b>" + Unicode::Upper(word.Text()) + "</b></size>"; };
    // The arguments go into a copy, so the label stays as it was set. A change of language runs
    // this again with the same choices and leaves the puzzle alone.
    auto text = instructionLabel;
    text.arguments = {strong(colorChoice.label), strong(shapeChoice.label)};
    instruction->text = text.Text();
}
void ParentGateView::Achieve()
{
    retries = 0;
    OnInstructionAchieved();
}
void ParentGateView::OnButtonClick(ParentGateButton& pressed)
{
    listening.Clear();
    // Looks are compared, not buttons, so a second button with the same colour and shape is right
    // too.
    if (pressed.Shape() == shapeChoice.shape && pressed.Color() == colorChoice.color) return Achieve();
    ++retries;
    // Without a manager the miss is not reported, but it is counted and a new puzzle still
    // follows.
    if (auto* manager = TamboroFamilyManager::Instance.get()) {
        Veltrix::Analytics::Properties p;
        p["retries:"] = std::to_string(retries);
        p["requested_shape"] = shapeChoice.shape->name;
        p["wrongly_chosen_shape"] = pressed.Shape()->name;
        manager->Analytics->LogEvent("Parental Gate Retry", p);
    }
    RequestInstruction();
}
DESCRIBE(ParentGateView::ColorChoice) { FIELDS(color, label) }
DESCRIBE(ParentGateView::ShapeChoice) { FIELDS(shape, label) }
DESCRIBE(ParentGateView, nimbal::ViewSystem::View) { FIELDS(closeButton, instruction, buttons, centeredContent, colors, shapes, instructionLabel) }
}
