/*
 * Converts the login settings between their stored form and the form that requests use, and
 * carries the older two-part redirect address over into the single one.
 */
#include "backend/oauth/OAuthSettings.h"
#include "engine/content/Types.h"
#include "engine/device/Device.h"

namespace Nimbal::Backend::OAuth {
// Keeps the order and any repeated keys, and gives the pairs in the form that
// SendAuthorizationRequest takes.
std::vector<std::pair<std::string, std::string>> OAuthSettings::AdditionalAuthorizationParameters() const
{
    std::vector<std::pair<std::string, std::string>> all;
    for (auto& p : additionalAuthorizationParameters) all.emplace_back(p.key, p.value);
    return all;
}
// Each platform looks only at its own setting; anything but Android and iOS gives false, whatever
// is set.
bool OAuthSettings::UsesFullScreenBrowser() const
{
    if (Device::Kind() == Platform::Android) return androidBrowserSettings == AndroidBrowserSettings::Fullscreen;
    return Device::Kind() == Platform::Ios && iOSBrowserSettings == IOSBrowserSettings::Fullscreen;
}
std::shared_ptr<OAuthSettings> OAuthSettings::Clone() const { return std::make_shared<OAuthSettings>(CopyOf(*this)); }
// Once there is a whole address the two older parts are dropped, so a written file can't hold two
// that disagree.
void OAuthSettings::OnBeforeSerialize() { if (!redirectUri.empty()) customUriScheme = redirectPath = ""; }
void OAuthSettings::OnAfterDeserialize()
{
    if (customUriScheme.empty() || redirectPath.empty() || !redirectUri.empty()) return;
    redirectUri = customUriScheme + "://" + redirectPath;
    customUriScheme = redirectPath = "";
}
using Parameter = OAuthSettings::AdditionalAuthorizationParameter;
DESCRIBE(Parameter) { FIELDS(key, value) }
DESCRIBE(OAuthSettings, Record)
{
    FIELDS(authorizationEndpoint, tokenEndpoint, revokeTokenEndpoint, scope, additionalAuthorizationParameters, disablePKCE, clientId, clientSecret)
    MARKED(NotStored, redirectHtmlPage)                    // the project's own page
    FIELDS(redirectUri, customUriScheme, redirectPath, sessionDestructionEndpoint, iOSBrowserSettings, androidBrowserSettings)
    BEFORE_WRITING(OnBeforeSerialize)
    AFTER_READING(OnAfterDeserialize)
}
}
