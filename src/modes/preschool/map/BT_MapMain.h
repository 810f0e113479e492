#pragma once
#include "engine/content/Content.h"
#include "engine/drawing/Renderer.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/records/IConfig.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Map {
class BT_MapMain;

struct MainMapConfig : IConfig {
    MainMapConfig() { PrefabName = RootObject = ""; }
    TextMap<bool> LockStates;                              // by name of the place; true: locked
};

// One place on the map, known by the name of its object. What is still locked is a dark shape.
class BT_MapLoadScene : public Touchable {
    DESCRIBED(BT_MapLoadScene)
public:
    std::string m_SceneToLaunch = "ScIntro";
    Ref<BT_MapMain> m_TheMap_MainScript;
    Ref<SpriteRenderer> m_GOChild_HighLight;
    float m_TimeButtonDown = 0;
    bool m_IsButtonDown = false;                           // for half a second
    bool m_IsLocked = true;

    bool IsLocked() const { return m_IsLocked; }
    void ComputeRender();
    void SetockState(bool isLock);
    void StartMap();
    void TouchLocked() {}
    void TouchUnLocked();
    void OnTouchDown() override;
    void Created() override { ComputeRender(); }
    void Frame() override;
};

// The map of the world, which opens over the scene. A touched place is marked, then its scene opens; the one that is open closes the map.
class BT_MapMain : public Component, public IConfigurable {
    DESCRIBED(BT_MapMain)
public:
    float m_ScaleTarget = 1, m_ScaleOpen = 1;
    float m_TimeClose = 0;
    bool m_IsClosing = false;
    std::string m_SceneToLaunch;
    std::vector<Ref<BT_MapLoadScene>> m_TheButtons;
    std::shared_ptr<Picture> m_Map;
    Ref<SceneObject> m_BlackBackGround, m_BackGround, m_ButtonRoot;
    TextMap<bool> m_LLockState;
    static inline bool m_ForceOpenMap = false;             // the next map lies open when it starts

    void StartMap();                                       // opens it
    void Close();
    void CloseMap(const std::string& scene);               // and goes there
    void SetLockState();
    void GetLockState();
    BT_MapLoadScene* GetBT(const std::string& name) const; // null for an unknown place
    void UnlockMap(const std::string& name);
    void UnlockDebug(bool value);                          // true: as it was; false: all places are open
    void SetPosMap(float scale);
    void FitToView();
    void AnimateOpeningClosing();                          // lets it grow and shrink

    bool CanConfig(const IConfig* config) const override { return dynamic_cast<const MainMapConfig*>(config); }
    void Configure(const std::shared_ptr<IConfig>& config) override;               // takes effect when the map starts
    std::shared_ptr<IConfig> GetConfig() const override;
    void Created() override;
    void Frame() override;
private:
    void Show(bool on);
};

// Shows a child its new place: the map opens, something sparkles there, and it is no longer dark
class MapUnlocker : public Component {
    DESCRIBED(MapUnlocker)
public:
    std::shared_ptr<Template> m_ParticlesPrefab;
    ActionMgr m_ActMgr;
    Ref<BT_MapMain> m_Map;
    std::string m_MapToOpen;                               // name of the place
    static void UnloclMap(const std::string& name);
    void Start() override;
    void Frame() override { m_ActMgr.Update(); }
};

// Opens the map
class BT_MapOpen : public Component {
    DESCRIBED(BT_MapOpen)
public:
    Ref<SceneObject> TheMap;
    void PointerDown() override;
};
}
