#include "engine/drawing/Canvas.h"
#include "engine/objects/Scenes.h"
#include "engine/objects/SceneObject.h"
#include "modes/spaceline/BT_Zoom.h"
#include "modes/spaceline/SpaceManager.h"
#include "Opened.h"
#include <benchmark/benchmark.h>

using namespace Veltrix::Duvorov;

// The view climbs from 6 to 5,000 within two seconds. With the numbers a picture takes at most 1 ms longer.
static void SpaceLine_ZoomingOut(benchmark::State& s)
{
    OpenAnew();
    LoadScene("ScZoom");
    Engine::Step(60);
    BT_Zoom::Instance->isEditionMode = false;
    Find("SpaceText")->SetActive(s.range(0) != 0);
    auto& space = *SpaceManager::Instance;
    float zoom = 6;
    for (auto _ : s) {
        zoom = zoom > 5000 ? 6 : zoom * 1.05f;
        space.m_ZoomCenter = space.m_ZoomCoeff = zoom;
        Engine::Step();
        Drawing::Shot();
    }
}
BENCHMARK(SpaceLine_ZoomingOut)->ArgName("numbers")->Arg(0)->Arg(1)->Iterations(150)->Unit(benchmark::kMillisecond);
