/*
 * Hands each login to the controller that suits the mode and the kind of user, and adds the steps
 * around it. Select makes the choice; Initialize restores the saved session, Login checks the
 * connection before it delegates, and ForceLogout clears profiles and teacher mode, logs out and
 * returns to the login.
 */
#include "account/login/LoginAccessControllerMultiplexer.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/teacher/TeacherMode.h"
#include "engine/base/Unicode.h"

namespace Veltrix::AccountServices::Login {
using Nimbal::Backend::BackendNetworkException;
using Nimbal::LoginAccess::LoginAccessException;

LoginAccessControllerMultiplexer::LoginAccessControllerMultiplexer(std::shared_ptr<Nimbal::Persistence::IFullDataStorage> storage, std::shared_ptr<Installers::LoginAccessMode> loginAccessMode,
    std::shared_ptr<IUserTypeManager> userTypeManager, std::shared_ptr<Backend::IConnectionChecker> connectionChecker, Controller studentController, Controller teacherController, Controller fallbackController,
    ProfileManager profileManager, PlaySessions userPlaySessionManager, std::shared_ptr<TeacherAccess::TeacherMode> teacherMode, std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager)
    : LoginAccessRelay(std::move(fallbackController)), storage(std::move(storage)), loginAccessMode(std::move(loginAccessMode)), userTypeManager(std::move(userTypeManager)), connectionChecker(std::move(connectionChecker)),
      studentController(std::move(studentController)), teacherController(std::move(teacherController)), profileManager(std::move(profileManager)), userPlaySessionManager(std::move(userPlaySessionManager)),
      teacherMode(std::move(teacherMode)), localeManager(std::move(localeManager)) {}
Controller LoginAccessControllerMultiplexer::Select() const
{
    // Tested before the user type, so it outranks it. The name is searched in lower case and
    // anywhere within: "Offline" and "DemoOffline" both lead to plain.
    if (Unicode::Lower(loginAccessMode->name).find("offline") != std::string::npos) return plain;
    switch (userTypeManager->UserType()) {
    case Controllers::UserType::Student: return studentController;
    // Teachers and parents share one controller.
    case Controllers::UserType::Teacher:
    case Controllers::UserType::Parent: return teacherController;
    }
    return plain;
}
void LoginAccessControllerMultiplexer::Initialize() { Utilities::LoginAccessControllerExtensions::LoadSessionSafely(*this, *storage); }
Task<User> LoginAccessControllerMultiplexer::Login(CancellationToken token)
{
    bool answered = co_await connectionChecker->Ping(token);
    // Thrown before any controller is asked. The network failure goes along as the cause, so the
    // reason isn't lost behind the login exception.
    if (!answered) throw LoginAccessException("Ping to " + connectionChecker->Endpoint() + " failed: No internet connection", std::make_exception_ptr(BackendNetworkException("No internet connection")));
    auto user = co_await Delegate()->Login(token);
    // Reached after a successful login, as a failed one throws above. CurrentLocaleUI must not be
    // null here.
    teacherMode->SetLanguage(localeManager->CurrentLocaleUI()->cultureName);       // offline, too
    co_return user;
}
Task<User> LoginAccessControllerMultiplexer::ForceLogout()
{
    auto current = CurrentUser();
    Log::Info("===> Forcing logout for user " + (current ? current->Id() : "none"));
    // Profiles and teacher mode are cleared before the first wait, so they are gone even if the
    // log-out below throws.
    profileManager->Clear();
    teacherMode->SetActive(false);
    // Goes to plain and not through Delegate(), so neither mode nor user type matters here. The
    // token is an empty one, so the caller can't break it off.
    auto user = co_await plain->Logout(CancellationToken(), false);
    // Comes last: the login screen returns once the log-out has succeeded.
    co_await userPlaySessionManager->Quit();
    co_return user;
}
}
