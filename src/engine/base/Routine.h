#pragma once
#include "Tasks.h"
#include <any>

// A step sequence of one component, written as a coroutine that says `co_yield` for each wait:
//   Routine Blink() { co_yield Pause::Frame(); co_yield Pause::Time(0.5f); co_yield Pause::For(OtherRoutine()); co_yield Value(3); }
// It ends when its component is destroyed or switched off (see Component::Begin), and can be stepped by hand.
class Routine {
public:
    struct Pause {
        enum class Sort { Frame, EndOfFrame, Time, Routine, Task, Value } sort = Sort::Frame;
        float seconds = 0;
        std::shared_ptr<Routine> inner;
        std::function<bool()> done;                        // a task's end
        std::any value;                                    // handed out to whoever steps it
        static Pause Frame() { return {}; }
        static Pause EndOfFrame() { Pause p; p.sort = Sort::EndOfFrame; return p; }
        static Pause Time(float seconds) { Pause p; p.sort = Sort::Time; p.seconds = seconds; return p; }
        static Pause For(Routine r) { Pause p; p.sort = Sort::Routine; p.inner = std::make_shared<Routine>(std::move(r)); return p; }
        template<class T> static Pause For(Task<T> t) { Pause p; p.sort = Sort::Task; p.done = [t] { return t.Done(); }; return p; }
        static Pause Value(std::any v) { Pause p; p.sort = Sort::Value; p.value = std::move(v); return p; }
    };
    struct promise_type {
        Pause pause;
        std::exception_ptr failure;
        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        std::suspend_always yield_value(Pause p) { pause = std::move(p); return {}; }
        void return_void() {}
        void unhandled_exception() { failure = std::current_exception(); }
    };
    explicit Routine(std::coroutine_handle<promise_type> h);
    bool Done() const;
    void Step();                                           // runs one stretch; nothing for one that has ended
    const Pause& Waits() const;                            // what it waits for; stepping by hand does not respect it
private:
    std::shared_ptr<void> frame;
    std::shared_ptr<bool> running = std::make_shared<bool>(false);
};
using Pause = Routine::Pause;

struct RoutineState;

// A begun routine: to stop it or to ask whether it still runs
class RoutineHandle {
public:
    void Stop();                                           // one that stops itself runs on to its next wait
    bool IsRunning() const;
private:
    friend class Component;
    std::shared_ptr<RoutineState> state;
};
