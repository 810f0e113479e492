/*
 * Declares the settings object that assembles a family's profile system, and the factory that
 * joins a child's synchronizers into one. The public fields are the settings; Install stores the
 * parts from outside and fills the manager through the protected Resolve methods, which a game can
 * override one by one. The caches are private and filled by the bodies of this class, so an
 * override has to keep what it makes if it is to be shared. A derived class must supply Copy and
 * the state manager factory.
 */
#pragma once
#include "cloud/profiles/ProfileSynchronizers.h"
#include "family/core/Session.h"
#include "family/login/IAuthenticatorProvider.h"
#include "family/profiles/ProfileManagerStorer.h"
#include "family/profiles/ProfileSessionManager.h"

namespace Tamboro::Family { class TamboroFamilyManager; struct TamboroFamilyProductSettings; }
namespace TamboroFamily::Profiles {
using namespace Tamboro::Family;
using Tamboro::Profiles::Synchronization::ISyncProfileManager;
using Tamboro::Profiles::Synchronization::IProfileSynchronizerFactory;
using Tamboro::Profiles::Synchronization::ProfileSynchronizerManager;
using StateManagerFactory = Tamboro::Profiles::Synchronization::State::ProfileStateSynchronizerFactory::StorageFactory;

// Local puts a stub factory in place of the synchronizers; the profile service is still chosen by
// the environment.
enum class SyncMode { Synchronized, Local };

// All that is kept in step of one child, as one
class ProfileCompositeSynchronizerFactory : public IProfileSynchronizerFactory {
public:
    ProfileCompositeSynchronizerFactory(std::vector<std::shared_ptr<IProfileSynchronizerFactory>> synchronizerFactories, Tamboro::Synchronization::Triggers triggers)
        : synchronizerFactories(std::move(synchronizerFactories)), triggers(std::move(triggers)) {}
    Tamboro::Profiles::Synchronization::AnyProfileSynchronizer Create(AnyProfile profile) override;
private:
    std::vector<std::shared_ptr<IProfileSynchronizerFactory>> synchronizerFactories;
    Tamboro::Synchronization::Triggers triggers;           // the same for all children
};

// Makes the family's profiles and all that belongs to them, and hands it to the manager. The game brings the rest by a class
// of its own. What a `Resolve` made once, it answers again.
class ProfileSystemInstaller : public ::Settings {
    DESCRIBED(ProfileSystemInstaller)
public:
    // Goes to the SyncProfileManager only. The ProfileManager below it takes up to the largest
    // int, so the 12 children of an account fit there even with 10 here.
    int capacity = 10;
    SyncMode syncMode = SyncMode::Synchronized;
    bool syncDebugEnabled = false;
    // Also the stem of the owner's entry, "ProfilesOwner" by default. With another value, children
    // stored under the old one are no longer found.
    std::string profileManagerStorageKey = "Profiles";
    std::string cloudStorageProduction, cloudStorageDev, cloudStorageStaging;      // addresses
    // Each session gets these as they are. tearDownProfile may be left empty, the other three are
    // run without a check.
    std::shared_ptr<Veltrix::Commands::CommandAsset> startProfile, quitProfile, reloadProfile, tearDownProfile;

    virtual std::shared_ptr<ProfileSystemInstaller> Copy() const = 0;              // to be changed in a run
    // The caches aren't emptied here: a second call on the same object would hand out the kept
    // parts of the first.
    virtual void Install(TamboroFamilyManager& manager, std::shared_ptr<Nimbal::Persistence::IDataStorage> storage, std::shared_ptr<IUserIdProvider> userIdProvider,
                         std::shared_ptr<Login::IAuthenticatorProvider> authenticatorProvider, std::shared_ptr<TamboroFamilyProductSettings> productSettings,
                         std::shared_ptr<Backend::BackendSettings> backendSettings);
protected:
    using Triggers = Tamboro::Synchronization::Triggers;
    virtual std::shared_ptr<ProfileManagerState> ResolveInitialState();            // what the service without a server knows at first
    virtual std::shared_ptr<IProfileSessionManager> ResolveProfileSessionManager();
    virtual std::shared_ptr<Tamboro::Profiles::Service::IProfileService> ResolveProfileService();
    virtual std::shared_ptr<ISyncProfileManager> ResolveSyncProfileManager();
    virtual std::shared_ptr<ProfileSynchronizerManager> ResolveProfileSynchronizerManager();
    virtual std::shared_ptr<Tamboro::Profiles::IProfileManager> ResolveProfileManager();
    virtual Tamboro::Profiles::Synchronization::Cloud ResolveProfileCloudStorageService();
    virtual std::string ResolveCloudStorageUrl();
    virtual std::shared_ptr<IProfileSynchronizerFactory> ResolveProfileSynchronizerFactory();
    // Asked for by Install, by ResolveSyncProfileManager and, in synchronized mode, by
    // ResolveProfileSynchronizerFactory: for them to share one, the override has to keep it.
    virtual StateManagerFactory ResolveProfileStateManagerFactory() = 0;
    // New ones for each child, but for the first
    virtual Triggers ResolveProfileSynchronizerTriggers() { return {}; }
    // An empty answer adds no triggers to that synchronizer.
    virtual Triggers ResolveProfileServiceSynchronizerTriggers() { return {}; }
    virtual Triggers ResolveProfileDataSynchronizerTriggers() { return {}; }
    virtual Triggers ResolveProfileStateSynchronizerTriggers() { return {}; }

    Ref<TamboroFamilyManager> manager;
    std::shared_ptr<Nimbal::Persistence::IDataStorage> storage;
    std::shared_ptr<IUserIdProvider> userIdProvider;
    std::shared_ptr<Login::IAuthenticatorProvider> authenticatorProvider;
    std::shared_ptr<TamboroFamilyProductSettings> productSettings;
    std::shared_ptr<Backend::BackendSettings> backendSettings;
private:
    // Reads backendSettings, so it can be asked only after Install has stored them.
    bool HasNoServer() const;
    // Made with each installer, whatever the environment, but given out only with the stub of the
    // cloud storage service.
    std::shared_ptr<Tamboro::CloudStorage::Stubs::CloudStorageStub> StorageStub = std::make_shared<Tamboro::CloudStorage::Stubs::CloudStorageStub>();
    std::shared_ptr<Tamboro::CloudStorage::Stubs::NetworkStub> NetworkStub = std::make_shared<Tamboro::CloudStorage::Stubs::NetworkStub>(0.05f);
    // From here to cloudStorageService: null until the Resolve for it is first called, then kept.
    std::shared_ptr<Tamboro::Profiles::IProfileManager> profileManager;
    std::shared_ptr<IProfileSessionManager> profileSessionManager;
    std::shared_ptr<Tamboro::Profiles::Service::IProfileService> profileService;
    std::shared_ptr<ProfileSynchronizerManager> profileSynchronizerManager;
    Tamboro::Profiles::Synchronization::Cloud cloudStorageService;
    std::shared_ptr<ProfileManagerStorer> profileManagerStorer;
    std::shared_ptr<ProfileManagerState> initialState;
};
}
