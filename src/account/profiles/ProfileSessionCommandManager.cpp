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
bool Session_::IsSynchronizing() const
{
    auto synchronizer = synchronizers->TryGet(Profile());
    return synchronizer && synchronizer->IsSynchronizing();
}
// A game that is on its way comes first: once its child plays the old one, it is refused. Where the cloud didn't answer the last
// time, nobody waits for it.
Task<> Session_::BeginWithNewest(Command command)
{
    using enum Tamboro::Synchronization::SynchronizationState;
    float until = Now() + longestWait;
    auto mayBegin = [this, until] { return !IsSynchronizing() || synchronizers->Get(Profile())->State() != Synchronized || Now() >= until; };
    if (!mayBegin()) co_await Until(mayBegin);
    bool isLate = IsSynchronizing();
    co_await Begin(command);
    if (isLate) Detach(TakeLate());
}
// The sooner the newest one opens all the same, the less is won in the old one, and lost
Task<> Session_::TakeLate()
{
    auto isHere = [this] { return !IsSynchronizing(); };
    if (!isHere()) co_await Until(isHere);
    auto synchronizer = synchronizers->TryGet(Profile());
    if (!synchronizer || !HasConflict(*synchronizer) || !IsPlaying(*this)) co_return;
    auto cover = co_await Transitions::TransitionerExtensions::Transition(transitioner);
    CancellationSource limit;
    limit.CancelAfter(longestTake);
    if (HasConflict(*synchronizer) && IsPlaying(*this)) co_await TakeNewerState(synchronizer, AnySession(shared_from_this(), this), limit.Token(), "ProfileSession");
    co_await cover->DisposeAsync();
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
