#include "creatures/services/ScLoading.h"
#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov {
using enum Orientation;
RESETS(ScLoading::sceneToLoad)
RESETS(ScLoading::loader)
RESETS(ScLoading::onLevelExit)
RESETS(ScLoading::sceneLeft)
RESETS(ScLoading::isLeft)

// The first one is turned to
const std::vector<Orientation> ScLoading::ORIENTATIONS_PORTRAITS{Portrait, PortraitUpsideDown};
const std::vector<Orientation> ScLoading::ORIENTATIONS_LANDSCAPES{LandscapeRight, LandscapeLeft};
// All others stand upright
static const char* const lyingScenes[] = {"ScRunnerMain", "ScRockYou", "ScTest_Template", "Devices", "ScChateau", "ScPreSchool_Dragon", "ScMenuSave", "TamboroFamilyAppsHub", "ScDorazoz_", "Dragon", "RunnerLevels"};     // and all that begin so

void ScUtil::SetAllowedOrientations(const std::vector<Orientation>& all)
{
    if (all.empty()) return;
    if (all.size() == 1 || !std::ranges::count(all, Screen::Turned())) Screen::Turn(all.front());
    if (all.size() > 1) Screen::Allow(all);
}
std::vector<Orientation> ScLoading::GetAllowedOrientations(const std::string& scene)
{
    return std::ranges::any_of(lyingScenes, [&](const char* start) { return scene.starts_with(start); }) ? ORIENTATIONS_LANDSCAPES : ORIENTATIONS_PORTRAITS;
}

// ---- one change: curtain, transit scene, target, curtain away ---------------------------------------------------
void ScLoading::LoadScene(const std::string& scene)
{
    if (loader || isLeft) return;
    if (!Scenes::Exists(scene)) return Log::Error("there is no scene \"" + scene + "\" to go to");
    ScUtil::SetAllowedOrientations(GetAllowedOrientations(scene));
    std::exchange(onLevelExit, {})();
    sceneToLoad = scene;
    sceneLeft = Scenes::Active()->name;
    InstantiateLoadAnimation();
    if (auto* reports = ProfileContextManager::Reports()) reports->EnterMenuPage(scene, true);
}
void ScLoading::InstantiateLoadAnimation()
{
    static std::shared_ptr<Template> curtain;
    if (!curtain) curtain = Content::Load<Template>("Prefab/LoadAnimRod");
    auto* camera = Camera::Main();
    CopyPlace place;
    if (camera) place.position = camera->object().Position() + Vector3{0, 0, 1};
    place.services = Scenes::AppServices();                // it outlives the scene that it leaves
    loader = Copy(curtain, place)->Get<GOLoader>();
    loader->m_ActFadeIn += [] {
        if (auto* speech = ProfileContextManager::Speech()) speech->AbortAllSentencesPlayback();       // they would go on in the next room
        ::LoadScene("ScLoading");
    };
    loader->m_ActFadeOut += [] { Destroy(&loader->object()); };
}
void ScLoading::Start()
{
    asyncOperation = LoadLevelAsync(sceneToLoad);
    Detach(Watch(asyncOperation));
}
static Task<bool> Arrives(std::shared_ptr<SceneLoad> load)
{
    std::exception_ptr failure;
    try { co_await load->Wait(); } catch (...) { failure = std::current_exception(); }
    if (failure) ReportFailure(failure);
    co_return !failure;
}
// Not a routine of the component: that one has gone when the target stands, or has failed halfway
Task<> ScLoading::Watch(std::shared_ptr<SceneLoad> load)
{
    bool arrived = co_await Arrives(load);
    if (!arrived) {                                        // back to where the child was, rather than before nothing
        ScUtil::SetAllowedOrientations(GetAllowedOrientations(sceneLeft));
        auto back = LoadLevelAsync(sceneLeft);
        co_await Arrives(back);
    }
    if (loader) loader->StartFadeOut();
}
DESCRIBE(ScLoading, Component) {}
}
