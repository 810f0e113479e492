/*
 * Binds the login flow for teachers and students, put together from what the container holds.
 * Services are required and fetched with Get, while screens are looked up with TryGet, so a scene
 * may lack them. The flow is made at once, without waiting for an asker.
 */
#include "account/installers/LoginAccessTeacherStudentFlowControllerInstaller.h"
#include "account/login/LoginAccessTeacherMenuView.h"
#include "account/login/TeacherStudentLoginFlowController.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::Installers {
using Login::Controllers::LoginScreens;
using Login::Controllers::TeacherStudentLoginFlowController;

void LoginAccessTeacherStudentFlowControllerInstaller::InstallBindings(Container& container)
{
    container.Make<Login::Controllers::IScreenFlowController>([](Container& c) {
        // Stands inside the maker, so the one-button menu goes dark when this flow is made and not
        // merely when it is bound.
        if (auto oneButton = c.TryGet<Login::Views::LoginAccessTeacherMenuView>()) oneButton->object().SetActive(false);
        TeacherStudentLoginFlowController::Needs needs;
        needs.localeManager = c.Get<Nimbal::Glocalization::LocaleManager>();
        needs.spinnerView = c.Get<::Veltrix::Views::Spinners::SpinnerView>();
        needs.userPlaySessionManager = c.Get<UserSession::IUserPlaySessionManager>();
        needs.profileManager = c.Get<Tamboro::Profiles::Synchronization::ISyncProfileManager>();
        needs.loginAccess = c.Get<Nimbal::LoginAccess::ILoginAccessController>();
        // Not the same object as loginAccess: that one is the multiplexer over all logins, this
        // one the controller beneath it.
        needs.plainLoginAccess = c.Get<Nimbal::LoginAccess::LoginAccessController>();
        needs.userTypeManager = c.Get<Login::IUserTypeManager>();
        needs.userDialog = c.Get<UserDialog::IUserDialogManager>();
        needs.groupService = c.Get<Nimbal::Backend::UserBackend::IGroupService>();
        needs.profileAvatarBundle = c.Get<Profiles::Views::ProfileAvatarBundle>();
        needs.analytics = c.Get<::Veltrix::Analytics::IAnalytics>();
        TeacherStudentLoginFlowController::Screens screens;
        // Passed as a bare pointer, so the flow does not keep the menu alive.
        if (auto who = c.TryGet<Login::Controllers::UserTypeSelectionMenuController>()) screens.userTypeSelection = who.get();
        // Without these screens the four fields keep their defaults, and the flow is made all the
        // same.
        if (auto more = c.TryGet<LoginScreens>()) {
            screens.welcomeBack = more->welcomeBack;
            screens.avatarSelection = more->avatarSelection;
            screens.joinClass = more->joinClass;
            screens.unconventionalOnboarding = more->unconventionalOnboarding;
        }
        return std::make_shared<TeacherStudentLoginFlowController>(needs, screens);
    }, Made::AtOnce);
}
DESCRIBE(LoginAccessTeacherStudentFlowControllerInstaller, LoginAccessFlowController) {}
}
