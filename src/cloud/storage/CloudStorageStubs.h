#pragma once
#include "backend/BackendException.h"
#include "cloud/storage/CloudStorage.h"

// A cloud in memory, with a network that may be slow or broken
namespace Tamboro::CloudStorage::Stubs {
using Nimbal::Backend::HttpStatusCode;

struct Resource : IMetadataHolder {
    struct Pair { std::string key, value; };
    std::string authToken, path, data, identifier;         // whose it is, where, and the MD5 of what was written
    // The stored form. The map that Metadata() returns is derived from it, so changes go through
    // SetMetadata.
    std::vector<Pair> metadata;
    const MetadataMap& Metadata() const override;
    void SetMetadata(const MetadataMap& map);
    Bytes Data() const { return {data.begin(), data.end()}; }
    void SetData(const Bytes& bytes);                      // as text: what is no UTF-8 doesn't come back
private:
    mutable MetadataMap map;
};
using AnyResource = std::shared_ptr<Resource>;
struct ICloudStorageStub {
    virtual ~ICloudStorageStub() = default;
    virtual void Add(AnyResource resource) = 0;
    virtual void Remove(const AnyResource& resource) = 0;
    // The lookups below search this anew at each call and read through each pointer, so the vector
    // has to outlive the call and hold no null.
    virtual const std::vector<AnyResource>& All() const = 0;
    std::vector<AnyResource> GetResources(std::string_view authToken) const;
    AnyResource Get(std::string_view path) const;
    AnyResource Get(std::string_view path, std::string_view authToken) const;
    bool Contains(std::string_view path, std::string_view authToken) const { return Get(path, authToken) != nullptr; }
};
class CloudStorageStub : public ICloudStorageStub {
    DESCRIBED(CloudStorageStub)
public:
    using Resource = Stubs::Resource;
    void Add(AnyResource resource) override { resources.push_back(std::move(resource)); }
    // Removes by identity of the pointer: an equal copy of a resource isn't found. Pass a pointer
    // of your own, not a reference into All(), because erasing moves the elements during the
    // comparison.
    void Remove(const AnyResource& resource) override { std::erase(resources, resource); }
    const std::vector<AnyResource>& All() const override { return resources; }
private:
    std::vector<AnyResource> resources;
};
// The same store as a Settings object. Everything is forwarded to stub, which must not be null.
struct CloudStorageScriptableStub : Settings, ICloudStorageStub {
    std::shared_ptr<CloudStorageStub> stub = std::make_shared<CloudStorageStub>();
    void Add(AnyResource resource) override { stub->Add(std::move(resource)); }
    void Remove(const AnyResource& resource) override { stub->Remove(resource); }
    const std::vector<AnyResource>& All() const override { return stub->All(); }
};

struct INetworkStub {
    virtual ~INetworkStub() = default;
    float delay = 0.5f;                                    // seconds
    bool networkError = false;
    // A status that isn't a success makes calls fail with it until it is reset, by hand or through
    // singleError.
    HttpStatusCode httpStatusCode = HttpStatusCode::OK;
    bool singleError = false;                              // the next call fails, the one after it works
};
struct NetworkStub : INetworkStub { explicit NetworkStub(float seconds = 0.5f) { delay = seconds; } };

class CloudStorageServiceStub : public Shared, public virtual ICloudStorageService {
public:
    CloudStorageServiceStub(std::string authToken, std::shared_ptr<INetworkStub> networkStub, std::shared_ptr<ICloudStorageStub> storageStub)
        : NetworkStub(std::move(networkStub)), AuthToken(std::move(authToken)), storageStub(std::move(storageStub)) {}
    // The pointer is fixed but its fields may change at any time. EmulateNetwork dereferences it
    // without a check, so it must not be null.
    const std::shared_ptr<INetworkStub> NetworkStub;
    // Read after the simulated network wait, so a change also affects calls that are still
    // waiting.
    std::string AuthToken;                                 // as whom every operation acts
    // Added to the real clock; it shifts the "createdon" and "last-modified" that later writes
    // record.
    TimeSpan NowDateTimeOffset;                            // of the store's clock
    DateTime UtcNow() const { return DateTime::UtcNow() + NowDateTimeOffset; }
    // The overrides repeat no default arguments: progress and token can be left out only when
    // calling through ICloudStorageService.
    Task<UpdateResult> Create(CreateRequest create, std::string resourcePath, Progress progress, CancellationToken token) override;
    Task<ReadResult> Read(std::string resourcePath, Progress progress, CancellationToken token) override;
    Task<UpdateResult> Update(UpdateRequest update, std::string resourcePath, Progress progress, CancellationToken token) override;
    Task<> Delete(std::string resourcePath, std::string identifier, Progress progress, CancellationToken token) override;
    Task<MetadataResult> GetMetadata(std::string resourcePath, Progress progress, CancellationToken token) override;
    Task<MetadataListResult> GetMetadataList(Progress progress, CancellationToken token) override;
private:
    Task<> EmulateNetwork(CancellationToken token);
    Task<> EmulateProgress(Progress progress, float duration, CancellationToken token);
    void SetManagedMetadata(Resource& resource, bool isNew) const;
    AnyResource Find(const std::string& path, const std::string& missing) const;
    std::shared_ptr<ICloudStorageStub> storageStub;
};
}
