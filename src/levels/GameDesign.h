#pragma once
#include "engine/drawing/Animator.h"
#include "foundation/touch/TouchManager.h"
#include "sandbox/accessories/AccessoireMozzles.h"

// Small things that give levels life and sound
namespace Veltrix::Duvorov::Core::GameDesign {
class DragonIdleAnim : public Component {                  // bobs up and down
    DESCRIBED(DragonIdleAnim)
public:
    float Amplitude = 0.1f, frequence = 4;
    void LateFrame() override;
};
class Ventilateur : public Furniture::Accessoire::AccessoireMozzles {          // a fan that a tap switches on and off
    DESCRIBED(Ventilateur)
public:
    Ref<Animator> anim;
    void Init() override;
};
class AccessoireEpee : public Furniture::Accessoire::AccessoireMozzles {       // swords ring when two creatures meet face to face
    DESCRIBED(AccessoireEpee)
public:
    void TriggerBegan(const Contact& c) override;
};
class YeahaTrigger : public Component {                    // cheers or groans when a rod is thrown up through it
    DESCRIBED(YeahaTrigger)
public:
    void TriggerBegan(const Contact& c) override;
    void TriggerEnded(const Contact& c) override;
private:
    std::vector<Ref<SceneObject>> inside;                  // a rod enters with each of its colliders
};
class Mood : public Component {                            // the weather
    DESCRIBED(Mood)
public:
    bool Pluie = false;                                    // it rains
    Ref<Animator> animator;
    void Created() override { animator = object().Get<Animator>(); }
    void Frame() override { if (animator) animator->SetBool("Pluie", Pluie); }
};
class HeadOrientation : public Component {                 // a head that turns to the creature touched last, while its mouth is busy
    DESCRIBED(HeadOrientation)
public:
    Ref<TouchableRetention> m_TchRt;
    Vector3 m_Target, v;
    float offset = 25, last = 0, min = 0, max = 0, smoothCoeff = 10;           // degrees, but the last
    Ref<Animator> m_Animator;
    void ComputeTarget();
    void ComputeOrientation();
    void Start() override { m_Animator = object().Above<Animator>(); }
    void LateFrame() override;
};
class WarpParticlecontroller : public Component {          // knows that something lies in its zone
    DESCRIBED(WarpParticlecontroller)
public:
    bool IsFull = false;
    void TriggerLasts(const Contact& c) override { IsFull |= c.object().Get<Touchable>() != nullptr; }
};
}
namespace Veltrix::Duvorov { using namespace Core::GameDesign; }
