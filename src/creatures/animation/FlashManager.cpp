/*
 * Keeps movies in a list from front to back and turns the place in it into depth.
 */
#include "creatures/animation/FlashManager.h"
#include "engine/objects/SceneObject.h"
#include <algorithm>

namespace Veltrix::Duvorov {
void FlashManager::Add(SWF_Animation* t)
{
    std::erase_if(m_LTetriblock, [](auto& listed) { return !listed; });    // signs that have vanished would push the living back
    if (t) m_LTetriblock.emplace_back(t);
}
void FlashManager::Remove(SWF_Animation* t)
{
    auto f = std::ranges::find(m_LTetriblock, t, &Ref<SWF_Animation>::get);
    // The check of t matters: a null pointer would find an entry whose sign has vanished.
    if (t && f != m_LTetriblock.end()) m_LTetriblock.erase(f);
}
void FlashManager::ShowOnTop(SWF_Animation* t)
{
    if (!t) return;
    Remove(t);
    m_LTetriblock.emplace(m_LTetriblock.begin(), t);
}
void FlashManager::UpdatePriority()
{
    for (size_t i = 0; i < m_LTetriblock.size(); ++i) {
        auto* t = m_LTetriblock[i].get();
        if (!t) continue;
        auto at = t->object().Position();
        // Place 3 lies at 0.03, and from place 20 on they share 0.2.
        float z = 0.01f * float(std::min<size_t>(i, 20));
        if (at.z != z) t->object().SetPosition({at.x, at.y, z});
    }
}
DESCRIBE(SWFTest, SWF_Animation) { FIELDS(num) }
}
