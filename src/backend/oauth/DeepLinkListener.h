#pragma once
#include "engine/objects/Component.h"
#include "engine/base/Events.h"

namespace Nimbal::Backend::OAuth {
// Reads what the account server's page has to say out of the address to which it leads back
class DeepLinkListener : public Component {
    DESCRIBED(DeepLinkListener)
public:
    Event<const std::string&, const std::string&> AuthorizationCodeReceived;       // code, state
    Event<const std::string&, const std::string&, const std::string&> AuthorizationRefused;     // error, description, state
    void IgnoreScheme(std::string scheme) { schemesToIgnore.push_back(std::move(scheme)); }
    void IgnoreUrl(std::string url) { urlsToIgnore.push_back(std::move(url)); }
    void URLOpened(const std::string& url);
    virtual void OnAuthCodeReceived(const std::string& code, const std::string& state);
    static std::string GetParameterValueFromUrl(const std::string& url, std::string_view paramName);       // decoded, "" where there is none
private:
    std::vector<std::string> schemesToIgnore, urlsToIgnore;
};
}
