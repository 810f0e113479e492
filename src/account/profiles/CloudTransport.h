/*
 * Puts a signature on the storage clients and gives each profile a storage of its own. The clients
 * keep an authenticator and ask it for headers whenever they need them. A profile's storage sets
 * its own token holder as that authenticator and forwards the storage calls to the client. When a
 * token is refreshed only the text in the holder changes, and since holder and client share it,
 * the next signature has the new token.
 */
#pragma once
#include "backend/userbackend/UserServices.h"
#include "cloud/profiles/Profile.h"
#include "cloud/storage/CloudStorageStubs.h"
#include "cloud/storage/FrontEndProxy.h"
#include "cloud/storage/SasStorage.h"
#include "cloud/sync/CloudStorageSynchronizer.h"

// How a profile reaches its place in the cloud: signed with a token of its own, which the account server gives
namespace Veltrix::AccountServices::Profiles::Synchronization::CloudStorage {
using namespace Tamboro::CloudStorage;
using Nimbal::Backend::UserBackend::IAuthenticable;
using Nimbal::Backend::UserBackend::IAuthenticator;
using Headers = std::vector<std::pair<std::string, std::string>>;

// The virtual base lets a class join this interface with a client: if the client derives virtually
// from the same service, both share one base and the client's methods serve for it.
struct IAuthenticableCloudStorageService : virtual ICloudStorageService, IAuthenticable {};
struct IAuthenticableSasProviderService : virtual SasProvider::ISasProviderService, IAuthenticable {};

// Requests of these clients are signed by what was set last
template<class Client, class Interface> class Signed : public Client, public Interface {
public:
    using Client::Client;
    // Returns the shared authenticator itself, or null when none was set.
    std::shared_ptr<IAuthenticator> Authenticator() const override { return authenticator; }
    void SetAuthenticator(std::shared_ptr<IAuthenticator> a) override { authenticator = std::move(a); }
protected:
    // The headers are made afresh on each call, so a change inside the authenticator shows in the
    // next signature. Without an authenticator the list is empty and the request goes out
    // unsigned.
    Headers Signature() const
    {
        WebHeaders headers;
        if (authenticator) authenticator->AuthenticateRequestHeaders(headers);
        return headers.all;
    }
private:
    std::shared_ptr<IAuthenticator> authenticator;
};
class AuthenticableSasProviderService : public Signed<SasProvider::SasProviderService, IAuthenticableSasProviderService> {
public:
    AuthenticableSasProviderService(std::string uri, int timeout) : Signed(std::move(uri), timeout) {}
protected:
    Headers GetHeaders() override;                         // the client's own, then the signature
};
// Keeps no authenticator of its own but passes it to the SAS provider. The blob storage service is
// not given it here.
class AuthenticableCloudStorageSasService : public SasProvider::CloudStorageSasService, public IAuthenticableCloudStorageService {
public:
    // The base class is initialized before the member, so it gets its copy of the provider first
    // and the move afterwards takes nothing from it.
    AuthenticableCloudStorageSasService(std::shared_ptr<SasProvider::IBlobStorageService> blobStorageService, std::shared_ptr<IAuthenticableSasProviderService> provider)
        : CloudStorageSasService(provider, std::move(blobStorageService)), authenticableSasProviderService(std::move(provider)) {}
    std::shared_ptr<IAuthenticator> Authenticator() const override { return authenticableSasProviderService->Authenticator(); }
    void SetAuthenticator(std::shared_ptr<IAuthenticator> a) override { authenticableSasProviderService->SetAuthenticator(std::move(a)); }
private:
    // The same object that the base class uses, kept under the type that can be signed.
    std::shared_ptr<IAuthenticableSasProviderService> authenticableSasProviderService;
};
class AuthenticableCloudStorageFrontEndProxyService : public Signed<FrontEndProxy::CloudStorageFrontEndProxyServiceBase, IAuthenticableCloudStorageService> {
public:
    explicit AuthenticableCloudStorageFrontEndProxyService(std::string uri, int timeout = 20) : Signed(std::move(uri), timeout) {}
protected:
    // The signature is all there is: unlike the SAS provider above, this does not add the base
    // client's headers.
    Headers GetHeaders() override { return Signature(); }
};
// Accepts and keeps an authenticator like the real clients, so it can take their place in a
// profile's storage.
class AuthenticableCloudStorageServiceStub : public Signed<Stubs::CloudStorageServiceStub, IAuthenticableCloudStorageService> { public: using Signed::Signed; };

// Where below its profile's place a resource lies
struct IProfileCloudResourcePathProvider {
    virtual ~IProfileCloudResourcePathProvider() = default;
    // The result may depend on the profile, the resource or both; an implementation is free to
    // ignore one.
    virtual std::string GetRemoteResourcePath(const Tamboro::Profiles::IProfile& profile, const std::string& resource) const = 0;
};
struct ApplicationBundleIdentifierCloudResourcePathProvider : IProfileCloudResourcePathProvider {
    std::string GetRemoteResourcePath(const Tamboro::Profiles::IProfile& profile, const std::string& resource) const override;
};

// One profile's storage. Its first request has no token yet: the refusal leads to one.
class ProfileCloudStorageService : public Shared, public Tamboro::Synchronization::ICloudStorageServiceWithRefreshableToken {
public:
    // The service must not be shared between profiles: it signs by the authenticator set last, so
    // the profile made later would sign for the earlier one too.
    ProfileCloudStorageService(Tamboro::Profiles::AnyProfile profile, std::shared_ptr<IAuthenticableCloudStorageService> service, std::shared_ptr<IAuthenticator> authenticator,
        std::shared_ptr<Nimbal::Backend::UserBackend::IExternalAuthorizationProviderService> authProvider);
    // Refers to the living token, so a reference kept across RefreshToken shows the new text. Copy
    // it to compare old with new.
    const std::string& Token() const { return signature->token; }
    // False until a refresh has stored a token that is not empty.
    bool CanAuthenticate() const { return signature->CanAuthenticate(); }
    // If the provider fails or its answer is refused, this throws and the old token stays.
    Task<> RefreshToken(CancellationToken cancellationToken) override;
    // This and the storage calls below go straight to the service. None of them fetches a token or
    // tries again: the caller has to meet a refusal with RefreshToken and then repeat the request.
    Task<UpdateResult> Create(CreateRequest create, std::string path, Progress progress, CancellationToken token) override { return service->Create(std::move(create), std::move(path), std::move(progress), std::move(token)); }
    Task<ReadResult> Read(std::string path, Progress progress, CancellationToken token) override { return service->Read(std::move(path), std::move(progress), std::move(token)); }
    Task<UpdateResult> Update(UpdateRequest update, std::string path, Progress progress, CancellationToken token) override { return service->Update(std::move(update), std::move(path), std::move(progress), std::move(token)); }
    Task<> Delete(std::string path, std::string identifier, Progress progress, CancellationToken token) override { return service->Delete(std::move(path), std::move(identifier), std::move(progress), std::move(token)); }
    Task<MetadataResult> GetMetadata(std::string path, Progress progress, CancellationToken token) override { return service->GetMetadata(std::move(path), std::move(progress), std::move(token)); }
    Task<MetadataListResult> GetMetadataList(Progress progress, CancellationToken token) override { return service->GetMetadataList(std::move(progress), std::move(token)); }
private:
    struct Bearer : IAuthenticator {                       // held by the client too, which outlives its last request
        std::string token;
        bool CanAuthenticate() const override { return !token.empty(); }
        // The token is read at the moment of signing. With the token "abc" the value is "Bearer
        // abc"; before the first refresh nothing follows the word.
        void AuthenticateRequestHeaders(WebHeaders& headers) override { headers.Set("Authorization", "Bearer " + token); }
    };
    // Kept whole because its id is asked for anew at each refresh.
    Tamboro::Profiles::AnyProfile profile;
    std::shared_ptr<IAuthenticableCloudStorageService> service;
    std::shared_ptr<Nimbal::Backend::UserBackend::IExternalAuthorizationProviderService> authProvider;
    // Made before the constructor's body runs, which hands it to the service. RefreshToken must
    // change the token inside it and not replace the object, or the service would go on signing
    // with the old one.
    std::shared_ptr<Bearer> signature = std::make_shared<Bearer>();
};

// Gives tokens to the profiles that it lists
class ExternalAuthorizationProviderStub : public Nimbal::Backend::UserBackend::IExternalAuthorizationProviderService, public IAuthenticable, public Shared {
public:
    struct Entry { std::string userId, authToken; };
    std::vector<Entry> entries;
    const std::vector<Entry>& Entries() const { return entries; }
    // Replaces the whole list; ids that are not in the new one are unknown from then on.
    void SetEntries(std::vector<Entry> all) { entries = std::move(all); }
    std::shared_ptr<IAuthenticator> Authenticator() const override { return authenticator; }
    // Kept only to be handed back: the lookup of tokens does not consult it.
    void SetAuthenticator(std::shared_ptr<IAuthenticator> a) override { authenticator = std::move(a); }
    Task<std::string> GetAuthorizationToken(std::string userId, CancellationToken cancellationToken) override;
private:
    std::shared_ptr<IAuthenticator> authenticator;
};
}
