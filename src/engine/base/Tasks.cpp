/*
 * Holds the waits of suspended coroutines and resumes those that are ready, once per call of Step
 * or EndOfFrame. Each task's frame is also linked into a list, so that DropAll can destroy
 * coroutines that still wait.
 */
#include "engine/base/Tasks.h"
#include "engine/base/Clock.h"

TaskFrame* TaskFrame::last = nullptr;
TaskFrame::TaskFrame() : previous(last)
{
    if (last) last->next = this;
    last = this;
}
TaskFrame::~TaskFrame()
{
    if (previous) previous->next = next;
    if (next) next->previous = previous; else last = previous;
}

static std::function<void(std::exception_ptr)> onUnobserved;
void ReportFailure(std::exception_ptr failure)
{
    if (!failure || FindFailure<Cancelled>(failure)) return;
    if (onUnobserved) onUnobserved(failure);               // decides what is worth a line
    else Log::Failure(failure);
}

namespace Tasks {
static std::vector<Wait*> waits, atEnd, running, staying;  // the last two are kept so that a step allocates nothing
static long step = 0;

long StepCount() { return step; }
long FrameCount() { return ::FrameCount(); }
float Now() { return ::Now(); }
void OnUnobservedFailure(std::function<void(std::exception_ptr)> handler) { onUnobserved = std::move(handler); }
void Add(Wait* wait, bool endOfFrame)
{
    wait->since = FrameCount();
    (endOfFrame ? atEnd : waits).push_back(wait);
}
static void Run(std::vector<Wait*>& list)
{
    // Counted before anything resumes: a Completion set during this step carries the same number,
    // so its waiters are ready only in the next one.
    ++step;
    running.swap(list);                                    // those that begin now wait for the next step
    staying.clear();
    for (size_t i = 0; i < running.size(); ++i) {
        auto* w = running[i];
        if (w->token.WakesUp(step) || w->Ready()) w->handle.resume();
        else staying.push_back(w);
    }
    running.clear();
    // Older waits go before those added meanwhile: if A and B wait and A resumes and adds C, the
    // list becomes B, C.
    list.insert(list.begin(), staying.begin(), staying.end());
}
void Step() { Run(waits); }
void EndOfFrame() { Run(atEnd); }
void DropAll()
{
    // Waits live inside coroutine frames, so the pointers go first. Each destroyed frame unlinks
    // itself, which moves `last` back until the loop ends.
    for (auto* list : {&waits, &atEnd, &running, &staying}) list->clear();
    while (TaskFrame::last) TaskFrame::last->handle.destroy();
    for (auto* list : {&waits, &atEnd}) list->clear();     // ends of coroutines may have begun waits
}
}

Task<> All(std::vector<Task<>> tasks)
{
    std::exception_ptr failure;
    for (size_t i = 0; i < tasks.size(); ++i) {
        // Awaited by place, so a failure of tasks[0] is the one thrown even if tasks[1] failed
        // earlier.
        try { co_await tasks[i]; }
        catch (...) { if (!failure) failure = std::current_exception(); }
    }
    if (failure) std::rethrow_exception(failure);
}
