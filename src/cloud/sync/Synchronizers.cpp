/*
 * Runs synchronizations and turns their outcome into a state and a fault. A single synchronizer
 * cancels its previous request, awaits SynchronizeState of the derived class and records what came
 * of it. A composite passes the request on to its children and works out state and fault from
 * theirs when asked, storing neither. Both hand themselves to their triggers in Initialize, so a
 * shared pointer must own them by then.
 */
#include "cloud/sync/Synchronizers.h"
#include "engine/base/Format.h"

namespace Tamboro::Synchronization {
using enum SynchronizationState;
std::string ToText(SynchronizationState state)
{
    static constexpr const char* names[] = {"Faulted", "None", "NonSynchronized", "Synchronized"};
    // A negative state becomes a huge index here, so it too ends up as its number instead of
    // reading before the names.
    auto i = size_t(state);
    return i < std::size(names) ? names[i] : std::to_string(int(state));
}
std::string ISynchronizer<>::ToString() const { return ShortNameOf(typeid(*this)); }
Subscription ISynchronizer<>::StateStream(std::function<void(const SynchronizationState&)> tell) const
{
    auto* shared = dynamic_cast<const Shared*>(this);
    std::shared_ptr<const void> kept = shared ? shared->weak_from_this().lock() : nullptr;     // who listens may outlive the rest
    return Changes<SynchronizationState>([this, kept] { return State(); }, std::move(tell));
}
void SynchronizerExtensions::DebugMessage(const ISynchronizer<>& s, const char* method, const std::string& message, Colour c, std::optional<int> requestToken)
{
    std::string code;
    // Parts are clamped to 0..1 and rounded to a byte: 0.5 gives 128, written as 80.
    for (float part : {c.r, c.g, c.b, c.a}) code += Format("{0:X2}", int(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f));
    Log::Info("<color=#" + code + ">" + (requestToken ? "[" + std::to_string(*requestToken) + "] " : "") + s.ToString() + "." + method + ": " + message + "</color>");
}

// ---- one -------------------------------------------------------------------------------------------
void SynchronizerBase<>::DebugMessage(const char* method, const std::string& message, std::optional<int> requestToken) const
{
    if (debugSettings.enabled) SynchronizerExtensions::DebugMessage(*this, method, message, debugSettings.color, requestToken);
}
void SynchronizerBase<>::Initialize()
{
    // Shares ownership with the whole object but points at its ISynchronizer part, which is what
    // triggers take.
    AnySynchronizer self(shared_from_this(), this);
    for (auto& t : synchronizationTriggers) t->Initialize(self);
    DebugMessage("Initialize", "Synchronizer Initialized.");
}
void SynchronizerBase<>::Release()
{
    // Set before the cancelling, so that nothing this sets off can begin another run.
    isDisposed = true;
    if (RequestCancellationSource) RequestCancellationSource->Cancel();
    for (auto& t : synchronizationTriggers) t->Dispose();
}
Task<SynchronizationState> SynchronizerBase<>::Synchronize(SynchronizationState from, CancellationToken token)
{
    if (isDisposed) throw std::logic_error("Synchronizing after dispose");
    if (auto previous = RequestCancellationSource) {
        DebugMessage("Synchronize", "Cancelling previous synchronize request", requestTokenCounter + 1);
        previous->Cancel();
    }
    // Linked to the caller's token: the caller or a newer request can end this run. The local
    // pointer keeps the source usable after the member has passed to a newer request.
    auto request = std::make_shared<CancellationSource>(CancellationSource::Linked({token}));
    RequestCancellationSource = request;
    int id = requestTokenCounter++;
    DebugMessage("Synchronize", "Start Synchronization From State: " + ToText(from), id);
    if (from == Faulted && fault) ++fault->RecoverAttempts;
    std::exception_ptr failure;
    try {
        auto reached = co_await SynchronizeState(from, id, request->Token());
        request->Token().ThrowIfCancelled();               // it came too late: a newer request tells how things stand
        state = reached;
        // Other states leave the fault in place.
        if (reached == Synchronized) fault = nullptr;
        DebugMessage("Synchronize", "Completed with state: " + ToText(reached), id);
    } catch (const SynchronizationException& e) {
        auto next = std::make_shared<SynchronizationException>(e);
        // Carries the count over to the new fault: after a first failure, two more failed runs
        // from Faulted leave it at 2.
        if (from == Faulted && fault) next->RecoverAttempts = fault->RecoverAttempts;
        fault = next;
        state = Faulted;
        DebugMessage("Synchronize", "Faulted From State: " + ToText(e.State) + ", Type: " + ShortNameOf(e) + ", Inner: " + (e.inner ? TextOf(e.inner) : ""), id);
    } catch (const Cancelled&) {
        // State and fault stay as they were before this run.
        failure = std::current_exception();
        DebugMessage("Synchronize", "Cancelled", id);
    } catch (...) {
        failure = std::current_exception();
        DebugMessage("Synchronize", "Unexpected exception: " + TextOf(failure), id);
    }
    // A newer request may have put its own source here, and that one must stay. Clearing comes
    // before the rethrow, or a failed run would go on counting as synchronizing.
    if (RequestCancellationSource == request) RequestCancellationSource = nullptr;
    if (failure) std::rethrow_exception(failure);
    co_return state;
}

// ---- several as one -----------------------------------------------------------------------------------
CompositeBase::CompositeBase(std::vector<AnySynchronizer> c, Triggers t) : children(std::move(c)), triggers(std::move(t))
{
    // Without children, State would report Synchronized for nothing at all.
    if (children.empty()) throw std::invalid_argument("a composite synchronizer has children");
}
SynchronizationState CompositeBase::State() const
{
    auto lowest = Synchronized;
    for (auto& c : children) lowest = std::min(lowest, c->State());
    return lowest;
}
Fault_ CompositeBase::Fault() const
{
    // The first child with a fault speaks for the composite; faults of later children stay hidden
    // behind it.
    for (auto& c : children) if (auto f = c->Fault()) return f;
    return nullptr;
}
void CompositeBase::Initialize()
{
    // Children get their triggers first, so they are ready when a trigger of the composite starts
    // a run.
    for (auto& c : children) if (auto i = std::dynamic_pointer_cast<IInitializable>(c)) i->Initialize();
    AnySynchronizer self(shared_from_this(), this);
    for (auto& t : triggers) t->Initialize(self);
}
Task<SynchronizationState> CompositeBase::Synchronize(SynchronizationState from, CancellationToken token)
{
    constexpr const char* method = "CompositeSynchronizer";
    SynchronizerExtensions::DebugMessage(*this, method, "Start Synchronization (With: " + std::to_string(children.size()) + " child-synchronizers) From State: " + ToText(from));
    std::vector<Task<SynchronizationState>> runs;
    // Children start from their own states; the composite's `from` is merely logged.
    for (auto& c : children) runs.push_back(c->Synchronize(c->State(), token));
    co_await All(runs);
    SynchronizerExtensions::DebugMessage(*this, method, "Completed with state: " + ToText(State()));
    co_return State();
}
}
