/*
 * Moves a hand that points at something to tap, by putting steps into the queue m_ActMgr. Each
 * tutorial's Frame first advances that queue, then looks in m_TR for the touch it waits for, and
 * hides the hand when it comes. The patient ones also share a clock, m_TimeStamp and m_Timer, that
 * decides when the hand shows up again. A derived Start has to call the one it builds on, which
 * starts the queue and sees to m_TR.
 */
#include "levels/tutorials/HandTutorials.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "engine/base/Clock.h"
#include "foundation/actions/Sequences.h"
#include "foundation/actions/TutorialHand.h"
#include "foundation/widgets/Layout.h"
#include "sandbox/toolbox/BT_Toolbox_Warp.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::Tuto {
constexpr Vector3 OffScreen{0, 10, 0};
// Without a profile status the tower counts as not played, so the tutorials run.
static bool HasPlayedTower() { auto* status = ProfileContextManager::Status(); return status && status->HasPlayedBiggerZone(); }

void HandTutorial::Start()
{
    m_ActMgr.Start();
    if (!m_TR) m_TR = object().GetOrAdd<TouchableRetention>();
    m_Hand->SetLayer(LayerNamed("Front"), true);
}
void HandTutorial::ShowTap(Vector3 place, float before, float after, std::function<void()> then)
{
    auto* hand = m_Hand.get();
    // Nothing moves yet: the steps are queued and run one after another as Frame updates the
    // queue. The callback, if given, comes last, when the hand is gone.
    std::vector<Action> steps{
        std::make_shared<ActionTutoAD>(hand, true), Wait(before),
        std::make_shared<ActionTutoMove>(hand, WithZ(place.XY(), 0), 1.0f),
        std::make_shared<ActionTutoClic>(hand), Wait(after),
        std::make_shared<ActionTutoAD>(hand, false)};
    if (then) steps.push_back(Then(std::move(then)));
    m_ActMgr.Add(InOrder(steps));
}
void HandTutorial::Hide(std::function<void()> then)
{
    // Clears the waiting steps first, a callback from ShowTap among them, so the hand doesn't
    // finish its tap before it goes.
    m_ActMgr.Clear();
    std::vector<Action> steps{std::make_shared<ActionTutoAD>(m_Hand.get(), false)};
    if (then) steps.push_back(Then(std::move(then)));
    m_ActMgr.Add(InOrder(steps));
}

// ---- the first creature ------------------------------------------------------------------------------------------
void TutoClicFirstMozzle::Activate() { if (m_Target) ShowTap(m_Target->Position() - Vector3{0, 0.5f, 0}, 5.5f, 1); }
void TutoClicFirstMozzle::Frame()
{
    m_ActMgr.Update();
    // Any touched item of this type ends the lesson, not just m_Target.
    m_IsDone = m_TR->GetTouchableAs<BT_TetriBlock_Item>();
    if (m_IsDone) Hide();
}

// ---- after a while ----------------------------------------------------------------------------------------------------
void PatientHandTutorial::Start()
{
    HandTutorial::Start();
    m_Hand->SetPosition(OffScreen);
    m_TimeStamp = Now();
    // The first wait is m_TimeToWait; after a tap has been shown, m_TimeRepeat takes its place.
    m_Timer = m_TimeToWait;
}
void PatientHandTutorial::ShowAfterAWhile(float below)
{
    // A queue that still has steps holds back the next tap, so taps never pile up while this is
    // called frame after frame.
    if (!m_Pipe || !m_Pipe->IsActiveInTree() || m_ActMgr.GetNbAction() > 0 || Now() - m_TimeStamp <= m_Timer) return;
    // The clock restarts in the callback, so the pause counts from the end of a tap and not from
    // its beginning. With the defaults of TutoClicPipe that is 10 seconds at first and then 2
    // after each tap.
    ShowTap(m_Pipe->Position() - Vector3{0, below, 0}, 0.3f, 0.3f, [this] {
        m_Timer = m_TimeRepeat;
        m_TimeStamp = Now();
    });
}

// ---- the way home -------------------------------------------------------------------------------------------------------
void TutoClicBack::Start()
{
    PatientHandTutorial::Start();
    m_GBZ = IGoalBiggerZone::Instance;
    if (HasPlayedTower()) Destroy(this);
}
void TutoClicBack::Frame()
{
    m_ActMgr.Update();
    if (!m_GBZ) return;
    // Setting the clock anew during step 0 makes the wait begin when that step is over.
    if (m_GBZ->m_CurrentStep == 0) m_TimeStamp = Now();
    if (m_GBZ->m_CurrentStep < 1 || m_IsDone) return;
    auto* touched = m_TR->GetTouchable();
    // It has to be the very object the hand points at, not just one of its kind.
    m_IsDone = touched && &touched->object() == m_Pipe.get();
    if (m_IsDone) Hide();
    else ShowAfterAWhile(0.5f);
}

// ---- the pipe --------------------------------------------------------------------------------------------------------------
void TutoClicPipe::Start()
{
    PatientHandTutorial::Start();
    if (HasPlayedTower()) Finish();
}
void TutoClicPipe::Finish()
{
    m_TutoIsFinished = true;
    SetOn(false);
}
void TutoClicPipe::Frame()
{
    // Stays above the check of m_IsDone: hiding the hand and popping in the button are queued when
    // the pipe is found and still need updates afterwards.
    m_ActMgr.Update();
    if (m_IsDone) return;
    m_IsDone = m_TR->GetTouchableAs<BT_Toolbox_Warp>();
    if (m_IsDone) return Hide([this] { ShowBackButton(); });
    auto& curtain = IBT_Tirette::Instance;
    float size = m_Pipe ? m_Pipe->Scale().y : 1;           // smaller on a narrow screen
    // exchange stores the new state and returns the old one, so wasUp with isUp false marks the
    // one frame in which the curtain came down. A missing curtain counts as down.
    bool wasUp = std::exchange(isUp, curtain && curtain->m_State == IBT_Tirette::State::Up);
    // The distance follows the scale of the pipe: at 0.8 the hand taps 1.2 below it.
    if (isUp) ShowAfterAWhile(1.5f * size);
    else if (wasUp && m_ActMgr.GetNbAction() > 0) Hide();  // the curtain falls over the pipe
}
void TutoClicPipe::ShowBackButton()
{
    if (!m_BtBack) return Finish();
    auto* follower = m_BtBack->Get<CamOrthoSync>();
    bool follows = follower && follower->IsOn();
    // Switched off while the button grows, and on again at the end only if it was on before.
    if (follows) follower->SetOn(false);
    // m_BtBack is checked at each step, as the tween runs over many frames and the button may be
    // gone by then.
    auto size = [this](float v) { if (m_BtBack) m_BtBack->SetLocalScale({v, v, 1}); };
    // Set at once, so the button isn't seen at full size before the tween takes its first step.
    size(0);
    m_ActMgr.Add(InOrder({Tween(InterpolateFct::Equations::BounceEaseOut, 0.0f, 1.0f, 0.5f, size), Then([this, follows] {
        if (follows && m_BtBack) m_BtBack->Get<CamOrthoSync>()->SetOn(true);
        Finish();
    })}));
}
DESCRIBE(HandTutorial, Component) { FIELDS(m_Hand, m_TR) }
DESCRIBE(TutoClicFirstMozzle, HandTutorial) { FIELDS(m_Target) METHOD(Activate) METHOD(DeActivate) }
DESCRIBE(PatientHandTutorial, HandTutorial) { FIELDS(m_Pipe, m_TimeToWait, m_TimeRepeat) }
DESCRIBE(TutoClicBack, PatientHandTutorial) {}
DESCRIBE(TutoClicPipe, PatientHandTutorial) { FIELDS(m_BtBack) }
}
