/*
 * Restores the dragon's scene from a record and writes its state back into one. Created begins at
 * the first screen; Configure sets zoom, screens and lesson from the record, and Start hands out a
 * gift that was still waiting. GetConfig gathers the same values from the scene, the arrows'
 * shared fields and the dragon.
 */
#include "modes/preschool/tutor/ScPreSchool.h"
#include "foundation/scene/SceneObjectExtension.h"
#include "engine/Engine.h"
#include "foundation/sound/SoundMgr.h"
#include "menus/shelf/BT_Progression.h"
#include "modes/preschool/dragon/Dragon.h"
#include "modes/preschool/tutor/DragonTutor.h"
#include "modes/preschool/tutor/PreSchoolDirectoryServices.h"
#include "modes/preschool/view/BT_ArrowCamera.h"

namespace Veltrix::Duvorov::Core::Menus {
using Interface::BT_ArrowCamera;
RESETS(ScPreSchool::m_DebugZoom)

static void ShowScreen(int screen, int left, int right)
{
    BT_ArrowCamera::m_DorazoZcreenOnLeft = left;
    BT_ArrowCamera::m_DorazoZcreenOnRight = right;
    BT_ArrowCamera::m_CurrentScreenPos = screen;
    if (auto* camera = Camera::Main()) camera->object().SetPosition(VectorExtensions::SetX(camera->object().Position(), BT_ArrowCamera::ComputeCamPos(screen)));
    // The limits are reckoned from the counts set above, so this comes after them.
    BT_ArrowCamera::SetMinAndMaxPosition();
}
void ScPreSchool::Created()
{
    m_PSDS = FindFirst<PreSchool::PreSchoolDirectoryServices>();
    BaseStart();
    m_DebugZoom = m_ZoomState;                             // that of the last game is over
    ShowScreen(0, 0, 0);
    m_BgMusic = SoundMgr::PlaySoundOnCam("Sound/Ambiance/dragon", SoundMgr::Allowed(0.4f), true);
}
ScPreSchool::View ScPreSchool::ComputeZoomInfo(int state)
{
    if (state == 0) return {{-8.2f, 7.22f, 1.5f}, {0, 4.6f, -10}, 4};
    return {{-10.72f, 10.5f, 1.5f}, {0, 7, -10}, 7};
}
void ScPreSchool::SetZoom(int state)
{
    m_ZoomState = m_DebugZoom = state;
    auto view = ComputeZoomInfo(state);
    if (m_DragonGO) m_DragonGO->SetPosition(view.dragon);
    if (!m_Camera) return;
    // With a shelf in the scene, the camera's place and size go through it.
    if (auto& shelf = BT::BT_Progression::Instance) return shelf->SetViewBelow(view.camera, view.size);
    m_Camera->object().SetPosition(view.camera);
    m_Camera->size = view.size;
}
void ScPreSchool::Configure(const std::shared_ptr<IConfig>& config)
{
    auto record = std::dynamic_pointer_cast<PreSchoolConfig>(config);
    if (!record) return;
    SetZoom(record->Zoom);
    ShowScreen(record->CurrentScreen, record->NbrLeftScreen, record->NbrRightScreen);
    // A step of -1 leaves lesson and gift as they are; zoom and screens are set by then.
    if (record->CurrentStep == -1 || !m_Dragon) return;
    m_GiftWaits = record->GiftWaits;
    // A step of 50 becomes 38, as the tutor's array ends there.
    m_LoadedStep = std::clamp(record->CurrentStep, 0, PreSchool::DragonTutor::LastStep);
    m_Dragon->SetCurrentRequest(m_LoadedStep);
}
// Relies on Configure, which sets m_GiftWaits only after it has found a dragon.
void ScPreSchool::Start() { if (m_GiftWaits) m_Dragon->DropGift(m_Dragon->m_Tutor->TakeGift()); }         // map and shelf know by now what is still to be given
std::shared_ptr<IConfig> ScPreSchool::GetConfig() const
{
    auto record = std::make_shared<PreSchoolConfig>();
    record->Zoom = m_ZoomState;
    record->NbrLeftScreen = BT_ArrowCamera::m_DorazoZcreenOnLeft;
    record->NbrRightScreen = BT_ArrowCamera::m_DorazoZcreenOnRight;
    record->CurrentScreen = BT_ArrowCamera::m_CurrentScreenPos;
    // One step back from the present one, but not behind the loaded one: loaded at 5, a child at 8
    // is saved at 7, and one still at 5 is saved at 5.
    record->CurrentStep = std::max(m_LoadedStep, m_Dragon->GetCurrentTutorStep() - 1);
    record->GiftWaits = !m_Dragon->TutorIsActive();
    return record;
}

class FactoryLvlPS : public IFactory<IConfigurable> {
public:
    IConfigurable* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override
    {
        // The scene is looked up, not built; without one the result is null.
        auto* scene = FindFirst<ScPreSchool>();
        if (scene) scene->Configure(config);
        return scene;
    }
};
static const FactoryRDesign::Entry worlds(12, [](FactoryRDesign& registry, const Instantiator&) { registry.RegisterFactory<PreSchoolConfig>(std::make_shared<FactoryLvlPS>()); });

DESCRIBE(PreSchoolConfig, IConfig) { FIELDS(PrefabName, RootObject, Position, NbrRightScreen, NbrLeftScreen, CurrentScreen, Zoom, CurrentStep, GiftWaits) }
DESCRIBE(ScPreSchool, Component, IConfigurable) { FIELDS(m_DragonGO, m_Dragon, m_Camera) }
}
