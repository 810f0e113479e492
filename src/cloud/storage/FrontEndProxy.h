#pragma once
#include "cloud/storage/CloudStorage.h"

// All goes through one service: data as base64 in JSON, a version known by the MD5 of its data
namespace Tamboro::CloudStorage::FrontEndProxy {
class CloudStorageFrontEndProxyServiceBase : public Service, public virtual ICloudStorageService {
public:
    Task<UpdateResult> Create(CreateRequest create, std::string resourcePath, Progress progress, CancellationToken token) override;
    Task<ReadResult> Read(std::string resourcePath, Progress progress, CancellationToken token) override;
    Task<UpdateResult> Update(UpdateRequest update, std::string resourcePath, Progress progress, CancellationToken token) override;
    Task<> Delete(std::string resourcePath, std::string identifier, Progress progress, CancellationToken token) override;
    Task<MetadataResult> GetMetadata(std::string resourcePath, Progress progress, CancellationToken token) override;
    Task<MetadataListResult> GetMetadataList(Progress progress, CancellationToken token) override;
protected:
    CloudStorageFrontEndProxyServiceBase(std::string uri, int timeout) : Service(std::move(uri), timeout) {}
    std::string StorageVersion() const override { return "v1/storage"; }
};
class CloudStorageFrontEndProxyWithAuthTokenService : public CloudStorageFrontEndProxyServiceBase {
public:
    CloudStorageFrontEndProxyWithAuthTokenService(std::string token, std::string uri) : CloudStorageFrontEndProxyServiceBase(std::move(uri), 20), Token(std::move(token)) {}
    const std::string Token;
protected:
    std::vector<std::pair<std::string, std::string>> GetHeaders() override { return {{"authorization", "bearer " + Token}}; }
};
namespace MetadataHolderExtensions {
    // Callers find the tag of the version under "identifier"
    template<class T> T& PatchMD5HashIdentifier(T& holder)
    {
        std::string tag = CloudStorage::MetadataHolderExtensions::GetMD5Hash(holder);      // a copy: a new entry moves the others
        holder.metadata["identifier"] = std::move(tag);
        return holder;
    }
}
}
