/*
 * Loads and unloads scenes whose service containers form a hierarchy, and answers who stands above
 * whom in it. The relations are not stored here: they are worked out from the loaded scenes and
 * the parents of their containers. A load waits for its turn, picks the parents of the new scene,
 * clears the scenes it replaces, then starts the load and returns the loader of the new scene. The
 * turn is one flag shared by all loaders. The installers at the end bind the settings and a loader
 * for each scene.
 */
#include "framework/scenes/SceneContextLoader.h"
#include "engine/content/Content.h"
#include "engine/base/Format.h"
#include <algorithm>

namespace Veltrix::SceneContextHierarchy {
// ---- who stands above whom ---------------------------------------------------------------------------------
Scene* SceneContextExtensions::SceneOf(const Container* container)
{
    // Matches by identity of the container. A container that belongs to no loaded scene, such as
    // the app's, gives null.
    for (auto* scene : Scenes::All()) if (scene->services.get() == container) return scene;
    return nullptr;
}
std::vector<Scene*> SceneContextExtensions::GetParentContexts(const Scene& scene)
{
    std::vector<Scene*> all;
    // Direct parents only, in the order of the loaded scenes and not in that of Parents().
    // GetParentContext takes the first, so this order decides which one it is.
    for (auto* candidate : Scenes::All()) if (std::ranges::count(scene.services->Parents(), candidate->services)) all.push_back(candidate);
    return all;
}
Scene* SceneContextExtensions::GetParentContext(const Scene& scene)
{
    auto all = GetParentContexts(scene);
    return all.empty() ? nullptr : all.front();
}
// A scene is not its own ancestor, so callers that want it included must add it themselves.
bool SceneContextExtensions::IsAncestorOf(const Scene& scene, const Scene& candidate) { return &scene != &candidate && candidate.services->DescendsFrom(*scene.services); }
std::vector<Scene*> SceneContextExtensions::GetAncestorContexts(const Scene& scene)
{
    std::vector<Scene*> all;
    for (auto* candidate : Scenes::All()) if (IsAncestorOf(*candidate, scene)) all.push_back(candidate);
    return all;
}
bool SceneContextLoader::Settings::HasParentContract(const std::string& name) const
{
    // Walks backwards so that the last entry of a name decides: if the first entry for a scene has
    // a parent contract and a later one has none, the answer is false.
    for (auto s = scenes.rbegin(); s != scenes.rend(); ++s) if (s->scene.sceneName == name) return !s->parentContract.empty();
    return false;
}
Scene* SceneContextLoader::Context() const { return SceneContextExtensions::SceneOf(own.lock().get()); }

bool SceneContextLoader::HasGone() const
{
    auto container = own.lock();
    // A loader made without a container has an expired pointer too, but isBound is false for it,
    // so it never counts as gone.
    return isBound && (!container || container->IsDisposed());
}

// ---- loading ---------------------------------------------------------------------------------------------------
std::vector<std::shared_ptr<Container>> SceneContextLoader::ParentsFor(SceneRelationship relationship) const
{
    // The lock may fail once the scene is gone, and then there are no parents to give. A child
    // gets this container as its parent, a sibling gets the parents of this container.
    auto container = own.lock();
    if (relationship == SceneRelationship::None || !container) return {};
    return relationship == SceneRelationship::Child ? std::vector{container} : container->Parents();
}
// Shared by the loaders of all scenes, which is what makes loads run one at a time.
static bool isLoading = false;
// Clears the flag on every way out of the load, exceptions included. Otherwise one failed load
// would leave all later ones waiting.
struct Loading {
    Loading() { isLoading = true; }
    ~Loading() { isLoading = false; }
};
ISceneContextLoader::Loaded SceneContextLoader::LoadSceneAsync(std::string sceneName, LoadMode mode, SceneRelationship relationship, Bindings extraBindings, Bindings extraBindingsLate,
    Operation customOperation)
{
    // The value may be a number cast to the enum, so it is checked before anything waits or is
    // unloaded.
    if (int(relationship) < 0 || int(relationship) > 2) throw std::out_of_range("relationship");
    // Read before the wait, while the flag still tells whether this load had to queue. A load with
    // relationship None that starts at once goes ahead even if its scene has gone; one that queued
    // is cancelled.
    bool belongs = relationship != SceneRelationship::None || isLoading;
    while (isLoading) co_await NextFrame();
    Loading one;
    if (belongs && HasGone()) throw Cancelled();
    auto* context = Context();
    if (relationship == SceneRelationship::Sibling && !context) throw Failure("a sibling load cannot be made from the app container");
    std::shared_ptr<Container> receiver;                   // its scenes make room for the new one
    if (relationship == SceneRelationship::Child && context) receiver = context->services;
    // A sibling directly below the app has no parent scene, so receiver stays null and the mode is
    // passed on unchanged.
    if (relationship == SceneRelationship::Sibling) if (auto* parent = SceneContextExtensions::GetParentContext(*context)) receiver = parent->services;

    SceneRequest request;                                  // parents and bindings travel with it
    // A scene with a parent contract in the settings gets no parents here, since its container
    // finds its own. The receiver above still follows the relationship that was asked for.
    request.parents = ParentsFor(GetLoadSceneRelationshipPatch(sceneName, relationship));
    request.bindings = std::move(extraBindings);
    request.lateBindings = std::move(extraBindingsLate);
    co_await CleanContext(mode, receiver);
    co_await EndOfFrame();
    // With a receiver, CleanContext has already made the room, so the scene is added even in
    // Single mode. A Single child load from scene A thus unloads what is below A but keeps A.
    auto load = LoadScene(sceneName, receiver ? LoadMode::Added : mode, std::move(request));
    if (customOperation) customOperation(load);
    auto services = (co_await load->Wait())->services;
    // The turn is still held during these frames. The new scene can be unloaded meanwhile, hence
    // the check that follows.
    for (int i = 0; i < 3; ++i) co_await NextFrame();
    if (services->IsDisposed()) throw Cancelled();
    co_return services->Get<SceneContextLoader>();
}
Task<> SceneContextLoader::CleanContext(LoadMode mode, std::shared_ptr<Container> receiver)
{
    // Without a receiver nothing is unloaded here, and a Single load leaves that to LoadScene.
    if (mode == LoadMode::Single && receiver) {
        std::vector<std::string> below;
        // Names are gathered before the first unload, because unloading changes the list of scenes
        // and suspends this task. For the same reason each name is checked again before its turn.
        for (auto* scene : Scenes::All()) if (scene->services != receiver && scene->services->DescendsFrom(*receiver)) below.push_back(scene->name);
        std::ranges::reverse(below);                       // the last one loaded goes first
        for (auto& name : below) if (Scenes::IsLoaded(name)) co_await Scenes::Unload(name);
    }
    co_await Content::ReleaseUnused();
}
Task<> SceneContextLoader::UnloadSceneAsync(std::string sceneName) { co_await Scenes::Unload(sceneName); }

bool ISceneContextLoaderExtensions::IsAncestorOrContractScene(const Scene& scene, const std::string& name) { return scene.name == name || std::ranges::count(scene.services->Contracts(), name); }
// Awaits the load and lets go of the loader it yields, which turns the typed task into a plain
// one.
static Task<> Dropped(ISceneContextLoader::Loaded load) { co_await load; }
Task<> ISceneContextLoaderExtensions::LoadSceneInAncestorContext(ISceneContextLoader& loader, const std::string& ancestor, std::string sceneName, LoadMode mode,
    SceneRelationship relationship, Bindings extraBindings, Bindings extraBindingsLate, Operation customOperation)
{
    auto* context = loader.Context();
    auto candidates = context ? SceneContextExtensions::GetAncestorContexts(*context) : std::vector<Scene*>();
    // The loader's own scene is tried first, then its ancestors in the order of the loaded scenes.
    // The first match wins, which need not be the nearest.
    if (context) candidates.insert(candidates.begin(), context);
    for (auto* scene : candidates) if (IsAncestorOrContractScene(*scene, ancestor)) {
        auto target = scene->services->Get<ISceneContextLoader>();
        // Not a coroutine itself, so a missing ancestor throws from the call and not from the
        // awaited task.
        return Dropped(target->LoadSceneAsync(std::move(sceneName), mode, relationship, std::move(extraBindings), std::move(extraBindingsLate), std::move(customOperation)));
    }
    throw Failure(Format("Scene {0} has no ancestor with contract {1}", context ? context->name : "", ancestor));
}
void SceneContextSettingsInstaller::InstallBindings(Container& container) { container.Bind(std::make_shared<SceneContextLoader::Settings>(scenes)); }
void SceneContextHierarchyScriptableInstaller::InstallBindings(Container& container)
{
    container.Make<SceneContextLoader, ISceneContextLoader>([](Container& c) {
        // The loader stores the container weakly, so a container does not keep itself alive
        // through its own loader. Missing settings become an empty list in the constructor.
        return std::make_shared<SceneContextLoader>(std::static_pointer_cast<Container>(c.shared_from_this()), c.TryGet<SceneContextLoader::Settings>());
    }).AnewInScenes();
    container.Bind(std::make_shared<SceneContextLoader::Settings>(settings));
}
DESCRIBE(SceneContextLoader::Settings::SceneSettings) { FIELDS(scene, contract, parentContract) }
DESCRIBE(SceneContextLoader::Settings) { FIELDS(scenes) }
DESCRIBE(SceneContextSettingsInstaller, ::Settings, IInstaller) { FIELDS(scenes) }
DESCRIBE(SceneContextHierarchyScriptableInstaller, ::Settings, IInstaller) { FIELDS(settings) }
}
