#pragma once
#include "engine/content/Content.h"
#include <memory>
#include <utility>
#include <vector>

namespace Nimbal::Backend::OAuth {
enum class IOSBrowserSettings { VisibleStatusBars, Fullscreen };
enum class AndroidBrowserSettings { ExternalBrowserApp, Fullscreen };

// Where the account server is and as whom the app speaks to it
struct OAuthSettings : Record {
    struct AdditionalAuthorizationParameter { std::string key, value; };
    std::string authorizationEndpoint, tokenEndpoint, revokeTokenEndpoint;
    std::vector<std::string> scope{"public"};
    std::vector<AdditionalAuthorizationParameter> additionalAuthorizationParameters;
    bool disablePKCE = false;
    std::string clientId, clientSecret;
    std::shared_ptr<TextAsset> redirectHtmlPage;           // shown by the browser when it has come back to a port of this machine
    std::string redirectUri, customUriScheme, redirectPath;            // the last two: what older files have for the first
    std::string sessionDestructionEndpoint;                // the page that makes the browser forget who was logged in
    IOSBrowserSettings iOSBrowserSettings = IOSBrowserSettings::VisibleStatusBars;
    AndroidBrowserSettings androidBrowserSettings = AndroidBrowserSettings::ExternalBrowserApp;

    std::vector<std::pair<std::string, std::string>> AdditionalAuthorizationParameters() const;
    bool UsesFullScreenBrowser() const;                    // on this device: pages then stand inside the app
    std::shared_ptr<OAuthSettings> Clone() const;
    void OnBeforeSerialize();
    void OnAfterDeserialize();
};
}
