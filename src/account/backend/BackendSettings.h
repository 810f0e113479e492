#pragma once
#include "backend/oauth/OAuthSettings.h"

namespace Veltrix::AccountServices::Backend {
// The account server; ships without an address
struct BackendSettings {
    std::string host;
    std::shared_ptr<Nimbal::Backend::OAuth::OAuthSettings> oauthSettings = std::make_shared<Nimbal::Backend::OAuth::OAuthSettings>();
    std::shared_ptr<BackendSettings> Clone() const;        // shares nothing with this one
};
}
