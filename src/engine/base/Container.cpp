/*
 * Keeps a list of bindings, recipes that make a service and tell under which types it is seen. A
 * lookup tries the own bindings in the order bound, then parent after parent, and ends in Use for
 * a kept instance or in New for a fresh one. Initialize starts the services, Tick drives them and
 * Dispose ends them, with hooks called in binding order on the instances made so far. Makers and
 * hooks may bind more services meanwhile, so the loops over bindings that call them go by index
 * and hold the binding.
 */
#include "engine/base/Container.h"

Container::Container(std::string n, std::vector<std::shared_ptr<Container>> p) : name(std::move(n)), parents(std::move(p)) {}
// Without Dispose the token still fires here, but the services' hooks are not called.
Container::~Container() { if (!disposed) ending.Cancel(); }
void Container::AddParent(std::shared_ptr<Container> parent) { if (parent) parents.push_back(std::move(parent)); }
bool Container::DescendsFrom(const Container& ancestor) const
{
    for (auto& p : parents) if (p.get() == &ancestor || p->DescendsFrom(ancestor)) return true;
    return false;
}

Container::Binding& Container::AddBinding(std::vector<std::type_index> as, Maker make, Made when)
{
    auto b = std::make_shared<Binding>();
    b->as = std::move(as);
    b->make = std::move(make);
    b->when = when;
    bindings.push_back(b);
    if (initialized && when == Made::AtOnce) Use(*b);
    return *b;
}
Container::Instance Container::New(Binding& b)
{
    if (b.making) throw ServiceMissing("making " + FullNameOf(*b.info) + " asks for itself");
    // The guard clears the mark even when make throws, so a later request can try again.
    struct Making { bool& now; ~Making() { now = false; } } making{b.making = true};
    return b.make(*this);
}
// The one instance of a binding, made now if it must be
Container::Instance& Container::Use(Binding& b)
{
    if (b.instance) return *b.instance;
    b.instance = New(b);
    // The mark is set before the call, so a hook that throws is not run again. Before the start
    // the hook is left to Initialize.
    if (initialized && b.instance->initializable && !std::exchange(b.initialized, true)) b.instance->initializable->Initialize();
    return *b.instance;
}
std::shared_ptr<void> Container::Of(Binding& b, std::type_index type)
{
    // Each pointer was cast to its type when the service was made. It has to be picked by type,
    // since a base may lie at another address than the whole object.
    auto seenAs = [&](const Instance& i) -> std::shared_ptr<void> {
        for (auto& [t, s] : i.as) if (t == type) return s;
        return nullptr;
    };
    // An instance made for one asker is not kept here, so the container calls none of its hooks.
    return b.when == Made::ForEachAsker ? seenAs(New(b)) : seenAs(Use(b));
}
static bool Serves(const std::vector<std::type_index>& as, std::type_index type) { return std::find(as.begin(), as.end(), type) != as.end(); }

std::shared_ptr<void> Container::Find(std::type_index type)
{
    for (size_t i = 0; i < bindings.size(); ++i) if (auto b = bindings[i]; Serves(b->as, type)) return Of(*b, type);
    for (auto& p : parents) {
        if (auto* b = p->FindBinding(type); b && b->anewInScenes) {    // this container makes its own from the parent's recipe
            // The copied recipe runs with this container, so what it asks for is looked up here
            // first. The next Find meets the copy among the own bindings.
            auto& own = AddBinding(b->as, b->make, b->when);
            own.info = b->info;
            own.anewInScenes = true;
            return Of(own, type);
        }
        if (auto s = p->Find(type)) return s;
    }
    return nullptr;
}
Container::Binding* Container::FindBinding(std::type_index type)
{
    for (auto& b : bindings) if (Serves(b->as, type)) return b.get();
    for (auto& p : parents) if (auto* b = p->FindBinding(type)) return b;
    return nullptr;
}
std::vector<std::shared_ptr<void>> Container::FindAll(std::type_index type)
{
    std::vector<std::shared_ptr<void>> all;
    // Two parents with a common ancestor can bring the same instance twice; it is listed once.
    for (auto& p : parents) for (auto& s : p->FindAll(type)) if (std::find(all.begin(), all.end(), s) == all.end()) all.push_back(s);
    for (size_t i = 0; i < bindings.size(); ++i) if (auto b = bindings[i]; Serves(b->as, type)) all.push_back(Of(*b, type));
    return all;
}
bool Container::IsBoundHere(std::type_index type) const
{
    for (auto& b : bindings) if (Serves(b->as, type)) return true;
    return false;
}
bool Container::IsBoundAnywhere(std::type_index type) const
{
    if (IsBoundHere(type)) return true;
    for (auto& p : parents) if (p->IsBoundAnywhere(type)) return true;
    return false;
}
// Drops the whole binding: a service bound under two types loses both, and its hooks are no longer
// called from here.
void Container::Remove(std::type_index type) { std::erase_if(bindings, [&](auto& b) { return Serves(b->as, type); }); }
void Container::Missing(const std::type_info& type) const
{
    throw ServiceMissing("no " + FullNameOf(type) + " is bound" + (name.empty() ? "" : " in " + name));
}

void Container::Initialize(Failing failing)
{
    auto each = [&](auto step) {
        for (size_t i = 0; i < bindings.size(); ++i) {
            auto b = bindings[i];
            try { step(*b); } catch (...) {
                if (failing == Failing::EndsAll) throw;
                ReportFailure(std::current_exception());
            }
        }
    };
    // Use calls no hooks yet, as initialized is still false. In the second pass a hook can get
    // these services, though one bound later may not have had its own Initialize.
    each([&](Binding& b) { if (b.when == Made::AtOnce || b.instanceGiven) Use(b); });
    initialized = true;
    each([](Binding& b) { if (b.instance && b.instance->initializable && !std::exchange(b.initialized, true)) b.instance->initializable->Initialize(); });
}
void Container::Tick()
{
    for (size_t i = 0; i < bindings.size() && !disposed; ++i) {
        auto b = bindings[i];
        if (!b->instance || !b->instance->tickable) continue;
        try { b->instance->tickable->Tick(); } catch (...) { ReportFailure(std::current_exception()); }
    }
}
void Container::Dispose()
{
    // Set before the hooks run, so a hook that calls Dispose again finds nothing to do.
    if (std::exchange(disposed, true)) return;
    ending.Cancel();
    auto each = [&](auto hook) {
        for (size_t i = 0; i < bindings.size(); ++i) if (auto b = bindings[i]; b->instance) {
            try { hook(*b->instance); } catch (...) { ReportFailure(std::current_exception()); }
        }
    };
    each([](Instance& i) { if (i.disposable) i.disposable->Dispose(); });
    each([](Instance& i) { if (i.lateDisposable) i.lateDisposable->LateDispose(); });
}
