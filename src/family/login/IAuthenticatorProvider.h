#pragma once
#include "engine/base/Events.h"
#include "framework/web/Authenticator.h"

namespace Tamboro::Family::Login {
using Nimbal::Backend::Authenticator::IAuthenticator;
using AuthenticatorEvent = Event<const std::shared_ptr<IAuthenticator>&>;

// Tells the clients of the family service who signs their requests now; null after a log-out
struct IAuthenticatorProvider {
    virtual ~IAuthenticatorProvider() = default;
    virtual AuthenticatorEvent& OnAuthenticatorSet() = 0;
};
}
