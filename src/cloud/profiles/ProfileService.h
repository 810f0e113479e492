#pragma once
#include "cloud/profiles/Profile.h"
#include "engine/base/Tasks.h"
#include <set>

// The server's list of profiles
namespace Tamboro::Profiles::Service {
struct IProfileService {
    virtual ~IProfileService() = default;
    virtual Task<AnyProfile> Create(std::string nickname, CancellationToken cancellationToken = {}) = 0;         // with the id that the server chose
    virtual Task<AnyProfile> Delete(AnyProfile profile, CancellationToken cancellationToken = {}) = 0;
    virtual Task<AnyProfile> Update(AnyProfile profile, CancellationToken cancellationToken = {}) = 0;           // its nickname
    virtual Task<AnyProfile> Get(std::string id, CancellationToken cancellationToken = {}) = 0;
    virtual Task<std::vector<AnyProfile>> GetProfiles(CancellationToken cancellationToken = {}) = 0;
};
// In memory, after a while
class ProfileServiceStub : public Shared, public IProfileService {
public:
    explicit ProfileServiceStub(std::vector<std::shared_ptr<Profile>> profiles = {}, float delay = 0.1f);
    Task<AnyProfile> Create(std::string nickname, CancellationToken token) override;
    Task<AnyProfile> Delete(AnyProfile profile, CancellationToken token) override;
    Task<AnyProfile> Update(AnyProfile profile, CancellationToken token) override;
    Task<AnyProfile> Get(std::string id, CancellationToken token) override;
    Task<std::vector<AnyProfile>> GetProfiles(CancellationToken token) override;
private:
    std::shared_ptr<Profile> Find(const std::string& id) const;        // or a refusal
    std::vector<std::shared_ptr<Profile>> profiles;
    float delay;
    std::set<std::string> given;                           // ids: none is given twice, since saves are kept by it
};
}
