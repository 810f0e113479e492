/*
 * Decides at the start which account the family plays with, and opens the game or the apps hub.
 * Once the manager is ready, a timer runs beside the chain that checks the session, renews it if
 * needed and ends in DetermineFirstScreen. Both share hasLeft: whichever sets it first leads on,
 * and the steps that open a scene look at it before they do so. The other steps may go on after
 * the game has opened, so an account can still be signed in or created then. isRefused carries the
 * outcome of the renewal to the choice of the first screen.
 */
#include "family/core/TamboroFamilyIntroController.h"
#include "cloud/LoginFailures.h"
#include "engine/Engine.h"
#include "engine/base/Unicode.h"
#include "engine/device/Device.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/core/TestSettings.h"
#include "family/login/LoginService.h"
#include "family/service/ITamboroFamilyService.h"

namespace Tamboro::Family {
using Login::LoginAccessControllerExtension::LoggedInAndSessionNotExpired;
using Veltrix::AccountServices::Login::Utilities::LoginAccessControllerExtensions::IsRefusal;
bool TamboroFamilyIntroController::firstRun = true;
RESETS(TamboroFamilyIntroController::firstRun)

void TamboroFamilyIntroController::Start()
{
    manager = TamboroFamilyManager::Instance;
    if (manager) Detach(Initialize());
}
Task<> TamboroFamilyIntroController::Initialize()
{
    auto isReady = [this] { return manager->Initialized; };
    co_await Until(isReady, Token());
    // The timer starts only after the manager is ready, so the manager's own start-up doesn't use
    // up the three seconds.
    Detach(LeaveInTime());
    try {
        // The flag is cleared before the patch is awaited, so a patch that fails isn't tried again
        // by a later intro of the same run.
        if (std::exchange(firstRun, false)) co_await MissingDeviceSecretPatch::Patch(manager);
    } catch (...) { Log::Info("The device secret is still missing: " + ClassOf(std::current_exception())); }
    co_await Quietly(CheckIfSessionNeedsRefreshing());
}
Task<> TamboroFamilyIntroController::LeaveInTime()
{
    co_await Seconds(longestWait, Token());
    GoToGameOrAppsHub();
}
void TamboroFamilyIntroController::GoToGameOrAppsHub()
{
    // The timer and the chain both end up here. The first call sets hasLeft and enters; a later
    // one finds it set and does nothing, so the session is counted once for each intro.
    if (!std::exchange(hasLeft, true)) Enter();
}
void TamboroFamilyIntroController::Enter()
{
    // Counted before the manager chooses between game and hub, because that choice compares this
    // number: the very first start is already session 1 there.
    ++manager->Session->Data->sessionCount;
    manager->Session->Save();
    manager->GoToGameOrAppsHub();
}

// ---- is the account still valid -----------------------------------------------------------------------------------
bool TamboroFamilyIntroController::SessionExpired() const { return manager->LoginAccessController->LoggedIn() && manager->LoginAccessController->SessionExpired(); }
Task<> TamboroFamilyIntroController::CheckIfSessionNeedsRefreshing()
{
    auto login = manager->LoginAccessController;
    // Expired by what the tablet knows. An account is only checked or renewed when somebody is
    // logged in and the internet can be reached; otherwise the chain goes straight on to
    // DetermineFirstScreen.
    bool isExpired = SessionExpired(), asks = login->LoggedIn() && manager->IsInternetReachable();
    Log::Info(Format("CheckIfSessionNeedsRefreshing  LoggedInAndSessionValid:{0}  IsSessionExpired:{1}   CurrentUserID is null:{2}", LoggedInAndSessionNotExpired(login.get()), isExpired, login->CurrentUserID().empty()));
    if (asks && !isExpired) {
        std::exception_ptr failure;
        try { co_await manager->LoginService->RefreshUserData(); } catch (...) { failure = std::current_exception(); }
        if (failure) Log::Info("Failed to refresh userdata on launch: " + ClassOf(failure) + ". That is fine. Refreshing userdata is optional.");
        // Only a 401 turns a seemingly valid session into an expired one. A status of 500, or a
        // failure without any status, leaves isExpired false, and the family goes on with its
        // session.
        auto* answer = failure ? FindFailure<ErrorStatus>(failure) : nullptr;
        isExpired = answer && answer->reply.status == 401; // by the server's clock
    }
    if (asks && isExpired) co_await RefreshExpiredSession();
    if (hasLeft && isRefused) co_return;                   // the next start will hear it again
    co_await DetermineFirstScreen();
}
Task<> TamboroFamilyIntroController::RefreshExpiredSession()
{
    Log::Info("RefreshExpiredSession");
    // The failure is kept and handled after the try, since C++ allows no co_await inside a catch
    // block and the steps below have to wait for the server.
    std::exception_ptr failure;
    try { co_await manager->LoginAccessController->RefreshSession(); } catch (...) { failure = std::current_exception(); }
    if (!failure) co_return;
    Log::Info("OnRefreshExpiredSessionError:" + ClassOf(failure));
    isRefused = IsRefusal(failure);
    auto& data = *manager->Session->Data;
    // Whether the account was deleted is only asked for a refused, real account with a known user
    // name, and only while the intro is still here.
    if (hasLeft || !isRefused || data.IsStubUser() || !data.userData || !data.userData->user) co_return;
    bool isDeleted = false;
    // A name that is free again means that its account is gone. If the question fails, isDeleted
    // stays false and the refusal stands, so a parent is asked to log in.
    try { isDeleted = co_await manager->Service->UsernameAvailable(data.userData->user->username); } catch (...) { Log::Info("Nobody tells whether the account was deleted"); }
    // hasLeft is read again because the timer may have opened the game during the wait; a child
    // who plays by now isn't logged out.
    if (!isDeleted || hasLeft) co_return;
    Log::Info("Looks like the account has been deleted. Logging out!");
    CancellationToken never;
    co_await manager->LoginAccessController->Logout(never, true);
    // With the refusal cleared, DetermineFirstScreen doesn't go to ForceLogin, where a parent
    // would be asked for an account that no longer exists.
    isRefused = false;
}

// ---- where to -----------------------------------------------------------------------------------------------------
Task<> TamboroFamilyIntroController::DetermineFirstScreen()
{
    Log::Info("DetermineFirstScreen");
    auto service = manager->LoginService;
    auto& data = *manager->Session->Data;
    bool isTester = Content::Load<Testing::TestSettings>(Testing::TestSettings::ResourcePath) != nullptr;
    // The parameter's name followed by "=" is enough, in upper or lower case and anywhere in the
    // link; the value isn't read.
    if (isTester && Unicode::Lower(Device::LaunchLink()).find(Unicode::Lower(DeepLink::DeepLinkParameters::DeleteSharedLoginData) + "=") != std::string::npos) {
        service->SharedLogins()->ClearSharedKeystore();
        co_return Engine::Quit();
    }
    if (isRefused && !data.IsStubUser()) co_return co_await ForceLogin();
    if (isRefused) co_return co_await LoadOrCreateStubUser();
    bool isValid = LoggedInAndSessionNotExpired(manager->LoginAccessController.get());
    if (isValid) manager->Analytics->LogEvent("Authenticate User Through Session");
    else if (!manager->IsInternetReachable()) {
        Veltrix::Analytics::Properties why;
        why["Reason"] = "Lack of connectivity";
        manager->Analytics->LogEvent("Start-up screen", why);
        manager->Analytics->LogEvent("GoTo Game Due To Lack Of Connectivity");
        co_return GoToGameOrAppsHub();
    }
    // sessionCount is 0 only until Enter has run. If the timer was faster, the count is 1, isNew
    // is false, and a new family gets its anonymous account behind the game instead of the offer
    // of a shared login.
    bool isNew = !isValid && data.userId().empty() && data.sessionCount == 0;
    if (isNew || (isValid && data.IsStubUser())) {
        auto shared = service->SharedLogins()->GetUsersFromSharedKeystore(true, true, service->Environment()).users;
        // An anonymous account that has become a real one in another app
        for (auto& user : shared) if (isValid && user.uuid == data.userId()) co_return co_await LoginWithStubUserFromSharedLogin(user);
        if (!shared.empty()) co_return co_await GoToSharedLoginWithoutWebLogin();
    }
    co_await ProceedToGame();
}
Task<> TamboroFamilyIntroController::ProceedToGame()
{
    auto& data = *manager->Session->Data;
    // An expired session that couldn't be renewed still leads into the game. Only a tablet without
    // a login and without a family's record gets an anonymous account.
    bool isFamily = !data.userId().empty() && !data.IsStubUser();      // its children stay, whether or not it can be reached now
    if (manager->LoginAccessController->LoggedIn() || isFamily) GoToGameOrAppsHub();
    else co_await LoadOrCreateStubUser();
}
// Its scene takes the place of this one, whose steps go on
Task<bool> TamboroFamilyIntroController::GoToLogin(bool skipWebLogin)
{
    Completion<bool> answer;
    std::function<void()> succeeded = [answer]() mutable { answer.Set(true); }, failed = [answer]() mutable { answer.Set(false); };
    // This wait ends once the menu has its callbacks, not when somebody has logged in; the answer
    // comes through the completion below.
    co_await manager->GoToTamboroFamilyLoginMenu(false, false, skipWebLogin, succeeded, failed);
    co_return co_await answer.Wait();
}
// Another app's account, for a family that has none here. Without it the children play at once, and the anonymous account follows.
Task<> TamboroFamilyIntroController::GoToSharedLoginWithoutWebLogin()
{
    // Taking hasLeft here keeps the timer from opening the game over the login menu. It also means
    // that Enter must be called directly afterwards, as GoToGameOrAppsHub would now do nothing.
    if (std::exchange(hasLeft, true)) co_return;
    Log::Info("GoToSharedLoginWithoutWebLogin");
    co_await GoToLogin(true);
    Enter();
    if (!manager->LoginAccessController->LoggedIn()) co_await LoadOrCreateStubUser();
}
// The server knows the family's login no more: a parent has to log in anew, unless the internet goes meanwhile
Task<> TamboroFamilyIntroController::ForceLogin()
{
    if (std::exchange(hasLeft, true)) co_return;
    Log::Info("ForceLogin");
    manager->LoginAccessController->SetCurrentUserID("");  // record and children stay
    // A failed or abandoned login brings the menu up again. The loop ends with a login or when the
    // internet is gone, and the game opens in both cases.
    bool isDone = false;
    while (!isDone && manager->IsInternetReachable()) isDone = co_await GoToLogin(false);
    Enter();
}

// ---- anonymous accounts ---------------------------------------------------------------------------------------------
Task<bool> TamboroFamilyIntroController::TryLogin(Task<> login)
{
    // Ordinary failures become false, so callers can try the next account. A cancellation is
    // thrown on and ends the caller as well; its handler has to stand before the general one.
    bool isDone = true;
    try { co_await login; }
    catch (const Cancelled&) { throw; }
    catch (...) { isDone = false; }
    co_return isDone;
}
Task<> TamboroFamilyIntroController::LoginWithStubUserFromSharedLogin(Login::SharedLoginUser user)
{
    Log::Info("LoginWithStubUserFromSharedLogin");
    CancellationToken never;
    co_await TryLogin(manager->LoginService->LoginWithSharedLoginUser(user, never, LoginService::Shows::Nothing));
    GoToGameOrAppsHub();
}
// Each of the other apps' once, then a new one; if that fails, too, the next start tries again
Task<> TamboroFamilyIntroController::LoadOrCreateStubUser()
{
    Log::Info("LoadOrCreateStubUser");
    auto service = manager->LoginService;
    CancellationToken never;
    bool isDone = false;
    auto others = service->SharedLogins()->GetUsersFromSharedKeystore(true, true, service->Environment()).stubUsers;
    // After the first success the remaining accounts are passed over. With three of them, where
    // the first fails and the second works, the third isn't tried and no new account is made. The
    // internet is asked for again before each try, as it may go in between.
    for (auto& user : others) if (!isDone && manager->IsInternetReachable()) isDone = co_await TryLogin(service->LoginWithSharedLoginUser(user, never, LoginService::Shows::Nothing));
    if (!isDone && manager->IsInternetReachable()) co_await TryLogin(service->CreateStubUser(never, true, LoginService::Shows::Nothing));
    // Does nothing when the timer or a login menu has already led on.
    GoToGameOrAppsHub();
}
DESCRIBE(TamboroFamilyIntroController, Component) { FIELDS(loadingScreen) }
}
