/*
 * Three separate helpers: a button that marks the tutorial as done after enough quick taps, a
 * component that speaks the number typed into a field, and a button that scrolls the world. The
 * last one asks in every frame whether there is still way to go, and hides itself if not.
 */
#include "menus/BT_TutoDone.h"
#include "creatures/services/ScLoading.h"
#include "creatures/world/FloorScrollScript.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "menus/shelf/BT_Progression.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core {
namespace Menus::Interface {
void BT_TutoDone::OnTouchDown()
{
    ++m_NbClic;
    m_LastTimeClic = Now();
    // Once a loader is there, more taps neither store the mark nor load the scene a second time.
    if (m_NbClic < NbCLicToOpen || ScLoading::loader) return;
    Touchable::OnTouchDown();
    if (auto* status = ProfileContextManager::Status()) status->SetTutorialDone(true);
    ScLoading::LoadScene("ScIntroPuzzle");
}
void BT_TutoDone::Frame()
{
    Touchable::Frame();
    if (Now() - m_LastTimeClic > 1) m_NbClic = 0;
}
DESCRIBE(BT_TutoDone, Touchable) { FIELDS(NbCLicToOpen) }

void BT_SayNumber::Created() { if (m_Input) m_Input->SetText("12567"); }
void BT_SayNumber::SayNumber()
{
    int number;
    auto* speech = ProfileContextManager::Speech();
    // The order matters: number has no value until ReadNumber has succeeded.
    if (speech && m_Input && ReadNumber(m_Input->Text(), number)) speech->PlayNumber(number, Nimbal::DorazoZentenceToSpeech::Option::WIN);
}
DESCRIBE(BT_SayNumber, Component) { FIELDS(m_Input) METHOD(SayNumber) }
}
namespace BT {
RESETS(BT_CameraScroll::Instance)
void BT_CameraScroll::OnTouchDown()
{
    Touchable::OnTouchDown();
    stepEnds = Now() + 0.7f;                               // a third of the view
}
void BT_CameraScroll::Frame()
{
    Touchable::Frame();
    Vector3 step{-m_Speed, 0, 0};
    auto* inventory = BT_Progression::Instance.get();
    // With the default speed of 0.1, less than half a step left counts as the end. An open
    // inventory hides the button too.
    bool shown = !(inventory && inventory->isOpen) && std::fabs(FloorScrollScript::move(step, true).x) >= 0.05f;
    if (shown && (IsHold() || Now() < stepEnds)) FloorScrollScript::move(step, false);
    ShowOnly(object(), shown);
}
DESCRIBE(BT_CameraScroll, Touchable) { FIELDS(m_Speed) }
}
}
