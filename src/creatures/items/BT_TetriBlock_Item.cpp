/*
 * Drives a rod and the stack it belongs to: start-up, falling, turning, and cutting or folding
 * into new creatures. The top rod, found by GetRoot, speaks for the stack: its full value, whole
 * height and middle are worked out from there, and the rods below follow through their joints.
 * CustomUpdate first removes what has fallen or run out of time, then resizes the colliders, then
 * turns a rod that has none joined above it. Slice and OnDoubleTouchDown queue the actions that
 * create the replacements and then destroy the rod.
 */
#include "creatures/items/BT_TetriBlock_Item.h"
#include "creatures/Neighbours.h"
#include "creatures/NumFactory.h"
#include "creatures/Voice.h"
#include "creatures/actions/CreationActions.h"
#include "creatures/actions/EatingActions.h"
#include "creatures/animation/FlashManager.h"
#include "creatures/effects/ItemEffects.h"
#include "creatures/items/CustomFixedJoint.h"
#include "creatures/rules/RlEat.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "shell/ProfileContextManager.h"
#include "engine/drawing/Camera.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Scenes.h"
#include "engine/device/Sound.h"
#include "foundation/actions/InterpolateFct.h"
#include "foundation/sound/SoundMgr.h"
#include "foundation/utilities/BugFix.h"

namespace Veltrix::Duvorov {
// ---- start -------------------------------------------------------------------------------------------
void BT_TetriBlock_Item::ManualStart()
{
    // m_ColliderTouch marks a rod as started, so the later call from Start changes nothing.
    if (m_ColliderTouch) return;                           // a device that puts a new rod under the finger starts it itself
    StartTime = Now();
    m_NumType = NumType::BLOC;
    // Fetched before the second BoxCollider is added, so that the template's solid box and the
    // touch box are not mixed up.
    m_ColliderPhysic = object().Get<BoxCollider>();
    m_ColliderTouch = object().Add<BoxCollider>();
    m_ColliderTouch->trigger = true;
    if (FlashManager::m_Instance) FlashManager::m_Instance->Add(Animation());
    InitRules();
    StartPosition = object().Position();
    if (auto* own = object().Children().empty() ? nullptr : object().Get<Renderer>()) own->SetOn(false);
    object().GetOrAdd<SoundSource>();
    CreateCutPoint();
    ApplyRoot(nullptr);
    if (m_TenPow >= 1) AddFlame();
}
void BT_TetriBlock_Item::InitRules()
{
    if (object().Get<RlMgr>()) return;
    m_RlMgr = object().Add<RlMgr>();
    CompleteRules();
}
void BT_TetriBlock_Item::CompleteRules()
{
    if (!m_RlMgr) return;
    // Adds what is missing, so a repeated call gives no second copy of a rule.
    if (!m_RlMgr->GetRule<RlEat>()) m_RlMgr->Add(std::make_shared<RlEat>(), 0);
    if (!m_RlMgr->GetRule<RlDragNDrop>()) m_RlMgr->Add(std::make_shared<RlDragNDrop>(), -1);
}
// Rods of tens and more wear a flame on their head
void BT_TetriBlock_Item::AddFlame()
{
    if (auto* old = object().Child("Fire")) ::Destroy(old);
    auto prefab = Content::Load<Template>("Prefab/Fire");
    auto picture = Content::Load<Picture>(Format("NumbGenerator/Input/Block/{0}/fl{1:00}", PowerOfTen(m_TenPow), m_Value));
    if (!prefab || !picture) return;
    auto* fire = Copy(prefab, object().Position());
    fire->SetName("Fire2");
    fire->SetParent(&object());
    fire->SetLocalScale({1, 1 / object().LocalScale().y, 1});          // the rod is stretched, its flame is not
    fire->SetPosition(TemplateObject().Position() + Vector3{0, float(m_Value), -3});
    auto* drawn = fire->Below<Renderer>(true);
    if (!drawn) return;
    drawn->SetOn(true);
    auto material = std::make_shared<Material>();
    material->picture = picture;
    drawn->material = material;
    drawn->object().SetLocalScale({1.28f * float(picture->Width()) / float(picture->Height()), 1.28f, 1});
    drawn->object().Add<AutoRotate>();
}

// ---- the stack ------------------------------------------------------------------------------------------
BT_TetriBlock_Item* BT_TetriBlock_Item::GetRoot() const
{
    auto* rod = const_cast<BT_TetriBlock_Item*>(this);
    for (int i = 0; i < 1000; ++i) {
        // The cast relies on stacks made of rods alone, with no other kind of item linked above
        // one.
        auto* above = static_cast<BT_TetriBlock_Item*>(rod->m_TetriFrom.get());
        if (!above) return rod;
        rod = above;
    }
    BugFix::ReportOnce("BT_TetriBlock_Item.GetRoot", "Crash Avoided !!!!!!!");
    return rod;
}
int BT_TetriBlock_Item::GetFullValue()
{
    int sum = 0, count = 0;
    for (BT_Generic_Item* rod = GetRoot(); rod; rod = rod->m_TetriTo.get()) {
        // A chain of more than 1000 rods points to a ring; the answer is then 0 and not a partial
        // sum.
        if (++count > 1000) {
            Log::Info("Crash avoided in GetFullValue()!");
            return 0;
        }
        sum += rod->GetWorth();
    }
    return sum;
}
int BT_TetriBlock_Item::GetHeight() const { return GetRoot()->GetHeightDown(); }
int BT_TetriBlock_Item::GetHeightDown() const
{
    int cells = 0, count = 0;
    for (const BT_Generic_Item* rod = this; rod && count < 1000; rod = rod->m_TetriTo.get(), ++count) cells += std::abs(rod->m_Value);
    return cells;
}
bool BT_TetriBlock_Item::IsHoldRecurs() const
{
    int count = 0;
    for (const BT_Generic_Item* rod = GetRoot(); rod && count < 1000; rod = rod->m_TetriTo.get(), ++count) if (rod->isHold) return true;
    return false;
}
// The whole list is collected before the first rod goes, so the loop does not depend on the links
// of destroyed rods.
void BT_TetriBlock_Item::DestroyAllChain() { for (auto* rod : GetRoot()->GetItmRecursivlyDOWN()) rod->Destroy(false); }
Vector3 BT_TetriBlock_Item::ComputeCenterPosition() const
{
    auto* root = GetRoot();
    // Half the root's length up from its centre is the top, and half the stack down again is the
    // middle: 3 over 5 gives (3 - 8) / 2 = -2.5. The offset turns with the root.
    auto at = root->object().Position() + root->object().DirectionToWorld({0, float(std::abs(root->m_Value) - root->GetHeightDown()) * 0.5f, 0});
    return {at.x, at.y, -10};
}

// ---- per frame ----------------------------------------------------------------------------------------------
void BT_TetriBlock_Item::CustomUpdate()
{
    // True from either check means that the rod has been destroyed, so nothing below may run.
    if (m_IsTaken || RemoveIfFallen() || VanishIfDue()) return;
    RefreshCollider(0, false);
    if (m_JoinedFrom) {                                    // its stack turns it
        // Following the stack's angle keeps a right starting point: in the first update after the
        // joint is gone, InitRotInterpol turns the rod from here back to 0.
        TargetRotation = object().Angle();
        RotStartTime = -1;
        wasJoined = true;
    } else {
        if (std::exchange(wasJoined, false)) InitRotInterpol(0, false);
        Turn();
    }
    if (!m_CenterPicto) return;
    m_CenterPicto->SetActive(isHold && Scenes::IsActive("ScPuzzle"));
    if (m_JoinedFrom) return ::Destroy(m_CenterPicto);
    if (m_TetriTo) m_CenterPicto->SetPosition(WithZ(ComputeCenterPosition().XY(), m_CenterPicto->Position().z));
}
static bool StandOnFloor(BT_TetriBlock_Item& root, SceneObject& ground)
{
    auto* floor = ground.Get<Collider>();
    auto at = root.object().Position();
    if (!floor || at.x < floor->WorldBounds().min.x || at.x > floor->WorldBounds().max.x) return false;
    // Puts the foot of the stack on the top of the floor. With that at 0 and 3 over 5, the root's
    // centre belongs at 8 - 1.5 = 6.5, and the whole stack moves by the difference.
    float rise = floor->WorldBounds().max.y + float(root.GetHeightDown()) - float(std::abs(root.m_Value)) * 0.5f - at.y;
    for (auto* rod : root.GetItmRecursivlyDOWN()) {
        rod->object().Move({0, rise, 0});
        if (rod->m_Rigidbody) rod->m_Rigidbody->velocity = {};
    }
    return true;
}
bool BT_TetriBlock_Item::RemoveIfFallen()
{
    if (!gFloor) gFloor = Find("Cube_Down");
    auto* root = GetRoot();
    // Measured at the top of the stack, which has to sink to less than 0.2 above the floor's
    // centre plus 0.5. A held stack is spared.
    if (!gFloor || root->object().Position().y + float(std::abs(root->m_Value)) * 0.5f >= gFloor->Position().y + 0.5f + 0.2f || IsHoldRecurs()) return false;
    bool isNeeded = Scenes::IsActive("ScIntroPuzzle");     // the first lesson waits for it
    // The destructor is told the full value while the stack is still linked. Without one, the
    // stack is set back on the floor, or destroyed if it lies beside it; in the lesson's scene it
    // is kept either way.
    if (IToolBox_Destructor::Instance && !isNeeded) IToolBox_Destructor::Instance->RemoveValue(GetFullValue());
    else if (StandOnFloor(*root, *gFloor) || isNeeded) return false;                  // no pipe takes it back: it was only put down too low
    DestroyAllChain();
    return true;
}
// One solid box and one touch area for each stack, both on its top rod
void BT_TetriBlock_Item::RefreshCollider(int more, bool force)
{
    AddingFloorPatch();
    float own = object().LocalScale().y, below = float(more + GetHeightDown() - std::abs(m_Value));
    // The box is measured in the rod's own stretched units, hence the divisions by own. A scale of
    // 3 with 5 cells below gives 8 / 3 and -5 / 6, which the scale turns into 8 and -2.5.
    float height = (own + below) / own, centre = -below / (2 * own);
    if (auto* solid = static_cast<BoxCollider*>(m_ColliderPhysic.get()); solid && !(below == 0 && force)) {
        solid->size.y = height;
        solid->centre.y = centre;
    }
    auto* touch = m_ColliderTouch.get();
    if (!touch) return;
    bool tall = own + below > 10;
    // Sideways the box runs from -0.5 to marginX + 0.5, so the margin lies on one side. Up to 10
    // cells it covers this rod plus marginY; beyond that it spans the stack without a vertical
    // margin.
    touch->size = {marginX + 1, tall ? height : marginY / own + 1, 0.5f};
    touch->centre = {marginX * 0.5f, tall ? centre : 0, 0};
    touch->SetOn(!m_JoinedFrom);
}
void BT_TetriBlock_Item::AddingFloorPatch()
{
    auto* camera = Camera::Main();
    // The margins grow with the camera's size and are worked out again when it changes: a size of
    // 10 gives 1.65 for marginY and about 0.57 for marginX.
    if (!camera || camera->size == m_LastOffset) return;
    m_LastOffset = camera->size;
    marginY = camera->size * 1.32f * 0.125f;
    marginX = camera->size * 0.057142857f;
}

// ---- turning -----------------------------------------------------------------------------------------------------
void BT_TetriBlock_Item::RotateAllBlock(Vector3 centre, float angle)
{
    float a = angle * ToRadians;
    auto from = object().Position() - centre;
    // z is kept, because from.z is added back to the centre's own. A rod 2 above the centre,
    // turned by 90, ends 2 to the left of it.
    object().SetPosition(centre + Vector3{from.x * std::cos(a) - from.y * std::sin(a), from.x * std::sin(a) + from.y * std::cos(a), from.z});
    object().SetRotation(object().Rotation() + Vector3{0, 0, angle});
}
static void TurnUpright(BT_TetriBlock_Item& rod)           // around the middle of its stack
{
    auto centre = rod.ComputeCenterPosition();
    rod.RotateAllBlock(centre, -rod.object().Angle());
}
Vector3 BT_TetriBlock_Item::UprightPosition() const
{
    auto centre = ComputeCenterPosition();
    return {centre.x, centre.y + float(GetHeightDown() - std::abs(m_Value)) * 0.5f, object().Position().z};
}
void BT_TetriBlock_Item::Turn()
{
    float angle = TargetRotation;
    if (RotStartTime != -1) {
        float t = (Now() - RotStartTime) / RotDuration;
        if (t >= 1) RotStartTime = -1;
        angle = InterpolateFct::ElasticEaseOut(std::min(t, 1.0f), TargetRotationOld, TargetRotation - TargetRotationOld, 1);
    } else if (!isHold || (TargetRotation == 0 && object().Angle() == 0)) return;
    bool dragged = isHold && m_RlMgr && m_RlMgr->m_Current;
    if (dragged) object().SetRotation({});                 // the drag has just put it where it would stand upright
    else TurnUpright(*this);
    // The rod has been brought upright first and now gets the full angle, so no error adds up from
    // frame to frame.
    RotateAllBlock(ComputeCenterPosition(), angle);
    if (Joint()) Joint()->UpdatePosition();
}
void BT_TetriBlock_Item::InitRotInterpol(float angle, bool immediate)
{
    // Written as -90 so that a turn from 0 takes the short way.
    if (angle == 270) angle = -90;
    if (TargetRotation == angle || m_JoinedFrom) return;
    TargetRotationOld = object().Angle();
    if (immediate) {
        RotateAllBlock(ComputeCenterPosition(), angle - TargetRotationOld);
        RotStartTime = -1;
    } else {
        // From 350 the turn to 0 starts at -10 and covers 10 degrees, not 350.
        if (TargetRotationOld > 180) TargetRotationOld -= 360;
        RotStartTime = Now();
    }
    TargetRotation = angle;
}

// ---- folding --------------------------------------------------------------------------------------------------------
void BT_TetriBlock_Item::OnDoubleTouchDown()
{
    bool isFree = !m_IsTaken && m_CellsToCome == 0 && !m_TetriFrom && !m_TetriTo && !isHold;
    if (m_Value != 10 || !isFree || m_AllowOnlyMove || !Neighbours::PowerIsWanted || !Neighbours::PowerIsWanted(m_TenPow + 1)) return;
    // A rod of 10 reaches 5 down from its centre, so 4.5 down is the middle of its lowest cell,
    // where the new creature of value 1 is put.
    auto foot = object().Position() - Vector3{0, 4.5f, 0};
    ShowParticulesSlice(foot);
    SoundMgr::PlaySoundOnCam("Sound/feeClochette", 0.4f);
    Voice::Say({std::to_string(GetWorth())}, Voice::Option::BASE);
    NumSceneDirectoryServices::Actions()->Add(std::make_shared<Act_CreateNumb>(1, foot, m_TenPow + 1));
    Destroy(false);
}

// ---- cutting ---------------------------------------------------------------------------------------------------------
void BT_TetriBlock_Item::Slice(int firstpart)
{
    if (m_Value < 2 || m_AllowOnlyMove || m_IsTaken || firstpart < 1 || firstpart >= m_Value) return;
    if (ITutoSlice::Instance) ITutoSlice::Instance->Restore();
    for (auto* rod : GetItmListAndMe()) {
        // The whole stack, this rod included, is frozen for td1, and its next allowed slice time
        // moves by the same span.
        rod->SetTimedKinematic(Act_EatBlock::td1);
        rod->m_NextAllowedSliceTime = Now() + Act_EatBlock::td1;
    }
    // GetValueRecursivlyUP contains this rod, so its worth is taken off. Cutting 5 at 2, with 3 on
    // top and 4 below, gives full 12, above 3 + 8 - 5 = 6, and 6 left.
    int full = GetFullValue(), above = (m_Value - firstpart) * PowerOfTen(m_TenPow) + GetValueRecursivlyUP() - GetWorth();
    if (Random::Shared().Int(0, 3) == 0) {                 // the ladder's scissors cut by themselves, while the sum is being said that has led to them
        auto say = IGooseBoard::Instance && Voice::IsSaying(full) ? &Voice::SayNext : &Voice::Say;
        say({std::to_string(full), "MINUS", std::to_string(above), std::to_string(full - above)}, Nimbal::DorazoZentenceToSpeech::Option::BASE, full, -above);
    }
    DeclareKnowledgeSubstraction(full, above);
    // Looked up before the release below, while rodBelow and rodAbove are read after it and so
    // hold the links that the release has left.
    auto* absorbed = m_FixedFXSnap ? m_TetriFrom.get() : nullptr;
    if (auto* dragged = finddragged(this)) dragged->OnTouchUp();

    auto* rodBelow = m_TetriTo.get();
    auto* rodAbove = m_TetriFrom.get();
    auto at = object().Position();
    float foot = at.y + 0.5f - float(m_Value) * 0.5f;
    ShowParticulesSlice({at.x, foot + float(firstpart), at.z});
    // The lower piece comes first, since firstpart counts cells from the foot.
    auto pieces = std::make_shared<Act_CreateNumbList>(std::vector{firstpart, m_Value - firstpart}, Vector3{at.x, foot, at.z}, rodBelow, rodAbove, m_TenPow, false);
    auto* manager = NumSceneDirectoryServices::Actions();
    manager->Add(pieces);
    if (absorbed) manager->Add(std::make_shared<Act_EatBlockLauncher>(absorbed, *pieces, nullptr, rodAbove, true));
    Destroy(false);
}
void BT_TetriBlock_Item::DeclareKnowledgeSubstraction(int a, int b) { ProfileStatusManager::Count("Substraction", a, b); }
void BT_TetriBlock_Item::ShowParticulesSlice(Vector3 point)
{
    // Lower z is nearer the viewer, so the smoke shows in front of the cut.
    if (auto smoke = Content::Load<Template>("Prefab/FX/SmokeSlice")) Copy(smoke, point - Vector3{0, 0, 1}, {270, 0, 0});
}
DESCRIBE(BT_TetriBlock_Item, BT_Generic_Item) { FIELDS(m_AllowOnlyMove, m_CenterPicto) }
}
