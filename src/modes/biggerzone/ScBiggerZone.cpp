/*
 * Steers the camera of the tower game by the tallest rod. In a frame where no rod is held, Frame
 * measures the towers, Work updates the height history and the state and, mostly through
 * ChooseTarget, sets a camera position and size, and MoveCamera glides towards them. The gliding
 * lasts only a second after Follow, so a new target stays invisible until something calls it.
 */
#include "modes/biggerzone/ScBiggerZone.h"
#include "engine/Engine.h"
#include "engine/drawing/Camera.h"
#include "foundation/touch/TouchManager.h"
#include "foundation/utilities/Routines.h"
#include "modes/biggerzone/BiggerZoneControls.h"
#include "modes/biggerzone/GoalBiggerZone.h"
#include "shell/ProfileContextManager.h"
#include <algorithm>

namespace Veltrix::Duvorov {
using Rods = std::vector<Ref<BT_TetriBlock_Item>>;
constexpr float FloorSize = 8, FollowTime = 1, Headroom = 2.6f, Sky = 3.2f;
constexpr int FirstOutOfSight = 15;                        // the view from the ground shows 16 units
static PerFrameFuncCache<Rods> m_CachedListOfTetriBlocks([] {
    Rods rods;
    for (auto& t : TouchManager::m_LTouchable) if (auto* rod = dynamic_cast<BT_TetriBlock_Item*>(t.get())) rods.emplace_back(rod);
    return rods;
});
static PerFrameFuncCache<Ref<BT_TetriBlock_Item>> m_CachedBiggestMozzle([] { return Ref<BT_TetriBlock_Item>(ScBiggerZone::FindBiggestMozzle()); });
RESETS(ScBiggerZone::Instance)

// ---- the tallest rod ---------------------------------------------------------------------------------------
const Rods& ScBiggerZone::Global_LTetriBlock_Item() { return m_CachedListOfTetriBlocks.Value(); }
BT_TetriBlock_Item* ScBiggerZone::getBiggerMozzle() { return m_CachedBiggestMozzle.Value().get(); }
BT_TetriBlock_Item* ScBiggerZone::FindBiggestMozzle()
{
    BT_TetriBlock_Item* biggest = nullptr;
    int most = 0;
    // The comparison is strict: of two equally tall rods the first in the list wins, and without a
    // rod of at least 1 the result is null, which GetBiggestFullValue turns into 0.
    for (auto& rod : Global_LTetriBlock_Item())
        if (rod && !rod->m_IsTaken && rod->GetFullValue() > most) {
            most = rod->GetFullValue();
            biggest = rod.get();
        }
    return biggest;
}
float ScBiggerZone::GetBiggestFullValue()
{
    auto* rod = m_CachedBiggestMozzle.Value().get();
    return rod ? float(rod->GetFullValue()) : 0;
}
bool ScBiggerZone::OneIsHold() { return std::ranges::any_of(Global_LTetriBlock_Item(), [](auto& rod) { return rod && rod->isHold; }); }
// The position is the rod's middle: a root of 4 centred at 6 ends at 8.05.
static float Top(const BT_TetriBlock_Item& root) { return root.object().Position().y + float(root.m_Value) * 0.5f + 0.05f; }      // they sink in a little
// Of those that stand on the ground: what falls, or waits on the shelf, is no tower
BT_TetriBlock_Item* ScBiggerZone::getHigherBloc(bool notHeld)
{
    BT_TetriBlock_Item* highest = nullptr;
    for (auto& rod : Global_LTetriBlock_Item()) {
        if (!rod || rod->m_IsTaken || (notHeld && rod->IsHoldRecurs()) || (rod->m_Rigidbody && rod->m_Rigidbody->IsMoving())) continue;
        if (IGoosePlateform::Instance && IGoosePlateform::Instance->ContainOneItem(rod->GetItmListAndMe())) continue;
        // The root stands for the whole stack, so the caller may get another rod than the one that
        // passed the checks above.
        auto* root = rod->GetRoot();
        if (!highest || Top(*root) > Top(*highest)) highest = root;
    }
    return highest;
}
float ScBiggerZone::GetHighestHead()
{
    auto* highest = getHigherBloc(true);
    return highest ? Top(*highest) : 0;
}

// ---- the height history ----------------------------------------------------------------------------------------
void ScBiggerZone::HeightMgr::AddValue(float height)
{
    // A ring: once all 200 slots are used, the oldest height is overwritten. For the 1.5 seconds
    // that Work asks for, this is enough up to 133 frames a second.
    count = (count + 1) % int(m_H.size());
    m_H[size_t(count)] = {height, Now()};
}
float ScBiggerZone::HeightMgr::GetMaxValue(float delay) const
{
    float most = 0;
    // Slots never written hold height 0 and can't raise the maximum.
    for (auto& h : m_H) if (h.m_Time > Now() - delay) most = std::max(most, h.m_Height);
    return most;
}

// ---- the view ----------------------------------------------------------------------------------------------------
void ScBiggerZone::Created()
{
    IScBiggerZone::Instance = Instance = this;
    m_SceneMax = Find("SceneMax");
    // Wherever the camera stands at this moment becomes the view from the ground, to which all
    // later targets refer.
    if (auto* camera = Camera::Main()) m_PosCamFloor = camera->object().Position();
    m_TargetCamPos = {0, 8, -10};
    LastEatTime = -1;
    BT_ZoomBiggerZone::m_LastState = CamState::Down;
}
void ScBiggerZone::Destroyed()
{
    if (IGooseBoard::Instance) return;
    if (auto* status = ProfileContextManager::Status()) status->SetHasPlayedBiggerZone(true);
}
GoalBiggerZone* ScBiggerZone::Goal()
{
    if (!m_GBZ) m_GBZ = object().Get<GoalBiggerZone>();
    return m_GBZ.get();
}
std::string ScBiggerZone::GetCurrentChapter()
{
    auto* goal = Goal();
    // Step 0, or no goal at all, gives "FirstTen"; step 1 gives "Hundred0", step 3 "Hundred2".
    return !goal || goal->m_CurrentStep == 0 ? "FirstTen" : "Hundred" + std::to_string(goal->m_CurrentStep - 1);
}
void ScBiggerZone::Reset()
{
    m_ZoomState = CamZoomState::ZoomIn;
    m_State = CamState::Down;
    CanUp = false;
    // With the records back at their start values, a rod of 15 or more counts as a new record in
    // the next Work.
    lastMaxSize = 1;
    lastMaxPos = 0;
    Follow();
}
void ScBiggerZone::Frame()
{
    bool follows = LastEatTime != -1 && Now() - LastEatTime < FollowTime;
    if (OneIsHold()) {
        if (follows) Follow();                             // it waits for the finger
        return;
    }
    BiggerGraduationScript::HighestHead = GetHighestHead();
    fv = 0;
    Work();
    if (m_SceneMax) {                                      // a finger moves the view a little above the tower, not into the empty sky
        auto at = m_SceneMax->Position();
        // A tower of 20 puts the limit at 23.2; up to 12.8 it stays at 16.
        m_SceneMax->SetPosition({at.x, std::max(2 * FloorSize, std::max(fv, BiggerGraduationScript::HighestHead) + Sky), at.z});
    }
    if (LastEatTime != -1 && Now() - LastEatTime < FollowTime) MoveCamera();
}
void ScBiggerZone::MoveCamera() const
{
    auto* camera = Camera::Main();
    if (!camera) return;
    // Each call covers a tenth of what is left: from size 8 towards 20 the first step gives 9.2.
    // The pace therefore depends on the frame rate.
    auto at = camera->object().Position(), to = (m_TargetCamPos + at * 9) / 10;
    if (!(to == at)) camera->object().SetPosition(to);
    camera->size = (m_TargetCamSize + camera->size * 9) / 10;
}
bool ScBiggerZone::GroundIsSeen() const
{
    auto* camera = Camera::Main();
    // The lower edge may rise by less than 1 above that of the ground view.
    return !camera || camera->object().Position().y - camera->size < m_PosCamFloor.y - FloorSize + 1;
}
void ScBiggerZone::SetCanUp(bool can)
{
    if (CanUp && !can) Follow();                           // the buttons go: nobody may stay in the sky
    CanUp = can;
}
void ScBiggerZone::Work()
{
    fvs = GetBiggestFullValue();
    if (fvs == 0) {
        m_State = CamState::Down;
        m_ZoomState = CamZoomState::ZoomIn;
        SetCanUp(false);
        m_TargetCamPos = m_PosCamFloor;
        m_TargetCamSize = FloorSize;
        lastMaxPos = 0;
        lastMaxSize = 1;
        return;
    }
    m_HeightMgr.AddValue(fvs);
    fv = m_HeightMgr.GetMaxValue(1.5f);
    // Both the present height and the smoothed one must beat the last record, so a tower that
    // shrinks and grows back doesn't pull the view up again.
    if (fvs >= FirstOutOfSight && fvs > lastMaxSize && fv > lastMaxPos) {
        if (fvs >= 100) {
            m_State = CamState::Manual;
            // Once zoomed out, a record below 100 leaves the state as it is.
            m_ZoomState = CamZoomState::ZoomOut;
        } else if (m_ZoomState == CamZoomState::ZoomIn) m_State = CamState::Up;
        Follow();
        lastMaxPos = fv;
        lastMaxSize = fvs;
    }
    ChooseTarget();
}
void ScBiggerZone::ChooseTarget()
{
    auto floor = m_PosCamFloor;
    m_TargetCamSize = FloorSize;
    if (m_State == CamState::Up) {
        // With the ground view at y 8, a rod of 20 puts the camera at 14.6; its upper edge is then
        // at 22.6, Headroom above the rod. A rod of 15 gives 9.6, just enough for CanUp.
        float above = fv + Headroom - floor.y;
        SetCanUp(above > floor.y);
        m_TargetCamPos = CanUp ? Vector3{m_TargetCamPos.x, above, m_TargetCamPos.z} : floor;
        return;
    }
    m_TargetCamPos = floor;
    if (m_State != CamState::Manual) return;
    if (m_ZoomState == CamZoomState::ZoomIn) {
        // Zoomed in again, the view returns to the state kept by the buttons; it takes effect in
        // the next Work, and until then the target is the ground.
        m_State = BT_ZoomBiggerZone::m_LastState;
        return;
    }
    // Position and size are the same number, so the lower edge lies at 0: a tower of 100 gives
    // 51.6 and shows 0 to 103.2.
    float half = std::max(FloorSize, fv * 0.5f + 1.6f);
    if (floor.y > half) return SetCanUp(false);
    SetCanUp(true);                                        // the way back is always there
    m_TargetCamPos = {0, half, floor.z};
    m_TargetCamSize = half;
}
DESCRIBE(ScBiggerZone, Component) { FIELDS(m_ToolBox, m_State, m_ZoomState, CanUp, fvs) }
}
