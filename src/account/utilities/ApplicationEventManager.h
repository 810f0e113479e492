#pragma once
#include "account/utilities/IApplicationEventManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Container.h"
#include "engine/base/Events.h"

namespace Veltrix::ApplicationEvents {
// Makes one sleep and one resume of all that the system tells: pauses, and the loss of the focus
class ApplicationEventManager : public Shared, public IApplicationEventManager, public IInitializable, public IDisposable {
public:
    using Handlers = std::vector<std::shared_ptr<IApplicationEventHandler>>;
    explicit ApplicationEventManager(Handlers handlers = {});          // they are told first, in this order
    void Initialize() override;
    void Dispose() override { eventSubscriptions.Clear(); }
    void Add(IApplicationEventHandler& handler) override { eventHandlers.push_back(&handler); }
    void Remove(IApplicationEventHandler& handler) override { std::erase(eventHandlers, &handler); }
private:
    void SetSleeping(bool value);
    template<class H> void Tell(std::function<void(H&)> tell);
    Stopwatch stopwatch;
    Subscriptions eventSubscriptions;
    Handlers bound;
    std::vector<IApplicationEventHandler*> eventHandlers;
    bool sleeping = false;
};
}
