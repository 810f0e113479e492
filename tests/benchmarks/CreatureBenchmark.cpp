/*
 * Measures what frames cost: stepping alone, stepping with drawing, a room's first picture, and
 * the slowest frame while creatures hop. Fill builds the crowded world for the first two and Shake
 * keeps it moving inside the timed loop. The room benchmarks are registered from the scene folder,
 * so a new scene is measured without a change here.
 */
#include "creatures/animation/SWF_Animation.h"
#include "creatures/NumFactory.h"
#include "creatures/world/WorldContent.h"
#include "engine/drawing/Canvas.h"
#include "engine/content/Content.h"
#include "engine/drawing/KeptDrawings.h"
#include "engine/drawing/PictureCare.h"
#include "engine/drawing/Screen.h"
#include "engine/objects/Scenes.h"
#include "Opened.h"
#include "support/SourceFolder.h"
#include <benchmark/benchmark.h>
#include <chrono>

using namespace Veltrix::Duvorov;

// 60 rods and 40 balls that never come to rest: a frame below 1 ms, drawing apart
static void Fill()
{
    OpenAnew();
    Content::AddFolder(SourceFolder() / "tests/assets");
    LoadScene("EmptyWorld");
    Engine::Step(60);
    for (int i = 0; i < 60; ++i) NumFactory::Instance().Create_Teriblock_LLL(i % 10 + 1, i % 3, {float(i % 30) - 15, float(i / 30) * 12 + 5, 0});
    for (int i = 0; i < 20; ++i) NumFactory::Instance().Create(10 + i, NumType::BALL, {float(i % 10) * 3 - 15, float(i / 10) * 3 + 14, 0}, false);
    Engine::Step(120);
}
static void Shake(int frame)
{
    int n = 0;
    // The pushes are spread out: an item gets one in every 40 frames, so frame 41 pushes items 1,
    // 41 and 81. Items without a body still count in n, and kinematic bodies are left alone.
    for (auto* item : WorldContent::All<BT_Generic_Item>()) if (++n % 40 == frame % 40) if (auto* body = item->object().Get<Body>(); body && !body->kinematic) body->velocity = {float(n % 7) - 3, 8};
}
static void Creatures_Frame(benchmark::State& s)
{
    Fill();
    int frame = 0;
    for (auto _ : s) { Shake(++frame); Engine::Step(); }
}
BENCHMARK(Creatures_Frame)->Unit(benchmark::kMicrosecond);
static void Creatures_Drawn(benchmark::State& s)
{
    Fill();
    // Drawn once beforehand so that the cost of the first picture stays out of the measured
    // frames.
    Drawing::Draw();
    int frame = 0;
    for (auto _ : s) { Shake(++frame); Engine::Step(); Drawing::Draw(); }
}
BENCHMARK(Creatures_Drawn)->Unit(benchmark::kMillisecond);

// Each room's first picture on a tablet: at the first start, and at every later one
static void Room_FirstPicture(benchmark::State& s, const std::string& room, bool kept)
{
    OpenAnew();
    Screen::Resize(1366, 1024);
    LoadScene(room);
    Engine::Step(3);
    if (!Scenes::Named(room)) return s.SkipWithError("it can't be opened alone");
    Drawing::Draw();
    for (auto _ : s) {
        s.PauseTiming();
        // Untimed, and repeated before each picture, or the second round would find the textures
        // of the first. Without kept the cache folder goes too, which makes each round a first
        // start.
        PictureCare::DropTextures();
        KeptDrawings::Finish();
        if (!kept) Files::DeleteFolder(Files::CacheFolder());
        s.ResumeTiming();
        Drawing::Draw();
    }
}
// The value is of no use; initialising it runs the registration before the benchmarks start.
static const bool roomsAreMeasured = [] {
    for (auto& file : Files::List(SourceFolder() / "assets/Scenes"))
        for (bool kept : {false, true}) {
            auto room = file.stem().string();
            bool opensAlone = !room.ends_with("}") && room != "MainMenu" && room != "ProfileManagement" && room != "TamboroFamilyQuickGameMenu";
            if (!opensAlone) continue;                     // somebody must have logged in
            benchmark::RegisterBenchmark(("Room_FirstPicture/" + room + (kept ? "/kept" : "/anew")).c_str(), Room_FirstPicture, room, kept)->Unit(benchmark::kMillisecond)->Iterations(5)->UseRealTime();
        }
    return true;
}();

// Five creatures hop, open their mouths and are held: no frame may stand out, or the game stutters
static void Creatures_Hop(benchmark::State& s)
{
    OpenAnew();
    LoadScene("BlockWorld");
    Engine::Step(120);
    for (int i = 0; i < 30; ++i) Drawing::Draw();
    int frame = 0;
    double slowest = 0;
    for (auto _ : s) {
        // Frame 45 holds the creatures (45 / 45 % 2 is 1), frame 90 lets them go and throws the
        // items up at once.
        if (++frame % 45 == 0) for (auto* creature : FindAll<SWF_Numb>()) creature->ishold = frame / 45 % 2;
        if (frame % 90 == 0) for (auto* item : WorldContent::All<BT_Generic_Item>()) if (auto* body = item->object().Get<Body>(); body && !body->kinematic) body->velocity = {0, 6};
        // The clock starts after the pushes, so slowest covers just step and drawing; the average
        // would hide a single long frame.
        auto begun = std::chrono::steady_clock::now();
        Engine::Step();
        Drawing::Draw();
        slowest = std::max(slowest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begun).count());
    }
    s.counters["slowest_ms"] = slowest;
}
BENCHMARK(Creatures_Hop)->Unit(benchmark::kMillisecond)->Iterations(600)->UseRealTime();
