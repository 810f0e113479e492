#pragma once
#include "backend/oauth/AuthorizationToken.h"
#include "engine/base/Container.h"
#include "family/service/UserData.h"

namespace Tamboro::Family::Service {
using Nimbal::Backend::OAuth::AuthorizationToken;
using AnyToken = std::shared_ptr<AuthorizationToken>;      // with its time of issue

// The family service, which has the accounts. Failures are those of the web, with the status, or a JsonError; nothing is tried twice.
struct ITamboroFamilyService : IDisposable {
    virtual Task<std::string> GetEmail(CancellationToken cancellation = {}) = 0;
    virtual Task<std::shared_ptr<UserData>> GetUserData(std::string userID, CancellationToken cancellation = {}) = 0;          // `user` is null where the reply has none
    virtual Task<bool> UsernameAvailable(std::string username, CancellationToken cancellation = {}) = 0;                       // a blank one fails at the call
    virtual Task<std::string> LoadSubtitles(std::string httpLiveStreamingLink, std::string language, CancellationToken cancellation = {}) = 0;
    virtual Task<AnyToken> SharedLoginTokenExchange(std::string idToken, std::string deviceSecret, std::string oauthClientId, CancellationToken cancellation = {}) = 0;
    virtual Task<AnyToken> CreateStubUser(CancellationToken cancellation = {}) = 0;                                            // a new anonymous account
    virtual Task<> MigrateStubUser(std::string sourceUserId, std::string sourceUserAccessToken, std::string destinationUserId, CancellationToken cancellation = {}) = 0;
    virtual Task<std::string> UploadAppReport(std::string userID, std::string profileId, std::string json, CancellationToken cancellation = {}) = 0;
};
}
