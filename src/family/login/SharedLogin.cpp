#include "family/login/SharedLogin.h"
#include "engine/content/Json.h"
#include "engine/content/JsonTree.h"
#include "engine/device/Device.h"
#include <cmath>

namespace Nimbal::TamboroSharedLogin {
std::string SharedLoginStorage::GetUsersListJson() { return TheBridges().logins->Read(); }
void SharedLoginStorage::SetUsersListJson(const std::string& jsonString) { TheBridges().logins->Write(jsonString); }
}
namespace Tamboro::Family::Login {
// ---- records --------------------------------------------------------------------------------------------------
std::string SharedLoginOauthData::ToString() const { return "expires: " + std::to_string(expires); }
std::string SharedLoginUser::ToString() const { return "uuid: " + uuid + " " + (oauth ? oauth->ToString() : ""); }

// What an app left empty is null for all of them
static JsonTree Text(const std::string& text) { return text.empty() ? JsonTree() : JsonTree(text); }
static JsonTree TreeOf(const SharedLoginUser& u)
{
    JsonTree avatar, oauth;
    if (u.avatar) avatar = JsonTree::Object({{"type", Text(u.avatar->type)}, {"id", Text(u.avatar->id)}, {"bitmojiAvatarId", Text(u.avatar->bitmojiAvatarId)}, {"url", Text(u.avatar->url)},
                                             {"contentType", Text(u.avatar->contentType)}, {"width", u.avatar->width}, {"height", u.avatar->height}});
    if (u.oauth) oauth = JsonTree::Object({{"expires", u.oauth->expires}, {"id_token", Text(u.oauth->id_token)}, {"device_secret", Text(u.oauth->device_secret)}});
    return JsonTree::Object({{"username", Text(u.username)}, {"uuid", Text(u.uuid)}, {"name", Text(u.name)}, {"avatar", avatar}, {"oauth", oauth}, {"environment", Text(u.environment)},
                             {"is_stub_user", u.IsStubUser() ? "True" : "False"}});
}
std::string SharedLoginUsersList::ToJson() const
{
    auto all = JsonTree::List(), anonymous = JsonTree::List();
    for (auto& u : users) all.Add(TreeOf(u));
    for (auto& u : stubUsers) anonymous.Add(TreeOf(u));
    return JsonTree::Object({{"users", all}, {"stubUsers", anonymous}}).Write();
}
SharedLoginUsersList SharedLoginUsersList::FromJson(const std::string& json) { return ::FromJson<SharedLoginUsersList>(json, JsonForm::Typed); }
DESCRIBE(SharedLoginOauthData) { FIELDS(expires, id_token, device_secret) }
DESCRIBE(SharedLoginUser) { FIELDS(username, uuid, name, avatar, oauth, environment) }
DESCRIBE(SharedLoginUsersList) { FIELDS(users, stubUsers) }

static bool IsBlank(const std::string& text) { return text.find_first_not_of(" \t\r\n") == text.npos; }
bool SharedLoginUserExtensions::IsValid(const SharedLoginUser& u)
{
    return !IsBlank(u.uuid) && !IsBlank(u.username) && u.oauth && !IsBlank(u.oauth->id_token) && !IsBlank(u.oauth->device_secret);
}
template<class F> static SharedLoginUsersList Without(SharedLoginUsersList list, F unwanted)
{
    std::erase_if(list.users, unwanted);
    std::erase_if(list.stubUsers, unwanted);
    return list;
}
SharedLoginUsersList SharedLoginUserExtensions::FilterByEnvironment(SharedLoginUsersList list, const std::string& backendEnvironment)
{
    return Without(std::move(list), [&](auto& u) { return u.environment != backendEnvironment; });
}
SharedLoginUsersList SharedLoginUserExtensions::GetValidUsersOnly(SharedLoginUsersList list)
{
    return Without(std::move(list), [](auto& u) { return !IsValid(u); });
}

static int64_t ExpiryOf(const AuthorizationToken& token)               // its own times are the device's local ones
{
    auto ahead = std::round((DateTime::Now() - DateTime::UtcNow()).TotalSeconds());
    return (token.ExpiresAt() + TimeSpan::Seconds(-ahead)).UnixMilliseconds();
}
SharedLoginUser GetSharedLoginUserExtension::GetSharedLoginUserFromUserData(const Service::UserData& userData, const AuthorizationToken& token, std::string idToken, std::string deviceSecret, std::string environment)
{
    auto& user = *userData.user;
    auto oauth = std::make_shared<SharedLoginOauthData>(SharedLoginOauthData{ExpiryOf(token), std::move(idToken), std::move(deviceSecret)});
    return {user.username, user.uuid, user.name, user.avatar, oauth, std::move(environment)};
}
SharedLoginUser GetSharedLoginUserExtension::GetSharedLoginUserFromCurrentSession(const Session& session, std::string environment)
{
    auto& data = *session.Data;
    if (!data.userData || !data.userData->user || !data.token) throw Failure("nobody is logged in");
    return GetSharedLoginUserFromUserData(*data.userData, *data.token, data.idToken, data.deviceSecret, std::move(environment));
}

// ---- the store ------------------------------------------------------------------------------------------------
bool SharedKeystore::IsBypassed(const char* operation) const
{
    if (bypassSharedLoginStorage) Log::Info(std::string(operation) + " stopped by Shared Login Storage Bypass");
    return bypassSharedLoginStorage;
}
bool SharedKeystore::Read()
{
    cachedSharedUsersList.emplace();
    std::string text;
    try {
        text = storage->GetUsersListJson();
        if (!text.empty()) cachedSharedUsersList = SharedLoginUsersList::FromJson(text);
    } catch (const JsonError& e) {
        Log::Error("failed to parse use sharedLoginUsersList: " + std::string(e.what()));
        ClearSharedKeystore();
    } catch (const std::exception& e) {
        Log::Error("The shared logins can't be read: " + std::string(e.what()));
        return false;
    }
    return true;
}
SharedLoginUsersList SharedKeystore::GetUsersFromSharedKeystore(bool clearCache, bool validUsersOnly, const std::string& backendEnvironment)
{
    if (IsBypassed("GetUsersFromSharedKeystore")) return {};
    if (clearCache || !cachedSharedUsersList) {
        Read();
        if (!backendEnvironment.empty()) cachedSharedUsersList = SharedLoginUserExtensions::FilterByEnvironment(*cachedSharedUsersList, backendEnvironment);
    }
    return validUsersOnly ? SharedLoginUserExtensions::GetValidUsersOnly(*cachedSharedUsersList) : *cachedSharedUsersList;
}
void SharedKeystore::Write(const SharedLoginUsersList& list)
{
    try { storage->SetUsersListJson(list.ToJson()); }
    catch (const std::exception& e) { Log::Error("The shared logins can't be written: " + std::string(e.what())); }
}
void SharedKeystore::Save()
{
    Log::Info("SaveUsersToSharedKeystore: " + std::to_string(cachedSharedUsersList->users.size()) + " accounts, " + std::to_string(cachedSharedUsersList->stubUsers.size()) + " anonymous ones");
    Write(*cachedSharedUsersList);
}
void SharedKeystore::AddUserToSharedKeystore(const SharedLoginUser& user, bool skipValidation)
{
    if (IsBypassed("AddUserToSharedKeystore")) return;
    Log::Info("AddUserToSharedKeystore  userToAdd.uuid:" + user.uuid);
    if ((!skipValidation && !SharedLoginUserExtensions::IsValid(user)) || !Read()) return;
    auto& all = *cachedSharedUsersList = Without(*cachedSharedUsersList, [&](auto& u) { return u.uuid == user.uuid; });
    auto& list = user.IsStubUser() ? all.stubUsers : all.users;
    list.insert(list.begin(), user);
    Save();
}
void SharedKeystore::RemoveUserFromSharedKeystore(const std::string& uuid)
{
    if (IsBypassed("RemoveUserFromSharedKeystore") || !Read()) return;
    cachedSharedUsersList = Without(*cachedSharedUsersList, [&](auto& u) { return u.uuid == uuid; });
    Save();
}
void SharedKeystore::ClearSharedKeystore()
{
    Log::Info("ClearSharedKeystore");
    Write({});
}
}
