/*
 * Runs two scene effects that both wait for an animator to reach a named state before going on.
 * FlecheAnim picks its target arrow in Start, lets its appearing animation play, then flies there
 * by a tween and opens one more screen on arrival. Shaker takes another object as its child,
 * triggers the shake and gives the object up once the animator is back at rest.
 */
#include "modes/preschool/effects/SceneEffects.h"
#include "creatures/designs/DesignFactories.h"
#include "engine/base/Log.h"
#include "engine/drawing/Renderer.h"
#include "foundation/actions/Sequences.h"
#include "modes/preschool/view/BT_ArrowCamera.h"

namespace Veltrix::Duvorov::Core::PreSchool {
using Menus::Interface::BT_ArrowCamera;

// ---- one more screen -------------------------------------------------------------------------------------------------
void FlecheAnim::Configure(const std::shared_ptr<IConfig>& config)
{
    auto record = std::dynamic_pointer_cast<FlecheAnimConfig>(config);
    if (!record) return;
    object().SetPosition(record->Position);
    m_IsRight = record->IsRight;
}
std::shared_ptr<IConfig> FlecheAnim::GetConfig() const
{
    auto record = std::make_shared<FlecheAnimConfig>();
    record->Position = object().Position();
    record->IsRight = m_IsRight;
    return record;
}
void FlecheAnim::Start()
{
    if (m_IsRight) object().SetLocalScale({-1, 1, 1});
    m_ActMgr.Start();
    // Of several arrows on the same side the last one found is taken. With none there is nowhere
    // to fly, and the object destroys itself below.
    for (auto* arrow : FindAll<BT_ArrowCamera>()) if (arrow->m_IsRightArrow == m_IsRight) m_ArrowToGo = &arrow->object();
    m_ActionComputed = false;
    if (m_ArrowToGo) return;
    Log::Info("Arrow not found");
    Destroy(&object());
}
void FlecheAnim::Frame()
{
    m_ActMgr.Update();
    // m_ActionComputed lets the flight be added once, although the idle state may last for many
    // frames.
    if (m_ActionComputed || !m_ArrowToGo || !m_Anim || !m_Anim->IsIn("FlecheIdle")) return;
    m_Anim->SetOn(false);
    ComputeActionToGo();
}
void FlecheAnim::ComputeActionToGo()
{
    m_ActionComputed = true;
    auto from = m_Fleche->Position(), to = m_ArrowToGo->Position();
    // The flight keeps its own depth, so the arrow moves across the view and not towards or away
    // from it.
    to.z = from.z;
    m_ActMgr.Add(InOrder({
        Tween(InterpolateFct::Equations::QuadEaseOut, from, to, 0.75f, [this](Vector3 at) { if (m_Fleche) m_Fleche->SetPosition(at); }),
        Then([this] {
            BT_ArrowCamera::OpenOneScreen(m_IsRight);
            // The target is looked up again through its reference, as it may have gone during the
            // 0.75 seconds of flight.
            if (auto* drawn = m_ArrowToGo ? m_ArrowToGo->Below<Renderer>() : nullptr) drawn->SetOn(true);
            Destroy(&object());
        })}));
}
DESCRIBE(FlecheAnimConfig, IConfig) { FIELDS(PrefabName, RootObject, Position, IsRight) }
DESCRIBE(FlecheAnim, Component, IConfigurable) { FIELDS(m_Anim, m_Fleche, m_IsRight) }
static const FactoryRDesign::Entry arrows(10, [](FactoryRDesign& registry, const Instantiator&) { registry.RegisterFactory<FlecheAnimConfig>(std::make_shared<FactoryPrefab>()); });

// ---- shaking -----------------------------------------------------------------------------------------------------------
void Shaker::Skake(SceneObject& o)
{
    m_ShakedObject = &o;
    o.SetParent(&object());
    if (m_Animator) m_Animator->Trigger("Shake");
}
void Shaker::Frame()
{
    if (!m_Animator) return;
    // Shake1 must have been seen before Idle counts as the end. Just after the trigger the
    // animator can still be in Idle, and the object would be released before it shook.
    if (m_Animator->IsIn("Shake1")) m_IsShaking = true;
    else if (m_IsShaking && m_Animator->IsIn("Idle")) Reset();
}
void Shaker::Reset()
{
    m_IsShaking = false;
    // The object goes to the shaker's own parent, whatever it hung on before Skake.
    if (m_ShakedObject) m_ShakedObject->SetParent(object().Parent());
    m_ShakedObject = nullptr;
}
DESCRIBE(Shaker, Component) { FIELDS(m_Animator) }
}
