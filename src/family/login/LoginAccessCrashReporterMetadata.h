#pragma once
#include "engine/objects/Component.h"

namespace Tamboro::Family::Login {
// Crash reports name the account that was logged in
class LoginAccessCrashReporterMetadata : public Component {
    DESCRIBED(LoginAccessCrashReporterMetadata)
public:
    void Start() override;
};
}
