/*
 * Stacks a dragged chain onto a rod, and finds the rod nearest to a point of the scene. InitTouch
 * notes who is in reach already, WantToBeCurrent picks a partner that came into reach later,
 * ManualUpdate draws the sparkle and TouchUp joins the two. All of them measure from
 * m_LastInChain, the lowest item of the chain, to m_Selected.
 */
#include "creatures/rules/RlSnap.h"
#include "creatures/world/WorldContent.h"
#include "engine/Engine.h"
#include "foundation/sound/SoundMgr.h"
#include <algorithm>

namespace Veltrix::Duvorov {
RESETS(SlotScript::SnappingDistance)

// ---- shared ------------------------------------------------------------------------------------------------
static float HeightOf(const BT_Generic_Item& i) { return i.object().LocalScale().y; }
void RlAttach::InitTouch()
{
    RlDragNDrop::InitTouch();
    m_Item = itm;
    m_LastInChain = itm->GetLowestInChain();
    m_LAtRangeAtStart.clear();
    for (auto& item : RlMgr::m_WorldContent) if (item && item != m_LastInChain && !item->m_JoinedFrom && HasGoodPositionForSnap(item.get())) m_LAtRangeAtStart.push_back(item);
}
bool RlAttach::WantToBeCurrent()
{
    for (auto* item : WorldContent::All<BT_Generic_Item>()) {
        if (item == m_LastInChain || item->m_JoinedFrom || item->m_IsTaken) continue;
        auto known = std::ranges::find(m_LAtRangeAtStart, item, &Ref<BT_Generic_Item>::get);
        if (!HasGoodPositionForSnap(item)) {
            // Once it has left the reach it is forgotten here, so it can become a partner when it
            // comes back.
            if (known != m_LAtRangeAtStart.end()) m_LAtRangeAtStart.erase(known);
            continue;
        }
        if (known != m_LAtRangeAtStart.end() || item->m_TenPow != itm->m_TenPow || !Accepts(*item)) continue;
        // The first that fits is taken, not the nearest.
        m_Selected = item;
        return true;
    }
    return false;
}
void RlAttach::ManualStart()
{
    RlDragNDrop::ManualStart();
    m_EtincelleEffect = SoundMgr::PlaySoundOnCam("Sound/etincelles2", 0.3f, true);
}
void RlAttach::ManualEnd()
{
    RlDragNDrop::ManualEnd();
    if (m_EtincelleEffect) Destroy(&m_EtincelleEffect->object());
    // The sign is found by name and used again, so it is moved away and not destroyed.
    if (auto* sign = Find("FX_Snap")) sign->SetPosition({-25, 0, 0});
}
Vector3 RlAttach::Between() const
{
    auto l = m_LastInChain->object().Position(), s = m_Selected->object().Position();
    // Halfway between foot and top: a lowest item at y 7 of height 2 has its foot at 6, a partner
    // at y 3 of height 4 its top at 5, which gives 5.5.
    return {(l.x + s.x) / 2, (l.y - HeightOf(*m_LastInChain) / 2 + s.y + HeightOf(*m_Selected) / 2) / 2, (l.z + s.z) / 2};
}
void RlAttach::ShowFeedBack(Vector3 at)
{
    m_LastInChain = itm->GetLowestInChain();
    auto* sign = Find("FX_Snap");
    if (!sign) return;
    auto way = (m_Selected->object().Position() - m_LastInChain->object().Position()).XY();
    auto d = way.Normalized();
    sign->SetPosition(at);
    // Measured from straight up: a partner exactly to the right gives -90 degrees.
    sign->SetAngle(-std::atan2(d.x, d.y) * ToDegrees);
    // Centres that are 4 apart give a length of 1.
    sign->SetLocalScale({1, 0.25f * way.Length(), 1});
}

// ---- stacking -------------------------------------------------------------------------------------------------
bool RlSnap::HasGoodPositionForSnap(BT_Generic_Item* t)
{
    if (!t || t == m_LastInChain || !dynamic_cast<BT_TetriBlock_Item*>(t) || t == m_LastInChain->m_TetriTo) return false;
    auto at = t->object().Position(), p = m_LastInChain->object().Position();
    // The box lies around the place where the lowest rod would stand. On a partner at y 3 of
    // height 4, a rod of height 2 belongs at 6, so y from 5.5 to 6.5 is in reach, and x up to 1 to
    // either side.
    return Rect{at.x - 1, at.y - 0.5f + (HeightOf(*m_LastInChain) + HeightOf(*t)) / 2, 2, 1}.Contains(p.XY());
}
bool RlSnap::Accepts(BT_Generic_Item& item) { return !static_cast<BT_TetriBlock_Item&>(item).m_AllowOnlyMove; }
void RlSnap::ManualUpdate()
{
    if (!m_Selected || m_Selected == m_LastInChain || m_LastInChain->ChainContains(m_Selected.get())) return;
    RlDragNDrop::ManualUpdate();
    ShowFeedBack(SnapFeedBack());
}
Vector3 RlSnap::SnapPosition() const { return m_Selected->object().Position() + Vector3{0, (HeightOf(*m_Selected) + HeightOf(*m_LastInChain)) / 2, 0}; }
void RlSnap::TouchUp()
{
    if (!m_Selected || m_Selected->m_IsTaken) return RlDragNDrop::TouchUp();
    auto* lowest = m_LastInChain.get();
    itm->EndTimedKinematic();
    ManualEnd();
    // The shift is measured at the lowest rod, which has to land on the partner, but applied to
    // the dragged one.
    itm->object().Move(SnapPosition() - lowest->object().Position());
    // A joint to a member of its own chain would close a ring.
    if (lowest->ChainContains(m_Selected.get())) return;
    lowest->CreateJoint(m_Selected.get());
    SoundMgr::PlaySoundOnCam("Sound/courtCircuit2", 0.4f);
    lowest->CreateSnapFX(m_Selected.get());
}

// ---- points -----------------------------------------------------------------------------------------------------
static BT_TetriBlock_Item* NearestRod(const SceneObject& from)
{
    auto* world = WorldContent::Root();
    if (!world || world->Children().empty()) return nullptr;
    auto* nearest = world->Children().front();
    float best = Distance(from.Position(), world->Position());
    for (auto* child : world->Children()) if (float d = Distance(from.Position(), child->Position()); d < best) {
        best = d;
        nearest = child;
    }
    return best < SlotScript::SnappingDistance ? nearest->Below<BT_TetriBlock_Item>() : nullptr;
}
BT_TetriBlock_Item* SnapPoint::GetSnapped() const { return NearestRod(object()); }
BT_TetriBlock_Item* SlotScript::GetSnapped() const { return NearestRod(object()); }
DESCRIBE(SnapPoint, Component) { FIELDS(Offset) }
DESCRIBE(SlotScript, Component) {}
}
