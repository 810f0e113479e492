#pragma once
#include "engine/drawing/Animator.h"

namespace Veltrix::Duvorov {
// Each copies its own field into a parameter of the animator beside it, every frame
class AnimatorBridge : public Component {
public:
    Ref<Animator> animator;
    std::string nom = "monParametre";
    void Start() override;
};
class ModifBoolAnimator : public AnimatorBridge { DESCRIBED(ModifBoolAnimator) public: bool jaimtrotonbool = false; void Frame() override; };
class ModifParamAnimator : public AnimatorBridge { DESCRIBED(ModifParamAnimator) public: float param = 0; void Frame() override; };
class ModifTriggerAnimator : public AnimatorBridge { DESCRIBED(ModifTriggerAnimator) public: bool trig = false; void Frame() override; };
class DirectionOeil : public AnimatorBridge { DESCRIBED(DirectionOeil) public: float ddd = 0; void Frame() override; };
}
