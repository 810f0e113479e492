#pragma once
#include "cloud/sync/IFactory.h"
#include "engine/base/Events.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include <algorithm>

// What keeps one thing in step with its copy elsewhere. Synchronizers have no hook of the engine's containers: these
// would dispose them when the program ends, and with them what they keep here.
namespace Tamboro::Synchronization {
enum class SynchronizationState : int32_t { Faulted, None, NonSynchronized, Synchronized };        // the lowest counts where several are one
std::string ToText(SynchronizationState state);

struct SynchronizationException : Failure {
    SynchronizationState State;                            // from which the failed run had started
    int32_t RecoverAttempts = 0;                           // against this one lasting fault
    explicit SynchronizationException(SynchronizationState state, std::exception_ptr inner = nullptr) : Failure("A problem occurred while synchronizing state " + ToText(state), std::move(inner)), State(state) {}
};
using Fault_ = std::shared_ptr<SynchronizationException>;
struct DebugSettings { bool enabled = false; Colour color; };
struct IInitializable { virtual ~IInitializable() = default; virtual void Initialize() = 0; };     // attaches the triggers; called by whoever made it

template<class... T> struct ISynchronizer;
template<> struct ISynchronizer<> {
    virtual ~ISynchronizer() = default;
    virtual bool IsSynchronizing() const = 0;
    virtual SynchronizationState State() const = 0;
    virtual Fault_ Fault() const = 0;                      // why it is faulted; may outlast a run that did not fail
    // Fails only when it is cancelled, or by a mistake in the program. A newer request cancels this one.
    virtual Task<SynchronizationState> Synchronize(SynchronizationState fromState, CancellationToken cancellationToken) = 0;
    virtual void Release() = 0;                            // ends its triggers and its request
    virtual void Dispose() { Release(); }                  // and what its thing left here, once that is in the cloud
    virtual void Forget() {}                               // in any case: the thing is deleted
    Subscription StateStream(std::function<void(const SynchronizationState&)> tell) const;     // each change, once a frame
    virtual std::string ToString() const;
};
using AnySynchronizer = std::shared_ptr<ISynchronizer<>>;
template<class T> struct ISynchronizer<T> : virtual ISynchronizer<> { virtual const T& Entity() const = 0; };

namespace SynchronizerExtensions {
    inline Task<SynchronizationState> Synchronize(ISynchronizer<>& s, CancellationToken token = {}) { return s.Synchronize(s.State(), std::move(token)); }
    void DebugMessage(const ISynchronizer<>& s, const char* method, const std::string& message, Colour color = {1, 1, 1, 1}, std::optional<int> requestToken = {});
}

// Begins synchronizations when something happens
struct ISynchronizationTrigger {
    virtual ~ISynchronizationTrigger() = default;
    virtual void Initialize(const AnySynchronizer& synchronizer) = 0;
    virtual void Dispose() = 0;
};
using Triggers = std::vector<std::shared_ptr<ISynchronizationTrigger>>;
template<class... T> class SynchronizationTrigger;
template<> class SynchronizationTrigger<> : public ISynchronizationTrigger {
public:
    void Initialize(const AnySynchronizer& s) override { synchronizer = s; Initialize(); }
protected:
    virtual void Initialize() = 0;                         // subscribes; Dispose ends that
    AnySynchronizer Synchronizer() const { return synchronizer.lock(); }
private:
    std::weak_ptr<ISynchronizer<>> synchronizer;           // which owns this trigger
};
template<class T> class SynchronizationTrigger<T> : public SynchronizationTrigger<> {
protected:
    std::shared_ptr<ISynchronizer<T>> Synchronizer() const { return std::dynamic_pointer_cast<ISynchronizer<T>>(SynchronizationTrigger<>::Synchronizer()); }
};
template<class S, class T> class SynchronizationTrigger<S, T> : public SynchronizationTrigger<> {
protected:
    std::shared_ptr<S> Synchronizer() const
    {
        auto any = SynchronizationTrigger<>::Synchronizer();
        auto exact = std::dynamic_pointer_cast<S>(any);
        if (any && !exact) throw std::bad_cast();
        return exact;
    }
};

// One request at a time; what comes of it is its state and fault
template<class... T> class SynchronizerBase;
template<> class SynchronizerBase<> : public Shared, public virtual ISynchronizer<>, public IInitializable {
public:
    bool IsSynchronizing() const override { return RequestCancellationSource != nullptr; }
    SynchronizationState State() const override { return state; }
    Fault_ Fault() const override { return fault; }
    Task<SynchronizationState> Synchronize(SynchronizationState fromState, CancellationToken cancellationToken) override;
    void Initialize() override;
    void Release() override;
protected:
    explicit SynchronizerBase(Triggers triggers, DebugSettings debugSettings = {}) : debugSettings(debugSettings), synchronizationTriggers(std::move(triggers)) {}
    virtual Task<SynchronizationState> SynchronizeState(SynchronizationState fromState, int requestToken, CancellationToken cancellationToken) = 0;
    void DebugMessage(const char* method, const std::string& message, std::optional<int> requestToken = {}) const;
    DebugSettings debugSettings;
    SynchronizationState state = SynchronizationState::None;
    Fault_ fault;
    int requestTokenCounter = 0;
    bool isDisposed = false;
private:
    Triggers synchronizationTriggers;
    std::shared_ptr<CancellationSource> RequestCancellationSource;
};
template<class T> class SynchronizerBase<T> : public SynchronizerBase<>, public ISynchronizer<T> {
public:
    const T& Entity() const override { return entity; }
protected:
    SynchronizerBase(T entity, Triggers triggers, DebugSettings debugSettings) : SynchronizerBase<>(std::move(triggers), debugSettings), entity(std::move(entity)) {}
private:
    T entity;
};

// Several synchronizers of one thing as one
class CompositeBase : public Shared, public virtual ISynchronizer<>, public IInitializable {
public:
    bool IsSynchronizing() const override { return std::ranges::any_of(children, [](auto& c) { return c->IsSynchronizing(); }); }
    SynchronizationState State() const override;
    Fault_ Fault() const override;
    Task<SynchronizationState> Synchronize(SynchronizationState fromState, CancellationToken cancellationToken) override;
    void Initialize() override;
    void Release() override { for (auto& c : children) c->Release(); EndTriggers(); }
    void Dispose() override { for (auto& c : children) c->Dispose(); EndTriggers(); }
    void Forget() override { for (auto& c : children) c->Forget(); }
protected:
    CompositeBase(std::vector<AnySynchronizer> children, Triggers triggers);
    std::vector<AnySynchronizer> children;
private:
    void EndTriggers() { for (auto& t : triggers) t->Dispose(); }
    Triggers triggers;
};
template<class T> class CompositeSynchronizer : public CompositeBase, public ISynchronizer<T> {
public:
    using Children = std::vector<std::shared_ptr<ISynchronizer<T>>>;
    CompositeSynchronizer(T entity, const Children& synchronizers, Triggers triggers) : CompositeBase({synchronizers.begin(), synchronizers.end()}, std::move(triggers)), entity(std::move(entity)), synchronizers(synchronizers) {}
    const T& Entity() const override { return entity; }
    const Children& Synchronizers() const { return synchronizers; }
private:
    T entity;
    Children synchronizers;
};

// ---- one synchronizer for each entity --------------------------------------------------------------
template<class T> bool SameEntity(const T& a, const T& b) { return a == b; }           // entities may have their own
template<class T> struct ISynchronizerManager : virtual IFactory<T, std::shared_ptr<ISynchronizer<T>>> {
    using Synchronizer = std::shared_ptr<ISynchronizer<T>>;
    virtual Synchronizer TryGet(const T& entity) const = 0;            // or null
    virtual Synchronizer Get(const T& entity) const = 0;   // fails without one
    virtual std::vector<Synchronizer> Synchronizers() const = 0;
    virtual bool Remove(const T& entity) = 0;              // and disposes it
    virtual void Replace(const T& entity) = 0;             // lets its synchronizer go; what is here stays
};
template<class T> class SynchronizerManager : public Shared, public ISynchronizerManager<T> {
public:
    using typename ISynchronizerManager<T>::Synchronizer;
    Synchronizer TryGet(const T& entity) const override { auto i = Find(entity); return i == map.end() ? nullptr : i->second; }
    Synchronizer Get(const T& entity) const override { if (auto s = TryGet(entity)) return s; throw std::out_of_range("there is no synchronizer for it"); }
    std::vector<Synchronizer> Synchronizers() const override { std::vector<Synchronizer> all; for (auto& e : map) all.push_back(e.second); return all; }
    bool Remove(const T& entity) override { auto s = Take(entity); if (s) s->Dispose(); return s != nullptr; }
    void Replace(const T& entity) override { if (auto s = Take(entity)) s->Release(); }
protected:
    std::vector<std::pair<T, Synchronizer>> map;
private:
    auto Find(const T& entity) const { return std::ranges::find_if(map, [&](auto& e) { return SameEntity(e.first, entity); }); }
    Synchronizer Take(const T& entity)
    {
        auto i = Find(entity);
        if (i == map.end()) return nullptr;
        auto s = i->second;
        map.erase(i);
        return s;
    }
};
namespace ISynchronizerManagerExtensions {
    template<class T> std::shared_ptr<ISynchronizer<T>> GetOrCreate(ISynchronizerManager<T>& m, const T& entity) { auto s = m.TryGet(entity); return s ? s : m.Create(entity); }
    template<class T> bool Contains(const ISynchronizerManager<T>& m, const T& entity) { return m.TryGet(entity) != nullptr; }
    // At the app's end: synchronizers hold services that hold their manager
    template<class T> void LetAllGo(ISynchronizerManager<T>& m) { for (auto& s : m.Synchronizers()) m.Replace(s->Entity()); }
    template<class T> SynchronizationState GetState(const ISynchronizerManager<T>& m)
    {
        auto lowest = SynchronizationState::Synchronized;
        for (auto& s : m.Synchronizers()) lowest = std::min(lowest, s->State());
        return lowest;
    }
    template<class T> Subscription GetStateStream(std::shared_ptr<ISynchronizerManager<T>> m, std::function<void(const SynchronizationState&)> tell) { return Changes<SynchronizationState>([m] { return GetState(*m); }, std::move(tell)); }
}
template<class T> class FuncFactory : public IFactory<T> {
public:
    explicit FuncFactory(std::function<T()> make) : make(std::move(make)) {}
    T Create() override { return make(); }
private:
    std::function<T()> make;
};
}
