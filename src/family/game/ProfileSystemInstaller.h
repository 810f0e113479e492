/*
 * Declares the game's variant of the family profile installer. It leaves the installing to the
 * base, with a migration before it, and overrides the two points where the game's state manager
 * and sync triggers come in.
 */
#pragma once
#include "family/profiles/ProfileSyncTriggers.h"
#include "family/profiles/ProfileSystemInstaller.h"
#include "framework/persistence/DataStorageManager.h"

namespace Veltrix::Duvorov::App::Synchronization {
// The family's profiles with the game's progress in them
class ProfileSystemInstaller : public TamboroFamily::Profiles::ProfileSystemInstaller {
    DESCRIBED(ProfileSystemInstaller)
public:
    TamboroFamily::Profiles::ProfileSyncStorageOnResume::Settings syncStorageOnResumeTriggerSettings;
    std::shared_ptr<AccountServices::Storage::DataStorageManagerScriptableProxy> dataStorageManagerScriptableProxy;
    // Copies as the derived type, since a base copy would lose these fields and overrides. The
    // pointers are shared: original and copy use the same storage proxy, and the same factory if
    // one was already made.
    std::shared_ptr<TamboroFamily::Profiles::ProfileSystemInstaller> Copy() const override { return std::make_shared<ProfileSystemInstaller>(*this); }
    void Install(Tamboro::Family::TamboroFamilyManager& manager, std::shared_ptr<Nimbal::Persistence::IDataStorage> storage, std::shared_ptr<Tamboro::Family::IUserIdProvider> userIdProvider,
                 std::shared_ptr<Tamboro::Family::Login::IAuthenticatorProvider> authenticatorProvider, std::shared_ptr<Tamboro::Family::TamboroFamilyProductSettings> productSettings,
                 std::shared_ptr<Tamboro::Family::Backend::BackendSettings> backendSettings) override;
protected:
    TamboroFamily::Profiles::StateManagerFactory ResolveProfileStateManagerFactory() override;
    Triggers ResolveProfileStateSynchronizerTriggers() override;
private:
    TamboroFamily::Profiles::StateManagerFactory factory;
};
}
