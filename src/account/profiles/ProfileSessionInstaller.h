#pragma once
#include "account/installers/AccountServicesScriptableInstaller.h"
#include "cloud/profiles/ProfileAvatarBundle.h"

namespace Veltrix::AccountServices::Profiles::Installers {
// Tells a scene's services who plays there. Where nobody does, the current child begins, or one that no list holds.
struct ProfileSessionInstaller : IInstaller { void InstallBindings(Container& container) override; };

// On an object of a game scene that may also be opened by itself, before all that asks who plays
class ProfileSessionMonoInstaller : public Component, public IInstaller {
    DESCRIBED(ProfileSessionMonoInstaller)
public:
    std::shared_ptr<Views::ProfileAvatarBundle> profileAvatarBundle;
    std::shared_ptr<Commands::ResetProgressionCommand> resetProgressionCommand;
    void Created() override { InstallBindings(Services()); }
    void InstallBindings(Container& container) override;
};
}
