/*
 * Turns storage operations into web requests and JSON replies into typed results, and maps
 * failures to the storage exceptions. A client derived from Service can build a request with
 * BuildRequest, pass it to SendRequest and give the reply's text to the reader for that kind of
 * result. SafeDelete and CreateOrUpdate work with any ICloudStorageService: they ask for the
 * resource's identifier first and choose the operation by whether there is one. The Assert
 * functions throw the same exception types as a refusing store, or a logic_error for bad metadata
 * keys.
 */
#include "cloud/storage/CloudStorage.h"
#include "engine/base/Hashes.h"
#include "engine/base/Unicode.h"
#include "engine/content/Json.h"
#include "engine/content/JsonTree.h"

namespace Tamboro::CloudStorage {
using namespace Utilities;

// ---- conveniences -------------------------------------------------------------------------------
static Task<std::optional<std::string>> IdentifierOf(std::shared_ptr<ICloudStorageService> service, std::string path, CancellationToken token)      // or none of a missing resource
{
    Progress none;
    try {
        auto found = co_await service->GetMetadata(path, none, token);
        co_return MetadataHolderExtensions::GetIdentifier(found);
    } catch (const CloudStorageBackendException& e) { if (e.StatusCode != 404) throw; }
    // Reached only after a 404. Other statuses are rethrown above and a
    // CloudStorageNetworkException isn't caught at all, so a broken network is never taken for a
    // missing resource.
    co_return std::nullopt;
}
Task<> CloudStorageServiceExtensions::SafeDelete(std::shared_ptr<ICloudStorageService> service, std::string path, CancellationToken token)
{
    auto identifier = co_await IdentifierOf(service, path, token);
    Progress none;
    // The identifier ties the delete to the version just seen: if somebody writes in between, the
    // service is to refuse instead of removing the newer one.
    if (identifier) co_await service->Delete(path, *identifier, none, token);
}
Task<UpdateResult> CloudStorageServiceExtensions::CreateOrUpdate(std::shared_ptr<ICloudStorageService> service, CreateRequest request, std::string path, Progress progress, CancellationToken token)
{
    auto identifier = co_await IdentifierOf(service, path, token);
    // Two round trips, not one atomic step: if another client creates the resource after the
    // lookup, this Create is the call that fails, and the caller gets that exception.
    if (!identifier) co_return co_await service->Create(request, path, progress, token);
    UpdateRequest update;
    update.Identifier = *identifier;
    update.File = request.File;
    update.Metadata = request.Metadata;
    co_return co_await service->Update(update, path, progress, token);
}

// ---- utilities --------------------------------------------------------------------------------------
DateTime CloudStorageUtility::DeserializeDateTime(const std::string& text)
{
    auto time = DateTime::Parse(text);
    if (!time) throw std::invalid_argument("no date");
    return *time;
}
void CloudStorageUtility::AssertUriLength(const std::string& path)
{
    // Counts characters, not bytes: a path of 896 characters passes even if its UTF-8 is longer,
    // one of 897 fails with 414.
    if (Unicode::Characters(path).size() > uriMaxLenght) throw CloudStorageBackendException(414, "Resource path " + path + " is too long");
}
void CloudStorageUtility::AssertRequestBodySize(const Bytes& data)
{
    if (data.size() > maxRequestBodySize) throw CloudStorageBackendException(413, "The request body is too large and exceeds the maximum permissible limit");
}
void CloudStorageUtility::AssertKeysAreLowerCase(const MetadataMap& metadata)
{
    // Only the category Lu is refused, so digits, hyphens and letters without case pass: "tag-1"
    // is accepted, "Tag" throws.
    for (auto& [key, value] : metadata.items)
        for (auto c : Unicode::Characters(key))
            if (Unicode::Category(c) == "Lu") throw std::logic_error("Metadata KeyValuePair Key: \"" + key + "\" contains uppercase letters! Metadata keys MUST be lowercase.");
}
static std::string Message(const WebError& e) { return e.reply.body.empty() ? e.what() : std::string(e.what()) + "\n" + e.reply.Text(); }
// Hands the exception back instead of throwing it, with the original failure kept inside, where
// WebRequestException can find it.
std::exception_ptr CloudStorageUtility::ParseBackendException(const WebError& e, std::exception_ptr failure)
{
    return std::make_exception_ptr(CloudStorageBackendException(e.reply.status, Message(e), std::move(failure)));
}
std::string MD5Utility::CalculateHexEncodedMD5Hash(const Bytes& data) { return Hashes::Hex(Hashes::Md5(EncodingUtility::GetString(data))); }
std::string MD5Utility::CalculateBase64EncodedMD5(const Bytes& data) { return Hashes::Base64(Hashes::Md5(EncodingUtility::GetString(data))); }

// ---- replies --------------------------------------------------------------------------------------------
static const JsonTree& Member(const JsonTree& reply, const char* name)
{
    auto& member = reply.Get(name, true);
    if (member.IsNone()) throw JsonError(std::string("the reply has no \"") + name + "\"");
    return member;
}
static MetadataMap MetadataOf(const JsonTree& tree, bool lower)
{
    MetadataMap map;
    // With lower set, keys that differ only in case fall together and the later one wins: "Tag"
    // then "tag" leaves one entry.
    for (auto& [key, value] : tree.Members()) map[lower ? Unicode::Lower(key) : key] = value.AsText();
    return map;
}
MetadataListResult Utilities::ReadListResult(const std::string& json)
{
    auto reply = JsonTree::Parse(json);
    MetadataListResult result;
    for (auto& [path, metadata] : Member(reply, "inventory").Members()) {
        auto lower = Unicode::Lower(path);
        // Checked after lowering, so "A/b" and "a/b" in one reply count as the same resource and
        // fail. Lookups in the Inventory need the path in lower case.
        if (result.Inventory.Has(lower)) throw JsonError("a resource is listed twice");
        result.Inventory[lower] = MetadataResult(MetadataOf(metadata, false));
    }
    return result;
}
ReadResult Utilities::ReadReadResult(const std::string& json)
{
    auto reply = JsonTree::Parse(json);
    ReadResult result;
    if (!Hashes::FromBase64(Member(reply, "file").Text(), result.File)) throw JsonError("\"file\" is no base64");
    result.metadata = MetadataOf(Member(reply, "metadata"), true);
    Log::Info("A resource of " + std::to_string(result.File.size()) + " bytes was read");
    return result;
}
UpdateResult Utilities::ReadUpdateResult(const std::string& json)
{
    auto reply = JsonTree::Parse(json);
    UpdateResult result;
    result.PathToResource = Member(reply, "pathtoresource").AsText();
    result.metadata = MetadataOf(Member(reply, "metadata"), true);
    return result;
}

// ---- requests -------------------------------------------------------------------------------------------------
WebRequest Service::BuildRequest(const std::string& endpoint, const std::string& method, int seconds)
{
    // Drops all slashes at the end, so "host" and "host//" give the same address. For an empty
    // uri, or one of slashes alone, npos + 1 wraps to 0 and the base is empty.
    auto base = uri.substr(0, uri.find_last_not_of('/') + 1);
    auto request = WebRequest::Get(base + "/" + StorageVersion() + "/" + endpoint);
    request.method = method;
    for (auto& [name, value] : GetHeaders()) request.Header(name, value);
    request.timeout = float(seconds);
    return request;
}
Task<WebReply> Service::SendRequest(WebRequest request, Progress progress, CancellationToken token)
{
    request.progress = progress;
    // NoAnswer must be caught first: it also passes as a WebError, and the second handler would
    // report a silent network as a refusal by the store. Both keep the current exception as the
    // inner one.
    try { co_return co_await Web::Send(request, token); }
    catch (const NoAnswer& e) { throw CloudStorageNetworkException(Message(e), std::current_exception()); }
    catch (const WebError& e) { std::rethrow_exception(CloudStorageUtility::ParseBackendException(e, std::current_exception())); }
}
namespace Config {
DESCRIBE(CloudStorageConfig) { FIELDS(authToken, stagingPhase, localUri, developmentUri, productionUri) }
DESCRIBE(CloudStorageScriptableConfig, Settings) { FIELDS(config) }
}
}
