#pragma once
#include "Cancellation.h"
#include "engine/objects/Ref.h"
#include "Tasks.h"
#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <typeinfo>
#include <vector>

// Services may have these hooks; they are called in the order in which the services were bound
struct IInitializable { virtual ~IInitializable() = default; virtual void Initialize() = 0; };
struct ITickable { virtual ~ITickable() = default; virtual void Tick() = 0; };
struct IDisposable { virtual ~IDisposable() = default; virtual void Dispose() = 0; };
struct ILateDisposable { virtual ~ILateDisposable() = default; virtual void LateDispose() = 0; };

struct ServiceMissing : std::runtime_error { using runtime_error::runtime_error; };

// When a service is made
enum class Made { AtFirstUse, AtOnce, ForEachAsker };

// Holds services by type. Own bindings come first, then what is made anew in every scene, then those of the parents in order.
//   c.Bind<IStorage, Storage>(std::make_shared<Storage>(...));                     one instance under two types
//   c.Make<Menu>([](Container& c) { return std::make_shared<Menu>(c.Get<IStorage>()); });
// Components are bound too: a holder keeps their memory, not their life.
class Container : public Shared {
public:
    explicit Container(std::string name = "", std::vector<std::shared_ptr<Container>> parents = {});
    ~Container() override;
    const std::string& Name() const { return name; }
    const std::vector<std::shared_ptr<Container>>& Parents() const { return parents; }
    void AddParent(std::shared_ptr<Container> parent);
    bool DescendsFrom(const Container& ancestor) const;
    // Names others may ask for when they look for a parent
    void AddContract(std::string contract) { contracts.push_back(std::move(contract)); }
    const std::vector<std::string>& Contracts() const { return contracts; }

    class Binding;                                         // of one service
    // Under the types given, or under its own if none is
    template<class... As, class T> Binding& Bind(std::shared_ptr<T> service) {
        auto& b = Add<T, As...>(Wrapped<T, As...>([service](Container&) { return service; }), Made::AtFirstUse);
        b.instanceGiven = true;
        return b;
    }
    template<class... As, class T> Binding& Bind(T* component) requires std::is_base_of_v<Object, T> { return Bind<As...>(Hold(component)); }
    template<class... As, class F> Binding& Make(F make, Made when = Made::AtFirstUse) {
        using T = typename std::invoke_result_t<F, Container&>::element_type;
        return Add<T, As...>(Wrapped<T, As...>(std::move(make)), when);
    }
    template<class... As, class T> void BindIfNone(std::shared_ptr<T> service) { if (!IsBoundHere(First<T, As...>())) Bind<As...>(std::move(service)); }
    template<class... As, class T> void Rebind(std::shared_ptr<T> service) { Remove(First<T, As...>()); Bind<As...>(std::move(service)); }

    template<class T> std::shared_ptr<T> TryGet() { return std::static_pointer_cast<T>(Find(typeid(T))); }
    template<class T> std::shared_ptr<T> Get() { auto s = TryGet<T>(); if (!s) Missing(typeid(T)); return s; }
    // In the order bound, the parents' first
    template<class T> std::vector<std::shared_ptr<T>> All() {
        std::vector<std::shared_ptr<T>> all;
        for (auto& s : FindAll(typeid(T))) all.push_back(std::static_pointer_cast<T>(s));
        return all;
    }
    template<class T> bool IsBound(bool parentsToo = true) const { return parentsToo ? IsBoundAnywhere(typeid(T)) : IsBoundHere(typeid(T)); }

    // The engine's, or those of who made the container
    enum class Failing { EndsAll, IsLogged };              // what a service does that fails at its start
    void Initialize(Failing failing = Failing::EndsAll);   // makes those wanted at once, then calls their hooks
    void Tick();
    void Dispose();                                        // Dispose of all, then LateDispose of all; fires the token first
    CancellationToken Token() const { return ending.Token(); }
    bool IsDisposed() const { return disposed; }

    template<class T> static std::shared_ptr<T> Hold(T* component) {
        if (!component) return nullptr;
        KeepMemory(*component);
        return std::shared_ptr<T>(component, [](T* c) { DropMemory(*c); });
    }
private:
    // A made service, seen as each type it is bound under
    struct Instance {
        std::shared_ptr<void> whole;
        std::vector<std::pair<std::type_index, std::shared_ptr<void>>> as;
        std::shared_ptr<IInitializable> initializable;
        std::shared_ptr<ITickable> tickable;
        std::shared_ptr<IDisposable> disposable;
        std::shared_ptr<ILateDisposable> lateDisposable;
    };
    using Maker = std::function<Instance(Container&)>;
    template<class T, class... As> static std::type_index First() { const std::type_info* all[] = {&typeid(As)..., &typeid(T)}; return *all[0]; }
    template<class H, class T> static std::shared_ptr<H> Hook(const std::shared_ptr<T>& s) {
        if constexpr (std::is_convertible_v<T*, H*>) return s;
        else if constexpr (std::is_polymorphic_v<T>) return std::dynamic_pointer_cast<H>(s);
        else return nullptr;
    }
    template<class T, class... As, class F> static Maker Wrapped(F make) {
        return [make = std::move(make)](Container& c) {
            std::shared_ptr<T> s = make(c);
            Instance i{s, {}, Hook<IInitializable>(s), Hook<ITickable>(s), Hook<IDisposable>(s), Hook<ILateDisposable>(s)};
            if constexpr (sizeof...(As) == 0) i.as.emplace_back(typeid(T), s);
            else (i.as.emplace_back(typeid(As), std::shared_ptr<As>(s)), ...);
            return i;
        };
    }
    template<class T, class... As> Binding& Add(Maker make, Made when) {
        std::vector<std::type_index> as{typeid(As)...};
        if (as.empty()) as.push_back(typeid(T));
        auto& b = AddBinding(std::move(as), std::move(make), when);
        b.info = &typeid(T);
        return b;
    }
    Binding& AddBinding(std::vector<std::type_index> as, Maker make, Made when);
    Instance New(Binding& b);
    Instance& Use(Binding& b);
    std::shared_ptr<void> Of(Binding& b, std::type_index type);
    std::shared_ptr<Binding> OwnBinding(std::type_index type) const;
    Binding* Recipe(std::type_index type);                 // of what every scene's container makes anew, the nearest above
    std::shared_ptr<void> Find(std::type_index type);
    std::vector<std::shared_ptr<void>> FindAll(std::type_index type);
    bool IsBoundHere(std::type_index type) const;
    bool IsBoundAnywhere(std::type_index type) const;
    void Remove(std::type_index type);
    [[noreturn]] void Missing(const std::type_info& type) const;

    std::string name;
    std::vector<std::shared_ptr<Container>> parents;
    std::vector<std::string> contracts;
    std::vector<std::shared_ptr<Binding>> bindings;
    CancellationSource ending;
    bool initialized = false, disposed = false;
public:
    class Binding {
    public:
        Binding& AnewInScenes() { anewInScenes = true; return *this; }     // every scene's container makes its own
    private:
        friend class Container;
        std::vector<std::type_index> as;
        Maker make;
        Made when = Made::AtFirstUse;
        const std::type_info* info = nullptr;
        std::optional<Instance> instance;
        bool anewInScenes = false, instanceGiven = false, making = false, initialized = false;
        bool copied = false;                               // made from a parent's recipe: what is bound here by name goes before it
    };
};

// Fills a container: named by a scene file, or called by the composition root
struct IInstaller { virtual ~IInstaller() = default; virtual void InstallBindings(Container& container) = 0; };
