/*
 * Connects the proxy to the controller and the provider behind it, refusing those that it couldn't
 * work with.
 */
#include "family/login/LoginAccessControllerProxy.h"

namespace Tamboro::Family::Login {
void LoginAccessControllerProxy::SetLoginAccessControllerImplementation(std::shared_ptr<ILoginAccessController> controller)
{
    // Null fails here as well, since the cast of a null pointer gives null.
    keystore = std::dynamic_pointer_cast<ILoginAccessWithSharedKeystoreController>(controller);
    if (!keystore) throw std::invalid_argument("the login controller knows no shared accounts");
    implementation = std::move(controller);
}
void LoginAccessControllerProxy::SetAuthenticatorProvider(std::shared_ptr<IAuthenticatorProvider> provider)
{
    if (!provider) throw std::invalid_argument("nobody would sign requests");
    authenticatorProvider = std::move(provider);
    // Raises the proxy's own event, so clients may subscribe before a provider is set.
    relaying = authenticatorProvider->OnAuthenticatorSet() += [this](const std::shared_ptr<IAuthenticator>& authenticator) { authenticatorSet(authenticator); };
}
}
