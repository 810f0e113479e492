#pragma once
#include "backend/authenticator/OAuthenticator.h"
#include "backend/oauth/OAuthRxManager.h"
#include "cloud/profiles/ProfileSynchronizers.h"
#include "family/login/IAuthenticatorProvider.h"
#include "family/login/ILoginAccessController.h"
#include "family/login/SharedLogin.h"

namespace Tamboro::Family::Login {
// What all controllers have: who is logged in, by the token that they were given, and the accounts that the apps share
class LoginAccessControllerBase : public Shared, public ILoginAccessController, public SharedKeystore, public IAuthenticatorProvider {
public:
    Event<const std::string&>& OnCurrentUserChanged() override { return currentUserChanged; }
    Event<const AnyToken&>& OnSuccessfulAuthentication() override { return successfulAuthentication; }
    Event<const std::string&>& OnFailedAuthentication() override { return failedAuthentication; }
    AuthenticatorEvent& OnAuthenticatorSet() override { return authenticatorSet; }
    std::string CurrentUserID() const override { return currentUserID; }
    void SetCurrentUserID(std::string id) override;
    bool CurrentUserIsStubUser() const override { return LoggedIn() && session->Data->IsStubUser(); }
    std::string PreviousUserID() const override { return previousUserID; }
    bool PreviousUserWasStubUser() const override { return previousUserWasStubUser; }
    void SetPreviousUserWasStubUser(bool was) override { previousUserWasStubUser = was; }
    bool LoggedIn() const override { return !currentUserID.empty(); }
    void LoadSession() override;                           // a token that can't be read counts as none
    void SetTokenAndUser(AnyToken newToken) override;      // null: nobody. Fails without a change where the token names no user.
    void ClearLocalLoginState();                           // after a log-out: the tablet knows the account no more
protected:
    LoginAccessControllerBase(std::shared_ptr<ISharedLoginStorage> sharedLoginStorage, std::shared_ptr<Session> session, bool bypassSharedLoginStorage = false)
        : SharedKeystore(std::move(sharedLoginStorage), bypassSharedLoginStorage), session(std::move(session)) {}
    virtual void Use(const AnyToken&) {}                   // for the requests from now on
    void TakeSecrets(const AuthorizationToken& token);
    std::shared_ptr<Session> session;
private:
    Event<const std::string&> currentUserChanged, failedAuthentication;
    Event<const AnyToken&> successfulAuthentication;
    AuthenticatorEvent authenticatorSet;
    std::string currentUserID, previousUserID;
    bool previousUserWasStubUser = false;
};

// The login of the family's account: one page at a time, and a log-out that leaves nothing of the family on the tablet
class LoginAccessController : public LoginAccessControllerBase {
public:
    using StateManagerFactory = Tamboro::Profiles::Synchronization::State::ProfileStateSynchronizerFactory::StorageFactory;
    LoginAccessController(std::shared_ptr<Nimbal::Backend::OAuth::IOAuthRxManager> oAuthManager, std::shared_ptr<ISharedLoginStorage> sharedLoginStorage,
                          std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profileManager, std::shared_ptr<Session> session, StateManagerFactory profileStateManagerFactory, bool bypassSharedLoginStorage);
    Event<const std::string&> OnFailedGetUserInfo;
    Event<> OnAttemptComplete, OnCancelLogin;
    bool LoggingIn() const override { return authenticationInProgress; }
    bool SessionExpired() const override;
    Task<AnyToken> RefreshSession(CancellationToken cancellationToken) override;
    Task<AnyToken> Login(CancellationToken cancellationToken) override;
    Task<std::string> Logout(CancellationToken cancellationToken, bool forceLogout) override;
    void AttemptAuthenticate() override;                   // after a failed one only when that was cancelled
    void CancelAttempt() override;                         // closes its page; who was logged in before stays so
    Task<> AttemptLogout(CancellationToken cancellationToken);
protected:
    void Use(const AnyToken& token) override;
private:
    std::shared_ptr<Nimbal::Backend::OAuth::IOAuthManager> Client() const { return oAuthManager->BaseManager(); }
    void Refreshed(const AnyToken& token);
    std::shared_ptr<Nimbal::Backend::OAuth::IOAuthRxManager> oAuthManager;
    std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profileManager;
    StateManagerFactory profileStateManagerFactory;
    std::shared_ptr<Nimbal::Backend::OAuth::OAuthenticator> oAuthenticator;
    bool authenticationInProgress = false, authenticationAttempt = false;
    CancellationSource attempt;
    Slot refreshing;
};

// Logs in without a server
class LoginAccessControllerStub : public LoginAccessControllerBase {
public:
    LoginAccessControllerStub(std::shared_ptr<ISharedLoginStorage> sharedLoginStorage, std::shared_ptr<Session> session) : LoginAccessControllerBase(std::move(sharedLoginStorage), std::move(session)) {}
    bool LoggingIn() const override { return false; }
    bool SessionExpired() const override { return false; }
    Task<AnyToken> RefreshSession(CancellationToken cancellationToken) override;
    Task<AnyToken> Login(CancellationToken cancellationToken) override;            // as a parent
    Task<std::string> Logout(CancellationToken cancellationToken, bool forceLogout) override;
    void AttemptAuthenticate() override { Detach(Login({})); }
    void CancelAttempt() override {}
};
}
