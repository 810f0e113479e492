#pragma once
#include "engine/base/Tasks.h"

namespace Veltrix::AccountServices::Login::Controllers {
// A screen of the login, or the whole way through them: plays until it is done
struct IScreenFlowController {
    virtual ~IScreenFlowController() = default;
    virtual Task<> Play(CancellationToken cancellationToken) = 0;
};
}
