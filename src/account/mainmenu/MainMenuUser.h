#pragma once
#include "account/statusmenu/LoginAccessSimpleDialogView.h"

namespace Veltrix::AccountServices::MainMenu {
// Shows a grown-up's name, and asks by it about the log-out
class MainMenuUser : public Component {
    DESCRIBED(MainMenuUser)
public:
    Ref<TextWidget> userName;
    Ref<Button> logoutButton;
    Ref<StatusMenu::Views::LoginAccessSimpleDialogView> dialog;        // a controller beside it logs out
    void Start() override;
};
}
