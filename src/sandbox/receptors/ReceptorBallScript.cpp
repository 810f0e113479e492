#include "sandbox/receptors/ReceptorBallScript.h"
#include "creatures/NumFactory.h"
#include "engine/base/Clock.h"
#include "foundation/scene/SceneObjectExtension.h"

namespace Veltrix::Duvorov::Core::Furniture::Receptor {
static BT_Ball_Item* BallOf(const Contact& c) { return c.otherBody ? c.otherBody->object().Get<BT_Ball_Item>() : nullptr; }

// ---- catching ---------------------------------------------------------------------------------------------
void ReceptorBallCatcher::EnableCollider(bool enabled, float delay)
{
    m_Value = enabled;
    m_Delay = delay;
    m_TimeStart = Now();
    m_ComputeValue = true;
    ComputeColliderState();
}
void ReceptorBallCatcher::ComputeColliderState()
{
    if (!m_ComputeValue || Now() - m_TimeStart <= m_Delay) return;
    m_ComputeValue = false;
    if (auto* mouth = object().Get<Collider>()) mouth->SetOn(m_Value);
}
void ReceptorBallCatcher::TriggerLasts(const Contact& c)
{
    auto* ball = BallOf(c);
    if (ball && !ball->IsHoldRecurs() && m_ReceptorBall) m_ReceptorBall->CatchBall(*ball);
}
// The right one, whenever a finger has moved or made it. Another only when a hand has let go of or thrown it just now, or has made
// it here: half of what falls out of a pad or sleeve would land in some other one's nest, and who was laid aside only floats by.
bool ReceptorBallScript::Expects(BT_Ball_Item& ball) const
{
    constexpr float onItsWay = 4, near = 2;
    if (!ball.WasMoved()) return false;
    if (ball.GetFullValue() == m_NeededNumb && NumFitWithReceptor(&ball)) return true;
    bool isNew = std::ranges::any_of(ball.Chain(), [](auto* digit) { return digit->TouchUpTime != 0 && Now() < digit->TouchUpTime + onItsWay; });
    return isNew && (ball.m_Draged || Distance(ball.StartPosition.XY(), object().Position().XY()) < near);
}
// Neighbours hang within reach of each other: the nearest one takes it, and none what lies in another
bool ReceptorBallScript::LeavesToAnother(BT_Ball_Item& ball) const
{
    auto away = [&](auto* nest) { return Distance(nest->object().Position().XY(), ball.object().Position().XY()); };
    return std::ranges::any_of(FindAll<ReceptorBallScript>(), [&](auto* other) {
        return other != this && (other->m_Num == &ball || (!other->m_Num && away(other) < away(this) && other->Expects(ball)));
    });
}
void ReceptorBallScript::CatchBall(BT_Ball_Item& ball)
{
    if (m_Num || ball.IsHoldRecurs() || ball.m_Follow || ball.m_IsTaken || !Expects(ball) || LeavesToAnother(ball)) return;
    m_Num = &ball;
    m_BallCatcher->EnableCollider(false, 0);
    Stick();
    m_FireController->Display(false);
    if (swungAt < 0) hangsAt = object().Position();
    swungAt = Now();
}
// Who only floats by stays out: the right one would join it there
static void LeadPast(BT_Ball_Item& ball, Vector3 nest)
{
    constexpr float pace = 2;
    if (auto* body = ball.GetRoot()->object().Get<Body>()) body->velocity = (ball.object().Position() - nest).XY().Normalized() * pace;
}
void ReceptorBallScript::Sway()                            // on its cord
{
    constexpr float cord = 2, degrees = 3, duration = 2, swings = 3;
    if (swungAt < 0) return;
    float t = std::min((Now() - swungAt) / duration, 1.0f), angle = degrees * (1 - t) * std::sin(t * swings * 2 * Pi);
    object().SetAngle(angle);
    object().SetPosition(hangsAt + Vector3{cord * std::sin(angle * ToRadians), 0, 0});
    if (t == 1) swungAt = -1;
}
void ReceptorBallScript::Stick()                           // its first digit is held, the others trail to the right
{
    float trail = float(m_Num->GetItmListAndMe().size()) - 1;
    m_Num->object().SetPosition(m_StickPoint->Position() - Vector3{trail / 2, 0, 0});
    if (auto* body = m_Num->object().Get<Body>()) body->velocity = {};
}
void ReceptorBallScript::Frame()
{
    Sway();
    if (!m_Num) {
        if (!m_BallCatcher->IsEnable()) Reset();           // it was merged or cut in its place
    } else if (!m_Num->IsHoldRecurs()) {
        if (NumFitWithReceptor(m_Num.get())) Stick();
        else if (swungAt < 0) LeadPast(static_cast<BT_Ball_Item&>(*m_Num), object().Position());         // thrown off, it bounced back
    }
}

// ---- the verdict ------------------------------------------------------------------------------------------
void ReceptorBallScript::TriggerLasts(const Contact& c)
{
    if (Holds(c)) return ComputeTest();
    auto* digit = BallOf(c);
    auto* ball = digit ? digit->GetRoot() : nullptr;
    if (ball && ball != m_Num.get() && !ball->IsHoldRecurs() && !Expects(*ball) && !LeavesToAnother(*ball)) LeadPast(*digit, object().Position());
}
void ReceptorBallScript::TriggerEnded(const Contact& c) { if (Holds(c)) Reset(); }
void ReceptorBallScript::Reset()
{
    ReceptorBase::Reset();
    m_FireController->Display(true);
    m_BallCatcher->EnableCollider(true, 0.2f);
}
void ReceptorBallScript::SetChecker(bool valid)
{
    for (auto* effect : {m_FireworkLoop.get(), m_Firework.get()}) if (effect) { if (valid) effect->Play(); else effect->Stop(); }
    if (valid) ComponentExtension::PlaySound(*this, "Sound/marimba1");
    m_IsValide = valid;
}
bool ReceptorBallScript::NumFitWithReceptor(const BT_Generic_Item* item) const
{
    auto* ball = dynamic_cast<const BT_Ball_Item*>(item);
    if (!ball || !ReceptorBase::NumFitWithReceptor(item)) return false;
    if (m_TenPow > 0) return ball->m_TenPow == m_TenPow && ball->IsFold;
    return m_TenPow < 0 || std::abs(m_NeededNumb) < 10 || !ball->IsFold;
}
void ReceptorBallScript::ComputeConfiguration()
{
    SceneObjectExtension::ClearAllChild(m_FireController->object());
    m_FireController->Setup(m_TenPow);
    m_Text->text = std::to_string(m_NeededNumb);
}

DESCRIBE(ReceptorBallCatcher, Component) { FIELDS(m_ReceptorBall, m_Value) }
DESCRIBE(ReceptorBallScript, ReceptorBase) { FIELDS(m_BallCatcher, m_StickPoint, m_FireController, m_FireworkLoop, m_Firework, m_Text) }
}
