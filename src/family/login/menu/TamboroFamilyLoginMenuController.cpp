/*
 * Leads a login through its screens to one of two callbacks. Shared accounts come first unless
 * they are skipped; if they log no parent in, the web login follows behind the parent gate, unless
 * that is skipped. Success is told only after the login state itself was asked, not because a
 * screen has completed. Flags and callbacks must be set before Initialize, which starts the whole
 * course at once.
 */
#include "family/login/menu/TamboroFamilyLoginMenuController.h"
#include "family/core/TamboroFamilyManager.h"

namespace Tamboro::Family::Login {
void TamboroFamilyLoginMenuController::Initialize()
{
    Log::Info("TamboroFamilyLoginMenuController loaded");
    // Must be set before GoToLogin, because the screens and the gate are reached with it.
    manager = TamboroFamilyManager::Instance;
    GoToLogin();
}
void TamboroFamilyLoginMenuController::GoToLogin()
{
    Log::Info("TamboroFamilyLoginMenuController.GoToLogin");
    // With both flags set the exception reaches the caller of Initialize, since no task has been
    // started yet.
    if (!SkipSharedLogin) Detach(LaunchSharedLoginScreen());
    else if (!SkipWebLogin) GoToWebLoginParentGate();
    else throw std::invalid_argument("Cannot skip shared login and web login!");
}

// ---- accounts of other apps -------------------------------------------------------------------------------------
Task<> TamboroFamilyLoginMenuController::LaunchSharedLoginScreen()
{
    bool isDone = false;
    // A failure here isn't the end: it is logged, isDone stays false and the web login still gets
    // its turn.
    try { isDone = co_await IsSharedLoginDone(); }
    catch (const Cancelled&) { throw; }                    // the scene has gone
    catch (...) { Log::Failure(std::current_exception()); }
    if (isDone) co_return OnLoginSuccess();
    if (!SkipWebLogin) co_return GoToWebLoginParentGate();
    Log::Info("Login skipped.");
    OnLoginFailed();
}
Task<bool> TamboroFamilyLoginMenuController::IsSharedLoginDone()
{
    manager->Analytics->LogEvent("Reach SharedLogin Screen");
    Log::Info("Reach SharedLogin Screen");
    auto data = std::make_shared<SharedLoginScreenLaunchData>(false);
    auto answer = co_await sharedLoginScreen->Launch(manager, data);
    // A completion of another type makes the cast throw, which LaunchSharedLoginScreen handles
    // like any failure of this screen.
    bool isSelected = dynamic_cast<SharedLoginScreenCompletion&>(*answer).CompletedBySelectingUser;
    Log::Info(Format("Shared Login complete CompletedBySelectingUser: {0} LoggedIn: {1} IsStubUser: {2} SkipWebLogin: {3}", isSelected, manager->LoginAccessController->LoggedIn(), manager->Session->Data->IsStubUser(), SkipWebLogin));
    // Both must hold. A parent who was logged in before but selected nothing here gives false, and
    // the web login follows.
    co_return isSelected && IsParentLoggedIn();
}

// ---- the service's pages ------------------------------------------------------------------------------------------
void TamboroFamilyLoginMenuController::GoToWebLoginParentGate()
{
    loadingScreen->Complete();
    // The gate may answer when this controller has gone; the reference then tests false and
    // neither answer does anything.
    Ref<TamboroFamilyLoginMenuController> me = this;
    manager->GoTroughParentGate([me] { if (me) Detach(me->LaunchWebLoginScreen()); }, [me] { if (me) me->OnLoginFailed(); }, false);
}
Task<> TamboroFamilyLoginMenuController::LaunchWebLoginScreen()
{
    manager->Analytics->LogEvent("Reach Login Screen");
    Log::Info("Reach Login Screen");
    auto data = std::make_shared<LoginScreenLaunchData>();
    if (ShowLoginSignupOrSkipDialog) data->Action = LoginScreenLaunchData::Actions::ChooseSignupLoginOrSkip;
    data->IgnoreBrowserLoginCookie = true;
    std::exception_ptr failure;
    try { co_await loginScreen->Launch(manager, data); }
    catch (const Cancelled&) { throw; }
    catch (...) { failure = std::current_exception(); }
    // LoginComplete stands outside the try, so an exception from the owner's callback isn't taken
    // for a failed login, which would call the other callback as well.
    if (!failure) co_return LoginComplete();
    Log::Failure(failure);
    OnLoginFailed();
}

// ---- the end ------------------------------------------------------------------------------------------------------
bool TamboroFamilyLoginMenuController::IsParentLoggedIn() const { return manager->LoginAccessController->LoggedIn() && !manager->Session->Data->IsStubUser(); }
void TamboroFamilyLoginMenuController::LoginComplete()
{
    // A screen that ended without an error may still have logged nobody in.
    bool isDone = IsParentLoggedIn();
    Log::Info(Format("LoginComplete LoggedIn: {0}", isDone));
    if (isDone) OnLoginSuccess();
    else OnLoginFailed();
}
void TamboroFamilyLoginMenuController::OnLoginSuccess()
{
    Log::Info("TamboroFamilyLoginMenuController.OnLoginSuccess");
    End(OnLoginSuccessCallback);
}
void TamboroFamilyLoginMenuController::OnLoginFailed()
{
    Log::Info("TamboroFamilyLoginMenuController.OnLoginFailed");
    End(OnLoginFailedCallback);
}
void TamboroFamilyLoginMenuController::End(const std::function<void()>& callback)
{
    loadingScreen->Complete();
    // This comes last, as the owner may leave the scene in it. An empty callback is passed over,
    // since calling one throws.
    if (callback) callback();
}
DESCRIBE(TamboroFamilyLoginMenuController, Component) { FIELDS(loadingScreen, loginScreen, sharedLoginScreen) }
}
