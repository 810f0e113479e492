#pragma once

// What the game must know of the school's accounts, which come with a room of their own
namespace Veltrix::AccountServices {
namespace Login {
namespace Controllers { enum class UserType { Student, Teacher, Parent }; }
struct IUserTypeManager {
    virtual ~IUserTypeManager() = default;
    virtual Controllers::UserType UserType() const = 0;
    virtual void SetUserType(Controllers::UserType type) = 0;
};
}
namespace Installers {
// BackendScriptableInstaller::Settings: one that is bound before it speaks for the whole app
struct BackendScriptableInstallerSettings { bool useStubs = false, useDevBackend = false, isDev = false; };
}
}
