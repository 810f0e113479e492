/*
 * Shows the signed-in user's name and lets the log-out button open a dialog about that user;
 * without a login controller or a user, Start leaves both alone.
 */
#include "account/mainmenu/MainMenuUser.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::MainMenu {
void MainMenuUser::Start()
{
    auto login = Services().TryGet<Nimbal::LoginAccess::ILoginAccessController>();
    if (!login || !login->CurrentUser()) return;
    Profiles::Views::ProfileViewData user;
    user.id = login->CurrentUser()->Id();
    user.name = login->CurrentUser()->UserName();
    if (userName) userName->text = user.name;
    // The user is captured by value, because the click comes after Start's local is gone.
    if (logoutButton && dialog) logoutButton->Clicked.Add(this, [this, user] {
        dialog->SetProfile(user);
        dialog->SetVisible(true);
    });
}
DESCRIBE(MainMenuUser, Component) { FIELDS(userName, logoutButton, dialog) }
}
