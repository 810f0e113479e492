/*
 * Declares the three synchronizers that keep a profile in step, and the factories that make them.
 * Settings and game build on the cloud storage synchronizer and only supply its steps: where the
 * copy lies, what is here, how the two compare, and what to note before and after an upload. The
 * nickname has no commits and talks to the profile service in a single step of its own. A
 * profile's synchronizers share nothing with each other here but the profile object. OfGame finds
 * the game's one again among them.
 */
#pragma once
#include "cloud/profiles/IProfileStateManager.h"
#include "cloud/profiles/SyncProfileManager.h"
#include "cloud/sync/CloudStorageSynchronizer.h"

// What of a profile is kept in step: its settings and its game in the cloud, its nickname with the server's list
namespace Tamboro::Profiles::Synchronization {
namespace ProfileCloudStorageExtensions { std::string GetCloudResourcePath(const IProfile& profile, std::string_view resource); }
using Cloud = std::shared_ptr<ICloudStorageServiceWithRefreshableToken>;
using CloudSettingsFactory = std::shared_ptr<IFactory<CloudStorageSynchronizer<>::Settings>>;

namespace Metadata {
// CommitAt and SetLocal pick entries by a cast to this type. One that doesn't derive from it is
// neither sent nor removed when a copy is pulled.
struct IProfileCloudMetadata : IProfileMetadata {};        // marks entries that go to the cloud

// Keeps the marked settings in step as one document: either side's copy replaces the other's
// whole, and single entries are not merged. It follows the profile's internal updates from its
// construction until Release.
class ProfileMetadataCloudSynchronizer : public CloudStorageSynchronizer<AnyProfile> {
public:
    // The form in which the settings are saved. SetLocal refuses a text in which `data` is not a
    // list.
    struct ProfileCloudData { std::vector<std::shared_ptr<IProfileCloudMetadata>> data; };
    static constexpr double dateTimeEpsilon = 60;          // seconds by which a change here is ahead
    ProfileMetadataCloudSynchronizer(AnyProfile profile, Cloud cloudStorageService, Triggers triggers, Settings settings);
    std::string ToString() const override { return SynchronizerBase<>::ToString() + "[" + Entity()->Id() + "]"; }
    void Release() override;
protected:
    std::string RemoteResourcePath() const override;
    // Settings count as present even if there are none: GetLocal then makes a commit with an empty
    // list.
    bool LocalExists() override { return true; }
    AnyCommit GetLocal() override;
    Task<> SetLocal(AnyCommit commit, CancellationToken cancellationToken) override;
    // Not a mere question: it also records the remote commit's time in `seen`, on which the stamp
    // of the next local change depends.
    int Compare(const ICommit& local, const ICommit& remote) override;
    void Sending(const ICommit& local, const std::string& replaced) override;
    // A refused commit is no longer in doubt, so Compare must not take a foreign version in the
    // cloud for a successor of it.
    void Refused() override { sent = nullptr; }
    // Replaces the stamp that was set ahead of the clock by the store's own time, unless the
    // settings have changed since `local` was sent.
    void Exchanged(const AnyCommit& local, const CloudStorage::IMetadataHolder& stored) override;
private:
    void OnUpdated();
    AnyCommit CommitAt(DateTime time) const;
    // Null until the settings are first asked for, changed or pulled. It is replaced and not
    // edited, so an upload under way keeps what it began with.
    AnyCommit commit;
    // Shares ownership, so the commit's address can't pass to a new one while Compare still looks
    // for it.
    AnyCommit sent;                                        // while nobody has told what became of it
    std::string replaced;                                  // identifier of the version in whose place it was sent
    std::string known;                                     // identifier of the version last exchanged
    DateTime seen;                                         // when the cloud's was written, by its own clock
    // Its handler refers to this object and must end before the object does.
    Slot listening;
};
class ProfileDataSynchronizerFactory : public IProfileSynchronizerFactory {
public:
    ProfileDataSynchronizerFactory(Cloud cloud, std::shared_ptr<IFactory<Triggers>> triggerFactory, CloudSettingsFactory settingsFactory) : cloud(std::move(cloud)), triggerFactory(std::move(triggerFactory)), settingsFactory(std::move(settingsFactory)) {}
    AnyProfileSynchronizer Create(AnyProfile profile) override;
private:
    Cloud cloud;
    std::shared_ptr<IFactory<Triggers>> triggerFactory;
    CloudSettingsFactory settingsFactory;
};
}

namespace State {
// Passes the steps of the exchange on to the state manager, which alone knows how two games
// compare. It keeps no commit or identifier of its own.
class ProfileStateCloudSynchronizer : public CloudStorageSynchronizer<AnyProfile> {
public:
    ProfileStateCloudSynchronizer(AnyProfile profile, std::shared_ptr<IProfileStateManager> stateManager, Cloud cloudStorageService, Triggers triggers, Settings settings)
        : CloudStorageSynchronizer(std::move(profile), std::move(cloudStorageService), std::move(triggers), settings), StateManager(std::move(stateManager)) {}
    // Used without a null check throughout, so it must be given. It is public for those who reach
    // the game through OfGame.
    const std::shared_ptr<IProfileStateManager> StateManager;
    std::string ToString() const override { return SynchronizerBase<>::ToString() + "[" + Entity()->Id() + "]"; }
    void Release() override;
    void Dispose() override;                               // the game leaves this device, once the cloud has it
    // For a profile that is deleted: drops the game itself, without any exchange with the cloud.
    // SyncProfileManager calls it once the server has deleted the profile.
    void Forget() override { StateManager->Delete(); }
protected:
    std::string RemoteResourcePath() const override;
    // A null state means that this device has no game of the profile.
    bool LocalExists() override { return StateManager->GetState() != nullptr; }
    AnyCommit GetLocal() override { return StateManager->GetState(); }
    Task<> SetLocal(AnyCommit commit, CancellationToken cancellationToken) override;
    int Compare(const ICommit& local, const ICommit& remote) override { return StateManager->Compare(local, remote); }
    void Sending(const ICommit& local, const std::string& replaced) override { StateManager->Sending(local, replaced); }
    void Refused() override { StateManager->Refused(); }
    void Exchanged(const AnyCommit& local, const CloudStorage::IMetadataHolder& stored) override;
};
// The one among a profile's synchronizers that keeps its game in step, or null
std::shared_ptr<ProfileStateCloudSynchronizer> OfGame(const ISynchronizerManager<AnyProfile>& synchronizers, const AnyProfile& profile);
// Asks the storage factory for a state manager for the profile at hand, while the cloud service is
// the same for all that it makes.
class ProfileStateSynchronizerFactory : public IProfileSynchronizerFactory {
public:
    using StorageFactory = std::shared_ptr<IFactory<AnyProfile, std::shared_ptr<IProfileStateManager>>>;
    ProfileStateSynchronizerFactory(Cloud cloud, std::shared_ptr<IFactory<Triggers>> triggerFactory, StorageFactory storageFactory, CloudSettingsFactory settingsFactory)
        : cloud(std::move(cloud)), triggerFactory(std::move(triggerFactory)), storageFactory(std::move(storageFactory)), settingsFactory(std::move(settingsFactory)) {}
    AnyProfileSynchronizer Create(AnyProfile profile) override;
private:
    Cloud cloud;
    std::shared_ptr<IFactory<Triggers>> triggerFactory;
    StorageFactory storageFactory;
    CloudSettingsFactory settingsFactory;
};
}

namespace Service {
using Profiles::Service::IProfileService;
// Fetches the nickname and sends it when it was changed here. A change is noticed by comparing the
// profile's name with the one last exchanged, so no event is needed for it.
class ProfileServiceSynchronizer : public SynchronizerBase<AnyProfile> {
public:
    // Takes the profile's present nickname as already exchanged. Only a later change makes the two
    // differ and is sent.
    ProfileServiceSynchronizer(AnyProfile profile, std::shared_ptr<IProfileService> service, Triggers triggers, DebugSettings debugSettings);
    const AnyProfile& Profile() const { return Entity(); }
    std::string ToString() const override { return SynchronizerBase<>::ToString() + "(" + Entity()->Id() + ")"; }
protected:
    Task<SynchronizationState> SynchronizeState(SynchronizationState state, int requestToken, CancellationToken cancellationToken) override;
private:
    std::shared_ptr<IProfileService> service;
    std::string cachedNickname;                            // last exchanged with the server
};
class ProfileServiceSynchronizerFactory : public IProfileSynchronizerFactory {
public:
    ProfileServiceSynchronizerFactory(std::shared_ptr<IProfileService> profileService, std::shared_ptr<IFactory<Triggers>> triggerFactory, std::shared_ptr<IFactory<DebugSettings>> settingsFactory)
        : profileService(std::move(profileService)), triggerFactory(std::move(triggerFactory)), settingsFactory(std::move(settingsFactory)) {}
    AnyProfileSynchronizer Create(AnyProfile profile) override;
private:
    std::shared_ptr<IProfileService> profileService;
    std::shared_ptr<IFactory<Triggers>> triggerFactory;
    std::shared_ptr<IFactory<DebugSettings>> settingsFactory;
};
}
}
