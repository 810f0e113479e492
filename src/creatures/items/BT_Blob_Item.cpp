/*
 * Sets up a slab creature, cuts it and changes it into creatures of a neighbouring power of ten.
 * ManualStart sizes the box and lays named points along the border; the points crossed by a swipe
 * are kept in m_LSelectedCutPoint, and their names are read back to find the line that was cut.
 * Slice and OnDoubleTouchDown queue the replacements first and then destroy the slab.
 */
#include "creatures/items/BT_Blob_Item.h"
#include "creatures/actions/CreationActions.h"
#include "creatures/displays/Blob_TextureMaker.h"
#include "creatures/rules/RlBlob.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/base/Format.h"
#include <map>

namespace Veltrix::Duvorov {
void BT_Blob_Item::ManualStart()
{
    m_NumType = NumType::BLOB;
    // An RlMgr already present marks a slab that has been set up, so a second start adds no second
    // set of rules or cut points.
    if (object().Get<RlMgr>()) return;
    if (auto* maker = object().Below<Blob_TextureMaker>()) maker->Setup(m_CoeffX, m_CoeffY);
    m_ColliderPhysic = object().Get<BoxCollider>();
    if (auto* box = static_cast<BoxCollider*>(m_ColliderPhysic.get())) box->size = {float(m_CoeffX), float(m_CoeffY), 1};
    auto* rules = object().Add<RlMgr>();
    m_RlMgr = rules;
    rules->Add(std::make_shared<RlBlob>(), -1);
    rules->Add(std::make_shared<RlDragNDrop>(), -1);
    StartPosition = object().Position();
    ApplyRoot(nullptr);
    CreateCutPointBlob();
}
void BT_Blob_Item::CustomUpdate()
{
    auto at = object().Position();
    float z = StartPosition.z - (isHold ? 0.1f : 0);
    if (at.z != z) object().SetPosition({at.x, at.y, z});
}
void BT_Blob_Item::CreateCutPointBlob()
{
    auto at = object().Position();
    auto* list = new SceneObject("CutPointList", &object());
    for (int i = 0; i <= m_CoeffX; ++i) for (int j = 0; j <= m_CoeffY; ++j) {
        // Inner points are skipped: a 3 by 2 slab has 4 * 3 = 12 grid points, of which 10 lie on
        // the border.
        if (i != 0 && i != m_CoeffX && j != 0 && j != m_CoeffY) continue;
        auto* cut = new SceneObject(Format("Cut_{0}_{1}", i, j), list);
        cut->SetPosition(at + Vector3{float(i) - float(m_CoeffX) * 0.5f, float(j) - float(m_CoeffY) * 0.5f, 0});
    }
}

// ---- cutting: a line counts once both its ends were crossed. The border's own lines cut nothing.
static int CutLine(const std::vector<BT_Blob_Item::SelectedCutPoint>& crossed, bool column, int size)
{
    std::map<int, int> count;
    for (auto& point : crossed) {
        int i = 0, j = 0;
        // Numbers that cannot be read stay 0, a border line that counts for nothing. On a slab 3
        // wide and 2 high, Cut_0_1 and Cut_3_1 give column 1.
        std::sscanf(point.m_Name.c_str(), "Cut_%d_%d", &i, &j);
        int line = column ? j : i;
        if (line > 0 && line < size && ++count[line] == 2) return line;
    }
    return -1;
}
int BT_Blob_Item::GetSlicedColumn() const { return CutLine(m_LSelectedCutPoint, true, m_CoeffY); }
int BT_Blob_Item::GetSlicedRow() const { return CutLine(m_LSelectedCutPoint, false, m_CoeffX); }
void BT_Blob_Item::Slice(int firstpart)
{
    if (m_Value <= 1) return;
    if (auto* dragged = finddragged(this)) dragged->OnTouchUp();
    auto at = object().Position() + Vector3{0, 0.5f - float(m_Value) * 0.5f, 0};
    NumSceneDirectoryServices::Actions()->Add(std::make_shared<Act_CreateNumbList>(std::vector{firstpart, m_Value - firstpart}, at, m_TetriTo.get(), m_TetriFrom.get(), m_TenPow, false));
    Destroy(false);
}

void BT_Blob_Item::OnDoubleTouchDown()
{
    auto at = object().Position();
    auto* manager = NumSceneDirectoryServices::Actions();
    bool grows = m_Value == 10;
    // Both ways keep the worth: 10 at power 0 becomes 1 at power 1, and 3 at power 1 becomes three
    // tens at power 0. Growth stops at power 3, and power 0 has nothing to split into.
    if (m_IsTaken || (grows ? m_TenPow + 1 > 3 : m_TenPow - 1 < 0)) return;
    DestroyJoint_Down();
    DestroyJoint_Up();
    if (grows) manager->Add(std::make_shared<Act_CreateNumb>(1, at, m_TenPow + 1));
    else for (int k = 0; k < m_Value; ++k) manager->Add(std::make_shared<Act_CreateNumb>(10, at + Vector3{float(k), 0, 0}, m_TenPow - 1));
    Destroy(false);
}
DESCRIBE(BT_Blob_Item, BT_Generic_Item) { FIELDS(m_CoeffX, m_CoeffY) }
}
