/*
 * Defines the contract of a cloud store and what its implementations share: request and result
 * models, exceptions, limits, configuration and the base class for REST clients. Callers work
 * against ICloudStorageService, whose operations are coroutines that return a model or throw one
 * of the exceptions. An identifier read from a resource's metadata goes back in with Update or
 * Delete, and so guards against overwriting a version the caller hasn't seen. The configuration
 * picks one of three addresses by stage.
 */
#pragma once
#include "cloud/storage/Metadata.h"
#include "engine/content/Content.h"
#include "engine/web/Web.h"
#include <optional>

// Resources in the cloud: bytes with texts beside them, each under a path
namespace Tamboro::CloudStorage {
using Progress = std::function<void(float)>;               // 0 to 1
namespace Constants {
    namespace Header { constexpr const char *Metadata = "x-ms-meta-", *BlobType = "x-ms-blob-type", *IfMatch = "if-match", *ContentLength = "content-length", *LastModified = "last-modified", *ContentMD5 = "content-md5", *ETag = "etag", *CreatedOn = "createdon", *ContentType = "content-type"; }
    namespace Error { constexpr const char* RequestTimeout = "Request timeout"; }
}
namespace Models {
// Metadata is optional so that "none given" differs from "an empty set given". CreateOrUpdate
// carries that difference over into the UpdateRequest.
struct CreateRequest { Bytes File; std::string ContentType = "application/octet-stream"; std::optional<MetadataMap> Metadata; };
struct UpdateRequest { std::string Identifier; Bytes File; std::string ContentType = "application/octet-stream"; std::optional<MetadataMap> Metadata; };     // of the version that it replaces
struct DeleteRequest { std::string Md5HashOfFileToDelete; };
// Owns its map, so a result stays valid after the reply or the stored resource it was made from is
// gone. ReadResult and UpdateResult inherit this and add their own part.
struct MetadataResult : IMetadataHolder {
    MetadataMap metadata;
    explicit MetadataResult(MetadataMap m = {}) : metadata(std::move(m)) {}
    const MetadataMap& Metadata() const override { return metadata; }
};
struct ReadResult : MetadataResult { Bytes File; };
struct UpdateResult : MetadataResult { std::string PathToResource; };
struct MetadataListResult { TextMap<MetadataResult> Inventory; };      // by path
struct SasResult { std::string Token; };                   // an address that grants one access

struct CloudStorageExceptionBase : Failure {
    using Failure::Failure;
    // Searches the chain of inner failures for the web error behind this one. Null when there is
    // no inner failure, as with exceptions thrown by the Assert functions, so check before use.
    const WebError* WebRequestException() const { return inner ? FindFailure<WebError>(inner) : nullptr; }
};
struct CloudStorageBackendException : CloudStorageExceptionBase {      // the store refused
    // The HTTP status. Callers branch on it, as IdentifierOf does with 404; the limit checks fill
    // it with 413 or 414 without any request having been made.
    int32_t StatusCode;
    CloudStorageBackendException(int32_t status, const std::string& message, std::exception_ptr inner = nullptr) : CloudStorageExceptionBase(message, std::move(inner)), StatusCode(status) {}
};
struct CloudStorageNetworkException : CloudStorageExceptionBase {      // nobody answered
    using CloudStorageExceptionBase::CloudStorageExceptionBase;
    // Compares the whole text, so it depends on the wording of the web layer. SendRequest leaves
    // that wording alone when the reply has no body; with a body appended, the text would no
    // longer match.
    bool IsTimeoutError() const { return std::string_view(what()) == Constants::Error::RequestTimeout; }
};
struct CloudStorageConflictException : CloudStorageExceptionBase { explicit CloudStorageConflictException(const std::string& message) : CloudStorageExceptionBase(message) {} };
}
using namespace Models;

// A missing resource fails with 404, a write over another version than the one last seen with 412. Nothing is tried twice here.
struct ICloudStorageService {
    virtual ~ICloudStorageService() = default;
    // Parameters are taken by value because these are coroutines: a reference could outlive its
    // argument while the call is suspended. An omitted Progress is an empty function, which throws
    // when called, so an implementation has to test it first.
    virtual Task<UpdateResult> Create(CreateRequest create, std::string resourcePath, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
    virtual Task<ReadResult> Read(std::string resourcePath, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
    virtual Task<UpdateResult> Update(UpdateRequest update, std::string resourcePath, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
    virtual Task<> Delete(std::string resourcePath, std::string identifier, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
    virtual Task<MetadataResult> GetMetadata(std::string resourcePath, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
    virtual Task<MetadataListResult> GetMetadataList(Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
};
namespace CloudStorageServiceExtensions {
    Task<> SafeDelete(std::shared_ptr<ICloudStorageService> service, std::string resourcePath, CancellationToken cancellationToken = {});        // also what isn't there
    Task<UpdateResult> CreateOrUpdate(std::shared_ptr<ICloudStorageService> service, CreateRequest request, std::string resourcePath, Progress progress = {}, CancellationToken cancellationToken = {});
}

namespace Utilities {
namespace CloudStorageUtility {
    // Both limits are inclusive: the checks use "greater than", so a body of exactly 32000000
    // bytes passes and one byte more fails with 413.
    constexpr size_t uriMaxLenght = 896, maxRequestBodySize = 32000000;
    inline std::string SerializeDateTime(DateTime t) { return t.FullIsoText(); }
    DateTime DeserializeDateTime(const std::string& text);
    void AssertUriLength(const std::string& resourcePath);
    void AssertRequestBodySize(const Bytes& data);
    void AssertKeysAreLowerCase(const MetadataMap& metadata);
    // Takes the failure as a pointer beside the error itself, so that the original exception can
    // be nested whole. Call it inside the handler, with std::current_exception().
    std::exception_ptr ParseBackendException(const WebError& e, std::exception_ptr failure);
}
namespace EncodingUtility {
    inline Bytes GetBytes(std::string_view text) { return {text.begin(), text.end()}; }
    // Copies byte for byte without checking the encoding, so zero bytes and invalid UTF-8 survive.
    // The MD5 functions rely on this to hash the exact content.
    inline std::string GetString(const Bytes& bytes) { return {bytes.begin(), bytes.end()}; }
}
namespace MD5Utility {
    std::string CalculateHexEncodedMD5Hash(const Bytes& data);
    std::string CalculateBase64EncodedMD5(const Bytes& data);
}
// Replies of the services; names of members count without letter case
MetadataListResult ReadListResult(const std::string& json);
ReadResult ReadReadResult(const std::string& json);
UpdateResult ReadUpdateResult(const std::string& json);
}

namespace Config {
// Where the storage is, for each stage of the app's life
enum class StagingPhase { Local, Development, Production };
struct ICloudStorageConfig {
    virtual ~ICloudStorageConfig() = default;
    // These return references into the configuration, so an implementation has to hold the strings
    // as members and can't compose them on the fly.
    virtual const std::string& AuthToken() const = 0;
    virtual const std::string& Uri() const = 0;            // at present
    virtual const std::string& GetUri(StagingPhase phase) const = 0;
};
struct CloudStorageConfig : ICloudStorageConfig {
    using StagingPhase = Config::StagingPhase;
    std::string authToken, localUri, developmentUri, productionUri;
    StagingPhase stagingPhase = StagingPhase::Local;
    const std::string& AuthToken() const override { return authToken; }
    void SetAuthToken(std::string token) { authToken = std::move(token); }
    const std::string& Uri() const override { return GetUri(stagingPhase); }
    // Local is also the fallback for a value outside the enumeration. An address that was never
    // set comes back as an empty string, not as a failure.
    const std::string& GetUri(StagingPhase phase) const override { return phase == StagingPhase::Production ? productionUri : phase == StagingPhase::Development ? developmentUri : localUri; }
};
// The same configuration as a Settings object: it holds no values of its own and passes each
// question on to config.
struct CloudStorageScriptableConfig : Settings, ICloudStorageConfig {
    CloudStorageConfig config;
    const std::string& AuthToken() const override { return config.AuthToken(); }
    const std::string& Uri() const override { return config.Uri(); }
    const std::string& GetUri(StagingPhase phase) const override { return config.GetUri(phase); }
};
}

// What the clients of REST services share
class Service : public Shared {
public:
    static Task<WebReply> SendRequest(WebRequest request, Progress progress, CancellationToken cancellationToken);     // failures as above
protected:
    Service(std::string uri, int timeout) : uri(std::move(uri)), timeout(timeout) {}
    virtual std::string StorageVersion() const = 0;        // "v1/storage"
    // Called by BuildRequest once per request, so headers that change with time, such as a token,
    // are taken fresh and not kept from construction.
    virtual std::vector<std::pair<std::string, std::string>> GetHeaders() = 0;     // of each request anew
    WebRequest BuildRequest(const std::string& endpoint, const std::string& method, int timeout);
    std::string uri;
    // BuildRequest doesn't read this field: its parameter of the same name counts, so a client
    // passes this value on or gives another for a single call.
    int timeout;                                           // seconds
};
}
