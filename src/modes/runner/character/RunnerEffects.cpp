/*
 * Shows what the runner is doing without steering it: cubes and numbers that fade and remove
 * themselves, threads while it is held, streaks of speed, and a pulse. The components look at the
 * runner or the clock in their own Frame, so the runner needn't report changes to them. Only the
 * streaks also listen to the camera, since its size moves the right edge of the view.
 */
#include "modes/runner/character/RunnerEffects.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Sequences.h"
#include "hub/list/BT_ShowPicture.h"
#include "modes/runner/character/NewPerso.h"
#include "modes/runner/ScRunner.h"
#include <limits>

namespace Veltrix::Duvorov::Core::Runner {
// Stands for a start that has not happened. Now() minus it is far below 0, so the tests in
// IsInCombo fail without a special case.
static constexpr float NotNow = std::numeric_limits<float>::max();

// ---- the tower ------------------------------------------------------------------------------------------------
void FakeOneAnimJump::Created() { m_StartTime = Now(); }
void FakeOneAnimJump::Frame()
{
    float t = (Now() - m_StartTime) / m_Duration;
    if (t >= 1) Destroy(&object());
    object().Get<Renderer>()->OwnMaterial().tint = m_Color.WithAlpha(Clamp01(0.5f - 0.5f * t));
}
void SpriteSelecter::SetValue(int value, bool isHead)
{
    StartTime = Now();
    if (!isHead) {
        m_TMesh->SetOn(true);
        m_TMesh->text = "+" + std::to_string(value);
        return;
    }
    m_Target->SetOn(true);
    // Value 3 takes m_LHead[2]; a number with no picture in the list leaves the present picture as
    // it is.
    if (value >= 1 && value <= int(m_LHead.size())) m_Target->picture = m_LHead[size_t(value) - 1];
}
void SpriteSelecter::Frame()
{
    float t = (Now() - StartTime) / Duration;
    if (t > 1) return Destroy(&object());
    m_TMesh->colour = m_Target->colour = Colour{1, 1, 1, 1 - t};
}

// ---- held down, held up ---------------------------------------------------------------------------------------------
void ParticleLock::Created()
{
    auto& threads = *object().Get<Particles>();
    // The rate the particles came with is kept for Frame to give back, and nothing flies until
    // then.
    ERate = std::exchange(threads.rate, 0.0f);
}
void ParticleLock::Frame()
{
    auto* perso = NewPerso::Instance.get();
    object().Get<Particles>()->rate = perso && IsLocked(*perso) ? ERate : 0;
}
bool ParticleCeil::IsLocked(const NewPerso& perso) const { return perso.isCeilLocked; }
bool ParticleFloor::IsLocked(const NewPerso& perso) const { return perso.isFloorLocked; }

// ---- speed ------------------------------------------------------------------------------------------------------------
RN_ParticlesCam::RN_ParticlesCam() : m_lastStartAcceleration(NotNow), m_lastStartDecceleration(NotNow) {}
void RN_ParticlesCam::Created()
{
    auto* camera = Camera::Main();
    m_camFollow = camera ? camera->object().Get<CamFollow>() : nullptr;
    if (m_camFollow) sizeChanges = m_camFollow->OrthographicSizeChanged.Add(this, [this] { HandleCameraSetOrthoSize(); });
}
void RN_ParticlesCam::HandleCameraSetOrthoSize() { AlignParticlesToRightEdgeOfScreen(); }        // each time: levels differ in height
void RN_ParticlesCam::AlignParticlesToRightEdgeOfScreen()
{
    // A little past the right edge, which is at 1, so the streaks begin out of sight.
    float x = Camera::Main()->ViewToWorld({1.04f, 0, 0}).x;
    for (auto& streaks : {m_ParticleVitesseFront, m_ParticleVitesseBack}) {
        auto at = streaks->object().Position();
        streaks->object().SetPosition({x, at.y, at.z});
    }
}
bool RN_ParticlesCam::IsInCombo() const
{
    float since = Now() - m_lastStartDecceleration;
    // True once speeding up has lasted more than 0.5 s, and for 0.7 s after slowing down began.
    return Now() - m_lastStartAcceleration > 0.5f || (since > 0 && since < 0.7f);
}
void RN_ParticlesCam::Frame()
{
    bool runs = !m_Perso || (m_Perso->object().IsActiveInTree() && !m_Perso->m_Pause && !m_Perso->m_IntroAnimIsPlaying), isNear = Camera::Main()->size < 10;
    m_ParticleVitesseBack->emits = isNear && runs;
    m_ParticleVitesseFront->emits = isNear && runs && IsInCombo();
    if (!m_Perso) return;
    auto begin = [](float& now, float& other) {
        // Keeps the first moment, so later frames at the same pace don't start the time again.
        // Clearing the other leaves just one of the two running.
        if (now == NotNow) now = Now();
        other = NotNow;
    };
    // LookAhead sets 2.5 or 8 for a star or the flag and 1.2 otherwise; 1.5 tells them apart.
    if (m_Perso->m_ForwardSpeedCoeff > 1.5f) begin(m_lastStartAcceleration, m_lastStartDecceleration);
    else if (m_Perso->m_ForwardSpeedCoeff < 1.5f) begin(m_lastStartDecceleration, m_lastStartAcceleration);
}

// ---- pulse ----------------------------------------------------------------------------------------------------------------
Action AutoBounce::ScaleMe(SceneObject& what, Vector3 from, Vector3 to, float seconds, InterpolateFct::Equations up, InterpolateFct::Equations back)
{
    // The object may be gone before the tween ends, so the Ref is tested at each call.
    auto scale = [o = Ref<SceneObject>(&what)](Vector3 s) { if (o) o->SetLocalScale(s); };
    return InOrder({Tween(up, from, to, seconds, scale), Tween(back, to, from, seconds, scale)});
}
void AutoBounce::Frame()
{
    auto& shown = BT_ShowPicture::Instance;
    if ((shown && shown->IsZoomed) || Now() <= LastPopTime + DeltaPop) return;
    LastPopTime = Now();
    using enum InterpolateFct::Equations;
    // Half a second up to 1.75 times the size and half a second back. Starting from oriScale, not
    // from the present scale, keeps pulses from adding up.
    m_LAction.push_back(ScaleMe(object(), oriScale, oriScale * 1.75f, 0.5f, QuadEaseIn, QuadEaseOut));
    if (auto* actions = NumSceneDirectoryServices::Actions()) actions->Add(m_LAction.back());
}

DESCRIBE(FakeOneAnimJump, Component) { FIELDS(m_Duration, m_Color) }
DESCRIBE(SpriteSelecter, Component) { FIELDS(m_LHead, m_Target, m_TMesh, Duration) }
DESCRIBE(ParticleLock, Component) {}
DESCRIBE(ParticleCeil, ParticleLock) {}
DESCRIBE(ParticleFloor, ParticleLock) {}
DESCRIBE(ParticuleFloor, ParticleFloor) {}
DESCRIBE(RN_ParticlesCam, Component) { FIELDS(m_Perso, m_ParticleVitesseFront, m_ParticleVitesseBack) }
DESCRIBE(AutoBounce, Component) { FIELDS(DeltaPop) }
}
