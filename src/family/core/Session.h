#pragma once
#include "backend/oauth/AuthorizationToken.h"
#include "engine/base/Events.h"
#include "family/core/BackendSettings.h"
#include "family/service/UserData.h"
#include "framework/persistence/DataPersistence.h"

namespace Tamboro::Family {
using Nimbal::Backend::OAuth::AuthorizationToken;

struct IUserIdProvider {
    virtual ~IUserIdProvider() = default;
    Event<const std::string&> OnUserIdModified;
    virtual std::string GetUserId() const = 0;
};
namespace Synchronization {
struct IAuthorizationTokenProvider {
    virtual ~IAuthorizationTokenProvider() = default;
    virtual std::shared_ptr<Family::AuthorizationToken> AuthorizationToken() const = 0;
};
}

// What the tablet remembers of the family's account; holds secrets
struct SessionData {
    std::string defaultUserId;                             // while nobody is logged in
    std::shared_ptr<AuthorizationToken> token;
    std::string deviceSecret, idToken;
    Family::BackendEnvironment backendEnvironment = Family::BackendEnvironment::production;
    int32_t sessionCount = 0;                              // how often the game has been entered from its start
    std::shared_ptr<Service::UserData> userData;

    std::string userId() const { return userData && userData->user ? userData->user->uuid : ""; }
    bool IsStubUser() const { return userData && userData->user && userData->user->IsStub(); }
    void GenerateDefaultUserId();
    std::string ToString() const;                          // for logs: without tokens and secrets
};

// Keeps that record. One lives as long as the app.
class Session : public Shared, public IUserIdProvider, public Synchronization::IAuthorizationTokenProvider, public IInitializable {
public:
    static constexpr const char* storageKey = "Session";
    explicit Session(std::shared_ptr<Nimbal::Persistence::IDataStorage> storage);
    const std::shared_ptr<Nimbal::Persistence::IDataStorage> Storage;
    std::shared_ptr<SessionData> Data = std::make_shared<SessionData>();
    bool IsDamaged() const { return isDamaged; }           // what was stored could not be read

    void Initialize() override { Load(); }
    void Load();                                           // one that can't be read counts as empty
    void Save();
    void Delete();                                         // with all that the family store holds; who calls it saves afterwards
    std::string GetUserId() const override;
    std::shared_ptr<Family::AuthorizationToken> AuthorizationToken() const override { return Data->token; }
    const std::string& DeviceSecret() const { return Data->deviceSecret; }
    const std::string& IdToken() const { return Data->idToken; }
    std::string ToString() const { return Data->ToString(); }
private:
    bool isDamaged = false;
};
}
