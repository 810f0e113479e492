#pragma once
#include "engine/content/Content.h"
#include "engine/objects/Scenes.h"
#include "framework/scenes/SceneField.h"

// Loads scenes as children or siblings of each other: a scene's services reach those below it
namespace Veltrix::SceneContextHierarchy {
using SceneFieldUtility::SceneField;
enum class SceneRelationship { None, Child, Sibling };
using Bindings = std::function<void(Container&)>;
using Operation = std::function<void(std::shared_ptr<SceneLoad>)>;      // given the load as soon as it has begun
class SceneContextLoader;

struct ISceneContextLoader {
    using Loaded = Task<std::shared_ptr<SceneContextLoader>>;
    virtual ~ISceneContextLoader() = default;
    virtual Scene* Context() const = 0;                    // null for the app's own loader
    virtual Loaded LoadSceneAsync(std::string sceneName, LoadMode mode, SceneRelationship relationship, Bindings extraBindings = nullptr, Bindings extraBindingsLate = nullptr,
        Operation customOperation = nullptr) = 0;
    virtual Task<> UnloadSceneAsync(std::string sceneName) = 0;
};

// One load runs at a time. A later one waits, and is cancelled if the scene that asked for it has gone by then.
class SceneContextLoader : public Shared, public ISceneContextLoader {
public:
    struct Settings {
        struct SceneSettings { SceneField scene; std::string contract, parentContract; };  // the last: its container finds its parent itself
        std::vector<SceneSettings> scenes;
        bool HasParentContract(const std::string& scene) const;        // the last entry of a name counts
    };
    SceneContextLoader(std::weak_ptr<Container> own, std::shared_ptr<const Settings> settings)
        : own(std::move(own)), isBound(!this->own.expired()), settings(settings ? std::move(settings) : std::make_shared<Settings>()) {}
    Scene* Context() const override;
    Loaded LoadSceneAsync(std::string sceneName, LoadMode mode, SceneRelationship relationship, Bindings extraBindings, Bindings extraBindingsLate,
        Operation customOperation) override;
    Task<> UnloadSceneAsync(std::string sceneName) override;
    SceneRelationship GetLoadSceneRelationshipPatch(const std::string& scene, SceneRelationship relationship) const { return settings->HasParentContract(scene) ? SceneRelationship::None : relationship; }
private:
    Task<> CleanContext(LoadMode mode, std::shared_ptr<Container> receiver);
    std::vector<std::shared_ptr<Container>> ParentsFor(SceneRelationship relationship) const;
    bool HasGone() const;
    std::weak_ptr<Container> own;
    bool isBound;
    std::shared_ptr<const Settings> settings;
};

namespace SceneContextExtensions {
    Scene* SceneOf(const Container* container);
    std::vector<Scene*> GetParentContexts(const Scene& scene);
    Scene* GetParentContext(const Scene& scene);                       // the first of them; null directly below the app
    std::vector<Scene*> GetAncestorContexts(const Scene& scene);
    bool IsAncestorOf(const Scene& scene, const Scene& candidate);
}
namespace ISceneContextLoaderExtensions {
    bool IsAncestorOrContractScene(const Scene& scene, const std::string& name);
    // Fails at once when neither the loader's scene nor one above it bears that name or contract
    Task<> LoadSceneInAncestorContext(ISceneContextLoader& loader, const std::string& ancestorContractOrSceneName, std::string sceneName, LoadMode mode,
        SceneRelationship relationship, Bindings extraBindings = nullptr, Bindings extraBindingsLate = nullptr, Operation customOperation = nullptr);
}
// What the loaders of a container and of those below it know of scenes
struct SceneContextSettingsInstaller : ::Settings, IInstaller {
    SceneContextLoader::Settings scenes;
    void InstallBindings(Container& container) override;
};
// Gives every scene's container a loader of its own
struct SceneContextHierarchyScriptableInstaller : ::Settings, IInstaller {
    SceneContextLoader::Settings settings;
    void InstallBindings(Container& container) override;
};
}
