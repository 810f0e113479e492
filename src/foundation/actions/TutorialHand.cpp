/*
 * Drives a pointing hand through handlers that the constructors attach to the events of
 * ActionDelegate. An update handler returns true while the action is still running. Appearing,
 * tapping and pressing work through the hand's animator; the two glides share Glide, which leaves
 * the timing to an inner interpolation made by ComputeAction. The handlers hold a bare pointer or
 * reference to their own action, so it must stay where it was built.
 */
#include "foundation/actions/TutorialHand.h"
#include "engine/objects/SceneObject.h"
#include "foundation/widgets/Layout.h"

namespace Veltrix::Duvorov {
using enum InterpolateFct::Equations;

ActionTutobase::ActionTutobase(SceneObject* hand) : m_Hand(hand), m_Anim(hand->Get<Animator>()) {}
ActionTutoAD::ActionTutoAD(SceneObject* hand, bool appear) : ActionTutobase(hand), m_Appear(appear)
{
    // A hand already going or gone is not told to go again.
    StartActionEvent += [this] { if (m_Anim && (m_Appear || !(IsIn("Disparition") || IsIn("Invisible")))) m_Anim->Trigger(m_Appear ? "Apparition" : "Disparition"); };
}
ActionTutoClic::ActionTutoClic(SceneObject* hand) : ActionTutobase(hand)
{
    StartActionEvent += [this] { if (m_Anim) m_Anim->Trigger("ClicRapide"); };
    DoActionEvent += [this] {
        if (!m_Anim) return false;
        // The state may not be entered at once after the trigger, so this first waits until it is
        // seen and then runs until it is left. Testing only the state could end the tap before it
        // began.
        if (m_HasStartClic) return IsIn("ClicRapide");
        m_HasStartClic = IsIn("ClicRapide");
        return true;
    };
}
ActionTutoClicDownUp::ActionTutoClicDownUp(SceneObject* hand, bool down) : ActionTutobase(hand), m_IsDown(down)
{
    StartActionEvent += [this] { if (m_Anim) m_Anim->SetBool("Drag", m_IsDown); };
    DoActionEvent += [this] { return m_Anim && !IsIn(m_IsDown ? "Down" : "Up"); };
}

// ---- gliding -------------------------------------------------------------------------------------------
// Shared by both: `now` reads where the hand is, for a glide without a start
template<class A> static void Glide(A& action, std::function<Vector3()> now)
{
    // With a known start the interpolation can be built now; otherwise it waits for the start
    // event, when the hand's place is read.
    if (!now) action.ComputeAction();
    action.StartActionEvent += [&action, now] {
        if (now) {
            action.m_StartPos = now();
            action.ComputeAction();
        }
        action.m_ActIntV->StartAction();
        if (!now) action.m_ActIntV->Update_LL();           // it jumps to its start at once
    };
    action.DoActionEvent += [&action] { return action.m_ActIntV->Update_LL(); };
    // Null when a glide without a given start is ended before it starts. Otherwise the end value
    // is reported, so a glide cut short puts the hand at its target.
    action.EndActionEvent += [&action] { if (action.m_ActIntV) action.m_ActIntV->EndAction(); };
}
ActionTutoMove::ActionTutoMove(SceneObject* hand, Vector3 start, Vector3 end, float speed) : ActionTutobase(hand), m_StartPos(start), m_EndPos(end), m_SpeedFactor(speed) { Glide(*this, nullptr); }
ActionTutoMove::ActionTutoMove(SceneObject* hand, Vector3 end, float speed) : ActionTutobase(hand), m_EndPos(end), m_SpeedFactor(speed)
{
    Glide(*this, [this] { return m_Hand ? m_Hand->Position() : m_EndPos; });
}
void ActionTutoMove::ComputeAction()
{
    // A distance of 25 with factor 1 takes 25 / 10 = 2.5 seconds, with factor 2 half that. The
    // factor must not be 0.
    float seconds = Distance(m_StartPos, m_EndPos) / (m_SpeedFactor * 10);
    m_ActIntV = std::make_shared<ActionInterpolateVec>(Linear, m_StartPos.XY(), m_EndPos.XY(), seconds);
    m_ActIntV->m_UpdateValue += [this] { if (m_Hand) m_Hand->SetPosition(WithZ(m_ActIntV->GetValue(), 0)); };
}
static GUIAnchor* AnchorOf(const Ref<SceneObject>& hand) { return hand ? hand->Get<GUIAnchor>() : nullptr; }
ActionTutoMoveAnchor::ActionTutoMoveAnchor(SceneObject* hand, Vector3 start, Vector3 end, float speed) : ActionTutobase(hand), m_StartPos(start), m_EndPos(end), m_SpeedFactor(speed) { Glide(*this, nullptr); }
ActionTutoMoveAnchor::ActionTutoMoveAnchor(SceneObject* hand, Vector3 end, float speed) : ActionTutobase(hand), m_EndPos(end), m_SpeedFactor(speed)
{
    Glide(*this, [this] { auto* anchor = AnchorOf(m_Hand); return anchor ? anchor->m_ViewportPosition : m_EndPos; });
}
void ActionTutoMoveAnchor::ComputeAction()
{
    m_ActIntV = std::make_shared<ActionInterpolateVec3>(Linear, m_StartPos, m_EndPos, 1.0f);
    m_ActIntV->m_UpdateValue += [this] { if (auto* anchor = AnchorOf(m_Hand)) anchor->m_ViewportPosition = m_ActIntV->GetValue(); };
}
}
