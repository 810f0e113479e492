#include "family/profiles/ProfileSystemInstaller.h"
#include "family/core/TamboroFamilyManager.h"

namespace TamboroFamily::Profiles {
using namespace Tamboro::Profiles;
using namespace Tamboro::Profiles::Synchronization;

void ProfileSystemInstaller::Install(TamboroFamilyManager& to, std::shared_ptr<Nimbal::Persistence::IDataStorage> familyStore, std::shared_ptr<IUserIdProvider> user,
                                     std::shared_ptr<Login::IAuthenticatorProvider> authenticator, std::shared_ptr<TamboroFamilyProductSettings> product, std::shared_ptr<Backend::BackendSettings> backend)
{
    manager = &to;
    storage = std::move(familyStore);
    userIdProvider = std::move(user);
    authenticatorProvider = std::move(authenticator);
    productSettings = std::move(product);
    backendSettings = std::move(backend);

    to.ProfileManager = ResolveSyncProfileManager();
    to.ProfileSessionManager = ResolveProfileSessionManager();
    to.ResolveCloudStorageService = [this] { return ResolveProfileCloudStorageService(); };
    to.ProfileSynchronizerManager = ResolveProfileSynchronizerManager();
    to.ProfileStateManagerFactory = ResolveProfileStateManagerFactory();
}
std::shared_ptr<IProfileManager> ProfileSystemInstaller::ResolveProfileManager()
{
    return profileManager ? profileManager : profileManager = std::make_shared<ProfileManager>(capacity);
}
std::shared_ptr<IProfileSessionManager> ProfileSystemInstaller::ResolveProfileSessionManager()
{
    if (!profileSessionManager) profileSessionManager = std::make_shared<ProfileSessionManager>(ResolveProfileManager(), startProfile, quitProfile, reloadProfile, tearDownProfile);
    return profileSessionManager;
}
std::shared_ptr<Tamboro::Profiles::Service::IProfileService> ProfileSystemInstaller::ResolveProfileService()
{
    if (!profileService) profileService = std::make_shared<Tamboro::Profiles::Service::ProfileServiceStub>(std::vector<std::shared_ptr<Profile>>(), 1.f);
    return profileService;
}
std::shared_ptr<ISyncProfileManager> ProfileSystemInstaller::ResolveSyncProfileManager()
{
    return std::make_shared<SyncProfileManager>(ResolveProfileManager(), ResolveProfileService(), ResolveProfileSynchronizerManager());
}
std::shared_ptr<ProfileSynchronizerManager> ProfileSystemInstaller::ResolveProfileSynchronizerManager()
{
    if (!profileSynchronizerManager) profileSynchronizerManager = std::make_shared<ProfileSynchronizerManager>(ResolveProfileSynchronizerFactory());
    return profileSynchronizerManager;
}
std::shared_ptr<IProfileSynchronizerFactory> ProfileSystemInstaller::ResolveProfileSynchronizerFactory() { return std::make_shared<ProfileSynchronizerFactoryStub>(); }
Cloud ProfileSystemInstaller::ResolveProfileCloudStorageService()
{
    if (!cloudStorageService) cloudStorageService = std::make_shared<Tamboro::Synchronization::Stubs::CloudStorageServiceStubWithRefresh>("family", NetworkStub, StorageStub);
    return cloudStorageService;
}
DESCRIBE(ProfileSystemInstaller, ::Settings)
{
    FIELDS(capacity, syncMode, syncDebugEnabled, profileManagerStorageKey, cloudStorageProduction, cloudStorageDev, cloudStorageStaging, startProfile, quitProfile, reloadProfile, tearDownProfile)
}
}
