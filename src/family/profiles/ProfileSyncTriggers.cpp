/*
 * Looks for a newer game on two occasions: when asked to for the current session, and when the
 * focus comes back after a long enough pause. FetchNewest finds the session's game and leaves the
 * rest to TakeLateState; the class notes when the focus goes, compares on the return and starts
 * CheckConflicts. Both give their work to the SceneTransitioner as the cover.
 */
#include "family/profiles/ProfileSyncTriggers.h"
#include "engine/Engine.h"
#include "engine/content/Types.h"
#include "family/screens/SceneTransitioner.h"

namespace TamboroFamily::Profiles {
using namespace Tamboro::Profiles::Session;
using namespace Tamboro::Profiles::Synchronization;
using namespace Triggers;

Task<> FetchNewest(std::shared_ptr<IProfileSessionManager> sessions, std::shared_ptr<ProfileSynchronizerManager> synchronizers, CancellationToken token)
{
    auto session = IProfileSessionManagerExtensions::GetCurrent(*sessions);
    auto game = session ? Tamboro::Profiles::Synchronization::State::OfGame(*synchronizers, session->Profile()) : nullptr;
    if (!game) co_return;
    // Compares the session itself and not its child: if the same child plays in another session,
    // this one is over too. The captured references hold, since this coroutine's frame lives until
    // the await below has ended.
    std::function<bool()> isOver = [&] { return token.IsCancelled() || IProfileSessionManagerExtensions::GetCurrent(*sessions) != session; };
    std::function<Task<>(Work)> cover = [](Work take) { return Tamboro::Family::SceneTransitioner::Start(take); };
    co_await TakeLateState(game, session, isOver, cover);
}
void ProfileSyncStorageOnResume::Initialize() { focusSubscription = Engine::Focused() += [this](bool focus) { OnFocus(focus); }; }
void ProfileSyncStorageOnResume::Dispose()
{
    NewerStateTrigger::Dispose();
    focusSubscription.End();
}
// Behind a cover its child may be leaving: the game would open over the apps or the menu. Whoever stays is asked for later, with the question.
void ProfileSyncStorageOnResume::OnFocus(bool focus)
{
    // With the default of 5, a focus lost at 100 and back at 105 starts nothing, since 5 > 5 is
    // false; back at 106 it does.
    if (!focus) sleepTime = RealNow();
    else if (IsPlaying() && !FindFirst<Tamboro::Family::SceneTransitioner>() && RealNow() - sleepTime > settings.inactivityTimeBeforeTrigger) Detach(CheckConflicts());
}
Task<> ProfileSyncStorageOnResume::Reload(Tamboro::Profiles::Session::AnySession session)
{
    // The session is captured by value, because the work may still run after this function has
    // returned.
    Tamboro::Family::SceneTransitioner::Work reload = [session](CancellationToken) { return ReloadItself(session); };
    return Tamboro::Family::SceneTransitioner::Start(reload);
}
DESCRIBE(ProfileSyncStorageOnResume::Settings) { FIELDS(inactivityTimeBeforeTrigger, timeout) }
}
