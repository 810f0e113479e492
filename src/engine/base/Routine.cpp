/*
 * Runs coroutines that yield their waits, either stepped by hand or driven for a component. Begin
 * puts a routine on a stack, runs its first stretch inside the call and leaves the rest to a
 * detached task. That task waits as the innermost routine asks, then lets Stretch run on. Handle,
 * component and task share one state, whose `stopped` flag ends the work.
 */
#include "engine/base/Routine.h"
#include "engine/base/Clock.h"
#include "engine/objects/Component.h"

using Handle = std::coroutine_handle<Routine::promise_type>;
static Handle FrameOf(const std::shared_ptr<void>& frame) { return Handle::from_address(frame.get()); }

// Copies of a Routine share one coroutine frame, which is destroyed with the last copy.
Routine::Routine(Handle h) : frame(h.address(), [](void* p) { Handle::from_address(p).destroy(); }) {}
bool Routine::Done() const { return FrameOf(frame).done(); }
const Pause& Routine::Waits() const { return FrameOf(frame).promise().pause; }
void Routine::Step()
{
    // A routine that steps itself would resume a coroutine that isn't suspended, which is
    // undefined.
    if (*running || Done()) return;
    auto keepFrame = frame;                                // it may drop itself meanwhile
    auto keepFlag = running;
    *keepFlag = true;
    FrameOf(keepFrame).resume();
    *keepFlag = false;
    // Taking the failure out means that it is thrown only once.
    if (auto failure = std::exchange(FrameOf(keepFrame).promise().failure, nullptr)) std::rethrow_exception(failure);
}

// ---- routines of components ---------------------------------------------------------------------
struct RoutineState {
    std::vector<Routine> stack;                            // the innermost one runs, the others wait for it
    bool stopped = false;
};

// Runs on until the innermost routine has something to wait for
static void Stretch(RoutineState& s)
{
    while (!s.stopped && !s.stack.empty()) {
        auto now = s.stack.back();
        now.Step();
        if (s.stopped) return;
        if (now.Done()) { s.stack.pop_back(); continue; }
        auto& wait = now.Waits();
        // The inner routine is stepped in this same loop; when it ends it is popped, and the outer
        // one goes on without waiting a frame.
        if (wait.sort == Pause::Sort::Routine) { s.stack.push_back(*wait.inner); continue; }
        return;
    }
}
static Task<> Drive(std::shared_ptr<RoutineState> s)
{
    while (!s->stopped && !s->stack.empty()) {
        Pause wait = s->stack.back().Waits();
        // Asks for `stopped` too, or a stopped routine would keep this task waiting for the end of
        // the other.
        auto over = [&] { return s->stopped || wait.done(); };
        if (wait.sort == Pause::Sort::EndOfFrame) co_await EndOfFrame();
        else if (wait.sort == Pause::Sort::Time) co_await Seconds(wait.seconds);
        else if (wait.sort == Pause::Sort::Task) co_await Until(over);
        else co_await NextFrame();
        Stretch(*s);
    }
    // Lets the next Begin on the component remove this state from its list.
    s->stopped = true;
}
RoutineHandle Component::Begin(Routine routine)
{
    RoutineHandle handle;
    handle.state = std::make_shared<RoutineState>();
    if (!enabled && !(created && on)) {
        Log::Error("no routine can begin: \"" + ShortNameOf(*this) + "\" is switched off or its object inactive", this);
        handle.state->stopped = true;
        return handle;
    }
    handle.state->stack.push_back(std::move(routine));
    std::erase_if(routines, [](auto& r) { return r->stopped; });
    routines.push_back(handle.state);
    Stretch(*handle.state);
    if (handle.IsRunning()) Detach(Drive(handle.state));
    return handle;
}
void Component::EndRoutines()
{
    for (auto& r : std::exchange(routines, {})) r->stopped = true;
}
void RoutineHandle::Stop() { if (state) state->stopped = true; }
bool RoutineHandle::IsRunning() const { return state && !state->stopped && !state->stack.empty(); }
