/*
 * Joins the dragged blob and a neighbour into one new blob. HasGoodPositionForSnap notes in
 * SnapState on which side the two meet; Accepts and TouchUp rely on that note, so it has to stem
 * from a test of the same partner.
 */
#include "creatures/rules/RlBlob.h"
#include "creatures/items/BT_Blob_Item.h"
#include "creatures/world/SliceManager.h"

namespace Veltrix::Duvorov {
struct Cells { int x, y; };                                // a rod is a slab one cell wide
static Cells SizeOf(const BT_Generic_Item& i)
{
    auto* blob = dynamic_cast<const BT_Blob_Item*>(&i);
    return blob ? Cells{blob->m_CoeffX, blob->m_CoeffY} : Cells{1, i.m_Value};
}
static bool IsRod(const BT_Generic_Item& i) { return i.m_NumType == NumType::BLOC; }

bool RlBlob::HasGoodPositionForSnap(BT_Generic_Item* t)
{
    SnapState = Nowhere;
    if (!t || t == m_LastInChain || t->m_NumType == NumType::BALL || t == m_LastInChain->m_TetriTo) return false;
    auto at = t->object().Position();
    auto p = m_LastInChain->object().Position().XY();
    auto size = SizeOf(*t);
    // For a blob 3 wide, side is 3 / 2 + 0.5 = 2 and reach 0.5, so the dragged centre must be 1.75
    // to 2.25 away sideways.
    float x = float(size.x), y = float(size.y), reach = IsRod(*t) ? 0.66f : 0.5f, side = IsRod(*t) ? 0.66f : x / 2 + 0.5f;
    if (Rect{at.x + side - reach / 2, at.y, reach, y / 2}.Contains(p)) SnapState = RightSide;
    if (Rect{at.x - side - reach / 2, at.y, reach, y / 2}.Contains(p)) SnapState = LeftSide;
    // Only two blobs can be stacked; with a rod on either part, just the sides count. This test
    // comes last and so wins over a side.
    if (!IsRod(*t) && !IsRod(*m_Item) && Rect{at.x - x / 2, at.y + float(SizeOf(*m_Item).y) / 2 - 0.25f + (y - 0.5f) / 2, x, 0.5f}.Contains(p)) SnapState = OnTop;
    return SnapState != Nowhere;
}
bool RlBlob::Accepts(BT_Generic_Item& t)
{
    // The edges that meet must be equally long, and the joined length may not pass 10: a 4 by 3
    // blob beside a rod of 3 makes 5 by 3, but a rod of 4 is refused.
    auto a = SizeOf(*m_Item), b = SizeOf(t);
    if (SnapState == OnTop) return a.x == b.x && a.y + b.y <= 10;
    return a.y == b.y && a.x + b.x <= 10;
}

Vector3 RlBlob::SnapFeedBackBlob() const
{
    auto l = m_LastInChain->object().Position(), s = m_Selected->object().Position();
    auto size = SizeOf(*m_Selected);
    if (SnapState == OnTop) return {(l.x + s.x) / 2, s.y + float(size.y) / 2, (l.z + s.z) / 2};
    float side = float(size.x) / 2 + 0.5f;
    return {l.x > s.x ? s.x + side : s.x - side, (l.y + s.y) / 2, (l.z + s.z) / 2};
}
void RlBlob::ManualUpdate()
{
    RlDragNDrop::ManualUpdate();
    if (m_Selected) ShowFeedBack(IsRod(*m_Selected) ? SnapFeedBack() : SnapFeedBackBlob());
}
void RlBlob::TouchUp()
{
    auto* partner = m_Selected.get();
    // Without a partner, or when either one is already taken, this is an ordinary drop.
    if (!partner || partner->m_IsTaken || m_Item->m_IsTaken) return RlDragNDrop::TouchUp();
    ManualEnd();
    auto a = SizeOf(*m_Item), b = SizeOf(*partner);
    bool top = SnapState == OnTop;
    auto at = partner->object().Position();
    float x = SnapState == RightSide ? 0.5f : SnapState == LeftSide ? -0.5f : 0;
    // The sizes were copied above, so both sources can go once the new blob is made.
    SliceManager::CreateBlob(top ? a.x : a.x + b.x, top ? a.y + b.y : a.y, {at.x + x, at.y, 2});
    m_Item->Destroy(false);
    partner->Destroy(false);
}
}
