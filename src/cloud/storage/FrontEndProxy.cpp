/*
 * Stores, reads and deletes resources through one web service, with the file and its metadata
 * travelling together as JSON. Create has no request of its own: it turns into an update and takes
 * the path of Update from there. Replies that carry metadata pass through PatchMD5HashIdentifier
 * before they are returned, so callers find under "identifier" the value that a later Update or
 * Delete must bring back.
 */
#include "cloud/storage/FrontEndProxy.h"
#include "engine/base/Hashes.h"
#include "engine/base/Unicode.h"
#include "engine/content/Json.h"
#include "engine/content/JsonTree.h"

namespace Tamboro::CloudStorage::FrontEndProxy {
using namespace Utilities;
using FrontEndProxy::MetadataHolderExtensions::PatchMD5HashIdentifier;

Task<UpdateResult> CloudStorageFrontEndProxyServiceBase::Create(CreateRequest create, std::string path, Progress progress, CancellationToken token)
{
    UpdateRequest update;
    // The new file names itself as the version to replace. The hash has to be taken here, before
    // the next line moves the bytes away.
    update.Identifier = MD5Utility::CalculateBase64EncodedMD5(create.File);
    update.File = std::move(create.File);
    update.Metadata = std::move(create.Metadata);
    return Update(std::move(update), std::move(path), std::move(progress), std::move(token));
}
Task<UpdateResult> CloudStorageFrontEndProxyServiceBase::Update(UpdateRequest update, std::string path, Progress progress, CancellationToken token)
{
    auto metadata = update.Metadata.value_or(MetadataMap());
    CloudStorageUtility::AssertKeysAreLowerCase(metadata);
    auto texts = JsonTree::Object();
    for (auto& [key, value] : metadata.items) texts.Set(key, value);
    auto body = JsonTree::Object();
    // JSON has no type for raw bytes, hence the base64. The one identifier goes out under two
    // keys.
    body.Set("File", Hashes::Base64(update.File)).Set("Metadata", texts).Set("Md5HashOfFileToReplace", update.Identifier).Set("Identifier", update.Identifier);
    auto request = BuildRequest(path, "POST", timeout);
    request.Json(body.Write());
    auto reply = co_await SendRequest(request, progress, token);
    auto result = ReadUpdateResult(reply.Text());
    co_return PatchMD5HashIdentifier(result);
}
Task<ReadResult> CloudStorageFrontEndProxyServiceBase::Read(std::string path, Progress progress, CancellationToken token)
{
    auto reply = co_await SendRequest(BuildRequest(path, "GET", timeout), progress, token);
    auto result = ReadReadResult(reply.Text());
    // Raises out_of_range if the reply's metadata lacks "md5hash", as the tag is copied from
    // there.
    co_return PatchMD5HashIdentifier(result);
}
Task<MetadataResult> CloudStorageFrontEndProxyServiceBase::GetMetadata(std::string path, Progress progress, CancellationToken token)
{
    auto reply = co_await SendRequest(BuildRequest("meta/" + path, "GET", timeout), progress, token);
    auto tree = JsonTree::Parse(reply.Text());
    if (tree.Is() != JsonTree::Sort::Object) throw JsonError("the reply is no object");
    MetadataResult result;
    // Lookups use lower-case names, so a reply's "Md5Hash" has to land as "md5hash" or the patch
    // below wouldn't find it.
    for (auto& [key, value] : tree.Members()) result.metadata[Unicode::Lower(key)] = value.AsText();
    co_return PatchMD5HashIdentifier(result);
}
Task<> CloudStorageFrontEndProxyServiceBase::Delete(std::string path, std::string identifier, Progress, CancellationToken token)
{
    auto body = JsonTree::Object();
    body.Set("Md5HashOfFileToDelete", identifier);
    auto request = BuildRequest(path, "DELETE", timeout);
    request.Json(body.Write());
    Progress none;
    co_await SendRequest(request, none, token);
}
Task<MetadataListResult> CloudStorageFrontEndProxyServiceBase::GetMetadataList(Progress progress, CancellationToken token)
{
    auto reply = co_await SendRequest(BuildRequest("", "GET", timeout), progress, token);
    auto result = ReadListResult(reply.Text());
    // A single entry without "md5hash" fails the whole listing.
    for (auto& [path, metadata] : result.Inventory.items) PatchMD5HashIdentifier(metadata);
    co_return result;
}
}
