/*
 * Loads a configured scene when Escape is released or when asked, with an optional animation first
 * and an optional transition around the load. LoadAsync guards against repeats, copies its
 * settings and fetches its services before the first wait, then hands the load to LoadThrough.
 * Failures are logged and not passed on.
 */
#include "framework/scenes/SceneContextMonoLoader.h"
#include "engine/device/Input.h"

namespace Veltrix::SceneContextHierarchy {
void SceneContextMonoLoader::Frame() { if (settings.loadOnEvent == LoadEvent::Escape && Input::KeyWentUp(Key::Escape)) Load(); }

// Takes its arguments by value so that they live as long as the task. A named ancestor makes the
// load start from that scene's loader instead of the given one.
static Task<> LoadThrough(std::shared_ptr<ISceneContextLoader> loader, SceneContextMonoLoader::Settings s, Bindings bindings)
{
    if (s.ancestorContextContractOrSceneName.empty()) co_await loader->LoadSceneAsync(s.sceneToLoad.sceneName, s.parameters, s.relationship, bindings);
    else co_await ISceneContextLoaderExtensions::LoadSceneInAncestorContext(*loader, s.ancestorContextContractOrSceneName, s.sceneToLoad.sceneName, s.parameters, s.relationship, bindings);
}
// All that it needs is taken along: a sibling load unloads this very scene
Task<> SceneContextMonoLoader::LoadAsync()
{
    // A second request during a running load is dropped, not queued.
    if (isLoading) co_return;
    if (Scenes::IsLoaded(settings.sceneToLoad.sceneName)) {
        Log::Warning("Scene " + settings.sceneToLoad.sceneName + " already loaded, skipping load");
        co_return;
    }
    isLoading = true;
    auto chosen = settings;
    auto bindings = extraBindings;
    try {
        auto loader = Services().Get<ISceneContextLoader>();
        // A transition that is switched on must have its service, or the load fails and is logged.
        // The animation is optional.
        auto transitioner = chosen.transitionEnabled ? Services().Get<Transitions::ITransitioner>() : nullptr;
        auto animation = Services().TryGet<ISceneLoaderAnimation>();
        if (animation) co_await animation->Animate();
        // Capturing by reference holds because LoadAsync awaits the work before its locals end.
        std::function<Task<>(CancellationToken)> work = [&](CancellationToken) { return LoadThrough(loader, chosen, bindings); };
        if (transitioner) co_await Transitions::TransitionerExtensions::Transition(transitioner, work);
        else co_await LoadThrough(loader, chosen, bindings);
        isLoaded = true;
    } catch (...) { Log::Failure(std::current_exception()); }
    isLoading = false;
}
DESCRIBE(SceneContextMonoLoader::Settings) { FIELDS(transitionEnabled, loadOnEvent, sceneToLoad, parameters, relationship, ancestorContextContractOrSceneName) }
DESCRIBE(SceneContextMonoLoader, Component) { FIELDS(settings) METHOD(Load) }
}
