#pragma once
#include "account/statusmenu/LoginAccessSimpleDialogView.h"
#include "foundation/scene/TestRoom.h"

namespace Veltrix::AccountServices::StatusMenu {
// Asks the child that plays, by its name, whether it wants to log out
class LogoutButton : public Duvorov::SpringButton {
    DESCRIBED(LogoutButton)
public:
    Ref<Views::LoginAccessSimpleDialogView> m_Dialog;
    void OnTouchUp() override;
};
}
