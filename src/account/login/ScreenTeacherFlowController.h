/*
 * Declares the flow behind the teacher's login screen. Initialize starts Play on its own, and from
 * there the private steps call one another, mostly detached, until a play session starts or
 * Dispose cancels them. The steps share the two cancellation sources, the click slots and the mark
 * of a running login.
 */
#pragma once
#include "account/login/IScreenFlowController.h"
#include "account/login/IUserPlaySessionManager.h"
#include "account/login/LoginAccessTeacherMenuView.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "cloud/profiles/SyncProfileManager.h"
#include "engine/base/Container.h"
#include "framework/views/Spinners.h"
#include "menus/dialogs/IUserDialogManager.h"

namespace Veltrix::AccountServices::Login::Controllers {
// The way in with one button: who is still logged in plays on without a question, whoever isn't logs in
class ScreenTeacherFlowController : public Shared, public IScreenFlowController, public IInitializable, public IDisposable {
public:
    ScreenTeacherFlowController(std::shared_ptr<UserSession::IUserPlaySessionManager> userPlaySessionManager, std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> loginAccessController,
        Ref<Views::LoginAccessTeacherMenuView> view, std::shared_ptr<UserDialog::IUserDialogManager> userDialog, Ref<Veltrix::Views::Spinners::SpinnerView> introSpinnerView,
        std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profileManager)
        : userPlaySessionManager(std::move(userPlaySessionManager)), loginAccessController(std::move(loginAccessController)), view(view), userDialog(std::move(userDialog)), introSpinnerView(introSpinnerView), profileManager(std::move(profileManager)) {}
    // The empty token can't cancel anything, so this run ends early through Dispose alone.
    void Initialize() override { Detach(Play({})); }
    Task<> Play(CancellationToken cancellationToken) override;
    void Dispose() override;
private:
    // Passes this object along as the one that asks for the spinner; without a spinner nothing
    // happens.
    void ShowIntroSpinner(bool on) { if (introSpinnerView) introSpinnerView->SetVisible(on, this); }
    void SetupLogin();
    Task<> Login();
    // The login itself, after a short pause and after an earlier attempt has let go of loggingIn.
    Task<> Attempt(CancellationToken token);
    Task<> HandleSuccessfulLogin();
    Task<> HandleFailedLogin(std::exception_ptr error);
    std::shared_ptr<UserSession::IUserPlaySessionManager> userPlaySessionManager;
    std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> loginAccessController;
    Ref<Views::LoginAccessTeacherMenuView> view;
    std::shared_ptr<UserDialog::IUserDialogManager> userDialog;
    Ref<Veltrix::Views::Spinners::SpinnerView> introSpinnerView;
    std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profileManager;
    // The first lasts as long as this object and is cancelled in Dispose; the second is replaced
    // at every login and cancelled by the button.
    CancellationSource ending, loginCancellation;
    Slot loginClicked, cancelClicked;
    // True while a login call is under way, even if its token is already cancelled.
    bool loggingIn = false;
};
}
