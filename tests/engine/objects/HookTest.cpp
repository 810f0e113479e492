/*
 * Checks the order in which components hear of their life: Created, Enabled, Start, Frame,
 * Disabled and Destroyed. Teller adds "name.Hook " to one shared string at each hook and then runs
 * the action that a case has put in its map under that key, so objects can be switched, moved,
 * made or destroyed from inside a hook. One table holds the cases, and a loop runs each of them,
 * compares the whole string and resets the engine before the next.
 */
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/content/Types.h"
#include "support/EngineTest.h"
#include <map>

// Shared by all Tellers and by the cases, some of which add marks of their own, such as "| "
// between a Destroy and the frame that carries it out.
static std::string told;
static Ref<SceneObject> a, b;

// Tells its hooks; `on["name.Hook"]` does something inside one
struct Teller : Component {
    static inline std::map<std::string, std::function<void(Teller&)>> on;
    // The key is built from the object's present name, so a case picks its hook by the name it
    // gave to Make.
    void Tell(const char* hook)
    {
        auto key = object().Name() + "." + hook;
        told += key + " ";
        // The function is copied before it runs, so it stays whole whatever happens to the map
        // meanwhile.
        if (auto f = on.find(key); f != on.end()) { auto g = f->second; g(*this); }
    }
    void Created() override { Tell("C"); }
    void Enabled() override { Tell("E"); }
    void Start() override { Tell("S"); }
    void Frame() override { Tell("F"); }
    void Disabled() override { Tell("D"); }
    void Destroyed() override { Tell("X"); }
};
struct Early : Teller {};
DESCRIBE(Teller, Component) {}
// The lower number brings Start forward and nothing else: in the case "start order" b is made
// after a and gets b.S before a.S, but a.F still comes before b.F.
DESCRIBE(Early, Teller) { START_ORDER(-1) }

// On an active object Add runs Created and Enabled before it returns, so a hook's action may take
// place before the caller has its pointer. With active false no hook is heard until the object is
// switched on.
static SceneObject* Make(const char* name, SceneObject* parent = nullptr, bool active = true)
{
    auto* o = new SceneObject(name, parent, active);
    o->Add<Teller>();
    return o;
}

class HookTest : public EngineTest {};

TEST_F(HookTest, ComeInTheirOrder)
{
    using On = std::map<std::string, std::function<void(Teller&)>>;
    // Start and Frame need a Step, the other hooks come at once. What is made in a Start hook
    // still starts in that frame, before any Frame; what is made in a Frame hook starts in the
    // next one. Destroy lets the object live to the end of the frame, so b.F still comes before
    // b.D and b.X, while DestroyNow acts on the spot. DestroyAfter with 0.04 s at 60 frames a
    // second: 0.017 and 0.033 are too early, 0.05 is enough, hence three times a.F.
    struct { const char* what; std::function<void()> run; On on; const char* wanted; } cases[] = {
        {"made by code", [] { a = Make("a"); Engine::Step(2); DestroyNow(a.get()); }, {}, "a.C a.E a.S a.F a.F a.D a.X "},
        {"made inactive, switched on later", [] { a = Make("a", nullptr, false); Engine::Step(); a->SetActive(true); Engine::Step(); }, {}, "a.C a.E a.S a.F "},
        {"on and at once off: Start waits", [] { a = Make("a"); a->SetActive(false); Engine::Step(); a->SetActive(true); Engine::Step(); }, {}, "a.C a.E a.D a.E a.S a.F "},
        {"never active: no Destroyed", [] { a = Make("a", nullptr, false); DestroyNow(a.get()); }, {}, ""},
        {"switched-off component is created only", [] { a = new SceneObject("a"); a->SetActive(false); auto* t = a->Add<Teller>(); t->SetOn(false); a->SetActive(true); Engine::Step(); t->SetOn(true); Engine::Step(); DestroyNow(t); }, {}, "a.C a.E a.S a.F a.D a.X "},
        {"a tree: all Created before any Enabled", [] { a = new SceneObject("a", nullptr, false); a->Add<Teller>(); Make("b", a.get()); a->SetActive(true); Engine::Step(); Destroy(a.get()); told += "| "; Engine::Step(); }, {}, "a.C b.C a.E b.E a.S b.S a.F b.F | a.F b.F a.D b.D a.X b.X "},
        {"start order", [] { Make("a"); (new SceneObject("b"))->Add<Early>(); Engine::Step(); }, {}, "a.C a.E b.C b.E b.S a.S a.F b.F "},
        {"switches itself off in Created", [] { a = Make("a"); Engine::Step(); a->SetActive(true); Engine::Step(); }, {{"a.C", [](Teller& t) { t.object().SetActive(false); }}}, "a.C a.E a.S a.F "},
        {"destroys itself in Created", [] { a = Make("a"); Engine::Step(); }, {{"a.C", [](Teller& t) { DestroyNow(&t.object()); }}}, "a.C a.X "},
        {"destroys itself in Enabled, reads on", [] { a = Make("a"); Engine::Step(); }, {{"a.E", [](Teller& t) { DestroyNow(&t.object()); told += t.object().Name() + "! "; }}}, "a.C a.E a.D a.X a! "},
        {"destroys the next in Start", [] { a = Make("a"); b = Make("b"); Engine::Step(); }, {{"a.S", [](Teller&) { DestroyNow(b.get()); }}}, "a.C a.E b.C b.E a.S b.D b.X a.F "},
        {"switches the next off in Frame", [] { a = Make("a"); b = Make("b"); Engine::Step(2); }, {{"a.F", [](Teller&) { b->SetActive(false); }}}, "a.C a.E b.C b.E a.S b.S a.F b.D a.F "},
        {"destroys itself and the last in Frame", [] { a = Make("a"); b = Make("b"); Engine::Step(2); }, {{"a.F", [](Teller& t) { DestroyNow(b.get()); DestroyNow(&t.object()); }}}, "a.C a.E b.C b.E a.S b.S a.F b.D b.X a.D a.X "},
        {"makes one in Created", [] { a = Make("a"); Engine::Step(); }, {{"a.C", [](Teller&) { Make("b"); }}}, "a.C b.C b.E a.E a.S b.S a.F b.F "},
        {"makes one in Start", [] { a = Make("a"); Engine::Step(2); }, {{"a.S", [](Teller&) { Make("b"); }}}, "a.C a.E a.S b.C b.E b.S a.F b.F a.F b.F "},
        {"makes one in Frame", [] { a = Make("a"); Engine::Step(2); }, {{"a.F", [](Teller&) { if (!b) b = Make("b"); }}}, "a.C a.E a.S a.F b.C b.E b.S a.F b.F "},
        {"Destroy in Frame: alive to the end", [] { a = Make("a"); b = Make("b"); Engine::Step(2); }, {{"a.F", [](Teller&) { Destroy(b.get()); }}}, "a.C a.E b.C b.E a.S b.S a.F b.F b.D b.X a.F "},
        {"makes a child below a dying parent", [] { a = Make("a"); DestroyNow(a.get()); Engine::Step(); }, {{"a.D", [](Teller& t) { Make("b", &t.object()); }}}, "a.C a.E a.D a.X "},
        {"switches a dying one on again", [] { a = Make("a"); DestroyNow(a.get()); Engine::Step(); }, {{"a.D", [](Teller& t) { t.object().SetActive(false); t.object().SetActive(true); }}}, "a.C a.E a.D a.X "},
        {"moves a child out of a dying parent", [] { a = Make("a"); b = Make("b", a.get()); DestroyNow(a.get()); told += Find("b") ? "left" : "gone"; }, {{"a.D", [](Teller&) { b->SetParent(nullptr); }}}, "a.C a.E b.C b.E a.D b.D a.X b.X gone"},
        {"makes its successor while the scene goes", [] { a = Make("a"); Detach(Scenes::Unload("")); Engine::Step(); told += Find("a") ? "left" : "gone"; }, {{"a.X", [](Teller&) { Make("a"); }}}, "a.C a.E a.D a.X gone"},
        {"destroyed twice", [] { a = Make("a"); Destroy(a.get()); Destroy(a.get()); DestroyNow(a.get()); Engine::Step(); }, {}, "a.C a.E a.D a.X "},
        {"DestroyAfter counts game time", [] { a = Make("a"); DestroyAfter(a.get(), 0.04f); Engine::Step(5); }, {}, "a.C a.E a.S a.F a.F a.F a.D a.X "},
        {"takes its parent along", [] { a = new SceneObject("a"); b = Make("b", a.get()); DestroyNow(b.get()); Engine::Step(); }, {{"b.D", [](Teller&) { DestroyNow(a.get()); }}}, "b.C b.E b.D b.X "},
        {"a component takes its object along", [] { a = Make("a"); DestroyNow(a->Get<Teller>()); Engine::Step(); }, {{"a.X", [](Teller& t) { DestroyNow(&t.object()); }}}, "a.C a.E a.D a.X "},
        {"a failure ends one call only", [] { a = Make("a"); Engine::Step(2); }, {{"a.S", [](Teller&) { throw std::runtime_error("x"); }}}, "a.C a.E a.S a.F a.F "},
        {"moved below an inactive one", [] { a = Make("a"); b = Make("b", nullptr, false); a->SetParent(b.get()); Engine::Step(); a->SetParent(nullptr); }, {}, "a.C a.E a.D a.E "},
        {"parent switched off and on by a child's hook", [] { a = new SceneObject("a", nullptr, false); a->Add<Teller>(); Make("b", a.get()); a->SetActive(true); }, {{"b.C", [](Teller&) { a->SetActive(false); a->SetActive(true); }}}, "a.C b.C a.E b.E "},
    };
    for (auto& c : cases) {
        told.clear();
        // Both outlive a case, and one of the actions asks whether b is still empty, so nothing
        // may be left from the case before.
        a = b = nullptr;
        Teller::on = c.on;
        c.run();
        EXPECT_EQ(told, c.wanted) << c.what;
        // Emptied before Reset, so that a hook which runs while the scene is cleared away can't
        // start this case's action again.
        Teller::on.clear();
        Engine::Reset();
    }
    // Counted over the whole table: only the case that throws in Start may log an exception. Its
    // string shows that both frames still reach the object afterwards.
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
}
