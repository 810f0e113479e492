/*
 * Plays the demonstrations of a pointing hand, one pressing the key 1 and one tapping the next
 * chapter, and shows level hints to those who play with MultiTouch. Each demonstration is a series
 * of actions that waits in the component's own ActionMgr and advances in its Frame. The first
 * starts by itself after a quiet time, judged by the press count and last touch time that it
 * shares with RN_Keyboard; the second waits for a call to Go. When the curtain or the win takes
 * away what a hand points at, Withdraw replaces the series with the step that ends it.
 */
#include "modes/runner/RunnerTutorials.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/TutorialHand.h"
#include "foundation/widgets/Layout.h"
#include "modes/runner/RunnerControls.h"
#include "modes/runner/RunnerWinAnim.h"

namespace Veltrix::Duvorov::Core::Runner {
RESETS(TutoClicKeyboard::m_NbClic)
RESETS(TutoClicNextChapter::Instance)

static void PutHand(SceneObject& hand, Vector3 at)
{
    auto* anchor = hand.Get<GUIAnchor>();
    anchor->m_ViewportPosition = at;
    anchor->RefreshPos();
}
static Vector3 OnScreen(const SceneObject& o)
{
    auto at = Camera::Main()->WorldToView(o.Position());
    // The depth is replaced by 1, the same z as the point where ShowHand starts.
    return {at.x, at.y, 1};
}
// What it points at has gone
static void Withdraw(ActionMgr& actions, SceneObject& hand)
{
    // Callers come here on every frame, and an empty queue means that there is no demonstration to
    // break off.
    if (actions.GetNbAction() == 0) return;
    actions.RemoveAll();
    // RemoveAll may drop a release that was still to come, so Drag is cleared here.
    hand.Get<Animator>()->SetBool("Drag", false);
    actions.Add(std::make_shared<ActionTutoAD>(&hand, false));
}

// ---- the 1 ----------------------------------------------------------------------------------------------------
void TutoClicKeyboard::Created()
{
    m_ActMgr.Start();
    m_TimeStamp = Now();
    m_Timer = m_TimeToWait;
}
void TutoClicKeyboard::Frame()
{
    auto& perso = NewPerso::Instance;
    // MultiTouch switches off both rows of keys, so there is no 1 to point at. The queue does not
    // advance either.
    if (perso && perso->m_InputStyle == NewPerso::InputStyle::MultiTouch) return;
    m_ActMgr.Update();
    auto& curtain = IBT_Tirette::Instance;
    bool isRunning = curtain && curtain->m_State == IBT_Tirette::State::Up, isWon = RunnerWinAnim::Instance && RunnerWinAnim::Instance->isPlaying;
    if (!isRunning || isWon) return Withdraw(m_ActMgr, *m_Hand);
    if (m_NbClic > 1 || m_ActMgr.GetNbAction() > 0) return;
    // Two waits must both be over: m_Timer since the last demonstration, and 8 seconds since the
    // last touch. With the default wait of 10, a key pressed at 9 seconds puts the hand off until
    // after 17.
    if (Now() - m_TimeStamp <= m_Timer || Now() - RN_Keyboard::m_LastClickTime <= 8) return;
    // A demonstration counts as a touch. If the key is not found, the next search also waits 8
    // seconds instead of running on every frame.
    RN_Keyboard::m_LastClickTime = Now();
    if (auto* key = Find("1")) ShowHand(OnScreen(*key));
}
void TutoClicKeyboard::ShowHand(Vector3 key)
{
    static constexpr Vector3 from{0.3f, 0.6f, 1};
    auto* hand = m_Hand.get();
    PutHand(*hand, from);
    auto show = std::make_shared<ActionSerie>();
    auto press = [&](float seconds) {
        show->AddAction(std::make_shared<ActionTutoClicDownUp>(hand, true));
        show->AddAction(std::make_shared<ActionWait>(seconds));
        show->AddAction(std::make_shared<ActionTutoClicDownUp>(hand, false));
    };
    show->AddAction(std::make_shared<ActionTutoAD>(hand, true));
    show->AddAction(std::make_shared<ActionTutoMoveAnchor>(hand, from, key, 1.0f));
    press(0.9f);
    show->AddAction(std::make_shared<ActionWait>(0.7f));
    press(1.2f);
    show->AddAction(std::make_shared<ActionTutoAD>(hand, false));
    // Set at the end of the series, so the repeat time counts from when the hand has finished. A
    // demonstration that is withdrawn does not get this far and keeps its former wait.
    show->AddAction(ActionDelegate::AtStart([this] { m_Timer = m_TimeRepeat; m_TimeStamp = Now(); }));
    m_ActMgr.Add(show);
}

// ---- the next chapter ---------------------------------------------------------------------------------------------
void TutoClicNextChapter::Created()
{
    Instance = this;
    // Code that knows only the interface can call Go through this.
    INextChapterHand::Instance = this;
    m_ActMgr.Start();
    m_TimeStamp = Now();
    m_Timer = m_TimeToWait;
}
void TutoClicNextChapter::Frame()
{
    m_ActMgr.Update();
    auto& curtain = IBT_Tirette::Instance;
    // GoingUp is included so that the hand leaves as soon as the curtain starts to rise.
    if (curtain && (curtain->m_State == IBT_Tirette::State::GoingUp || curtain->m_State == IBT_Tirette::State::Up)) Withdraw(m_ActMgr, *m_Hand);
}
void TutoClicNextChapter::Go()
{
    if (!m_TargetHead) return;
    auto* hand = m_Hand.get();
    // The hand starts a quarter of the view below its target: for a target at height 0.6 it rises
    // from 0.35.
    auto target = OnScreen(*m_TargetHead), below = target - Vector3{0, 0.25f, 0};
    PutHand(*hand, below);
    auto show = std::make_shared<ActionSerie>();
    show->AddAction(std::make_shared<ActionTutoAD>(hand, true));
    show->AddAction(std::make_shared<ActionTutoMoveAnchor>(hand, below, target, 1.0f));
    show->AddAction(std::make_shared<ActionTutoClicDownUp>(hand, true));
    show->AddAction(std::make_shared<ActionWait>(0.9f));
    show->AddAction(std::make_shared<ActionTutoClicDownUp>(hand, false));
    show->AddAction(std::make_shared<ActionWait>(0.7f));
    show->AddAction(std::make_shared<ActionTutoAD>(hand, false));
    show->AddAction(ActionDelegate::AtStart([this] { m_Timer = m_TimeRepeat; m_TimeStamp = Now(); }));
    m_ActMgr.Add(show);
}

// ---- in the level ---------------------------------------------------------------------------------------------------
void RN_Hint::Configure(const std::shared_ptr<IConfig>& config)
{
    // Casting to a reference throws std::bad_cast for a record of another type, and the pointer
    // must not be null. CanConfig in RN_HintOf tests the type beforehand.
    auto& record = dynamic_cast<RN_ItmConfig&>(*config);
    object().SetPosition({record.m_PosX, record.m_PosY + 1, 0.1f});
}
void RN_Hint::Frame()
{
    // Asked on every frame, so a change of style shows at once. Without a runner the hints stay
    // hidden.
    bool isSeen = NewPerso::Instance && NewPerso::Instance->m_InputStyle == NewPerso::InputStyle::MultiTouch;
    for (auto& r : m_LRenderer) if (r) r->SetOn(isSeen);
    for (auto& r : m_LSpriteRenderer) if (r) r->SetOn(isSeen);
}
DESCRIBE(TutoClicKeyboard, Component) { FIELDS(m_Hand, m_TimeToWait, m_TimeRepeat) }
DESCRIBE(TutoClicNextChapter, Component) { FIELDS(m_Hand, m_TargetHead, m_TimeToWait, m_TimeRepeat) }
DESCRIBE(RN_Hint, Component, IConfigurable) { FIELDS(m_LRenderer, m_LSpriteRenderer) }
DESCRIBE(RN_Tuto, RN_Hint) {}
DESCRIBE(RN_TutoRunnerPlatform, RN_Hint) {}
}
