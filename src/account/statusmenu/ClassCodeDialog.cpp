/*
 * Fetches the latest details of a class and shows its code in a dialog. A click on a row's button
 * shows a waiting view and awaits the controller, which asks the group service under a time limit
 * and falls back to the details it was given. When the dialog stands, the list and the waiting
 * view are hidden.
 */
#include "account/statusmenu/ClassCodeDialog.h"
#include "account/localization/LegacyLocalizationManager.h"
#include "engine/device/Input.h"

namespace Veltrix::AccountServices::StatusMenu::Views {
void ClassCodeDialogView::Start()
{
    View::Start();
    if (closeButton) closeButton->Clicked.Add(this, [this] { Close(false); });
    if (overlayButton) overlayButton->Clicked.Add(this, [this] { Close(true); });
}
void ClassCodeDialogView::Close(bool goesBack)
{
    SetVisible(false);
    // The overlay and the Escape key pass true and bring the former view back; the close button
    // passes false and leaves it hidden.
    if (goesBack && LastView) LastView->SetVisible(true);
    OnClose();
}
void ClassCodeDialogView::LateFrame() { if (Visible() && Input::KeyWentDown(Key::Escape)) Close(true); }
void ClassCodeDialogView::Display(const ProfileViewData::Group& group)
{
    SetVisible(true);
    // A code made of spaces alone counts as none: for "  " the search finds nothing, and the
    // displayer gets an empty text.
    bool hasCode = group.code.find_first_not_of(' ') != std::string::npos;
    if (codeDisplayerView) codeDisplayerView->Initialize(hasCode ? group.code : "");
    if (dialogMessage) dialogMessage->text = Localization::LegacyLocalizationManager::Get("Veltrix.StatusMenu.ClassCodeDisplayMessage", {group.name});
}
DESCRIBE(ClassCodeDialogView, nimbal::ViewSystem::View) { FIELDS(dialogMessage, closeButton, overlayButton, codeDisplayerView) }
}
namespace Veltrix::AccountServices::StatusMenu::Controllers {
using Group = Profiles::Views::ProfileViewData::Group;

void ClassCodeDialogController::Start() { groupService = Services().Get<Nimbal::Backend::UserBackend::IGroupService>(); }
Task<> ClassCodeDialogController::DisplayClassCode(Group group, Ref<nimbal::ViewSystem::View> lastView)
{
    // Cancelled by its own time limit or together with the controller's source, whichever comes
    // first.
    auto limit = CancellationSource::Linked({cancellationTokenSource.Token()});
    limit.CancelAfter(3);
    bool isKnown = false;
    try {
        // An empty answer keeps the details passed in and still counts as known, so the fallback
        // below is skipped.
        if (auto now = co_await groupService->GetGroupInfo(group.id, limit.Token())) group = *now;
        isKnown = true;
    } catch (const std::exception&) {}
    // The catch above swallows a cancellation too. Asking the controller's own token tells the two
    // apart: if that one is cancelled, the method ends here, while a mere timeout goes on with the
    // local details.
    cancellationTokenSource.Token().ThrowIfCancelled();
    if (!isKnown) {
        co_await Seconds(0.25f, cancellationTokenSource.Token());
        Log::Info(limit.IsCancelled() ? "Timeout -> using local groupViewData" : "Backend error -> using local groupViewData");
    }
    auto* dialog = Screen();
    if (!dialog) co_return;
    dialog->LastView = lastView;
    dialog->Display(group);
}
DESCRIBE(ClassCodeDialogController, Login::Controllers::ScreenController) {}

void DisplayClassCodeButton::Start() { if (displayClassCodeButton) displayClassCodeButton->Clicked.Add(this, [this] { Detach(Display()); }); }
Task<> DisplayClassCodeButton::Display()
{
    auto list = classesListView, waiting = waitingView;    // the row may be gone when the answer is there
    auto group = groupView->GroupViewData();
    auto controller = classCodeDialogController;
    if (waiting) waiting->SetVisible(true);
    co_await Seconds(0.25f);
    if (controller) co_await controller->DisplayClassCode(group, list);
    if (list) list->SetVisible(false);
    if (waiting) waiting->SetVisible(false);
}
DESCRIBE(DisplayClassCodeButton, Component) { FIELDS(groupView, classCodeDialogController, displayClassCodeButton, classesListView, waitingView) }
}
