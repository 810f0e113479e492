/*
 * Defines the two kinds of user and the services that fetch them, change pupils and get a
 * profile's storage token. Both kinds share id and user name through IUserInfo, so code can handle
 * a user without knowing the kind and cast where it matters. The services come as interfaces with
 * HTTP implementations on BackendService; the in-memory stubs implement the user and student ones
 * too.
 */
#pragma once
#include "backend/userbackend/BackendService.h"

// Who the server knows: pupils, each a profile of the game, and teachers
namespace Nimbal::Backend::UserBackend {
// The virtual functions also make dynamic casts possible, by which the stubs tell pupils from
// teachers.
struct IUserInfo {
    virtual ~IUserInfo() = default;
    virtual std::string Id() const = 0;
    virtual std::string UserName() const = 0;
};
// Adds the stored id and the ability to rename, which IUserInfo alone doesn't offer.
struct UserInfoBase : IUserInfo {
    std::string id;
    UserInfoBase() = default;
    explicit UserInfoBase(std::string id) : id(std::move(id)) {}
    std::string Id() const override { return id; }
    // How much of the name is kept depends on the kind: a pupil takes it unchanged, a teacher
    // splits it into first and last name.
    virtual void SetUserName(const std::string& name) = 0;
};
struct UserStudentInfo : UserInfoBase {
    std::string identifier;                                // the nickname that the game shows
    UserStudentInfo() = default;
    UserStudentInfo(std::string id, std::string identifier) : UserInfoBase(std::move(id)), identifier(std::move(identifier)) {}
    std::string UserName() const override { return identifier; }
    void SetUserName(const std::string& name) override { identifier = name; }
    // Compares content, not identity; GroupInfo's comparison relies on it for its profiles.
    bool operator==(const UserStudentInfo& o) const { return id == o.id && identifier == o.identifier; }
};
struct UserTeacherInfo : UserInfoBase {
    // These member names are also listed in DESCRIBE, so renaming one means changing the list as
    // well.
    std::string first_name, last_name, email;
    const std::string& FirstName() const { return first_name; }
    const std::string& LastName() const { return last_name; }
    const std::string& Email() const { return email; }
    // With no last name the result ends in a space, as in "Ana "; SetUserName trims that again, so
    // the name survives the round trip.
    std::string FullName() const { return first_name + " " + last_name; }
    std::string UserName() const override { return FullName(); }
    void SetUserName(const std::string& name) override;
    std::string ToString() const;
    bool operator==(const UserTeacherInfo& o) const { return id == o.id && first_name == o.first_name && last_name == o.last_name && email == o.email; }
};

// Who is logged in. Answers none where the server does.
template<class T> struct IUserService {
    virtual ~IUserService() = default;
    // T decides the kind of user asked for, so the same call exists for pupils and for teachers.
    virtual Task<std::shared_ptr<T>> GetUserInfo(CancellationToken cancellationToken) = 0;
};
class UserTeacherService : public BackendService, public IUserService<UserTeacherInfo> {
public:
    UserTeacherService(std::string endPoint, Serializer serializer) : BackendService(std::move(endPoint), std::move(serializer)) {}
    Task<std::shared_ptr<UserTeacherInfo>> GetUserInfo(CancellationToken cancellationToken) override;
};
// The token with which a profile reaches its cloud storage
struct IExternalAuthorizationProviderService {
    virtual ~IExternalAuthorizationProviderService() = default;
    // The profile is named by its id and need not be the one logged in as far as this signature
    // goes.
    virtual Task<std::string> GetAuthorizationToken(std::string profileId, CancellationToken cancellationToken) = 0;
};
class ExternalAuthorizationProviderService : public BackendService, public IExternalAuthorizationProviderService {
public:
    ExternalAuthorizationProviderService(std::string endPoint, Serializer serializer) : BackendService(std::move(endPoint), std::move(serializer)) {}
    Task<std::string> GetAuthorizationToken(std::string profileId, CancellationToken cancellationToken) override;
};
}
namespace UserBackend::Student {
using Nimbal::Backend::UserBackend::UserStudentInfo;
// Works on a pupil given by id, whereas IUserService answers for whoever is logged in.
struct IStudentService {
    virtual ~IStudentService() = default;
    virtual Task<std::shared_ptr<UserStudentInfo>> UpdateStudent(std::shared_ptr<UserStudentInfo> student, CancellationToken cancellationToken) = 0;
    virtual Task<std::shared_ptr<UserStudentInfo>> GetStudent(std::string id, CancellationToken cancellationToken) = 0;
};
}
namespace Nimbal::Backend::UserBackend::Stubs {            // the real one; stored sessions and callers know it by this name
// Implements both pupil interfaces on one end point, so a single object can be handed out as
// either.
class UserStudentService : public BackendService, public ::UserBackend::Student::IStudentService, public IUserService<UserStudentInfo> {
public:
    UserStudentService(std::string endPoint, Serializer serializer) : BackendService(std::move(endPoint), std::move(serializer)) {}
    Task<std::shared_ptr<UserStudentInfo>> UpdateStudent(std::shared_ptr<UserStudentInfo> student, CancellationToken cancellationToken) override;
    Task<std::shared_ptr<UserStudentInfo>> GetStudent(std::string id, CancellationToken cancellationToken) override;
    Task<std::shared_ptr<UserStudentInfo>> GetUserInfo(CancellationToken cancellationToken) override;
};
}
