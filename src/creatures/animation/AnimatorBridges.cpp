/*
 * Hands fields over to the animator found in Start, each frame, rounding numbers to whole ones.
 */
#include "creatures/animation/AnimatorBridges.h"
#include "engine/objects/SceneObject.h"
#include "engine/content/Types.h"

namespace Veltrix::Duvorov {
void AnimatorBridge::Start() { animator = object().Get<Animator>(); }
void ModifBoolAnimator::Frame() { if (animator) animator->SetBool(nom, jaimtrotonbool); }
void ModifParamAnimator::Frame() { if (animator) animator->SetInt(nom, Round(param)); }
// The flag is cleared first, even without an animator, so a request is not kept for later.
void ModifTriggerAnimator::Frame() { if (std::exchange(trig, false) && animator) animator->Trigger(nom); }
// Writes to a fixed parameter, whatever nom says.
void DirectionOeil::Frame() { if (animator) animator->SetInt("Direction", Round(ddd)); }
DESCRIBE(ModifBoolAnimator, Component) { FIELDS(nom, jaimtrotonbool) }
DESCRIBE(ModifParamAnimator, Component) { FIELDS(nom, param) }
DESCRIBE(ModifTriggerAnimator, Component) { FIELDS(nom, trig) }
DESCRIBE(DirectionOeil, Component) { FIELDS(ddd) }
}
