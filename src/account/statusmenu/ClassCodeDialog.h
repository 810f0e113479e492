/*
 * Declares the dialog for a class code, the controller that fills it and the button that starts it
 * all. The button passes its row's group and the list view to the controller, which passes both on
 * to the dialog. The dialog keeps the list as LastView, so that it can be shown again on closing.
 */
#pragma once
#include "account/inputcode/CodeInput.h"
#include "account/login/ScreenController.h"
#include "account/profiles/ProfileViews.h"
#include "menus/gate/AgeGatePopUp.h"

// The board on which a teacher shows the code of a class
namespace Veltrix::AccountServices::StatusMenu::Views {
using Profiles::Views::ProfileViewData;
class ClassCodeDialogView : public nimbal::ViewSystem::View, public Duvorov::IHasBackKey {
    DESCRIBED(ClassCodeDialogView)
public:
    // Raised on every way of closing, after the dialog is hidden and LastView, if wanted, is
    // shown.
    Event<> OnClose;
    Ref<nimbal::ViewSystem::View> LastView;                // comes back when the dialog is dismissed beside it
    void Display(const ProfileViewData::Group& group);
    bool IsOpen() const override { return Visible(); }
    void Start() override;
    void LateFrame() override;
private:
    void Close(bool goesBack);
    Ref<TextWidget> dialogMessage;
    Ref<Button> closeButton, overlayButton;
    Ref<Utilities::InputCodeComponent::Scripts::CodeDisplayerView> codeDisplayerView;
};
}
namespace Veltrix::AccountServices::StatusMenu::Controllers {
class ClassCodeDialogController : public Login::Controllers::ScreenControllerOf<Views::ClassCodeDialogView> {
    DESCRIBED(ClassCodeDialogController)
public:
    // The group is taken by value: the coroutine needs its own copy across its waits, and
    // overwrites it with the server's answer.
    Task<> DisplayClassCode(Profiles::Views::ProfileViewData::Group group, Ref<nimbal::ViewSystem::View> lastView);
    void Start() override;
private:
    std::shared_ptr<Nimbal::Backend::UserBackend::IGroupService> groupService;
};
// On the row of one class
class DisplayClassCodeButton : public Component {
    DESCRIBED(DisplayClassCodeButton)
public:
    void Start() override;
private:
    Task<> Display();
    Ref<Profiles::Views::GroupView> groupView;
    Ref<ClassCodeDialogController> classCodeDialogController;
    Ref<Button> displayClassCodeButton;
    Ref<nimbal::ViewSystem::View> classesListView, waitingView;
};
}
