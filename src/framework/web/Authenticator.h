/*
 * Separates signing from sending: a holder accepts a shared signer that may be replaced later, and
 * the signer writes straight into the headers it is given.
 */
#pragma once
#include "engine/web/Web.h"
#include <memory>

namespace Nimbal::Backend::Authenticator {
// Signs requests
struct IAuthenticator {
    virtual ~IAuthenticator() = default;
    virtual bool CanAuthenticate() const = 0;
    virtual void AuthenticateRequestHeaders(WebHeaders& headers) = 0;
};
// Takes its signer from outside, at any time
struct IAuthenticable {
    virtual ~IAuthenticable() = default;
    virtual std::shared_ptr<IAuthenticator> Authenticator() const = 0;
    virtual void SetAuthenticator(std::shared_ptr<IAuthenticator> authenticator) = 0;
};
}
