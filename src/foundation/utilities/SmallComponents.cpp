/*
 * Small behaviours that act on their own object or on one linked to it, either once at the start
 * or again in each frame. A link that is not set makes them do nothing.
 */
#include "foundation/utilities/SmallComponents.h"
#include "engine/device/Input.h"

namespace Veltrix::Duvorov {
void AutoDisable::Start() { if (m_ToDisable) m_ToDisable->SetActive(false); }
void DisableParent::PointerUp()
{
    auto* dialog = object().Parent();
    if (!dialog) return;
    // The sheet is a sibling of the dialog, so it is looked up one level higher. A dialog without
    // a parent closes alone.
    if (auto* sheet = dialog->Parent() ? dialog->Parent()->Child("Cache Sombre") : nullptr) sheet->SetActive(false);
    dialog->SetActive(false);
}
void DisableParent::Frame() { if (Input::KeyWentDown(Key::Escape)) PointerUp(); }
void PositionCopy::Frame() { if (m_GO) object().SetPosition(m_GO->Position() + offset); }
void GetColorFromSpriteRenderer::Frame() { if (auto* own = sRenderer ? object().Get<Renderer>() : nullptr) own->OwnMaterial().colour = sRenderer->colour; }
// Applied once: a scale of 2 by 3 turns a rate of 10 into 60. Later scaling has no effect.
void ParticleEmissionScale::Start() { if (m_PSystem) m_PSystem->rate *= object().Scale().x * object().Scale().y; }
void PermaLevel::Start()
{
    object().SetName("PermaLevel");
    KeepAcrossScenes(object().Root());
}
DESCRIBE(AutoDisable, Component) { FIELDS(m_ToDisable) }
DESCRIBE(DisableParent, Component) {}
DESCRIBE(PositionCopy, Component) { FIELDS(m_GO, offset) }
DESCRIBE(GetColorFromSpriteRenderer, Component) { FIELDS(sRenderer) }
DESCRIBE(ParticleEmissionScale, Component) { FIELDS(m_PSystem) }
DESCRIBE(PermaLevel, Component) {}
}
