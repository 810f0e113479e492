/*
 * Binds the list of profiles, their sessions and their synchronization. The shared InstallBindings
 * sets the frame and leaves InstallProfileManager to two variants: offline, with stubs that send
 * nothing, and online, with account server and cloud. Online, the synchronizer manager gets a
 * factory that ends in AllOf, which joins state, metadata and user data for one profile. These
 * parts are built from the container when a profile needs them, so login, session and state
 * services can come from other installers.
 */
#include "account/installers/ProfileManagerInstallers.h"
#include "account/localization/ProfileLocaleManager.h"
#include "account/profiles/ProfileManagerStorer.h"
#include "account/profiles/ProfileSessionCommandManager.h"
#include "account/profiles/ProfileSettingsPatcher.h"

namespace Veltrix::AccountServices::Installers {
using namespace Profiles::Synchronization;
using namespace Profiles::Synchronization::Triggers;
using Nimbal::Persistence::FileBaseDataStorage;
using Profiles::ProfileSessionCommandManager;
using Tamboro::Profiles::IProfileManager;
using Tamboro::Profiles::ProfileManager;
using Tamboro::Profiles::Service::IProfileService;
using Tamboro::Profiles::Service::ProfileServiceStub;
using Tamboro::Profiles::Session::IProfileSessionManager;
using Tamboro::Profiles::Synchronization::ISyncProfileManager;
using Tamboro::Profiles::Synchronization::ProfileSynchronizerFactoryStub;
using Tamboro::Profiles::Synchronization::SyncProfileManager;
using Tamboro::Synchronization::ISynchronizerManager;
using ::UserBackend::Student::IStudentService;
namespace CloudStubs = Tamboro::CloudStorage::Stubs;

// Makes with the container's services what others need for each profile
template<class V> struct ForEachProfile : Tamboro::Synchronization::IFactory<AnyProfile, V> {
    using Maker = V (*)(Container&, const AnyProfile&);
    // Held by reference, so the factory must not be used after the container is gone.
    Container& container;
    // A plain function pointer: it takes functions and lambdas that capture nothing. What a maker
    // needs has to come from the container or the profile.
    Maker make;
    ForEachProfile(Container& c, Maker make) : container(c), make(make) {}
    V Create(AnyProfile profile) override { return make(container, profile); }
};

void ProfileManagerScriptableInstaller::InstallBindings(Container& c)
{
    // A bundle that is already bound wins over this one, and an empty field binds nothing.
    if (profileAvatarBundle) c.BindIfNone(profileAvatarBundle);
    // Binds a copy, as does the next line, so later changes to the installer's fields do not reach
    // those who use the settings.
    c.Bind(std::make_shared<Profiles::Views::ProfileImportSettings>(profileImportSettings));
    c.Bind(std::make_shared<Profiles::Controller::ProfileManagementControllerSettings>(profileManagementControllerSettings));
    InstallProfileManager(c);
    // The storer restores the list, and the next two look at it
    c.Make([](Container& c) { return std::make_shared<Profiles::ProfileManagerStorer>(c.Get<IProfileManager>(), c.Get<FileBaseDataStorage>(), c.Get<Storage::IDataStorageManager>()); }, Made::AtOnce);
    c.Make<Localization::ProfileLocaleManager, Nimbal::Glocalization::ILocaleHandler>([](Container& c) {
        // The locale manager is given as a function and is looked up when that is called, not
        // while this handler is being made.
        return std::make_shared<Localization::ProfileLocaleManager>(c.Get<ISyncProfileManager>(), [&c] { return c.Get<Nimbal::Glocalization::LocaleManager>(); });
    }, Made::AtOnce);
    Profiles::ProfileAvatarPatcherInstaller().InstallBindings(c);
    // A session manager bound earlier, or by InstallProfileManager, is kept. The check therefore
    // has to stay behind that call.
    if (!c.IsBound<IProfileSessionManager>()) InstallProfileSessionManager(c);
}
void ProfileManagerScriptableInstaller::InstallProfileSessionManager(Container& c)
{
    using Session = ProfileSessionCommandManager::Session;
    // Must capture nothing, as ForEachProfile takes it as a function pointer. It runs for each
    // session created and fetches the transitioner and synchronizers then; the session settings
    // must be bound elsewhere.
    auto makeSession = [](Container& c, const AnyProfile& profile) -> Tamboro::Profiles::Session::AnySession {
        return std::make_shared<Session>(profile, *c.Get<Session::Settings>(), c.Get<Transitions::ITransitioner>(), c.Get<ISynchronizerManager<AnyProfile>>());
    };
    c.Make<IProfileSessionManager>([makeSession](Container& c) {
        return std::make_shared<ProfileSessionCommandManager>(c.Get<IProfileManager>(), std::make_shared<ForEachProfile<Tamboro::Profiles::Session::AnySession>>(c, makeSession));
    });
}
// Binds one object under both interfaces, so those who ask for IProfileManager also get the
// synchronizing manager. The inner ProfileManager, which gets the capacity, is not bound, and
// nobody can change the list behind the outer one's back through the container.
static void BindManager(Container& c, int capacity)
{
    c.Make<ISyncProfileManager, IProfileManager>([capacity](Container& c) {
        return std::make_shared<SyncProfileManager>(std::make_shared<ProfileManager>(capacity), c.Get<IProfileService>(), c.Get<ISynchronizerManager<AnyProfile>>());
    });
}

// ---- nothing is sent --------------------------------------------------------------------------------------------------
void ProfileOfflineManagerInstaller::InstallProfileManager(Container& c)
{
    // Only registers a maker, which fetches the profile service and synchronizer manager bound
    // below when it runs.
    BindManager(c, profileCapacity);
    c.Make<ISynchronizerManager<AnyProfile>>([](Container&) { return std::make_shared<ProfileSynchronizerManager>(std::make_shared<ProfileSynchronizerFactoryStub>()); });
    c.Make<IProfileService>([](Container&) { return std::make_shared<ProfileServiceStub>(); });
}

// ---- account server and cloud -------------------------------------------------------------------------------------------
using CloudClient = std::shared_ptr<CloudStorage::IAuthenticableCloudStorageService>;
struct CloudClients { virtual ~CloudClients() = default; virtual CloudClient Create(const AnyProfile& profile) = 0; };     // a new one each time: it is signed for its profile

// All clients made here share one network stub and one storage stub; the profile's id is what
// tells them apart.
struct StandIns : CloudClients {
    std::shared_ptr<CloudStubs::INetworkStub> network;
    std::shared_ptr<CloudStubs::ICloudStorageStub> storage;
    StandIns(std::shared_ptr<CloudStubs::INetworkStub> network, std::shared_ptr<CloudStubs::ICloudStorageStub> storage) : network(std::move(network)), storage(std::move(storage)) {}
    CloudClient Create(const AnyProfile& profile) override { return std::make_shared<CloudStorage::AuthenticableCloudStorageServiceStub>(profile->Id(), network, storage); }
};
struct RealClients : CloudClients {
    static constexpr int timeout = 20;                     // seconds
    ProfileOnlineManagerInstaller::Settings settings;
    explicit RealClients(ProfileOnlineManagerInstaller::Settings settings) : settings(std::move(settings)) {}
    CloudClient Create(const AnyProfile&) override
    {
        // The proxy is spoken to directly at cloudAddress. Every other version takes the second
        // way, where cloudAddress belongs to the provider of access signatures and the blobs go
        // through a separate storage service. The timeout applies to that provider only.
        if (settings.backendVersion == ProfileOnlineManagerInstaller::BackendVersion::FrontEndProxy) return std::make_shared<CloudStorage::AuthenticableCloudStorageFrontEndProxyService>(settings.cloudAddress);
        auto provider = std::make_shared<CloudStorage::AuthenticableSasProviderService>(settings.cloudAddress, timeout);
        return std::make_shared<CloudStorage::AuthenticableCloudStorageSasService>(std::make_shared<Tamboro::CloudStorage::SasProvider::BlobStorageService>(), provider);
    }
};
// Called once for state and once for metadata, so the two have separate clients and authorization
// providers even for the same profile.
static Cloud CloudOf(Container& c, const AnyProfile& profile)
{
    return std::make_shared<CloudStorage::ProfileCloudStorageService>(profile, c.Get<CloudClients>()->Create(profile), c.Get<CloudStorage::IAuthenticator>(), c.Get<Nimbal::Backend::UserBackend::IExternalAuthorizationProviderService>());
}
struct TriggerSettings { SynchronizeOnResumeTrigger::Settings resume; ProfileSyncStorageOnResume::Settings storageResume; bool debug; };
static CloudSettings SettingsOf(Container& c)
{
    // Apart from debug, the settings keep their defaults.
    CloudSettings settings;
    settings.debug = c.Get<TriggerSettings>()->debug;
    return settings;
}
static TriggerList WhenItWakes(Container& c)
{
    // Looked up when the trigger calls it. The login controller's own maker asks for the profile
    // manager, so fetching it here could lead in a circle while that manager is still being made.
    auto login = [&c] { return c.Get<Nimbal::LoginAccess::ILoginAccessController>(); };
    // A new trigger for each call, so the synchronizers of a profile do not share one.
    return {std::make_shared<SynchronizeOnResumeTrigger>(c.Get<IApplicationEventManager>(), c.Get<TriggerSettings>()->resume, login)};
}

static AnyProfileSynchronizer StateOf(Container& c, const AnyProfile& profile)
{
    // Both session triggers below watch this one manager. State has three triggers in all, while
    // metadata and user data have only the one from WhenItWakes.
    auto sessions = c.Get<IProfileSessionManager>();
    auto triggers = WhenItWakes(c);                        // also at the greeting and in the teacher's menu, where nobody plays yet
    triggers.push_back(std::make_shared<ProfileSyncStorageOnStateChanged>(sessions));
    triggers.push_back(std::make_shared<ProfileSyncStorageOnResume>(c.Get<IApplicationEventManager>(), c.Get<::Veltrix::Views::Spinners::SpinnerView>(), sessions, c.Get<TriggerSettings>()->storageResume));
    // Create gives this profile a state manager of its own. The factory is not bound by this
    // installer, so a ProfileStateManagerScriptableInstaller or the like has to supply it.
    return std::make_shared<ProfileStateCloudSynchronizer>(*c.Get<CloudStorage::IProfileCloudResourcePathProvider>(), profile, c.Get<StateManagerFactory>()->Create(profile), CloudOf(c, profile), triggers, SettingsOf(c));
}
static AnyProfileSynchronizer MetadataOf(Container& c, const AnyProfile& profile)
{
    return std::make_shared<ProfileMetadataCloudSynchronizer>(c.Get<IProfileManager>(), *c.Get<CloudStorage::IProfileCloudResourcePathProvider>(), profile, CloudOf(c, profile), WhenItWakes(c), SettingsOf(c));
}
static AnyProfileSynchronizer UserOf(Container& c, const AnyProfile& profile)
{
    // Filled by position, so the order must follow the members of Services. The login is passed as
    // a function here too, for the reason given in WhenItWakes.
    ProfileUserBackendSynchronizer::Services services{c.Get<IProfileManager>(), [&c] { return c.Get<Nimbal::LoginAccess::ILoginAccessController>(); }, c.Get<Login::IUserTypeManager>(), c.Get<IStudentService>(), c.Get<Nimbal::Backend::UserBackend::IGroupService>()};
    return std::make_shared<ProfileUserBackendSynchronizer>(profile, services, WhenItWakes(c));
}
static AnyProfileSynchronizer AllOf(Container& c, const AnyProfile& profile)
{
    using Factory = ForEachProfile<AnyProfileSynchronizer>;
    // Hands over factories, not finished synchronizers. A further kind of data needs a function of
    // the same shape as StateOf and an entry here.
    std::vector<std::shared_ptr<IProfileSynchronizerFactory>> all{std::make_shared<Factory>(c, StateOf), std::make_shared<Factory>(c, MetadataOf), std::make_shared<Factory>(c, UserOf)};
    return std::make_shared<ProfileSynchronizer>(profile, all);
}
void ProfileOnlineManagerInstaller::InstallProfileManager(Container& c)
{
    BindManager(c, settings.profileCapacity);
    c.Make<IProfileService>([](Container& c) { return std::make_shared<ProfileUserService>(c.Get<IStudentService>()); });
    InstallProfileSynchronization(c);
}
// Lets all synchronizers go at the late stage of disposal. Its share of the manager keeps that
// alive until then.
struct SynchronizersEnd : Shared, ILateDisposable {
    std::shared_ptr<ISynchronizerManager<AnyProfile>> manager;
    explicit SynchronizersEnd(std::shared_ptr<ISynchronizerManager<AnyProfile>> manager) : manager(std::move(manager)) {}
    void LateDispose() override { Tamboro::Synchronization::ISynchronizerManagerExtensions::LetAllGo(*manager); }
};
void ProfileOnlineManagerInstaller::InstallProfileSynchronization(Container& c)
{
    InstallTransport(c);
    // A path provider bound beforehand is kept, so a build can choose other places in the cloud
    // without changing this installer.
    if (!c.IsBound<CloudStorage::IProfileCloudResourcePathProvider>()) c.Bind<CloudStorage::IProfileCloudResourcePathProvider>(std::make_shared<CloudStorage::ApplicationBundleIdentifierCloudResourcePathProvider>());
    c.Make<ISynchronizerManager<AnyProfile>>([](Container& c) { return std::make_shared<ProfileSynchronizerManager>(std::make_shared<ForEachProfile<AnyProfileSynchronizer>>(c, AllOf)); });
    // Nothing asks for this object, so it has to be made at once. Left to its first use, it might
    // never exist, and the synchronizers would not be let go at the end.
    c.Make([](Container& c) { return std::make_shared<SynchronizersEnd>(c.Get<ISynchronizerManager<AnyProfile>>()); }, Made::AtOnce);
    InstallSynchronizationTriggers(c);
}
void ProfileOnlineManagerInstaller::InstallTransport(Container& c)
{
    // Reads this installer's own test settings, not those of the backend installer. The real
    // clients get a copy of the settings; with stubs, the storage and network are bound once and
    // shared by all profiles.
    if (!testSettings.useStubs) return void(c.Bind<CloudClients>(std::make_shared<RealClients>(settings)));
    c.Bind<CloudStubs::ICloudStorageStub>(std::make_shared<CloudStubs::CloudStorageStub>());
    c.Bind<CloudStubs::INetworkStub>(std::make_shared<CloudStubs::NetworkStub>());
    c.Make<CloudClients>([](Container& c) { return std::make_shared<StandIns>(c.Get<CloudStubs::INetworkStub>(), c.Get<CloudStubs::ICloudStorageStub>()); });
}
void ProfileOnlineManagerInstaller::InstallSynchronizationTriggers(Container& c)
{
    // Filled by position: resume, storage resume, debug. It is a copy, so the shorter times below
    // leave the installer's fields as they are.
    TriggerSettings chosen{syncOnResumeTriggerSettings, syncStorageOnResumeTriggerSettings, Debug()};
    // Debugging sets both waits to 5, so configured values of 300 and 60 both become 5; without it
    // they stay 300 and 60.
    if (Debug()) chosen.resume.intervalThreshold = chosen.storageResume.inactivityTimeBeforeTrigger = 5;
    // WhenItWakes, StateOf and SettingsOf read this for each synchronizer they build, so it must
    // be bound before the first profile is synchronized.
    c.Bind(std::make_shared<TriggerSettings>(chosen));
}
using Settings_ = ProfileOnlineManagerInstaller::Settings;
using DebugSettings_ = ProfileOnlineManagerInstaller::DebugSettings;
DESCRIBE(Settings_) { FIELDS(backendVersion, profileCapacity, cloudAddress) }
DESCRIBE(DebugSettings_) { FIELDS(debug) }
DESCRIBE(ProfileManagerScriptableInstaller, ::Settings, IInstaller) { FIELDS(profileAvatarBundle, profileImportSettings, profileManagementControllerSettings) }
DESCRIBE(ProfileOfflineManagerInstaller, ProfileManagerScriptableInstaller) { FIELDS(profileCapacity) }
// The base is named here and describes its own three fields above, so they are not listed again.
DESCRIBE(ProfileOnlineManagerInstaller, ProfileManagerScriptableInstaller) { FIELDS(testSettings, settings, debugSettings, syncOnResumeTriggerSettings, syncStorageOnResumeTriggerSettings) }
}
