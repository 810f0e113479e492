/*
 * Gives each profile one synchronizer, which can be a composite of several children. The cloud
 * children add a fixed remote path to their base classes, and the metadata one also tells the
 * profile manager about settings that arrived. The account server's child carries the last known
 * nickname and a flag for unsent changes from one round to the next. The profile service beside
 * them supports just an update.
 */
#pragma once
#include "account/profiles/CloudTransport.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "backend/userbackend/GroupService.h"
#include "cloud/profiles/ProfileService.h"
#include "cloud/profiles/ProfileSessions.h"
#include "cloud/profiles/ProfileSynchronizers.h"
#include "shell/layers/AccountContracts.h"

// How each profile of the school is kept in step: its game and its settings with the cloud, its name and classes with the
// account server. One that is on this device only has nothing to exchange.
namespace Veltrix::AccountServices::Profiles::Synchronization {
using Tamboro::Profiles::AnyProfile;
using Tamboro::Profiles::Synchronization::AnyProfileSynchronizer;
using Tamboro::Profiles::Synchronization::IProfileSynchronizerFactory;
using Tamboro::Synchronization::SynchronizationState;
using Tamboro::Synchronization::AnyCommit;
using TriggerList = Tamboro::Synchronization::Triggers;
using CloudSettings = Tamboro::Synchronization::CloudStorageSynchronizer<>::Settings;
using Cloud = std::shared_ptr<Tamboro::Synchronization::ICloudStorageServiceWithRefreshableToken>;

// Chooses the maker by the profile: an online one gets the given factory, any other the stub.
// Create refuses a profile that already has a synchronizer.
class ProfileSynchronizerManager : public Tamboro::Synchronization::SynchronizerManager<AnyProfile> {
public:
    explicit ProfileSynchronizerManager(std::shared_ptr<IProfileSynchronizerFactory> factory) : factory(std::move(factory)) {}
    AnyProfileSynchronizer Create(AnyProfile profile) override;
private:
    std::shared_ptr<IProfileSynchronizerFactory> factory, factoryStub = std::make_shared<Tamboro::Profiles::Synchronization::ProfileSynchronizerFactoryStub>();
};
// All of one profile's as one
class ProfileSynchronizer : public Tamboro::Synchronization::CompositeSynchronizer<AnyProfile> {
public:
    ProfileSynchronizer(AnyProfile profile, const std::vector<std::shared_ptr<IProfileSynchronizerFactory>>& synchronizerFactories, TriggerList triggers = {});
};

class ProfileStateCloudSynchronizer : public Tamboro::Profiles::Synchronization::State::ProfileStateCloudSynchronizer {
public:
    // The path is asked for once, so the provider is needed only during construction and the path
    // stays the same for the synchronizer's life.
    ProfileStateCloudSynchronizer(const CloudStorage::IProfileCloudResourcePathProvider& paths, AnyProfile profile, std::shared_ptr<Tamboro::Profiles::Synchronization::State::IProfileStateManager> stateManager, Cloud cloud, TriggerList triggers, Settings settings)
        : Tamboro::Profiles::Synchronization::State::ProfileStateCloudSynchronizer(profile, std::move(stateManager), std::move(cloud), std::move(triggers), settings), remoteResourcePath(paths.GetRemoteResourcePath(*profile, "state")) {}
protected:
    std::string RemoteResourcePath() const override { return remoteResourcePath; }
private:
    std::string remoteResourcePath;
};
class ProfileMetadataCloudSynchronizer : public Tamboro::Profiles::Synchronization::Metadata::ProfileMetadataCloudSynchronizer {
public:
    ProfileMetadataCloudSynchronizer(std::shared_ptr<Tamboro::Profiles::IProfileManager> profileManager, const CloudStorage::IProfileCloudResourcePathProvider& paths, AnyProfile profile, Cloud cloud, TriggerList triggers, Settings settings)
        : Tamboro::Profiles::Synchronization::Metadata::ProfileMetadataCloudSynchronizer(profile, std::move(cloud), std::move(triggers), settings), profileManager(std::move(profileManager)),
          remoteResourcePath(paths.GetRemoteResourcePath(*profile, "metadata")) {}
protected:
    std::string RemoteResourcePath() const override { return remoteResourcePath; }
    // Lets the base store the commit first and then starts Announce without waiting for it, so a
    // failed store announces nothing.
    Task<> SetLocal(AnyCommit commit, CancellationToken cancellationToken) override;
private:
    // Waits one frame, then calls Update on the manager if the profile is still in it.
    Task<> Announce();
    std::shared_ptr<Tamboro::Profiles::IProfileManager> profileManager;
    std::string remoteResourcePath;
};

// Sends a nickname that was changed here, and reads nickname and classes. A pupil's name comes from its login.
class ProfileUserBackendSynchronizer : public Tamboro::Synchronization::SynchronizerBase<AnyProfile> {
public:
    struct Services {
        std::shared_ptr<Tamboro::Profiles::IProfileManager> profileManager;
        // Called at each pull for a pupil, so the controller is looked up when it is needed and
        // not when the synchronizer is made.
        std::function<std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController>()> login;           // which itself synchronizes
        // Decides where the name is read: from the logged-in user for a pupil, otherwise from the
        // student service.
        std::shared_ptr<Login::IUserTypeManager> userTypeManager;
        std::shared_ptr<::UserBackend::Student::IStudentService> studentService;
        std::shared_ptr<Nimbal::Backend::UserBackend::IGroupService> groupService;
    };
    // Takes the profile's present nickname as known; only a name that differs from it is sent
    // later.
    ProfileUserBackendSynchronizer(AnyProfile profile, Services services, TriggerList triggers);
    const AnyProfile& Profile() const { return Entity(); }
    // Ends the listening before the base lets go, since the handler holds a bare pointer to this
    // object.
    void Release() override;
protected:
    Task<SynchronizationState> SynchronizeState(SynchronizationState state, int requestToken, CancellationToken cancellationToken) override;
private:
    using Student = std::shared_ptr<Nimbal::Backend::UserBackend::UserStudentInfo>;
    // Throws when the send fails, and Pull is then left out for this round.
    Task<> Push(CancellationToken token);
    // Overwrites the nickname only if it did not change during the requests; the classes are set
    // in either case.
    Task<> Pull(CancellationToken token);
    Services services;
    std::string knownNickname;                             // last read or sent
    bool needsPush = false;
    Slot listening;
};

// The account server's side of the profile list: pupils are made and deleted on its web site
class ProfileUserService : public Shared, public Tamboro::Profiles::Service::IProfileService {
public:
    explicit ProfileUserService(std::shared_ptr<::UserBackend::Student::IStudentService> studentService) : studentService(std::move(studentService)) {}
    // Sends the nickname under the profile's id and gives back the same profile, not an answer of
    // the server.
    Task<AnyProfile> Update(AnyProfile profile, CancellationToken cancellationToken) override;
    Task<AnyProfile> Create(std::string nickname, CancellationToken cancellationToken) override;       // this and the others fail
    Task<AnyProfile> Delete(AnyProfile profile, CancellationToken cancellationToken) override;
    Task<AnyProfile> Get(std::string id, CancellationToken cancellationToken) override;
    Task<std::vector<AnyProfile>> GetProfiles(CancellationToken cancellationToken) override;
private:
    std::shared_ptr<::UserBackend::Student::IStudentService> studentService;
};
}
