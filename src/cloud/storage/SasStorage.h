/*
 * Splits storage access into a provider that grants addresses, a blob service that works on them,
 * and a class that combines both behind the general storage interface. Resource paths are for the
 * provider; the blob service gets the tokens that came back as its URIs. The combining class knows
 * both helpers by interface alone, so either can be exchanged without touching the other. A
 * listing is the exception to the two steps, as the provider answers it by itself.
 */
#pragma once
#include "cloud/storage/CloudStorage.h"

// Each access is granted by an address that a provider signs; the bytes then travel between app and blob storage
namespace Tamboro::CloudStorage::SasProvider {
// Each grant is for one resource and one kind of access, so its token has to be used with the
// matching blob call: a read grant with Read or GetMetadata, a write grant with Update.
struct ISasProviderService {
    virtual ~ISasProviderService() = default;
    // Default arguments go by the static type. Calls through this interface may leave out progress
    // and token; calls on SasProviderService itself must give both, because its overrides declare
    // no defaults.
    virtual Task<SasResult> RequestReadAccess(std::string resourcePath, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
    virtual Task<SasResult> RequestCreateAccess(std::string resourcePath, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
    virtual Task<SasResult> RequestWriteAccess(std::string resourcePath, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
    virtual Task<SasResult> RequestDeleteAccess(std::string resourcePath, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
    virtual Task<MetadataListResult> ListAll(Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
};
// The constructor is protected, so this serves as a base. A derived class that overrides
// GetHeaders has to start from the list returned here, or the client id is lost.
class SasProviderService : public Service, public virtual ISasProviderService {
public:
    // The verb tells the provider which access is wanted: GET for reading, POST for creating, PUT
    // for writing, DELETE for deleting. The path is the same in each case.
    Task<SasResult> RequestReadAccess(std::string path, Progress progress, CancellationToken token) override { return RequestAccess("GET", std::move(path), std::move(progress), std::move(token)); }
    Task<SasResult> RequestCreateAccess(std::string path, Progress progress, CancellationToken token) override { return RequestAccess("POST", std::move(path), std::move(progress), std::move(token)); }
    Task<SasResult> RequestWriteAccess(std::string path, Progress progress, CancellationToken token) override { return RequestAccess("PUT", std::move(path), std::move(progress), std::move(token)); }
    Task<SasResult> RequestDeleteAccess(std::string path, Progress progress, CancellationToken token) override { return RequestAccess("DELETE", std::move(path), std::move(progress), std::move(token)); }
    Task<MetadataListResult> ListAll(Progress progress, CancellationToken token) override;
protected:
    SasProviderService(std::string uri, int timeout);
    std::string StorageVersion() const override { return "v2/storage"; }
    std::vector<std::pair<std::string, std::string>> GetHeaders() override { return {{"X-ClientId", clientId}}; }
private:
    Task<SasResult> RequestAccess(std::string method, std::string path, Progress progress, CancellationToken token);
    // Drawn once in the constructor, so requests of one object share it and a new object gets
    // another.
    std::string clientId;                                  // of this object
};
// Adds the bearer token to the headers of the provider's requests. The token is set at
// construction and this class offers no way to change it, so another token takes another object.
class SasProviderWithAuthTokenService : public SasProviderService {
public:
    SasProviderWithAuthTokenService(std::string token, std::string uri, int timeout = 20) : SasProviderService(std::move(uri), timeout), token(std::move(token)) {}
protected:
    std::vector<std::pair<std::string, std::string>> GetHeaders() override;
private:
    std::string token;
};

// Works on ready addresses and knows nothing of grants. The identifier for Update and Delete is
// the "identifier" in the metadata that an earlier read or write returned.
struct IBlobStorageService {
    virtual ~IBlobStorageService() = default;
    virtual Task<UpdateResult> Create(CreateRequest create, std::string uri, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
    virtual Task<ReadResult> Read(std::string uri, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
    virtual Task<UpdateResult> Update(UpdateRequest update, std::string uri, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
    virtual Task<> Delete(std::string uri, std::string identifier, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
    virtual Task<MetadataResult> GetMetadata(std::string uri, Progress progress = {}, CancellationToken cancellationToken = {}) = 0;
};
// Not derived from Service, since there is no base address to keep: each call brings a full one,
// and that address also carries the permission. No sign-in header is added here.
class BlobStorageService : public Shared, public IBlobStorageService {
public:
    explicit BlobStorageService(int timeout = 20) : timeout(timeout) {}
    Task<UpdateResult> Create(CreateRequest create, std::string uri, Progress progress, CancellationToken token) override;
    Task<ReadResult> Read(std::string uri, Progress progress, CancellationToken token) override;
    Task<UpdateResult> Update(UpdateRequest update, std::string uri, Progress progress, CancellationToken token) override;
    Task<> Delete(std::string uri, std::string identifier, Progress progress, CancellationToken token) override;
    Task<MetadataResult> GetMetadata(std::string uri, Progress progress, CancellationToken token) override;
private:
    using Headers = std::vector<std::pair<std::string, std::string>>;
    // Expects the condition to be among the headers already and appends the metadata and the blob
    // type to them.
    Task<UpdateResult> PutRequest(Bytes file, std::string contentType, MetadataMap metadata, std::string uri, Headers headers, Progress progress, CancellationToken token);
    WebRequest BuildRequest(const std::string& method, const std::string& uri, const Headers& headers = {}) const;
    int timeout;
};

// Holds no grants between calls. Each operation fetches its own, so a token that has run out is
// not used again by a later call.
class CloudStorageSasService : public Shared, public virtual ICloudStorageService {
public:
    // Both pointers must be set, as the methods dereference them without a check.
    CloudStorageSasService(std::shared_ptr<ISasProviderService> sasProviderService, std::shared_ptr<IBlobStorageService> blobStorageService) : sasProviderService(std::move(sasProviderService)), blobStorageService(std::move(blobStorageService)) {}
    Task<UpdateResult> Create(CreateRequest create, std::string resourcePath, Progress progress, CancellationToken token) override;
    Task<ReadResult> Read(std::string resourcePath, Progress progress, CancellationToken token) override;
    Task<UpdateResult> Update(UpdateRequest update, std::string resourcePath, Progress progress, CancellationToken token) override;
    Task<> Delete(std::string resourcePath, std::string identifier, Progress progress, CancellationToken token) override;
    Task<MetadataResult> GetMetadata(std::string resourcePath, Progress progress, CancellationToken token) override;
    // A listing concerns no single blob, so there is no address to ask for.
    Task<MetadataListResult> GetMetadataList(Progress progress, CancellationToken token) override { return sasProviderService->ListAll(std::move(progress), std::move(token)); }
private:
    std::shared_ptr<ISasProviderService> sasProviderService;
    std::shared_ptr<IBlobStorageService> blobStorageService;
};
}
