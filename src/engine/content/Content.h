#pragma once
#include "engine/base/Container.h"
#include "engine/objects/SceneObject.h"
#include "Types.h"
#include <filesystem>
#include <optional>
#include <stdexcept>

// Names the file and the place in it
struct ContentError : std::runtime_error { using runtime_error::runtime_error; };

// A file of objects; they lie dormant and only their copies live
struct Template : Asset {
    SceneObject* root = nullptr;
    std::string installer;                                 // of a scene file: fills its container
    std::string contract, parentContract;                  // and: a name under which others find it, and the one of its own parent
    ~Template() override;
};
// A text file as it stands
struct TextAsset : Asset { std::string text; };
// One shared object per settings file, compared by identity. Change only a copy.
struct Settings : Asset { virtual void AfterReading() {} };

// Assets are asked for by kind and path under assets/, without ending; letter case does not matter.
// One that is absent or of another kind is null. They live while someone holds them.
namespace Content {
    void Open(const std::filesystem::path& assets);        // finds all files; families stand for all their paths
    void AddFolder(const std::filesystem::path& more);     // built content, and scenes of tests
    std::shared_ptr<Asset> Load(std::string_view path, const std::type_info& kind);
    template<class T> std::shared_ptr<T> Load(std::string_view path) { return std::dynamic_pointer_cast<T>(Load(path, typeid(T))); }
    std::vector<std::string> PathsIn(std::string_view folder);
    template<class T> std::vector<std::shared_ptr<T>> InFolder(std::string_view folder) {      // directly in it, by name
        std::vector<std::shared_ptr<T>> all;
        for (auto& path : PathsIn(folder)) if (auto a = Load<T>(path)) all.push_back(std::move(a));
        return all;
    }
    bool Exists(std::string_view path);
    std::filesystem::path FileOf(std::string_view path);   // empty if there is none
    template<class T> Task<std::shared_ptr<T>> LoadLater(std::string path);       // in the background
    Task<> ReleaseUnused();
    void AddKeys(const std::filesystem::path& catalogue);  // keys that stand for several paths: { "key": ["path", ...] }
    std::vector<std::string> PathsOf(std::string_view key);

    void Fill(class Scene& scene, const Template& file);   // makes the objects of a scene file, topmost ones below its root

    // How a kind of asset is read from its file; the rooms that have pictures, sounds and fonts say so once
    using Reader = std::function<std::shared_ptr<Asset>(const std::filesystem::path& file)>;
    void AddReader(const std::type_info& kind, std::vector<std::string> endings, Reader read);
    Task<std::shared_ptr<Asset>> LoadAnyLater(std::string path, const std::type_info* kind);
}
template<class T> Task<std::shared_ptr<T>> Content::LoadLater(std::string path) {
    auto asset = co_await LoadAnyLater(std::move(path), &typeid(T));
    co_return std::dynamic_pointer_cast<T>(asset);
}

// What Copy takes: a template or a live object
struct CopySource {
    const SceneObject* object;
    CopySource(const std::shared_ptr<Template>& t) : object(t ? t->root : nullptr) {}
    CopySource(const SceneObject* o) : object(o) {}
    CopySource(const SceneObject& o) : object(&o) {}
    CopySource(const Ref<SceneObject>& o) : object(o.get()) {}
};
struct CopyPlace {
    std::optional<Vector3> position, rotation;             // in the world; without them the template's own place
    SceneObject* parent = nullptr;
    std::optional<bool> active;                            // else as the source is
    std::shared_ptr<Container> services;                   // else its parent's
    std::function<void(SceneObject&)> prepare;             // before the first hook
};
// Named after the source plus "(Clone)". References inside point into the copy. Copying nothing throws.
SceneObject* Copy(CopySource source, const CopyPlace& place);
SceneObject* Copy(CopySource source, SceneObject* parent = nullptr);
SceneObject* Copy(CopySource source, Vector3 position, Vector3 rotation = {}, SceneObject* parent = nullptr);
std::string WithoutClone(std::string name);                // strips every "(Clone)"
