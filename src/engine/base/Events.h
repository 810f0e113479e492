#pragma once
#include "engine/objects/Ref.h"
#include "Clock.h"
#include "Tasks.h"
#include <functional>
#include <memory>
#include <vector>

// A listener's place in an event. Copies mean the same place; dropping it does not end it.
class Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::function<void()> end) : end(std::make_shared<std::function<void()>>(std::move(end))) {}
    void End() { if (end && *end) { auto f = std::exchange(*end, nullptr); f(); } }
    explicit operator bool() const { return end && *end; }
private:
    std::shared_ptr<std::function<void()>> end;
};

// Ends all its members together; one that is added later ends at once
class Subscriptions {
public:
    Subscriptions() = default;
    Subscriptions(const Subscriptions&) = delete;
    ~Subscriptions() { End(); }
    void Add(Subscription s) { if (ended) s.End(); else all.push_back(std::move(s)); }
    Subscriptions& operator+=(Subscription s) { Add(std::move(s)); return *this; }
    void Clear() { for (auto& s : std::exchange(all, {})) s.End(); }      // ends them; new ones may be added
    void End() { ended = true; Clear(); }
private:
    std::vector<Subscription> all;
    bool ended = false;
};

// Holds one subscription; a new one ends the old
class Slot {
public:
    Slot() = default;
    Slot(const Slot&) = delete;
    ~Slot() { held.End(); }
    Slot& operator=(Subscription s) { auto old = std::exchange(held, std::move(s)); old.End(); return *this; }
    void End() { std::exchange(held, {}).End(); }
private:
    Subscription held;
};

// Calls its listeners in the order added. While it fires, removed ones are no longer called and new ones wait.
template<class... A> class Event {
public:
    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    Subscription Add(std::function<void(A...)> f) { return Put(std::move(f), nullptr, false); }
    // Ends with its component
    Subscription Add(const Object* owner, std::function<void(A...)> f) { return Put(std::move(f), owner, true); }
    Subscription operator+=(std::function<void(A...)> f) { return Add(std::move(f)); }
    void Clear() { for (auto& l : *listeners) l->call = nullptr; listeners->clear(); }
    bool HasListeners() const { return !listeners->empty(); }
    void CallOnce(A... a)                                  // forgets its listeners, then calls them
    {
        auto now = std::exchange(*listeners, {});
        for (auto& l : now) if (l->Lives()) { auto call = l->call; call(a...); }
    }

    void operator()(A... a) const {                        // a listener's failure leaves through the caller
        auto now = *listeners;
        for (auto& l : now) if (l->Lives()) { auto call = l->call; call(a...); }
    }
    // For events that the engine raises: a failure is logged and ends that one call only
    void FireSafely(A... a) const {
        auto now = *listeners;
        for (auto& l : now) if (l->Lives()) { auto call = l->call; try { call(a...); } catch (...) { ReportFailure(std::current_exception()); } }
    }
private:
    struct Listener {
        std::function<void(A...)> call;
        RefBase owner;
        bool owned = false;
        bool Lives() const { return call && (!owned || owner); }
    };
    using List = std::vector<std::shared_ptr<Listener>>;
    Subscription Put(std::function<void(A...)> f, const Object* owner, bool owned) {
        std::erase_if(*listeners, [](auto& l) { return !l->Lives(); });
        auto l = std::make_shared<Listener>(Listener{std::move(f), RefBase(owner), owned});
        listeners->push_back(l);
        return Subscription([l, all = std::weak_ptr<List>(listeners)] {
            l->call = nullptr;
            if (auto list = all.lock()) std::erase(*list, l);
        });
    }
    std::shared_ptr<List> listeners = std::make_shared<List>();
};

// A value that tells its changes
template<class T> class State {
public:
    State() = default;
    explicit State(T v) : value(std::move(v)) {}
    const T& Get() const { return value; }
    operator const T&() const { return value; }
    void Set(T v) { if (value == v) return; value = std::move(v); Changed(value); }
    State& operator=(T v) { Set(std::move(v)); return *this; }
    Subscription Watch(std::function<void(const T&)> f) { auto s = Changed.Add(f); f(value); return s; }   // also tells the present value
    Event<const T&> Changed;
private:
    T value{};
};

// Asks f once a frame and tells only its changes, until the subscription ends
Subscription EachFrame(std::function<void()> f);
template<class T, class F> Subscription Changes(F f, std::function<void(const T&)> tell) {
    return EachFrame([f, tell, last = std::make_shared<T>(f())] { T now = f(); if (!(now == *last)) { *last = now; tell(now); } });
}

// Lets the first call through and drops the rest for so many seconds
template<class... A> std::function<void(A...)> Throttle(float seconds, std::function<void(A...)> f) {
    return [seconds, f, until = std::make_shared<std::optional<float>>()](A... a) {
        if (*until && Now() < **until) return;
        *until = Now() + seconds;
        f(a...);
    };
}
