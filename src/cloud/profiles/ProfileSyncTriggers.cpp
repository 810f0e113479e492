/*
 * Keeps the cloud state of a profile and its running game in step. A commit during play starts a
 * synchronization; when the synchronizer's fault shows a conflict, TakeNewerState pauses the play,
 * pulls the newer state and reloads the session. Two paths lead there: NewerStateTrigger checks
 * behind a spinner within a time limit, while TakeLateState keeps asking with growing pauses and
 * takes behind a cover. Both look at IsSynchronizing first, so as not to disturb a request that is
 * running.
 */
#include "cloud/profiles/ProfileSyncTriggers.h"
#include "engine/content/Types.h"

namespace Tamboro::Profiles::Synchronization::Triggers {
using namespace Session;

// Takes the pointer by value, so the coroutine keeps the synchronizer alive after the caller has
// gone on.
static Task<> SynchronizeAlone(AnySynchronizer synchronizer) { co_await Quietly(SynchronizerExtensions::Synchronize(*synchronizer)); }

bool HasConflict(const ISynchronizer<>& synchronizer)
{
    auto fault = synchronizer.Fault();
    return fault && FindFailure<State::ProfileStateSynchronizationException>(fault->inner);
}
Task<bool> HasNewerState(AnySynchronizer synchronizer, std::function<bool()> isOver)
{
    constexpr float longestPause = 30;                     // seconds; the network may come back after an hour
    auto isKnown = [&] { return isOver() || (!synchronizer->IsSynchronizing() && HasConflict(*synchronizer)); };
    // Pauses grow from 1 to 2, 4, 8, 16 and then 30 seconds. Without a fault the first request
    // goes out at once; with one it waits a second.
    for (float pause = synchronizer->Fault() ? 1 : 0; !isKnown(); pause = std::clamp(2 * pause, 1.0f, longestPause)) {
        float until = Now() + pause;
        // Also wakes up early when the play is over or another request has found the conflict, so
        // the test below can leave without asking.
        auto mayAsk = [&] { return isKnown() || (!synchronizer->IsSynchronizing() && Now() >= until); };
        co_await Until(mayAsk);
        if (isKnown()) break;
        auto answer = co_await Quietly(SynchronizerExtensions::Synchronize(*synchronizer));
        if (answer.value == SynchronizationState::Synchronized) co_return false;
    }
    co_return !isOver();
}
Task<> ReloadItself(AnySession session) { co_await session->Reload(); }
// From the pull until the game has been opened anew, nothing that the child does is kept: it may not touch the game meanwhile
Task<bool> TakeNewerState(AnySynchronizer synchronizer, AnySession session, CancellationToken token, std::string who, Triggers::Reload reload, std::function<void()> reloads)
{
    bool isTaken = false;
    if (session->PlaySession()) session->PlaySession()->Pause();
    try {
        auto state = co_await SynchronizerExtensions::Synchronize(*synchronizer, token);
        if (state == SynchronizationState::Synchronized) {
            Log::Info("===> " + who + " for " + ShortNameOf(*synchronizer) + ": restoring a newer version, reload session");
            auto reloading = reload(session);              // closes its cover at once
            if (reloads) reloads();
            co_await reloading;
            isTaken = true;
        }
    }
    catch (const Cancelled&) { Log::Info(who + " gave up on a newer version"); }
    catch (...) {
        // The failure is logged and not passed on; the caller only gets false.
        auto failure = std::current_exception();
        Log::Failure(std::make_exception_ptr(Failure("Unexpected exception: " + TextOf(failure), failure)));
    }
    // Asked for again, because the reload may have put another play session in place. This also
    // runs after a failure or a cancel, or the play would stay paused.
    if (session->PlaySession()) session->PlaySession()->Resume();
    co_return isTaken;
}
static Task<> TakeBehindCover(AnySynchronizer synchronizer, AnySession session, std::function<bool()> isOver)
{
    CancellationSource limit;
    limit.CancelAfter(longestTake);
    auto isFree = [&] { return !synchronizer->IsSynchronizing(); };
    if (!isFree()) co_await Until(isFree, limit.Token());  // a new request would end a log-out's
    // Tested anew: during the wait the other request may have settled the conflict, or the play
    // may have ended.
    if (!isOver() && HasConflict(*synchronizer)) co_await TakeNewerState(synchronizer, session, limit.Token(), "TakeLateState");
}
Task<> TakeLateState(AnySynchronizer synchronizer, AnySession session, std::function<bool()> isOver, std::function<Task<>(Work)> cover)
{
    Work take = [=](CancellationToken) { return TakeBehindCover(synchronizer, session, isOver); };
    // At most three rounds. A fault without a conflict after a take leads to another; no fault, or
    // a conflict that still stands, ends it.
    for (int takes = 0; takes < 3; ++takes) {
        bool isNewer = co_await HasNewerState(synchronizer, isOver);
        co_await Seconds(0.1f);                            // the check of a tablet that has woken up is quicker
        if (!isNewer || isOver()) co_return;
        co_await cover(take);
        bool isCut = synchronizer->Fault() && !HasConflict(*synchronizer);         // the network went just then; else all is well, or the line too slow
        if (!isCut) co_return;
    }
}

void ProfileSyncStorageOnStateChanged::Initialize() { storageChangeSubscription = Synchronizer()->StateManager->Subscribe(std::shared_ptr<IObserver<ICommit>>(shared_from_this(), this)); }
void ProfileSyncStorageOnStateChanged::OnNext(const std::shared_ptr<ICommit>&)
{
    auto synchronizer = Synchronizer();
    // While TakeNewerState has the play paused, IsPlaying is false, so commits made then start no
    // request.
    if (synchronizer && !synchronizer->IsSynchronizing() && IProfileSessionManagerExtensions::IsPlaying(*profileSession, synchronizer->Entity())) Detach(SynchronizeAlone(synchronizer));
}

// ---- a newer game ------------------------------------------------------------------------------------------
bool NewerStateTrigger::IsPlaying() const
{
    auto synchronizer = Synchronizer();
    AnySession session;
    // Unlike the extension's IsPlaying, a paused play session counts here too.
    return synchronizer && IProfileSessionManagerExtensions::TryGet(*profileSession, synchronizer->Entity(), session) && session->PlaySession();
}
Task<> NewerStateTrigger::CheckConflicts()
{
    auto synchronizer = Synchronizer();
    auto session = IProfileSessionManagerExtensions::GetOrCreate(*profileSession, synchronizer->Entity());
    float begin = Now();
    const void* holder = &begin;                           // each check holds the spinner by itself
    spinnerView->SetVisible(true, holder);
    // Kept for later, so that the spinner is released after a failure as well; co_await is not
    // allowed inside a handler.
    std::exception_ptr failure;
    try { co_await CheckConflicts(synchronizer, session, holder); }
    catch (const Cancelled&) { Log::Info("ProfileSyncStorageOnResume CheckConflicts cancelled"); }
    catch (...) { failure = std::current_exception(); }
    float rest = begin + shortestSpinner - Now();
    // If this check no longer holds the spinner, as after a reload, there is nothing left to
    // prolong.
    if (rest > 0 && std::ranges::count(spinnerView->Sources(), holder)) co_await Seconds(rest);
    spinnerView->SetVisible(false, holder);
    if (failure) std::rethrow_exception(failure);
}
CancellationToken NewerStateTrigger::NewLimit()
{
    cancellationTokenSource = CancellationSource();
    cancellationTokenSource.CancelAfter(longestCheck);
    return cancellationTokenSource.Token();
}
Task<> NewerStateTrigger::CheckConflicts(AnySynchronizer synchronizer, AnySession session, const void* holder)
{
    auto token = NewLimit();
    auto mayBegin = [this, holder] { return MayBegin(holder); };
    co_await Until(mayBegin, token);
    // With a conflict already known, no request is made and the take below can follow directly. A
    // new request is detached so that the limit ends the waiting for it, not the request.
    if (!synchronizer->IsSynchronizing() && !HasConflict(*synchronizer)) Detach(SynchronizeAlone(synchronizer));       // may go on behind the play
    auto isDone = [synchronizer] { return !synchronizer->IsSynchronizing(); };
    co_await Until(isDone, token);
    if (!HasConflict(*synchronizer) || !IProfileSessionExtensions::IsPlaying(*session)) co_return;
    Triggers::Reload reload = [this](AnySession s) { return Reload(std::move(s)); };
    std::function<void()> uncover = [this, holder] { spinnerView->SetVisible(false, holder); };
    // A fresh limit, so the time spent waiting above does not shorten the take.
    co_await TakeNewerState(synchronizer, session, NewLimit(), "ProfileSyncStorageOnResume", reload, uncover);
}
}
