/*
 * Runs a function once a frame in a detached task, beginning with the next frame, until its
 * subscription ends.
 */
#include "engine/base/Events.h"

static Task<> Watch(std::shared_ptr<std::function<void()>> f)
{
    while (*f) {
        co_await NextFrame();
        // The copy lets the function end its own subscription, which empties *f, while it runs.
        if (*f) { auto call = *f; call(); }
    }
}
Subscription EachFrame(std::function<void()> f)
{
    auto held = std::make_shared<std::function<void()>>(std::move(f));
    Detach(Watch(held));
    return Subscription([held] { *held = nullptr; });
}
