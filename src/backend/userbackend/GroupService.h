/*
 * Defines a group with its pupils' profiles and the service that fetches, joins and extends
 * groups. Callers work with IGroupService, behind which stands either the HTTP service here or the
 * in-memory stub. The calls are asynchronous and return the group as it is after the change.
 */
#pragma once
#include "backend/userbackend/UserServices.h"

namespace Nimbal::Backend::UserBackend {
// A class: its pupils joined it with its code
struct GroupInfo {
    std::string id, name, code;
    // Shared pointers: copying a GroupInfo copies the list but not the profiles, so a renamed
    // pupil shows in both copies.
    std::vector<std::shared_ptr<UserStudentInfo>> profiles;
    const std::string& Id() const { return id; }
    const std::string& Name() const { return name; }
    const std::string& Code() const { return code; }
    const std::vector<std::shared_ptr<UserStudentInfo>>& Profiles() const { return profiles; }
    void SetProfiles(std::vector<std::shared_ptr<UserStudentInfo>> all) { profiles = std::move(all); }
    bool operator==(const GroupInfo& o) const;
    // Run after reading, so a null entry in the JSON doesn't reach users of the list. SetProfiles
    // does no such filtering.
    void OnAfterDeserialize() { std::erase(profiles, nullptr); }
};
// The caller is not a parameter: an implementation knows the user from its authenticator.
struct IGroupService {
    virtual ~IGroupService() = default;
    virtual Task<std::shared_ptr<GroupInfo>> GetGroupInfo(std::string groupId, CancellationToken cancellationToken) = 0;
    virtual Task<std::vector<std::shared_ptr<GroupInfo>>> GetGroupsInfo(CancellationToken cancellationToken) = 0;       // of who is logged in
    virtual Task<std::shared_ptr<GroupInfo>> JoinGroup(std::string groupCode, CancellationToken cancellationToken) = 0;
    virtual Task<std::shared_ptr<GroupInfo>> AddStudentToGroup(std::string profileId, std::string groupId, CancellationToken cancellationToken) = 0;
};
class GroupService : public BackendService, public IGroupService {
public:
    GroupService(std::string endPoint, Serializer serializer) : BackendService(std::move(endPoint), std::move(serializer)) {}
    Task<std::shared_ptr<GroupInfo>> GetGroupInfo(std::string groupId, CancellationToken cancellationToken) override;
    Task<std::vector<std::shared_ptr<GroupInfo>>> GetGroupsInfo(CancellationToken cancellationToken) override;
    Task<std::shared_ptr<GroupInfo>> JoinGroup(std::string groupCode, CancellationToken cancellationToken) override;
    Task<std::shared_ptr<GroupInfo>> AddStudentToGroup(std::string profileId, std::string groupId, CancellationToken cancellationToken) override;
};
}
