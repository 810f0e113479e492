/*
 * Answers group and user requests from records in memory, acting as the server that the real
 * services would ask. A service method first awaits Arrive, which checks the authenticator and
 * then plays the network's delay and errors; after that it finds the caller by token, checks what
 * that user may do and reads or changes the backend's records. Refusals are thrown as
 * BackendException with an HTTP status. Groups and profiles are shared pointers into the backend,
 * so a change made by one call is seen by later ones, also from other services on the same
 * backend.
 */
#include "backend/userbackend/BackendStubs.h"
#include <algorithm>

namespace Nimbal::Backend::UserBackend::Testing {
static bool Has(const std::vector<std::string>& all, const std::string& id) { return std::ranges::count(all, id) > 0; }
// Builds the exception without throwing it; callers rethrow it themselves or go through Refuse.
static std::exception_ptr Refused(HttpStatusCode status, const std::string& why = "Emulated") { return std::make_exception_ptr(BackendException(int(status), why)); }

// ---- what the server knows --------------------------------------------------------------------------
ListOf<IBackendUserStub> BackendStub::Users() const
{
    // Copies the pointers, not the records. Pupils come first, which decides whom GetUser finds
    // when a pupil and a teacher have the same token.
    ListOf<IBackendUserStub> all(students.begin(), students.end());
    all.insert(all.end(), teachers.begin(), teachers.end());
    return all;
}
std::shared_ptr<GroupInfo> BackendStub::GetGroupFromStub(const BackendGroupStub& stub) const
{
    auto group = std::make_shared<GroupInfo>(GroupInfo{stub.id, stub.name, stub.code, {}});
    // Walks the backend's pupils, not the group's ids: with pupils a, b and ids {b, x, a} the
    // profiles are a, b. An id without a record is dropped, and an id listed twice gives one
    // profile.
    for (auto& s : students) if (Has(stub.students, s->user->id)) group->profiles.push_back(s->user);
    return group;
}

// ---- what every call goes through -------------------------------------------------------------------------
Task<> BackendServiceStub::EmulateAuthenticator()
{
    // The stub interface knows nothing of IAuthenticator, hence the cast across; WhyNot gets null
    // if the object doesn't implement both.
    auto a = std::dynamic_pointer_cast<IAuthenticator>(authenticatorStub);
    if (auto why = AuthenticatorUtility::WhyNot(a.get())) std::rethrow_exception(why);
    // With no co_await in the body, this is what makes the function a coroutine.
    co_return;
}
Task<> BackendServiceStub::EmulateNetwork(CancellationToken token)
{
    // Held locally because SetNetwork may replace the member during the wait; this call then
    // finishes with the network it began with.
    auto n = network;
    // The error flags are read after the wait, so one switched on meanwhile still fails this call.
    // If both are set, the internal error wins.
    co_await Seconds(n->Delay(), token);
    if (n->InternalError()) std::rethrow_exception(Refused(HttpStatusCode::InternalServerError, "Emulated internal server error"));
    if (n->NetworkError()) throw BackendNetworkException("Emulated network error");
}
Task<> BackendServiceStub::EmulateInternalServerError()
{
    if (backend->InternalServerError()) std::rethrow_exception(Refused(HttpStatusCode::InternalServerError));
    co_return;
}
Task<> BackendServiceStub::Arrive(CancellationToken token)
{
    // A refused authenticator fails the call at once, before the network's delay.
    co_await EmulateAuthenticator();
    co_await EmulateNetwork(token);
}
std::shared_ptr<IUserInfo> BackendServiceStub::GetUser() const
{
    auto token = authenticatorStub ? authenticatorStub->AuthToken() : "";
    // Compares the bare token, without the "Bearer " of the header; the first match wins.
    for (auto& u : backend->Users()) if (u->AuthorizationToken() == token) return u->UserInfo();
    return nullptr;
}
Task<std::shared_ptr<IUserInfo>> BackendServiceStub::EmulateGetUser()
{
    // Turns GetUser's null into a 401, so that callers can use the result without a check.
    auto user = GetUser();
    if (!user) std::rethrow_exception(Refused(HttpStatusCode::Unauthorized));
    co_return user;
}
DESCRIBE(BackendGroupStub) { FIELDS(id, name, code, teachers, students) }
DESCRIBE(BackendStudentStub) { FIELDS(authorizationToken, user) }
DESCRIBE(BackendTeacherStub) { FIELDS(authorizationToken, user) }
DESCRIBE(BackendStub) { FIELDS(students, teachers, groups, internalServerError) }
// The token is not among the fields; it is set at run time with SetAuthToken.
DESCRIBE(AuthenticatorStub) { FIELDS(canAuthenticate) }
DESCRIBE(NetworkStub) { FIELDS(delay, internalError, networkError) }
DESCRIBE(BackendScriptableStub, Settings) { FIELDS(stub) }
DESCRIBE(AuthenticatorScriptableStub, Settings) { FIELDS(stub) }
DESCRIBE(ScriptableNetworkStub, Settings) { FIELDS(stub) }
}

// ---- classes ---------------------------------------------------------------------------------------------------
namespace Nimbal::Backend::UserBackend {
using namespace Testing;
template<class T> static bool Is(const std::shared_ptr<IUserInfo>& user) { return dynamic_cast<const T*>(user.get()); }
template<class F> static std::shared_ptr<BackendGroupStub> FindGroup(const IBackendStub& backend, F fits)
{
    // Groups() is called again for end(), so it must return the same list by reference, or the
    // iterators could not be compared. The result is the stored group itself, which callers may
    // change.
    auto found = std::ranges::find_if(backend.Groups(), [&](auto& g) { return fits(*g); });
    return found == backend.Groups().end() ? nullptr : *found;
}
static std::shared_ptr<UserStudentInfo> FindStudent(const IBackendStub& backend, const std::string& id)
{
    auto found = std::ranges::find_if(backend.Students(), [&](auto& s) { return s->user->id == id; });
    return found == backend.Students().end() ? nullptr : (*found)->user;
}
[[noreturn]] static void Refuse(HttpStatusCode status, const std::string& why = "Emulated") { std::rethrow_exception(Refused(status, why)); }

Task<std::shared_ptr<GroupInfo>> GroupServiceStub::GetGroupInfo(std::string groupId, CancellationToken token)
{
    co_await Arrive(token);
    auto user = co_await EmulateGetUser();
    auto group = FindGroup(*backend, [&](auto& g) { return g.id == groupId; });
    if (!group) Refuse(HttpStatusCode::NotFound);
    // Being a pupil of the group is not enough here. An unknown id was already answered with 404,
    // so 403 means that the group exists.
    if (!Has(group->teachers, user->Id())) Refuse(HttpStatusCode::Forbidden);
    co_return backend->GetGroupFromStub(*group);
}
Task<std::vector<std::shared_ptr<GroupInfo>>> GroupServiceStub::GetGroupsInfo(CancellationToken token)
{
    co_await Arrive(token);
    auto user = co_await EmulateGetUser();
    std::vector<std::shared_ptr<GroupInfo>> all;
    // One test for both roles, so a user listed as pupil and teacher gets the group once.
    for (auto& g : backend->Groups()) if (Has(g->students, user->Id()) || Has(g->teachers, user->Id())) all.push_back(backend->GetGroupFromStub(*g));
    co_return all;
}
Task<std::shared_ptr<GroupInfo>> GroupServiceStub::JoinGroup(std::string groupCode, CancellationToken token)
{
    co_await Arrive(token);
    auto user = co_await EmulateGetUser();
    if (Is<UserTeacherInfo>(user)) Refuse(HttpStatusCode::Forbidden);
    auto group = FindGroup(*backend, [&](auto& g) { return g.code == groupCode; });
    // An unknown code is answered with 401, unlike the 404 for an unknown id in GetGroupInfo.
    if (!group) Refuse(HttpStatusCode::Unauthorized);
    // Joining again changes nothing and returns the group as usual.
    if (!Has(group->students, user->Id())) group->students.push_back(user->Id());
    co_return backend->GetGroupFromStub(*group);
}
Task<std::shared_ptr<GroupInfo>> GroupServiceStub::AddStudentToGroup(std::string profileId, std::string groupId, CancellationToken token)
{
    co_await Arrive(token);
    auto user = co_await EmulateGetUser();
    if (Is<UserStudentInfo>(user)) Refuse(HttpStatusCode::Forbidden);
    // Id and teacher are tested together, so a missing group and another teacher's group give the
    // same 401.
    auto group = FindGroup(*backend, [&](auto& g) { return g.id == groupId && Has(g.teachers, user->Id()); });
    if (!group) Refuse(HttpStatusCode::Unauthorized);
    // Checked before the id is stored, since GetGroupFromStub would silently leave out a pupil
    // without a record.
    if (!FindStudent(*backend, profileId)) Refuse(HttpStatusCode::NotFound);
    if (!Has(group->students, profileId)) group->students.push_back(profileId);
    co_return backend->GetGroupFromStub(*group);
}
}

// ---- users -----------------------------------------------------------------------------------------------------------
namespace UserBackend::Users {
template<class T> Task<std::shared_ptr<T>> UserServiceStubBase<T>::GetUserInfo(CancellationToken token)
{
    co_await this->Arrive(token);
    // GetUser rather than EmulateGetUser, because nobody logged in is a 404 here, not a 401.
    auto user = this->GetUser();
    // Spelled out in full: the using directive for the inner namespace doesn't bring in names of
    // Nimbal::Backend around it.
    if (!user) Refuse(Nimbal::Backend::HttpStatusCode::NotFound, "User not found");
    // Null, not an error, if a teacher asks the pupils' service or the other way round.
    co_return std::dynamic_pointer_cast<T>(user);
}
// The template's body is in this source file, so a further T needs its own line here to link.
template class UserServiceStubBase<UserStudentInfo>;
template class UserServiceStubBase<UserTeacherInfo>;

Task<std::shared_ptr<UserStudentInfo>> UserStudentServiceStub::FindForTeacher(std::string id, CancellationToken token)
{
    co_await Arrive(token);
    auto user = co_await EmulateGetUser();
    if (Is<UserStudentInfo>(user)) Refuse(Nimbal::Backend::HttpStatusCode::Forbidden);
    auto student = FindStudent(*backend, id);
    if (!student) Refuse(Nimbal::Backend::HttpStatusCode::NotFound, "user " + id + " not found");
    co_return student;
}
Task<std::shared_ptr<UserStudentInfo>> UserStudentServiceStub::GetStudent(std::string id, CancellationToken token) { return FindForTeacher(std::move(id), std::move(token)); }
Task<std::shared_ptr<UserStudentInfo>> UserStudentServiceStub::UpdateStudent(std::shared_ptr<UserStudentInfo> profile, CancellationToken token)
{
    // Brings the check that the caller is no pupil, and the 404 for an unknown id. From the given
    // profile only id and name are used.
    auto student = co_await FindForTeacher(profile->id, token);
    // Changes the backend's own record, so groups handed out earlier show the new name too.
    student->SetUserName(profile->UserName());
    co_return student;
}
}
