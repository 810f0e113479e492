#include "creatures/NumFactory.h"
#include "creatures/world/WorldContent.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/content/Content.h"
#include "engine/Engine.h"
#include "engine/objects/Scenes.h"
#include <benchmark/benchmark.h>

using namespace Veltrix::Duvorov;

// 60 rods and 40 balls that never come to rest: a frame below 1 ms, drawing apart
static void Fill()
{
    static bool open = false;
    if (std::exchange(open, true)) Engine::Reset();
    else {
        EngineOptions o;
        o.window = false;
        o.data = std::filesystem::temp_directory_path() / "mozzles-benchmark";
        o.shipped = std::filesystem::path(SOURCE_FOLDER) / "assets";
        Engine::Open(o);
    }
    Content::AddFolder(std::filesystem::path(SOURCE_FOLDER) / "tests/assets");
    LoadScene("EmptyWorld");
    Engine::Step(60);
    for (int i = 0; i < 60; ++i) NumFactory::Instance().Create_Teriblock_LLL(i % 10 + 1, i % 3, {float(i % 30) - 15, float(i / 30) * 12 + 5, 0});
    for (int i = 0; i < 20; ++i) NumFactory::Instance().Create(10 + i, NumType::BALL, {float(i % 10) * 3 - 15, float(i / 10) * 3 + 14, 0}, false);
    Engine::Step(120);
}
static void Shake(int frame)
{
    int n = 0;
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
    Drawing::Shot();
    int frame = 0;
    for (auto _ : s) { Shake(++frame); Engine::Step(); Drawing::Shot(); }
}
BENCHMARK(Creatures_Drawn)->Unit(benchmark::kMillisecond);
