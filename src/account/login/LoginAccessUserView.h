#pragma once
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/installers/LoginAccessMode.h"
#include "account/statusmenu/LoginAccessStatusMenuView.h"
#include "account/teacher/TeacherModeViewController.h"
#include "cloud/profiles/SyncProfileManager.h"
#include "engine/drawing/Animator.h"

// Who is logged in, and whether all is safe in the cloud
namespace Veltrix::AccountServices::Login::Views {
using nimbal::ViewSystem::View;
class LoginAccessStatusView : public View {
    DESCRIBED(LoginAccessStatusView)
public:
    enum class ViewState { None, Ok, Error, Progress };
    ViewState State() const { return state; }
    void SetState(ViewState to) { state = to; Refresh(); }
    void Refresh();
    void Start() override { View::Start(); Refresh(); }
    void Enabled() override { View::Enabled(); Refresh(); }
private:
    Ref<Animator> animator;
    ViewState state = ViewState::None;
};
class LoginAccessUserView : public View {
    DESCRIBED(LoginAccessUserView)
public:
    Event<> onActioned;
    bool ExplanationEnabled() const { return explanation && explanation->IsOn(); }
    void SetExplanationEnabled(bool on) { if (explanation) explanation->SetOn(on); }
    std::string Explanation() const { return explanation ? explanation->text : ""; }
    std::string UserName() const { return userName ? userName->text : ""; }
    void SetUserName(std::string name) { if (userName) userName->text = std::move(name); }
    LoginAccessStatusView* Status() const { return status.get(); }
    void Start() override;
private:
    Ref<TextWidget> explanation, userName;
    Ref<LoginAccessStatusView> status;
    Ref<Button> button;
};
}
namespace Veltrix::AccountServices::Login::Controllers {
using Nimbal::LoginAccess::ILoginAccessController;
using Views::LoginAccessUserView;

// Keeps the badge up to date, and is the one way to log out: for whoever may, after a question
class LoginAccessUserViewController : public Shared, public IInitializable, public IDisposable {
public:
    struct Needs {
        std::shared_ptr<ILoginAccessController> loginAccess;
        Ref<LoginAccessUserView> userView;
        Ref<StatusMenu::Views::LoginAccessSimpleDialogView> simpleDialogView;
        std::shared_ptr<UserDialog::IUserDialogManager> userDialog;
        std::shared_ptr<TeacherAccess::TeacherModeViewController> teacherAccess;
        std::vector<Ref<StatusMenu::Views::LoginAccessStatusMenuView>> menus;      // each has its own button
    };
    explicit LoginAccessUserViewController(Needs needs) : with(std::move(needs)) {}
    void Initialize() override;
    void Dispose() override;
    virtual void Refresh();
    void RefreshState() { Detach(RefreshStateAsync()); }
    bool IsRequestInProgress() const { return Status() == Views::LoginAccessStatusView::ViewState::Progress; }
protected:
    Views::LoginAccessStatusView::ViewState Status() const;
    void SetStatus(Views::LoginAccessStatusView::ViewState to);
    Needs with;
    Subscriptions changes;
    CancellationSource own;
private:
    Task<> CheckSession();
    Task<> RequestAccess();
    Task<> RefreshStateAsync();
    Task<> LogOut(CancellationToken token);
    CancellationSource requestCancellation, requestAccessCancellation;
};
class LoginAccessSynchronizedUserViewController : public LoginAccessUserViewController {
public:
    using Synchronizers = std::shared_ptr<Tamboro::Synchronization::ISynchronizerManager<Tamboro::Profiles::AnyProfile>>;
    LoginAccessSynchronizedUserViewController(Needs needs, Synchronizers synchronizers) : LoginAccessUserViewController(std::move(needs)), synchronizers(std::move(synchronizers)) {}
    void Initialize() override;
    void Refresh() override;
private:
    void Apply(Tamboro::Synchronization::SynchronizationState state);
    Synchronizers synchronizers;
};
// Chooses one of the two by the build's login
class LoginAccessUserViewControllerInstaller : public Component {
    DESCRIBED(LoginAccessUserViewControllerInstaller)
public:
    std::shared_ptr<Installers::LoginAccessMode> fullLogin, teacherOnly;
    Ref<LoginAccessUserView> userView;
    Ref<StatusMenu::Views::LoginAccessSimpleDialogView> simpleDialogView;
    std::vector<Ref<StatusMenu::Views::LoginAccessStatusMenuView>> menus;
    void Created() override;
};
// The app's name, above the login
class TitleLocalizer : public Component {
    DESCRIBED(TitleLocalizer)
public:
    Ref<SceneObject> titleRoot;
    void Start() override;
};
// All its texts are as large as the smallest
class UITextCoordinatedScaler : public Component {
    DESCRIBED(UITextCoordinatedScaler)
public:
    std::vector<Ref<TextWidget>> textsToCoordinate;
    void Start() override { if (!textsToCoordinate.empty()) Begin(Coordinate()); }
private:
    Routine Coordinate();
};
}
