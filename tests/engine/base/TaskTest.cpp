/*
 * Checks when tasks run, wait, fail, are cancelled and let go of what they use. Tasks and
 * destructors append words to told, and Frames writes a bar before each engine step, so an
 * expected text such as "| b | a c " shows in which frame and in what order things happened. Each
 * case runs on its own, with failures from the log added at the end of its text.
 */
#include "engine/objects/SceneObject.h"
#include "support/EngineTest.h"

static std::string told;
static void Tell(const std::string& s) { told += s + " "; }
// The name is taken by value because the task goes on after the call's arguments are gone. With 0
// frames it never waits and ends within the call.
static Task<> After(std::string n, int frames) { for (int i = 0; i < frames; ++i) co_await NextFrame(); Tell(n); }
static Task<int> Give(int v, int frames) { for (int i = 0; i < frames; ++i) co_await NextFrame(); if (v < 0) throw std::runtime_error("minus"); co_return v; }
static Task<> Guarded(std::string n, Task<> t) { try { co_await t; Tell(n + ":done"); } catch (const Cancelled&) { Tell(n + ":cancelled"); } catch (const std::exception& e) { Tell(n + ":" + e.what()); } }
struct Comp : Component {
    int n = 7;
    ~Comp() override { Tell("freed"); }
    // After DestroyNow the Ref is empty, but the task still keeps the memory, so n and the
    // object's name can be read. The token is cancelled by then, so the second wait throws and the
    // component is freed when the task ends.
    Task<> Long(CancellationToken token) { Ref<Comp> me(this); co_await NextFrame(); Tell(me ? "alive" : "gone"); Tell(std::to_string(n) + object().Name()); co_await NextFrame(token); Tell("never"); }
    Task<> Look() { co_await NextFrame(); co_await NextFrame(); Tell(object().Parent() || object().InScene() || object().Get<Comp>() ? "family" : "alone"); }
    // From 7 the condition is asked three times, giving 6, 5 and 4, and the task goes on in the
    // frame of the third.
    Task<> Poll() { co_await Until([this] { Tell("?"); return --n == 4; }); Tell("!"); }
};
struct Service : Shared { int k = 5; ~Service() override { Tell("freed"); } Task<> Work() { co_await NextFrame(); Tell("k" + std::to_string(k)); } };
static void Frames(int n) { for (int i = 0; i < n; ++i) { Tell("|"); Engine::Step(); } }

class TaskTest : public EngineTest {};

TEST_F(TaskTest, RunsWaitsAndEnds)
{
    // Tasks that wait for a frame go on in the order in which they began to wait. In the All case
    // the failure happens in frame 1 but is told in frame 3, when the slower task is done too.
    struct { const char* what; std::function<void()> run; const char* wanted; } cases[] = {
        {"at once up to the first wait", [] { Detach([]() -> Task<> { Tell("a"); co_await Give(1, 0); Tell("b"); co_await NextFrame(); Tell("c"); }()); Tell("after"); Frames(1); }, "a b after | c "},
        {"in the order in which waits began", [] { Detach(After("a", 2)); Detach(After("b", 1)); Detach(After("c", 2)); Frames(2); }, "| b | a c "},
        {"a waiter goes on as soon as its task ends", [] { Detach([]() -> Task<> { int v = co_await Give(3, 1); Tell("got" + std::to_string(v)); }()); Detach(After("later", 1)); Frames(1); }, "| got3 later "},
        {"Seconds", [] { Detach([]() -> Task<> { co_await Seconds(0.05f); Tell("x"); co_await Seconds(0); Tell("y"); }()); Frames(5); }, "| | | x | y | "},
        {"Until is asked once a frame", [] { auto* o = new SceneObject("o"); Detach(o->Add<Comp>()->Poll()); Frames(4); }, "| ? | ? | ? ! | "},
        {"Completion: later values ignored, next step 5", [] { static Completion<int> c; c = {}; Detach([]() -> Task<> { Tell(std::to_string(co_await c.Wait())); }());
            // c is static because these lambdas capture nothing. Set runs in frame 1 and both
            // waiters get the 4 in frame 2; the last assignment clears c again.
            Detach([]() -> Task<> { co_await NextFrame(); c.Set(4); c.Set(5); }()); Detach([]() -> Task<> { Tell(std::to_string(co_await c.Wait())); }()); Frames(3); c = {}; }, "| | 4 4 | "},
        {"cancelled: in the next step 5, later waits at once", [] { CancellationSource s; s.Token().OnCancel([] { Tell("callback"); });
            // The callback runs inside Cancel, hence before "said". Task b starts with a token
            // already cancelled and ends at once, while a, which was waiting, hears of it in the
            // next step.
            Detach(Guarded("a", [](CancellationToken t) -> Task<> { co_await Seconds(9, t); }(s.Token()))); s.Cancel(); Tell("said"); Detach(Guarded("b", [](CancellationToken t) -> Task<> { co_await NextFrame(t); }(s.Token()))); Frames(1); }, "callback said b:cancelled | a:cancelled "},
        {"All waits for all, then throws the first", [] { Detach([]() -> Task<> { std::vector<Task<int>> l; l.push_back(Give(1, 3)); l.push_back(Give(-1, 1)); try { auto r = co_await All(std::move(l)); } catch (const std::exception& e) { Tell(e.what()); } }()); Frames(3); }, "| | | minus "},
        {"a detached failure is logged, Cancelled is not", [] { Detach([]() -> Task<> { co_await Give(-1, 1); }()); Detach([]() -> Task<> { co_await NextFrame(); throw Cancelled(); }()); Frames(1); }, "| runtime_error: minus "},
        {"a task keeps its object's memory", [] { auto* o = new SceneObject("o"); auto* c = o->Add<Comp>(); Detach(c->Long(c->Token())); DestroyNow(o); Frames(3); }, "| gone 7o freed | | "},
        {"a task outlives its object's family", [] { auto* top = new SceneObject("top"); Detach((new SceneObject("o", top))->Add<Comp>()->Look()); DestroyNow(top); Frames(2); }, "| | alone freed "},
        {"a task keeps its service", [] { Detach(std::make_shared<Service>()->Work()); Frames(1); }, "| k5 freed "},
        {"end of frame: before destruction", [] { auto* o = new SceneObject("o"); static Ref<SceneObject> r; r = o; Destroy(o); Detach([]() -> Task<> { co_await EndOfFrame(); Tell(r ? "there" : "gone"); co_await NextFrame(); Tell(r ? "there" : "gone"); }()); Frames(2); }, "| there | gone "},
        {"one task, two waiters", [] { Detach([]() -> Task<> { auto t = Give(2, 1); Detach([](Task<int> t) -> Task<> { int v = co_await t; Tell("a" + std::to_string(v)); }(t)); int v = co_await t; Tell("b" + std::to_string(v)); }()); Frames(1); }, "| a2 b2 "},
    };
    for (auto& c : cases) {
        told.clear();
        log.clear();
        c.run();
        // Logged failures are added only after the run, so they stand last whatever the frame they
        // happened in.
        for (auto& e : log) if (e.type == LogType::Exception) Tell(e.text);
        log.clear();
        EXPECT_EQ(told, c.wanted) << c.what;
        // Objects and tasks of one case must not speak in the next. Whatever is still told during
        // Reset comes after the comparison and is cleared at the top of the loop.
        Engine::Reset();
    }
}
