#include "backend/loginaccess/LoginAccessController.h"
#include "backend/oauth/Browsers.h"
#include "backend/oauth/OAuthRxManager.h"
#include "engine/content/Types.h"

namespace Nimbal::LoginAccess {
using namespace Backend::OAuth::Async::OAuthManagerAsyncExtensions;
using Backend::Authenticator::IAuthenticable;

// A server's notice in place of a user reads as one without id, and would share its game with all others to whom that happens
static bool IsSomeone(const User& user) { return user && !user->Id().empty(); }

// ---- the stored session --------------------------------------------------------------------------
LoginAccessController::LoginAccessController(std::shared_ptr<IOAuthManager> o, std::shared_ptr<IUserService<IUserInfo>> u, std::shared_ptr<Persistence::IFullDataStorage> d, Settings s)
    : oAuthManager(std::move(o)), userService(std::move(u)), dataStorage(std::move(d)), settings(s)
{
    // The server has replaced the old token: the new one is kept whether or not someone still waits for it
    refreshed = oAuthManager->AuthorizationTokenReady += [this](const Granted& token) { if (currentUser && token == usersToken) Store(); };
}
void LoginAccessController::LoadSession()
{
    if (!dataStorage->HasKey(Key)) return;
    auto state = serializer.Deserialize<std::shared_ptr<State>>(dataStorage->GetString(Key));
    if (!state || !IsSomeone(state->userInfo)) throw Persistence::InvalidOperation("the stored session names no user");
    oAuthManager->SetCurrentToken(usersToken = state->token);
    AttachAuthenticator();
    currentUser = state->userInfo;
    OnCurrentUserChanged.FireSafely(currentUser);
}
void LoginAccessController::Store()
{
    auto state = std::make_shared<State>();
    state->token = usersToken;
    state->userInfo = currentUser;
    dataStorage->SetString(Key, serializer.Serialize(state));
    Save();
}
// At once: a replaced token is worth nothing, and who has logged out must not be back at the next start.
// A full disk stops neither login nor log-out: it's written as soon as there is room.
void LoginAccessController::Save()
{
    try {
        dataStorage->Save();
        unsaved = false;
    } catch (const std::exception&) {
        ReportFailure(std::current_exception());
        if (!std::exchange(unsaved, true)) Detach(SaveLater());
    }
}
Task<> LoginAccessController::SaveLater()
{
    while (unsaved) {
        co_await Seconds(5);
        try {
            dataStorage->Save();
            unsaved = false;
        } catch (const std::exception&) {}                 // told already
    }
}
void LoginAccessController::AttachAuthenticator()
{
    auto service = std::dynamic_pointer_cast<IAuthenticable>(userService);
    if (!service || service->Authenticator()) return;
    oAuthenticator = std::make_shared<Backend::OAuth::OAuthenticator>(oAuthManager);
    service->SetAuthenticator(oAuthenticator);
}
void LoginAccessController::SetUser(User user)
{
    currentUser = user;
    usersToken = oAuthManager->CurrentToken();
    OnCurrentUserChanged.FireSafely(currentUser);
    if (currentUser == user) Store();                      // a listener may have logged him out
}

// ---- login and refresh ------------------------------------------------------------------------------
// Cancelled passes; any other failure is told in our words
static std::exception_ptr Told(const char* what, std::exception_ptr failure)
{
    return FindFailure<Cancelled>(failure) ? failure : std::make_exception_ptr(LoginAccessException(what, failure));
}
Task<User> LoginAccessController::Login(CancellationToken token)
{
    if (loggingIn) throw LoginAccessException("An Authentication Attempt is already running !");
    loggingIn = true;
    std::weak_ptr<const Shared> self = weak_from_this();
    std::function<void()> cancelled = [this, self, mine = ++attempt] { if (self.lock() && attempt == mine) loggingIn = false; };     // not that of a later one
    token.OnCancel(cancelled);
    int mine = attempt;
    User user;
    std::exception_ptr failure;
    try { user = co_await LogInUser(token); }
    catch (...) { failure = Told("Something went wrong when logging in", std::current_exception()); }
    if (attempt == mine) loggingIn = false;
    if (failure) std::rethrow_exception(failure);
    co_return user;
}
Task<User> LoginAccessController::LogInUser(CancellationToken token)
{
    auto granted = co_await AuthenticateAsync(oAuthManager, token);
    co_return co_await ReadUser(granted, token);
}
// Whose token it is. If nobody tells, the user from before goes on with his own.
Task<User> LoginAccessController::ReadUser(Granted granted, CancellationToken token)
{
    auto isCurrent = [&] { return oAuthManager->CurrentToken() == granted; };
    User user;
    std::exception_ptr failure;
    try {
        if (!isCurrent()) throw Cancelled();               // logged out, or another user's by now
        AttachAuthenticator();
        user = co_await userService->GetUserInfo(token);
        token.ThrowIfCancelled();
        if (!isCurrent()) throw Cancelled();
        if (!IsSomeone(user)) throw LoginAccessException("the server knows no such user");
    } catch (...) { failure = std::current_exception(); }
    if (!failure) {
        SetUser(user);
        co_return user;
    }
    if (currentUser && granted != usersToken && isCurrent()) {
        oAuthManager->SetCurrentToken(usersToken);
        Store();                                           // it may have been refreshed meanwhile
    }
    std::rethrow_exception(failure);
}
Task<User> LoginAccessController::RefreshSession(CancellationToken token)
{
    auto linked = CancellationSource::Linked({token, refresh.Token()}).Token();
    try { co_return co_await RefreshUser(linked); }
    catch (...) { std::rethrow_exception(Told("Something went wrong when refreshing", std::current_exception())); }
}
Task<User> LoginAccessController::RefreshUser(CancellationToken token)
{
    auto granted = co_await RefreshTokenAsync(oAuthManager, token);
    co_return co_await ReadUser(granted, token);
}
Task<User> LoginAccessControllerExtensions::CheckOrRefreshSession(std::shared_ptr<ILoginAccessController> controller, CancellationToken token)
{
    if (!controller->LoggedIn()) throw LoginException("No session to refresh");
    if (!controller->SessionExpired()) co_return controller->CurrentUser();
    co_return co_await controller->RefreshSession(token);
}

// ---- log-out --------------------------------------------------------------------------------------------
Task<User> LoginAccessController::Logout(CancellationToken, bool)
{
    if (!currentUser) throw LoginAccessException("No user to sign out");
    std::exchange(refresh, CancellationSource()).Cancel();
    auto service = std::dynamic_pointer_cast<IAuthenticable>(userService);
    if (auto ours = std::exchange(oAuthenticator, nullptr); ours && service->Authenticator() == ours) service->SetAuthenticator(nullptr);
    oAuthManager->SetCurrentToken(usersToken = nullptr);
    auto user = std::exchange(currentUser, nullptr);
    dataStorage->DeleteKey(Key);
    Save();
    try { dataStorage->DeleteSetAside(); }                 // his token may stand there, too
    catch (const std::exception&) { ReportFailure(std::current_exception()); }
    OnCurrentUserChanged.FireSafely(nullptr);
    try { EndBrowserSession(); }
    catch (const std::exception&) { ReportFailure(std::current_exception()); }
    co_return user;
}
// The next child must not be logged in as this one: the browser with the login page forgets who it was
void LoginAccessController::EndBrowserSession()
{
    using namespace Backend::OAuth;
    auto oauth = oAuthManager->Settings();
    auto browser = Backend::Browser::BrowserUtils::PlatformBrowser();
    if (oauth->UsesFullScreenBrowser()) browser->ClearBrowsingData();
    else if (!oauth->sessionDestructionEndpoint.empty() && (!Device::IsEditor() || settings.sessionDestructionOnEditor)) browser->OpenURL(oauth->sessionDestructionEndpoint, true, false);
}
using Settings_ = LoginAccessController::Settings;
using State_ = LoginAccessController::State;
DESCRIBE(Settings_) { FIELDS(sessionDestructionOnEditor) }
DESCRIBE(State_, Record) { FIELDS(token, userInfo) }
}
