#include "account/installers/AccountServicesScriptableInstaller.h"

namespace Veltrix::AccountServices::Installers {
// The school's layer as it ships, but on stand-ins of the account server and the cloud
struct AccountServicesTrialInstaller : ::Settings, IInstaller {
    std::shared_ptr<AccountServicesScriptableInstaller> root;
    std::shared_ptr<BackendScriptableInstaller> backendScriptableInstaller;
    std::shared_ptr<ProfileManagerScriptableInstaller> profileManagerInstaller;
    void InstallBindings(Container& container) override
    {
        auto trial = *root;
        trial.backendScriptableInstaller = backendScriptableInstaller;
        trial.profileManagerInstaller = profileManagerInstaller;
        trial.InstallBindings(container);
    }
};
DESCRIBE(AccountServicesTrialInstaller, ::Settings, IInstaller) { FIELDS(root, backendScriptableInstaller, profileManagerInstaller) }
}
