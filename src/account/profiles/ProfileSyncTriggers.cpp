#include "account/profiles/ProfileSyncTriggers.h"
#include "backend/BackendException.h"
#include "engine/base/Format.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::Profiles::Synchronization::Triggers {
using namespace Tamboro::Profiles::Session;
using namespace Tamboro::Synchronization;
using Tamboro::Profiles::Synchronization::State::ProfileStateSynchronizationException;

static Task<> SynchronizeAlone(AnySynchronizer synchronizer) { co_await Quietly(SynchronizerExtensions::Synchronize(*synchronizer)); }
static void LogUnexpected(std::exception_ptr failure) { Log::Failure(std::make_exception_ptr(Failure("Unexpected exception: " + TextOf(failure), failure))); }

bool HasConflict(const ISynchronizer<>& synchronizer)
{
    auto fault = synchronizer.Fault();
    return fault && FindFailure<ProfileStateSynchronizationException>(fault->inner);
}
// From the pull until the game has been opened anew, nothing that the child does is kept: it may not touch the game meanwhile
Task<bool> TakeNewerState(AnySynchronizer synchronizer, AnySession session, CancellationToken token, std::string who, std::function<void()> reloads)
{
    bool isTaken = false;
    if (session->PlaySession()) session->PlaySession()->Pause();
    try {
        auto state = co_await SynchronizerExtensions::Synchronize(*synchronizer, token);
        if (state == SynchronizationState::Synchronized) {
            Log::Info("===> " + who + " for " + ShortNameOf(*synchronizer) + ": restoring a newer version, reload session");
            auto reload = session->Reload();               // closes its cover at once
            if (reloads) reloads();
            co_await reload;
            isTaken = true;
        }
    }
    catch (const Cancelled&) { Log::Info(who + " gave up on a newer version"); }
    catch (...) { LogUnexpected(std::current_exception()); }
    if (session->PlaySession()) session->PlaySession()->Resume();
    co_return isTaken;
}

void ProfileSyncStorageOnStateChanged::Initialize() { storageChangeSubscription = Synchronizer()->StateManager->Subscribe(std::shared_ptr<Tamboro::Profiles::IObserver<ICommit>>(shared_from_this(), this)); }
void ProfileSyncStorageOnStateChanged::OnNext(const std::shared_ptr<ICommit>&)
{
    auto synchronizer = Synchronizer();
    if (synchronizer && !synchronizer->IsSynchronizing() && IProfileSessionManagerExtensions::IsPlaying(*profileSession, synchronizer->Entity())) Detach(SynchronizeAlone(synchronizer));
}

void SynchronizeOnResumeTrigger::OnApplicationResume(double inactivity)
{
    auto synchronizer = Synchronizer();
    if (!synchronizer || synchronizer->IsSynchronizing() || inactivity <= settings.intervalThreshold) return;
    Log::Info(Format("{0} sync {1} after sleep time {2}s > {3}s", ShortNameOf(*this), FullNameOf(*synchronizer), inactivity, settings.intervalThreshold));
    Detach(SynchronizeAlone(synchronizer));
}

// ---- a newer game ------------------------------------------------------------------------------------------
void ProfileSyncStorageOnResume::Dispose()
{
    cancellationTokenSource.Cancel();
    applicationEventManager->Remove(*this);
}
void ProfileSyncStorageOnResume::OnApplicationResume(double inactivity)
{
    auto synchronizer = Synchronizer();
    if (synchronizer && inactivity > settings.inactivityTimeBeforeTrigger && IProfileSessionManagerExtensions::IsPlaying(*profileSession, synchronizer->Entity())) Detach(CheckConflicts());
}
Task<> ProfileSyncStorageOnResume::CheckConflicts()
{
    auto synchronizer = Synchronizer();
    auto session = IProfileSessionManagerExtensions::GetOrCreate(*profileSession, synchronizer->Entity());
    CancellationSource limit;
    cancellationTokenSource = limit;
    limit.CancelAfter(longestCheck);
    float begin = Now();
    const void* holder = &begin;                           // each check holds the spinner by itself
    spinnerView->SetVisible(true, holder);
    std::exception_ptr failure;
    try { co_await CheckConflicts(synchronizer, session, limit.Token(), holder); }
    catch (const Cancelled&) { Log::Info("ProfileSyncStorageOnResume CheckConflicts cancelled"); }
    catch (...) { failure = std::current_exception(); }
    float rest = begin + shortestSpinner - Now();
    if (rest > 0 && std::ranges::count(spinnerView->Sources(), holder)) co_await Seconds(rest);
    spinnerView->SetVisible(false, holder);
    if (failure) std::rethrow_exception(failure);
}
// The session's refresh holds the spinner before this: when it lets go, the token is valid
Task<> ProfileSyncStorageOnResume::CheckConflicts(AnySynchronizer synchronizer, AnySession session, CancellationToken token, const void* holder)
{
    auto isFirst = [this, holder] { return !spinnerView->Sources().empty() && spinnerView->Sources().front() == holder; };
    co_await Until(isFirst, token);
    if (!synchronizer->IsSynchronizing() && !HasConflict(*synchronizer)) Detach(SynchronizeAlone(synchronizer));       // may go on behind the play
    auto isDone = [synchronizer] { return !synchronizer->IsSynchronizing(); };
    co_await Until(isDone, token);
    if (!HasConflict(*synchronizer) || !IProfileSessionExtensions::IsPlaying(*session)) co_return;
    std::function<void()> uncover = [this, holder] { spinnerView->SetVisible(false, holder); };
    co_await TakeNewerState(synchronizer, session, token, "ProfileSyncStorageOnResume", uncover);
}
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
