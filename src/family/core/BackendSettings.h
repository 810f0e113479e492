#pragma once
#include "backend/oauth/OAuthSettings.h"

namespace Tamboro::Family {
enum class BackendEnvironment { production, experimental, stage, qa, stub };
inline std::string NameOf(BackendEnvironment e) { return EnumName(KindOf<BackendEnvironment>(), int(e)); }
}
namespace Tamboro::Family::Backend {
// Where the family service is. Each environment but production has domains of its own.
struct BackendSettings : ::Settings {
    Family::BackendEnvironment backendEnvironment = Family::BackendEnvironment::production;
    std::string productionDomain;                          // in the addresses below; empty: they are the same everywhere
    std::string loginEndPoint, signupEndPoint, userDataEndPoint, authenticateEndPoint, tamboroEventEndPoint, deleteAccountEndpoint, usernameAvailableEndPoint, feedbackEndPoint;
    std::string audience;                                  // the family service's name where a shared login is exchanged
    std::shared_ptr<Nimbal::Backend::OAuth::OAuthSettings> oauthSettings = std::make_shared<Nimbal::Backend::OAuth::OAuthSettings>();
    bool useAnalytics = false;

    std::shared_ptr<BackendSettings> Copy() const;         // with OAuth settings of its own
    Family::BackendEnvironment BackendEnvironment() const { return backendEnvironment; }
    void SetBackendEnvironment(Family::BackendEnvironment environment);
    void UpdateEndPoints(Family::BackendEnvironment environment);
    static std::string ConvertEndpoint(std::string endpoint, const std::string& productionDomain, Family::BackendEnvironment environment);
    bool UseFullScreenBrowser() const { return oauthSettings->UsesFullScreenBrowser(); }
};
}
