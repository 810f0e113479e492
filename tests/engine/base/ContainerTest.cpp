/*
 * Checks how Container finds, makes and ends services. Service and Other append a letter for each
 * hook to the shared string told, so one comparison shows which hooks ran and in what order; the
 * fixture empties told before each test. The other tests tell services apart by name, through
 * IName, to see which container answered a question.
 */
#include "engine/base/Container.h"
#include "support/EngineTest.h"

static std::string told;
namespace {
struct IName { virtual ~IName() = default; std::string name; };
// Tells its hooks
struct Service : Shared, IName, IInitializable, ITickable, IDisposable, ILateDisposable {
    explicit Service(std::string n) { name = std::move(n); }
    void Initialize() override { told += name + ".I "; }
    void Tick() override { told += name + ".T "; }
    void Dispose() override { told += name + ".D "; }
    void LateDispose() override { told += name + ".L "; }
};
struct Other : Service { using Service::Service; };
}
static std::shared_ptr<Service> Named(const char* name) { return std::make_shared<Service>(name); }
static std::string NamesOf(Container& c)
{
    std::string all;
    for (auto& s : c.All<IName>()) all += s->name;
    return all;
}

class ContainerTest : public EngineTest {
protected:
    void SetUp() override { EngineTest::SetUp(); told.clear(); }
};

TEST_F(ContainerTest, CallsHooksInTheOrderBoundWhoeverWasMadeFirst)
{
    Container c;
    // One object is bound under two types. Its factory asks for Other, so b is finished before a,
    // yet a's hooks come first because a was bound first.
    c.Make<Service, IName>([](Container& c) { c.Get<Other>(); return Named("a"); }, Made::AtOnce);
    c.Make<Other>([](Container&) { return std::make_shared<Other>("b"); }, Made::AtOnce);
    c.Bind<IName>(Named("c"));
    // Without Made::AtOnce the factory waits for somebody to ask. Nobody does, so the name never
    // turns up among the hooks.
    c.Make<Service>([](Container&) { return Named("never"); });
    c.Initialize();
    c.Tick();
    c.Dispose();
    // A second Dispose must add nothing to told. Within the first, every Dispose comes before the
    // first LateDispose.
    c.Dispose();
    EXPECT_EQ(told, "a.I b.I c.I a.T b.T c.T a.D b.D c.D a.L b.L c.L ");
    EXPECT_TRUE(c.Token().IsCancelled());
}
TEST_F(ContainerTest, AsksItselfThenItsParentsInOrder)
{
    auto first = std::make_shared<Container>("first"), second = std::make_shared<Container>("second"), top = std::make_shared<Container>("top");
    first->AddParent(top);
    second->AddParent(top);
    top->Bind<IName>(Named("t"));
    second->Bind<IName>(Named("s"));
    // Both parents lead to top. Get goes up through first as far as top before it tries second, so
    // t wins over s.
    Container c("own", {first, second});
    EXPECT_EQ(c.Get<IName>()->name, "t");                  // through the first parent
    EXPECT_EQ(NamesOf(c), "ts");                           // a shared ancestor's once
    c.Bind<IName>(Named("o"));
    EXPECT_EQ(c.Get<IName>()->name, "o");
    // All lists what the parents have before the container's own, while Get prefers its own.
    EXPECT_EQ(NamesOf(c), "tso");
    c.Rebind<IName>(Named("r"));
    EXPECT_EQ(NamesOf(c), "tsr");
    EXPECT_TRUE(c.DescendsFrom(*top));
    EXPECT_FALSE(top->DescendsFrom(c));
}
TEST_F(ContainerTest, MakesOnceOrAnewForEachAskerOrScene)
{
    auto app = std::make_shared<Container>("app");
    // The factory is handed the container that asked, not the one it was bound in, so the name
    // tells for whom the service was made.
    app->Make<Service>([](Container& c) { return Named(c.Name().c_str()); }).AnewInScenes();
    app->Make<Other>([](Container&) { return std::make_shared<Other>("o"); }, Made::ForEachAsker);
    Container scene("scene", {app});
    EXPECT_EQ(scene.Get<Service>()->name, "scene");
    EXPECT_EQ(scene.Get<Service>(), scene.Get<Service>());
    EXPECT_EQ(app->Get<Service>()->name, "app");
    // Both results live until the comparison is over, so two objects can't share one address by
    // chance.
    EXPECT_NE(scene.Get<Other>(), scene.Get<Other>());
}
TEST_F(ContainerTest, NamesWhatIsMissingOrAsksForItself)
{
    for (auto when : {Made::AtFirstUse, Made::ForEachAsker}) {
        Container c("menu");
        auto failure = [&](auto ask) {
            try { ask(); } catch (const ServiceMissing& e) { return std::string(e.what()); }
            return std::string();
        };
        EXPECT_EQ(failure([&] { c.Get<Service>(); }), "no Service is bound in menu");
        EXPECT_EQ(c.TryGet<Service>(), nullptr);
        // Service needs Other and Other needs Service. With Made::ForEachAsker no finished object
        // is kept that could stop the circle, so it must be noticed while making.
        c.Make<Service>([](Container& c) { c.Get<Other>(); return Named("a"); }, when);
        c.Make<Other>([](Container& c) { c.Get<Service>(); return std::make_shared<Other>("b"); }, when);
        EXPECT_EQ(failure([&] { c.Get<Service>(); }), "making Service asks for itself");
        EXPECT_EQ(failure([&] { c.Get<Other>(); }), "making Other asks for itself");     // a failure leaves nothing half made
    }
}
