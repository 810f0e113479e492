/*
 * Asks for two different digits, written as words, to be tapped in order. Open draws the question
 * and pops the gate up; each digit button plays its press animation and then hands its value to
 * Test, which runs the action or counts the try. The base class's Open isn't called, so the touch
 * handlers for holding aren't set here. Opening, passing and closing by the button are reported as
 * a level entered, won and failed.
 */
#include "menus/gate/AgeGatePopUpNum.h"
#include "creatures/rules/RlDragNDrop.h"
#include "engine/base/Random.h"
#include "engine/objects/Scenes.h"
#include "foundation/actions/Tweens.h"
#include "foundation/sound/SoundMgr.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::AgeGate::Scripts {
using enum InterpolateFct::Equations;
static const char* const m_LName[] = {"One", "Two", "Three", "Four", "Five", "Six", "Seven", "Eight", "Nine"};

void AgeGatePopUpNum::Created()
{
    AgeGatePopUp::Created();
    textManager = Services().TryGet<Localization::TextManager>();
    m_ActMgr.Start();
    // Read once here and not in PopUp: a gate opened again during its animation would find the
    // sync switched off and leave it so.
    m_CamOrthoSyncWasOn = m_CamOrthoSync && m_CamOrthoSync->IsOn();
}
void AgeGatePopUpNum::Show(bool on) { for (auto& part : {m_Root, m_Quad}) if (part) part->SetActive(on); }
void AgeGatePopUpNum::Open(PassThroughAction action, const std::string& callingButton)
{
    // Brings back to normal size any digit whose press was cut short when the gate last closed.
    for (auto& digit : m_LBT) if (digit) digit->Init();
    m_Action = std::move(action);
    m_IsOpen = true;
    Show(true);
    Randomize();
    m_CallingButton = callingButton;
    if (auto* reports = ProfileContextManager::Reports()) reports->EnterALevel("ParentsGate", Scenes::Active()->name, m_CallingButton, 0, 0);
    PopUp();
}
void AgeGatePopUpNum::PopUp()
{
    auto size = [this](float s) { if (m_Root) m_Root->SetLocalScale({s, s, s}); };
    auto sync = [this](bool on) { if (m_CamOrthoSync) m_CamOrthoSync->SetOn(on); };
    auto appear = std::make_shared<ActionSerie>();
    appear->AddAction(ActionDelegate::AtStart([size, sync] {
        size(0);
        sync(false);
        SoundMgr::PlaySoundOnCam("Sound/INTRO_Profil_Appear", 1);
    }));
    appear->AddAction(Tween(BounceEaseOut, 0.0f, 1.0f, 0.75f, size));
    appear->AddAction(ActionDelegate::AtStart([this, sync] { sync(m_CamOrthoSyncWasOn); }));
    // Drops an animation still running from an earlier opening, or both would set the size.
    m_ActMgr.Clear();
    m_ActMgr.Add(appear);
}
void AgeGatePopUpNum::Reset()
{
    AgeGatePopUp::Reset();
    Show(false);
}

// ---- the question ------------------------------------------------------------------------------------------------
void AgeGatePopUpNum::Randomize()
{
    auto& random = Random::Shared();
    m_PrecValue = -1;
    m_TestX = random.Int(1, 10);
    m_TestY = random.Int(1, 9);
    // Skips the first digit without drawing again. With m_TestX = 4, draws of 1 to 3 stay and 4 to
    // 8 become 5 to 9, so the other eight digits are equally likely. The nine names allow for 1 to
    // 9 only, so the upper bound of Int has to lie outside the range.
    if (m_TestY >= m_TestX) ++m_TestY;
    auto write = [this](const Ref<TextLabel>& label, int digit) { if (label && textManager) label->text = textManager->Get(std::string("Number.") + m_LName[digit - 1]); };
    write(m_LabelX, m_TestX);
    write(m_LabelY, m_TestY);
    m_NbTestsSinceRandomize = 0;
}
void AgeGatePopUpNum::Test(int value)
{
    if (!m_IsOpen) return;                                 // closed while the digit still moved
    ++m_NbTestsSinceRandomize;
    // Only the last two taps count: if 4 and 9 are asked for, 7, 4, 9 passes. After a new question
    // m_PrecValue is -1, which matches no digit, so it takes at least two taps.
    if (m_PrecValue == m_TestX && value == m_TestY) {
        if (auto* reports = ProfileContextManager::Reports()) reports->WinCurrentLevel();
        // The action has to run before Reset clears it.
        InvokeAction();
        return Reset();
    }
    m_PrecValue = value;
    // Comes after the comparison, so the last try before a new question can still pass.
    if (m_NbTestsSinceRandomize == m_NbTestsBeforeRandomize) Randomize();
}
DESCRIBE(AgeGatePopUpNum, AgeGatePopUp) { FIELDS(m_Title, m_Content, m_LabelX, m_LabelY, m_Root, m_Quad, m_CamOrthoSync, m_LBT) }

// ---- its buttons ---------------------------------------------------------------------------------------------------
void BT_AgeGateNum::Init()
{
    m_ActMgr.Start();
    object().SetLocalScale({1, 1, 1});
}
void BT_AgeGateNum::SetDepth(float z) { object().SetLocalPosition(WithZ(object().LocalPosition().XY(), z)); }
void BT_AgeGateNum::OnTouchUp()
{
    Touchable::OnTouchUp();
    auto size = [this](float s) { object().SetLocalScale({s, s, 0}); };
    auto press = std::make_shared<ActionSerie>();
    press->AddAction(ActionDelegate::AtStart([this] { SetDepth(-0.1f); }));
    press->AddAction(Tween(BounceEaseOut, 1.0f, 2.0f, 0.3f, size));
    press->AddAction(Tween(QuadEaseIn, 2.0f, 1.0f, 0.15f, size));
    // The value counts only after 0.3 + 0.15 = 0.45 s. That delay is the same for each digit, so
    // two tapped in quick succession are still tested in the order of the taps.
    press->AddAction(ActionDelegate::AtStart([this] {
        SetDepth(0);
        if (m_AgeGate) m_AgeGate->Test(m_Value);
    }));
    m_ActMgr.Add(press);
    SoundMgr::PlaySoundOnCam(RlDragNDrop::RandomFileName(m_Value, false), 0.4f);
}
void BT_AgeGateNum::Frame()
{
    Touchable::Frame();
    m_ActMgr.Update();
}
DESCRIBE(BT_AgeGateNum, Touchable) { FIELDS(m_AgeGate, m_Value) }

void BT_CloseAgeGateNum::OnTouchUp()
{
    Touchable::OnTouchUp();
    if (m_AgeGate) m_AgeGate->Reset();
    if (auto* reports = ProfileContextManager::Reports()) reports->FailCurrentLevel();
}
// The back key closes the gate after all others have asked for the key in this frame: to them it was still open
void BT_CloseAgeGateNum::LateFrame()
{
    Touchable::LateFrame();
    // Takes the same way as a tap on the button, so the back key is reported as a failed level
    // too.
    if (Input::KeyWentDown(Key::Escape)) OnTouchUp();
}
DESCRIBE(BT_CloseAgeGateNum, Touchable) { FIELDS(m_AgeGate) }
}
