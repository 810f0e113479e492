/*
 * Sends a picture's raw pixels through two storage clients, tries the login manager, and logs the
 * results. The signed-address demo is one sequence: Run awaits Create and Upload, which pass the
 * file's tag on through ETagCache, then reads, lists and deletes. The proxy demo has separate
 * operations that share only the client made in Start; each works out path and hash from the
 * picture again. The login part awaits a token or a revocation and logs it.
 */
#include "authoring/ServiceDemos.h"
#include "engine/base/Format.h"
#include "engine/base/Unicode.h"
#include "engine/device/Device.h"
#include "engine/web/Url.h"

namespace Tamboro::CloudStorage {
using namespace Utilities;
// Four values per pixel in the order r, g, b, a, with no header: a picture of 2 by 2 gives 16.
// Width and height are not in the data, so a reader can't rebuild the picture from it alone.
static Bytes RawData(const Picture& picture)
{
    Bytes data;
    for (auto& p : picture.Pixels()) data.insert(data.end(), {p.r, p.g, p.b, p.a});
    return data;
}
static void Show(const MetadataMap& metadata) { for (auto& [key, value] : metadata.items) Log::Info(key + " : " + value); }
// Logs the size in place of the content, then the metadata.
static void Show(const ReadResult& read)
{
    Log::Info("File: " + std::to_string(read.File.size()) + " bytes");
    Show(read.metadata);
}
static void Show(const MetadataListResult& list)
{
    for (auto& [path, entry] : list.Inventory.items) {
        Log::Info(path);
        Show(entry.metadata);
    }
}
// Makes three entries numbered from `first`: Additional(4, "string4") fills additionalprop4 to
// additionalprop6. Create starts at 1 and Upload at 4, so the log shows which of them wrote the
// metadata.
static MetadataMap Additional(int first, const char* value)
{
    MetadataMap map;
    for (int i = first; i < first + 3; ++i) map["additionalprop" + std::to_string(i)] = value;       // the store takes small letters only
    return map;
}

// ---- signed addresses ---------------------------------------------------------------------------
namespace SasProvider::Demo {
using Demo_ = CloudStorageSasServiceDemo;
// Only the package id is put in small letters; the picture's name goes to Url::Encode as it is.
// Each operation must use this same path to reach the same file.
std::string Demo_::GetPathToResource() const { return Unicode::Lower(Device::PackageId()) + "/profile1/" + Url::Encode(imageToUpload->name); }
Task<> Demo_::Run()
{
    cloudStorageSasService = std::make_shared<CloudStorageSasService>(std::make_shared<SasProviderWithAuthTokenService>(token, cloudStorageUri, 20), std::make_shared<BlobStorageService>(20));
    Progress none;
    auto path = GetPathToResource();
    auto end = Token();
    // A failure of Create or Upload is logged and the run goes on. The steps after them have no
    // such catch: if one fails, Run ends there and the file is not deleted.
    try { co_await Create(); } catch (...) { Log::Failure(std::current_exception()); }
    try { co_await Upload(); } catch (...) { Log::Failure(std::current_exception()); }
    Log::Info("Try Download");
    auto read = co_await cloudStorageSasService->Read(path, none, end);
    Show(read);
    Log::Info("Try Get Metadata");
    auto metadata = co_await cloudStorageSasService->GetMetadata(path, none, end);
    Show(metadata.metadata);
    Log::Info("Try List");
    auto list = co_await cloudStorageSasService->GetMetadataList(none, end);
    Show(list);
    Log::Info("Try Delete");
    // Needs the tag from the last write that succeeded, so it must come after Create and Upload.
    co_await cloudStorageSasService->Delete(path, ETagCache, none, end);
}
Task<> Demo_::Create()
{
    Log::Info("Try Create");
    CreateRequest create;
    create.File = RawData(*imageToUpload);
    create.Metadata = Additional(1, "string1");
    Progress none;
    Log::Info("Uploading to: " + GetPathToResource());
    auto stored = co_await cloudStorageSasService->Create(create, GetPathToResource(), none, Token());
    Log::Info("File successfully created.");
    Show(stored.metadata);
    // Kept for Upload, which names the stored file's state by it.
    ETagCache = MetadataHolderExtensions::GetETag(stored);
}
Task<> Demo_::Upload()
{
    Log::Info("Try Upload");
    UpdateRequest update;
    // Still empty if Create has failed, since nothing else sets it before.
    update.Identifier = ETagCache;
    update.File = RawData(*imageToUpload);
    update.Metadata = Additional(4, "string4");
    Progress none;
    Log::Info("Uploading to: " + GetPathToResource());
    auto stored = co_await cloudStorageSasService->Update(update, GetPathToResource(), none, Token());
    Log::Info("File successfully uploaded.");
    Show(stored.metadata);
    // Replaces the tag from Create, because the update has changed the file. Delete at the end of
    // Run sends this one.
    ETagCache = MetadataHolderExtensions::GetIdentifier(stored);
}
DESCRIBE(CloudStorageSasServiceDemo, Component) { FIELDS(token, cloudStorageUri, imageToUpload) }
}

// ---- the proxy --------------------------------------------------------------------------------------
namespace FrontEndProxy::Demo {
using Demo_ = CloudStorageFrontEndProxyServiceDemo;
// Takes a fraction, not a percentage: 0.5 is logged as 50.00 %.
static void Report(float part) { Log::Info("Progress: " + Format("{0:0.00} %", part * 100)); }
std::string Demo_::Path() const { return "profile1/" + Url::Encode(imageToUpload->name); }
// The operations below use this client without a check, so Start must have run before a button
// calls them. The address is chosen here once; a later change of stagingPhase doesn't reach the
// client.
void Demo_::Start() { cloudStorage = std::make_shared<CloudStorageFrontEndProxyWithAuthTokenService>(token, scriptableConfig->config.GetUri(stagingPhase)); }
Task<> Demo_::DoUpload()
{
    Log::Info("Uploading to: " + Path());
    UpdateRequest update;
    update.File = RawData(*imageToUpload);
    // The identifier is the hash of the very bytes being sent, so no tag has to be remembered
    // between operations.
    update.Identifier = MD5Utility::CalculateHexEncodedMD5Hash(update.File);
    update.Metadata = Additional(1, "string");
    Progress report = Report;
    auto stored = co_await cloudStorage->Update(update, Path(), report, Token());
    Log::Info("File successfully uploaded to: " + stored.PathToResource);
}
Task<> Demo_::DoDownload()
{
    Log::Info("Downloading file from " + Path());
    Progress report = Report;
    auto read = co_await cloudStorage->Read(Path(), report, Token());
    Show(read);
}
Task<> Demo_::DoDelete()
{
    Log::Info("Deleting file at " + Path());
    Progress none;
    // Hashes the picture again to get the identifier DoUpload sent. This matches only while
    // imageToUpload is still the picture that was uploaded.
    co_await cloudStorage->Delete(Path(), MD5Utility::CalculateHexEncodedMD5Hash(RawData(*imageToUpload)), none, Token());
}
Task<> Demo_::DoPeek()
{
    Log::Info("Peek at: " + Path());
    Progress none;
    // Asks for the metadata alone, without the file's content.
    auto found = co_await cloudStorage->GetMetadata(Path(), none, Token());
    Show(found.metadata);
}
Task<> Demo_::DoList()
{
    Log::Info("Listing files in cloud storage");
    Progress none;
    auto list = co_await cloudStorage->GetMetadataList(none, Token());
    Show(list);
}
DESCRIBE(CloudStorageFrontEndProxyServiceDemo, Component)
{
    FIELDS(token, imageToUpload, scriptableConfig, stagingPhase)
    METHOD(Upload) METHOD(Download) METHOD(Delete) METHOD(Peek) METHOD(List)
}
}
}

// ---- logins ---------------------------------------------------------------------------------------------
namespace Nimbal::Backend::OAuth {
// Takes a request already made, so login and refresh share the wait and the log line. A null token
// is logged as "none"; a failed request throws at the await and logs nothing here.
Task<> RxButtonFunction::Show(Task<std::shared_ptr<AuthorizationToken>> task)
{
    auto granted = co_await task;
    Log::Info("Token : " + (granted ? granted->ToString() : "none"));
}
Task<> RxButtonFunction::Revoke()
{
    bool revoked = co_await rxManager->RevokeToken(Token());
    Log::Info(Format("TokenRevoked : {0}", revoked));
}
DESCRIBE(RxButtonFunction, Component) { FIELDS(rxManager) METHOD(rxAuthenticate) METHOD(rxCancelAuthenticate) METHOD(rxRefresh) METHOD(rxRevoke) }
}
