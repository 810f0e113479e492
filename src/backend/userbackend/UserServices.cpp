/*
 * Holds the field lists by which users are read and written as JSON, the splitting of a teacher's
 * name, and the HTTP calls for users and tokens. The calls share one pattern: path parts, Ask,
 * then deserializing the reply, except for the storage token, which is returned as plain text.
 */
#include "backend/userbackend/UserServices.h"
#include "engine/content/Json.h"
#include "engine/web/Url.h"

namespace Nimbal::Backend::UserBackend {
void UserTeacherInfo::SetUserName(const std::string& name)
{
    auto from = name.find_first_not_of(' ');
    // " Ana Lopez " has from = 1 and its last letter at 9, so 9 + 1 - 1 = 9 characters remain:
    // "Ana Lopez". A name of spaces alone becomes empty.
    auto trimmed = from == name.npos ? "" : name.substr(from, name.find_last_not_of(' ') + 1 - from);
    auto first = trimmed.find(' ');
    first_name = trimmed.substr(0, first);
    // A single word leaves the last name as it was. Only the second word is taken: "Ana Maria
    // Lopez" gives "Ana" and "Maria". With no further space the count is huge and substr stops at
    // the end.
    if (first != trimmed.npos) last_name = trimmed.substr(first + 1, trimmed.find(' ', first + 1) - first - 1);
}
std::string UserTeacherInfo::ToString() const { return FullNameOf(*this) + " <id: " + id + ">"; }       // for logs, which go into reports
DESCRIBE(IUserInfo) { INTERFACE }
// Lists no id, so that the derived types can put it at its place in their own order.
DESCRIBE(UserInfoBase, IUserInfo) {}
DESCRIBE(UserStudentInfo, UserInfoBase) { FIELDS(id, identifier) }        // in the order in which the server reads them
DESCRIBE(UserTeacherInfo, UserInfoBase) { FIELDS(id, first_name, last_name, email) }

Task<std::shared_ptr<UserTeacherInfo>> UserTeacherService::GetUserInfo(CancellationToken token)
{
    std::vector<std::string> parts{"users", "me"};
    auto text = co_await Ask("GET", parts, "", token);
    co_return Deserialize<UserTeacherInfo>(text);
}
Task<std::string> ExternalAuthorizationProviderService::GetAuthorizationToken(std::string profileId, CancellationToken token)
{
    std::vector<std::string> parts{"profiles", Url::Encode(profileId), "token"};
    // The reply is the token itself, not JSON, so it is passed on unparsed.
    co_return co_await Ask("GET", parts, "", token);
}
namespace Stubs {
Task<std::shared_ptr<UserStudentInfo>> UserStudentService::GetUserInfo(CancellationToken token)
{
    std::vector<std::string> parts{"profiles", "me"};
    auto text = co_await Ask("GET", parts, "", token);
    co_return Deserialize<UserStudentInfo>(text);
}
Task<std::shared_ptr<UserStudentInfo>> UserStudentService::GetStudent(std::string id, CancellationToken token)
{
    std::vector<std::string> parts{"profiles", Url::Encode(id)};
    auto text = co_await Ask("GET", parts, "", token);
    co_return Deserialize<UserStudentInfo>(text);
}
Task<std::shared_ptr<UserStudentInfo>> UserStudentService::UpdateStudent(std::shared_ptr<UserStudentInfo> student, CancellationToken token)
{
    // The id goes into the path and the whole profile into the body, so student must not be null.
    std::vector<std::string> parts{"profiles", Url::Encode(student->id)};
    auto text = co_await Ask("PUT", parts, ToJson(*student, JsonForm::Save), token);
    co_return serializer->Deserialize<std::shared_ptr<UserStudentInfo>>(text);     // no record is needed: the name has arrived
}
}
}
