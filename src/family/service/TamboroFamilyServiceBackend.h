/*
 * Declares the family service that works over the web, with FamilyClient as the base for its
 * requests and ITamboroFamilyService as the face shown to callers. Its coroutines read members
 * after they resume, so the object must outlive the Tasks it has handed out.
 */
#pragma once
#include "family/core/BackendSettings.h"
#include "family/service/FamilyClient.h"
#include "family/service/StubUserService.h"

namespace Tamboro::Family::Service {
// The one that answers over the web
class TamboroFamilyServiceBackend : public FamilyClient, public ITamboroFamilyService {
public:
    // Make it before the provider announces who signs
    TamboroFamilyServiceBackend(std::shared_ptr<Backend::BackendSettings> endPoints, std::shared_ptr<Login::IAuthenticatorProvider> authenticatorProvider, std::string xTamboroTracking, int timeout = 20);
    Task<std::string> GetEmail(CancellationToken cancellation = {}) override;
    Task<std::shared_ptr<UserData>> GetUserData(std::string userID, CancellationToken cancellation = {}) override;
    // Throws at the call for a blank name; a failing request shows when the Task is awaited.
    Task<bool> UsernameAvailable(std::string username, CancellationToken cancellation = {}) override;
    // Throws Failure if the playlist has no subtitles in this language.
    Task<std::string> LoadSubtitles(std::string httpLiveStreamingLink, std::string language, CancellationToken cancellation = {}) override;
    Task<AnyToken> SharedLoginTokenExchange(std::string idToken, std::string deviceSecret, std::string oauthClientId, CancellationToken cancellation = {}) override;
    Task<AnyToken> CreateStubUser(CancellationToken cancellation = {}) override;
    Task<> MigrateStubUser(std::string sourceUserId, std::string sourceUserAccessToken, std::string destinationUserId, CancellationToken cancellation = {}) override;
    // Gives back the reply's text as it came, unread.
    Task<std::string> UploadAppReport(std::string userID, std::string profileId, std::string json, CancellationToken cancellation = {}) override;
    void Dispose() override { EndListening(); }
private:
    // The coroutine half of UsernameAvailable, apart from it so that the name is checked before a
    // Task exists.
    Task<bool> AskForUsername(std::string username, CancellationToken cancellation);
    // Read anew for each request made here, so it must stay set.
    std::shared_ptr<Backend::BackendSettings> endPoints;
    std::shared_ptr<StubUserService> stubUserService;
};
}
