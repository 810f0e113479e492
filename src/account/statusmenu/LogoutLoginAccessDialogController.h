#pragma once
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/statusmenu/LoginAccessSimpleDialogView.h"

namespace Veltrix::AccountServices::StatusMenu::Controllers {
// Logs out when its dialog, shown by whatever wants that, is answered with yes
class LogoutLoginAccessDialogController : public Component {
    DESCRIBED(LogoutLoginAccessDialogController)
public:
    Ref<Views::LoginAccessSimpleDialogView> simpleDialogView;
    void Start() override;
private:
    Task<> LogOut();
    std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> loginAccessController;
    std::shared_ptr<UserDialog::IUserDialogManager> userDialog;
    bool runs = false;
};
}
