/*
 * Logs a problem the first time its id comes up, and throws Failure when a condition holds.
 */
#include "foundation/utilities/BugFix.h"
#include "engine/Engine.h"
#include "engine/base/Log.h"
#include <algorithm>

namespace Veltrix::Duvorov {
RESETS(BugFix::m_ReportedIDs)
void BugFix::ReportOnce(const std::string& id, const std::string& message)
{
    // Only the id counts: another message under it is dropped.
    if (std::ranges::find(m_ReportedIDs, id) != m_ReportedIDs.end()) return;
    m_ReportedIDs.push_back(id);
    Log::Write(LogType::Exception, id + " : " + message);
}
void BugFix::FailIf(bool condition, const std::string& message) { if (condition) throw Failure(message); }
}
