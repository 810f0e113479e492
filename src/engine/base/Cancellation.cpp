/*
 * Sources and tokens share one state, which Cancel marks once before it runs the callbacks, while
 * links and timers hold it only weakly.
 */
#include "engine/base/Cancellation.h"
#include "engine/base/Tasks.h"

struct CancellationState {
    bool cancelled = false;
    long at = 0;                                           // the step in which it happened: those that wait learn it in the next one
    int number = 0;
    std::vector<std::function<void()>> callbacks;
    void Cancel()
    {
        if (std::exchange(cancelled, true)) return;
        at = Tasks::StepCount();
        // The list is emptied first, so a callback may register others: those find the state
        // cancelled and run at once. One that throws is reported and the rest still run.
        for (auto& f : std::exchange(callbacks, {})) {
            try { f(); } catch (...) { ReportFailure(std::current_exception()); }
        }
    }
};

bool CancellationToken::IsCancelled() const { return state && state->cancelled; }
// Cancelled in step 10, it wakes waiters from step 11 on.
bool CancellationToken::WakesUp(long step) const { return IsCancelled() && state->at < step; }
int CancellationToken::Number() const { return state ? state->number : 0; }
void CancellationToken::OnCancel(std::function<void()> f) const
{
    if (IsCancelled()) f();
    else if (state) state->callbacks.push_back(std::move(f));
}

CancellationSource::CancellationSource() : state(std::make_shared<CancellationState>())
{
    static int count = 0;
    state->number = ++count;
}
CancellationSource CancellationSource::Linked(std::vector<CancellationToken> to)
{
    CancellationSource linked;
    // A token already cancelled runs the callback right away, so the linked source comes back
    // cancelled.
    for (auto& token : to)
        token.OnCancel([state = std::weak_ptr(linked.state)] { if (auto s = state.lock()) s->Cancel(); });
    return linked;
}
bool CancellationSource::IsCancelled() const { return state->cancelled; }
void CancellationSource::Cancel() { state->Cancel(); }

// Takes its arguments by value, as the coroutine outlives the call that starts it.
static Task<> CancelLater(std::weak_ptr<CancellationState> state, float seconds)
{
    co_await Seconds(seconds);
    if (auto s = state.lock()) s->Cancel();
}
void CancellationSource::CancelAfter(float gameSeconds) { Detach(CancelLater(state, gameSeconds)); }
