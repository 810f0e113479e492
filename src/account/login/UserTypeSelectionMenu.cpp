#include "account/login/UserTypeSelectionMenu.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::Login::Views {
using Controllers::UserType;

void UserTypeSelectionMenuView::Start()
{
    View::Start();
    auto offer = [this](const Ref<Button>& button, UserType type) {
        if (button) button->Clicked.Add(this, [this, type] { ShowBusy(true); OnUserTypeSelection(type); });
    };
    offer(studentButton, UserType::Student);
    offer(teacherButton, UserType::Teacher);
    offer(parentButton, UserType::Parent);
}
void UserTypeSelectionMenuView::ShowBusy(bool on) { for (auto& view : {spinner, overlay}) if (view) view->SetVisible(on); }
DESCRIBE(UserTypeSelectionMenuView, View) { FIELDS(studentButton, teacherButton, parentButton, spinner, overlay) }
}
namespace Veltrix::AccountServices::Login::Controllers {
void UserTypeSelectionMenuController::Start()
{
    if (Screen()) Screen()->OnUserTypeSelection.Add(this, [this](UserType type) {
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
