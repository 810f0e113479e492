/*
 * Plays the cloud store in memory, with the waits and failures of a network. An operation checks
 * its arguments, goes through EmulateNetwork, which may throw in place of a reply, and then looks
 * up or changes resources in the storage stub; those that report progress do so through
 * EmulateProgress. The current AuthToken decides whose resources are seen. Writes end in
 * SetManagedMetadata, which adds the entries a server would keep by itself.
 */
#include "cloud/storage/CloudStorageStubs.h"
#include "engine/base/Unicode.h"
#include <algorithm>

namespace Tamboro::CloudStorage::Stubs {
using namespace Utilities;

// ---- the store ----------------------------------------------------------------------------------
const MetadataMap& Resource::Metadata() const
{
    // The map is rebuilt from the pairs at each call, and the reference returned is to this one
    // member. Copy it to keep a state, as the callers here do, since the next call overwrites it.
    map.clear();
    for (auto& [key, value] : metadata) {
        if (map.Has(key)) throw std::logic_error("a resource has \"" + key + "\" twice");
        map[key] = value;
    }
    return map;
}
void Resource::SetMetadata(const MetadataMap& to)
{
    // Built apart and then moved in, so the old metadata stays whole if copying throws.
    std::vector<Pair> pairs;
    for (auto& [key, value] : to.items) pairs.push_back({key, value});
    metadata = std::move(pairs);
}
void Resource::SetData(const Bytes& bytes) { data = Unicode::From(Unicode::Characters(EncodingUtility::GetString(bytes))); }
std::vector<AnyResource> ICloudStorageStub::GetResources(std::string_view authToken) const
{
    std::vector<AnyResource> all;
    for (auto& r : All()) if (r->authToken == authToken) all.push_back(r);
    return all;
}
AnyResource ICloudStorageStub::Get(std::string_view path) const
{
    // Relies on All() returning a reference to the same vector each time; iterators of two
    // temporary copies couldn't be compared.
    auto found = std::ranges::find_if(All(), [&](auto& r) { return r->path == path; });
    return found == All().end() ? nullptr : *found;
}
AnyResource ICloudStorageStub::Get(std::string_view path, std::string_view authToken) const
{
    auto found = std::ranges::find_if(All(), [&](auto& r) { return r->path == path && r->authToken == authToken; });
    return found == All().end() ? nullptr : *found;
}
using Pair_ = Resource::Pair;
DESCRIBE(Pair_) { FIELDS(key, value) }
DESCRIBE(Resource) { FIELDS(authToken, path, data, metadata, identifier) }
DESCRIBE(CloudStorageStub) { FIELDS(resources) }
DESCRIBE(CloudStorageScriptableStub, Settings) { FIELDS(stub) }

// ---- the network ----------------------------------------------------------------------------------
Task<> CloudStorageServiceStub::EmulateNetwork(CancellationToken token)
{
    auto& n = *NetworkStub;
    if (n.networkError) {
        // Disarmed before the throw, so that the next call gets past this point. With both faults
        // set and singleError on, the first call ends in the network error, the second in the
        // status and the third works.
        if (n.singleError) n.networkError = false;
        throw CloudStorageNetworkException("Simulated network error");
    }
    auto status = n.httpStatusCode;
    if (!Veltrix::Net::Http::HttpStatusCodeExtensions::IsSuccessStatusCode(int(status))) {
        if (n.singleError) n.httpStatusCode = HttpStatusCode::OK;
        throw CloudStorageBackendException(int(status), ToText(status));
    }
    // The delay comes last, so simulated failures are thrown at once and only calls that succeed
    // have to wait.
    co_await Seconds(n.delay, token);
}
Task<> CloudStorageServiceStub::EmulateProgress(Progress progress, float duration, CancellationToken token)
{
    constexpr float interval = 0.05f;
    // Half an interval of slack absorbs float rounding: for a duration of 1 the loop ends after 20
    // steps, even if the sum stops just short of 1. Without a progress function nothing is
    // awaited, so the call is faster.
    for (float elapsed = 0; progress && elapsed < duration - interval / 2;) {
        co_await Seconds(interval, token);
        elapsed = std::min(elapsed + interval, duration);
        progress(elapsed / duration);
    }
}

// ---- the service --------------------------------------------------------------------------------------
[[noreturn]] static void Refuse(int status, const std::string& why) { throw CloudStorageBackendException(status, why); }
// Never returns null, so callers use the result unchecked. The second argument is the end of the
// message, after the path.
AnyResource CloudStorageServiceStub::Find(const std::string& path, const std::string& missing) const
{
    auto resource = storageStub->Get(path, AuthToken);
    if (!resource) Refuse(404, "Resource " + path + missing);
    return resource;
}
void CloudStorageServiceStub::SetManagedMetadata(Resource& r, bool isNew) const
{
    // A copy that starts from the caller's own entries; the managed keys then overwrite any of the
    // same name. Data and identifier must be set before this runs, as the hash and length come
    // from them.
    auto map = r.Metadata();
    for (auto* key : {"identifier", "md5hash", "etag"}) map[key] = r.identifier;
    map["content-md5"] = MD5Utility::CalculateBase64EncodedMD5(r.Data());
    // An update leaves this key as it finds it.
    if (isNew) map["createdon"] = UtcNow().ToText();
    map["last-modified"] = UtcNow().ToText();
    map["content-length"] = std::to_string(r.data.size());
    // "saves/slot1" gives "slot1". Without a slash rfind gives npos, which plus 1 is 0, so the
    // whole path is the name.
    map["filename"] = r.path.substr(r.path.rfind('/') + 1);
    map["content-type"] = "json";
    r.SetMetadata(map);
}
static UpdateResult Written(const Resource& r)
{
    UpdateResult result;
    result.PathToResource = r.path;
    result.metadata = r.Metadata();
    return result;
}
Task<UpdateResult> CloudStorageServiceStub::Create(CreateRequest create, std::string path, Progress progress, CancellationToken token)
{
    CloudStorageUtility::AssertUriLength(path);
    CloudStorageUtility::AssertRequestBodySize(create.File);
    co_await EmulateNetwork(token);
    // Checked after the network wait, with no co_await before Add, so of two creates waiting
    // together the one that resumes later finds the resource and gets 403.
    if (storageStub->Contains(path, AuthToken)) Refuse(403, "Resource " + path + " of user " + AuthToken + " is already created");
    auto r = std::make_shared<Resource>();
    r->authToken = AuthToken;
    r->path = path;
    r->SetData(create.File);
    r->identifier = MD5Utility::CalculateBase64EncodedMD5(create.File);
    if (create.Metadata) r->SetMetadata(*create.Metadata);
    storageStub->Add(r);
    co_await EmulateProgress(progress, 1, token);
    SetManagedMetadata(*r, true);
    co_return Written(*r);
}
Task<UpdateResult> CloudStorageServiceStub::Update(UpdateRequest update, std::string path, Progress progress, CancellationToken token)
{
    CloudStorageUtility::AssertUriLength(path);
    CloudStorageUtility::AssertRequestBodySize(update.File);
    co_await EmulateNetwork(token);
    auto r = Find(path, " of user " + AuthToken + " not found");
    // Two clients hold identifier A; the first writes and the resource gets B; the second, still
    // with A, is refused with 412. The identifier is the MD5 of the bytes, so writing the same
    // content again doesn't change it.
    if (r->identifier != update.Identifier) Refuse(412, "Resource " + path + " of user " + AuthToken + " cannot be replace: md5 do not match");
    r->SetData(update.File);
    if (update.Metadata) r->SetMetadata(*update.Metadata);
    // Set before the progress is played, so a writer that arrives during that wait is already
    // measured against the new version.
    r->identifier = MD5Utility::CalculateBase64EncodedMD5(update.File);
    co_await EmulateProgress(progress, 1, token);
    SetManagedMetadata(*r, false);
    co_return Written(*r);
}
Task<ReadResult> CloudStorageServiceStub::Read(std::string path, Progress progress, CancellationToken token)
{
    CloudStorageUtility::AssertUriLength(path);
    co_await EmulateNetwork(token);
    auto r = Find(path, " not found for user " + AuthToken);
    co_await EmulateProgress(progress, 1, token);
    ReadResult result;
    // Copied after the wait, so a write finished meanwhile is what gets read. The shared pointer
    // keeps the resource alive even if it is deleted during the wait.
    result.File = r->Data();
    result.metadata = r->Metadata();
    co_return result;
}
Task<MetadataResult> CloudStorageServiceStub::GetMetadata(std::string path, Progress progress, CancellationToken token)
{
    CloudStorageUtility::AssertUriLength(path);
    co_await EmulateNetwork(token);
    auto r = Find(path, " not found");
    co_await EmulateProgress(progress, 0.5f, token);
    co_return MetadataResult(r->Metadata());
}
Task<> CloudStorageServiceStub::Delete(std::string path, std::string identifier, Progress, CancellationToken token)
{
    CloudStorageUtility::AssertUriLength(path);
    co_await EmulateNetwork(token);
    // Looked up without the user, to tell somebody else's resource (401) from none at all. A
    // missing path gives 412 here, not the 404 of Find.
    auto r = storageStub->Get(path);
    if (!r) Refuse(412, "Resource " + path + " not found for token");
    if (r->authToken != AuthToken) Refuse(401, "Unauthorized resource " + path + " for token");
    if (r->identifier != identifier) Refuse(412, "Cannot delete because resource " + path + " md5 does not match");
    storageStub->Remove(r);
}
Task<MetadataListResult> CloudStorageServiceStub::GetMetadataList(Progress progress, CancellationToken token)
{
    co_await EmulateNetwork(token);
    co_await EmulateProgress(progress, 1, token);
    MetadataListResult result;
    for (auto& r : storageStub->GetResources(AuthToken)) {
        // Add accepts duplicates, so two resources of one user under one path are caught here.
        // Paths keep their letter case, unlike those of ReadListResult.
        if (result.Inventory.Has(r->path)) throw std::logic_error("a resource is there twice");
        result.Inventory[r->path] = MetadataResult(r->Metadata());
    }
    co_return result;
}
}
