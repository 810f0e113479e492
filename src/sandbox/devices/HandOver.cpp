/*
 * Passes a finger's hold from one thing to another, or ends it, while keeping the touch manager's
 * references in step.
 */
#include "sandbox/devices/HandOver.h"
#include "creatures/rules/RlMgr.h"
#include "foundation/touch/TouchManager.h"
#include <algorithm>

namespace Veltrix::Duvorov::HandOver {
bool IsMerging(BT_Generic_Item& item)
{
    // One taken or still growing member is enough to block the whole chain.
    return std::ranges::any_of(item.GetItmListAndMe(), [](auto* i) { return i->m_IsTaken || i->m_CellsToCome > 0; });
}
void LetGo(BT_Generic_Item& item)
{
    item.isHold = false;
    if (item.m_RlMgr) item.m_RlMgr->LetGo();
}
void Drop(BT_Generic_Item& item)
{
    if (!item.isHold) return;
    LetGo(item);
    item.EndTimedKinematic();
}
void Give(Touchable& old, Touchable& made)
{
    made.m_ID = std::exchange(old.m_ID, -1);               // it may lift in this very frame
    old.m_IsHold = false;
    if (TouchManager::Instance) TouchManager::Instance->Register(made);
    made.Started = true;
    // Focus and current touch move only if the old one had them, so another finger's target stays.
    if (TouchManager::focused == &old) TouchManager::focused = &made;
    if (TouchManager::CurrentTouchable == &old) TouchManager::CurrentTouchable = &made;
    made.OnTouchDown();
    made.OnTouchOver();
    made.m_Draged = true;
}
}
