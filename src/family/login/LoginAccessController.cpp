/*
 * Keeps the current user, the session's token and the client that signs requests in step. The base
 * class applies a token through SetTokenAndUser and clears the account after a log-out; the
 * server-backed controller adds the login page, refresh and revocation, and the stub does the same
 * without a server. Login only announces its token: the user changes when somebody passes that
 * token to SetTokenAndUser. A log-out deletes the children's data before the session, and tells
 * listeners of the empty user last.
 */
#include "family/login/LoginAccessController.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "backend/oauth/Browsers.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/core/utilities/Failures.h"
#include "family/events/TamboroEventManager.h"
#include "family/login/JWTTokenDecoder.h"
#include "family/profiles/SyncProfileManager.h"
#include "family/service/TamboroFamilyServiceStub.h"

namespace Tamboro::Family::Login {
using namespace Nimbal::Backend::OAuth;
using Tamboro::Profiles::Profile;
using Tamboro::Profiles::Synchronization::ISyncProfileManagerExtensions::SynchronizeBeforeLogout;

// ---- who is logged in -----------------------------------------------------------------------------------------
void LoginAccessControllerBase::SetCurrentUserID(std::string id)
{
    currentUserID = std::move(id);
    // Raised even when the id is the same as before, so listeners can't take it for a change of
    // person.
    currentUserChanged(currentUserID);
}
void LoginAccessControllerBase::LoadSession()
{
    auto token = session->Data->token;
    try {
        if (token && !token->access_token.empty()) return SetTokenAndUser(token);
    } catch (const std::exception& e) { Log::Warning("The stored token can't be read: " + FullNameOf(e)); }
    // Reached with no stored token or an unreadable one: the client gets no token, and the current
    // user stays as it was.
    Use(nullptr);
}
void LoginAccessControllerBase::SetTokenAndUser(AnyToken newToken)
{
    // Decoding can throw, so it comes before the first change to the session or the client.
    auto user = newToken ? JWTTokenDecoder::ExtractUserIDFromToken(newToken->access_token) : "";
    if (newToken && user.empty()) throw LoginException("The token names no user");
    auto& data = *session->Data;
    // LoadSession passes the very token the session holds, which keeps both secrets, as does a new
    // token for the same user. Null in place of a stored token empties them when the session still
    // names a user.
    if (newToken != data.token && user != data.userId()) data.deviceSecret = data.idToken = "";        // those of another user
    // Before the user changes: whoever listens for the new id can already send requests with the
    // new token. The session's own token follows only after those events.
    Use(newToken);
    previousUserID = currentUserID;
    Log::Info("previousUserID set to: " + previousUserID);
    SetCurrentUserID(user);
    Log::Info("CurrentUserID set to: " + currentUserID);
    data.token = newToken;
    if (newToken) TakeSecrets(*newToken);
}
void LoginAccessControllerBase::TakeSecrets(const AuthorizationToken& token)
{
    // A token without a device secret, or with blanks in its place, leaves the stored pair alone.
    // The two are replaced together, since they are also sent together in the exchange for a
    // shared login.
    if (token.device_secret.find_first_not_of(" \t\r\n") == std::string::npos) return;
    session->Data->deviceSecret = token.device_secret;
    session->Data->idToken = token.id_token;
}

LoginAccessController::LoginAccessController(std::shared_ptr<IOAuthRxManager> oAuth, std::shared_ptr<ISharedLoginStorage> sharedLoginStorage, std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profiles,
                                             std::shared_ptr<Family::Session> session, StateManagerFactory stateManagers, bool bypass)
    : LoginAccessControllerBase(std::move(sharedLoginStorage), std::move(session), bypass), oAuthManager(std::move(oAuth)), profileManager(std::move(profiles)), profileStateManagerFactory(std::move(stateManagers))
{
    refreshing = Client()->AuthorizationTokenReady += [this](const AnyToken& token) { Refreshed(token); };
}
void LoginAccessController::Use(const AnyToken& token)
{
    Client()->SetCurrentToken(token);
    // Made anew for each token, null included, and after the client has that token, so listeners
    // never get one that still signs for the former user.
    oAuthenticator = std::make_shared<OAuthenticator>(Client());
    OnAuthenticatorSet()(oAuthenticator);
}
bool LoginAccessController::SessionExpired() const
{
    auto token = Client()->CurrentToken();
    // No token counts as expired.
    return !token || token->Expired();
}

// ---- refresh ----------------------------------------------------------------------------------------------------
// The server takes the old refresh token no more: the new one is stored at once, whoever has asked for it
void LoginAccessController::Refreshed(const AnyToken& token)
{
    // Compares the objects, not their text: only the token that the session itself holds is stored
    // from here.
    if (!LoggedIn() || token != session->Data->token) return;          // a login's token: that isn't complete yet
    TakeSecrets(*token);
    session->Save();
}
Task<AnyToken> LoginAccessController::RefreshSession(CancellationToken cancellationToken)
{
    auto token = co_await oAuthManager->RefreshToken(cancellationToken);
    if (!authenticationInProgress) OnSuccessfulAuthentication()(token);            // a parent at the login page waits for another one
    co_return token;
}

// ---- login ------------------------------------------------------------------------------------------------------
void LoginAccessController::AttemptAuthenticate()
{
    // Guards against a second page. Login lowers the flag on success alone, CancelAttempt at any
    // time.
    if (authenticationAttempt) throw LoginException("An Authentication Attempt is already running !");
    authenticationAttempt = true;
    Detach(Login({}));
}
Task<AnyToken> LoginAccessController::Login(CancellationToken cancellationToken)
{
    // A later Login replaces attempt, while this one goes on asking own whether it was cancelled.
    auto own = attempt = CancellationSource::Linked({cancellationToken});
    authenticationInProgress = true;
    AnyToken token;
    std::string failure;
    try { token = co_await oAuthManager->Authenticate(own.Token()); }
    catch (...) { failure = TextOf(std::current_exception()); }
    // A cancelled attempt raises neither success nor failure, even if a token arrived meanwhile.
    if (own.IsCancelled()) co_return nullptr;
    if (token) {
        authenticationAttempt = false;
        // LoggingIn() is still true for these listeners, so a RefreshSession that ends while they
        // run announces no second success.
        OnSuccessfulAuthentication()(token);
        authenticationInProgress = false;
        OnAttemptComplete();
        co_return token;
    }
    // Authenticate can also end with neither a token nor an exception; the listeners still get a
    // key to show.
    if (failure.empty()) failure = "ErrorMessage.UnknownError";
    OnFailedAuthentication()(failure);
    OnFailedGetUserInfo(failure);
    co_return nullptr;
}
void LoginAccessController::CancelAttempt()
{
    // Lowered before the cancel, so whatever wakes up through it finds no login in progress.
    authenticationInProgress = authenticationAttempt = false;
    attempt.Cancel();
    OnCancelLogin();
}

// ---- log-out ----------------------------------------------------------------------------------------------------
static Task<> Ignore(Task<> work) { try { co_await work; } catch (...) { Log::Info("The token was not revoked"); } }
// The next owner of the tablet finds a new game
static void ForgetChildren(Tamboro::Profiles::Synchronization::ISyncProfileManager& manager, TamboroFamily::Profiles::StateManagerFactory::element_type& states)
{
    // Walks a copy, so removing can't disturb the loop; a child that can't be removed is logged
    // and the others still go.
    for (auto& p : std::vector(manager.Profiles())) try { manager.Remove(p); } catch (const std::exception& e) { Log::Warning(p->ToString() + " can't be removed: " + FullNameOf(e)); }
    manager.Clear();                                       // nor who played last
    if (auto& family = TamboroFamilyManager::Instance; family && family->TamboroEventManager) family->TamboroEventManager->ForgetChildren();
    // Progress under the two default ids is deleted even where the manager lists no such profile.
    for (auto id : {Profile::DefaultId, TamboroFamily::Runtime::Profiles::ProfileAutoStateTransferor::DefaultProfileId}) {
        auto progress = states.Create(std::make_shared<Profile>(id));
        progress->Delete();
        progress->Dispose();
    }
}
Task<std::string> LoginAccessController::Logout(CancellationToken cancellationToken, bool forceLogout)
{
    if (!LoggedIn()) throw LoginException("No user to sign out");
    Log::Info("===> Logging out");
    auto profiles = profileManager->Profiles();
    // Without force, a failed synchronization or revocation throws before the children or the
    // session are deleted, and the user stays logged in.
    if (forceLogout) Log::Info("Forcing Logout.");
    else co_await SynchronizeBeforeLogout(profileManager, profiles, cancellationToken);
    // Taken now, since ClearLocalLoginState empties it and the caller is to learn who it was.
    auto user = CurrentUserID();
    auto revocation = AttemptLogout(cancellationToken);
    if (forceLogout) Detach(Ignore(revocation));           // at once, whatever the server says
    else co_await revocation;
    ForgetChildren(*profileManager, *profileStateManagerFactory);      // first: an app that ends meanwhile is still theirs
    ClearLocalLoginState();
    oAuthenticator = nullptr;
    Client()->SetCurrentToken(nullptr);
    co_return user;
}
Task<> LoginAccessController::AttemptLogout(CancellationToken cancellationToken)
{
    Log::Info("LoginAccessController AttemptLogout");
    auto settings = Client()->Settings();
    auto browser = Nimbal::Backend::Browser::BrowserUtils::PlatformBrowser();
    // The browser has a session of its own beside the token: the full-screen one is cleared here,
    // and on the desktop the server's endpoint is opened to end it, if one is set.
    if (settings->UsesFullScreenBrowser()) browser->ClearBrowsingData();
    else if (Device::IsDesktopPlayer() && !settings->sessionDestructionEndpoint.empty()) browser->OpenURL(settings->sessionDestructionEndpoint, true, false);
    co_await oAuthManager->RevokeToken(cancellationToken);
}
void LoginAccessControllerBase::ClearLocalLoginState()
{
    // Needs the id, so it must come before SetCurrentUserID("") below.
    RemoveUserFromSharedKeystore(CurrentUserID());
    OnAuthenticatorSet()(nullptr);
    auto environment = session->Data->backendEnvironment;  // stays: another one would wipe the tablet at the next start
    session->Delete();
    session->Data->backendEnvironment = environment;
    session->Data->GenerateDefaultUserId();
    session->Save();
    // Last, so its listeners find the session already emptied and saved.
    SetCurrentUserID("");
}
// ---- without a server -------------------------------------------------------------------------------------------
using Service::TamboroFamilyServiceStub;
Task<AnyToken> LoginAccessControllerStub::Login(CancellationToken)
{
    // An anonymous account may go over to the parent's; a full one has to log out first.
    if (LoggedIn() && !CurrentUserIsStubUser()) throw Failure("Already logged in");
    auto token = TamboroFamilyServiceStub::TokenOf(TamboroFamilyServiceStub::ParentId);
    OnSuccessfulAuthentication()(token);
    co_return token;
}
Task<AnyToken> LoginAccessControllerStub::RefreshSession(CancellationToken)
{
    if (!LoggedIn()) throw Failure("No logged in");
    auto token = TamboroFamilyServiceStub::TokenOf(CurrentUserID());
    OnSuccessfulAuthentication()(token);
    co_return token;
}
Task<std::string> LoginAccessControllerStub::Logout(CancellationToken, bool)
{
    if (!LoggedIn()) throw Failure("No logged in");
    auto user = CurrentUserID();
    auto manager = TamboroFamilyManager::Instance;
    auto children = manager ? manager->ProfileManager : nullptr;
    if (children) for (auto all = children->Profiles(); auto& p : all) co_await Quietly(children->Synchronize(p));     // else their games stay, for the next one with that id
    if (children) ForgetChildren(*children, *manager->ProfileStateManagerFactory);
    ClearLocalLoginState();
    co_return user;
}
}
