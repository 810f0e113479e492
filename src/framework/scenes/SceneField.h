#pragma once
#include "engine/objects/Scenes.h"
#include "engine/content/Types.h"

namespace Veltrix::SceneFieldUtility {
// A scene named in a file
struct SceneField {
    std::string sceneName;
    const std::string& SceneName() const { return sceneName; }
    ::Scene* Scene() const { return Scenes::Named(sceneName); }        // null when it is not loaded
    operator const std::string&() const { return sceneName; }
    bool operator==(const SceneField&) const = default;
};
}
template<> struct std::hash<Veltrix::SceneFieldUtility::SceneField> { size_t operator()(const Veltrix::SceneFieldUtility::SceneField& f) const { return std::hash<std::string>()(f.sceneName); } };
