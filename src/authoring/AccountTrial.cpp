#include "account/installers/AccountServicesScriptableInstaller.h"

namespace Veltrix::AccountServices::Installers {
// Logs in the pupil, the teacher or the parent, as was chosen on the screen
struct TrialLogin : Login::IUserTypeObserver {
    std::shared_ptr<Backend::OAuthManagerStub> oAuthManager;
    explicit TrialLogin(std::shared_ptr<Backend::OAuthManagerStub> oAuthManager) : oAuthManager(std::move(oAuthManager)) {}
    void OnUserType(Login::UserType type) override { oAuthManager->token->access_token = type == Login::UserType::Student ? "pupil" : type == Login::UserType::Teacher ? "teacher" : "parent"; }
};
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
        container.Bind<Login::IUserTypeObserver>(std::make_shared<TrialLogin>(backendScriptableInstaller->oAuthManagerStub));
        trial.InstallBindings(container);
    }
};
DESCRIBE(AccountServicesTrialInstaller, ::Settings, IInstaller) { FIELDS(root, backendScriptableInstaller, profileManagerInstaller) }
}
