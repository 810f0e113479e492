/*
 * Describes a component that loads one scene at a chosen moment of its life or on a call to Load.
 * Created, Start and Frame each test for their own event, and all lead through Load to LoadAsync.
 */
#pragma once
#include "framework/scenes/SceneContextLoader.h"
#include "framework/scenes/Transitioners.h"

namespace Veltrix::SceneContextHierarchy {
// Awaited to its end before the transition's intro, or before the load itself if there is no
// transition.
struct ISceneLoaderAnimation { virtual ~ISceneLoaderAnimation() = default; virtual Task<> Animate() = 0; };

// Loads a scene at its moment, behind a transition if asked
class SceneContextMonoLoader : public Component {
    DESCRIBED(SceneContextMonoLoader)
public:
    enum class LoadEvent { None, Created, Started, Escape };
    struct Settings {
        bool transitionEnabled = false;
        LoadEvent loadOnEvent = LoadEvent::None;
        SceneField sceneToLoad;
        LoadMode parameters = LoadMode::Single;
        SceneRelationship relationship = SceneRelationship::Child;
        // When empty, the loader from the component's own services is used.
        std::string ancestorContextContractOrSceneName;
    };
    Settings settings;
    Bindings extraBindings;
    // Stays false when the load was skipped because the scene was already there.
    bool IsLoaded() const { return isLoaded; }
    Task<> LoadAsync();                                    // its failures go to the log
    void Load() { Detach(LoadAsync()); }
    void Created() override { if (settings.loadOnEvent == LoadEvent::Created) Load(); }
    void Start() override { if (settings.loadOnEvent == LoadEvent::Started) Load(); }
    void Frame() override;
private:
    bool isLoaded = false, isLoading = false;
};
}
