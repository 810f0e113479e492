/*
 * Runs the start, reload and quit of a play session as commands, behind a transition if the
 * settings ask for one. Start may first wait a limited time for a newer game from the cloud, and
 * leaves a later arrival to a task that runs beside the play. Reload and Quit need a play session
 * and throw without one.
 */
#include "account/profiles/ProfileSessionCommandManager.h"
#include "cloud/profiles/ProfileSyncTriggers.h"
#include "engine/base/Clock.h"
#include "framework/persistence/DataStorage.h"

namespace Veltrix::AccountServices::Profiles {
using namespace Tamboro::Profiles::Synchronization::Triggers;
using Tamboro::Profiles::Session::IProfileSessionExtensions::IsPlaying;
using Session_ = ProfileSessionCommandManager::Session;

void Session_::NeedPlaySession() const { if (!PlaySession()) throw Nimbal::Persistence::InvalidOperation("no play session for profile " + Profile()->ToString()); }
Task<> Session_::Begin(Command command)
{
    // Setup comes before the command, so the command finds the session prepared.
    Setup();
    return command->Execute();
}
// A game that is on its way comes first: once its child plays the old one, it is refused. Where the cloud didn't answer the last
// time, nobody waits for it, nor ever for her name and her classes.
Task<> Session_::BeginWithNewest(Command command)
{
    using enum Tamboro::Synchronization::SynchronizationState;
    auto game = Game();
    float begin = Now();
    auto isNewer = [&] { return game->IsPulling() || HasConflict(*game); };            // also one that was refused while she played
    auto longest = [&] { return isNewer() ? longestTake : game->State() == Synchronized ? longestWait : 0; };
    // The limit is worked out anew at each check but always counts from begin. Begun at 10 s after
    // a synchronized state, the wait ends at 13 s at the latest; if a pull shows up at 12 s, the
    // limit becomes 10 s plus longestTake.
    auto mayBegin = [&] { return !game->IsSynchronizing() || Now() >= begin + longest(); };
    if (game && !mayBegin()) co_await Until(mayBegin);
    // Late means still under way, or failed for a reason other than a conflict. Read before the
    // command runs, so it describes the game with which play begins.
    bool isLate = game && (game->IsSynchronizing() || (game->Fault() && !HasConflict(*game)));
    co_await Begin(command);
    if (isLate) Detach(TakeLate(game));
}
Task<> Session_::TakeLate(AnySynchronizer game)
{
    // Ends the watch once the profile has another synchronizer or the child has stopped playing.
    std::function<bool()> isOver = [&] { return Game() != game || !IsPlaying(*this); };
    std::function<Task<>(Work)> cover = [this](Work take) { return Transitions::TransitionerExtensions::Transition(transitioner, take); };
    // The session pointer shares ownership with shared_from_this, so this detached work keeps the
    // session alive.
    co_await TakeLateState(game, AnySession(shared_from_this(), this), isOver, cover);
}
Task<> Session_::BehindCover(std::function<Task<>(CancellationToken)> work)
{
    try {
        if (settings.transitionEnabled) co_await Transitions::TransitionerExtensions::Transition(transitioner, work);
        else co_await work(CancellationToken());
    } catch (...) {
        // Reported here and thrown on, so the caller learns of the failure too.
        ReportFailure(std::current_exception());
        throw;
    }
}
Task<AnyPlaySession> Session_::Start()
{
    std::function<Task<>(CancellationToken)> begin = [this](CancellationToken) { return BeginWithNewest(settings.start); };
    co_await BehindCover(begin);
    co_return PlaySession();
}
Task<AnyPlaySession> Session_::Reload()
{
    NeedPlaySession();
    std::function<Task<>(CancellationToken)> begin = [this](CancellationToken) { return Begin(settings.reload); };
    co_await BehindCover(begin);
    co_return PlaySession();
}
Task<AnyPlaySession> Session_::Quit()
{
    NeedPlaySession();
    auto ended = PlaySession();
    ended->Pause();
    // Taken away before the quit command runs: the command finds no play session, and a failing
    // command doesn't bring it back. The local pointer keeps the paused one for the caller.
    SetPlaySession(nullptr);
    std::function<Task<>(CancellationToken)> leave = [this](CancellationToken) { return settings.quit->Execute(); };
    co_await BehindCover(leave);
    co_return ended;
}
Task<AnyPlaySession> Session_::TearDown()
{
    if (settings.tearDown) co_await settings.tearDown->Execute();
    co_return co_await ProfileSession::TearDown();
}
}
