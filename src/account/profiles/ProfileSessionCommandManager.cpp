#include "account/profiles/ProfileSessionCommandManager.h"
#include "engine/base/Clock.h"
#include "framework/persistence/DataStorage.h"

namespace Veltrix::AccountServices::Profiles {
using Session_ = ProfileSessionCommandManager::Session;

void Session_::NeedPlaySession() const { if (!PlaySession()) throw Nimbal::Persistence::InvalidOperation("no play session for profile " + Profile()->ToString()); }
Task<> Session_::Begin(Command command)
{
    Setup();
    return command->Execute();
}
// A game that is on its way comes first: once its child plays the old one, it would be refused
Task<> Session_::BeginWithNewest(Command command)
{
    auto mayBegin = [this, until = Now() + longestWait] { return !profileManager->IsSynchronizing(Profile()) || Now() >= until; };
    if (!mayBegin()) co_await Until(mayBegin);
    co_await Begin(command);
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
