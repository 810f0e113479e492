/*
 * Describes the report of a played activity and the services meant to carry it. Code works with
 * reportedAt and achievements, while JSON holds their private counterparts, which the two hooks
 * keep in step.
 */
#pragma once
#include "backend/userbackend/BackendStubs.h"
#include "engine/base/DateTime.h"

namespace Nimbal::Backend::UserBackend {
// One activity that a child played, as the server stores it
struct ActivityReport {
    // One entry of the achievements map as a record with named fields, since the map is written as
    // a list.
    struct AchievementCompletion {
        std::string achievementName;
        bool completed = false;
        bool operator==(const AchievementCompletion&) const = default;
    };
    std::string profileId, activity, activityConfigurationName, sessionName;
    int32_t year = 0;
    bool started = false;
    int32_t timeSpent = 0, stars = 0;
    std::string version;
    std::vector<int> errorsPerStep;
    DateTime reportedAt;
    TextMap<bool> achievements;
    bool operator==(const ActivityReport& o) const;
    // Overwrites the private fields from the public ones, so a change to the public ones is what
    // gets written.
    void OnBeforeSerialize();
    // Goes the other way and adds to achievements without emptying it first.
    void OnAfterDeserialize();
private:
    DESCRIBED(ActivityReport)
    std::string serializableReportedAt;                    // how the last two stand in JSON
    std::vector<AchievementCompletion> serializableAchievements;
};
// Has no operation yet: the server takes no reports
class ActivityReportService : public BackendService {
public:
    // Opens the base's protected constructor to callers and leaves the time limit at its default
    // of 10 seconds.
    ActivityReportService(std::string endPoint, Serializer serializer) : BackendService(std::move(endPoint), std::move(serializer)) {}
};
}
namespace Nimbal::Backend::UserBackend::Testing {
class ActivityReportServiceStub : public BackendServiceStub {
public:
    using BackendServiceStub::BackendServiceStub;
    Task<bool> PublishActivityReport(ActivityReport activityReport, CancellationToken cancellationToken);      // false: the server could not take it
};
// Lets a settings object stand for the service by passing each call on to the stub, so an
// authenticator set here is the stub's own.
struct ActivityReportServiceScriptableStub : Settings {
    // Must be set before any method is called, as they all go straight through it.
    std::shared_ptr<ActivityReportServiceStub> stub;
    std::shared_ptr<IAuthenticator> Authenticator() const { return stub->Authenticator(); }
    void SetAuthenticator(std::shared_ptr<IAuthenticator> a) { stub->SetAuthenticator(std::move(a)); }
    Task<bool> PublishActivityReport(ActivityReport report, CancellationToken token) { return stub->PublishActivityReport(std::move(report), std::move(token)); }
};
}
