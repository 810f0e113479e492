/*
 * Lets a hand trace the digit when no finger has touched for a while, and takes it away at a touch
 * or when the digit is done. `Frame` follows the state of `m_KLAD`; the hand's movements are steps
 * in `m_ActMgr`, and while that is empty the waiting time runs. A finished digit switches the
 * component off, so `Restart` has to come before the next one.
 */
#include "handwriting/tracing/TutoWrite.h"
#include "engine/base/Clock.h"
#include "foundation/actions/TutorialHand.h"
#include "foundation/touch/TouchManager.h"
#include "handwriting/tracing/KoLetterAreaDraw.h"

namespace Veltrix::Duvorov::Core::Tuto {
void TutoWrite::Restart()
{
    isTraced = false;
    m_TimeStamp = Now();
    if (m_ActMgr.GetNbAction() > 0) Hide(false);
    SetOn(true);
}
void TutoWrite::Hide(bool forGood)
{
    // This drops the steps still to come, among them the one that would lift the finger, so "Drag"
    // is ended by hand.
    m_ActMgr.Clear();
    if (auto* animator = m_Hand->Get<Animator>()) animator->SetBool("Drag", false);
    auto steps = std::make_shared<ActionSerie>();
    steps->AddAction(std::make_shared<ActionTutoAD>(m_Hand.get(), false));
    if (forGood) steps->AddAction(ActionDelegate::AtStart([this] { SetOn(false); }));
    m_ActMgr.Add(steps);
}
void TutoWrite::Frame()
{
    if (!m_Hand || !m_KLAD) return;
    m_ActMgr.Update();
    using enum KoLetterAreaDraw::State;
    using enum TouchManager::TouchState;
    switch (m_KLAD->m_State) {
    case Explosion:
        // Once only: a second `Hide` in a later frame would clear the first and begin it anew.
        if (!std::exchange(isTraced, true)) Hide(true);
        break;
    case Finger:
        if (m_ActMgr.GetNbAction() == 0) {
            if (TouchManager::CurrentState != None) m_TimeStamp = Now();
            // With 2 seconds to wait, a last touch at 10 s brings the hand just after 12 s.
            if (Now() > m_TimeStamp + m_Timer) StartTuto();
        } else if (TouchManager::CurrentState == ClickDown) {
            Hide(false);
            m_TimeStamp = Now();
        }
        break;
    case Tutor:
        m_TimeStamp = Now();
        break;
    case Empty:
        break;
    }
}
void TutoWrite::StartTuto()
{
    auto trail = m_KLAD->GetLPnt();
    if (trail.empty()) return;
    auto* hand = m_Hand.get();
    hand->SetPosition(trail[0]);
    auto steps = std::make_shared<ActionSerie>();
    steps->AddAction(std::make_shared<ActionTutoAD>(hand, true));
    steps->AddAction(std::make_shared<ActionTutoClicDownUp>(hand, true));
    steps->AddAction(std::make_shared<ActionWait>(0.3f));
    for (size_t j = 0; j + 2 < trail.size(); j += 2) steps->AddAction(std::make_shared<ActionTutoMove>(hand, trail[j], trail[j + 1], 3.0f));
    steps->AddAction(std::make_shared<ActionTutoClicDownUp>(hand, false));
    steps->AddAction(std::make_shared<ActionTutoAD>(hand, false));
    // The wait starts afresh here; otherwise the time of the demonstration would count as
    // hesitation and the hand would return at once.
    steps->AddAction(ActionDelegate::AtStart([this] { m_TimeStamp = Now(); }));
    m_ActMgr.Add(steps);
}
DESCRIBE(TutoWrite, Component) { FIELDS(m_Hand, m_KLAD, m_Timer) }
}
