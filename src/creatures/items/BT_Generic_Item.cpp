/*
 * Runs what number creatures share: start, per-frame update, touches, links, physics and records.
 * Start lets the subclass set itself up through ManualStart; ManualUpdate then runs the rules,
 * reads the recorded touches and freezes or thaws the body. A chain is linked by m_TetriFrom and
 * m_TetriTo, with a joint on the upper item where there is one, and the walks, sums and drag
 * search follow those links. m_IsTaken and m_CellsToCome carry the state of a removal or merge
 * through to GenerateConfig.
 */
#include "creatures/items/BT_Generic_Item.h"
#include "creatures/Neighbours.h"
#include "creatures/NumFactory.h"
#include "creatures/animation/FlashManager.h"
#include "creatures/effects/ItemEffects.h"
#include "creatures/items/CustomFixedJoint.h"
#include "creatures/rules/RlDragNDrop.h"
#include "engine/drawing/Camera.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/drawing/Screen.h"
#include <algorithm>

namespace Veltrix::Duvorov {
RESETS(BT_Generic_Item::Prefab_FX)
RESETS(BT_Generic_Item::m_PrefabSnap)
RESETS(BT_Generic_Item::FxFolder)
RESETS(BT_Generic_Item::TimeDelay_Block)
RESETS(BT_Generic_Item::TimeDelay_Ground)

SceneObject& BT_Generic_Item::TemplateObject() const { return object().Parent() ? *object().Parent() : object(); }
SWF_Animation* BT_Generic_Item::Animation() const
{
    if (!animation) animation = object().Below<SWF_Animation>(true);
    return animation.get();
}
void BT_Generic_Item::ShowOnTop() const { if (FlashManager::m_Instance) FlashManager::m_Instance->ShowOnTop(Animation()); }

// ---- life -------------------------------------------------------------------------------------------
void BT_Generic_Item::Start()
{
    // ManualStart has to come first: it sets m_NumType, which decides below whether the shadow is
    // narrowed.
    ManualStart();
    if (auto* s = object().Child("Shadow")) {
        m_shadowOriScale = s->LocalScale();
        shadow = s;
        // Under World the shadow is no longer one of the creature's own objects, so Destroy has to
        // remove it separately.
        s->SetParent(Find("World"));
        auto scale = s->LocalScale();
        if (m_NumType == NumType::BLOC) s->SetLocalScale({scale.x * 0.75f, scale.y, scale.z});
    }
    m_Rigidbody = object().Get<Body>();
    DrawShadow();
}
void BT_Generic_Item::ManualUpdate()
{
    if (m_RlMgr) m_RlMgr->ManualUpdate();
    if (IsOnMap) UpdateBehaviour();
    DrawShadow();
    m_InertiaCalculator.Add(object().Position());
    Compute();
    EndFreezeInTime();
    CustomUpdate();
    FreezeAtRest();
}
void BT_Generic_Item::Destroy(bool immediate)
{
    if (m_RlMgr) m_RlMgr->LetGo();
    m_IsTaken = true;
    m_CellsToCome = 0;
    if (FlashManager::m_Instance) FlashManager::m_Instance->Remove(Animation());
    if (m_Bulle) DestroyNow(m_Bulle);
    if (auto* rod = dynamic_cast<BT_TetriBlock_Item*>(this); rod && rod->m_CenterPicto) ::Destroy(rod->m_CenterPicto);
    if (shadow) ::Destroy(shadow);
    if (immediate) DestroyNow(&TemplateObject()); else ::Destroy(&TemplateObject());
}
bool BT_Generic_Item::VanishIfDue()
{
    // 0 means that no end is set. True tells the caller that the creature has just been destroyed
    // and must not be updated further.
    if (mustDestroyAt == 0 || Now() <= mustDestroyAt) return false;
    if (auto cloud = Content::Load<Template>("2D/Particules/Prefab_nuageNoir")) Copy(cloud, object().Position());
    Destroy(false);
    return true;
}
void BT_Generic_Item::ApplyRoot(SceneObject* root)
{
    // A root passed in wins and clears the name, so a later call with null keeps it. With null,
    // "/" means no parent, another name must be found or this throws, and an empty name keeps the
    // present m_GoRoot.
    if (root) {
        m_GoRoot = root;
        m_RootName.clear();
    } else if (m_RootName == "/") m_GoRoot = nullptr;
    else if (!m_RootName.empty()) {
        m_GoRoot = Find(m_RootName);
        if (!m_GoRoot) throw Failure("there is no object \"" + m_RootName + "\" to put a creature under");
    }
    if (m_GoRoot || m_RootName == "/") TemplateObject().SetParent(m_GoRoot.get());
}
void BT_Generic_Item::CreateCutPoint()
{
    auto at = object().Position();
    auto* list = new SceneObject("CutPointList");
    list->SetPosition(at);
    list->SetParent(&object());
    // One point for each border between two cells: a rod of 4 gets points at -1, 0 and 1 from its
    // centre, a rod of 1 gets none.
    for (int i = 0; i < m_Value - 1; ++i) {
        auto* cut = new SceneObject("Cut_" + std::to_string(i), list);
        cut->SetPosition(at + Vector3{0, float(i) - float(m_Value) * 0.5f + 1, 0});
    }
}

// ---- rest: a creature that lies still is frozen for a moment, so that stacks do not tremble ------------
void BT_Generic_Item::SetKinematic()
{
    if (!m_Rigidbody) m_Rigidbody = object().Get<Body>();
    // -1 stands for a freeze without an end, which EndFreezeInTime does not lift.
    m_KinematicEndTime = -1;
    if (m_Rigidbody) m_Rigidbody->kinematic = true;
}
void BT_Generic_Item::SetTimedKinematic(float seconds)
{
    // SetKinematic clears the end time, so the new one has to be set after it.
    SetKinematic();
    m_KinematicEndTime = Now() + seconds;
}
void BT_Generic_Item::EndTimedKinematic()
{
    m_KinematicEndTime = -1;
    if (!m_Rigidbody) return;
    m_Rigidbody->kinematic = false;
    if (m_NumType != NumType::BALL) m_Rigidbody->gravity = true;       // balls float as their template says
}
void BT_Generic_Item::EndFreezeInTime()
{
    // A held body stays frozen past its time; the stored end still counts, so it is freed at a
    // later update once it is let go.
    if (m_KinematicEndTime != -1 && Now() > m_KinematicEndTime && m_Rigidbody && m_Rigidbody->kinematic && !isHold) EndTimedKinematic();
}
void BT_Generic_Item::FreezeAtRest()
{
    auto* body = m_Rigidbody.get();
    if (m_NumType == NumType::BALL || !body || body->kinematic || body->velocity.Length() > 0.06f || IsHoldRecurs()) {
        NbFrameImmobile = 0;
        return;
    }
    auto* camera = Camera::Main();
    if (!camera) return;
    auto p = camera->WorldToScreen(object().Position());
    // Five still updates on the screen freeze the body; off the screen the count neither grows nor
    // resets. A frozen body has its count put back to 0, so after the thaw it needs five new ones.
    if (p.x > 0 && p.y > 0 && p.x < float(Screen::Width()) && p.y < float(Screen::Height()) && ++NbFrameImmobile >= 5) SetTimedKinematic(0.4f);
}

// ---- touch ------------------------------------------------------------------------------------------------
void BT_Generic_Item::RecordEvent(TouchEvent e) { if (m_LTouchEvent.empty() || m_LTouchEvent.back().m_Event != e) m_LTouchEvent.push_back({e, Now()}); }
void BT_Generic_Item::OnTouchDown()
{
    Touchable::OnTouchDown();
    RecordEvent(TouchEvent::TouchDown);
    if (m_IsTaken || !LeadsItsChain()) return;             // it would open mouths that nobody closes
    isHold = true;
    if (m_RlMgr) m_RlMgr->TouchDown();
}
void BT_Generic_Item::OnTouchUp()
{
    Touchable::OnTouchUp();
    // RecordEvent drops a repeat of the last event: while a release forced by Slice is still last
    // in the list, the finger's own release adds nothing and cannot make a double touch.
    RecordEvent(TouchEvent::TouchUp);
    // A creature taken while it is held still has to pass here, or isHold and its drag rule would
    // stay on.
    if ((m_IsTaken && !isHold) || !LeadsItsChain()) return;
    isHold = false;
    TouchUpTime = Now();
    if (m_RlMgr) m_RlMgr->TouchUp();
    if (m_Bulle) DestroyNow(m_Bulle);
    if (IRocketScript::CurrentSelected) IRocketScript::CurrentSelected->OnUserPay(object());
}
void BT_Generic_Item::Compute()
{
    auto& all = m_LTouchEvent;
    if (all.size() > 10) all.erase(all.begin());
    float newest = 0;                                      // two releases close together
    for (auto e = all.rbegin(); e != all.rend(); ++e) {
        if (e->m_Event != TouchEvent::TouchUp) continue;
        if (newest == 0) { newest = e->m_TimeStamp; continue; }
        // Releases at 3.0 and 2.7 make a double touch, those at 3.0 and 2.4 do not; presses
        // between them are ignored.
        if (newest - e->m_TimeStamp >= 0.5f) continue;
        all.clear();
        OnDoubleTouchDown();
        return;
    }
    // The wait is as long as the double-touch window, so a second release has had its chance to
    // come. Down at 2.00 and up at 2.10 fires after 2.60; down at 2.00 and up at 2.30 is no short
    // press.
    if (all.size() < 2 || Now() - all.back().m_TimeStamp <= 0.5f) return;
    for (size_t i = all.size() - 1; i-- > 0;) if (all.back().m_TimeStamp - all[i].m_TimeStamp < 0.15f) {        // a short press, then quiet
        all.clear();
        OnSimpleTouchDown();
        return;
    }
}

// ---- joints --------------------------------------------------------------------------------------------------
CustomFixedJoint* BT_Generic_Item::Joint() const { return m_Joint.get(); }
// Sets the links of both items at once: the joint and m_TetriTo on the upper one, m_JoinedFrom and
// m_TetriFrom on the lower. The chain walks follow the item links and GetLowestInChain the joints,
// so the two have to agree.
void BT_Generic_Item::CreateJoint(BT_Generic_Item* below)
{
    if (m_Joint) DestroyNow(m_Joint);
    auto* joint = object().Add<CustomFixedJoint>();
    joint->connectedBody = below->object().Get<Body>();
    m_Joint = joint;
    below->m_JoinedFrom = joint;
    below->m_TetriFrom = this;
    m_TetriTo = below;
}
void BT_Generic_Item::DestroyJoint_Down()
{
    // The local pointer is needed to the end, since m_Joint is cleared before the joint is killed.
    auto* joint = m_Joint.get();
    if (!joint) return;
    if (auto* below = m_TetriTo.get(); below && joint->connectedBody) {
        below->SetPhysic_ChainDown(true, 0);
        below->m_JoinedFrom = nullptr;
        below->m_TetriFrom = nullptr;
    }
    m_TetriTo = nullptr;
    m_Joint = nullptr;
    joint->Kill();
    ::Destroy(joint);
}
void BT_Generic_Item::DestroyJoint_Up()
{
    auto* above = m_TetriFrom.get();
    // The joint belongs to the item above, so that item has to undo it. A link without a joint is
    // left alone.
    if (!above || !m_JoinedFrom) return;
    above->SetPhysic_ChainUp(true, 0);
    above->DestroyJoint_Down();
}
BT_Generic_Item* BT_Generic_Item::GetLowestInChain()
{
    auto* item = this;
    while (auto* joint = item->Joint()) {
        auto* below = joint->Held();
        if (!below) { DestroyNow(joint); break; }
        item = below;
    }
    return item;
}
void BT_Generic_Item::CreateSnapFX(BT_Generic_Item* below)
{
    if (!m_PrefabSnap) m_PrefabSnap = Content::Load<Template>("Prefab/FXSnapPlusPrefab");
    auto* sign = Copy(m_PrefabSnap, {}, {}, Find("World"));            // it vanishes with the creatures
    auto* script = sign->Below<FXSnapScript>(true);
    script->m_Block1 = this;
    script->m_Block2 = below;
    m_FixedFXSnap = below->m_FixedFXSnap = script;
    sign->SetPosition(script->SnapFeedBack());
    auto* shown = sign->Below<SWF_Animation>(true);
    if (!shown || !FlashManager::m_Instance) return;
    FlashManager::m_Instance->Add(shown);
    FlashManager::m_Instance->ShowOnTop(shown);
}
BT_Generic_Item* BT_Generic_Item::GetAttachedOther() const
{
    auto* sign = m_FixedFXSnap.get();
    if (!sign) return nullptr;
    return sign->m_Block1 == this ? sign->m_Block2.get() : sign->m_Block2 == this ? sign->m_Block1.get() : nullptr;
}

// ---- chains ---------------------------------------------------------------------------------------------------
BT_Generic_Item::Items BT_Generic_Item::GetItmRecursivlyUP()
{
    Items all;
    // The limit of 1000 ends the walk should the links ever form a ring.
    for (auto* i = this; i && all.size() < 1000; i = i->m_TetriFrom.get()) all.push_back(i);
    return all;
}
BT_Generic_Item::Items BT_Generic_Item::GetItmRecursivlyDOWN()
{
    Items all;
    for (auto* i = this; i && all.size() < 1000; i = i->m_TetriTo.get()) all.push_back(i);
    return all;
}
BT_Generic_Item::Items BT_Generic_Item::GetItmList()
{
    auto all = GetItmRecursivlyDOWN(), up = GetItmRecursivlyUP();
    all.insert(all.end(), up.begin(), up.end());
    // Both walks start with this item, so it stands in the list twice; erase takes out both.
    std::erase(all, this);
    return all;
}
BT_Generic_Item::Items BT_Generic_Item::GetItmListAndMe()
{
    auto all = GetItmList();
    all.push_back(this);
    return all;
}
bool BT_Generic_Item::WasMoved() { return IsHoldRecurs() || std::ranges::any_of(GetItmListAndMe(), [](auto* item) { return item->TouchUpTime != 0; }); }
bool BT_Generic_Item::ChainContains(const BT_Generic_Item* item) { return std::ranges::count(GetItmList(), item) > 0; }
int BT_Generic_Item::GetWorth() const { return m_Value * PowerOfTen(m_TenPow); }
static int SumOfWorths(const BT_Generic_Item::Items& all)
{
    int sum = 0;
    for (auto* i : all) sum += i->GetWorth();
    return sum;
}
int BT_Generic_Item::GetValueRecursivlyUP() { return SumOfWorths(GetItmRecursivlyUP()); }
int BT_Generic_Item::GetValueRecursivlyDOWN() { return SumOfWorths(GetItmRecursivlyDOWN()); }
static BT_Generic_Item* Dragged(const BT_Generic_Item::Items& all)
{
    // typeid asks for RlDragNDrop itself: a rule derived from it does not count as a drag.
    for (auto* i : all) if (i->isHold && i->m_RlMgr && i->m_RlMgr->m_Current && typeid(*i->m_RlMgr->m_Current) == typeid(RlDragNDrop)) return i;
    return nullptr;
}
BT_Generic_Item* BT_Generic_Item::findDraggedDown(BT_Generic_Item* item) { return Dragged(item->GetItmRecursivlyDOWN()); }
BT_Generic_Item* BT_Generic_Item::findDraggedUp(BT_Generic_Item* item) { return Dragged(item->GetItmRecursivlyUP()); }
BT_Generic_Item* BT_Generic_Item::finddragged(BT_Generic_Item* item)
{
    auto* down = findDraggedDown(item);
    return down ? down : findDraggedUp(item);
}

// ---- physics -----------------------------------------------------------------------------------------------------
void BT_Generic_Item::SetPhysic(bool on)
{
    auto* body = object().Get<Body>();
    if (!body) return;
    body->gravity = on;
    if (!m_ColliderPhysic) m_ColliderPhysic = object().Get<BoxCollider>();
    auto* box = dynamic_cast<BoxCollider*>(m_ColliderPhysic.get());
    // The depth of the box doubles as the on or off mark. Without this test a second switch-off
    // would store the shifted centre as the true one.
    if (!box || on == (box->size.z != 0)) return;
    if (!on) m_ColliderCenter = box->centre;
    box->centre = on ? m_ColliderCenter : m_ColliderCenter - Vector3{0, 0, 2};
    box->size.z = on ? 1 : 0;
}
int BT_Generic_Item::SetPhysic_ChainUp(bool on, int n)
{
    SetPhysic(on);
    auto* above = m_TetriFrom.get();
    if (!above) return n;
    // The far items are raised first, so the nearest one is shown on top last. The item that was
    // asked first does not raise itself.
    above->SetPhysic_ChainUp(on, n + 1);
    above->ShowOnTop();
    return n + 1;
}
int BT_Generic_Item::SetPhysic_ChainDown(bool on, int n)
{
    SetPhysic(on);
    auto* below = m_TetriTo.get();
    if (!below) return n;
    below->SetPhysic_ChainDown(on, n + 1);
    below->ShowOnTop();
    return n + 1;
}

// ---- records --------------------------------------------------------------------------------------------------------
bool BT_Generic_Item::CanConfig(const IConfig* config) const { return dynamic_cast<const NumConfig*>(config); }
void BT_Generic_Item::Configure(const std::shared_ptr<IConfig>& config)
{
    auto record = std::dynamic_pointer_cast<NumConfig>(config);
    if (!record) throw Failure("a creature is configured by a NumConfig only");
    // These fields have to be set before Start: a rod's ManualStart builds its cut points and
    // flame from m_Value and m_TenPow, and nothing here builds them again.
    m_TenPow = record->TenPower;
    m_Value = record->Value;
    m_NumType = record->NumT;
    object().SetPosition(record->Position);
}
std::shared_ptr<NumConfig> BT_Generic_Item::GenerateConfig() const
{
    auto* me = const_cast<BT_Generic_Item*>(this);
    auto record = std::make_shared<NumConfig>();
    int cells = m_Value + m_CellsToCome;                   // who leaves in the middle of a merge finds the sum
    // Full tens go to SubValue and the rest stays here, from 1 to 10: 7 with 6 to come is 13,
    // stored as 3 and one 10, while 20 is stored as 10 and 10.
    record->Value = cells > 10 ? (cells - 1) % 10 + 1 : cells;
    record->NumT = m_NumType;
    record->TenPower = m_TenPow;
    record->FullValue = me->GetFullValue() + m_CellsToCome * PowerOfTen(m_TenPow);
    for (int ten = cells; ten > 10; ten -= 10) record->SubValue.push_back(10);
    for (auto* i : me->GetItmList()) {
        // A rod of 7 eating a 6 that is still linked to it has a full value of 13, which is 19
        // with the 6 to come and 13 again after this line.
        if (i->m_IsTaken) record->FullValue -= i->GetWorth();          // it is part of what is to come
        else record->SubValue.push_back(i->m_Value);
    }
    // Keeps the foot where it is. With 7 growing to 13 and no other rods, the centre moves by 13 -
    // 5 - 10 = -2, so the 3 stands on the old foot at -3.5.
    record->Position = object().Position() + Vector3{0, float(cells) - float(m_Value + record->Value) * 0.5f, 0};
    for (int below : record->SubValue) record->Position.y -= float(below);         // a stack is built from its lowest rod
    return record;
}
DESCRIBE(BT_Generic_Item, Touchable, IConfigurable) { FIELDS(m_RootName, m_NumType, m_Value, m_TenPow, IsOnMap, m_Bulle, isHold) }
}
