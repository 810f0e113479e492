#pragma once
#include "account/login/ILoginAccessForceLogoutController.h"
#include "account/login/IUserPlaySessionManager.h"
#include "account/login/UserTypeSelectionMenu.h"
#include "backend/userbackend/GroupService.h"
#include "cloud/profiles/ProfileAvatarBundle.h"
#include "cloud/profiles/SyncProfileManager.h"
#include "framework/localization/Locales.h"
#include "framework/views/Spinners.h"
#include "menus/dialogs/IUserDialogManager.h"

namespace Veltrix::AccountServices::Login::Controllers {
// The login's further screens, where its scene has them
class LoginScreens : public Component {
    DESCRIBED(LoginScreens)
public:
    Ref<ScreenController> welcomeBack, avatarSelection, joinClass, unconventionalOnboarding;
    void Created() override;
};
// The way in for pupils, teachers and parents. Who is still logged in is greeted and plays on; everybody else says who comes,
// logs in, and adds what the account lacks.
class TeacherStudentLoginFlowController : public Shared, public IScreenFlowController, public IInitializable, public IDisposable {
public:
    // One that the scene doesn't have is passed over
    struct Screens {
        Ref<UserTypeSelectionMenuController> userTypeSelection;
        Ref<IScreenFlowController> welcomeBack, avatarSelection, joinClass, unconventionalOnboarding;
    };
    struct Needs {
        std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager;
        std::shared_ptr<::Veltrix::Views::Spinners::SpinnerView> spinnerView;
        std::shared_ptr<UserSession::IUserPlaySessionManager> userPlaySessionManager;
        std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profileManager;
        std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> loginAccess, plainLoginAccess;
        std::shared_ptr<IUserTypeManager> userTypeManager;
        std::shared_ptr<UserDialog::IUserDialogManager> userDialog;
        std::shared_ptr<Nimbal::Backend::UserBackend::IGroupService> groupService;
        std::shared_ptr<Profiles::Views::ProfileAvatarBundle> profileAvatarBundle;
        std::shared_ptr<Analytics::IAnalytics> analytics;
    };
    static constexpr float transitionDuration = 0.2f;      // before each screen of the login
    static constexpr float longestCheck = 5;               // seconds: then a pupil plays, and the rest goes on behind
    TeacherStudentLoginFlowController(Needs needs, Screens screens) : with(std::move(needs)), screens(std::move(screens)) {}
    void Initialize() override { Detach(Play({})); }
    void Dispose() override;
    Task<> Play(CancellationToken cancellationToken) override;         // also the login, if there has to be one
private:
    using Profile = Tamboro::Profiles::AnyProfile;
    enum class Restored { Plays, WrongUser, AskWhoComes };
    Task<Restored> Restore(CancellationToken token);
    Task<> CheckSession(float until, CancellationToken token);
    Task<> SynchronizeCurrent(Profile profile, float until, CancellationToken token);
    void Repair(Profile profile, CancellationToken token);
    Task<bool> IsOffline(CancellationToken token);
    Task<> StayLoggedIn(CancellationToken token);
    Task<bool> PlayWelcomeBack(CancellationToken token);   // false: it is somebody else
    Task<> PlayUserTypeSelection(CancellationToken token);
    Task<> LogIn(CancellationToken token);
    Task<> LogOutWhoIsLeft(CancellationToken token);
    Task<> CompleteStudent(CancellationToken token);
    Task<> CompleteTeacher(CancellationToken token);
    Task<> PlayScreen(Ref<IScreenFlowController> screen, std::string name, CancellationToken token);
    Task<> StartStudentSession(CancellationToken token);
    Task<> StartTeacherSession(CancellationToken token);
    void Report(const char* event);
    Task<> Tell(std::exception_ptr failure, CancellationToken token);
    Needs with;
    Screens screens;
    CancellationSource flowCancellation;                   // of all that is begun here
};
}
