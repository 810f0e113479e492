#pragma once
#include "engine/base/Events.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/Text.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/actions/InterpolateFct.h"

// They only show what the runner does
namespace Veltrix::Duvorov::Core::Runner {
class NewPerso;
class CamFollow;

// A cube of the tower that lifts the runner; it fades
class FakeOneAnimJump : public Component {
    DESCRIBED(FakeOneAnimJump)
public:
    float m_StartTime = -1, m_Duration = 0.4f;
    Colour m_Color;                                        // of the number that is held
    void Created() override;
    void Frame() override;
};
// The number beside the tower, as a face or as digits
class SpriteSelecter : public Component {
    DESCRIBED(SpriteSelecter)
public:
    std::vector<std::shared_ptr<Picture>> m_LHead;         // of 1, 2, 3 ...
    Ref<SpriteRenderer> m_Target;
    Ref<TextLabel> m_TMesh;
    float StartTime = -1, Duration = 1;
    void SetValue(int value, bool isHead);
    void Frame() override;
};
// Threads fly while something keeps the runner from the height it wants
class ParticleLock : public Component {
public:
    float ERate = 0;
    void Created() override;
    void Frame() override;
protected:
    virtual bool IsLocked(const NewPerso& perso) const = 0;
};
class ParticleCeil : public ParticleLock { DESCRIBED(ParticleCeil) bool IsLocked(const NewPerso& perso) const override; };
class ParticleFloor : public ParticleLock { DESCRIBED(ParticleFloor) bool IsLocked(const NewPerso& perso) const override; };
class ParticuleFloor : public ParticleFloor { DESCRIBED(ParticuleFloor) };             // under its other name in scene files

// Streaks of speed at the right edge of the view
class RN_ParticlesCam : public Component {
    DESCRIBED(RN_ParticlesCam)
public:
    Ref<NewPerso> m_Perso;
    Ref<Particles> m_ParticleVitesseFront, m_ParticleVitesseBack;
    float m_lastStartAcceleration, m_lastStartDecceleration;
    Ref<CamFollow> m_camFollow;
    RN_ParticlesCam();
    void HandleCameraSetOrthoSize();
    void AlignParticlesToRightEdgeOfScreen();
    bool IsInCombo() const;
    void Created() override;
    void Frame() override;
private:
    Slot sizeChanges;
};
// Pulses until the child notices
class AutoBounce : public Component {
    DESCRIBED(AutoBounce)
public:
    Vector3 oriScale;
    float LastPopTime = 0, DeltaPop = 1;
    std::vector<Action> m_LAction;
    static Action ScaleMe(SceneObject& what, Vector3 from, Vector3 to, float seconds, InterpolateFct::Equations up, InterpolateFct::Equations back);
    void Created() override { oriScale = object().LocalScale(); }
    void Frame() override;
};
}
