/*
 * Puts the game's own parts into the family's profile setup. The base class does the installing,
 * and the overrides here supply the state manager factory and the sync triggers, both built on
 * what ResolveProfileSessionManager returns.
 */
#include "family/game/ProfileSystemInstaller.h"
#include "family/core/TamboroFamilyManager.h"
#include "shell/progress/PlayerPrefToFileMigrator.h"
#include "shell/progress/ProfileStateManager.h"

namespace Veltrix::Duvorov::App::Synchronization {
using namespace Tamboro::Family;

void ProfileSystemInstaller::Install(TamboroFamilyManager& manager, std::shared_ptr<Nimbal::Persistence::IDataStorage> storage, std::shared_ptr<IUserIdProvider> userIdProvider,
                                     std::shared_ptr<Login::IAuthenticatorProvider> authenticatorProvider, std::shared_ptr<TamboroFamilyProductSettings> productSettings,
                                     std::shared_ptr<Backend::BackendSettings> backendSettings)
{
    // Runs before the base call, so that whatever it moves is in place when the profiles are set
    // up.
    Storage::PlayerPrefToFileMigrator().TryMigrate();
    TamboroFamily::Profiles::ProfileSystemInstaller::Install(manager, std::move(storage), std::move(userIdProvider), std::move(authenticatorProvider), std::move(productSettings), std::move(backendSettings));
}
TamboroFamily::Profiles::StateManagerFactory ProfileSystemInstaller::ResolveProfileStateManagerFactory()
{
    // Built on the first request and then shared, so repeated calls hand out the same factory.
    if (!factory) factory = std::make_shared<ProfileStateManager::Factory>(ResolveProfileSessionManager(), dataStorageManagerScriptableProxy, std::make_shared<Nimbal::Persistence::JsonUtilitySerializor>());
    return factory;
}
ProfileSystemInstaller::Triggers ProfileSystemInstaller::ResolveProfileStateSynchronizerTriggers()
{
    using namespace TamboroFamily::Profiles;
    auto sessions = ResolveProfileSessionManager();
    // Both triggers get the same session manager. The one for resuming also needs the spinner of
    // the inherited manager, which must therefore be set by then.
    return {std::make_shared<ProfileSyncStorageOnStateChanged>(sessions), std::make_shared<ProfileSyncStorageOnResume>(Container::Hold(manager->Spinner()), sessions, syncStorageOnResumeTriggerSettings)};
}
DESCRIBE(ProfileSystemInstaller, TamboroFamily::Profiles::ProfileSystemInstaller) { FIELDS(syncStorageOnResumeTriggerSettings, dataStorageManagerScriptableProxy) }
}
