/*
 * Reaches stored resources in two steps: a provider is asked for an address that permits one kind
 * of access, then the bytes are sent to or fetched from that address. CloudStorageSasService joins
 * the two, awaiting a new grant before each blob request and passing its token on as the URI.
 * Writes and deletions on the blob side carry a condition, so a version changed elsewhere is
 * refused rather than overwritten. Reply headers become the metadata that callers see, and the
 * etag among them serves as the identifier for the next Update or Delete.
 */
#include "cloud/storage/SasStorage.h"
#include "engine/base/Hashes.h"
#include "engine/base/Unicode.h"
#include "engine/content/Json.h"
#include "engine/content/JsonTree.h"
#include "engine/web/Url.h"

namespace Tamboro::CloudStorage::SasProvider {
using namespace Utilities;
static bool IsBlank(const std::string& text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

// ---- the provider ----------------------------------------------------------------------------------
SasProviderService::SasProviderService(std::string uri, int timeout) : Service(std::move(uri), timeout), clientId(Hashes::NewId()) {}
// Shared by the four kinds of access, which differ just in the HTTP method they pass. The answer
// is a JSON object whose "token" is the granted address.
Task<SasResult> SasProviderService::RequestAccess(std::string method, std::string path, Progress progress, CancellationToken token)
{
    auto reply = co_await SendRequest(BuildRequest(path, method, timeout), progress, token);
    auto tree = JsonTree::Parse(reply.Text());
    SasResult result;
    result.Token = tree.Get("token", true).Text();
    // The token is used as a complete address later on. Checking here that it parses matters
    // because PutRequest and GenerateMetadata dereference the result of Url::Parse without
    // looking.
    if (!Url::Parse(result.Token)) throw JsonError("the reply grants no access");
    co_return result;
}
Task<MetadataListResult> SasProviderService::ListAll(Progress progress, CancellationToken token)
{
    auto reply = co_await SendRequest(BuildRequest("", "GET", timeout), progress, token);
    co_return ReadListResult(reply.Text());
}
std::vector<std::pair<std::string, std::string>> SasProviderWithAuthTokenService::GetHeaders()
{
    // The base's list is extended, not replaced, so that the client id still goes along.
    auto headers = SasProviderService::GetHeaders();
    headers.emplace_back("Authorization", "bearer " + token);
    return headers;
}

// ---- blob storage --------------------------------------------------------------------------------------
WebRequest BlobStorageService::BuildRequest(const std::string& method, const std::string& uri, const Headers& headers) const
{
    // PUT and DELETE start out as a GET request too; the next line gives them their real method.
    auto request = method == "HEAD" ? WebRequest::Head(uri) : WebRequest::Get(uri);
    request.method = method;
    for (auto& [name, value] : headers) request.Header(name, value);
    request.timeout = float(timeout);
    return request;
}
// The store's own fields, what was written beside the data, and what was just sent
static MetadataMap GenerateMetadata(const std::string& uri, const WebReply& reply, const MetadataMap& sent = {})
{
    // The file name is what follows the last slash: "/saves/slot1.dat" gives "slot1.dat". Without
    // a slash, npos + 1 wraps round to 0 and the whole path is kept.
    auto path = Url::Parse(uri)->path;
    MetadataMap map;
    map["filename"] = path.substr(path.rfind('/') + 1);
    // Update and Delete send this value back as their If-Match condition, so it has to be the etag
    // and not a hash of the data.
    map["identifier"] = reply.headers.Get("etag");
    for (auto* key : {"etag", "createdon", "last-modified", "content-md5", "content-length"}) map[key] = reply.headers.Get(key);
    // Managed keys are dropped here, so neither a metadata header nor a sent value can replace
    // what the store itself said, for instance a sent "etag".
    auto add = [&](const std::string& name, const std::string& value) { if (auto key = Unicode::Lower(name); !Constants::MetadataField::IsManaged(key)) map[key] = value; };
    for (auto& [name, value] : reply.headers.all) if (Unicode::Lower(name).starts_with(Constants::Header::Metadata)) add(name.substr(std::string_view(Constants::Header::Metadata).size()), value);
    // These come last and win over a header of the same name. A reply to a write need not repeat
    // the metadata, so the request's own fills the gap; reads pass none.
    for (auto& [name, value] : sent.items) add(name, value);
    return map;
}
// The common end of Create and Update, which hand in their condition and MD5 as headers. Content
// type and keys are checked before anything is sent.
Task<UpdateResult> BlobStorageService::PutRequest(Bytes file, std::string contentType, MetadataMap metadata, std::string uri, Headers headers, Progress progress, CancellationToken token)
{
    if (IsBlank(contentType)) throw std::invalid_argument("ContentType cannot be null or empty!");
    CloudStorageUtility::AssertKeysAreLowerCase(metadata);
    for (auto& [key, value] : metadata.items) headers.emplace_back(Constants::Header::Metadata + key, value);
    headers.emplace_back(Constants::Header::BlobType, "BlockBlob");
    auto request = BuildRequest("PUT", uri, headers);
    request.Text(EncodingUtility::GetString(file), contentType);
    auto reply = co_await Service::SendRequest(request, progress, token);
    // A store tells when it has written: who doesn't, be it with no word at all, has kept nothing
    if (Web::IsPage(reply) || reply.headers.Get(Constants::Header::LastModified).empty()) throw CloudStorageBackendException(reply.status, "somebody else answers");
    UpdateResult result;
    // The path alone is reported, not the granted address it came from.
    result.PathToResource = Url::Parse(uri)->path;
    result.metadata = GenerateMetadata(uri, reply, metadata);
    co_return result;
}
Task<UpdateResult> BlobStorageService::Create(CreateRequest create, std::string uri, Progress progress, CancellationToken token)
{
    // Another tablet may have created it since this one looked: it isn't overwritten
    Headers headers{{"if-none-match", "*"}, {Constants::Header::ContentMD5, MD5Utility::CalculateBase64EncodedMD5(create.File)}};
    // The hash in the headers had to be computed before this line moves the file.
    return PutRequest(std::move(create.File), std::move(create.ContentType), create.Metadata.value_or(MetadataMap()), std::move(uri), std::move(headers), std::move(progress), std::move(token));
}
Task<UpdateResult> BlobStorageService::Update(UpdateRequest update, std::string uri, Progress progress, CancellationToken token)
{
    // Without an identifier there would be no version for If-Match to name. Update is no
    // coroutine, so this is thrown by the call itself and not by awaiting its task.
    if (IsBlank(update.Identifier)) throw std::invalid_argument("Identifier can't be null.");
    Headers headers{{Constants::Header::IfMatch, update.Identifier}, {Constants::Header::ContentMD5, MD5Utility::CalculateBase64EncodedMD5(update.File)}};
    return PutRequest(std::move(update.File), std::move(update.ContentType), update.Metadata.value_or(MetadataMap()), std::move(uri), std::move(headers), std::move(progress), std::move(token));
}
Task<ReadResult> BlobStorageService::Read(std::string uri, Progress progress, CancellationToken token)
{
    auto reply = co_await Service::SendRequest(BuildRequest("GET", uri), progress, token);
    ReadResult result;
    result.File = reply.body;
    // Bytes and etag come from the same reply, so the identifier belongs to exactly this content.
    result.metadata = GenerateMetadata(uri, reply);
    co_return result;
}
Task<MetadataResult> BlobStorageService::GetMetadata(std::string uri, Progress progress, CancellationToken token)
{
    // HEAD brings the headers without the body, and GenerateMetadata needs no more than those.
    auto reply = co_await Service::SendRequest(BuildRequest("HEAD", uri), progress, token);
    co_return MetadataResult(GenerateMetadata(uri, reply));
}
Task<> BlobStorageService::Delete(std::string uri, std::string identifier, Progress progress, CancellationToken token)
{
    if (IsBlank(identifier)) throw std::invalid_argument("identifier can't be null.");
    // Deletes just the version the caller knows; if the blob has changed since, its etag no longer
    // matches and the condition fails.
    Headers headers{{Constants::Header::IfMatch, identifier}};
    co_await Service::SendRequest(BuildRequest("DELETE", uri, headers), progress, token);
}

// ---- both together -------------------------------------------------------------------------------------------
Task<UpdateResult> CloudStorageSasService::Create(CreateRequest create, std::string path, Progress progress, CancellationToken token)
{
    auto access = co_await sasProviderService->RequestCreateAccess(path, progress, token);
    co_return co_await blobStorageService->Create(create, access.Token, progress, token);
}
Task<ReadResult> CloudStorageSasService::Read(std::string path, Progress progress, CancellationToken token)
{
    auto access = co_await sasProviderService->RequestReadAccess(path, progress, token);
    co_return co_await blobStorageService->Read(access.Token, progress, token);
}
Task<UpdateResult> CloudStorageSasService::Update(UpdateRequest update, std::string path, Progress progress, CancellationToken token)
{
    // A blank identifier is noticed only by the blob service, thus after the grant has been
    // fetched.
    auto access = co_await sasProviderService->RequestWriteAccess(path, progress, token);
    co_return co_await blobStorageService->Update(update, access.Token, progress, token);
}
Task<> CloudStorageSasService::Delete(std::string path, std::string identifier, Progress progress, CancellationToken token)
{
    auto access = co_await sasProviderService->RequestDeleteAccess(path, progress, token);
    co_await blobStorageService->Delete(access.Token, identifier, progress, token);
}
Task<MetadataResult> CloudStorageSasService::GetMetadata(std::string path, Progress progress, CancellationToken token)
{
    // There is no separate grant for metadata: the one for reading covers the HEAD request.
    auto access = co_await sasProviderService->RequestReadAccess(path, progress, token);
    co_return co_await blobStorageService->GetMetadata(access.Token, progress, token);
}
}
