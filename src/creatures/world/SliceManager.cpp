/*
 * Turns a swipe into cuts. OnTouchDown opens it, and ManualUpdate hands the finger's last and
 * present pixels to ComputeSlice, which builds a stroke and a rectangle in the world and tries
 * joins, a rod, balls and blobs. canbeSlided keeps FloorScrollScript from reading the pointer
 * meanwhile. GestureIsChoose is shared with ScrollScript: an upright swipe, if nothing is decided
 * yet, ends here and is left to the pan.
 */
#include "creatures/world/SliceManager.h"
#include "creatures/NumFactory.h"
#include "creatures/actions/EatingActions.h"
#include "creatures/animation/FlashManager.h"
#include "creatures/effects/ItemEffects.h"
#include "shell/ProfileContextManager.h"
#include "creatures/world/FloorScrollScript.h"
#include "creatures/world/ScrollScript.h"
#include "engine/drawing/Camera.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/base/Format.h"
#include "engine/drawing/Particles.h"
#include "engine/base/Random.h"
#include "engine/objects/Scenes.h"
#include "foundation/geometry/MathUtil.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov {
RESETS(SliceManager::canbeSlided)
RESETS(SliceManager::GestureIsChoose)
RESETS(SliceManager::m_LastTimeSlice)

static bool SceneHas(const char* part) { return Scenes::Active() && Scenes::Active()->name.find(part) != std::string::npos; }
static Vector3 InWorld(Vector2 pixels, float depth = 0)
{
    auto* camera = Camera::Main();
    return camera ? camera->ScreenToWorld(WithZ(pixels, depth)) : Vector3{};
}
Vector3 SliceManager::TouchPoint() const { return InWorld(GetMyTouchPosition().XY(), 10); }

// ---- the gesture -------------------------------------------------------------------------------------------
void SliceManager::Start()
{
    // In a PreSchool scene the scroller is added but blocked, so its move returns zero.
    if (!SceneHas("WorldMap") && !m_ForbidScroll) object().Add<FloorScrollScript>()->m_BlocScroll = SceneHas("PreSchool");
    if (auto* drawing = Find("Drawing")) Destroy(drawing);
    ParticlePrefab = Content::Load<Template>("Slice/Particle_slice");
    object().GetOrAdd<SoundSource>();
    // Counts like a cut, so CutBalls splits no number in the first second.
    LastStart = Now();
}
void SliceManager::InitParticle()
{
    if (particle) Destroy(particle);
    if (ParticlePrefab) particle = Copy(ParticlePrefab, TouchPoint(), {}, &object());
}
void SliceManager::InitSlice()
{
    InitParticle();
    // Points crossed by an earlier swipe must not count in this one.
    for (auto* blob : FindAll<BT_Blob_Item>()) blob->m_LSelectedCutPoint.clear();
}
void SliceManager::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (!IsOn()) return;
    GestureIsChoose = false;
    isHold = true;
    _down = GetMyTouchPosition().XY();
    // Zero makes ComputeSlice begin at the finger instead of where the last swipe ended.
    m_LastMousePos = {};
    lastTouchID = m_ID;
    palms = Input::Touches();
    canbeSlided = true;
    InitSlice();
}
// Two fingers pan. A palm that was there before and lies still is none.
bool SliceManager::SecondFingerPlays() const
{
    constexpr float still = 0.5f;
    return std::ranges::any_of(Input::Touches(), [&](auto& t) {
        // A finger that was not there at the start plays at once; one that was must first move
        // more than 0.5 world units. Old and new position go through the same camera, so a moving
        // view does not make a palm play.
        auto palm = std::ranges::find(palms, t.finger, &Touch::finger);
        return t.finger != m_ID && (palm == palms.end() || Distance(InWorld(palm->position).XY(), InWorld(t.position).XY()) > still);
    });
}
void SliceManager::OnTouchOver()
{
    Touchable::OnTouchOver();
    if (!IsOn()) return;
    m_MousePos = InWorld(GetMyTouchPosition().XY());
    if (canbeSlided && particle) particle->SetPosition(TouchPoint());
}
void SliceManager::OnTouchUp()
{
    Touchable::OnTouchUp();
    EndStroke();
}
// Ends the trail and the hold but leaves canbeSlided set. ManualUpdate clears that when the
// touches and the button are gone or a second finger plays.
void SliceManager::EndStroke()
{
    if (particle) {                                        // what flies lives on for a moment
        if (auto* trail = particle->Below<Particles>()) trail->Stop();
        DestroyAfter(particle.get(), 1);
        // Without this, InitParticle would destroy the fading trail at once when the next swipe
        // begins.
        particle = nullptr;
    }
    isHold = false;
    m_LastMousePos = {};
}
void SliceManager::Disabled()
{
    EndStroke();
    canbeSlided = false;
}
void SliceManager::ManualUpdate()
{
    if (isHold && m_ID != lastTouchID) EndStroke();        // only the palm is left
    if (canbeSlided && isHold) {
        _up = GetMyTouchPosition().XY();
        ComputeSlice();
        // The next frame's stretch begins where this one ended, so a fast swipe leaves no gaps.
        _down = _up;
    }
    // With no touches the button alone keeps the swipe alive, as with a mouse; with touches it
    // lasts until a second finger plays.
    if (Input::Touches().empty() ? Input::ButtonHeld() : !SecondFingerPlays()) return;
    if (canbeSlided && isHold) OnTouchUp();
    canbeSlided = false;
}

// ---- cutting ----------------------------------------------------------------------------------------------------
void SliceManager::ComputeSlice()
{
    if (SecondFingerPlays()) return;
    auto down = InWorld(_down), up = InWorld(_up);
    // Keeps this start and yields that of the previous call; the two tell below whether the finger
    // goes right.
    float lastX = std::exchange(_LastP, down).x;
    if (m_LastMousePos == Vector3{}) m_LastMousePos = down;
    Vector2 low{std::min(up.x, down.x), std::min(up.y, down.y)}, high{std::max(up.x, down.x), std::max(up.y, down.y)};
    // Points up and left whatever way the finger went, so the angle lies between 90 and 180. From
    // (0, 0) to (0.1, 2) it is about 93, upright; to (1, 2) about 117, not.
    Vector3 way{low.x - high.x, high.y - low.y, 0};
    // Half a unit is added on each side, so even a level stretch has height: from (2, 3) to (4, 3)
    // it covers x 1.5 to 4.5 and y 2.5 to 3.5.
    r = {low.x - 0.5f, low.y - 0.5f, high.x - low.x + 1, high.y - low.y + 1};
    // This corner ends the stroke and begins the next one. On a level swipe to the right it is
    // where the frame began, so the stroke trails the finger by a frame.
    Vector2 corner{low.x, high.y};
    bool vertical = Distance(corner, m_MousePos.XY()) > 1 && way.Length() > 0.01f && ScrollScript::AngleIsVertical(std::atan2(way.y, way.x) * ToDegrees);
    if (vertical && !GestureIsChoose) {                    // the finger pans instead
        OnTouchUp();
        GestureIsChoose = true;
        return;
    }
    Stroke stroke{m_LastMousePos.XY(), corner, down.x > lastX, vertical, way};
    // The first kind that is cut stops the search, so one frame cuts joins, a rod or balls, not
    // several of these.
    bool cut = CutJoins() || CutRod(stroke) || CutBalls(stroke);
    // CutBlobs stands before the || and therefore runs even after another cut.
    cut = CutBlobs() || cut;
    if (cut) {
        SoundMgr::PlaySoundOnCam("Sound/Gameplay/INTNUM_Cut_" + std::to_string(Random::Shared().Int(1, 4)), 1);
        if (auto* status = ProfileContextManager::Status(); status && !Scenes::IsActive("ScIntroPuzzle")) status->KnowledgeIncrease("Slice");
        m_LastTimeSlice = Now();
    }
    m_LastMousePos = WithZ(corner, 0);
}
bool SliceManager::CutJoins()
{
    bool cut = false;
    for (auto* sign : FindAll<FXSnapScript>()) {
        if (!r.Contains(sign->object().Position().XY())) continue;
        Ref<BT_Generic_Item> upper = sign->m_Block1, lower = sign->m_Block2;
        // A join stays whole while either of its items is held.
        if ((upper && upper->m_IsTaken) || (lower && lower->m_IsTaken)) continue;
        if (upper) upper->DestroyJoint_Down();
        if (lower) lower->DestroyJoint_Up();
        for (auto* item : {upper.get(), lower.get()}) {
            if (!item) continue;
            // CutRod skips a rod until this time, so the swipe that parted two rods does not cut
            // them as well.
            item->m_NextAllowedSliceTime = Now() + Act_EatBlock::td1;
            item->SetTimedKinematic(0.1f);
            if (auto* rod = dynamic_cast<BT_TetriBlock_Item*>(item)) rod->RefreshCollider(0, true);
        }
        cut = true;
    }
    return cut;
}
// Without children the parent itself is the answer; at equal distance the earlier child wins.
static const SceneObject& ClosestChild(const SceneObject& parent, Vector2 point)
{
    const SceneObject* nearest = &parent;
    float best = 1e30f;
    for (auto* child : parent.Children()) if (float d = Distance(child->Position().XY(), point); d < best) {
        best = d;
        nearest = child;
    }
    return *nearest;
}
Vector3 SliceManager::findClosestPoint(const SceneObject& parent, Vector2 point) { return ClosestChild(parent, point).Position(); }
bool SliceManager::CutRod(const Stroke& s)
{
    if (s.vertical || !FlashManager::m_Instance) return false;
    // The loop runs over a copy, so it does not depend on what Slice does to the list.
    for (auto& body : std::vector(FlashManager::m_Instance->m_LTetriblock)) {
        auto* rod = body && body->object().Parent() ? body->object().Parent()->Get<BT_TetriBlock_Item>() : nullptr;
        if (!rod || !rod->object().IsActiveInTree() || rod->m_AllowOnlyMove || rod->m_IsTaken || rod->m_NextAllowedSliceTime > Now()) continue;
        auto* cuts = rod->object().Child("CutPointList");
        if (!cuts || cuts->Children().empty()) continue;
        auto first = cuts->Children().front()->Position().XY(), last = cuts->Children().back()->Position().XY();
        float side = s.rightward ? -0.5f : 0.5f;           // the edge that the finger reaches first
        Vector2 crossing;
        // The edge runs through the cut points, half a unit to the side and one unit longer at
        // both ends. Points at x = 3 from y = 1 to 4 give, for a swipe to the right, (2.5, 0) to
        // (2.5, 5).
        if (!MathUtil::IntersectSegmentSegment(crossing, {first.x + side, first.y - 1}, {last.x + side, last.y + 1}, s.from, s.to)) continue;
        // The count starts at one: if the point with index 1 is nearest, the call is Slice(2).
        rod->Slice(ClosestChild(*cuts, crossing).Index() + 1);
        return true;
    }
    return false;
}
// Between two digits: the higher ones keep their places, filled up with zeros
bool SliceManager::CutBalls(const Stroke& s)
{
    for (auto* link : FindAll<Ball_Link_Script>()) {
        auto *first = link->m_Ball1.get(), *second = link->m_Ball2.get();
        // A second must pass between two ball cuts, or one swipe could take a number apart at
        // several links.
        if (Now() <= LastStart + 1 || !first || !second || first->m_IsTaken || !r.Contains(link->object().Position().XY())) continue;
        int lower = 0;
        for (auto* ball = second; ball; ball = ball->m_FollowedBy.get()) lower += ball->m_Value;
        if (lower == 0) continue;                          // nothing would come off
        first->m_FollowedBy = nullptr;
        second->m_Follow = nullptr;
        for (auto* ball : second->Chain()) ball->SetPhysic(true);      // another finger may hold the number
        // 352 cut after the 3 gets a zero for the tens and one for the ones: 300 and 52 remain.
        // The loop ends by the power that the new ball carries, so each zero prefab must have its
        // own place set.
        for (auto* ball = first; ball->m_TenPow > 0;) {
            auto zero = Content::Load<Template>(Format("Prefab/Ball/{0}/Ball_0", PowerOfTen(ball->m_TenPow - 1)));
            auto* next = Copy(zero, first->object().Position(), {}, Find("World"))->Below<BT_Ball_Item>(true);
            NumFactory::LinkBall(next, ball);
            ball = next;
        }
        second->m_Link_Previous = nullptr;
        // Read before the link is destroyed, as Explode still needs it.
        auto centre = link->object().Position();
        Destroy(&link->object());
        Explode(s.way, centre, first, second);
        LastStart = Now();
        return true;
    }
    return false;
}
bool SliceManager::CutBlobs()
{
    bool cut = false;
    for (auto* blob : FindAll<BT_Blob_Item>()) {
        auto* border = blob->object().Child("CutPointList");
        if (!border || blob->m_IsTaken) continue;
        auto& crossed = blob->m_LSelectedCutPoint;
        for (auto* point : border->Children()) if (r.Contains(point->Position().XY())) {
            // A point counts once per swipe, however many frames the finger stays on it.
            if (std::ranges::find(crossed, point->Name(), &BT_Blob_Item::SelectedCutPoint::m_Name) == crossed.end()) crossed.push_back({point->Name(), Now()});
            // One point per blob and frame is enough; the marks add up over the swipe.
            break;
        }
        // The blob judges from the marks gathered so far; -1 means no complete cut. If both are
        // complete, the first one decides.
        int j = blob->GetSlicedColumn(), i = blob->GetSlicedRow(), x = blob->m_CoeffX, y = blob->m_CoeffY;
        auto at = blob->object().Position();
        float w = float(x) / 2, h = float(y) / 2;
        if (j != -1) {
            // The parts fill the old area exactly. A blob 4 wide and 3 high, cut at j = 1, gives a
            // 4 by 2 part with its centre 0.5 above the old one and a 4 by 1 part 1 below it.
            CreateBlob(x, y - j, at + Vector3{0, h - float(y - j) / 2, 0});
            CreateBlob(x, j, at + Vector3{0, float(j) / 2 - h, 0});
        } else if (i != -1) {
            // The same sideways: a width of 4 cut at i = 1 gives centres at -1.5 for the part 1
            // wide and 0.5 for the part 3 wide.
            CreateBlob(i, y, at + Vector3{float(i) / 2 - w, 0, 0});
            CreateBlob(x - i, y, at + Vector3{w - float(x - i) / 2, 0, 0});
        } else continue;
        crossed.clear();
        blob->Destroy(false);
        cut = true;
    }
    return cut;
}

// ---- results -----------------------------------------------------------------------------------------------------
void SliceManager::Explode(Vector3 v, Vector3 centre, BT_Ball_Item* b1, BT_Ball_Item* b2)
{
    // Swapping x and y turns a level swipe (-1, 0) into (0, -2), across the cut.
    auto u = Vector3{v.y, v.x, v.z}.Normalized() * 2;
    auto near = [&](BT_Ball_Item* b) { return b ? Distance(b->object().Position(), centre + u) : 1e30f; };
    // The first ball gets -u below. If it lies nearer to the u side, u is reversed, so the balls
    // part instead of flying through each other. A missing ball counts as very far away.
    if (near(b1) < near(b2)) u = -u;
    if (auto* body = b1 ? b1->object().Get<Body>() : nullptr) body->velocity = -u.XY();
    if (auto* body = b2 ? b2->object().Get<Body>() : nullptr) body->velocity = u.XY();
}
SceneObject* SliceManager::CreateBlob(int x, int y, Vector3 p)
{
    // A cut at the very edge leaves a part without size, and nothing is made for it.
    if (x == 0 || y == 0) return nullptr;
    // One column is an upright rod, placed by its lowest cell instead of its centre: 4 high around
    // p.y = 0 puts it at -1.5.
    if (x == 1) return Copy(Content::Load<Template>("Prefab/Block/1/Block" + std::to_string(y)), {p.x, p.y + 0.5f - float(y) / 2, p.z - 2});
    CopyPlace place;
    place.position = p;
    place.rotation = Vector3{};
    place.prepare = [&](SceneObject& made) {
        auto* blob = made.Below<BT_Blob_Item>(true);
        blob->m_CoeffX = x;
        blob->m_CoeffY = y;
        if (y != 1) return;                                // a single row is a lying rod
        // The blob's own parts are hidden, since the number body switched on below is drawn in
        // their place.
        for (auto* name : {"Shape", "Visage", "Ribbon"}) if (auto* part = blob->object().Child(name)) if (auto* drawn = part->Get<Renderer>()) drawn->SetOn(false);
        auto* body = made.Below<SWF_Numb>(true);
        if (!body) return;
        // The width is passed on in the name: x = 5 gives one ending in Le5. It is set before the
        // body is switched on.
        body->object().SetName("NumbGenerator/Output/Block/1/Le" + std::to_string(x));
        body->rot = true;
        body->SetOn(true);
    };
    return Copy(Content::Load<Template>("Prefab/Blob/Blob"), place);
}
DESCRIBE(SliceManager, Touchable) { FIELDS(isHold, m_ForbidScroll) }
}
