#include "engine/drawing/Canvas.h"
#include "engine/objects/Scenes.h"
#include "engine/objects/SceneObject.h"
#include "modes/preschool/dragon/Dragon.h"
#include "modes/preschool/saves/SceneSaves.h"
#include "modes/preschool/saves/ScMenuSave.h"
#include "modes/preschool/tutor/PreSchoolDirectoryServices.h"
#include "modes/spaceline/BT_Zoom.h"
#include "modes/spaceline/SpaceManager.h"
#include "Opened.h"
#include "sandbox/accessories/AccessoireMozzles.h"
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
        Drawing::Draw();
    }
}
BENCHMARK(SpaceLine_ZoomingOut)->ArgName("numbers")->Arg(0)->Arg(1)->Iterations(150)->Unit(benchmark::kMillisecond);

// A game in which forty things stand about. It is saved while a child plays: no frame may last 5 ms longer.
static void Dragon_Saving(benchmark::State& s)
{
    OpenAnew();
    Core::Menus::Save::ScMenuSave::m_CurrentSaveTarget = 0;
    LoadScene("ScPreSchool_Dragon");
    Engine::Step(5);
    auto& dragon = *FindFirst<Core::PreSchool::Dragon>();
    dragon.SetCurrentRequest(10);
    for (int i = 0; i < 40; ++i) {
        auto thing = std::make_shared<Core::Furniture::Accessoire::AccessoireMozzlesConfig>();
        thing->PrefabName = "Couronne";
        thing->Position = {float(i % 8) - 3, 3, 0};
        dragon.m_PSDS->m_Factory->FindOrInstantiate(thing);
    }
    Engine::Step(60);
    auto* saver = FindFirst<Core::PreSchool::AutoSaveScene>();
    for (auto _ : s) saver->SaveScene();
}
BENCHMARK(Dragon_Saving)->Iterations(100)->Unit(benchmark::kMillisecond);
