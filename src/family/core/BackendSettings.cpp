/*
 * Keeps the back end's addresses and moves them from the production domain to that of another
 * environment. SetBackendEnvironment stores the choice and, for anything but production, calls
 * UpdateEndPoints, which rewrites each listed address in place through ConvertEndpoint. Some of
 * them sit in the OAuth settings behind a shared pointer, so oauthSettings must not be null.
 */
#include "family/core/BackendSettings.h"

namespace Tamboro::Family::Backend {
using namespace Nimbal::Backend::OAuth;

std::shared_ptr<BackendSettings> BackendSettings::Copy() const
{
    auto copy = std::make_shared<BackendSettings>(*this);
    // The line above copies only the pointer; without a clone, UpdateEndPoints on the copy would
    // rewrite the original's OAuth addresses too.
    copy->oauthSettings = oauthSettings->Clone();
    return copy;
}
void BackendSettings::SetBackendEnvironment(Family::BackendEnvironment environment)
{
    backendEnvironment = environment;
    if (environment != Family::BackendEnvironment::production) UpdateEndPoints(environment);
}
void BackendSettings::UpdateEndPoints(Family::BackendEnvironment environment)
{
    for (auto* endpoint : {&loginEndPoint, &signupEndPoint, &authenticateEndPoint, &userDataEndPoint, &tamboroEventEndPoint, &deleteAccountEndpoint,
                           &oauthSettings->authorizationEndpoint, &oauthSettings->tokenEndpoint, &oauthSettings->revokeTokenEndpoint})
        *endpoint = ConvertEndpoint(*endpoint, productionDomain, environment);
}
// "name.example" becomes "name-stage.example"
std::string BackendSettings::ConvertEndpoint(std::string endpoint, const std::string& productionDomain, Family::BackendEnvironment environment)
{
    if (productionDomain.empty()) return endpoint;
    auto end = productionDomain.rfind('.');
    if (end == std::string::npos) end = productionDomain.size();
    auto domain = productionDomain.substr(0, end) + "-" + NameOf(environment) + productionDomain.substr(end);
    // Each search resumes behind the inserted domain. A domain without a dot, "name", becomes
    // "name-stage" and still contains "name", so searching from the same place would never end.
    for (size_t at = 0; (at = endpoint.find(productionDomain, at)) != std::string::npos; at += domain.size()) endpoint.replace(at, productionDomain.size(), domain);
    return endpoint;
}
DESCRIBE(BackendSettings, ::Settings)
{
    FIELDS(backendEnvironment, productionDomain, loginEndPoint, signupEndPoint, userDataEndPoint, authenticateEndPoint, tamboroEventEndPoint, deleteAccountEndpoint, usernameAvailableEndPoint,
           audience, feedbackEndPoint, oauthSettings, useAnalytics)
}
}
