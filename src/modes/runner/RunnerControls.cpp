/*
 * Turns touches into the number the runner receives, speeds the runner up while a finger is on the
 * booster, and switches between styles of input. A press or drag finds the key by its position and
 * stores its number in NewPerso; lifting the finger or disabling the row stores 0. The input
 * buttons need the new style in NewPerso before they refresh themselves, because ShowKeyboard
 * reads it back from there. Touches on keys and buttons also set RN_Keyboard::m_LastClickTime,
 * which holds back the tutorial hand.
 */
#include "modes/runner/RunnerControls.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/list/BT_ListPuzzle.h"
#include "menus/gate/AgeGatePopUp.h"
#include "modes/runner/level/RunnerLevelGenerator.h"
#include "modes/runner/RunnerTutorials.h"
#include "modes/runner/RunnerWinAnim.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::Runner {
using Menus::Puzzle::BT_ListPuzzle;
using Menus::Puzzle::BT_Tirette;
RESETS(RN_Keyboard::Instance)
RESETS(RN_Keyboard::m_LastClickTime)
RESETS(RunnerBooster::Instance)

static void RaiseCurtain() { if (BT_Tirette::Instance) BT_Tirette::Instance->SetState(BT_Tirette::State::Up); }
static bool WinIsPlaying() { return RunnerWinAnim::Instance && RunnerWinAnim::Instance->isPlaying; }

// ---- the row of numbers -----------------------------------------------------------------------------------------
void RN_Keyboard::Created()
{
    Instance = this;
    // One slot for each key, so that SendTouchY accepts every index of the row.
    m_AYTarget.resize(m_ATouche.size());
}
void RN_Keyboard::PhysicsStep()
{
    static const char* const easy[] = {"RunnerLvl001", "RunnerLvlTutoHoldJump", "RunnerLvl002", "RunnerLvlSimple03", "RunnerLvl003"};
    auto* levels = RunnerLevelGenerator::Instance.get();
    auto* level = levels && levels->m_Current ? levels->m_Current->m_TexLevel.get() : nullptr;
    // The five levels named above use five keys. Any other level, or none loaded yet, gets all
    // ten.
    nbTouchesToShow = level && std::ranges::count(easy, level->name) ? 5 : 10;
    bool all = nbTouchesToShow == 10;
    // The sixth key stands for the whole second half: if it already has the wanted state, nothing
    // is switched. A row of fewer than ten keys is left as it is.
    if (m_ATouche.size() < 10 || m_ATouche[5]->IsActive() == all) return;
    for (size_t i = 5; i < 10; ++i) m_ATouche[i]->SetActive(all);
}
int RN_Keyboard::FindHeadUnderTouch() const
{
    int n = std::min(nbTouchesToShow, int(m_ATouche.size()));
    float x = Camera::Main()->ScreenToWorld(GetMyTouchPosition()).x, first = m_ATouche[0]->Position().x, last = m_ATouche[size_t(n - 1)]->Position().x;
    // Half the distance between two keys, so that the outer keys get a full width too. It needs at
    // least two keys, evenly spaced from left to right. With five keys from 0 to 8, half is 1 and
    // the row reaches from -1 to 9; x = 3.5 gives 4.5 / 10 * 5 = 2.25, which is key 2. Height
    // plays no part.
    float half = (last - first) / float(2 * n - 2);
    // Rounding down matters at the left edge: -0.25 becomes -1, a miss, where cutting off the
    // fraction would give key 0.
    int i = Floor((x - (first - half)) / (last - first + 2 * half) * float(n));
    return i >= 0 && i < n ? i : -1;
}
void RN_Keyboard::HighlightTouch(int index, bool active)
{
    if (index < 0 || index >= int(m_ATouche.size())) return;
    auto& key = *m_ATouche[size_t(index)];
    // The window's fit is part of the scale, so highlighting does not undo it: at a fit of 0.8 a
    // held key is 0.96.
    float scale = (active ? 1.2f : 1) * fit;
    key.SetLocalScale({scale, scale, 1});
    if (auto* held = key.Child("Held")) held->SetActive(active);
}
void RN_Keyboard::HighlightAllTouches(bool active) { for (int i = 0; i < int(m_ATouche.size()); ++i) HighlightTouch(i, active); }
void RN_Keyboard::Hold(int key)
{
    finger = m_ID;
    m_LastClickTime = Now();
    // A drag calls this again and again on the same key, so the row is redrawn only on a change.
    // m_LastUpY must therefore be updated after this test.
    if (key != m_LastUpY) {
        HighlightAllTouches(false);
        HighlightTouch(key, true);
    }
    m_LastUpY = key;
    // Keys count from 0 and numbers from 1, which leaves 0 free to mean that no key is held.
    if (auto& perso = NewPerso::Instance) perso->m_Keyboard_NbFinger = key + 1;
}
void RN_Keyboard::KeyReleased()
{
    m_LastUpY = -1;
    HighlightAllTouches(false);
    if (auto& perso = NewPerso::Instance) perso->m_Keyboard_NbFinger = 0;
}
void RN_Keyboard::OnTouchDown()
{
    Touchable::OnTouchDown();
    int key = FindHeadUnderTouch();
    if (key < 0) return;
    // Only a press that starts on a key counts, not a drag onto one. The tutorial hand reads this
    // count.
    ++TutoClicKeyboard::m_NbClic;
    Hold(key);
}
void RN_Keyboard::OnDrag()
{
    Touchable::OnDrag();
    if (int key = FindHeadUnderTouch(); key >= 0) Hold(key);               // wherever the finger goes, its last number stays
}
// When the finger that holds the number lifts and another stays on the keys, the other's number counts
void RN_Keyboard::Frame()
{
    Touchable::Frame();
    auto* camera = Camera::Main();
    // Keys shrink below an aspect of 1.27 and do not grow above it: 1.016 gives 0.8, 1.6 gives 1.
    if (float fits = camera ? std::min(1.0f, camera->Aspect() / 1.27f) : 1; fits != fit) {
        fit = fits;
        // Every key takes the new scale here, and the held one keeps its highlight. With nothing
        // held, -1 matches no index.
        for (int i = 0; i < int(m_ATouche.size()); ++i) HighlightTouch(i, i == m_LastUpY);
    }
    if (m_LastUpY < 0 || finger < 0 || IsFingerDown(finger)) return;
    int key = FindHeadUnderTouch();
    if (key >= 0) Hold(key);
    else KeyReleased();
}
void RN_Keyboard::OnTouchUp()
{
    Touchable::OnTouchUp();
    KeyReleased();
}

// ---- faster -------------------------------------------------------------------------------------------------------
void RunnerBooster::Frame()
{
    Touchable::Frame();
    // OnTouchOver leaves its bonus for this method to pick up. Resetting it afterwards brings the
    // speed back to 1 on the next frame without a touch.
    m_Coeff = bonus;
    isHold = bonus > 1;                                    // the runner counts its fingers after this
    bonus = 1;
}
void RunnerBooster::OnTouchOver()
{
    Touchable::OnTouchOver();
    isHold = true;
    bonus = 1.7f;
}

// ---- faces or digits ------------------------------------------------------------------------------------------------
void BT_ChangeInputFinger::Created()
{
    m_KeyboardSetOnce = false;
    // This check only lets the MultiTouch button through, and since IsMultitouchControlEnabled
    // returns false, that button and its off version are hidden.
    if (m_InputStyle != InputStyle::MultiTouch || IsMultitouchControlEnabled()) return;
    if (m_OffVersion) m_OffVersion->SetActive(false);
    object().SetActive(false);
}
void BT_ChangeInputFinger::PhysicsStep()
{
    // The runner may not exist yet when the button is created, so the first choice of keyboard
    // waits for a step that finds it.
    if (!m_KeyboardSetOnce && NewPerso::Instance) {
        ShowKeyboard();
        m_KeyboardSetOnce = true;
    }
    auto s = object().LocalScale();
    // Each step goes one eleventh of the way back to 1: after a tap, 1.5 becomes 1.45, then 1.41.
    object().SetLocalScale((s * 10 + Vector3{1, 1, 1}) / 11);
}
// With MultiTouch neither comparison holds, so both rows are switched off.
void BT_ChangeInputFinger::ShowKeyboard()
{
    auto* perso = NewPerso::Instance.get();
    if (!perso) return;
    // The chosen one may be in use: it is not switched off and on
    if (m_HeadKeyboard) m_HeadKeyboard->SetActive(perso->m_InputStyle == InputStyle::HeadKeyboard);
    if (m_NumberKeyboard) m_NumberKeyboard->SetActive(perso->m_InputStyle == InputStyle::NumberKeyboard);
}
void BT_ChangeInputFinger::SelectMe()
{
    if (auto* profile = ProfileContextManager::Status()) profile->SetRunnerCurrentInputMode(int(m_InputStyle));
    // All the buttons' sprites under the parent go off before this one goes on, so only the chosen
    // one stays lit. The other order would put out its own sprite as well.
    for (auto* sprite : object().Parent()->AllBelow<SpriteRenderer>(true)) sprite->SetOn(false);
    if (auto* own = object().Get<SpriteRenderer>()) own->SetOn(true);
    ShowKeyboard();
}
void BT_ChangeInputFinger::Select()
{
    // This comes before SelectMe, which would otherwise show the keyboard of the former style. The
    // caller makes sure that the runner exists.
    NewPerso::Instance->m_InputStyle = m_InputStyle;
    SelectMe();
}
// This leaves the style in NewPerso alone, so the caller sets it first.
void BT_ChangeInputFinger::RefreshAllSelected(InputStyle style) { for (auto* button : FindAll<BT_ChangeInputFinger>()) if (button->m_InputStyle == style) button->SelectMe(); }
void BT_ChangeInputFinger::OnTouchUp()
{
    Touchable::OnTouchUp();
    object().SetLocalScale({1.5f, 1.5f, 1.5f});
    auto* profile = ProfileContextManager::Status();
    auto* perso = NewPerso::Instance.get();
    bool isKnown = m_InputStyle != InputStyle::MultiTouch || (profile && profile->HasPlayMultitouchOnce());
    if (isKnown && m_AllowPopup && !WinIsPlaying() && perso && perso->m_State != NewPerso::State::Start) RaiseCurtain();
    // A known style, or a button without pop-ups, is chosen at once. MultiTouch that was not
    // played before goes through the age gate, whose callback opens the pop-up if the button still
    // exists.
    if (perso && (isKnown || !m_AllowPopup)) Select();
    else if (perso && AgeGatePopUp::Instance) AgeGatePopUp::Instance->Open([self = Ref<BT_ChangeInputFinger>(this)] { if (self) self->Clicked(); }, "ParentsCorner");
    RN_Keyboard::m_LastClickTime = Now();
}
void BT_CloseAndOpenNext::PointerDown()
{
    object().Parent()->SetActive(false);
    if (m_Next) return m_Next->SetActive(true);
    auto* profile = ProfileContextManager::Status();
    auto* list = BT_ListPuzzle::Inst.get();
    auto* levels = RunnerLevelGenerator::Instance.get();
    // Only the last page gets here, and it starts the level just once: the profile flag set below
    // makes later taps only close the page.
    if (!profile || profile->HasPlayMultitouchOnce() || !list || !levels) return;
    levels->LoadCSV(list->GetPto("RunnerLvl001"), list->GetStatus("RunnerLvl001"));
    RaiseCurtain();
    profile->SetHasPlayMultitouchOnce(true);
    NewPerso::Instance->m_InputStyle = NewPerso::InputStyle::MultiTouch;
    BT_ChangeInputFinger::RefreshAllSelected(NewPerso::InputStyle::MultiTouch);
    if (!WinIsPlaying()) RaiseCurtain();
}

DESCRIBE(RN_Keyboard, Touchable) { FIELDS(m_ATouche, m_LastUpY, nbTouchesToShow) }
DESCRIBE(RunnerBooster, Touchable) {}
DESCRIBE(BT_ChangeInputFinger, Touchable) { FIELDS(m_HeadKeyboard, m_NumberKeyboard, m_InputStyle, m_PopUpChooseInput, m_PopUpMultiTouch, m_PopUpMultiTouch2, m_OffVersion) }
DESCRIBE(BT_CloseAndOpenNext, Component) { FIELDS(m_Next) }
DESCRIBE(BT_CloseParent, Component) {}
DESCRIBE(BT_MultitouchHelp, Component) { FIELDS(m_Target) }
}
