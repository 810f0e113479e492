#pragma once
#include "family/core/Session.h"

// The platform's apps on one tablet share their accounts: who is logged in to one need not type a password in the next
namespace Nimbal::TamboroSharedLogin {
struct ISharedLoginStorage {
    virtual ~ISharedLoginStorage() = default;
    virtual std::string GetUsersListJson() = 0;            // "" when there is none
    virtual void SetUsersListJson(const std::string& jsonString) = 0;
};
class SharedLoginStorage : public ISharedLoginStorage {
public:
    std::string GetUsersListJson() override;
    void SetUsersListJson(const std::string& jsonString) override;
};
class SharedLoginStorageStub : public ISharedLoginStorage {            // in memory
public:
    explicit SharedLoginStorageStub(std::string usersListJson = "") : usersListJson(std::move(usersListJson)) {}
    std::string GetUsersListJson() override { return usersListJson; }
    void SetUsersListJson(const std::string& jsonString) override { usersListJson = jsonString; }
private:
    std::string usersListJson;
};
}
namespace Tamboro::Family::Login {
using Nimbal::TamboroSharedLogin::ISharedLoginStorage;

struct SharedLoginOauthData {                              // holds secrets
    int64_t expires = 0;                                   // milliseconds since 1970
    std::string id_token, device_secret;
    std::string ToString() const;                          // for logs: without them
};
struct SharedLoginUser {
    std::string username, uuid, name;
    std::shared_ptr<UserAvatar> avatar;                    // or none
    std::shared_ptr<SharedLoginOauthData> oauth;
    std::string environment;                               // a name of `BackendEnvironment`
    bool IsStubUser() const { return username.starts_with("stub_user_"); }         // an anonymous account
    std::string ToString() const;                          // for logs: its id and expiry
};
struct SharedLoginUsersList {                              // the latest first
    std::vector<SharedLoginUser> users, stubUsers;
    size_t Count() const { return users.size() + stubUsers.size(); }
    std::string ToJson() const;                            // as all apps read it
    static SharedLoginUsersList FromJson(const std::string& json);
};
namespace SharedLoginUserExtensions {
    bool IsValid(const SharedLoginUser& user);             // another app could log in with it
    SharedLoginUsersList FilterByEnvironment(SharedLoginUsersList list, const std::string& backendEnvironment);
    SharedLoginUsersList GetValidUsersOnly(SharedLoginUsersList list);
}
namespace GetSharedLoginUserExtension {
    SharedLoginUser GetSharedLoginUserFromUserData(const Service::UserData& userData, const AuthorizationToken& authorizationToken, std::string idToken, std::string deviceSecret, std::string environment);
    SharedLoginUser GetSharedLoginUserFromCurrentSession(const Session& session, std::string environment);     // someone has to be logged in
}

struct ILoginAccessWithSharedKeystoreController {
    virtual ~ILoginAccessWithSharedKeystoreController() = default;
    // `clearCache`: read anew. Else the environment doesn't count: it is that of the last read.
    virtual SharedLoginUsersList GetUsersFromSharedKeystore(bool clearCache, bool validUsersOnly, const std::string& backendEnvironment = "") = 0;
    virtual void AddUserToSharedKeystore(const SharedLoginUser& user, bool skipValidation = false) = 0;
    virtual void RemoveUserFromSharedKeystore(const std::string& uuid) = 0;
    virtual void ClearSharedKeystore() = 0;
};
// The store itself, for the login controllers to hold and pass on to. A store that can't be read keeps nobody from playing:
// it counts as empty, and what can't be read now isn't written over.
class SharedKeystore : public ILoginAccessWithSharedKeystoreController {
public:
    explicit SharedKeystore(std::shared_ptr<ISharedLoginStorage> storage, bool bypassSharedLoginStorage = false) : storage(std::move(storage)), bypassSharedLoginStorage(bypassSharedLoginStorage) {}
    SharedLoginUsersList GetUsersFromSharedKeystore(bool clearCache, bool validUsersOnly, const std::string& backendEnvironment = "") override;
    void AddUserToSharedKeystore(const SharedLoginUser& user, bool skipValidation = false) override;
    void RemoveUserFromSharedKeystore(const std::string& uuid) override;
    void ClearSharedKeystore() override;
private:
    bool IsBypassed(const char* operation) const;
    bool Read();                                           // into the cache; false if the store can't be reached
    void Save();
    void Write(const SharedLoginUsersList& list);         // a failure is logged
    std::shared_ptr<ISharedLoginStorage> storage;
    bool bypassSharedLoginStorage;
    std::optional<SharedLoginUsersList> cachedSharedUsersList;
};
}
