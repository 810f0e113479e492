/*
 * Runs the balls that make up a written number. The digits form a doubly linked chain: m_Follow
 * points to the next higher place, m_FollowedBy to the next lower, and questions about the whole
 * number walk it from the root. In physics steps the root bobs and each other ball steers towards
 * a spot beside its leader, unless a ball that isn't wandering stops them all. Taps are gathered
 * on one ball and, after a pause, replace the chain by two new ones. Folding instead cuts the
 * chain into separate flame balls.
 */
#include "creatures/items/BT_Ball_Item.h"
#include "creatures/NumFactory.h"
#include "creatures/actions/CreationActions.h"
#include "creatures/animation/FlashManager.h"
#include "creatures/effects/ItemEffects.h"
#include "creatures/rules/RlEat.h"
#include "creatures/world/SliceManager.h"
#include "creatures/world/WorldContent.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/drawing/Renderer.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Text.h"
#include "foundation/sound/SoundMgr.h"
#include <algorithm>

namespace Veltrix::Duvorov {
RESETS(BT_Ball_Item::tab)

// ---- the chain -------------------------------------------------------------------------------------------
BT_Ball_Item* BT_Ball_Item::GetRoot() const
{
    // A ball without a leader is its own root, so the result is never null. The walk ends only
    // because the links form no ring.
    auto* ball = const_cast<BT_Ball_Item*>(this);
    while (auto* leader = ball->m_Follow.get()) ball = leader;
    return ball;
}
BT_Ball_Item* BT_Ball_Item::GetLast() const
{
    auto* ball = const_cast<BT_Ball_Item*>(this);
    while (auto* next = ball->m_FollowedBy.get()) ball = next;
    return ball;
}
// Holds at least this ball. The result is a copy of the links, so callers may destroy or unlink
// balls while they go through it.
std::vector<BT_Ball_Item*> BT_Ball_Item::Chain() const
{
    std::vector<BT_Ball_Item*> all;
    for (auto* ball = GetRoot(); ball; ball = ball->m_FollowedBy.get()) all.push_back(ball);
    return all;
}
// Up means towards the lower places: in 345, starting at the 4, this gives 4 and 5, while
// GetItmRecursivlyDOWN gives 4 and 3.
BT_Generic_Item::Items BT_Ball_Item::GetItmRecursivlyUP()
{
    Items all;
    for (auto* ball = this; ball; ball = ball->m_FollowedBy.get()) all.push_back(ball);
    return all;
}
BT_Generic_Item::Items BT_Ball_Item::GetItmRecursivlyDOWN()
{
    Items all;
    for (auto* ball = this; ball; ball = ball->m_Follow.get()) all.push_back(ball);
    return all;
}
// Starts from the root, so each digit of a number gives the same sum.
int BT_Ball_Item::GetFullValue()
{
    int sum = 0;
    for (auto* ball : Chain()) sum += ball->GetWorth();
    return sum;
}
bool BT_Ball_Item::IsHoldRecurs() const { return std::ranges::any_of(Chain(), &BT_Ball_Item::isHold); }
bool BT_Ball_Item::AllIsWandering() const { return std::ranges::all_of(Chain(), &BT_Ball_Item::isWandering); }
void BT_Ball_Item::SetWanderingRecursivly(bool on) { for (auto* ball : Chain()) ball->isWandering = on; }
// Leaves out this ball itself, so that a ball which is already counting taps can take more of
// them.
bool BT_Ball_Item::BrotherIsSpliting() const { return std::ranges::any_of(Chain(), [&](auto* ball) { return ball != this && ball->m_IsSliting; }); }
void BT_Ball_Item::DestroyAllChain() { for (auto* ball : Chain()) ball->Destroy(false); }
std::vector<SceneObject*> BT_Ball_Item::GetLGo(BT_Ball_Item* ball, bool addLink)
{
    std::vector<SceneObject*> all;
    for (auto* b : ball->Chain()) {
        auto add = [&](auto& part) { if (addLink && part) all.push_back(&part->object()); };
        add(b->m_Head);
        add(b->m_Link_Next);
        add(b->m_Link_Previous);
        all.push_back(&b->TemplateObject());
    }
    return all;
}
std::shared_ptr<NumConfig> BT_Ball_Item::GenerateConfig() const
{
    auto record = std::make_shared<NumConfig>();
    record->Position = object().Position();
    record->NumT = NumType::BALL;                          // it may not have started yet
    // Each ball records the whole number here, but only the first repeats it in Value: for 345 the
    // first has 345 in both, the others 345 and 0.
    record->FullValue = const_cast<BT_Ball_Item*>(this)->GetFullValue();
    record->Value = m_Follow ? 0 : record->FullValue;      // the first ball's record builds the whole chain
    record->TenPower = m_Follow ? 0 : m_TenPow;
    record->Fold = IsFold;
    return record;
}

// ---- life ------------------------------------------------------------------------------------------------------
void BT_Ball_Item::ManualStart()
{
    m_NumType = NumType::BALL;
    // The rule manager marks a ball that is already set up; a second call must not add colliders,
    // rules and the click handler again.
    if (object().Get<RlMgr>()) return;
    m_ColliderPhysic = object().Get<BoxCollider>();
    m_ColliderTouch = object().Add<BallCollider>();
    m_ColliderTouch->trigger = true;
    m_ClickedUp += [this] { CountClick(); };
    if (m_RegisterToFlashMgr && FlashManager::m_Instance) FlashManager::m_Instance->Add(Animation());
    auto* rules = object().Add<RlMgr>();
    m_RlMgr = rules;
    rules->Add(std::make_shared<RlEat>(), -1);
    rules->Add(std::make_shared<RlDragNDrop>(), -1);
    StartPosition = object().Position();
    // With children present, the ball's own renderer is switched off; a ball without children
    // keeps it.
    if (auto* own = object().Children().empty() ? nullptr : object().Get<Renderer>()) own->SetOn(false);
    object().GetOrAdd<SoundSource>();
    ApplyRoot(nullptr);
    label = TemplateObject().Below<TextLabel>();
    if (label) label->text = std::to_string(m_Value);
}
void BT_Ball_Item::CustomUpdate()
{
    if (m_IsTaken) return;
    if (m_Value == 0 && !m_Follow) return Destroy(false);  // no number begins with a zero
    if (m_ColliderTouch) m_ColliderTouch->radius = 1.3f;
    if (m_ColliderPhysic) m_ColliderPhysic->SetOn(!m_Follow);          // the digits of one number don't push each other
    if (auto* drawn = Animation()) {
        drawn->isHead = bool(m_Link_Previous);
        if (label) {
            // Only the depth is taken from the drawing, so the label stays in its layer.
            auto at = label->object().Position();
            label->object().SetPosition({at.x, at.y, drawn->object().Position().z});
        }
    }
    if (!VanishIfDue()) UpdateClickCount();
}
void BT_Ball_Item::SetSWFAnimPos(Vector3 position) { if (auto* drawn = Animation()) drawn->object().SetPosition(position); }

// ---- motion ------------------------------------------------------------------------------------------------------
static void GatherBalls()                                  // every ball asks in every physics step
{
    static float gathered = -1;
    // The first ball to ask in a step stores the time and refills the list; the others find the
    // same time and leave. Starting at -1 lets a step at time 0 gather too.
    if (std::exchange(gathered, PhysicsNow()) == PhysicsNow()) return;
    BT_Ball_Item::tab.clear();
    for (auto* ball : WorldContent::All<BT_Ball_Item>()) BT_Ball_Item::tab.emplace_back(ball);
}
void BT_Ball_Item::PhysicsStep()
{
    GatherBalls();
    if (!m_Rigidbody) return;
    m_Rigidbody->velocity *= 0.99f;
    // One ball that isn't wandering, such as one that is counting taps, stops the whole chain.
    if (!AllIsWandering()) {
        m_Rigidbody->velocity = {};
        return;
    }
    FollowOrBob();
    auto at = object().Position();
    // A ball at rest keeps its last direction, which would otherwise shrink towards zero and leave
    // the head nothing to point along.
    if (at == LastPosition) return;
    // Half the old direction and half the new step: (1, 0) followed by a step of (0, 1) gives
    // (0.5, 0.5), so turns are smoothed.
    LastDirection = (LastDirection + (at - LastPosition)) * 0.5f;
    LastPosition = at;
}
void BT_Ball_Item::FollowOrBob()
{
    bool held = OneIsHold();
    // Each higher place lags a little in the wave, so the bobbing runs along the number.
    float wave = std::cos(2 * Now() - 0.125f * float(m_TenPow));
    auto* leader = m_Follow.get();
    if (!leader) {
        if (!held) m_Rigidbody->velocity.y += wave / 100;
        return;
    }
    auto at = object().Position().XY(), ahead = leader->object().Position().XY();
    // While the chain is held, a ball trails one unit from its leader on the side where it already
    // is. Otherwise it goes one unit to the right, so the digits line up in reading order.
    auto direction = held ? (at - ahead).Normalized() : Vector2{1, 0};
    if (direction == Vector2{}) return;
    // The speed that would reach the spot within one step. If a step lasts 0.02 s, a gap of 0.2
    // asks for 10, which the limit of 5 for a free chain halves without changing the direction.
    auto wanted = (ahead + direction - at) / PhysicsDuration();
    if (!held) wanted.y += 5 * wave;
    float limit = held ? 100 : 5, length = wanted.Length();
    m_Rigidbody->velocity = length > limit ? wanted * (limit / length) : wanted;
}
void BT_Ball_Item::SetPhysic(bool on)                      // a floating ball keeps its gravity
{
    auto* body = object().Get<Body>();
    // Read before the base call and put back after it, so whatever that call does to gravity
    // doesn't last.
    bool gravity = body && body->gravity;
    BT_Generic_Item::SetPhysic(on);
    if (body) body->gravity = gravity;
}
// Skips this ball but counts it in the result, since both lists of the callers begin with it.
int BT_Ball_Item::SetPhysicOfOthers(const Items& others, bool on)
{
    for (auto* ball : others) if (ball != this) {
        ball->SetPhysic(on);
        ball->ShowOnTop();
    }
    return int(others.size());
}
int BT_Ball_Item::SetPhysic_ChainUp(bool on, int) { return SetPhysicOfOthers(GetItmRecursivlyUP(), on); }
int BT_Ball_Item::SetPhysic_ChainDown(bool on, int) { return SetPhysicOfOthers(GetItmRecursivlyDOWN(), on); }

// ---- taps split the number: each takes one unit of the tapped place ------------------------------------------------
void BT_Ball_Item::CountClick()
{
    // Only one digit of a number gathers taps at a time, because its split replaces the whole
    // chain.
    if (BrotherIsSpliting()) return;
    ++m_ClickCount;
    // Each tap starts the wait anew, so a quick series counts as one split.
    m_ClickTimeStamp = Now();
    isWandering = false;
    m_IsSliting = true;
}
void BT_Ball_Item::UpdateClickCount()
{
    if (m_ClickCount == 0 || Now() - m_ClickTimeStamp <= m_ClickCountTimer) return;
    // Two taps on the 4 of 345 take 2 * 10 = 20 and leave 325. If the taps ask for the whole
    // number or more, nothing is split and only the count is reset.
    int taken = m_ClickCount * PowerOfTen(m_TenPow), full = GetFullValue();
    if (taken < full) {
        auto at = object().Position();
        auto part = [&](int value, float push) {
            auto* ball = NumFactory::Instance().Create<BT_Ball_Item>(value, at, IsFold);       // a basket that wants flames takes no others
            // The push goes to the last ball of each part, to the left for the rest and to the
            // right for what was taken.
            if (auto* body = ball->GetLast()->object().Get<Body>()) body->AddForce({push, 0});
            return ball;
        };
        part(full - taken, -10)->TouchUpTime = Now();      // what is left stays in the basket that held the number
        part(taken, 10);
        SliceManager::m_LastTimeSlice = Now();             // the parts touch, but nothing was wrong
        object().SetActive(false);
        DestroyAllChain();
    }
    // Reached with or without a split, so a number that stayed whole starts to wander again.
    m_ClickCount = 0;
    isWandering = true;
    m_IsSliting = false;
}
void BT_Ball_Item::PopOne()
{
    int full = GetTotalValueRecursivly(), unit = PowerOfTen(m_TenPow);
    // A zero has no unit to give, and something must remain: the 1 of 10 can't be popped, while
    // the 4 of 345 leaves 335 and pops 10.
    if (m_Value == 0 || full - unit < 1) return;
    auto at = object().Position() + Vector3{float(m_TenPow), 0, 0};
    auto* rest = Act_CreateBallList::Action(full - unit, at, IsFold);
    // The popped unit starts one below the rest and moves down, away from it. It takes its fold
    // state from the rest as built, not from this ball.
    auto* popped = Act_CreateBallList::Action(unit, at - Vector3{0, 1, 0}, rest->IsFold);
    if (auto* body = popped->object().Get<Body>()) body->velocity = {0, -2};
    DestroyAllChain();
}

// ---- flame balls -----------------------------------------------------------------------------------------------------
void BT_Ball_Item::Fold()
{
    IsFold = true;
    if (m_Head) ::Destroy(&m_Head->object());
    if (m_Tie) ::Destroy(&m_Tie->object());
    if (auto prefab = Content::Load<Template>("Osmose/Ball_Fire_Controller")) {
        auto* flames = Copy(prefab, object().Position());
        flames->Below<Ball_fire_controller>()->Setup(m_TenPow);
        flames->SetParent(&object());
    }
    if (auto* next = m_FollowedBy.get()) {
        next->Fold();
        next->m_Follow = nullptr;
        m_FollowedBy = nullptr;
        if (m_Link_Next) ::Destroy(&m_Link_Next->object());
        if (next->m_Value == 0) next->Destroy(false);      // at once: it would push the flame ball away
    }
}
// Rebuilds only the worth of this ball as an ordinary number. This ball is destroyed on the way,
// so callers must go on with the one returned.
BT_Ball_Item* BT_Ball_Item::UnFold()
{
    IsFold = false;
    auto* ball = NumFactory::Instance().Create<BT_Ball_Item>(GetWorth(), object().Position(), false);
    DestroyAllChain();
    return ball->GetFirst();
}

// ---- meeting others -----------------------------------------------------------------------------------------------------
void BT_Ball_Item::Collide(SceneObject& o)
{
    auto* other = o.Get<BT_Ball_Item>();
    // Only the first ball of another chain counts as met; its followers are passed over, so a
    // number isn't met once for each digit.
    if (!other || other == this || m_IsTaken || other->m_IsTaken || ChainContains(other) || other->m_Follow) return;
    // The sound is for a new meeting; a ball still on the list stays silent until TriggerEnded
    // takes it off.
    if (std::ranges::find(m_LIgnoringBall, other, &Ref<BT_Ball_Item>::get) == m_LIgnoringBall.end()) SoundMgr::PlaySoundOnCam("Sound/doing", 0.35f);
    m_LIgnoringBall.emplace_back(other);
}
void BT_Ball_Item::TriggerEnded(const Contact& c)
{
    BT_Generic_Item::TriggerEnded(c);
    auto* other = c.object().Get<BT_Ball_Item>();
    auto listed = std::ranges::find(m_LIgnoringBall, other, &Ref<BT_Ball_Item>::get);
    // The other object may be no ball at all. Then other is null and could match an empty entry,
    // so it is tested before anything is erased.
    if (other && listed != m_LIgnoringBall.end()) m_LIgnoringBall.erase(listed);
}
// Looks outside this ball's own chain and returns null if nothing is near enough. A ball at
// exactly the threshold still counts, and of two at the same distance the first one found stays.
BT_Ball_Item* BT_Ball_Item::getClosestBall(float threshold)
{
    BT_Ball_Item* nearest = nullptr;
    float best = threshold;
    auto chain = Chain();
    for (auto* ball : WorldContent::All<BT_Ball_Item>()) {
        float d = Distance(ball->object().Position(), object().Position());
        if (std::ranges::count(chain, ball) || d > best || (nearest && d == best)) continue;
        nearest = ball;
        best = d;
    }
    return nearest;
}
Vector3 BT_Ball_Item::Separation() const
{
    Vector3 sum;
    for (auto& ball : tab) {
        // The list dates from the last gathering, so a ball in it may be gone by now.
        if (!ball || ball == this) continue;
        auto away = object().Position() - ball->object().Position();
        // Balls of the same chain count too. The differences are added at full length: a neighbour
        // 1 to the left adds (1, 0, 0), one 2 or more away adds nothing.
        if (away.Length() < 2) sum += away;
    }
    return sum;
}

// The ball must be set before this call, as its place picks the picture: the hundreds take
// osm_tete2.
void PositionSync::SetupHead()
{
    auto* drawn = object().Get<Renderer>();
    if (ball && drawn) drawn->OwnMaterial().picture = Content::Load<Picture>("Osmose/Head/osm_tete" + std::to_string(ball->m_TenPow));
}
void PositionSync::Frame()
{
    if (!ball) return ::Destroy(&object());
    auto at = ball->object().Position();
    auto* drawn = ball->Animation();
    object().SetPosition({at.x, at.y, at.z + (drawn ? drawn->object().Position().z : 0) + 4.999f});
    auto d = ball->LastDirection.Normalized();
    // While held, the head points along the smoothed path: upwards gives 0, to the right -90.
    // Otherwise 90 turns it left, away from the digits that line up on the right.
    object().SetAngle(ball->IsHoldRecurs() ? -std::atan2(d.x, d.y) * ToDegrees : 90);
}
DESCRIBE(PositionSync, Component) { FIELDS(ball) }
DESCRIBE(BT_Ball_Item, BT_Generic_Item) { FIELDS(m_Follow, m_FollowedBy, IsFold, m_RegisterToFlashMgr, m_ClickCountTimer, m_Head, m_Tie) }
}
