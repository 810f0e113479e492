/*
 * Times single frames of the puzzle hub and of the intro menu on a screen of 768 by 1024. Begin
 * brings up the hub for the first two benchmarks, while the parents' gate loads its own scene. The
 * loops gather milliseconds per frame and hand them to Report, because one slow frame would vanish
 * in the benchmark's average.
 */
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Screen.h"
#include "engine/objects/Scenes.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/list/BT_ListPuzzle.h"
#include "hub/list/BT_ParseCategories.h"
#include "hub/puzzle/ScPuzzle.h"
#include "Opened.h"
#include <benchmark/benchmark.h>

using namespace Veltrix::Duvorov;
using namespace Core::Menus::Puzzle;
using Core::Menus::ScPuzzle;

static void Begin()
{
    OpenAnew();
    Screen::Resize(768, 1024);
    LoadScene("ScPuzzle");
    Engine::Step(200);
}
// The last of 34 pieces: all bounce and throw sparks
static void Puzzle_Win(benchmark::State& s)
{
    Begin();
    ScPuzzle::Instance->StartLevel("rainbow");
    BT_Tirette::Instance->SetState(IBT_Tirette::State::Up);
    for (int i = 0; i < 120; ++i) { Engine::Step(); Drawing::Draw(); }
    // The pieces are filled together between two frames, so the first timed frame already carries
    // the whole win.
    for (auto& piece : ScPuzzle::Instance->m_Pzl->LPieces()) piece->Filled_LL(false, false);
    std::vector<double> times;
    for (auto _ : s) times.push_back(DrawnFrame());
    Report(s, times);
}
BENCHMARK(Puzzle_Win)->Unit(benchmark::kMillisecond)->Iterations(240);
// Turning the pages of the list; drawing apart
static void Hub_TurnPages(benchmark::State& s)
{
    Begin();
    std::vector<double> times;
    int frame = 0;
    for (auto _ : s) {
        // The counter has already moved on when the page is worked out: frame 1 gives page 1,
        // frame 91 gives page 2, and the 810 frames end on page 9.
        if (frame++ % 90 == 0) BT_ParseCategories::Instance->CenterOn(frame / 90 % 9 + 1, 0);
        auto from = Busy();
        Engine::Step();
        times.push_back(Busy() - from);
        Drawing::Draw();
    }
    Report(s, times);
}
BENCHMARK(Hub_TurnPages)->Unit(benchmark::kMillisecond)->Iterations(90 * 9);
// A grown-up taps the parents' button: no frame may hold up the children's game
static void Menu_GateOpens(benchmark::State& s)
{
    OpenAnew();
    Screen::Resize(768, 1024);
    LoadScene("ScIntroPuzzle");
    Engine::Step(300);
    if (!Find("Parents")->IsActiveInTree()) {              // out of the first lesson
        Input::PressKey(Key::Escape);
        Engine::Step();
        Input::LiftKey(Key::Escape);
        Engine::Step(600);
    }
    for (int i = 0; i < 60; ++i) { Engine::Step(); Drawing::Draw(); }
    // The place is read after the frames above, when the button may have moved, and turned into
    // screen coordinates for the finger.
    auto at = Camera::Main()->WorldToScreen(Find("Parents")->Position()).XY();
    std::vector<double> times;
    for (auto _ : s) {
        // The count of finished frames is the clock: ten quiet frames, six with the finger down,
        // then 104 after it lifts.
        if (times.size() == 10) Input::PressFinger(0, at);
        if (times.size() == 16) Input::LiftFinger(0);
        times.push_back(DrawnFrame());
    }
    Report(s, times);
}
BENCHMARK(Menu_GateOpens)->Unit(benchmark::kMillisecond)->Iterations(120);
