/*
 * Joins cloud storage to the family's login. CloudStorageService builds its base from two parts
 * with the same timeout: a SasProviderService, which adds the login's token to its request
 * headers, and a BlobStorageService. It also offers RefreshToken through
 * ICloudStorageServiceWithRefreshableToken.
 */
#pragma once
#include "cloud/storage/SasStorage.h"
#include "cloud/sync/CloudStorageSynchronizer.h"
#include "family/core/Session.h"
#include "family/login/ILoginAccessController.h"

// The children's games travel to the cloud as the family that is logged in
namespace Tamboro::Family::Synchronization {
class SasProviderService : public CloudStorage::SasProvider::SasProviderService {
public:
    // The base takes the address and the timeout; the provider stays here and must not be null,
    // since GetHeaders calls it directly.
    SasProviderService(std::shared_ptr<IAuthorizationTokenProvider> authorizationTokenProvider, std::string uri, int timeout)
        : CloudStorage::SasProvider::SasProviderService(std::move(uri), timeout), authorizationTokenProvider(std::move(authorizationTokenProvider)) {}
protected:
    std::vector<std::pair<std::string, std::string>> GetHeaders() override;        // fail while nobody is logged in
private:
    std::shared_ptr<IAuthorizationTokenProvider> authorizationTokenProvider;
};
class CloudStorageService : public CloudStorage::SasProvider::CloudStorageSasService, public Tamboro::Synchronization::ICloudStorageServiceWithRefreshableToken {
public:
    static constexpr int timeout = 20;                     // seconds
    CloudStorageService(std::shared_ptr<Login::ILoginAccessController> loginAccessController, std::shared_ptr<IAuthorizationTokenProvider> authorizationTokenProvider, std::string url)
        : CloudStorageSasService(std::make_shared<SasProviderService>(std::move(authorizationTokenProvider), std::move(url), timeout), std::make_shared<CloudStorage::SasProvider::BlobStorageService>(timeout)),
          loginAccessController(std::move(loginAccessController)) {}
    Task<> RefreshToken(CancellationToken cancellationToken) override;
private:
    // Weak, since a shared pointer would close a circle in which login, profiles and storage keep
    // one another alive. Once the login is gone, RefreshToken throws Cancelled.
    std::weak_ptr<Login::ILoginAccessController> loginAccessController;            // holds the profiles, which are stored here
};
}
