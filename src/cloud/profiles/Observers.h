#pragma once
#include "engine/base/Container.h"
#include <algorithm>

// Those who follow every new state of something. They belong to whoever made them: one that is gone is no longer told.
namespace Tamboro::Profiles {
template<class T> struct IObserver {
    virtual ~IObserver() = default;
    virtual void OnNext(const std::shared_ptr<T>& value) = 0;
    virtual void OnError(std::exception_ptr error) = 0;
    virtual void OnCompleted() = 0;
};
template<class T> struct IObservable {
    virtual ~IObservable() = default;
    // Once for each observer; disposing the answer ends it
    virtual std::shared_ptr<IDisposable> Subscribe(const std::shared_ptr<IObserver<T>>& observer) = 0;
};

template<class T> using ObserverList = std::vector<std::weak_ptr<IObserver<T>>>;
template<class T> bool Has(const ObserverList<T>& list, const std::shared_ptr<IObserver<T>>& observer)
{
    return std::ranges::any_of(list, [&](auto& o) { return o.lock() == observer; });
}
template<class T> class Unsubscriber : public IDisposable {
public:
    Unsubscriber(std::shared_ptr<ObserverList<T>> observers, std::weak_ptr<IObserver<T>> observer) : observers(std::move(observers)), observer(std::move(observer)) {}
    void Dispose() override { std::erase_if(*observers, [&](auto& o) { return o.expired() || o.lock() == observer.lock(); }); }
private:
    std::shared_ptr<ObserverList<T>> observers;
    std::weak_ptr<IObserver<T>> observer;
};

// The list that an observable keeps, in the order of subscription
template<class T> class Observers {
public:
    bool Add(const std::shared_ptr<IObserver<T>>& observer)            // false if it is there already
    {
        if (Has(*list, observer)) return false;
        list->push_back(observer);
        return true;
    }
    std::shared_ptr<IDisposable> Handle(const std::shared_ptr<IObserver<T>>& observer) const { return std::make_shared<Unsubscriber<T>>(list, observer); }
    bool Any() const { return std::ranges::any_of(*list, [](auto& o) { return !o.expired(); }); }
    void Tell(const std::shared_ptr<T>& value) const       // who leaves meanwhile is no longer told; a failure ends the round
    {
        auto now = *list;
        for (auto& o : now) if (auto observer = o.lock(); observer && Has(*list, observer)) observer->OnNext(value);
    }
private:
    std::shared_ptr<ObserverList<T>> list = std::make_shared<ObserverList<T>>();
};
}
