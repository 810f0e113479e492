#pragma once
#include "account/profiles/ProfileViews.h"
#include "account/statusmenu/ClassCodeDialog.h"
#include "account/statusmenu/LoginAccessSimpleDialogView.h"
#include "account/teacher/TeacherMode.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "cloud/profiles/ProfileSessions.h"
#include "foundation/widgets/Buttons.h"
#include "shell/layers/AccountContracts.h"

// The menu in the corner, for whoever is logged in. It comes in three sizes.
namespace Veltrix::AccountServices::StatusMenu::Views {
using Profiles::Views::ProfileView;
using Profiles::Views::ProfileViewData;
using nimbal::ViewSystem::View;

struct ISettingsMenuView : virtual nimbal::ViewSystem::IView {};
class LoginAccessButton : public View {
    DESCRIBED(LoginAccessButton)
public:
    Event<> onClick;
    void Start() override;
private:
    Ref<Button> button;
};
class LoginAccessStatusMenuView : public ProfileView, public Duvorov::IHasBackKey {
    DESCRIBED(LoginAccessStatusMenuView)
public:
    Event<> OnChangeProfile;
    Event<const ProfileViewData::Group&> OnDisplayClassCode;
    bool HasRows() const;                                  // a school that plays offline has none to offer before a child plays
    Button* LogoutButton() const { return logoutButton.get(); }
    void DisplayWaitingView(bool waits) { if (waitingView) waitingView->SetVisible(waits); }
    void Refresh() override;
    bool IsOpen() const override { return Visible(); }
    void Start() override;
    void LateFrame() override;
private:
    void OnOpen();
    void FitFrame();
    Ref<LoginAccessButton> loginAccessButton;
    Ref<Button> closeButton, displayClassCodeButton, changeProfileButton, goToClassManagementButton, goToAccountManagementButton, goToTeacherGuideButton, joinNewClassButton, logoutButton, settingMenuButton,
        accessibilityMenuButton, applicationQuitButton;
    Ref<LoginAccessSimpleDialogView> classManagementDialog, accountManagementDialog, teacherGuideDialog, applicationQuitDialog, logoutDialog;
    Ref<View> waitingView, classesListDialog, joinANewClassDialog, accessibilityMenuView;
    Ref<View> settingsMenuView;
    Ref<WidgetRect> frame;
    Vector2 initialFrameAnchorMax, initialFrameAnchorMin, initialFrameOffsetMin, initialFrameOffsetMax;
    std::shared_ptr<Login::IUserTypeManager> userTypeManager;
    std::shared_ptr<TeacherAccess::TeacherMode> teacherMode;
};
// The settings, in the game: the reset of what was played
class SettingMenuView : public View, public ISettingsMenuView, public Duvorov::IHasBackKey {
    DESCRIBED(SettingMenuView)
public:
    bool IsOpen() const override { return Visible(); }
    void Start() override;
    void LateFrame() override;
private:
    Ref<Utilities::TimedButton> resetProgression;
    Ref<Button> closeButton;
};
}
namespace Veltrix::AccountServices::StatusMenu::Controllers {
using Views::LoginAccessStatusMenuView;
class LoginAccessStatusMenuSelector : public Component {
    DESCRIBED(LoginAccessStatusMenuSelector)
public:
    LoginAccessStatusMenuView* Selected() const;           // by who uses the tablet, and whether teachers' things are open
    void DisplayStatusMenu() { if (auto* menu = Selected()) menu->SetVisible(true); }
    void Created() override;
private:
    Ref<LoginAccessStatusMenuView> bigStatusMenu, mediumStatusMenu, smallStatusMenu;
    std::shared_ptr<TeacherAccess::TeacherMode> teacherMode;
    std::shared_ptr<Login::IUserTypeManager> userTypeManager;
};
class LoginAccessStatusMenuController : public Component {
    DESCRIBED(LoginAccessStatusMenuController)
public:
    void Start() override;
private:
    void ChangeProfile();
    Task<> DisplayClassCode(Profiles::Views::ProfileViewData::Group group);
    Ref<LoginAccessStatusMenuView> loginAccessStatusMenuView;
    Ref<ClassCodeDialogController> classCodeDialogController;
    std::shared_ptr<Tamboro::Profiles::Session::IProfileSessionManager> profileSession;
};
// Closes the view beside it
class ClosesWithBackKey : public Component, public Duvorov::IHasBackKey {
    DESCRIBED(ClosesWithBackKey)
public:
    bool IsOpen() const override { auto* view = object().Get<nimbal::ViewSystem::View>(); return view && view->Visible(); }
    void LateFrame() override;
};
// Widgets are drawn over all cameras: what would lie on the curtain between two games goes before it falls
class HidesBehindCurtain : public Component {
    DESCRIBED(HidesBehindCurtain)
public:
    void Frame() override;
};
// Fills menu and dialogs with who is logged in. A grown-up's classes are asked for when the menu opens.
class StatusMenuUser : public Component {
    DESCRIBED(StatusMenuUser)
public:
    void Start() override;
private:
    void Fill();
    Task<> AskForClasses();
    void Show(const Profiles::Views::ProfileViewData& user);
    std::vector<Ref<LoginAccessStatusMenuView>> menus;
    Profiles::Views::ProfileViewData user;
    std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> login;
    std::shared_ptr<Login::IUserTypeManager> userTypeManager;
    std::shared_ptr<Nimbal::Backend::UserBackend::IGroupService> groupService;
    CancellationSource asking;
};
}
