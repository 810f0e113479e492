/*
 * Swallows what is let go inside a trigger zone and answers some numbers with a gift. A held
 * touchable that enters becomes the current one and opens the whirl; released inside, it is eaten,
 * and carried out again, it just closes the whirl. An eaten number leaves its record in
 * m_LRequestConfig and starts the large number display. When that display has finished, Frame
 * looks the record up in the reward book and lets a gift box fall.
 */
#include "modes/preschool/effects/VortexTool.h"
#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Tweens.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/puzzle/ValueDisplayer.h"
#include "modes/preschool/dragon/Feeding.h"
#include "modes/preschool/rewards/BoxCadeau.h"
#include "modes/preschool/tutor/PreSchoolDirectoryServices.h"
#include "sandbox/devices/HandOver.h"

namespace Veltrix::Duvorov::Core::PreSchool {
void VortexTool::Start()
{
    m_PSDS = FindFirst<PreSchoolDirectoryServices>();
    m_ActMgr.Start();
}
void VortexTool::Frame()
{
    m_ActMgr.Update();
    if (!m_CurrentAnim || !m_CurrentAnim->AnimIsFinished()) return;
    CreateBox();
    Destroy(&m_CurrentAnim->object());
    m_CurrentAnim = nullptr;
    m_LRequestConfig.clear();
}

// ---- what comes near ---------------------------------------------------------------------------------------------------
static Touchable* FedBy(const Contact& c) { return CountsAsFed(c) ? c.object().Get<Touchable>() : nullptr; }
// Something that drifts in without being held is refused and leaves m_CurrentTouchable as it was.
bool VortexTool::ComputeTouchableTest(Touchable& touchable)
{
    if (IsHeld(touchable)) m_CurrentTouchable = &touchable;
    return IsHeld(touchable);
}
void VortexTool::TriggerBegan(const Contact& c)
{
    auto* touchable = FedBy(c);
    // One thing is fed at a time: while there is a current touchable, others that enter are
    // ignored.
    if (m_CurrentTouchable || !touchable) return;
    m_EatEnable = ComputeTouchableTest(*touchable);
    if (m_EatEnable) OpenVortex();
}
void VortexTool::TriggerLasts(const Contact& c)
{
    auto* touchable = FedBy(c);
    // Eating waits for the moment of release: the same touchable that opened the whirl is still in
    // contact but no longer held.
    if (!m_EatEnable || !touchable || m_CurrentTouchable != touchable || IsHeld(*touchable)) return;
    EatCurrentItem(*touchable);
    CloseVortex();
    m_EatEnable = false;
}
void VortexTool::TriggerEnded(const Contact& c)
{
    auto* touchable = FedBy(c);
    if (!touchable || m_CurrentTouchable != touchable) return;
    m_CurrentTouchable = nullptr;
    CloseVortex();
    m_EatEnable = false;
}

// ---- swallowing ----------------------------------------------------------------------------------------------------------
void VortexTool::EatCurrentItem(Touchable& touchable) { if (auto* creature = dynamic_cast<BT_Generic_Item*>(&touchable)) EatNumber(*creature); else EatTouchable(touchable); }
void VortexTool::EatNumber(BT_Generic_Item& item)
{
    // An item in the middle of a merge is left alone: nothing is recorded or destroyed.
    if (HandOver::IsMerging(item)) return;
    auto* root = item.GetGenericRoot() ? item.GetGenericRoot() : &item;
    // The record and the value are both read before the chain is destroyed, since the reward is
    // looked up only after the animation. The record comes from the root, or from the item itself
    // if it has none.
    m_LRequestConfig = {root->GetConfig()};
    int value = item.GetFullValue();
    item.DestroyAllChain();
    PlayNumbAnim(value);
    m_CurrentTouchable = nullptr;
}
void VortexTool::EatTouchable(Touchable& touchable)
{
    Destroy(&touchable.object());
    SoundMgr::PlaySoundOnCam("Sound/rot3", 1);
    m_CurrentTouchable = nullptr;
}
void VortexTool::PlayNumbAnim(int value)
{
    auto* camera = Camera::Main();
    // A number still on display gives way to the new one. Its gift does not come, because
    // m_LRequestConfig already holds the later number.
    if (m_CurrentAnim) Destroy(&m_CurrentAnim->object());
    m_CurrentAnim = Copy(m_PrefabAnimNum, camera->object().Position() + Vector3{0, 0, 10})->Get<AnimDisplayValue>();
    m_CurrentAnim->SetValue(value);
}
void VortexTool::CreateBox()
{
    // Without the directory services found in Start, or without a matching entry in the book, the
    // number is swallowed and no gift follows.
    auto reward = m_PSDS ? m_PSDS->m_RwdBk->GetReward(m_LRequestConfig) : nullptr;
    if (!reward) return;
    SoundMgr::PlaySoundOnCam("Sound/ploinc", 1);
    BoxCadeau::CreateBox(reward, m_PSDS->m_Factory)->object().SetPosition({float(Random::Shared().Int(-6, 6)), 15, 0});
}

// ---- how it looks --------------------------------------------------------------------------------------------------------
void VortexTool::OpenVortex()
{
    SetSize(1.5f);
    // The earlier sound is ended first, as the next line overwrites the one reference through
    // which it can be stopped.
    End(m_SoudnEle);
    m_SoudnEle = SoundMgr::PlaySoundOnCam("Sound/etincelles2", 0.3f, true);
    SetColor({0, 1, 1});
}
void VortexTool::CloseVortex()
{
    SetSize(1);
    End(m_SoudnEle);
    SetColor({1, 1, 1});
}
void VortexTool::SetSize(float target)
{
    // The tween starts from the present scale, so a whirl that closes while still opening does not
    // jump.
    m_ActMgr.Add(Tween(InterpolateFct::Equations::BackEaseOut, object().LocalScale().x, target, 0.35f, [this](float v) { object().SetLocalScale({v, v, 1}); }));
}
void VortexTool::SetColor(Colour colour) { if (auto* drawn = m_Render ? m_Render->Get<Renderer>() : nullptr) drawn->OwnMaterial().colour = colour; }
DESCRIBE(VortexTool, Component) { FIELDS(m_Render, m_PrefabAnimNum) }
}
