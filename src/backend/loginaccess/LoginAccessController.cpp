#include "backend/loginaccess/LoginAccessController.h"
#include "backend/oauth/Browsers.h"
#include "backend/oauth/OAuthRxManager.h"
#include "engine/content/Types.h"

namespace Nimbal::LoginAccess {
using namespace Backend::OAuth::Async::OAuthManagerAsyncExtensions;
using Backend::Authenticator::IAuthenticable;

// ---- the stored session --------------------------------------------------------------------------
void LoginAccessController::LoadSession()
{
    if (!dataStorage->HasKey(Key)) return;
    auto state = serializer.Deserialize<std::shared_ptr<State>>(dataStorage->GetString(Key));
    if (!state || !state->userInfo) throw LoginAccessException("the stored session names no user");
    oAuthManager->SetCurrentToken(state->token);
    AttachAuthenticator();
    currentUser = state->userInfo;
    OnCurrentUserChanged(currentUser);
}
void LoginAccessController::Store()                        // at once: a token that the server has replaced is worth nothing
{
    auto state = std::make_shared<State>();
    state->token = oAuthManager->CurrentToken();
    state->userInfo = currentUser;
    dataStorage->SetString(Key, serializer.Serialize(state));
    dataStorage->Save();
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
    currentUser = std::move(user);
    OnCurrentUserChanged(currentUser);
    Store();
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
    co_await AuthenticateAsync(oAuthManager, token);
    AttachAuthenticator();
    auto user = co_await userService->GetUserInfo(token);
    token.ThrowIfCancelled();
    if (!user) throw LoginAccessException("the server knows no such user");
    SetUser(user);
    co_return user;
}
Task<User> LoginAccessController::RefreshSession(CancellationToken token)
{
    auto linked = CancellationSource::Linked({token, refresh.Token()}).Token();
    std::exception_ptr failure;
    try { co_return co_await RefreshUser(linked); }
    catch (...) { failure = Told("Something went wrong when refreshing", std::current_exception()); }
    std::rethrow_exception(failure);
}
Task<User> LoginAccessController::RefreshUser(CancellationToken token)
{
    co_await RefreshTokenAsync(oAuthManager, token);
    if (currentUser) Store();                              // before anything else can fail: the old token is dead
    AttachAuthenticator();
    auto user = co_await userService->GetUserInfo(token);
    token.ThrowIfCancelled();
    if (!user) throw LoginAccessException("the server knows no such user");
    SetUser(user);
    co_return user;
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
    if (std::exchange(oAuthenticator, nullptr)) std::dynamic_pointer_cast<IAuthenticable>(userService)->SetAuthenticator(nullptr);
    oAuthManager->SetCurrentToken(nullptr);
    dataStorage->DeleteKey(Key);
    dataStorage->Save();
    auto user = std::exchange(currentUser, nullptr);
    OnCurrentUserChanged(nullptr);
    EndBrowserSession();
    co_return user;
}
// The next child must not be logged in as this one: the browser with the login page forgets who it was
void LoginAccessController::EndBrowserSession()
{
    using namespace Backend::OAuth;
    auto oauth = oAuthManager->Settings();
    auto browser = Backend::Browser::BrowserUtils::PlatformBrowser();
    auto kind = Device::Kind();
    bool inside = (kind == Platform::Android && oauth->androidBrowserSettings == AndroidBrowserSettings::Fullscreen) || (kind == Platform::Ios && oauth->iOSBrowserSettings == IOSBrowserSettings::Fullscreen);
    if (inside) browser->ClearBrowsingData();
    else if (!oauth->sessionDestructionEndpoint.empty() && (!Device::IsEditor() || settings.sessionDestructionOnEditor)) browser->OpenURL(oauth->sessionDestructionEndpoint, true, false);
}
using Settings_ = LoginAccessController::Settings;
using State_ = LoginAccessController::State;
DESCRIBE(Settings_) { FIELDS(sessionDestructionOnEditor) }
DESCRIBE(State_, Record) { FIELDS(token, userInfo) }
}
