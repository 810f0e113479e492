#pragma once
#include "cloud/profiles/ProfileSynchronizers.h"
#include "family/core/Session.h"
#include "family/login/IAuthenticatorProvider.h"
#include "family/profiles/ProfileSessionManager.h"

namespace Tamboro::Family { class TamboroFamilyManager; struct TamboroFamilyProductSettings; }
namespace TamboroFamily::Profiles {
using namespace Tamboro::Family;
using Tamboro::Profiles::Synchronization::ISyncProfileManager;
using Tamboro::Profiles::Synchronization::IProfileSynchronizerFactory;
using Tamboro::Profiles::Synchronization::ProfileSynchronizerManager;
using StateManagerFactory = Tamboro::Profiles::Synchronization::State::ProfileStateSynchronizerFactory::StorageFactory;

enum class SyncMode { Synchronized, Local };

// Makes the family's profiles and all that belongs to them, and hands it to the manager. The game brings the rest by a class
// of its own. What a `Resolve` made once, it answers again.
class ProfileSystemInstaller : public ::Settings {
    DESCRIBED(ProfileSystemInstaller)
public:
    int capacity = 10;
    SyncMode syncMode = SyncMode::Synchronized;
    bool syncDebugEnabled = false;
    std::string profileManagerStorageKey = "Profiles";
    std::string cloudStorageProduction, cloudStorageDev, cloudStorageStaging;      // addresses
    std::shared_ptr<Veltrix::Commands::CommandAsset> startProfile, quitProfile, reloadProfile, tearDownProfile;

    virtual std::shared_ptr<ProfileSystemInstaller> Copy() const = 0;              // to be changed in a run
    virtual void Install(TamboroFamilyManager& manager, std::shared_ptr<Nimbal::Persistence::IDataStorage> storage, std::shared_ptr<IUserIdProvider> userIdProvider,
                         std::shared_ptr<Login::IAuthenticatorProvider> authenticatorProvider, std::shared_ptr<TamboroFamilyProductSettings> productSettings,
                         std::shared_ptr<Backend::BackendSettings> backendSettings);
protected:
    virtual std::shared_ptr<IProfileSessionManager> ResolveProfileSessionManager();
    virtual std::shared_ptr<Tamboro::Profiles::Service::IProfileService> ResolveProfileService();
    virtual std::shared_ptr<ISyncProfileManager> ResolveSyncProfileManager();
    virtual std::shared_ptr<ProfileSynchronizerManager> ResolveProfileSynchronizerManager();
    virtual std::shared_ptr<Tamboro::Profiles::IProfileManager> ResolveProfileManager();
    virtual Tamboro::Profiles::Synchronization::Cloud ResolveProfileCloudStorageService();
    virtual std::shared_ptr<IProfileSynchronizerFactory> ResolveProfileSynchronizerFactory();
    virtual StateManagerFactory ResolveProfileStateManagerFactory() = 0;

    Ref<TamboroFamilyManager> manager;
    std::shared_ptr<Nimbal::Persistence::IDataStorage> storage;
    std::shared_ptr<IUserIdProvider> userIdProvider;
    std::shared_ptr<Login::IAuthenticatorProvider> authenticatorProvider;
    std::shared_ptr<TamboroFamilyProductSettings> productSettings;
    std::shared_ptr<Backend::BackendSettings> backendSettings;
private:
    std::shared_ptr<Tamboro::CloudStorage::Stubs::CloudStorageStub> StorageStub = std::make_shared<Tamboro::CloudStorage::Stubs::CloudStorageStub>();
    std::shared_ptr<Tamboro::CloudStorage::Stubs::NetworkStub> NetworkStub = std::make_shared<Tamboro::CloudStorage::Stubs::NetworkStub>(0.05f);
    std::shared_ptr<Tamboro::Profiles::IProfileManager> profileManager;
    std::shared_ptr<IProfileSessionManager> profileSessionManager;
    std::shared_ptr<Tamboro::Profiles::Service::IProfileService> profileService;
    std::shared_ptr<ProfileSynchronizerManager> profileSynchronizerManager;
    Tamboro::Profiles::Synchronization::Cloud cloudStorageService;
};
}
