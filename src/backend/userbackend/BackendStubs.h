/*
 * Declares an in-memory school backend, a network and an authenticator that can be made to fail,
 * and the services that run on them. The services take the three through interfaces, so either the
 * plain stubs or the Settings wrappers around them will do. BackendServiceStub holds them and
 * offers the steps that a call goes through; the services derived from it implement the same
 * interfaces as the real ones. Services given the same backend share its records, and so see each
 * other's changes.
 */
#pragma once
#include "backend/userbackend/GroupService.h"
#include "engine/content/Content.h"

// A whole school server in memory: pupils, teachers, classes, and a network that may be slow or broken
namespace Nimbal::Backend::UserBackend::Testing {
// JoinGroup looks a group up by code, the other calls by id. JoinGroup and AddStudentToGroup
// append to students, each testing first that the id isn't there yet.
struct BackendGroupStub { std::string id, name, code; std::vector<std::string> teachers, students; };      // users by their ids
// Hides the kind of user, so that pupils and teachers fit into one list and can be searched by
// token together.
struct IBackendUserStub {
    virtual ~IBackendUserStub() = default;
    virtual std::string AuthorizationToken() const = 0;
    virtual std::shared_ptr<IUserInfo> UserInfo() const = 0;
};
// Keeps the user in its own type, which FindStudent relies on, and shows it to GetUser as a plain
// IUserInfo.
template<class T> struct BackendUserStub : IBackendUserStub {
    std::string authorizationToken;                        // who has logged in is told by it; without one in the data the first user is there
    std::shared_ptr<T> user;
    std::string AuthorizationToken() const override { return authorizationToken; }
    const std::shared_ptr<T>& User() const { return user; }
    std::shared_ptr<IUserInfo> UserInfo() const override { return user; }
};
struct BackendStudentStub : BackendUserStub<UserStudentInfo> {};
struct BackendTeacherStub : BackendUserStub<UserTeacherInfo> {};
template<class T> using ListOf = std::vector<std::shared_ptr<T>>;

// Students and Groups return references to lists that must stay in place between two calls, since
// searches compare iterators from separate calls. Users may build its list anew.
struct IBackendStub {
    virtual ~IBackendStub() = default;
    virtual bool InternalServerError() const = 0;
    virtual ListOf<IBackendUserStub> Users() const = 0;    // pupils, then teachers
    virtual const ListOf<BackendStudentStub>& Students() const = 0;
    // The list is const but the groups in it are not: a service can add a pupil to a group, but no
    // group to the list.
    virtual const ListOf<BackendGroupStub>& Groups() const = 0;
    virtual std::shared_ptr<GroupInfo> GetGroupFromStub(const BackendGroupStub& stub) const = 0;
};
// Changes made through the services last as long as this object and are not undone between calls.
struct BackendStub : IBackendStub {
    ListOf<BackendStudentStub> students;
    ListOf<BackendTeacherStub> teachers;
    ListOf<BackendGroupStub> groups;
    bool internalServerError = false;
    bool InternalServerError() const override { return internalServerError; }
    ListOf<IBackendUserStub> Users() const override;
    const ListOf<BackendStudentStub>& Students() const override { return students; }
    const ListOf<BackendGroupStub>& Groups() const override { return groups; }
    std::shared_ptr<GroupInfo> GetGroupFromStub(const BackendGroupStub& stub) const override;
};

// Asked anew on each call, so a change of settings takes effect without building the services
// again.
struct INetworkStub {
    virtual ~INetworkStub() = default;
    virtual float Delay() const = 0;                       // seconds
    virtual bool InternalError() const = 0;
    virtual bool NetworkError() const = 0;
};
struct NetworkStub : INetworkStub {
    // Waited once per call: three calls one after the other take about 1.5 seconds by default.
    float delay = 0.5f;
    // The first arrives as a BackendException with status 500, the second as a
    // BackendNetworkException, which IsConnectionLost recognizes.
    bool internalError = false, networkError = false;
    float Delay() const override { return delay; }
    bool InternalError() const override { return internalError; }
    bool NetworkError() const override { return networkError; }
    void SetNetworkError(bool error) { networkError = error; }
};
// Only tells the token by which the user is found. Whether requests can be signed is the matter of
// IAuthenticator, so a class used here should implement both: the services cast from one to the
// other.
struct IAuthenticatorStub {
    virtual ~IAuthenticatorStub() = default;
    virtual std::string AuthToken() const = 0;
};
struct AuthenticatorStub : IAuthenticatorStub, IAuthenticator {
    bool canAuthenticate;
    explicit AuthenticatorStub(bool canAuthenticate = true) : canAuthenticate(canAuthenticate) {}
    std::string AuthToken() const override { return authToken; }
    void SetAuthToken(std::string token) { authToken = std::move(token); }
    bool CanAuthenticate() const override { return canAuthenticate; }
    void SetCanAuthenticate(bool can) { canAuthenticate = can; }
    // A token "abc" gives the header "Bearer abc"; without a token the headers stay as they are.
    void AuthenticateRequestHeaders(WebHeaders& headers) override { if (!authToken.empty()) headers.Set("Authorization", "Bearer " + authToken); }
private:
    std::string authToken;
};
// Lets the network be exchanged without knowing which service is behind it.
struct INetworkServiceStub { virtual ~INetworkServiceStub() = default; virtual void SetNetwork(std::shared_ptr<INetworkStub> network) = 0; };

// Files that hold one of them each, to be edited beside the project's other data
struct BackendScriptableStub : Settings, IBackendStub {
    // Each call is passed on to this object, so changes to it are seen at once. It is filled from
    // the start and must not be set to null.
    std::shared_ptr<BackendStub> stub = std::make_shared<BackendStub>();
    bool InternalServerError() const override { return stub->InternalServerError(); }
    ListOf<IBackendUserStub> Users() const override { return stub->Users(); }
    const ListOf<BackendStudentStub>& Students() const override { return stub->Students(); }
    const ListOf<BackendGroupStub>& Groups() const override { return stub->Groups(); }
    std::shared_ptr<GroupInfo> GetGroupFromStub(const BackendGroupStub& s) const override { return stub->GetGroupFromStub(s); }
};
// Implements both interfaces like the stub it wraps; with only one of them the casts in
// BackendServiceStub would give null.
struct AuthenticatorScriptableStub : Settings, IAuthenticatorStub, IAuthenticator {
    std::shared_ptr<AuthenticatorStub> stub = std::make_shared<AuthenticatorStub>();
    std::string AuthToken() const override { return stub->AuthToken(); }
    bool CanAuthenticate() const override { return stub->CanAuthenticate(); }
    void AuthenticateRequestHeaders(WebHeaders& headers) override { stub->AuthenticateRequestHeaders(headers); }
};
struct ScriptableNetworkStub : Settings, INetworkStub {
    std::shared_ptr<NetworkStub> stub = std::make_shared<NetworkStub>();
    float Delay() const override { return stub->Delay(); }
    bool InternalError() const override { return stub->InternalError(); }
    bool NetworkError() const override { return stub->NetworkError(); }
    // Writes into the wrapped stub, so the change reaches everything that shares it.
    void SetNetworkError(bool error) { stub->SetNetworkError(error); }
};

// What the services below share: first the signature, then the network, then who asks
class BackendServiceStub : public Shared, public INetworkServiceStub, public IAuthenticable {
public:
    // The backend and the network must not be null, as calls use them directly. Without an
    // authenticator stub GetUser searches with an empty token.
    BackendServiceStub(std::shared_ptr<IBackendStub> backend, std::shared_ptr<IAuthenticatorStub> authenticator, std::shared_ptr<INetworkStub> network)
        : backend(std::move(backend)), authenticatorStub(std::move(authenticator)), network(std::move(network)) {}
    const std::shared_ptr<INetworkStub>& Network() const { return network; }
    // Counts for calls that start their network step from now on; one already waiting keeps the
    // old network.
    void SetNetwork(std::shared_ptr<INetworkStub> n) override { network = std::move(n); }
    std::shared_ptr<IAuthenticator> Authenticator() const override { return std::dynamic_pointer_cast<IAuthenticator>(authenticatorStub); }
    // An authenticator that is no IAuthenticatorStub leaves null here, and with it the token is
    // gone. SignedServiceStub overrides this pair to avoid that.
    void SetAuthenticator(std::shared_ptr<IAuthenticator> a) override { authenticatorStub = std::dynamic_pointer_cast<IAuthenticatorStub>(a); }
protected:
    Task<> EmulateAuthenticator();
    Task<> EmulateNetwork(CancellationToken cancellationToken);
    Task<> EmulateInternalServerError();
    Task<std::shared_ptr<IUserInfo>> EmulateGetUser();     // 401 if nobody is there
    // Null if no user has the token; the caller chooses the status to answer with.
    std::shared_ptr<IUserInfo> GetUser() const;
    // To be awaited before the backend is touched, so that a failed call leaves the records
    // unchanged.
    Task<> Arrive(CancellationToken cancellationToken);    // signature and network
    std::shared_ptr<IBackendStub> backend;
    std::shared_ptr<IAuthenticatorStub> authenticatorStub;
    std::shared_ptr<INetworkStub> network;
};
}
namespace Nimbal::Backend::UserBackend {
// Takes an authenticator like the real services; who is there is told by the stub given at first
class SignedServiceStub : public Testing::BackendServiceStub {
public:
    using BackendServiceStub::BackendServiceStub;
    // Returns what SetAuthenticator was given, null until then, and not the stub from the
    // constructor.
    std::shared_ptr<IAuthenticator> Authenticator() const override { return authenticator; }
    // Leaves authenticatorStub alone: Arrive and GetUser go on using that one, so the logged-in
    // user doesn't change.
    void SetAuthenticator(std::shared_ptr<IAuthenticator> a) override { authenticator = std::move(a); }
private:
    std::shared_ptr<IAuthenticator> authenticator;
};
// Stands in wherever an IGroupService is expected. It has no state of its own; groups live in the
// backend.
class GroupServiceStub : public SignedServiceStub, public IGroupService {
public:
    using SignedServiceStub::SignedServiceStub;
    Task<std::shared_ptr<GroupInfo>> GetGroupInfo(std::string groupId, CancellationToken cancellationToken) override;
    Task<std::vector<std::shared_ptr<GroupInfo>>> GetGroupsInfo(CancellationToken cancellationToken) override;
    Task<std::shared_ptr<GroupInfo>> JoinGroup(std::string groupCode, CancellationToken cancellationToken) override;
    Task<std::shared_ptr<GroupInfo>> AddStudentToGroup(std::string profileId, std::string groupId, CancellationToken cancellationToken) override;
};
}
namespace UserBackend::Users {
using namespace Nimbal::Backend::UserBackend;
// Defined in the source file and instantiated there for pupils and teachers only.
template<class T> class UserServiceStubBase : public SignedServiceStub, public IUserService<T> {
public:
    using SignedServiceStub::SignedServiceStub;
    Task<std::shared_ptr<T>> GetUserInfo(CancellationToken cancellationToken) override;        // none for a user of another kind
};
// One object serves both as the pupil's own user service and as the teacher's access to pupils.
class UserStudentServiceStub : public UserServiceStubBase<UserStudentInfo>, public Student::IStudentService {
public:
    using UserServiceStubBase::UserServiceStubBase;
    Task<std::shared_ptr<UserStudentInfo>> UpdateStudent(std::shared_ptr<UserStudentInfo> profile, CancellationToken cancellationToken) override;
    Task<std::shared_ptr<UserStudentInfo>> GetStudent(std::string id, CancellationToken cancellationToken) override;
private:
    // Behind both GetStudent and UpdateStudent, so that the two refuse in the same way.
    Task<std::shared_ptr<UserStudentInfo>> FindForTeacher(std::string id, CancellationToken cancellationToken);
};
}
namespace Nimbal::Backend::UserBackend::Testing {
// The leading :: is needed: from in here, UserBackend alone would mean
// Nimbal::Backend::UserBackend.
class UserTeacherServiceStub : public ::UserBackend::Users::UserServiceStubBase<UserTeacherInfo> { public: using UserServiceStubBase::UserServiceStubBase; };
}
