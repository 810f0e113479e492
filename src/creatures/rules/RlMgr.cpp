/*
 * Runs the rules of one creature through a hold. TouchDown prepares them and puts the last of the
 * list in charge, ManualUpdate passes the charge to the first one that asks, and TouchUp lets it
 * finish. As m_Current outlives the release, isHold tells whether a hold is going on.
 */
#include "creatures/rules/RlMgr.h"
#include "creatures/world/WorldContent.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"

namespace Veltrix::Duvorov {
RESETS(RlMgr::m_WorldContent)
RESETS(RlMgr::m_LastTime_WorldContent)

void RlMgr::Add(std::shared_ptr<RlBase> rule, int index)
{
    rule->m_Transform = &object();
    rule->Init();
    m_LRlBase.insert(index < 0 ? m_LRlBase.end() : m_LRlBase.begin() + std::min(size_t(index), m_LRlBase.size()), std::move(rule));
}
void RlMgr::LetGo()
{
    if (std::exchange(isHold, false) && m_Current) std::exchange(m_Current, nullptr)->ManualEnd();
}
void RlMgr::TouchDown()
{
    LetGo();                                               // a second finger takes it over
    isHold = true;
    for (auto& rule : std::vector(m_LRlBase)) if (rule) {
        rule->InitTouch();
        rule->m_IsTouchInited = true;
    }
    if (!m_LRlBase.empty()) m_Current = m_LRlBase.back();
    if (auto rule = m_Current) {
        rule->ManualStart();
        rule->PlaySound();
    }
}
void RlMgr::ManualUpdate()
{
    // The first manager to update in a frame gathers the list for all; the others find the time
    // already set.
    if (std::exchange(m_LastTime_WorldContent, Now()) != Now()) {
        m_WorldContent.clear();
        for (auto* item : WorldContent::All<BT_Generic_Item>()) m_WorldContent.emplace_back(item);
    }
    if (!m_Current || !isHold) return;
    for (auto& rule : std::vector(m_LRlBase)) {
        if (!rule || !rule->WantToBeCurrent()) continue;
        if (rule != m_Current) {
            auto before = m_Current;
            before->ManualEnd();
            rule->ManualStart();
        }
        // Reaches rules that were added after TouchDown.
        if (!std::exchange(rule->m_IsTouchInited, true)) rule->InitTouch();
        m_Current = rule;
        break;
    }
    auto rule = m_Current;
    rule->ManualUpdate();
}
void RlMgr::TouchUp()
{
    isHold = false;
    // The copy keeps the rule alive if its own TouchUp removes it from the manager.
    if (auto rule = m_Current) {
        rule->TouchUp();
        m_LRuleStack.push_back(ShortNameOf(*rule));
    }
    for (auto& rule : m_LRlBase) if (rule) rule->m_IsTouchInited = false;
}
DESCRIBE(RlMgr, Component) {}
}
