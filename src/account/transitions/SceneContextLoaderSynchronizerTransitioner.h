#pragma once
#include "account/profiles/ProfileSyncTriggers.h"
#include "framework/scenes/SceneContextLoader.h"
#include "framework/scenes/Transitioners.h"

namespace Veltrix::AccountServices::Transitions {
using namespace ::Veltrix::Transitions;                    // else this name hides them from the rest of the accounts
using ::Veltrix::SceneContextHierarchy::ISceneContextLoader;
using ::Veltrix::SceneContextHierarchy::SceneRelationship;
using ::Veltrix::SceneFieldUtility::SceneField;

// Loads scenes as the loader within does, but covers each change. Before certain scenes it takes over a newer game from the
// cloud, which opens the game anew in place of the scene.
class SceneContextLoaderSynchronizerTransitioner : public Shared, public ISceneContextLoader {
public:
    struct Settings {
        std::vector<SceneField> syncProfileStateConflictWhenOnLoadedScenes, unloadResourcesWhenOnLoadedScenes;
    };
    using Synchronizers = Tamboro::Synchronization::ISynchronizerManager<Tamboro::Profiles::AnyProfile>;
    using Sessions = Tamboro::Profiles::Session::IProfileSessionManager;
    SceneContextLoaderSynchronizerTransitioner(Settings settings, std::shared_ptr<ISceneContextLoader> enclosed, std::shared_ptr<ITransitioner> transitioner, std::shared_ptr<Synchronizers> profileSynchronizerManager, std::shared_ptr<Sessions> profileSessionManager)
        : settings(std::move(settings)), enclosed(std::move(enclosed)), transitioner(std::move(transitioner)), profileSynchronizerManager(std::move(profileSynchronizerManager)), profileSessionManager(std::move(profileSessionManager)) {}
    Scene* Context() const override { return enclosed->Context(); }
    // Answers none when a newer game was taken over instead
    Loaded LoadSceneAsync(std::string sceneName, LoadMode mode, SceneRelationship relationship, SceneContextHierarchy::Bindings extraBindings, SceneContextHierarchy::Bindings extraBindingsLate,
        SceneContextHierarchy::Operation customOperation) override;
    Task<> UnloadSceneAsync(std::string sceneName) override { return enclosed->UnloadSceneAsync(std::move(sceneName)); }
private:
    Task<bool> TrySyncProfileStateConflict(std::string sceneName);
    Settings settings;
    std::shared_ptr<ISceneContextLoader> enclosed;
    std::shared_ptr<ITransitioner> transitioner;
    std::shared_ptr<Synchronizers> profileSynchronizerManager;
    std::shared_ptr<Sessions> profileSessionManager;
};
}
