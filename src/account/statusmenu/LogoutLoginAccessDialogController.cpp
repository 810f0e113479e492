/*
 * Starts a logout when the dialog turns visible, and holds a flag so that no second one begins
 * while the first is under way.
 */
#include "account/statusmenu/LogoutLoginAccessDialogController.h"
#include "engine/base/Container.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::StatusMenu::Controllers {
void LogoutLoginAccessDialogController::Start()
{
    loginAccessController = Services().TryGet<Nimbal::LoginAccess::ILoginAccessController>();
    userDialog = Services().TryGet<UserDialog::IUserDialogManager>();
    if (loginAccessController && simpleDialogView) simpleDialogView->OnVisibleChange.Add(this, [this](auto& view) { if (view.Visible() && !runs) Detach(LogOut()); });
}
Task<> LogoutLoginAccessDialogController::LogOut()
{
    Slot over;
    over = Subscription([this] { runs = false; });
    // Raised before the logout begins, because that is handed the same dialog: a change to visible
    // on the way must not start another.
    runs = true;
    auto out = Login::Utilities::LoginAccessControllerExtensions::LogoutWithUserDialog(loginAccessController, simpleDialogView, userDialog, 1, true, Token());
    co_await out;
}
DESCRIBE(LogoutLoginAccessDialogController, Component) { FIELDS(simpleDialogView) }
}
