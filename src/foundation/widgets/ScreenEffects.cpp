/*
 * Timed and camera-driven effects that work out their current look in Frame from a remembered
 * start. For the fade, the vanishing object and the flip book a start time of -1 means idle, and
 * starting one just records the time, so the drawing follows on a later Frame. The parallax layer
 * measures from positions taken in Start instead. Recolouring and screenshots happen when called.
 */
#include "foundation/widgets/ScreenEffects.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Text.h"
#include <algorithm>

namespace Veltrix::Duvorov {
RESETS(Fade::Instance)

// ---- between scenes --------------------------------------------------------------------------------------
void Fade::Start()
{
    if (auto* sheet = object().Get<Renderer>()) sheet->SetOn(true);
    Instance = this;
    StartIn();
}
void Fade::StartIn()
{
    m_StartTime = Now();
    m_FadeType = FadeType::In;
}
void Fade::StartOut(Func callback)
{
    m_StartTime = Now();
    m_FadeType = FadeType::Out;
    m_Callback = std::move(callback);
}
void Fade::Frame()
{
    if (m_StartTime == -1) return;
    // The alpha runs between 0 and 0.5 and is done at half the duration; the rest holds the end
    // value. With a duration of 2, half a second after StartOut gives a = 0.25 and alpha 0.25, and
    // from one second on 0.5.
    float a = (Now() - m_StartTime) / m_Duration, alpha = std::clamp(a, 0.0f, 0.5f);
    if (m_FadeType == FadeType::In) {
        alpha = 0.5f - alpha;
        if (a >= 1) m_StartTime = -1;
    } else if (a >= 1 && m_Callback) {
        // Idle first and the callback emptied before it runs, so that a callback can start the
        // next fade without having it undone here.
        m_StartTime = -1;
        std::exchange(m_Callback, nullptr)();
    }
    if (auto* sheet = object().Get<Renderer>()) sheet->OwnMaterial().tint = {0.5f, 0.5f, 0.5f, alpha};
}

// ---- single things -------------------------------------------------------------------------------------------
void FadeOutAlpha::Go() { if (started == -1) started = Now(); }
void FadeOutAlpha::Frame()
{
    if (started == -1) return;
    float t = (Now() - started) / m_Duration;
    if (t >= 1) Destroy(&object());
    // A sprite turns white while it fades; a text keeps its own colour and loses only alpha.
    if (auto* sprite = object().Get<SpriteRenderer>()) sprite->colour = {1, 1, 1, std::max(0.0f, 1 - t)};
    if (auto* text = object().Get<TextLabel>()) text->colour.a = std::max(0.0f, 1 - t);
}
void AnimationScript::Play() { StartTime = Now(); }
void AnimationScript::Frame()
{
    if (StartTime == -1 || LTexture.empty()) return;
    float elapsed = Now() - StartTime, total = DeltaTime * float(LTexture.size());
    if (elapsed >= total && !isLooping) return;
    // Four pictures at 0.5 make a total of 2, so 2.6 elapsed leaves 0.6 and picks index 1. The min
    // guards against rounding up to the size.
    auto& picture = LTexture[std::min(size_t(std::fmod(elapsed, total) / DeltaTime), LTexture.size() - 1)];
    auto* drawn = object().Get<Renderer>();
    if (auto* sprite = dynamic_cast<SpriteRenderer*>(drawn)) sprite->picture = picture;
    else if (drawn) drawn->OwnMaterial().picture = picture;
}
void ShaderColorUpdater::Start() { for (auto& target : m_TargetToChange) if (target) target->OwnMaterial(); }
void ShaderColorUpdater::OnManualUpdate()
{
    // The target keeps its own alpha; materials with another shading are left alone.
    for (auto& target : m_TargetToChange) if (target && target->OwnMaterial().shading == Shading::sprite) target->OwnMaterial().colour = m_Color.WithAlpha(target->OwnMaterial().colour.a);
}

// ---- cameras ----------------------------------------------------------------------------------------------------
void ParalaxScript::Start()
{
    m_OriPos = object().Position();
    if (auto* camera = Camera::Main()) m_OriCamPos = camera->object().Position();
    if (!m_ComputeDepthAndZ) return;
    float y = m_OriPos.y;
    // Height decides depth: y = 1.3 gives z = 4 and a coefficient of 0.5.
    m_OriPos.z = (y - 0.5f) * 5;
    m_DepthCoeff = (y + 5.7f) / 7 * 0.75f - 0.25f;
}
void ParalaxScript::Frame()
{
    auto* camera = Camera::Main();
    // Just x follows the camera: at 0.5, a camera that moved 4 shifts the layer by 2.
    if (camera) object().SetPosition({m_OriPos.x + (camera->object().Position().x - m_OriCamPos.x) * m_DepthCoeff, m_OriPos.y, m_OriPos.z});
}
void FrontCam::LateFrame()
{
    auto* own = object().Get<Camera>();
    if (own && m_CamToCopy) own->size = m_CamToCopy->size;
}
std::shared_ptr<Picture> CamScreenShooter::TakeScreenShot()
{
    // The width follows the screen's shape: 1920 by 1080 gives 910 by 512. Without a camera the
    // result is null.
    m_Txt = m_Cam ? m_Cam->DrawNow(int(float(Screen::Width()) / float(Screen::Height()) * 512), 512) : nullptr;
    return m_Txt;
}
DESCRIBE(Fade, Component) { FIELDS(m_Duration) }
DESCRIBE(FadeOutAlpha, Component) { FIELDS(m_Duration) METHOD(Go) }
DESCRIBE(AnimationScript, Component) { FIELDS(LTexture, DeltaTime, isLooping, AutoPlay) }
DESCRIBE(ShaderColorUpdater, Component) { FIELDS(m_Color, m_TargetToChange) }
DESCRIBE(ParalaxScript, Component) { FIELDS(m_DepthCoeff, m_ComputeDepthAndZ) }
DESCRIBE(FrontCam, Component) { FIELDS(m_CamToCopy) }
DESCRIBE(CamScreenShooter, Component) { FIELDS(m_Cam) }
}
