/*
 * Turns the engine's pause and focus events into one sleeping flag and tells the handlers when it
 * changes. Going to sleep starts a stopwatch; waking up stops it and passes on the seconds
 * between. Tell picks the handlers that implement the interface in question.
 */
#include "account/utilities/ApplicationEventManager.h"
#include "engine/base/DateTime.h"
#include "engine/Engine.h"
#include <algorithm>

namespace Veltrix::ApplicationEvents {
// `bound` keeps these handlers alive, while the list that Tell goes through holds plain pointers.
ApplicationEventManager::ApplicationEventManager(Handlers handlers) : bound(std::move(handlers)) { for (auto& h : bound) Add(*h); }
void ApplicationEventManager::Initialize()
{
    eventSubscriptions += Engine::Paused() += [this](bool paused) { SetSleeping(paused); };
    eventSubscriptions += Engine::Focused() += [this](bool focused) { SetSleeping(!focused); };
}
// One that fails doesn't keep the others from hearing. Handlers may come and go meanwhile: new ones wait for the next event.
template<class H> void ApplicationEventManager::Tell(std::function<void(H&)> tell)
{
    for (auto* handler : std::vector(eventHandlers)) {
        // The copy may still hold a pointer to a handler that has been removed, so it is looked up
        // before it is touched.
        if (std::ranges::find(eventHandlers, handler) == eventHandlers.end()) continue;
        auto* h = dynamic_cast<H*>(handler);
        if (!h) continue;
        try { tell(*h); } catch (...) { ReportFailure(std::current_exception()); }
    }
}
void ApplicationEventManager::SetSleeping(bool value)
{
    // Pausing and losing focus often come together; the second one changes nothing and doesn't
    // restart the stopwatch.
    if (value == sleeping) return;
    sleeping = value;
    if (sleeping) {
        Log::Info("===> sleep");
        stopwatch.Restart();
        return Tell<IApplicationSleepHandler>([](auto& h) { h.OnApplicationSleep(); });
    }
    stopwatch.Stop();
    double inactivity = stopwatch.Elapsed();
    Log::Info("===> resume " + TimeSpan::Seconds(inactivity).ToText() + " of inactivity");
    Tell<IApplicationResumeHandler>([inactivity](auto& h) {
        Log::Info("===> resuming IApplicationResumeHandler " + ShortNameOf(h));
        h.OnApplicationResume(inactivity);
    });
}
}
