/*
 * Keeps a profile's settings, game and nickname in step with their remote copies. Settings become
 * stamped commits, and Compare weighs hash, identifier and time to tell how the local and the
 * remote one stand to each other. The game leaves that judgement to its state manager, while the
 * nickname is fetched from the profile service and sent back to it. Compare and Exchanged note
 * what the cloud holds, and OnUpdated stamps later changes against it. Sending has to run before
 * the upload's outcome is judged, as Compare recognises a doubtful upload by the commit noted
 * there.
 */
#include "cloud/profiles/ProfileSynchronizers.h"
#include "cloud/storage/CloudStorage.h"
#include "engine/content/Json.h"
#include "engine/content/JsonTree.h"
#include "engine/device/Device.h"
#include "engine/web/Url.h"

namespace Tamboro::Profiles::Synchronization {
using enum SynchronizationState;
using CloudStorage::MetadataHolderExtensions::GetLastModifiedDateTime;
// Only the id is encoded. The package id and the resource go in as they stand, so a resource must
// already be fit for a path.
std::string ProfileCloudStorageExtensions::GetCloudResourcePath(const IProfile& profile, std::string_view resource)
{
    return Url::Encode(profile.Id()) + "/" + Device::PackageId() + "/" + std::string(resource);
}

// ---- settings ----------------------------------------------------------------------------------------
namespace Metadata {
using Synchronizer_ = ProfileMetadataCloudSynchronizer;
using ProfileCloudData = Synchronizer_::ProfileCloudData;
DESCRIBE(IProfileCloudMetadata, IProfileMetadata) {}
DESCRIBE(ProfileCloudData) { MARKED(MixedClasses, data) }

Synchronizer_::ProfileMetadataCloudSynchronizer(AnyProfile profile, Cloud cloud, Triggers triggers, Settings settings) : CloudStorageSynchronizer(profile, std::move(cloud), std::move(triggers), settings)
{
    // The handler holds a bare `this`, so it must not outlive the synchronizer: Release ends it.
    listening = profile->onInternalUpdate += [this](const AnyProfile&) { OnUpdated(); };
}
std::string Synchronizer_::RemoteResourcePath() const { return ProfileCloudStorageExtensions::GetCloudResourcePath(*Entity(), "metadata"); }
AnyCommit Synchronizer_::CommitAt(DateTime time) const
{
    ProfileCloudData entries;
    for (auto& entry : Entity()->Metadata()) if (auto cloud = std::dynamic_pointer_cast<IProfileCloudMetadata>(entry)) entries.data.push_back(cloud);
    auto text = ToJson(entries, JsonForm::Save);
    CloudStorage::MetadataMap metadata;
    metadata["last-modified"] = time.ToText();
    metadata["data_format_int"] = "1";
    metadata["app_version"] = Device::AppVersion();
    return std::make_shared<Commit>(Bytes(text.begin(), text.end()), metadata);
}
// The same object is handed out until something replaces it, since Compare, Sending and Exchanged
// recognise a commit by its address and not by its content.
AnyCommit Synchronizer_::GetLocal() { return commit ? commit : commit = CommitAt(DateTime()); }     // who has seen no change takes any copy
// A change here is ahead of the version that it replaces, whatever the clocks say
void Synchronizer_::OnUpdated()
{
    auto epsilon = TimeSpan::Seconds(dateTimeEpsilon);
    // With the clock at 12:00:00, `now` is 12:01:00. If the cloud's copy was written at 11:59:00,
    // the commit gets 12:01:00. If it was written at 12:05:00 by a clock that runs ahead, the
    // commit gets 12:06:00.
    auto now = DateTime::UtcNow() + epsilon, previous = std::max(GetLastModifiedDateTime(*GetLocal()), seen);
    commit = CommitAt(now < previous ? previous + epsilon : now);
}
int Synchronizer_::Compare(const ICommit& local, const ICommit& remote)
{
    // Noted before any return, as OnUpdated needs the cloud's time for the next change however
    // this comparison ends.
    seen = GetLastModifiedDateTime(remote);
    auto identifier = CloudStorage::MetadataHolderExtensions::GetIdentifier(remote);
    // The hash covers the data alone, so equal settings are in step even if their stamps differ.
    if (CloudStorage::MetadataHolderExtensions::ToldMD5(remote) == CloudStorage::Utilities::MD5Utility::CalculateBase64EncodedMD5(local.Data())) return 0;
    // Asked before the stamps are. If the cloud still holds the version that was to be replaced,
    // the upload has changed nothing there, and the stamps below decide.
    if (sent.get() == &local && identifier != replaced) return 1;      // ours came, and another device has changed it since
    if (int order = local.CompareTo(remote)) return order;
    return identifier == known ? 0 : 1;                    // two writes within one second
}
void Synchronizer_::Sending(const ICommit& local, const std::string& instead)
{
    // Notes the commit only while it is the current one. If OnUpdated has put another in its
    // place, nothing is noted and Compare goes by the stamps.
    sent = commit.get() == &local ? commit : nullptr;
    replaced = instead;
}
Task<> Synchronizer_::SetLocal(AnyCommit pulled, CancellationToken)
{
    std::string text(pulled->Data().begin(), pulled->Data().end());
    // This check and the reading below come before the first change, so a text that fails in
    // either leaves the entries and the commit as they were.
    if (JsonTree::Parse(text)["data"].Is() != JsonTree::Sort::List) throw JsonError("the settings in the cloud can't be read");
    auto entries = FromJson<ProfileCloudData>(text, JsonForm::Save);
    auto& all = Entity()->Metadata();
    // The marked entries are replaced as a whole: one that the pulled copy lacks is gone
    // afterwards. Unmarked ones belong to this device and stay.
    std::erase_if(all, [](auto& entry) { return !entry || std::dynamic_pointer_cast<IProfileCloudMetadata>(entry); });
    for (auto& entry : entries.data) if (entry) all.push_back(entry);
    // Keeps the cloud's own bytes and stamp. A commit built anew from the entries would get
    // another stamp.
    commit = pulled;
    co_return;
}
// From now on the store's time counts, or the stamp ahead of the clock would win over what others send meanwhile
void Synchronizer_::Exchanged(const AnyCommit& local, const CloudStorage::IMetadataHolder& stored)
{
    sent = nullptr;
    known = CloudStorage::MetadataHolderExtensions::GetIdentifier(stored);
    seen = GetLastModifiedDateTime(stored);
    bool isLatest = commit == local;                       // or changed again since: that must be ahead of what was sent
    // An example: the store wrote at 12:05:00. A newer change stamped 12:06:30 is ahead already
    // and stays as it is, but one stamped 12:01:00 is moved to 12:06:00 below.
    if (!isLatest && seen < GetLastModifiedDateTime(*commit)) return;
    auto metadata = commit->Metadata();
    metadata["last-modified"] = isLatest ? CloudStorage::MetadataHolderExtensions::GetLastModified(stored) : (seen + TimeSpan::Seconds(dateTimeEpsilon)).ToText();
    commit = std::make_shared<Commit>(commit->Data(), metadata);
}
void Synchronizer_::Release()
{
    CloudStorageSynchronizer<>::Release();
    listening.End();
}
AnyProfileSynchronizer ProfileDataSynchronizerFactory::Create(AnyProfile profile)
{
    auto triggers = triggerFactory->Create();
    return std::make_shared<ProfileMetadataCloudSynchronizer>(profile, cloud, triggers, settingsFactory->Create());
}
}

// ---- the game -------------------------------------------------------------------------------------------
namespace State {
std::string ProfileStateCloudSynchronizer::RemoteResourcePath() const { return ProfileCloudStorageExtensions::GetCloudResourcePath(*Entity(), "state"); }
Task<> ProfileStateCloudSynchronizer::SetLocal(AnyCommit commit, CancellationToken)
{
    // The state in the exception is one to go on from, as the nickname's synchronizer does with
    // its fault, so Faulted becomes None. The cause travels inside, and SynchronizeBeforeLogout
    // looks for it there.
    try { StateManager->SetState(commit); }
    catch (const ProfileStateSynchronizationException&) { throw SynchronizationException(State() == Faulted ? None : State(), std::current_exception()); }
    co_return;
}
void ProfileStateCloudSynchronizer::Exchanged(const AnyCommit& local, const CloudStorage::IMetadataHolder& stored)
{
    StateManager->Exchanged(*local, CloudStorage::MetadataHolderExtensions::GetIdentifier(stored));
}
void ProfileStateCloudSynchronizer::Release()
{
    CloudStorageSynchronizer<>::Release();
    StateManager->Dispose();
}
void ProfileStateCloudSynchronizer::Dispose()
{
    CloudStorageSynchronizer<>::Release();
    // The state is cleared before its manager is disposed of. Release leaves this step out, which
    // is the whole difference between the two.
    StateManager->SetState(nullptr);
    StateManager->Dispose();
}
std::shared_ptr<ProfileStateCloudSynchronizer> OfGame(const ISynchronizerManager<AnyProfile>& synchronizers, const AnyProfile& profile)
{
    // TryGet creates nothing, so the answer is null for a profile that has no synchronizer yet,
    // and also for one whose synchronizer is not a composite. The first match wins.
    auto all = std::dynamic_pointer_cast<CompositeSynchronizer<AnyProfile>>(synchronizers.TryGet(profile));
    if (all) for (auto& s : all->Synchronizers()) if (auto game = std::dynamic_pointer_cast<ProfileStateCloudSynchronizer>(s)) return game;
    return nullptr;
}
AnyProfileSynchronizer ProfileStateSynchronizerFactory::Create(AnyProfile profile)
{
    auto storage = storageFactory->Create(profile);
    auto triggers = triggerFactory->Create();
    return std::make_shared<ProfileStateCloudSynchronizer>(profile, storage, cloud, triggers, settingsFactory->Create());
}
}

// ---- the nickname ------------------------------------------------------------------------------------------
namespace Service {
ProfileServiceSynchronizer::ProfileServiceSynchronizer(AnyProfile profile, std::shared_ptr<IProfileService> service, Triggers triggers, DebugSettings debugSettings)
    : SynchronizerBase(profile, std::move(triggers), debugSettings), service(std::move(service)), cachedNickname(profile->Nickname()) {}
Task<SynchronizationState> ProfileServiceSynchronizer::SynchronizeState(SynchronizationState from, int, CancellationToken token)
{
    // A run after a fault goes on from the state in which the last one failed, or from None if no
    // fault was kept.
    if (from == Faulted) from = fault ? fault->State : None;
    // A change made here since the last exchange goes straight to the loop below. Otherwise, or
    // from any other state, the server's name is fetched first.
    if (from != Synchronized || cachedNickname == Entity()->Nickname()) {
        std::string shown = Entity()->Nickname();
        auto known = co_await service->Get(Entity()->Id(), token);
        token.ThrowIfCancelled();
        cachedNickname = known->Nickname();
        // If the name was changed while the answer was on its way, it no longer equals `shown` and
        // is kept. The loop then sends it.
        if (Entity()->Nickname() == shown) Entity()->SetNickname(cachedNickname);
    }
    while (cachedNickname != Entity()->Nickname()) {       // changed here, perhaps just now
        // Copied before the wait, as the name may change during it. If B is sent and the user
        // turns it into C meanwhile, the cache becomes B, differs from C, and the loop runs once
        // more.
        std::string sent = Entity()->Nickname();
        co_await service->Update(Entity(), token);
        token.ThrowIfCancelled();
        cachedNickname = sent;
    }
    co_return Synchronized;
}
AnyProfileSynchronizer ProfileServiceSynchronizerFactory::Create(AnyProfile profile)
{
    auto triggers = triggerFactory->Create();
    return std::make_shared<ProfileServiceSynchronizer>(profile, profileService, triggers, settingsFactory->Create());
}
}
}
