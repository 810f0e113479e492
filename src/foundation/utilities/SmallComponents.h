#pragma once
#include "engine/drawing/Particles.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/SceneObject.h"

// Tiny helpers that a scene's designer puts on an object
namespace Veltrix::Duvorov {
class AutoDisable : public Component { DESCRIBED(AutoDisable) public: Ref<SceneObject> m_ToDisable; void Start() override; };
// Closes the dialog that it belongs to, and the dark sheet behind it
class DisableParent : public Component { DESCRIBED(DisableParent) public: void PointerUp() override; void Frame() override; };
class PositionCopy : public Component { DESCRIBED(PositionCopy) public: Ref<SceneObject> m_GO; Vector3 offset; void Frame() override; };
class GetColorFromSpriteRenderer : public Component { DESCRIBED(GetColorFromSpriteRenderer) public: Ref<SpriteRenderer> sRenderer; void Frame() override; };
class ParticleEmissionScale : public Component { DESCRIBED(ParticleEmissionScale) public: Ref<Particles> m_PSystem; void Start() override; };
class PermaLevel : public Component { DESCRIBED(PermaLevel) public: void Start() override; };
}
