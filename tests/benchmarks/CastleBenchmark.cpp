/*
 * Times the plan's Frame alone: building the map, placing the stones and 300 engine steps to let
 * them settle happen before the timed loop.
 */
#include "Opened.h"
#include "engine/content/Content.h"
#include "engine/drawing/Picture.h"
#include "engine/objects/Scenes.h"
#include "sandbox/construction/ConstructionLoader.h"
#include <benchmark/benchmark.h>

using namespace Veltrix::Duvorov;

// 40 x 30 cells, 60 stones: what the plan costs in a frame, below 1 ms. In every second one a stone has moved.
static void Castle_Plan(benchmark::State& s)
{
    OpenAnew();
    LoadScene("ScChateau");
    Engine::Step();
    auto* plan = Find("Castle")->Get<Core::ConstructionLoader>();
    plan->m_Map = Picture::Make(40, 30);
    for (int i = 0; i < 40; ++i) for (int j = 0; j < 30; ++j) plan->m_Map->Set(i, j, {255, 255, 255, 26});
    plan->Start();
    std::vector<SceneObject*> stones;
    for (int i = 0; i < 60; ++i) stones.push_back(Copy(Content::Load<Template>("Accessoires/StoneRod_02_Movable"), {float(i % 20) - 3, float(i / 20) * 2 + 1.01f, 5}));
    Engine::Step(300);
    int frame = 0;
    for (auto _ : s) {
        // Odd frames move the last stone, by 0.5 in frame 1, by -0.5 in frame 3, so it swings
        // between two places and doesn't drift away however long the run.
        if (++frame % 2) stones.back()->Move({frame % 4 == 1 ? 0.5f : -0.5f, 0, 0});
        plan->Frame();
    }
}
BENCHMARK(Castle_Plan)->Unit(benchmark::kMicrosecond);
