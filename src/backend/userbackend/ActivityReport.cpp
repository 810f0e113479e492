/*
 * Moves a played activity's report to and from JSON and compares two reports. The date and the
 * achievements pass through text and list fields that are filled just before writing and read back
 * just after reading. A stub also imitates publishing a report.
 */
#include "backend/userbackend/ActivityReport.h"

namespace Nimbal::Backend::UserBackend {
bool ActivityReport::operator==(const ActivityReport& o) const
{
    // The two serializable fields are left out: they are copies from the last writing or reading
    // and may lag behind.
    return profileId == o.profileId && activity == o.activity && activityConfigurationName == o.activityConfigurationName && sessionName == o.sessionName && year == o.year && started == o.started
        && timeSpent == o.timeSpent && stars == o.stars && version == o.version && errorsPerStep == o.errorsPerStep && reportedAt == o.reportedAt && achievements.items == o.achievements.items;
}
void ActivityReport::OnBeforeSerialize()
{
    serializableReportedAt = reportedAt.FullIsoText();
    // Without this a second writing would list each achievement twice.
    serializableAchievements.clear();
    for (auto& [name, completed] : achievements.items) serializableAchievements.push_back({name, completed});
}
void ActivityReport::OnAfterDeserialize()
{
    auto date = DateTime::Parse(serializableReportedAt);
    // An unreadable date doesn't lose the report: it is logged, and the present time takes its
    // place.
    if (!date) Log::Error("Impossible to parse date, string: " + serializableReportedAt);
    reportedAt = date ? *date : DateTime::Now();
    // If a name stands in the list twice, the later entry wins.
    for (auto& a : serializableAchievements) achievements[a.achievementName] = a.completed;
}
using Completion_ = ActivityReport::AchievementCompletion;
DESCRIBE(Completion_) { FIELDS(achievementName, completed) }
DESCRIBE(ActivityReport)
{
    FIELDS(profileId, activity, activityConfigurationName, sessionName, year, started, timeSpent, stars, version, errorsPerStep)
    MARKED(Private | Saved, serializableReportedAt, serializableAchievements)
    BEFORE_WRITING(OnBeforeSerialize)
    AFTER_READING(OnAfterDeserialize)
}
}
namespace Nimbal::Backend::UserBackend::Testing {
Task<bool> ActivityReportServiceStub::PublishActivityReport(ActivityReport, CancellationToken token)
{
    co_await Arrive(token);
    // An emulated status 500 becomes false. Another BackendException is thrown on, as is the
    // cancellation of the wait above.
    try { co_await EmulateInternalServerError(); }
    catch (const BackendException& e) { if (e.StatusCode != int(HttpStatusCode::InternalServerError)) throw; co_return false; }
    co_return true;
}
}
