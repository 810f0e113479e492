#pragma once
#include "engine/base/Container.h"
#include "engine/base/Events.h"
#include "SceneObject.h"
#include <string>
#include <vector>

// One loaded scene: its topmost objects and its services
class Scene {
public:
    std::string name;                                      // as written in the request, e.g. "BlockWorld"
    std::string path;                                      // of its file below assets/
    std::shared_ptr<Container> services;
    std::vector<SceneObject*> roots;
    bool loaded = false;
    bool goes = false;                                     // is being destroyed
};

enum class LoadMode { Single, Added };
// What a load brings along for the new scene's container
struct SceneRequest {
    std::vector<std::shared_ptr<Container>> parents;       // the app's container if there is none
    std::function<void(Container&)> bindings;              // before the scene's own installer
    std::function<void(Container&)> lateBindings;          // after it
};
// A load under way. Cancelling the wait does not stop it. It ends as cancelled if a parent has gone, or if another load of the same frame replaces its scene.
class SceneLoad {
public:
    float Progress() const { return progress; }            // 0 to 1
    bool Done() const { return completion.Done(); }
    Completion<Scene*>::Waiter Wait(CancellationToken token = {}) const { return completion.Wait(std::move(token)); }   // co_await load->Wait()
    float progress = 0;
    Completion<Scene*> completion;
};

// The change happens at the start of the next frame, never inside the call. An unknown name fails and leaves the old scene.
std::shared_ptr<SceneLoad> LoadScene(std::string name, LoadMode mode = LoadMode::Single, SceneRequest request = {});

namespace Scenes {
    const std::vector<Scene*>& All();                      // in the order loaded
    Scene* Named(std::string_view name);
    bool IsLoaded(std::string_view name);
    bool Exists(std::string_view name);                    // is there a file for it
    Scene* Active();                                       // the last one loaded singly, unless set
    bool IsActive(std::string_view name);
    void SetActive(Scene& scene);
    Task<> Unload(std::string name);                       // one after another
    Event<Scene&>& Loaded();                               // after Initialize of its services, before any Start
    Event<const std::string&>& Unloaded();                 // told its name; its objects are gone, its container is not yet disposed
    Scene& Kept();                                         // where objects live that stay across scenes

    std::shared_ptr<Container> AppServices();              // filled by the installer "App", if there is one, when the first frame begins
    void SetAppServices(std::shared_ptr<Container> container);
}
