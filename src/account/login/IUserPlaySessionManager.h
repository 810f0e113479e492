#pragma once
#include "engine/base/Tasks.h"

namespace Veltrix::AccountServices::UserSession {
// What follows a login: a pupil plays, grown-ups come to their menu
struct IUserPlaySessionManager {
    virtual ~IUserPlaySessionManager() = default;
    virtual Task<> Start() = 0;
    virtual Task<> Quit() = 0;                             // back to the login
};
}
