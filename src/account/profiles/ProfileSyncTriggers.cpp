/*
 * Synchronizes profiles when the application comes back from a pause, and sorts failures that no
 * task waited for. Both resume triggers compare the length of the pause with a threshold, then
 * detach a coroutine whose wait hangs on a token of their waiting source, so that Dispose can end
 * it. One starts a synchronization once the session allows; the other looks for a newer state and
 * checks for conflicts.
 */
#include "account/profiles/ProfileSyncTriggers.h"
#include "backend/BackendException.h"
#include "engine/base/Format.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::Profiles::Synchronization::Triggers {
using namespace Tamboro::Synchronization;
using Tamboro::Profiles::Synchronization::Triggers::HasConflict;
using Tamboro::Profiles::Synchronization::Triggers::HasNewerState;

static Task<> SynchronizeAlone(AnySynchronizer synchronizer, SynchronizeOnResumeTrigger::Login login, CancellationToken token)
{
    // The wait for a valid session has an end: after 5 seconds the synchronization starts even
    // with an expired one.
    float until = Now() + SynchronizeOnResumeTrigger::longestRenewal;
    auto mayBegin = [&] { return !login->SessionExpired() || Now() >= until; };
    if (!mayBegin()) co_await Until(mayBegin, token);
    // Asked again, since another synchronization may have begun during the wait.
    if (!synchronizer->IsSynchronizing()) co_await Quietly(SynchronizerExtensions::Synchronize(*synchronizer));
}

void SynchronizeOnResumeTrigger::OnApplicationResume(double inactivity)
{
    auto synchronizer = Synchronizer();
    if (!synchronizer || synchronizer->IsSynchronizing() || inactivity <= settings.intervalThreshold) return;
    Log::Info(Format("{0} sync {1} after sleep time {2}s > {3}s", ShortNameOf(*this), FullNameOf(*synchronizer), inactivity, settings.intervalThreshold));
    Detach(SynchronizeAlone(synchronizer, login(), waiting.Token()));
}
void SynchronizeOnResumeTrigger::Dispose()
{
    // Ends only the wait for the session: a synchronization that has already begun does not get
    // this token.
    waiting.Cancel();
    applicationEventManager->Remove(*this);
}

void ProfileSyncStorageOnResume::Dispose()
{
    NewerStateTrigger::Dispose();
    waiting.Cancel();
    applicationEventManager->Remove(*this);
}
void ProfileSyncStorageOnResume::OnApplicationResume(double inactivity)
{
    if (inactivity <= settings.inactivityTimeBeforeTrigger) return;
    // The fresh source goes in before the old one is cancelled; a cancelled source left in place
    // would hand the next fetch a token that is over already.
    std::exchange(waiting, CancellationSource()).Cancel();
    Detach(FetchNewest(IsPlaying()));
}
// Where nobody plays, it sends what failed to go out. Whoever begins to play has a wait of her own.
Task<> ProfileSyncStorageOnResume::FetchNewest(bool plays)
{
    auto synchronizer = Synchronizer();
    auto token = waiting.Token();
    if (plays) co_await CheckConflicts();
    else co_await Seconds(longestFetch, token);
    // Still running, or failed for a reason other than a conflict: only then is there something to
    // wait for.
    bool isOpen = synchronizer->IsSynchronizing() || (synchronizer->Fault() && !HasConflict(*synchronizer));
    if (!isOpen) co_return;                                // all is well, or the line is too slow
    std::function<bool()> isOver = [&] {
        // Play that went on at resume may continue; once it stops, plays stays false, and the next
        // start ends the wait. So playing, left, playing again gives true, false, over.
        plays = plays && IsPlaying();
        return token.IsCancelled() || (!plays && IsPlaying());
    };
    bool isNewer = co_await HasNewerState(synchronizer, isOver);
    if (isNewer) co_await CheckConflicts();
}
// The session's refresh holds the spinner before this: when it lets go, the token is valid
bool ProfileSyncStorageOnResume::MayBegin(const void* holder) const { return !spinnerView->Sources().empty() && spinnerView->Sources().front() == holder; }
DESCRIBE(ProfileSyncStorageOnResume::Settings) { FIELDS(inactivityTimeBeforeTrigger) }
DESCRIBE(SynchronizeOnResumeTrigger::Settings) { FIELDS(intervalThreshold) }
}
namespace Veltrix::AccountServices::Profiles {
static void Judge(std::exception_ptr failure)
{
    bool isOffline = FindFailure<Nimbal::Backend::BackendNetworkException>(failure) || FindFailure<Tamboro::CloudStorage::CloudStorageNetworkException>(failure);
    std::string type = "unknown";
    try { std::rethrow_exception(failure); } catch (const std::exception& e) { type = FullNameOf(e); } catch (...) {}
    if (isOffline) return Log::Info("Ignoring exception: " + TextOf(failure) + ". Type: " + type);
    Log::Failure(std::make_exception_ptr(Failure("Unobserved exception: " + TextOf(failure) + ", type: " + type, failure)));
}
void UnobservedTaskExceptionHandler::Initialize() { Tasks::OnUnobservedFailure(Judge); }
void UnobservedTaskExceptionHandler::Dispose() { Tasks::OnUnobservedFailure(nullptr); }
}
