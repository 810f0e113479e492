#pragma once
#include "creatures/displays/LoadingScreens.h"
#include "engine/drawing/Screen.h"
#include "engine/objects/Scenes.h"

namespace Veltrix::Duvorov {
struct ScUtil {
    static void SetAllowedOrientations(const std::vector<Orientation>& all);       // turns the screen if it must
};

// Changes game scenes: a curtain of rods comes down, a small scene waits behind it for the next one, the curtain falls away.
// ScLoading::LoadScene("BlockWorld") is all that callers need.
class ScLoading : public Component {
    DESCRIBED(ScLoading)
public:
    static void LoadScene(const std::string& scene);       // an unknown one, or one asked for during a change, changes nothing
    static std::vector<Orientation> GetAllowedOrientations(const std::string& scene);
    static void InstantiateLoadAnimation();
    static std::shared_ptr<SceneLoad> LoadLevelAsync(const std::string& name) { return ::LoadScene(name); }

    static inline std::string sceneToLoad, sceneLeft;      // the latter comes back when the former fails
    static inline Ref<GOLoader> loader;                    // while a change is in progress
    static inline Callback onLevelExit;                    // called once, by the next change
    static inline bool isLeft = false;                     // the games are being left for a login or a menu: no change begins
    static const std::vector<Orientation> ORIENTATIONS_PORTRAITS, ORIENTATIONS_LANDSCAPES;

    std::shared_ptr<SceneLoad> asyncOperation;
    void Start() override;
private:
    static Task<> Watch(std::shared_ptr<SceneLoad> load);
};
}
