/*
 * Measures what the engine costs per frame, per lookup, per copy, per scene load, per ray and per
 * drawing. Apart from Stack_Bare, which drives Box2D alone, the benchmarks call OpenAnew first, so
 * that they begin from a reset engine and inherit no objects from the one before. They then build
 * a world off the clock and time only the loop over the benchmark state. The limits written beside
 * them are for the reader to compare; no code checks them.
 */
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/content/Content.h"
#include "engine/Engine.h"
#include "engine/base/Files.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/drawing/Text.h"
#include "Opened.h"
#include <benchmark/benchmark.h>
#include <box2d/box2d.h>

// Frame does next to nothing, so the time shows what it costs to reach the components, not what
// they do.
struct Idle : Component { void Frame() override { ++n; } int n = 0; };

static void Frame_2000Objects(benchmark::State& s)         // below 0.3 ms
{
    OpenAnew();
    // Three components on each of 2000 objects make 6000 to be reached in one step.
    for (int i = 0; i < 2000; ++i) { auto* o = new SceneObject("o" + std::to_string(i)); for (int k = 0; k < 3; ++k) o->Add<Idle>(); }
    for (auto _ : s) Engine::Step();
}
BENCHMARK(Frame_2000Objects)->Unit(benchmark::kMicrosecond);

static void Find_ByName(benchmark::State& s)               // does not grow
{
    OpenAnew();
    // The object that is sought comes after these, so a search in order of creation would pass 100
    // or 10000 others and the two times would differ widely.
    for (int i = 0; i < s.range(0); ++i) (new SceneObject("o" + std::to_string(i)))->Add<Idle>();
    (new SceneObject("World"))->Add<BoxCollider>();
    // DoNotOptimize keeps the compiler from dropping lookups whose results nobody reads.
    for (auto _ : s) { benchmark::DoNotOptimize(Find("World")); benchmark::DoNotOptimize(FindFirst<BoxCollider>()); }
}
BENCHMARK(Find_ByName)->Arg(100)->Arg(10000);

static void Copy_TenObjects(benchmark::State& s)           // below 50 microseconds
{
    OpenAnew();
    auto* o = new SceneObject("Template", nullptr, false);
    // Nine children and their parent are the ten objects of one copy.
    for (int i = 0; i < 9; ++i) { (new SceneObject("c", o))->Add<BoxCollider>(); o->Add<Body>(); }
    for (auto _ : s) {
        Copy(o);
        // Frames run off the clock, so only Copy counts.
        s.PauseTiming();
        if (s.iterations() % 64 == 0) Engine::Step();
        s.ResumeTiming();
    }
}
// Nothing in the loop removes the copies, so the fixed count bounds how many pile up.
BENCHMARK(Copy_TenObjects)->Unit(benchmark::kMicrosecond)->Iterations(5000);

static void Load_500Objects(benchmark::State& s)           // from a file: below 30 ms
{
    OpenAnew();
    auto folder = std::filesystem::temp_directory_path() / "mozzles-benchmark/made";
    Files::MakeFolder(folder / "Scenes");
    std::string scene = "{ \"children\": [";
    // The first object follows a space and the others a comma, which keeps the list valid JSON.
    // Object 3 gets the position [6, "=3*2", 0]; with boxes 1 wide and 2 apart, neighbours don't
    // touch.
    for (int i = 0; i < 500; ++i)
        scene += std::string(i ? ", " : " ") + R"({ "name": "o", "position": [)" + std::to_string(i * 2) + R"(, "=3*2", 0], "components": [ { "is": "BoxCollider", "size": [1, 2, 1] }, { "is": "Body" } ] })";
    Files::WriteText(folder / "Scenes/Many.json", scene + " ] }");
    // The file must be written and its folder added before LoadScene can find "Many" by name.
    Content::AddFolder(folder);
    // The frame is timed too, so work that loading leaves for the first frame is included.
    for (auto _ : s) { LoadScene("Many"); Engine::Step(); }
}
BENCHMARK(Load_500Objects)->Unit(benchmark::kMillisecond);

static void Idle_TenMinutes(benchmark::State& s)           // below 2 s
{
    OpenAnew();
    LoadScene("Demo");
    Engine::Step(600);
    // At 60 frames a second 36000 frames are ten minutes. The 600 before them keep the start of
    // the scene out of the time.
    for (auto _ : s) Engine::Step(36000);
}
BENCHMARK(Idle_TenMinutes)->Unit(benchmark::kMillisecond)->Iterations(1);

static void Ref_Reads(benchmark::State& s)                 // a million below 10 ms
{
    OpenAnew();
    Ref<SceneObject> r = new SceneObject("r");
    // One round is a million reads. DoNotOptimize stands inside the inner loop, or the compiler
    // could fold them into one.
    for (auto _ : s) for (int i = 0; i < 1000000; ++i) benchmark::DoNotOptimize(r.get());
}
BENCHMARK(Ref_Reads)->Unit(benchmark::kMillisecond);

// 200 stacked boxes: with our contact hooks at most twice the bare solver
static void Stack_Bare(benchmark::State& s)
{
    b2World w({0, -9.81f});
    // Box2D would put resting boxes to sleep and then hardly work at all, which would make the
    // comparison worthless.
    w.SetAllowSleeping(false);
    b2PolygonShape box;
    b2BodyDef floor;
    // SetAsBox takes half the width and height, so this floor is 400 by 1, the same as in
    // Stack_Ours.
    box.SetAsBox(200, 0.5f);
    w.CreateBody(&floor)->CreateFixture(&box, 0);
    box.SetAsBox(0.49f, 0.49f);
    for (int i = 0; i < 200; ++i) {
        b2BodyDef d;
        d.type = b2_dynamicBody;
        d.fixedRotation = true;
        // Twenty columns of ten: box 23 stands at x 3, y 4. The lowest centres are at 1 and the
        // floor's top at 0.5, so the boxes start just clear of it.
        d.position = {float(i / 10) * 1.5f, 1 + float(i % 10)};
        w.CreateBody(&d)->CreateFixture(&box, 1);
    }
    for (int i = 0; i < 300; ++i) w.Step(0.02f, 8, 3);
    // A round here is one step, but a round of Stack_Ours is five. Divide that time by five before
    // comparing the two.
    for (auto _ : s) w.Step(0.02f, 8, 3);
}
BENCHMARK(Stack_Bare)->Unit(benchmark::kMicrosecond);
// Counting is the only work in the hook, so the extra time is that of delivering the contacts.
struct Hit : Component { void HitLasts(const Contact&) override { ++n; } int n = 0; };
static void Stack_Ours(benchmark::State& s)                // six frames run five steps
{
    OpenAnew();
    auto* floor = new SceneObject("floor");
    floor->Add<BoxCollider>()->size = {400, 1, 1};
    for (int i = 0; i < 200; ++i) {
        auto* o = new SceneObject("box");
        o->SetPosition({float(i / 10) * 1.5f, 1 + float(i % 10), 0});
        o->Add<BoxCollider>();
        o->Add<Body>();
        o->Add<Hit>();
    }
    // 360 frames run 300 steps, as many as the bare solver takes before its timing.
    Engine::Step(360);
    for (auto _ : s) Engine::Step(6);
}
BENCHMARK(Stack_Ours)->Unit(benchmark::kMicrosecond);

// 100 creatures that never come to rest, each with a solid box and two touch boxes, in a world of blocks: below 1 ms
struct Jumper : Hit {
    // Frame 40 gives a sideways speed of 40 % 7 - 3 = 2, frame 80 gives 0 and frame 120 gives -2,
    // so the creatures wander both ways.
    void Frame() override { if (++frames % 40 == 0) object().Get<Body>()->velocity = {float(frames % 7) - 3, 9}; }
    void TriggerLasts(const Contact&) override { ++n; }
    int frames = 0;
};
static void Frame_100Creatures(benchmark::State& s)
{
    OpenAnew();
    for (int i = 0; i < s.range(0); ++i) {
        auto* o = new SceneObject("block");
        // Rows of 50 go downwards: block 120 lies at x 10, y -2.5. With 50 blocks there is one
        // layer of floor, with 3000 there are sixty.
        o->SetPosition({float(i % 50) - 10, float(i / 50) * -1.f - 0.5f, 0});
        o->Add<BoxCollider>();
    }
    for (int i = 0; i < 100; ++i) {
        auto* o = new SceneObject("body", new SceneObject("creature"));
        o->SetPosition({float(i % 20) * 1.5f, 2 + float(i / 20) * 4, 0});
        o->SetLocalScale({1, float(1 + i % 3), 1});
        o->Add<BoxCollider>();
        for (int k = 0; k < 2; ++k) { auto* c = o->Add<BoxCollider>(); c->trigger = true; c->size = {1.2f, 1.2f, 0.5f}; }
        o->Add<Body>();
        // Different starting counts keep the creatures from jumping together: the second starts at
        // 7 and jumps 33 frames later.
        o->Add<Jumper>()->frames = i * 7;
    }
    Engine::Step(360);
    for (auto _ : s) Engine::Step(6);
    // An inverted rate is time divided by count, here the seconds per single frame: 1000 rounds in
    // 3 s are 6000 frames of 0.0005 s.
    s.counters["frame"] = benchmark::Counter(double(s.iterations()) * 6, benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(Frame_100Creatures)->Arg(50)->Arg(3000)->Unit(benchmark::kMicrosecond);

// 300 sprites, 60 of them bodies, some turned: drawn by software below 25 ms. The frame without drawing below 2 ms.
static void Fill()
{
    OpenAnew();
    (new SceneObject("Camera"))->Add<Camera>()->size = 7.1f;
    auto* floor = new SceneObject("floor");
    floor->SetPosition({0, -7, 0});
    floor->Add<BoxCollider>()->size = {40, 1, 1};
    for (int i = 0; i < 300; ++i) {
        auto* o = new SceneObject("sprite");
        // The grid of 10 by 14 repeats after 140 sprites, so sprite 145 covers the place of sprite
        // 5 at another depth.
        o->SetPosition({float(i % 10) - 4.5f, float(i / 10 % 14) - 6, float(i)});
        if (i % 5 == 1) o->SetAngle(float(i));
        o->Add<SpriteRenderer>()->picture = Content::Load<Picture>("Pictures/ball-" + std::to_string(i % 10));
        // Bodies are the multiples of five and turned sprites come one after them, so no sprite is
        // both.
        if (i % 5 == 0) { o->Add<BallCollider>()->radius = 0.5f; o->Add<Body>(); }
    }
    Engine::Step(60);
    // The first drawing happens here, outside both timed loops.
    Drawing::Draw();
}
static void Draw_300Sprites(benchmark::State& s)
{
    Fill();
    for (auto _ : s) { Engine::Step(); Drawing::Draw(); }
}
BENCHMARK(Draw_300Sprites)->Unit(benchmark::kMillisecond);
static void Frame_300Sprites(benchmark::State& s)
{
    Fill();
    for (auto _ : s) Engine::Step();
}
BENCHMARK(Frame_300Sprites)->Unit(benchmark::kMillisecond);
static void Draw_100Labels(benchmark::State& s)            // unchanged text costs no more than its picture
{
    OpenAnew();
    (new SceneObject("Camera"))->Add<Camera>()->size = 7.1f;
    for (int i = 0; i < 100; ++i) {
        auto* o = new SceneObject("label");
        o->SetPosition({0, float(i) / 10 - 5, 0});
        auto* t = o->Add<TextLabel>();
        t->text = "Three and four make seven " + std::to_string(i);
        t->fontSize = 4;
    }
    // After this first drawing the texts stay the same, so the loop times labels that have nothing
    // new to set.
    Drawing::Draw();
    for (auto _ : s) Drawing::Draw();
}
BENCHMARK(Draw_100Labels)->Unit(benchmark::kMillisecond);

static void Ray(benchmark::State& s)                       // among many colliders, as a press asks
{
    OpenAnew();
    for (int i = 0; i < s.range(0); ++i) {
        auto* o = new SceneObject("block");
        o->SetPosition({float(i % 60), float(i / 60), 0});
        o->Add<BoxCollider>();
    }
    Engine::Step(6);
    // The ray starts in front of block 90, at x 30, y 1, which exists with 300 blocks as well as
    // with 3000.
    for (auto _ : s) benchmark::DoNotOptimize(Physics::RayZ({30, 1, -10}, 100));
}
BENCHMARK(Ray)->Arg(300)->Arg(3000)->Unit(benchmark::kMicrosecond);
