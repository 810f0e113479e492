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
    Setup();
    return command->Execute();
}
// A game that is on its way comes first: once its child plays the old one, it is refused. Where the cloud didn't answer the last
// time, nobody waits for it, nor ever for her name and her classes.
Task<> Session_::BeginWithNewest(Command command)
{
    using enum Tamboro::Synchronization::SynchronizationState;
    auto game = Game();
    float until = Now() + longestWait;
    auto mayBegin = [&] { return !game->IsSynchronizing() || game->State() != Synchronized || Now() >= until; };
    if (game && !mayBegin()) co_await Until(mayBegin);
    bool isLate = game && (game->IsSynchronizing() || (game->Fault() && !HasConflict(*game)));
    co_await Begin(command);
    if (isLate) Detach(TakeLate(game));
}
// The sooner the newest one opens all the same, the less is won in the old one, and lost
Task<> Session_::TakeLate(AnySynchronizer game)
{
    auto isOver = [&] { return Game() != game || !IsPlaying(*this) || !(game->IsSynchronizing() || game->Fault()); };
    auto isRefused = [&] { return !isOver() && !game->IsSynchronizing() && HasConflict(*game); };
    for (float pause = 1; !isOver() && !isRefused(); pause *= 2) {     // as long as there is no network
        float until = Now() + pause;
        auto isTime = [&] { return isOver() || isRefused() || (!game->IsSynchronizing() && Now() >= until); };
        co_await Until(isTime);
        if (!isOver() && !isRefused()) co_await Quietly(Tamboro::Synchronization::SynchronizerExtensions::Synchronize(*game));
    }
    if (isOver()) co_return;
    auto cover = co_await Transitions::TransitionerExtensions::Transition(transitioner);
    CancellationSource limit;
    limit.CancelAfter(longestTake);
    if (isRefused()) co_await TakeNewerState(game, AnySession(shared_from_this(), this), limit.Token(), "ProfileSession");
    co_await cover->DisposeAsync();
    if (!HasConflict(*game)) co_await TakeLate(game);      // the network went just then, or all is well; else the line is too slow
}
Task<> Session_::BehindCover(std::function<Task<>(CancellationToken)> work)
{
    std::exception_ptr failure;
    try {
        if (settings.transitionEnabled) co_await Transitions::TransitionerExtensions::Transition(transitioner, work);
        else co_await work(CancellationToken());
    } catch (...) { failure = std::current_exception(); }
    if (!failure) co_return;
    ReportFailure(failure);
    std::rethrow_exception(failure);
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
