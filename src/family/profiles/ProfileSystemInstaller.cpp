/*
 * Builds the profile system and hands its parts to the family manager. The Resolve methods call
 * each other for what they need; profile manager, sessions, service, synchronizer manager and
 * cloud storage are kept in fields, so that the parts share one of each. The environment decides
 * between real services and stubs, and the sync mode decides whether the synchronizers do anything
 * real. Install has to store what it was given before the first Resolve, and the storer comes
 * last, when there is a manager to load into.
 */
#include "family/profiles/ProfileSystemInstaller.h"
#include "engine/content/Json.h"
#include "family/core/CloudStorageService.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/profiles/ProfileServiceBackend.h"
#include "family/profiles/SyncProfileManager.h"

namespace TamboroFamily::Profiles {
using namespace Tamboro::Profiles;
using namespace Tamboro::Profiles::Synchronization;

void ProfileSystemInstaller::Install(TamboroFamilyManager& to, std::shared_ptr<Nimbal::Persistence::IDataStorage> familyStore, std::shared_ptr<IUserIdProvider> user,
                                     std::shared_ptr<Login::IAuthenticatorProvider> authenticator, std::shared_ptr<TamboroFamilyProductSettings> product, std::shared_ptr<Backend::BackendSettings> backend)
{
    // These have to be set first: the Resolve methods below read the settings, the store and the
    // providers from the fields.
    manager = &to;
    storage = std::move(familyStore);
    userIdProvider = std::move(user);
    authenticatorProvider = std::move(authenticator);
    productSettings = std::move(product);
    backendSettings = std::move(backend);

    // Builds the service and the synchronizers on the way, as the manager needs them. With a
    // server and in synchronized mode the cloud storage is made here too, so `to` must already
    // have its LoginAccessController and Session.
    to.ProfileManager = ResolveSyncProfileManager();
    to.ProfileSessionManager = ResolveProfileSessionManager();
    // Called later with the bare this: the installer has to live as long as the family manager may
    // ask.
    to.ResolveCloudStorageService = [this] { return ResolveProfileCloudStorageService(); };
    to.ProfileSynchronizerManager = ResolveProfileSynchronizerManager();
    to.ProfileStateManagerFactory = ResolveProfileStateManagerFactory();
    // Holds the session and asks it for the id at each load or save, so a login after the install
    // counts.
    auto account = [session = to.Session] { return session->Data->userId(); };
    // The manager is given twice: it is what the stored children are loaded into, and also what is
    // watched for changes.
    profileManagerStorer = std::make_shared<ProfileManagerStorer>(profileManagerStorageKey, to.ProfileManager, to.ProfileManager, storage, account);
    profileManagerStorer->Initialize();
    // This is the service made before, not a new one. If it isn't disposable, the cast gives null
    // and it is left out.
    if (auto service = std::dynamic_pointer_cast<IDisposable>(ResolveProfileService())) to.Disposables.push_back(service);
    to.Disposables.push_back(profileManagerStorer);
}
bool ProfileSystemInstaller::HasNoServer() const { return backendSettings->backendEnvironment == BackendEnvironment::stub; }

// ---- the children -------------------------------------------------------------------------------------------------
std::shared_ptr<IProfileManager> ProfileSystemInstaller::ResolveProfileManager()
{
    if (!profileManager) profileManager = std::make_shared<ProfileManager>(std::numeric_limits<int>::max());       // all that the account has; what may be added, others judge
    return profileManager;
}
std::shared_ptr<IProfileSessionManager> ProfileSystemInstaller::ResolveProfileSessionManager()
{
    if (!profileSessionManager) profileSessionManager = std::make_shared<ProfileSessionManager>(ResolveProfileManager(), startProfile, quitProfile, reloadProfile, tearDownProfile);
    return profileSessionManager;
}
std::shared_ptr<ProfileManagerState> ProfileSystemInstaller::ResolveInitialState()
{
    // Read once and kept: later changes in the store don't show here. A missing or unreadable
    // entry gives an empty state, since the assignment comes only after the reading has worked.
    if (initialState) return initialState;
    initialState = std::make_shared<ProfileManagerState>();
    try {
        if (storage->HasKey(profileManagerStorageKey)) *initialState = FromJson<ProfileManagerState>(storage->GetString(profileManagerStorageKey), JsonForm::Save);
    } catch (const JsonError&) { Log::Warning("The stored children can't be read"); }
    return initialState;
}
std::shared_ptr<Tamboro::Profiles::Service::IProfileService> ProfileSystemInstaller::ResolveProfileService()
{
    if (profileService) return profileService;
    if (HasNoServer()) return profileService = std::make_shared<Tamboro::Profiles::Service::ProfileServiceStub>(ResolveInitialState()->profiles, 1.f);
    return profileService = std::make_shared<ProfileServiceBackend>(productSettings->XTamboroTracking(), backendSettings->userDataEndPoint, authenticatorProvider, userIdProvider);
}
std::shared_ptr<ISyncProfileManager> ProfileSystemInstaller::ResolveSyncProfileManager()
{
    auto stateManagers = ResolveProfileStateManagerFactory();
    // Nothing is kept here, unlike in the neighbours: a second call would make a second
    // SyncProfileManager over the same profile manager, service and synchronizers. The one in use
    // is the one that Install put into the family manager.
    return std::make_shared<SyncProfileManager>(ResolveProfileManager(), ResolveProfileService(), ResolveProfileSynchronizerManager(), stateManagers, capacity, storage);
}

// ---- what is kept in step -----------------------------------------------------------------------------------------
std::shared_ptr<ProfileSynchronizerManager> ProfileSystemInstaller::ResolveProfileSynchronizerManager()
{
    if (!profileSynchronizerManager) profileSynchronizerManager = std::make_shared<ProfileSynchronizerManager>(ResolveProfileSynchronizerFactory());
    return profileSynchronizerManager;
}
std::shared_ptr<IProfileSynchronizerFactory> ProfileSystemInstaller::ResolveProfileSynchronizerFactory()
{
    using namespace Tamboro::Synchronization;
    using CloudSettings = CloudStorageSynchronizer<>::Settings;
    // Local mode leaves before the cloud storage is resolved, so none is made for it here.
    if (syncMode == SyncMode::Local) return std::make_shared<ProfileSynchronizerFactoryStub>();
    // Takes a pointer to one of the Resolve methods and makes a factory that calls it when
    // triggers are asked for. As those methods are virtual, a game's override is what runs.
    auto triggers = [this](Triggers (ProfileSystemInstaller::*resolve)()) { return std::make_shared<FuncFactory<Triggers>>([this, resolve] { return (this->*resolve)(); }); };
    // The switch is read when the factory is asked and not now, so a later change of it counts.
    auto debug = std::make_shared<FuncFactory<DebugSettings>>([this] { return DebugSettings{syncDebugEnabled, {}}; });
    auto settings = std::make_shared<FuncFactory<CloudSettings>>([this] { CloudSettings s; s.debug = syncDebugEnabled; return s; });
    auto cloud = ResolveProfileCloudStorageService();
    std::vector<std::shared_ptr<IProfileSynchronizerFactory>> all{
        std::make_shared<Tamboro::Profiles::Synchronization::Service::ProfileServiceSynchronizerFactory>(ResolveProfileService(), triggers(&ProfileSystemInstaller::ResolveProfileServiceSynchronizerTriggers), debug),
        std::make_shared<Tamboro::Profiles::Synchronization::Metadata::ProfileDataSynchronizerFactory>(cloud, triggers(&ProfileSystemInstaller::ResolveProfileDataSynchronizerTriggers), settings),
        std::make_shared<Tamboro::Profiles::Synchronization::State::ProfileStateSynchronizerFactory>(cloud, triggers(&ProfileSystemInstaller::ResolveProfileStateSynchronizerTriggers), ResolveProfileStateManagerFactory(), settings)};
    return std::make_shared<ProfileCompositeSynchronizerFactory>(all, ResolveProfileSynchronizerTriggers());
}
AnyProfileSynchronizer ProfileCompositeSynchronizerFactory::Create(AnyProfile profile)
{
    Log::Info("Creating Synchronizer for: " + profile->Id());
    std::vector<AnyProfileSynchronizer> children;
    for (auto& f : synchronizerFactories) children.push_back(f->Create(profile));
    auto all = std::make_shared<Tamboro::Synchronization::CompositeSynchronizer<AnyProfile>>(profile, children, triggers);
    // Done here, so the caller gets the composite already initialized.
    all->Initialize();
    return all;
}
std::string ProfileSystemInstaller::ResolveCloudStorageUrl()
{
    // There is no address of its own for qa: it shares the one of production.
    switch (backendSettings->backendEnvironment) {
        case BackendEnvironment::production: case BackendEnvironment::qa: return cloudStorageProduction;
        case BackendEnvironment::experimental: return cloudStorageDev;
        case BackendEnvironment::stage: return cloudStorageStaging;
        case BackendEnvironment::stub: return "stubUrl";
    }
    // Reached by a value that the switch doesn't name; without the throw the function would end
    // without a result.
    throw std::out_of_range("there is no such back-end environment");
}
Cloud ProfileSystemInstaller::ResolveProfileCloudStorageService()
{
    if (cloudStorageService) return cloudStorageService;
    auto url = ResolveCloudStorageUrl();
    if (HasNoServer()) return cloudStorageService = std::make_shared<Tamboro::Synchronization::Stubs::CloudStorageServiceStubWithRefresh>("family", NetworkStub, StorageStub);
    return cloudStorageService = std::make_shared<Tamboro::Family::Synchronization::CloudStorageService>(manager->LoginAccessController, manager->Session, url);
}
DESCRIBE(ProfileSystemInstaller, ::Settings)
{
    FIELDS(capacity, syncMode, syncDebugEnabled, profileManagerStorageKey, cloudStorageProduction, cloudStorageDev, cloudStorageStaging, startProfile, quitProfile, reloadProfile, tearDownProfile)
}
}
