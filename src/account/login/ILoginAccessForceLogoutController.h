#pragma once
#include "backend/loginaccess/LoginAccessController.h"

namespace Veltrix::AccountServices::Login::Utilities {
// Logs out whatever the cloud says; answers who it was
struct ILoginAccessForceLogoutController {
    virtual ~ILoginAccessForceLogoutController() = default;
    virtual Task<Nimbal::LoginAccess::User> ForceLogout() = 0;
};
}
