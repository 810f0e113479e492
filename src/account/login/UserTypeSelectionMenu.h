#pragma once
#include "account/login/ScreenController.h"
#include "foundation/touch/Touchable.h"
#include "shell/layers/AccountContracts.h"

// Who comes: a pupil, a teacher or a parent?
namespace Veltrix::AccountServices::Login::Views {
using nimbal::ViewSystem::View;
class UserTypeSelectionMenuView : public View {
    DESCRIBED(UserTypeSelectionMenuView)
public:
    Event<Controllers::UserType> OnUserTypeSelection;
    void Refresh() { ShowBusy(false); }
    void Start() override;
    Routine SetVisibleAnimation(bool visible) override;
private:
    void Choose(Controllers::UserType type);
    void ShowBusy(bool on);
    bool isBusy = false;
    // The children's stays when this is hidden: nothing takes its place before the scene changes
    Ref<Duvorov::Touchable> studentButton, teacherButton, parentButton;
    Ref<View> spinner, overlay;                            // the latter holds further presses while a choice is carried out
};
}
namespace Veltrix::AccountServices::Login::Controllers {
// The screen stays when somebody has chosen: the login goes on before it
class UserTypeSelectionMenuController : public ScreenControllerOf<Views::UserTypeSelectionMenuView> {
    DESCRIBED(UserTypeSelectionMenuController)
public:
    Task<UserType> Flow(CancellationToken cancellationToken);
    void Refresh() { if (Screen()) Screen()->Refresh(); }
    void SetVisible(bool visible) { if (screen) screen->SetVisible(visible); }
    void Created() override;
    void Start() override;
private:
    UserType chosen = UserType::Student;
};
}
