#pragma once
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Camera.h"

namespace Veltrix::Duvorov::Core::PreSchool {
class Dragon;
class PreSchoolDirectoryServices;
}
namespace Veltrix::Duvorov::Core::Menus {
// How far a child has come in the dragon's world, and what it looks at
struct PreSchoolConfig : IConfig {
    int NbrRightScreen = 0, NbrLeftScreen = 0;             // opened beside the first screen
    int CurrentScreen = 0;
    int Zoom = 0;                                          // 0: near; else far
    int CurrentStep = -1;                                  // of the tutor; -1: as it is
    bool GiftWaits = false;                                // one was won, and not opened yet
    PreSchoolConfig() { PrefabName = ""; RootObject = ""; }
};

// The dragon's world: its music, the near and the far view, and what is kept of it until tomorrow
class ScPreSchool : public ScBase, public IConfigurable {
    DESCRIBED(ScPreSchool)
public:
    struct View { Vector3 dragon, camera; float size; };
    Ref<PreSchool::PreSchoolDirectoryServices> m_PSDS;
    Ref<SceneObject> m_DragonGO;
    Ref<PreSchool::Dragon> m_Dragon;
    Ref<Camera> m_Camera;
    int m_ZoomState = 0;
    static inline int m_DebugZoom = 0;                     // the same, for who doesn't know the scene
    Ref<SoundSource> m_BgMusic;

    bool CanConfig(const IConfig* config) const override { return config != nullptr; }
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override;
    void SetZoom(int state);
    static View ComputeZoomInfo(int state);
    void Created() override;
    void Start() override;
private:
    int m_LoadedStep = 0;                                  // no save goes back behind it
    bool m_GiftWaits = false;
};
}
