/*
 * Runs the bomb, the trampoline's sound and two bins. The bomb plays one series of actions that
 * Created builds and Frame drives: the beats, the burst, a short wait, then the active scene is
 * loaded again. A click destroys the object, and the series ends with it. The bins act by
 * themselves on what enters their trigger.
 */
#include "sandbox/devices/Bombe.h"
#include "creatures/items/BT_Generic_Item.h"
#include "engine/base/Random.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Scenes.h"
#include "foundation/actions/Tweens.h"
#include "foundation/sound/SoundMgr.h"
#include "sandbox/devices/HandOver.h"
#include "sandbox/props/MovableProps.h"

namespace Veltrix::Duvorov::Core::Furniture {
void Bombe::Created()
{
    m_MecheSound = SoundMgr::PlaySoundOnCam("Sound/mecheBomb", 0.3f, true);
    m_ActMgr = std::make_unique<ActionMgr>();
    m_ActMgr->Start();
    if (m_DgbItm) m_DgbItm->m_ClickedUp += [this] { ::Destroy(&object()); };
    auto life = std::make_shared<ActionSerie>();
    // With m_Timer = 10, t is 2.5, 1.67, 1.25 and so on down to 0.5, while the size reached grows
    // from 1.2 to 2.8. The beats with k = 8 and 9 do not shrink back, so the burst comes after
    // about 9 seconds.
    for (int k = 1; k <= 9; ++k) life->AddAction(GetActionBatement(m_Timer / float(2 * (k + 1)), 1 + 0.2f * float(k), k + 2 < 10));
    life->AddAction(ActionDelegate::AtStart([this] { BOOOOOM(); }));
    life->AddAction(std::make_shared<ActionWait>(0.6f));
    life->AddAction(ActionDelegate::AtStart([] { LoadScene(Scenes::Active()->name); }));
    m_ActMgr->Add(life);
}
void Bombe::Frame() { m_ActMgr->Update(); }
Action Bombe::GetActionBatement(float t, float f, bool back)
{
    auto beat = std::make_shared<ActionSerie>();
    auto size = [this](float s) { object().SetLocalScale({s, s, 1}); };
    beat->AddAction(Tween(InterpolateFct::Equations::BounceEaseOut, 1.0f, f, 0.4f * t, size));
    if (back) beat->AddAction(Tween(InterpolateFct::Equations::BounceEaseOut, f, 1.0f, 0.6f * t, size));
    return beat;
}
void Bombe::BOOOOOM()
{
    SoundMgr::PlaySoundOnCam("Sound/explosionSourde", 1);
    if (m_ParticlesBase) for (auto place : {Vector3{-3, 5, 0}, {-3, -5, 0}, {3, -5, 0}, {3, 5, 0}}) Copy(m_ParticlesBase, object().Position() + place);
    if (auto* drawn = m_Render ? m_Render->Get<Renderer>() : nullptr) drawn->SetOn(false);
    // This ends the fuse sound and not the object, which has to live on: its Frame still drives
    // the wait and the reload.
    Destroy();
}
void Bombe::Destroy()
{
    if (m_MecheSound) ::Destroy(&m_MecheSound->object());
    // Cleared so that a second call, from Destroyed after a burst, finds nothing to do.
    m_MecheSound = nullptr;
}

void Trampoline::HitBegan(const Contact& c) { if (c.relative.Length() > 2) SoundMgr::PlaySound("Sound/boing29", object(), 1); }

void Trash::TriggerBegan(const Contact& c)
{
    auto* item = c.object().Get<BT_Generic_Item>();
    if (!item || HandOver::IsMerging(*item)) return;
    // A blob goes alone; another creature takes its whole chain along.
    if (item->m_NumType == NumType::BLOB) item->Destroy(false); else item->DestroyAllChain();
    if (m_Particles) Copy(m_Particles, object().Position());
    SoundMgr::PlaySound(Random::Shared().Float(0, 1) > 0.5f ? "Sound/guitar16" : "Sound/guitar13", object(), 0.3f);
}
void TrashItem::TriggerBegan(const Contact& c)
{
    auto* item = c.object().Get<MovableItem>();
    // What gets destroyed is the object of m_MvPps, not the item that touched, so an item without
    // one is left alone.
    if (!item || !item->m_MvPps) return;
    if (m_Particles) Copy(m_Particles, object().Position());
    ::Destroy(&item->m_MvPps->object());
}
DESCRIBE(Bombe, Props) { FIELDS(m_Timer, m_DgbItm, m_ParticlesBase) }
DESCRIBE(Trampoline, Component) {}
DESCRIBE(Trash, Component) { FIELDS(m_Particles) }
DESCRIBE(TrashItem, Component) { FIELDS(m_Particles) }
}
