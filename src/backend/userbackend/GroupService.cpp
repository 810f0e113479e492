/*
 * Turns group requests into HTTP calls and their JSON replies into GroupInfo objects. Each method
 * builds the path from parts, awaits Ask from the base class and deserializes the text; the
 * joining calls send a body with a single member.
 */
#include "backend/userbackend/GroupService.h"
#include "engine/content/JsonText.h"
#include "engine/web/Url.h"

namespace Nimbal::Backend::UserBackend {
bool GroupInfo::operator==(const GroupInfo& o) const
{
    // Profiles are compared by content and in order, so the same pupils in another order make
    // groups unequal. Two nulls are equal; a null and a profile are not.
    return id == o.id && name == o.name && code == o.code && std::ranges::equal(profiles, o.profiles, [](auto& a, auto& b) { return a == b || (a && b && *a == *b); });
}
DESCRIBE(GroupInfo)
{
    FIELDS(id, name, code, profiles)
    AFTER_READING(OnAfterDeserialize)
}

static std::string OneMember(const char* key, const std::string& value)
{
    JsonText quoted;
    // Only the value is escaped, as it may come from user input; the key is written as it is and
    // must need no escaping.
    quoted.Text(value);
    return std::string("{ \"") + key + "\": " + quoted.text + " }";
}
Task<std::shared_ptr<GroupInfo>> GroupService::GetGroupInfo(std::string groupId, CancellationToken token)
{
    // Encoded so that a slash or space in the id can't change the path.
    std::vector<std::string> parts{"groups", Url::Encode(groupId)};
    auto text = co_await Ask("GET", parts, "", token);
    co_return Deserialize<GroupInfo>(text);
}
Task<std::vector<std::shared_ptr<GroupInfo>>> GroupService::GetGroupsInfo(CancellationToken token)
{
    std::vector<std::string> parts{"groups"};
    auto text = co_await Ask("GET", parts, "", token);
    // An empty reply means no groups, and there is nothing to parse.
    if (text.empty()) co_return {};
    auto groups = serializer->Deserialize<std::vector<std::shared_ptr<GroupInfo>>>(text);
    // Callers can then use each group without a null check.
    std::erase(groups, nullptr);
    co_return groups;
}
Task<std::shared_ptr<GroupInfo>> GroupService::JoinGroup(std::string groupCode, CancellationToken token)
{
    std::vector<std::string> parts{"groups", "join"};
    auto text = co_await Ask("POST", parts, OneMember("group_code", groupCode), token);
    co_return Deserialize<GroupInfo>(text);
}
Task<std::shared_ptr<GroupInfo>> GroupService::AddStudentToGroup(std::string profileId, std::string groupId, CancellationToken token)
{
    std::vector<std::string> parts{"groups", Url::Encode(groupId), "profiles"};
    auto text = co_await Ask("POST", parts, OneMember("profile_id", profileId), token);
    co_return Deserialize<GroupInfo>(text);
}
}
