/*
 * Runs a countdown and lays goods into slots when it ends. The generator's Frame works out the
 * seconds left, and below zero it calls Do on each slot and stops the clock; the slot's own Frame
 * then watches whether its goods still lie there. The two talk through isFull, which hides the
 * countdown, and AskReset, which a slot sets when its goods leave.
 */
#include "sandbox/buildings/BuildingGenerator.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/bodies/Physics.h"
#include "engine/content/Content.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/Renderer.h"
#include "foundation/scene/SceneObjectExtension.h"
#include "foundation/sound/SoundMgr.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Building {
inline namespace Generator {
// ---- the clock --------------------------------------------------------------------------------------------------
void BuildingGenerator::StartTime() { m_TimeStart = Now(); }
void BuildingGenerator::ResetTimer()
{
    m_TimeStart = Now();
    Log::Info("Reset time !");
}
void BuildingGenerator::OnTimerEnd()
{
    for (auto& slot : m_Slot) slot->Do();
    StopTimer();
}
void BuildingGenerator::OnTimerChange()
{
    ticked = !ticked;
    auto* tick = SoundMgr::PlaySound(ticked ? "Sound/tic" : "Sound/tac", WithZ(object().Position().XY(), -10), 1);
    if (tick) tick->range = 20;                            // one hears the near ones
}
void BuildingGenerator::ShowTime(bool on) const
{
    if (!m_TextMesh) return;
    m_TextMesh->text = on ? std::to_string(int(f)) : "";
    if (auto* face = m_TextMesh->object().Below<SpriteRenderer>(true)) face->SetOn(on);
}
void BuildingGenerator::Frame()
{
    // An emptied slot keeps AskReset until the others have set theirs, so with two slots, taking
    // one thing doesn't start the clock yet.
    if (std::ranges::all_of(m_Slot, [](auto& slot) { return slot->AskReset; })) {
        ResetTimer();
        for (auto& slot : m_Slot) {
            if (slot->m_Particle) Destroy(slot->m_Particle.get());
            slot->AskReset = false;
        }
    }
    float before = f;
    // With a duration of 3 and a start at 10, f is 1.5 at 11.5 and the sign shows 1. A stopped
    // clock gives the whole duration.
    f = m_TimeStart == -1 ? m_Duration : m_Duration - (Now() - m_TimeStart);
    if (std::ranges::any_of(m_Slot, [](auto& slot) { return slot->isFull; })) return ShowTime(false);
    if (f < 0) OnTimerEnd();
    if (int(f) != int(before)) OnTimerChange();
    ShowTime(true);
}

// ---- the goods --------------------------------------------------------------------------------------------------
SceneObject* BuildingGeneratorSlot::Sparkle(const char* effect) const
{
    auto* made = Copy(Content::Load<Template>(effect), object().Position() - Vector3{0, 0, 600}, {270, 0, 0});
    if (auto* particles = made->Below<Particles>()) particles->Play();
    return made;
}
void BuildingGeneratorSlot::Do()
{
    AskReset = false;
    // Set here and not left to Frame, so that the generator finds the slot full and hides the
    // countdown even if its own Frame comes first.
    isFull = true;
    auto goods = Goods(m_Output->m_Object);
    for (int i = 0; goods && i < m_Output->m_Quantity; ++i) {
        m_Slot = Copy(goods, WithZ(object().Position().XY(), 0));
        if (auto* body = m_Slot->Below<Body>()) body->gravity = false;
    }
    Firework();
    FireworkLoop();
    ComponentExtension::PlaySound(*this, "Sound/CaisseEnregistreuse");
}
void BuildingGeneratorSlot::Frame()
{
    // Goods count as there up to a distance of 1 in the plane. Once farther away they are
    // forgotten, so bringing them back doesn't fill the slot.
    isFull = m_Slot && (m_Slot->Position() - object().Position()).XY().Length() <= 1;
    if (!isFull) m_Slot = nullptr;
    // Only the change from full to empty asks; a slot still waiting for goods doesn't.
    if (lastIsFull && !isFull) AskReset = true;
    lastIsFull = isFull;
}
void BuildingGeneratorSlot::Disabled()
{
    if (m_Particle) Destroy(m_Particle.get());
    if (auto* body = m_Slot ? m_Slot->Below<Body>() : nullptr) body->gravity = true;
}
DESCRIBE(BuildingGeneratorSlot, BuildingBase) { FIELDS(m_Output) }
DESCRIBE(BuildingGenerator, Component) { FIELDS(m_Duration, m_TextMesh, m_Slot) }
}
}
