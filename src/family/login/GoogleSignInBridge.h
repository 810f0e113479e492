#pragma once
#include "engine/objects/Component.h"

namespace Tamboro::Family::Login {
// The login page asks for the device's own account, and gets its token. The page finds this by the name of its object, "GoogleSignInBridge".
class GoogleSignInBridge : public Component {
    DESCRIBED(GoogleSignInBridge)
public:
    void Initilize(std::string webClientId) { configuration = std::move(webClientId); }
    void UserClickedSignInButton(std::string) { Detach(SignIn()); }
    void StatusChange(std::string) {}
    void NotifyGoogleAuthToken(const std::string& token, const std::string& email);
    void NotifyGoogleAuthError(const std::string& error);
private:
    Task<> SignIn();
    std::string configuration;                             // the service that will check the token
};
}
