#pragma once
#include "family/service/ITamboroFamilyService.h"

namespace Tamboro::Family::Service {
// Answers without a server. It knows two people: an anonymous account and a parent, whose tokens name them in "sub".
class TamboroFamilyServiceStub : public Shared, public ITamboroFamilyService {
public:
    static constexpr const char *AnonymousId = "stub_anonymous", *ParentId = "stub_parent";
    explicit TamboroFamilyServiceStub(bool shouldHaveInternalError = false, int requestLatencySeconds = 0) : shouldHaveInternalError(shouldHaveInternalError), requestLatencySeconds(requestLatencySeconds) {}
    static AnyToken TokenOf(const std::string& userId);    // just issued, with its own id token and device secret
    Task<std::string> GetEmail(CancellationToken cancellation = {}) override;
    Task<std::shared_ptr<UserData>> GetUserData(std::string userID, CancellationToken cancellation = {}) override;
    Task<bool> UsernameAvailable(std::string username, CancellationToken cancellation = {}) override;
    Task<std::string> LoadSubtitles(std::string httpLiveStreamingLink, std::string language, CancellationToken cancellation = {}) override;
    Task<AnyToken> SharedLoginTokenExchange(std::string idToken, std::string deviceSecret, std::string oauthClientId, CancellationToken cancellation = {}) override;    // of the one whose id token it is
    Task<AnyToken> CreateStubUser(CancellationToken cancellation = {}) override;
    Task<> MigrateStubUser(std::string sourceUserId, std::string sourceUserAccessToken, std::string destinationUserId, CancellationToken cancellation = {}) override;
    Task<std::string> UploadAppReport(std::string userID, std::string profileId, std::string json, CancellationToken cancellation = {}) override;
    void Dispose() override {}
private:
    Task<> Emulate(CancellationToken cancellation) const;
    bool shouldHaveInternalError;
    int requestLatencySeconds;
};
}
