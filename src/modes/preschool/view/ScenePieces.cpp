/*
 * Keeps walls and ceiling in line with the camera's view and the opened screens, and draws a
 * random sky and sound when the scene starts.
 */
#include "modes/preschool/view/ScenePieces.h"
#include "engine/base/Random.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Camera.h"
#include "foundation/sound/SoundMgr.h"
#include "modes/preschool/view/BT_ArrowCamera.h"

namespace Veltrix::Duvorov::Core::Menus {
void ColliderPositionner::Frame()
{
    using Arrows = Interface::BT_ArrowCamera;
    auto* box = object().Get<BoxCollider>();
    auto* camera = Camera::Main();
    if (!box || !camera) return;
    auto at = object().Position();
    float thickness = box->size.y, half = camera->Width() / 2;
    switch (m_ColPosition) {
    // With a half width of 5, a thickness of 2 and one screen opened, the centre lies at -16 and
    // the inner face at -15.
    case 0: at.x = -thickness / 2 - half * float(2 * Arrows::m_DorazoZcreenOnLeft + 1); break;
    case 1: at.x = thickness / 2 + half * float(2 * Arrows::m_DorazoZcreenOnRight + 1); break;
    // For a view of size 3 this is 10 above the camera.
    case 2: at.y = camera->size * 1.3333334f * 2.5f + camera->object().Position().y; break;
    }
    object().SetPosition(at);
    box->SetOn(true);
}
DESCRIBE(ColliderPositionner, Component) { FIELDS(m_ColPosition) }

static const Colour skies[] = {{0.69f, 0.63f, 0.53f}, {0.68f, 0.31f, 0.19f}, {0.69f, 0.46f, 0.23f}, {0.93f, 0.78f, 0.26f}, {0.52f, 0.59f, 0.25f}, {0.18f, 0.49f, 0.36f}, {0.06f, 0.21f, 0.25f}};
static const char* const heard[] = {"Sound/Ambiance/rain", "Sound/Ambiance/island", "Sound/Ambiance/ambiance", "Sound/Ambiance/ambiance", "Sound/Ambiance/ambiance"};
void Meteo::Start()
{
    if (shader) shader->m_Color = skies[Random::Shared().Int(0, std::size(skies))];
    int weather = Random::Shared().Int(0, std::size(heard));
    // Rain falls only with the first sound, one entry in five.
    if (rain) rain->SetActive(weather == 0);
    SoundMgr::PlaySoundOnCam(heard[weather], 0.25f, true);
    if (shader) shader->OnManualUpdate();
}
DESCRIBE(Meteo, Component) { FIELDS(music, shader, rain) }
}
