/*
 * Watches the rods that fingers hold over its zone, and swallows those that are let go there. Each
 * frame builds m_Over anew and compares it with the previous list, which is how a release is
 * noticed. Particles and sound run as long as the new list has entries. On the goose board, what
 * is swallowed is also taken off the total of the parent pipe.
 */
#include "sandbox/toolbox/BT_ToolBox_Destructor.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "foundation/sound/SoundMgr.h"
#include "foundation/touch/TouchManager.h"
#include "sandbox/devices/HandOver.h"
#include "sandbox/toolbox/BT_Toolbox_Warp.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
BT_Toolbox_Warp* BT_ToolBox_Destructor::Pipe() const { return object().Parent() ? object().Parent()->Get<BT_Toolbox_Warp>() : nullptr; }
// Without the board there is nothing to take off, as the pipe then recounts the scene itself.
void BT_ToolBox_Destructor::RemoveValue(int value) { if (auto* pipe = IGooseBoard::Instance ? Pipe() : nullptr) pipe->TotalValue -= value; }
void BT_ToolBox_Destructor::Start()
{
    Instance = this;
    auto prefab = Content::Load<Template>("Prefab/TuyauV2/AspirationFxGros");
    if (!prefab) return;
    // Hangs below this object and stays inactive until StartFx.
    m_ParticleAspirationStrong = Copy(prefab, object().Position() - Vector3{0, 1.7f, 0}, {90, 0, 0}, &object());
    m_ParticleAspirationStrong->SetActive(false);
}

// Sucks while any held rod is over it. A finger that was lifted has no place any more: what counts is where it was last.
void BT_ToolBox_Destructor::Frame()
{
    auto wereOver = std::exchange(m_Over, {});
    for (auto& touchable : TouchManager::m_LTouchable) {
        auto* rod = dynamic_cast<BT_TetriBlock_Item*>(touchable.get());
        if (rod && !rod->m_IsTaken && rod->IsHold() && IsOver(*rod)) m_Over.push_back(Tch = rod);
    }
    // A rod that was moved away but is still held is spared, as is one that is merging.
    for (auto& let : wereOver) if (auto* rod = static_cast<BT_TetriBlock_Item*>(let.get()); rod && !HandOver::IsMerging(*rod) && !rod->IsHold()) {
        // For two seconds after the pipe made something nothing is swallowed. A rod let go in that
        // time isn't tried again, since it has left m_Over.
        if (auto* pipe = Pipe(); pipe && Now() > pipe->LastClickTime + 2) Swallow(*rod);
    }
    if (m_Over.empty()) EndFx(); else StartFx();
}
bool BT_ToolBox_Destructor::IsOver(const Touchable& held) const
{
    auto *camera = Camera::Main();
    auto *zone = object().Get<Collider>();
    if (!camera || !zone) return false;
    auto finger = held.GetMyTouchPosition();
    auto at = camera->ScreenToWorld({finger.x, finger.y, 1});
    auto bounds = zone->WorldBounds();
    // Taking the zone's own depth reduces the test to x and y.
    return bounds.Contains({at.x, at.y, bounds.Centre().z});
}
void BT_ToolBox_Destructor::Swallow(BT_TetriBlock_Item& rod)
{
    // The value has to be read before the chain is destroyed.
    RemoveValue(rod.GetFullValue());
    rod.DestroyAllChain();
}
void BT_ToolBox_Destructor::StartFx()
{
    if (!m_SwallowSnd) m_SwallowSnd = SoundMgr::PlaySoundOnCam("Sound/swallow", 0.6f, true);
    if (m_ParticleAspirationStrong) m_ParticleAspirationStrong->SetActive(true);
}
void BT_ToolBox_Destructor::EndFx()
{
    if (m_ParticleAspirationStrong) m_ParticleAspirationStrong->SetActive(false);
    // EndFx runs in every frame with nothing over the zone, so it must bear being repeated.
    if (m_SwallowSnd) Destroy(&m_SwallowSnd->object());
    m_SwallowSnd = nullptr;
}
DESCRIBE(BT_ToolBox_Destructor, Component) {}
}
