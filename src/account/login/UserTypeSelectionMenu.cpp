/*
 * Lets somebody say who comes and hands the answer to the waiting login. A press goes from button
 * to view, which blocks further presses and raises its event; the controller notes the type and
 * marks the screen complete, and Flow returns it.
 */
#include "account/login/UserTypeSelectionMenu.h"
#include "engine/base/Container.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::Login::Views {
using Controllers::UserType;

void UserTypeSelectionMenuView::Start()
{
    View::Start();
    auto offer = [this](const Ref<Duvorov::Touchable>& button, UserType type) {
        // A press may come when the view is gone or hidden; then it is dropped.
        if (button) button->m_TouchUp += [me = Ref(this), type] { if (me && me->Visible()) me->Choose(type); };
    };
    offer(studentButton, UserType::Student);
    offer(teacherButton, UserType::Teacher);
    offer(parentButton, UserType::Parent);
}
Routine UserTypeSelectionMenuView::SetVisibleAnimation(bool visible)
{
    if (studentButton) studentButton->object().SetActive(visible);
    if (!visible) ShowBusy(false);                         // what follows has this place to itself
    co_yield Pause::For(View::SetVisibleAnimation(visible));
}
void UserTypeSelectionMenuView::Choose(UserType type)
{
    // The first press wins until Refresh or hiding clears the flag.
    if (isBusy) return;
    // Busy comes before the event, so a press during its handlers is turned away too.
    ShowBusy(true);
    OnUserTypeSelection(type);
}
void UserTypeSelectionMenuView::ShowBusy(bool on)
{
    isBusy = on;
    for (auto& view : {spinner, overlay}) if (view) view->SetVisible(on);
}
DESCRIBE(UserTypeSelectionMenuView, View) { FIELDS(studentButton, teacherButton, parentButton, spinner, overlay) }
}
namespace Veltrix::AccountServices::Login::Controllers {
void UserTypeSelectionMenuController::Created()
{
    ScreenController::Created();
    // Done in Created rather than Start, so the flow can find this controller early.
    Services().Bind(this);                                 // for the flow, which its scene installs
}
void UserTypeSelectionMenuController::Start()
{
    if (Screen()) Screen()->OnUserTypeSelection.Add(this, [this](UserType type) {
        // Must be set before MarkComplete, because Flow reads it as soon as Play comes back.
        chosen = type;
        MarkComplete();
    });
}
Task<UserType> UserTypeSelectionMenuController::Flow(CancellationToken cancellationToken)
{
    co_await Play(cancellationToken);
    co_return chosen;
}
DESCRIBE(UserTypeSelectionMenuController, ScreenController) {}
}
