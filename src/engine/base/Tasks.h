#pragma once
#include "Cancellation.h"
#include "engine/objects/Ref.h"
#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

// A Task runs at once, inside the call, up to its first real wait, and resumes in the frame's task step.
// One that is a member function keeps its object's memory; it still has to ask whether the object lives.
// g++ 12 frees twice what a statement with co_await makes in braces, chooses by ?: or copies into a lambda:
// give such a value a name in the line before.

// ---- what a running coroutine keeps alive ----------------------------------------
// The object whose member function it is: a scene object, or a service held by shared_ptr
class Keeper {
public:
    Keeper() = default;
    explicit Keeper(Object& o) : object(&o) { KeepMemory(o); }
    explicit Keeper(std::shared_ptr<const void> s) : shared(std::move(s)) {}
    Keeper(const Keeper&) = delete;
    ~Keeper() { if (object) DropMemory(*object); }
private:
    Object* object = nullptr;
    std::shared_ptr<const void> shared;
};
// Services with tasks derive from it and are made by std::make_shared
struct Shared : std::enable_shared_from_this<Shared> { virtual ~Shared() = default; };

// ---- the engine's side -------------------------------------------------------------
struct TaskFrame {                                         // all running coroutines, so that a reset can drop them
    TaskFrame* previous;
    TaskFrame* next = nullptr;
    std::coroutine_handle<> handle;
    TaskFrame();
    ~TaskFrame();
    static TaskFrame* last;
};
struct Wait {                                              // lives in the frame of the waiting coroutine
    std::coroutine_handle<> handle;
    CancellationToken token;
    long since = 0;                                        // frame in which it began
    virtual ~Wait() = default;
    virtual bool Ready() = 0;
};
namespace Tasks {
    void Add(Wait* wait, bool endOfFrame = false);
    void Step();                                           // the frame's task step
    void EndOfFrame();
    void DropAll();                                        // tests and a new run
    long FrameCount();
    long StepCount();
    float Now();
    void OnUnobservedFailure(std::function<void(std::exception_ptr)> handler);   // beside the log
}
void ReportFailure(std::exception_ptr failure);            // to the log and the handler above; cancelling is none

template<class T> struct TaskState {
    std::optional<T> value;
    std::exception_ptr failure;
    bool done = false, watched = false;
    long at = 0;
    std::vector<std::coroutine_handle<>> waiters;
    ~TaskState() { if (failure && !watched) ReportFailure(failure); }
};
struct Nothing { bool operator==(const Nothing&) const = default; };

template<class T, class P> struct ReturnsValue { void return_value(T v) { static_cast<P*>(this)->state->value.emplace(std::move(v)); } };
template<class P> struct ReturnsNothing { void return_void() { static_cast<P*>(this)->state->value.emplace(); } };

template<class T = void> class [[nodiscard]] Task {
public:
    using Result = std::conditional_t<std::is_void_v<T>, Nothing, T>;
    struct promise_type : std::conditional_t<std::is_void_v<T>, ReturnsNothing<promise_type>, ReturnsValue<T, promise_type>> {
        std::shared_ptr<TaskState<Result>> state = std::make_shared<TaskState<Result>>();
        TaskFrame frame;
        Task get_return_object() { frame.handle = std::coroutine_handle<promise_type>::from_promise(*this); return Task(state); }
        std::suspend_never initial_suspend() noexcept { return {}; }
        struct Ending {
            bool await_ready() noexcept { return false; }
            template<class P> void await_suspend(std::coroutine_handle<P> h) noexcept {
                auto state = std::move(h.promise().state);
                state->done = true;
                h.destroy();
                for (auto waiter : std::exchange(state->waiters, {})) waiter.resume();
            }
            void await_resume() noexcept {}
        };
        Ending final_suspend() noexcept { return {}; }
        void unhandled_exception() { state->failure = std::current_exception(); }
    };
    explicit Task(std::shared_ptr<TaskState<Result>> s) : state(std::move(s)) {}
    bool Done() const { return state->done; }
    bool Failed() const { return state->done && state->failure; }

    struct Awaiter {
        std::shared_ptr<TaskState<Result>> state;
        bool await_ready() const { state->watched = true; return state->done; }
        void await_suspend(std::coroutine_handle<> h) const { state->waiters.push_back(h); }
        T await_resume() const {
            if (state->failure) std::rethrow_exception(state->failure);
            if constexpr (!std::is_void_v<T>) { if constexpr (std::copy_constructible<T>) return *state->value; else return std::move(*state->value); }
        }
    };
    Awaiter operator co_await() const { return {state}; }
    std::shared_ptr<TaskState<Result>> state;
};
template<class T> void Detach(Task<T>) {}                  // runs on alone; its failure is reported when it ends

// The promise of a member function keeps the memory of its object. Its body is compiled late, when a lambda's class is complete.
template<class T, class O> struct MemberPromise : Task<T>::promise_type {
    Keeper keeper;
    template<class... A> MemberPromise(O& self, A&...) : keeper(Keep(self)) {}
    static Keeper Keep(O& self) {
        using C = std::remove_const_t<O>;
        if constexpr (std::is_base_of_v<Object, C>) return Keeper(const_cast<C&>(self));
        else if constexpr (std::is_base_of_v<Shared, C>) return Keeper(std::shared_ptr<const void>(self.weak_from_this().lock()));
        else {
            static_assert(std::is_empty_v<C>, "a coroutine outlives the call: a class with tasks derives from Object or Shared, a coroutine lambda captures nothing, arguments go by value");
            return {};
        }
    }
};
// What a coroutine gets by reference may be gone when it goes on
template<class T, class... A> struct std::coroutine_traits<Task<T>, A...> {
    using promise_type = typename Task<T>::promise_type;
    static_assert((!std::is_reference_v<A> && ...), "a coroutine takes its arguments by value");
};
template<class T, class O, class... A> struct std::coroutine_traits<Task<T>, O&, A...> {
    using promise_type = MemberPromise<T, O>;
    static_assert((!std::is_reference_v<A> && ...), "a coroutine takes its arguments by value");
};

// ---- waits ----------------------------------------------------------------------------
template<class W> struct Awaits : Wait {
    bool await_ready() const { this->token.ThrowIfCancelled(); return false; }
    void await_suspend(std::coroutine_handle<> h) { handle = h; Tasks::Add(this, W::endOfFrame); }
    void await_resume() const { this->token.ThrowIfCancelled(); }
    static constexpr bool endOfFrame = false;
};
struct NextFrame : Awaits<NextFrame> {
    explicit NextFrame(CancellationToken t = {}) { token = std::move(t); }
    bool Ready() override { return Tasks::FrameCount() > since; }
};
struct EndOfFrame : Awaits<EndOfFrame> {                   // before destruction
    static constexpr bool endOfFrame = true;
    explicit EndOfFrame(CancellationToken t = {}) { token = std::move(t); }
    bool Ready() override { return true; }
};
struct Seconds : Awaits<Seconds> {                         // of game time
    explicit Seconds(float t, CancellationToken c = {}) : end(Tasks::Now() + t) { token = std::move(c); }
    float end;
    bool Ready() override { return Tasks::FrameCount() > since && Tasks::Now() >= end; }
};
struct Until : Awaits<Until> {                             // asked once in each task step to come
    template<class F> explicit Until(F&& f, CancellationToken c = {}) : condition(std::forward<F>(f)) {
        static_assert(std::is_lvalue_reference_v<F> || std::is_trivially_copyable_v<F>, "g++ 12 frees twice what this lambda copies: capture by &, or name the lambda in the line before");
        token = std::move(c);
    }
    std::function<bool()> condition;
    std::exception_ptr failure;
    bool Ready() override { try { return condition(); } catch (...) { failure = std::current_exception(); return true; } }
    void await_resume() const { if (failure) std::rethrow_exception(failure); token.ThrowIfCancelled(); }
};

// Set from outside: a dialog's answer, a web reply. Later values are ignored; waiters go on in the next task step.
template<class T = Nothing> class Completion {
public:
    void Set(T v = {}) { if (!state->done) { state->value = std::move(v); End(); } }
    void Fail(std::exception_ptr e) { if (!state->done) { state->failure = std::move(e); End(); } }
    void Cancel() { Fail(std::make_exception_ptr(Cancelled())); }
    bool Done() const { return state->done; }
    struct Waiter : Awaits<Waiter> {
        std::shared_ptr<TaskState<T>> state;
        Waiter(std::shared_ptr<TaskState<T>> s, CancellationToken t) : state(std::move(s)) { state->watched = true; this->token = std::move(t); }
        bool await_ready() const { if (!state->done) this->token.ThrowIfCancelled(); return state->done; }
        bool Ready() override { return state->done && state->at < Tasks::StepCount(); }
        T await_resume() const {
            if (!state->done) this->token.ThrowIfCancelled();
            if (state->failure) std::rethrow_exception(state->failure);
            return *state->value;
        }
    };
    Waiter Wait(CancellationToken token = {}) const { return {state, std::move(token)}; }
private:
    void End() { state->done = true; state->at = Tasks::StepCount(); }
    std::shared_ptr<TaskState<T>> state = std::make_shared<TaskState<T>>();
};

// ---- several tasks together --------------------------------------------------------------
// All have ended; the first failure is thrown then. None stops the others.
Task<> All(std::vector<Task<>> tasks);
template<class T> Task<std::vector<T>> All(std::vector<Task<T>> tasks) {
    std::vector<T> results;
    std::exception_ptr failure;
    for (size_t i = 0; i < tasks.size(); ++i) {
        try { T r = co_await tasks[i]; results.push_back(std::move(r)); }
        catch (...) { if (!failure) failure = std::current_exception(); }
    }
    if (failure) std::rethrow_exception(failure);
    co_return results;
}
template<class T> struct Outcome {                         // a result or a failure
    std::optional<T> value;
    std::exception_ptr failure;
    bool IsCancelled() const { return failure && FindFailure<Cancelled>(failure); }
};
template<class T> Task<std::vector<Outcome<typename Task<T>::Result>>> AllResults(std::vector<Task<T>> tasks) {
    std::vector<Outcome<typename Task<T>::Result>> results(tasks.size());
    for (size_t i = 0; i < tasks.size(); ++i) {
        try {
            if constexpr (std::is_void_v<T>) { co_await tasks[i]; results[i].value.emplace(); }
            else { T r = co_await tasks[i]; results[i].value.emplace(std::move(r)); }
        } catch (...) { results[i].failure = std::current_exception(); }
    }
    co_return results;
}
// The place of the first that has ended; the caller cancels the rest
template<class T> Task<int> First(std::vector<Task<T>> tasks) {
    for (auto& t : tasks) t.state->watched = true;
    int first = -1;
    auto ended = [&] { for (size_t i = 0; i < tasks.size(); ++i) if (tasks[i].Done()) { first = int(i); return true; } return false; };
    if (!ended()) co_await Until(ended);
    co_return first;
}
// Answers instead of throwing `Cancelled`; other failures are thrown
template<class T> struct Quiet { bool cancelled = false; std::optional<T> value; };
template<class T> Task<Quiet<typename Task<T>::Result>> Quietly(Task<T> task) {
    Quiet<typename Task<T>::Result> answer;
    try {
        if constexpr (std::is_void_v<T>) { co_await task; answer.value.emplace(); }
        else { T r = co_await task; answer.value.emplace(std::move(r)); }
    } catch (const Cancelled&) { answer.cancelled = true; }
    co_return answer;
}
