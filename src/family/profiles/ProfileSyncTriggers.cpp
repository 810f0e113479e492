#include "family/profiles/ProfileSyncTriggers.h"
#include "engine/Engine.h"
#include "engine/content/Types.h"
#include "family/screens/SceneTransitioner.h"

namespace TamboroFamily::Profiles {
void ProfileSyncStorageOnResume::Initialize() { focusSubscription = Engine::Focused() += [this](bool focus) { OnFocus(focus); }; }
void ProfileSyncStorageOnResume::Dispose()
{
    NewerStateTrigger::Dispose();
    focusSubscription.End();
}
void ProfileSyncStorageOnResume::OnFocus(bool focus)
{
    if (!focus) sleepTime = RealNow();
    else if (IsPlaying() && RealNow() - sleepTime > settings.inactivityTimeBeforeTrigger) Detach(CheckConflicts());
}
Task<> ProfileSyncStorageOnResume::Reload(Tamboro::Profiles::Session::AnySession session)
{
    Tamboro::Family::SceneTransitioner::Work reload = [session](CancellationToken) { return ReloadItself(session); };
    return Tamboro::Family::SceneTransitioner::Start(reload);
}
DESCRIBE(ProfileSyncStorageOnResume::Settings) { FIELDS(inactivityTimeBeforeTrigger, timeout) }
}
