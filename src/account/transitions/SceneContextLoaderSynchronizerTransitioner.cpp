/*
 * Wraps another scene loader so that the change happens behind a cover. While the cover is up, a
 * listed scene first gets a check for a conflict between the stored states of the current profile.
 * If the newer state is taken over, the scene isn't loaded and the caller gets an empty loader;
 * otherwise the enclosed loader does the work.
 */
#include "account/transitions/SceneContextLoaderSynchronizerTransitioner.h"
#include <algorithm>

namespace Veltrix::AccountServices::Transitions {
using Tamboro::Profiles::Synchronization::Triggers::HasConflict;
using Tamboro::Profiles::Synchronization::Triggers::TakeNewerState;

static bool IsListed(const std::vector<SceneField>& scenes, const std::string& name) { return std::ranges::count(scenes, name, &SceneField::sceneName) > 0; }

ISceneContextLoader::Loaded SceneContextLoaderSynchronizerTransitioner::LoadSceneAsync(std::string sceneName, LoadMode mode, SceneRelationship relationship, SceneContextHierarchy::Bindings extraBindings,
    SceneContextHierarchy::Bindings extraBindingsLate, SceneContextHierarchy::Operation customOperation)
{
    std::shared_ptr<SceneContextHierarchy::SceneContextLoader> loader;
    std::exception_ptr failure;
    // Outside the try block: if covering fails, there is no cover to take away.
    auto cover = co_await TransitionerExtensions::Transition(transitioner);
    try {
        bool isReplaced = co_await TrySyncProfileStateConflict(sceneName);
        if (!isReplaced) {
            loader = co_await enclosed->LoadSceneAsync(sceneName, mode, relationship, extraBindings, extraBindingsLate, customOperation);
            if (auto* scene = Scenes::Named(sceneName)) Scenes::SetActive(*scene);
        }
    } catch (...) { failure = std::current_exception(); }
    co_await cover->DisposeAsync();
    if (failure) std::rethrow_exception(failure);
    // An empty loader means that the scene was replaced, so nothing is released for it.
    if (loader && IsListed(settings.unloadResourcesWhenOnLoadedScenes, sceneName)) co_await Content::ReleaseUnused();
    co_return loader;
}
Task<bool> SceneContextLoaderSynchronizerTransitioner::TrySyncProfileStateConflict(std::string sceneName)
{
    if (!IsListed(settings.syncProfileStateConflictWhenOnLoadedScenes, sceneName)) co_return false;
    auto session = Tamboro::Profiles::Session::IProfileSessionManagerExtensions::GetCurrent(*profileSessionManager);
    if (!session) co_return false;
    auto synchronizer = Tamboro::Synchronization::ISynchronizerManagerExtensions::GetOrCreate(*profileSynchronizerManager, session->Profile());
    // The list, the session and the conflict are checked in turn, and the first that doesn't apply
    // lets the scene load as usual.
    if (!HasConflict(*synchronizer)) co_return false;
    co_return co_await TakeNewerState(synchronizer, session, CancellationToken(), "SceneContextLoaderSynchronizerTransitioner");
}
}
