#pragma once
#include "creatures/effects/ItemEffects.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/Text.h"
#include "sandbox/receptors/ReceptorBase.h"

namespace Veltrix::Duvorov::Core::Furniture::Receptor {
class ReceptorBallCatcher;

// A nest that catches a ball and holds it
class ReceptorBallScript : public ReceptorBase {
    DESCRIBED(ReceptorBallScript)
public:
    Ref<ReceptorBallCatcher> m_BallCatcher;
    Ref<SceneObject> m_StickPoint;                         // where the caught ball is held
    Ref<Ball_fire_controller> m_FireController;            // the flames that a wanted flame ball has
    Ref<Particles> m_FireworkLoop, m_Firework;
    Ref<TextLabel> m_Text;

    void CatchBall(BT_Ball_Item& ball);
    void ComputeConfiguration() override;
    void SetChecker(bool valid) override;
    bool NumFitWithReceptor(const BT_Generic_Item* item) const override;
    void Reset() override;
    void Frame() override;
    void TriggerLasts(const Contact& c) override;
    void TriggerEnded(const Contact& c) override;
private:
    bool Expects(BT_Ball_Item& ball) const;
    bool LeavesToAnother(BT_Ball_Item& ball) const;
    void Stick();
    void Sway();
    Vector3 hangsAt;
    float swungAt = -1;
};

// The mouth of a nest: closed while a ball is in it
class ReceptorBallCatcher : public Component {
    DESCRIBED(ReceptorBallCatcher)
public:
    Ref<ReceptorBallScript> m_ReceptorBall;
    float m_TimeStart = 0, m_Delay = 0;
    bool m_Value = true, m_ComputeValue = false;           // the wanted state; it is still to come
    bool IsEnable() const { return m_Value; }
    void EnableCollider(bool enabled, float delay);
    void ComputeColliderState();
    void Frame() override { ComputeColliderState(); }
    void TriggerLasts(const Contact& c) override;
};
}
