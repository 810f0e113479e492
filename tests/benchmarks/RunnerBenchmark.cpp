/*
 * Times the runner game, separately for its frames, its drawing and the moment of winning. Begin
 * loads the main scene, starts a level, raises the curtain and lets four seconds of frames pass
 * before anything is measured. The benchmarks then steer through the NewPerso instance, so the
 * scene must be loaded before they touch it.
 */
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Screen.h"
#include "engine/objects/Scenes.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/list/BT_ListPuzzle.h"
#include "modes/runner/character/NewPerso.h"
#include "modes/runner/level/RunnerLevelGenerator.h"
#include "Opened.h"
#include <benchmark/benchmark.h>

using namespace Veltrix::Duvorov;
using namespace Core::Runner;
using Core::Menus::Puzzle::BT_Tirette;

static void Begin(const std::string& level)
{
    OpenAnew();
    Screen::Resize(1366, 1024);
    LoadScene("ScRunnerMain");
    Engine::Step(210);
    RunnerLevelGenerator::Instance->StartLevel(level);
    BT_Tirette::Instance->SetState(IBT_Tirette::State::Up);
    for (int frame = 0; frame < 60 * 4; ++frame) {
        Engine::Step();
        if (frame < 5) Drawing::Draw();                    // behind the curtain
    }
}
// 200 columns with roofs and walls: a frame below 0.5 ms, drawing apart
static void Runner_Frame(benchmark::State& s)
{
    Begin("RunnerLvlTen");
    auto small = RunnerLevelGenerator::Instance->m_Current->m_TexLevel;
    auto wide = Picture::Make(200, small->Height());
    // The level is repeated without its last two columns: with a width of 50, column 48 takes
    // column 0 again.
    for (int x = 0; x < 200; ++x) for (int y = 0; y < small->Height(); ++y) wide->Set(x, y, small->Get(x % (small->Width() - 2), y));
    // This comes after the copying, which would otherwise overwrite the pixel.
    wide->Set(198, 1, {0, 255, 0});
    RunnerLevelGenerator::Instance->Load(RunnerLevelBank::CreateLevelFromTexture(wide));
    Engine::Step(60 * 4);
    for (auto _ : s) {
        NewPerso::Instance->m_Keyboard_NbFinger = 9;
        Engine::Step();
    }
}
BENCHMARK(Runner_Frame)->Unit(benchmark::kMicrosecond)->Iterations(1200);
// A whole run: no drawn frame takes more than twice the usual one
static void Runner_Drawn(benchmark::State& s, const std::string& level)
{
    Begin(level);
    Drawing::Draw();
    std::vector<double> times;
    int frame = 0;
    for (auto _ : s) {
        // The value changes every 90 frames: 0 up to frame 89, 1 from frame 90, 5 from frame 450,
        // and 0 again from frame 540.
        NewPerso::Instance->m_Keyboard_NbFinger = ++frame / 90 % 6;
        Engine::Step();
        // This clock counts the processor time of the whole process, so drawing done on other
        // threads is included, which Busy would miss.
        auto from = std::clock();                          // others may be busy meanwhile
        Drawing::Draw();
        times.push_back(double(std::clock() - from) * 1000 / CLOCKS_PER_SEC);
    }
    std::ranges::sort(times);
    s.counters["usual"] = times[times.size() / 2];
    s.counters["slowest"] = times.back();
    // Needs the sorted list, whose middle entry is the usual time.
    s.counters["above_twice"] = double(std::ranges::count_if(times, [&](double t) { return t > 2 * times[times.size() / 2]; }));
}
BENCHMARK_CAPTURE(Runner_Drawn, Meadow, "RunnerLvl001")->Unit(benchmark::kMillisecond)->Iterations(1200);
BENCHMARK_CAPTURE(Runner_Drawn, Night, "RunnerLvlFirework")->Unit(benchmark::kMillisecond)->Iterations(1200);
// The flag, and the list with its new stars: no frame above 20 ms
static void Runner_FirstWin(benchmark::State& s)
{
    Begin("RunnerLvl001");
    auto& perso = *NewPerso::Instance;
    // Only x changes, so the runner keeps its height and depth and arrives at the flag after a
    // short way.
    perso.object().SetPosition({perso.m_Level->m_PosFlag.x - 5, perso.object().Position().y, perso.object().Position().z});
    for (int i = 0; i < 20; ++i) { Engine::Step(); Drawing::Draw(); }
    std::vector<double> times;
    for (auto _ : s) times.push_back(DrawnFrame());
    // Without the win the figures would describe ordinary running, so the benchmark is marked as
    // failed.
    if (perso.m_State != NewPerso::State::Win) s.SkipWithError("the flag wasn't reached");
    Report(s, times);
}
BENCHMARK(Runner_FirstWin)->Unit(benchmark::kMillisecond)->Iterations(600);
