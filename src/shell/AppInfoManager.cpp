/*
 * Looks after a stored record with the number of play sessions and the strings already declared to
 * statistics. Load has to fill appInfo before the other methods use it; Tick then counts the
 * session and saves at intervals.
 */
#include "shell/AppInfoManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/content/Types.h"
#include "framework/persistence/RecoveryReads.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::App {
static constexpr float SessionStart = 60;                  // seconds of use

void AppInfoManager::Load() { appInfo = AccountServices::Utilities::DataStorageRecoveryExtensions::GetOrCreateSafe<AppInfo>(*appStorage, storageKey); }
void AppInfoManager::Tick()
{
    lastCurrentTime = Now();
    // A session counts once more than 60 seconds have passed since lastStartTime, which UnPause
    // sets anew.
    if (sessionIsJustStarting && lastCurrentTime - lastStartTime > SessionStart) {
        ++appInfo->playSessionCount;
        sessionIsJustStarting = false;
        if (auto* reports = ProfileContextManager::Reports()) reports->SendEvent("Session:Nb" + std::to_string(appInfo->playSessionCount));
    }
    // Puts the first save 60 seconds ahead instead of a whole interval: at time 10 with an
    // interval of 300 this gives -230, so saving is due after 70.
    if (lastSaveTime == -1) lastSaveTime = lastCurrentTime - timeBetweenSave + SessionStart;
    if (lastCurrentTime <= lastSaveTime + timeBetweenSave) return;
    lastSaveTime = lastCurrentTime;
    Save();
}
void AppInfoManager::UnPause() { lastStartTime = Now(); }
bool AppInfoManager::HasAlreadyDeclaredString(const std::string& name) const { return std::ranges::count(appInfo->declaredAnalyticsStrings, name) > 0; }
void AppInfoManager::DeclareString(const std::string& name)
{
    if (HasAlreadyDeclaredString(name)) return;
    appInfo->declaredAnalyticsStrings.push_back(name);
    // Saved at once, without waiting for Tick.
    Save();
}
DateTime AppInfoManager::ParseDate(const std::string& text)
{
    if (auto date = DateTime::Parse(text)) return *date;
    Log::Error(Format("failed to parse date:{0}  Exception:{1}", text, "it is no date"));
    // Unreadable text yields the present time, so callers always get a date.
    return DateTime::Now();
}
DESCRIBE(AppInfoManager::AppInfo, Record) { FIELDS(currentUserId, hasOpenScenePuzzle, declaredAnalyticsStrings, playSessionCount) }
}
