/*
 * Fills a yes-or-no dialog from its request and wires its buttons to the answers. The base class
 * sets the texts and whether it can be cancelled before it calls in here; the layout depends on
 * both. When the question ends, all the click handlers go.
 */
#include "menus/dialogs/UserChoiceDialog.h"
#include "engine/content/Types.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::AccountServices::UserDialog::Choice {
static void Label(const Ref<Button>& button, const std::string& text) { if (auto* label = button ? button->object().Below<TextWidget>(true) : nullptr) label->text = text; }

void UserChoiceDialog::OnRequestSubscribed(const DialogRequest& request)
{
    // Three cases: with a cancel text, every button but ok answers no; with only closeButton set,
    // the cross and the overlay answer no and the cancel button is hidden; with neither, ok is the
    // one button that answers.
    bool closes = Cancellable() || request.closeButton;
    if (cancelButton) cancelButton->object().SetActive(Cancellable());
    if (closeButton) closeButton->object().SetActive(closes);
    if (overlayButton) overlayButton->interactable = closes;
    if (progress) progress->SetActive(request.progress);
    LayOut(request);
    Label(okButton, request.ok);
    okButton->Clicked.Add(this, [this] { Answer(true); });
    if (!closes) return;
    if (Cancellable()) Label(cancelButton, request.cancel);
    for (auto& button : {cancelButton, closeButton, overlayButton}) if (button) button->Clicked.Add(this, [this] { Answer(false); });
}
void UserChoiceDialog::LayOut(const DialogRequest& request)
{
    constexpr float pictureHeight = 189, line = 42, ring = 150, rest = 248;
    float above = request.picture.empty() ? 0 : pictureHeight;
    if (picture) picture->picture = Content::Load<Picture>(request.picture);
    if (picture) picture->object().SetActive(above > 0);
    if (words) words->offsetMax.y = -above;
    // Two lines without picture or progress give 248 + 2 * 42 = 332; a picture makes that 521, and
    // progress as well 671. The lines are counted from the message, so its text has to be set
    // before.
    if (panel) panel->SetSize({panel->offsetMax.x - panel->offsetMin.x, above + rest + line * float(message ? message->Lines() : 1) + (request.progress ? ring : 0)});
    auto* ok = okButton ? okButton->object().Get<WidgetRect>() : nullptr;
    if (ok && Cancellable()) ok->SetPlace({140, (ok->offsetMin.y + ok->offsetMax.y) / 2});     // beside the other one
}
// The dialog stays around for a moment while it leaves; without its handlers a late tap can't
// answer a second time.
void UserChoiceDialog::OnRequestDisposed() { for (auto& button : {okButton, cancelButton, closeButton, overlayButton}) if (button) button->Clicked.Clear(); }
DESCRIBE(UserChoiceDialog, UserDialog) { FIELDS(okButton, cancelButton, closeButton, overlayButton, progress, panel, words, picture) }
DESCRIBE(UserChoiceDialogProvider, UserDialogProvider) {}
}
