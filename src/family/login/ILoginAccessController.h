/*
 * Sets out what a login controller offers: events for a changed user, a success and a failure, the
 * state of the current login, and the tasks that change it. Success announces a token, while
 * SetTokenAndUser is what makes its user the current one. A helper joins two of the questions for
 * callers that may hold no controller.
 */
#pragma once
#include "backend/oauth/AuthorizationToken.h"
#include "engine/base/Events.h"
#include "engine/base/Log.h"

namespace Tamboro::Family::Login {
using Nimbal::Backend::OAuth::AuthorizationToken;
using AnyToken = std::shared_ptr<AuthorizationToken>;

// Which family account is logged in. Its id is empty while nobody is.
struct ILoginAccessController {
    virtual ~ILoginAccessController() = default;
    virtual Event<const std::string&>& OnCurrentUserChanged() = 0;
    virtual Event<const AnyToken&>& OnSuccessfulAuthentication() = 0;
    virtual Event<const std::string&>& OnFailedAuthentication() = 0;               // what to say of it
    virtual std::string CurrentUserID() const = 0;
    virtual void SetCurrentUserID(std::string id) = 0;
    virtual bool CurrentUserIsStubUser() const = 0;        // an anonymous account
    // Renewed by each SetTokenAndUser, so a new token for the same user makes it equal to
    // CurrentUserID().
    virtual std::string PreviousUserID() const = 0;
    virtual bool PreviousUserWasStubUser() const = 0;
    virtual void SetPreviousUserWasStubUser(bool was) = 0;
    virtual bool LoggedIn() const = 0;
    virtual bool LoggingIn() const = 0;
    virtual bool SessionExpired() const = 0;
    virtual Task<AnyToken> RefreshSession(CancellationToken cancellationToken = {}) = 0;
    virtual Task<AnyToken> Login(CancellationToken cancellationToken = {}) = 0;    // null when it failed
    // With forceLogout the server-backed controller neither synchronizes the profiles first nor
    // waits for the revocation.
    virtual Task<std::string> Logout(CancellationToken cancellationToken = {}, bool forceLogout = false) = 0;      // answers who it was
    virtual void LoadSession() = 0;
    virtual void AttemptAuthenticate() = 0;
    virtual void CancelAttempt() = 0;
    virtual void SetTokenAndUser(AnyToken newToken) = 0;
};
namespace LoginAccessControllerExtension {
    // Null is logged and answered with false.
    inline bool LoggedInAndSessionNotExpired(const ILoginAccessController* controller)
    {
        if (!controller) Log::Error("LoggedInAndSessionValid null controller");
        return controller && controller->LoggedIn() && !controller->SessionExpired();
    }
}
}
