/*
 * Shows the map over the scene, starts the scene of a touched place and keeps which places are
 * locked. Configure stores the lock states, and Created hands them to the buttons, so the record
 * must arrive first. A touch on an unlocked place calls CloseMap, which notes the target; Frame
 * carries it out a quarter of a second later by loading the scene, or by hiding the map if that
 * scene is already active. MapUnlocker opens the map on its own and unlocks a place as a timed
 * sequence.
 */
#include "modes/preschool/map/BT_MapMain.h"
#include "creatures/designs/DesignFactories.h"
#include "creatures/services/ScLoading.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Map {
RESETS(BT_MapMain::m_ForceOpenMap)

// ---- a place -----------------------------------------------------------------------------------------------------------
void BT_MapLoadScene::ComputeRender() { if (auto* drawn = object().Get<SpriteRenderer>()) drawn->colour = m_IsLocked ? Colour{0, 0, 0, 0.5f} : Colour{1, 1, 1, 1}; }
void BT_MapLoadScene::SetockState(bool isLock)
{
    m_IsLocked = isLock;
    ComputeRender();
}
// Clears the mark of the last touch, as the map may be opened again in the same scene after a
// place was chosen.
void BT_MapLoadScene::StartMap()
{
    if (m_GOChild_HighLight) m_GOChild_HighLight->SetOn(false);
    m_IsButtonDown = false;
}
void BT_MapLoadScene::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (m_IsLocked) TouchLocked(); else TouchUnLocked();
}
void BT_MapLoadScene::TouchUnLocked()
{
    m_IsButtonDown = true;
    m_TimeButtonDown = Now();
    if (m_TheMap_MainScript) m_TheMap_MainScript->CloseMap(m_SceneToLaunch);
    if (m_GOChild_HighLight) m_GOChild_HighLight->SetOn(true);
}
void BT_MapLoadScene::Frame()
{
    Touchable::Frame();
    // The flag falls back by itself after half a second; the highlight stays until the map is
    // opened again.
    if (m_IsButtonDown && Now() - m_TimeButtonDown > 0.5f) m_IsButtonDown = false;
}
DESCRIBE(BT_MapLoadScene, Touchable) { FIELDS(m_SceneToLaunch, m_TheMap_MainScript, m_GOChild_HighLight, m_IsLocked) }

// ---- the map -----------------------------------------------------------------------------------------------------------
void BT_MapMain::Created()
{
    if (auto* drawn = m_BackGround ? m_BackGround->Get<SpriteRenderer>() : nullptr) m_Map = drawn->picture;
    auto at = object().LocalPosition();
    object().SetLocalPosition({at.x, 0, at.z});
    for (auto* button : object().AllBelow<BT_MapLoadScene>(true)) m_TheButtons.emplace_back(button);
    // The stored states are applied once the buttons are collected, because they are found by name
    // in m_TheButtons.
    SetLockState();
    Close();
    // The flag is cleared as it is read, so it opens one map and not the following ones too. This
    // comes after Close, which would hide the map again.
    if (std::exchange(m_ForceOpenMap, false)) StartMap();
}
void BT_MapMain::Show(bool on) { for (auto* part : {m_BlackBackGround.get(), m_BackGround.get(), m_ButtonRoot.get()}) if (part) part->SetActive(on); }
void BT_MapMain::Close() { Show(false); }
void BT_MapMain::StartMap()
{
    Show(true);
    for (auto& button : m_TheButtons) if (button) button->StartMap();
    // The map scales with the camera: size 6.4 gives 6.4 * 5 * 0.03125 = 1, and size 12.8 gives 2.
    // FitToView uses the same formula, so its exact comparison finds no difference while the size
    // is unchanged.
    if (auto* camera = Camera::Main()) m_ScaleTarget = m_ScaleOpen = camera->size * 5 * 0.03125f;
    m_IsClosing = false;
    object().SetLocalScale({m_ScaleOpen, m_ScaleOpen, m_ScaleOpen});
}
void BT_MapMain::FitToView()                               // which may change meanwhile: the shelf closes, the dragon steps back
{
    auto* camera = Camera::Main();
    // Without a camera the present scale stands in, and the comparison below then leaves the map
    // as it is.
    float fits = camera ? camera->size * 5 * 0.03125f : m_ScaleOpen;
    if (m_IsClosing || !m_BackGround || !m_BackGround->IsActive() || fits == m_ScaleOpen) return;
    m_ScaleTarget = m_ScaleOpen = fits;
    object().SetLocalScale({fits, fits, fits});
}
void BT_MapMain::CloseMap(const std::string& scene)
{
    m_ScaleTarget = 0.01f;
    m_TimeClose = Now();
    m_IsClosing = true;
    m_SceneToLaunch = scene;
}
static bool IsHere(const std::string& scene) { return Scenes::Active()->name == scene; }
void BT_MapMain::Frame()
{
    FitToView();
    // The wait leaves the highlight of the touched place visible for a moment before the map or
    // the scene goes.
    if (!m_IsClosing || Now() - m_TimeClose < 0.25f) return;
    // Cleared before acting, so that the scene is requested once and not again in the next frame.
    m_IsClosing = false;
    if (IsHere(m_SceneToLaunch)) Close();
    else ScLoading::LoadScene(m_SceneToLaunch);
}

// ---- which places are open -----------------------------------------------------------------------------------------------
BT_MapLoadScene* BT_MapMain::GetBT(const std::string& name) const
{
    for (auto& button : m_TheButtons) if (button && button->object().Name() == name) return button.get();
    return nullptr;
}
// Names without a button are skipped, and a button whose name is not in the record keeps its own
// state.
void BT_MapMain::SetLockState() { for (auto& [name, locked] : m_LLockState) if (auto* button = GetBT(name)) button->SetockState(locked); }
void BT_MapMain::GetLockState()
{
    m_LLockState.clear();
    for (auto& button : m_TheButtons) if (button) m_LLockState[button->object().Name()] = button->m_IsLocked;
}
void BT_MapMain::UnlockMap(const std::string& name) { for (auto& button : m_TheButtons) if (button && button->object().Name() == name) button->SetockState(false); }
// False first saves the present states and then unlocks all buttons; true locks them all and lays
// the saved states over that. The dragon's place is unlocked last, so it is open either way.
void BT_MapMain::UnlockDebug(bool value)
{
    if (!value) GetLockState();
    for (auto& button : m_TheButtons) if (button) button->SetockState(value);
    if (value) SetLockState();
    UnlockMap("dragon");
}
// The record is stored here and not yet shown; a record of another kind changes nothing.
void BT_MapMain::Configure(const std::shared_ptr<IConfig>& config) { if (auto* record = dynamic_cast<const MainMapConfig*>(config.get())) m_LLockState = record->LockStates; }
std::shared_ptr<IConfig> BT_MapMain::GetConfig() const
{
    // Read from the buttons and not from m_LLockState, which does not follow later unlocking.
    auto record = std::make_shared<MainMapConfig>();
    for (auto& button : m_TheButtons) if (button) record->LockStates[button->object().Name()] = button->m_IsLocked;
    if (auto* opens = FindFirst<MapUnlocker>()) record->LockStates[opens->m_MapToOpen] = false;           // its gift is gone, whoever leaves meanwhile
    return record;
}

// ---- growing and shrinking -----------------------------------------------------------------------------------------------
void BT_MapMain::SetPosMap(float scale)
{
    if (!m_Map) return;
    // With an open scale of 1, a scale of 0.5 and a picture 1000 wide, this is 0.0025 and the map
    // moves 2.5 units to the left; the height moves it up in the same way.
    float left = (m_ScaleOpen - scale) * 0.005f;           // half a picture, at 100 pixels to a unit
    object().SetLocalPosition({-float(m_Map->Width()) * left, float(m_Map->Height()) * left, object().LocalPosition().z});
}
void BT_MapMain::AnimateOpeningClosing()
{
    float a = object().LocalScale().x;
    if (a == m_ScaleTarget) return;
    if (std::fabs(a - m_ScaleTarget) <= 0.001f) {
        if (!IsHere(m_SceneToLaunch)) ScLoading::LoadScene(m_SceneToLaunch);
        else if (m_ScaleTarget < 0.2f) Close();
        a = m_ScaleTarget;
    } else a += (m_ScaleTarget - a) * std::min(1.0f, 3 * FrameDuration());
    object().SetLocalScale({a, a, a});
    SetPosMap(a);
}
DESCRIBE(MainMapConfig, IConfig) { FIELDS(PrefabName, RootObject, Position, LockStates) }
DESCRIBE(BT_MapMain, Component, IConfigurable) { FIELDS(m_BlackBackGround, m_BackGround, m_ButtonRoot) }
static const FactoryRDesign::Entry maps(14, [](FactoryRDesign& registry, const Instantiator&) {
    registry.RegisterFactory<MainMapConfig>(std::make_shared<FactoryFindAndConfigure<BT_MapMain>>());
});

// ---- a new place ---------------------------------------------------------------------------------------------------------
void MapUnlocker::UnloclMap(const std::string& name) { Copy(Content::Load<Template>("Prefab/MapUnlocker"))->Get<MapUnlocker>()->m_MapToOpen = name; }
void MapUnlocker::Start()
{
    m_Map = FindFirst<BT_MapMain>();
    if (!m_Map || !m_Map->GetBT(m_MapToOpen)) return Destroy(&object());
    m_ActMgr.Start();
    m_Map->StartMap();
    // Sparkles come after 0.5 seconds, the place is unlocked at 2 and the unlocker goes at 4,
    // leaving the map open. The map is checked in each step because it may vanish in between.
    m_ActMgr.Add(InOrder({
        Wait(0.5f), Then([this] {
            auto* place = m_Map ? m_Map->GetBT(m_MapToOpen) : nullptr;
            if (place) Copy(m_ParticlesPrefab, place->object().Position() + Vector3{0, 0, -2});
        }),
        Wait(1.5f), Then([this] {
            if (m_Map) m_Map->UnlockMap(m_MapToOpen);
            SoundMgr::PlaySoundOnCam("Sound/pouet4", 1);
        }),
        Wait(2), Then([this] { Destroy(&object()); })}));
}
DESCRIBE(MapUnlocker, Component) { FIELDS(m_ParticlesPrefab) }

void BT_MapOpen::PointerDown() { if (auto* map = TheMap ? TheMap->Get<BT_MapMain>() : nullptr) map->StartMap(); }
DESCRIBE(BT_MapOpen, Component) { FIELDS(TheMap) }
}
