#pragma once
#include "cloud/profiles/ProfileService.h"
#include "family/core/Session.h"
#include "family/service/FamilyClient.h"

namespace TamboroFamily::Profiles {
using namespace Tamboro::Family;
using Tamboro::Profiles::AnyProfile;

// The children of the account that is logged in, at the family service. Failures are those of the web, with the status.
class ProfileServiceBackend : public Tamboro::Family::Service::FamilyClient, public Tamboro::Profiles::Service::IProfileService, public IDisposable {
public:
    // Make it before the provider announces who signs
    ProfileServiceBackend(std::string xTamboroTracking, std::string domain, std::shared_ptr<Login::IAuthenticatorProvider> authenticatorProvider, std::shared_ptr<IUserIdProvider> userIdProvider);
    Task<AnyProfile> Create(std::string nickname, CancellationToken cancellationToken = {}) override;
    Task<AnyProfile> Delete(AnyProfile profile, CancellationToken cancellationToken = {}) override;
    Task<AnyProfile> Update(AnyProfile profile, CancellationToken cancellationToken = {}) override;
    Task<AnyProfile> Get(std::string id, CancellationToken cancellationToken = {}) override;
    Task<std::vector<AnyProfile>> GetProfiles(CancellationToken cancellationToken = {}) override;
    void Dispose() override { EndListening(); listening.End(); }
private:
    WebRequest BuildRequest(std::string method, const std::string& profileId = "") const;
    std::string domain, userId;
    std::shared_ptr<IUserIdProvider> userIdProvider;
    Slot listening;
};
}
