/*
 * Declares three components whose plain void methods start asynchronous work. Most of the public
 * methods detach a private Task and don't wait for its end, so a caller gets no result and several
 * operations may overlap. What must last between calls, such as clients, the file's tag and the
 * cancellation source, is held in the members.
 */
#pragma once
#include "backend/oauth/OAuthRxManager.h"
#include "cloud/storage/FrontEndProxy.h"
#include "cloud/storage/SasStorage.h"
#include "engine/drawing/Picture.h"

// For trying the clients by hand against a real server: their buttons call them, the log tells what came of it
namespace Tamboro::CloudStorage::SasProvider::Demo {
class CloudStorageSasServiceDemo : public Component {      // every operation once, when it starts
    DESCRIBED(CloudStorageSasServiceDemo)
public:
    void Start() override { Detach(Run()); }
private:
    Task<> Run();
    Task<> Create();
    Task<> Upload();
    std::string GetPathToResource() const;
    // ETagCache is written by Create and Upload and read by Upload and Run; it is empty until a
    // write succeeds.
    std::string token, cloudStorageUri, ETagCache;
    std::shared_ptr<Picture> imageToUpload;
    std::shared_ptr<CloudStorageSasService> cloudStorageSasService;
};
}
namespace Tamboro::CloudStorage::FrontEndProxy::Demo {
class CloudStorageFrontEndProxyServiceDemo : public Component {
    DESCRIBED(CloudStorageFrontEndProxyServiceDemo)
public:
    void Start() override;
    void Upload() { Detach(DoUpload()); }
    void Download() { Detach(DoDownload()); }
    void Delete() { Detach(DoDelete()); }
    void Peek() { Detach(DoPeek()); }
    void List() { Detach(DoList()); }
private:
    Task<> DoUpload();
    Task<> DoDownload();
    Task<> DoDelete();
    Task<> DoPeek();
    Task<> DoList();
    std::string Path() const;
    std::string token;
    std::shared_ptr<Picture> imageToUpload;
    std::shared_ptr<Config::CloudStorageScriptableConfig> scriptableConfig;
    Config::CloudStorageConfig::StagingPhase stagingPhase = Config::CloudStorageConfig::StagingPhase::Local;
    // Null until Start has made it from token, scriptableConfig and stagingPhase.
    std::shared_ptr<CloudStorageFrontEndProxyWithAuthTokenService> cloudStorage;
};
}
namespace Nimbal::Backend::OAuth {
class RxButtonFunction : public Component {
    DESCRIBED(RxButtonFunction)
public:
    // Each login gets a new source, because a cancelled one stays cancelled and would end the next
    // login at once.
    void rxAuthenticate() { authentication = CancellationSource(); Detach(Show(rxManager->Authenticate(authentication.Token()))); }
    // Reaches the login begun last; refresh and revoke don't use this source.
    void rxCancelAuthenticate() { authentication.Cancel(); }
    void rxRefresh() { Detach(Show(rxManager->RefreshToken({}))); }
    void rxRevoke() { Detach(Revoke()); }
private:
    Task<> Show(Task<std::shared_ptr<AuthorizationToken>> task);
    Task<> Revoke();
    Ref<OAuthRxManager> rxManager;
    CancellationSource authentication;
};
}
