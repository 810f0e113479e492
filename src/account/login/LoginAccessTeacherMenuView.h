#pragma once
#include "foundation/touch/Touchable.h"
#include "framework/views/View.h"

namespace Veltrix::AccountServices::Login::Views {
// The login with one button. What is pressed it shows at once, and tells those who log in.
class LoginAccessTeacherMenuView : public nimbal::ViewSystem::View {
    DESCRIBED(LoginAccessTeacherMenuView)
public:
    Ref<Duvorov::Touchable> loginButton;                   // once shown it stays in sight, but can't be pressed while it is no use
    Ref<Button> cancelButton;                              // comes when the login takes long
    Ref<nimbal::ViewSystem::View> spinner;
    Event<> onLoginClicked, onCancelClicked;
    void Created() override;
    void Start() override;
    void StartLogin() { Show(true, false, false); }
    void HandleError() { Show(false, false, false); }
private:
    void Show(bool login, bool cancel, bool busy);
    void LoginClicked();
    void CancelClicked();
    Routine Wait();
    RoutineHandle waiting;
};
}
