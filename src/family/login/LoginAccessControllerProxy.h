/*
 * Forwards each question and command about the login to a controller that is set later. Services
 * can hold the proxy from the start, but only OnAuthenticatorSet, Dispose, the two setters and the
 * getter of the implementation work before SetLoginAccessControllerImplementation: the rest reach
 * straight through its pointers. The calls about shared accounts take a second pointer to the same
 * controller. Authenticators come by another path: the provider's event is raised again as the
 * proxy's own.
 */
#pragma once
#include "family/login/IAuthenticatorProvider.h"
#include "family/login/SharedLogin.h"
#include "family/login/ILoginAccessController.h"

namespace Tamboro::Family::Login {
// Stands for the login controller before there is one: the services that it needs follow it already
class LoginAccessControllerProxy : public Shared, public ILoginAccessController, public ILoginAccessWithSharedKeystoreController, public IAuthenticatorProvider, public IDisposable {
public:
    // Null until a controller is set, so a caller can test this before using the forwarded calls.
    const std::shared_ptr<ILoginAccessController>& LoginAccessControllerImplementation() const { return implementation; }
    void SetLoginAccessControllerImplementation(std::shared_ptr<ILoginAccessController> controller);       // one that knows the shared accounts, too
    void SetAuthenticatorProvider(std::shared_ptr<IAuthenticatorProvider> provider);
    // Belongs to the proxy: listeners added here stay when another provider is set.
    AuthenticatorEvent& OnAuthenticatorSet() override { return authenticatorSet; }
    // Ends the relay of authenticators alone; the controller stays set and calls still reach it.
    void Dispose() override { relaying.End(); }

    // This event and the next two belong to the controller itself: a listener must be added after
    // it is set, and doesn't move to another one set later.
    Event<const std::string&>& OnCurrentUserChanged() override { return implementation->OnCurrentUserChanged(); }
    Event<const AnyToken&>& OnSuccessfulAuthentication() override { return implementation->OnSuccessfulAuthentication(); }
    Event<const std::string&>& OnFailedAuthentication() override { return implementation->OnFailedAuthentication(); }
    std::string CurrentUserID() const override { return implementation->CurrentUserID(); }
    void SetCurrentUserID(std::string id) override { implementation->SetCurrentUserID(std::move(id)); }
    bool CurrentUserIsStubUser() const override { return implementation->CurrentUserIsStubUser(); }
    std::string PreviousUserID() const override { return implementation->PreviousUserID(); }
    bool PreviousUserWasStubUser() const override { return implementation->PreviousUserWasStubUser(); }
    void SetPreviousUserWasStubUser(bool was) override { implementation->SetPreviousUserWasStubUser(was); }
    bool LoggedIn() const override { return implementation->LoggedIn(); }
    bool LoggingIn() const override { return implementation->LoggingIn(); }
    bool SessionExpired() const override { return implementation->SessionExpired(); }
    Task<AnyToken> RefreshSession(CancellationToken token) override { return implementation->RefreshSession(std::move(token)); }
    Task<AnyToken> Login(CancellationToken token) override { return implementation->Login(std::move(token)); }
    Task<std::string> Logout(CancellationToken token, bool forceLogout) override { return implementation->Logout(std::move(token), forceLogout); }
    void LoadSession() override { implementation->LoadSession(); }
    void AttemptAuthenticate() override { implementation->AttemptAuthenticate(); }
    void CancelAttempt() override { implementation->CancelAttempt(); }
    void SetTokenAndUser(AnyToken newToken) override { implementation->SetTokenAndUser(std::move(newToken)); }

    // These four go through keystore, which is filled together with implementation.
    SharedLoginUsersList GetUsersFromSharedKeystore(bool clearCache, bool validUsersOnly, const std::string& environment) override { return keystore->GetUsersFromSharedKeystore(clearCache, validUsersOnly, environment); }
    void AddUserToSharedKeystore(const SharedLoginUser& user, bool skipValidation) override { keystore->AddUserToSharedKeystore(user, skipValidation); }
    void RemoveUserFromSharedKeystore(const std::string& uuid) override { keystore->RemoveUserFromSharedKeystore(uuid); }
    void ClearSharedKeystore() override { keystore->ClearSharedKeystore(); }
private:
    std::shared_ptr<ILoginAccessController> implementation;
    // The same object as implementation, seen through its other interface.
    std::shared_ptr<ILoginAccessWithSharedKeystoreController> keystore;
    std::shared_ptr<IAuthenticatorProvider> authenticatorProvider;
    AuthenticatorEvent authenticatorSet;
    // Holds the subscription to the provider's event; a new provider replaces it.
    Slot relaying;
};
}
