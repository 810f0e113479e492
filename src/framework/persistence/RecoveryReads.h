/*
 * Reads typed values from a storage so that a null or wrongly typed entry is replaced instead of
 * stopping the caller, and offers a queue of limited length. The reading variants lead to the
 * GetSafe that takes an activator, which logs the problem, makes a new value and hands it to the
 * callback. Nothing here writes that value back, so a caller who wants to keep it must store it in
 * the callback. The queue makes room at its front before it appends at its back.
 */
#pragma once
#include "framework/persistence/DataStorage.h"
#include <deque>

namespace Veltrix::AccountServices::Utilities {
using Nimbal::Persistence::IFullDataStorage;

// Typed reads that a damaged entry never stops: it is logged and replaced by a new value, which the caller may store
namespace DataStorageRecoveryExtensions {
    template<class T> using OnRecovered = std::function<void(const std::string& key, const std::shared_ptr<T>& value)>;
    template<class T> using Activator = std::function<std::shared_ptr<T>()>;
    template<class T> Activator<T> Default() { return [] { return std::make_shared<T>(); }; }

    template<class T> std::shared_ptr<T> GetSafe(IFullDataStorage& storage, const std::string& key, Activator<T> activator, OnRecovered<T> onRecovery = nullptr)
    {
        // Stands for the case where Get returns null without throwing; the catch below changes it
        // for an entry of another class. Other exceptions pass through to the caller.
        const char* problem = "BugFix: null ";
        try { if (auto value = storage.Get<T>(key)) return value; }
        catch (const Nimbal::Persistence::WrongClass&) { problem = "BugFix: corrupted "; }
        Log::Failure(std::make_exception_ptr(Nimbal::Persistence::InvalidOperation(problem + FullNameOf(typeid(T)))));
        auto value = activator();
        if (onRecovery) onRecovery(key, value);
        return value;
    }
    template<class T> std::shared_ptr<T> GetSafe(IFullDataStorage& storage, const std::string& key, OnRecovered<T> onRecovery = nullptr) { return GetSafe<T>(storage, key, Default<T>(), std::move(onRecovery)); }
    // An absent key is an ordinary case here: the activator's value is returned with no log entry
    // and no call to onRecovered.
    template<class T> std::shared_ptr<T> GetOrCreateSafe(IFullDataStorage& storage, const std::string& key, Activator<T> activator, OnRecovered<T> onRecovered)
    {
        return storage.HasKey(key) ? GetSafe<T>(storage, key, std::move(activator), std::move(onRecovered)) : activator();
    }
    template<class T> std::shared_ptr<T> GetOrCreateSafe(IFullDataStorage& storage, const std::string& key, OnRecovered<T> onRecovered = nullptr) { return GetOrCreateSafe<T>(storage, key, Default<T>(), std::move(onRecovered)); }
    // False when the value had to be replaced
    template<class T> bool TryGetSafe(IFullDataStorage& storage, const std::string& key, std::shared_ptr<T>& value, Activator<T> activator = Default<T>(), OnRecovered<T> onRecovery = nullptr)
    {
        bool healthy = true;
        // The wrapper is how a replacement is noticed, since GetSafe returns a value either way.
        // It refers to local variables, which works because GetSafe calls it before returning.
        value = GetSafe<T>(storage, key, std::move(activator), [&](auto& k, auto& v) { healthy = false; if (onRecovery) onRecovery(k, v); });
        return healthy;
    }
    template<class T> bool TryGetSafe(IFullDataStorage& storage, const std::string& key, std::shared_ptr<T>& value, OnRecovered<T> onRecovery) { return TryGetSafe<T>(storage, key, value, Default<T>(), std::move(onRecovery)); }
}

// A queue that drops its oldest items when it is full
template<class T> class CappedQueue {
public:
    Event<> OnCapacityReached;
    explicit CappedQueue(int capacity) : capacity(capacity) {}
    // Keeps the first items and raises no event, unlike AddRange, which keeps the last. With
    // capacity 2, the list 1, 2, 3 gives 1, 2 here, but 2, 3 when added to an empty queue.
    CappedQueue(int capacity, const std::vector<T>& first) : capacity(capacity) { for (auto& i : first) if (Count() < capacity) items.push_back(i); }
    void Enqueue(T item)
    {
        // Raised before anything is dropped, so a listener can still read or take the oldest
        // items; the loop then counts again.
        if (Count() >= capacity) OnCapacityReached();
        while (!items.empty() && Count() >= capacity) items.pop_front();
        items.push_back(std::move(item));
    }
    void AddRange(const std::vector<T>& more) { for (auto& i : more) Enqueue(i); }
    T Dequeue() { if (items.empty()) throw Nimbal::Persistence::InvalidOperation("the queue is empty"); T i = std::move(items.front()); items.pop_front(); return i; }
    // Throws if the queue runs out, after the items it had are already gone. An amount of zero or
    // less does nothing.
    void Dequeue(int amount) { while (amount-- > 0) Dequeue(); }
    // The queue must not be empty; unlike Dequeue, this does not check.
    const T& Peek() const { return items.front(); }
    int Count() const { return int(items.size()); }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
private:
    std::deque<T> items;
    int capacity;
};
}
