/*
 * Turns three sources of a token, a new anonymous account, the browser and an account shared by
 * another app, into a logged-in user with data and profiles. Each entry point checks its
 * conditions and passes an Exchange to LogIn, which runs one login at a time. ContinueLogin
 * applies the token, loads the user and saves at the very end. When a step fails, GoBackTo
 * restores the session from a copy and HandleFailedLogin reports and rethrows.
 * MissingDeviceSecretPatch uses the same entry points to renew an anonymous account silently.
 */
#include "family/login/LoginService.h"
#include "backend/oauth/OAuthManager.h"
#include "engine/content/Json.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/core/utilities/Failures.h"
#include "family/events/TamboroEventManager.h"
#include "family/service/ITamboroFamilyService.h"

namespace Tamboro::Family {
using Login::AnyToken, Login::SharedLoginUser, Veltrix::Analytics::Properties;

std::string ClassOf(const std::exception_ptr& failure)
{
    // Stays "unknown" for what isn't a std::exception. A WebError with status 503 adds ", status
    // 503" to the name.
    std::string name = "unknown";
    try { std::rethrow_exception(failure); } catch (const std::exception& e) { name = FullNameOf(e); } catch (...) {}
    auto* answer = FindFailure<WebError>(failure);
    return answer ? name + ", status " + std::to_string(answer->reply.status) : name;
}
std::shared_ptr<Login::ILoginAccessWithSharedKeystoreController> LoginService::SharedLogins() const { return std::dynamic_pointer_cast<Login::ILoginAccessWithSharedKeystoreController>(manager->LoginAccessController); }
std::string LoginService::Environment() const { return NameOf(manager->BackendSettings()->backendEnvironment); }
void LoginService::NeedInternet(const char* refusal) const { if (!manager->IsInternetReachable()) throw InvalidLoginOperationException(refusal); }

// ---- three ways to a token --------------------------------------------------------------------------------------
Task<> LoginService::CreateStubUser(CancellationToken cancellation, bool bypassLoginCheck, Shows shows)
{
    Log::Info("LoginService.CreateStubUser");
    // Not a coroutine: these refusals are thrown at the call itself, not out of the returned task.
    // The bypass lets an anonymous account be replaced while it is still logged in.
    if (!bypassLoginCheck && manager->LoginAccessController->LoggedIn()) throw InvalidLoginOperationException("Can't create stub user if already Logged In. Please Logout first.");
    NeedInternet("Must have internet to Create Stub User.");
    Exchange create = [service = manager->Service](CancellationToken token) { return service->CreateStubUser(std::move(token)); };
    return LogIn({"CreateStubUser", "Create Account", "Create Stub User", shows}, create, std::move(cancellation));
}
// Wraps a token that is already there as a task, so that it fits an Exchange.
static Task<AnyToken> Answered(AnyToken token) { co_return token; }
Task<> LoginService::LoginWithBrowserToken(AnyToken token, CancellationToken cancellation)
{
    Log::Info("LoginService.LoginWithBrowserToken");
    NeedInternet("Must have internet to Login With Browser Token.");
    Exchange take = [token](CancellationToken) { return Answered(token); };
    return LogIn({"LoginWithBrowserToken", "Log In", "Browser", Shows::Spinner}, take, std::move(cancellation));
}
Task<> LoginService::LoginWithSharedLoginUser(SharedLoginUser user, CancellationToken cancellation, Shows shows)
{
    Log::Info("LoginService.LoginWithSharedLoginUser");
    auto& login = *manager->LoginAccessController;
    // An anonymous account may be exchanged for a shared one without a log-out.
    if (login.LoggedIn() && !login.CurrentUserIsStubUser()) throw InvalidLoginOperationException("Can't Log In with Shared Login User while already Logged In with Non Stub User. Please Logout first.");
    NeedInternet("Must have internet to Login With Shared Login User.");
    // Holds its own copy of the user, as LogIn may wait for a former login before it calls this.
    Exchange exchange = [this, user](CancellationToken token) { return TokenOf(user, std::move(token)); };
    return LogIn({"LoginWithSharedLoginUser", "Log In", "Shared Log In", shows}, exchange, std::move(cancellation));
}
Task<AnyToken> LoginService::TokenOf(SharedLoginUser user, CancellationToken cancellation)
{
    auto token = co_await manager->Service->SharedLoginTokenExchange(user.oauth->id_token, user.oauth->device_secret, manager->BackendSettings()->oauthSettings->clientId, cancellation);
    if (token->device_secret.empty()) {                    // then those of the shared account stay valid
        // SetTokenAndUser empties the stored pair for another user and refills it only from a
        // token with a device secret. Without these two lines the session would end up with
        // neither.
        token->device_secret = user.oauth->device_secret;
        token->id_token = user.oauth->id_token;
    }
    co_return token;
}

// ---- the login ------------------------------------------------------------------------------------------------
struct LoginService::Before {
    // Copies the session's data, so changes made by the login don't reach it.
    explicit Before(const TamboroFamilyManager& m) : isLoggedIn(m.LoginAccessController->LoggedIn()), data(*m.Session->Data) {}
    bool isLoggedIn;
    SessionData data;
};
Task<> LoginService::LogIn(Way way, Exchange exchange, CancellationToken cancellation)
{
    // A silent login gives way to any that is running; one with a spinner or dialog cancels the
    // running one instead and waits for it to end.
    if (isRunning && way.shows == Shows::Nothing) throw Cancelled();   // a parent's goes first
    current.Cancel();
    // Ends with the caller's token, the manager's, or a newer login that cancels current.
    auto own = current = CancellationSource::Linked({cancellation, manager->Token()});
    auto isFree = [this] { return !isRunning; };           // the former one has put everything back
    if (isRunning) co_await Until(isFree, own.Token());
    isRunning = true;
    authenticationAction = way.action;
    // Taken after the wait: earlier it would record the half-made state of the former login, and a
    // failure would go back to that.
    Before before(*manager);
    if (way.shows == Shows::Spinner) manager->Spinner()->SetVisible(true, this);
    // Kept for later, since C++ allows no co_await inside a catch block.
    std::exception_ptr failure;
    try {
        auto token = co_await exchange(own.Token());
        co_await ContinueLogin(token, own.Token());
    } catch (...) { failure = std::current_exception(); }
    // The manager may be gone after the awaits; then there is nothing to restore. This comes
    // before isRunning is lowered, because the next login starts from the session as it is then.
    if (failure && manager) GoBackTo(before);
    isRunning = false;
    if (!manager) co_return;
    manager->Spinner()->SetVisible(false, this);
    // Always ends in an exception, so the event below counts successes only. isRunning is already
    // false, so an open dialog doesn't hold up another login.
    if (failure) co_return co_await HandleFailedLogin(way, failure);
    Properties told;
    told["authentication_action"] = way.action;
    told["authentication_source"] = way.source;
    manager->Analytics->LogEvent("Authenticate", told);
}
Task<> LoginService::ContinueLogin(AnyToken token, CancellationToken cancellation)
{
    // A token that doesn't say when it was issued counts from its arrival.
    if (token->IssuedAtIsNull()) token->SetIssuedAt(DateTime::Now());
    // Read before SetTokenAndUser puts the new user into the session.
    auto previous = manager->Session->Data->userId();      // also one whom the server has refused
    manager->LoginAccessController->SetTokenAndUser(token);
    // Asks for the current user's data, so the token must have been applied before.
    co_await GetUserData(cancellation);
    manager->Session->OnUserIdModified(manager->Session->GetUserId());             // whose children are asked for
    if (!manager->LoginAccessController->CurrentUserIsStubUser()) co_await SynchronizeProfiles(cancellation);
    ShareUser(previous);
    manager->Session->Save();                              // not before: an app that ends meanwhile still has the former account, with its children
}
Task<> LoginService::RefreshUserData(CancellationToken cancellation)
{
    // GetUserData changes the session in memory only, and outside a login nothing else here would
    // save it.
    co_await GetUserData(std::move(cancellation));
    manager->Session->Save();
}
void LoginService::ShareUser(const std::string& previous)
{
    auto shared = SharedLogins();
    shared->AddUserToSharedKeystore(Login::GetSharedLoginUserExtension::GetSharedLoginUserFromCurrentSession(*manager->Session, Environment()));
    // A first login or a new token for the same user replaces nobody. Otherwise the former account
    // leaves the shared ones, and its children's events are forgotten.
    if (previous.empty() || previous == manager->LoginAccessController->CurrentUserID()) return;
    shared->RemoveUserFromSharedKeystore(previous);
    manager->TamboroEventManager->ForgetChildren();
}
Task<> LoginService::GetUserData(CancellationToken cancellation)
{
    auto user = manager->LoginAccessController->CurrentUserID();
    std::shared_ptr<Service::UserData> data;
    std::exception_ptr failure;
    try { data = co_await manager->Service->GetUserData(user, cancellation); } catch (...) { failure = std::current_exception(); }
    // If A was asked for and B is logged in when the answer arrives, A's data must not land in B's
    // session.
    if (!manager || manager->LoginAccessController->CurrentUserID() != user) throw Cancelled();        // somebody else's turn by now
    // An answer without a user counts as a failure too.
    if (!failure && (!data || !data->user)) failure = std::make_exception_ptr(Failure("Get user data failed."));
    if (failure) {
        Properties told;
        told["authentication_action"] = authenticationAction;
        // A cancellation is passed on but not counted as an error.
        if (!FindFailure<Cancelled>(failure)) manager->Analytics->LogEvent("Authenticate GetUserData Error", told);
        std::rethrow_exception(failure);
    }
    // Recorded for the user just loaded, who will be the previous one at the next login.
    manager->LoginAccessController->SetPreviousUserWasStubUser(data->user->IsStub());
    manager->Session->Data->userData = data;
}
// A child whose game can't be exchanged now keeps nobody out: it is tried again before it plays
Task<> LoginService::SynchronizeProfiles(CancellationToken cancellation)
{
    Log::Info("SynchronizeProfiles start");
    Profiles::Synchronization::ISyncProfileManager::Tolerates tolerates = [](const Profiles::AnyProfile& profile, const std::exception_ptr& failure) {
        Log::Info(profile->ToString() + " can't be synchronized at login: " + ClassOf(failure));
        // Any failure but a cancellation is tolerated; that one has to end the whole login.
        return !FindFailure<Cancelled>(failure);
    };
    std::exception_ptr failure;
    try { co_await manager->ProfileManager->Synchronize(cancellation, tolerates); } catch (...) { failure = std::current_exception(); }
    if (!failure) co_return Log::Info("SynchronizeProfiles complete");
    Properties told;
    told["authentication_action"] = authenticationAction;
    if (manager && !FindFailure<Cancelled>(failure)) manager->Analytics->LogEvent("Authenticate SynchronizeProfiles Error", told);
    std::rethrow_exception(failure);
}

// ---- one that fails ---------------------------------------------------------------------------------------------
void LoginService::GoBackTo(const Before& before)
{
    // First, because it overwrites the token and may empty the secrets that the lines below put
    // back. If nobody was logged in it gets null, yet a token stored before still returns to the
    // session.
    manager->LoginAccessController->SetTokenAndUser(before.isLoggedIn ? before.data.token : nullptr);
    auto& data = *manager->Session->Data;                  // the rest may have changed meanwhile
    data.token = before.data.token;
    data.deviceSecret = before.data.deviceSecret;
    data.idToken = before.data.idToken;
    data.userData = before.data.userData;
    // Tells the former id again, as ContinueLogin may already have announced the new one.
    manager->Session->OnUserIdModified(manager->Session->GetUserId());
    manager->Session->Save();
}
static std::string ErrorCodeIn(const std::exception_ptr& failure)
{
    auto* answer = FindFailure<ErrorStatus>(failure);
    if (!answer) return "";
    // An answer with errorCode 42 gives "Error #42"; a body that isn't the expected JSON gives "",
    // like a failure without an answer.
    try { return "Error #" + std::to_string(FromJson<TamboroBackendException>(answer->reply.Text(), JsonForm::Save).errorCode); } catch (const JsonError&) { return ""; }
}
Task<> LoginService::HandleFailedLogin(Way way, std::exception_ptr cause)
{
    // Whatever wrapped the cancellation, callers get a plain Cancelled, with no dialog and no
    // analytics.
    if (FindFailure<Cancelled>(cause)) throw Cancelled();
    auto message = manager->LocalizeText("generic_error_unexpected_message") + "   [" + way.operation + "] " + ErrorCodeIn(cause);
    Log::Warning("LoginService.HandleFailedLogin : " + message + ": " + ClassOf(cause));
    if (way.shows == Shows::Spinner) {
        auto title = manager->LocalizeText("generic_error_unexpected_title"), retry = manager->LocalizeText("retry");
        // Waits until the dialog has ended, so the caller learns of the failure only after that.
        // The manager is tested again below for the same reason.
        co_await Quietly(UserDialogSystem::UserChoiceDialogExtension::RequestAlert(manager->UserDialogManager(), title, message, retry, manager->Token()));
    }
    Properties told;
    told["authentication_action"] = way.action;
    told["authentication_source"] = way.source;
    told["errorMessage"] = message;
    told["innerException"] = ClassOf(cause);
    if (manager) manager->Analytics->LogEvent("Authenticate Error", told);
    // Carries the cause along, so that callers can still look into it.
    throw LoginException(message, cause);
}

// ---- a lost device secret ---------------------------------------------------------------------------------------
Task<> MissingDeviceSecretPatch::Patch(Ref<TamboroFamilyManager> manager)
{
    auto& data = *manager->Session->Data;
    // Nothing to do without a login or while the secret is there.
    if (!manager->LoginAccessController->LoggedIn() || !data.deviceSecret.empty()) co_return;
    // The token may still carry the pair that the session lacks; copying it needs no server.
    if (data.token && !data.token->device_secret.empty()) {
        data.deviceSecret = data.token->device_secret;
        data.idToken = data.token->id_token;
        manager->Session->Save();
        co_return Log::Info("User has not yet lost their device secret. Saving it.");
    }
    Log::Warning("User has lost their device secret!");
    if (!manager->LoginAccessController->CurrentUserIsStubUser()) co_return Log::Info("User is normal user. We do nothing as the user can still login into other apps manually.");
    Log::Info("User is stub user.");
    auto service = manager->LoginService;
    // Reads the shared accounts afresh, valid ones of this environment only. Another app's
    // anonymous account is preferred to creating one more.
    auto others = service->SharedLogins()->GetUsersFromSharedKeystore(true, true, service->Environment()).stubUsers;
    CancellationToken never;
    // The bypass is needed as the account without its secret is still logged in. Shows::Nothing
    // makes either call fail with Cancelled if another login is running.
    if (others.empty()) co_await service->CreateStubUser(never, true, LoginService::Shows::Nothing);
    else co_await service->LoginWithSharedLoginUser(others.front(), never, LoginService::Shows::Nothing);
}
}
