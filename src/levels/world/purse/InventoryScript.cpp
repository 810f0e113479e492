/*
 * Opens and shuts the bag when the finger lifts. Open copies a line for each name in the Inventory
 * and tells its counter and its goods which kind they serve; Close destroys the lines again. Kinds
 * first won while the bag is open get their line at the next opening.
 */
#include "levels/world/purse/InventoryScript.h"
#include "engine/base/Log.h"
#include "levels/world/purse/Inventory.h"
#include "levels/world/purse/PurseLine.h"

namespace Veltrix::Duvorov::Core::GameDesign {
void InventoryScript::OnTouchUp()
{
    Touchable::OnTouchUp();
    Log::Info("Open/Close");
    if (m_IsOpen) Close(); else Open();
    if (m_Shut) m_Shut->SetActive(!m_IsOpen);
    if (m_Wide) m_Wide->SetActive(m_IsOpen);
}
void InventoryScript::Open()
{
    m_IsOpen = true;
    for (auto& k : Inventory::Instance().GetKeyList()) {
        Log::Info("display : " + k);
        // The number of lines so far sets the height: 3, 5, 7 above the bag. Close must therefore
        // empty m_LGo, or the next lines would start higher up.
        auto* line = Copy(m_Go, object().Position() + Vector3{0, 3 + 2 * float(m_LGo.size()), 0});
        if (auto* counter = line->Below<CounterScript>(true)) counter->m_Key = k;
        if (auto* goods = line->Below<DragToSpend>(true)) goods->m_SpendKey = k;
        m_LGo.emplace_back(line);
    }
}
void InventoryScript::Close()
{
    m_IsOpen = false;
    for (auto& line : m_LGo) Destroy(line);
    m_LGo.clear();
}
DESCRIBE(InventoryScript, Touchable) { FIELDS(m_Go, m_IsOpen, m_Shut, m_Wide) }
}
