/*
 * Ties what stands in the scene to the size of the main camera, and lets two fingers or the wheel
 * change that size. The zoom writes camera->size in its Frame; the ground and the numbers read it
 * in LateFrame and work from its ratio to 8, the smallest view. The beam does not use the camera
 * and follows only the target given to Init.
 */
#include "modes/ladder/LadderDisplays.h"
#include "creatures/Neighbours.h"
#include "creatures/world/ScrollScript.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/content/Types.h"
#include "engine/device/Input.h"
#include <algorithm>

namespace Veltrix::Duvorov {
RESETS(SpaceBG_StateZoom2::Instance)
constexpr float Smallest = 8;

void LightAnimator::Init(float x, float y, float z)
{
    ScaleTarget = {x, y, z};
    object().SetLocalScale({});
}
void LightAnimator::UpdateOnOff()
{
    // A zero target means blinking: 0.1 s on, 0.1 s off. Another target keeps it on.
    bool on = !(ScaleTarget == Vector3{}) || std::fmod(Now(), 0.2f) < 0.1f;
    if (OnOff && OnOff->IsActive() != on) OnOff->SetActive(on);
}
void LightAnimator::Frame()
{
    object().SetLocalScale((ScaleTarget + object().LocalScale() * 9) / 10);
    UpdateOnOff();
}
void StandsOnGround::LateFrame()
{
    auto* camera = Camera::Main();
    auto at = object().Position();
    if (camera) object().SetPosition({at.x, m_Height * camera->size / Smallest, at.z});
}
void BoardPartValue::Created()
{
    oriscale = object().LocalScale();
    m_Value = Truncate(object().Position().y);
}
void BoardPartValue::LateFrame()
{
    auto* camera = Camera::Main();
    auto* label = object().Below<TextLabel>(true);
    if (!camera || !label) return;
    float a = camera->size * 0.125f;
    // At size 16 a is 2: a fading number has alpha 0.3, a ten is 2.66 times its first size.
    // Without a goose board the tens fade too.
    if (!IGooseBoard::Instance || m_Value % 10 != 0) label->colour = {1, 1, 1, Clamp01(1 / a) * 0.6f};
    else {
        object().SetLocalScale(oriscale * (a * 1.33f));
        label->colour = {1, 1, 1, 0.6f};
    }
}

// ---- zoom ------------------------------------------------------------------------------------------------------
void SpaceBG_StateZoom2::Reset()
{
    m_ZoomReal = m_ZoomTarget = Smallest;
    m_DistRef = m_ScaleRef = m_LastDelta = 0;
    if (auto* camera = Camera::Main()) camera->size = Smallest;
}
static float Apart() { auto all = Input::Touches(); return all.size() == 2 ? Distance(all[0].position, all[1].position) : 0; }
void SpaceBG_StateZoom2::ManualStart()
{
    m_DistRef = Apart();
    m_ScaleRef = Camera::Main()->size;
    m_LastDelta = 0;
}
void SpaceBG_StateZoom2::ManualUpdate()
{
    auto* camera = Camera::Main();
    auto* scroller = ScrollScript::Instance.get();
    auto& curtain = IBT_Tirette::Instance;
    if (!camera || !scroller || (Neighbours::CameraSequencePlays && Neighbours::CameraSequencePlays()) || ScrollScript::OneIsHold() || (curtain && curtain->m_State != IBT_Tirette::State::Up)) return;
    float largest = scroller->GetMaxCamSize();
    if (float wheel = Input::Wheel(); wheel != 0) {
        float size = camera->size - wheel;
        // A wheel step past the range is dropped, not shortened. Target and real size change
        // together, or the easing below would pull the view back.
        if (size >= Smallest && size <= largest) camera->size = m_ZoomTarget = m_ZoomReal = size;
        return;
    }
    int touches = int(Input::Touches().size());
    if (touches == 2) Pinch(largest);
    // With no finger down a sixth of the gap closes per frame: from 6.8 towards 8 gives 7.
    if (touches == 0) m_ZoomReal = (m_ZoomTarget + 5 * m_ZoomReal) / 6;
    camera->size = m_ZoomReal;
    lastNumberTouchCount = touches;
}
void SpaceBG_StateZoom2::Pinch(float largest)
{
    if (lastNumberTouchCount <= 1) ManualStart();
    float apart = Apart();
    if (apart == 0 || m_DistRef == 0) return;
    auto* camera = ScrollScript::Instance->cam.get();
    // Twice the finger distance halves the size: 16 with fingers going from 100 to 200 apart gives
    // 8.
    float size = m_ScaleRef / (apart / m_DistRef);
    m_ZoomReal = std::min(std::max(6.8f, size), 1.15f * largest);
    m_ZoomTarget = std::min(largest, std::max(Smallest, size));
    // Must run before ManualUpdate writes the new size. With the finger 4 above the middle and a
    // size going from 8 to 10, the view moves down by 1.
    float finger = camera->ScreenToWorld(Input::PointerPosition()).y, middle = camera->object().Position().y;
    camera->object().Move({0, -(finger - middle) * (m_ZoomReal - camera->size) / camera->size, 0});        // what lies under it stays there
}
DESCRIBE(LightAnimator, Component) { FIELDS(OnOff) }
DESCRIBE(StandsOnGround, Component) { FIELDS(m_Height) }
DESCRIBE(BoardPartValue, Component) {}
DESCRIBE(SpaceBG_StateZoom2, Component) {}
}
