/*
 * Leads the rules of a scene through a touch and feeds the touched creature to another one.
 * ClickDown collects the active rules that want to take part, Stationnary and Drag drop those that
 * answer false, and ClickUp ends the rest; actions advance on every Update. RuleEat learns of its
 * neighbours through trigger callbacks, and its TouchEnd turns the last eater into an action.
 */
#include "creatures/rules/RuleMgr.h"
#include "creatures/items/NumTools.h"
#include <algorithm>

namespace Veltrix::Duvorov {
void RuleMgr::RegisterRule(std::shared_ptr<RuleBase> rule, bool active)
{
    // A second rule of the same class is ignored, and the active flag of the first one stays.
    if (ContainRule(ShortNameOf(*rule))) return;
    rule->SetRuleMgr(this);
    m_DRules.emplace_back(std::move(rule), active);
}
bool RuleMgr::ContainRule(std::string_view name) const { return std::ranges::any_of(m_DRules, [&](auto& r) { return ShortNameOf(*r.first) == name; }); }
void RuleMgr::ActiveRules(std::string_view name, bool active) { for (auto& [rule, on] : m_DRules) if (ShortNameOf(*rule) == name) { on = active; return; } }
void RuleMgr::Update()
{
    using enum TouchManager::TouchState;
    auto state = TouchManager::CurrentState;
    if (state == ClickDown) {
        m_LCurrentRules.clear();
        for (auto& [rule, active] : std::vector(m_DRules)) if (active && rule->TouchStart(*m_TouchMgr)) m_LCurrentRules.push_back(rule);
    }
    if (state == ClickUp) for (auto& rule : std::vector(m_LCurrentRules)) rule->TouchEnd(*m_TouchMgr);
    if (state == Stationnary || state == Drag) std::erase_if(m_LCurrentRules, [&](auto& rule) { return !rule->TouchUpdate(*m_TouchMgr); });
    m_ActMgr.Update();
}
std::string RuleMgr::ToString() const
{
    std::string text = "RuleMgr : \n";
    for (auto& [rule, active] : m_DRules) text += ShortNameOf(*rule) + " is Active : " + (active ? "True" : "False");
    return text;
}

bool RuleEat::TouchStart(TouchManager&)
{
    m_ToEat = dynamic_cast<BT_Generic_Item*>(TouchManager::CurrentTouchable.get());
    if (!m_ToEat) return false;
    // The callbacks hold a bare pointer to this rule, so Abort must take them off before the rule
    // goes away.
    m_ToEat->m_OnTriggerEnter = [this](auto* i) { TriggerEnter(i); };
    m_ToEat->m_OnTriggerStay = [this](auto* i) { ComputeEater(i); };
    m_ToEat->m_OnTriggerExtit = [this](auto* i) { ExitEater(i); };
    return true;
}
static auto Listed(std::vector<Ref<BT_Generic_Item>>& all, BT_Generic_Item* item) { return std::ranges::find(all, item, &Ref<BT_Generic_Item>::get); }
void RuleEat::TriggerEnter(BT_Generic_Item* item) { if (m_ToEat != item && Listed(m_LNumToEat, item) == m_LNumToEat.end()) m_LNumToEat.emplace_back(item); }
void RuleEat::ComputeEater(BT_Generic_Item* item)
{
    // Staying counts only after TriggerEnter has listed the creature.
    if (!NumTools::CanEat(m_ToEat.get(), item) || Listed(m_LNumToEat, item) == m_LNumToEat.end()) return;
    // The former eater shuts its mouth first, so one at a time is open.
    if (m_Eater != item) NumTools::OpenMouth(m_Eater.get(), false);
    m_Eater = item;
    NumTools::OpenMouth(item, true);
}
void RuleEat::ExitEater(BT_Generic_Item* item)
{
    if (m_Eater == item) m_Eater = nullptr;
    if (auto f = Listed(m_LNumToEat, item); item && f != m_LNumToEat.end()) m_LNumToEat.erase(f);
    NumTools::OpenMouth(item, false);
}
bool RuleEat::TouchEnd(TouchManager&)
{
    // The action is made before Abort, which empties both references.
    if (m_Eater && m_ToEat) m_RuleMgr->AddAction(NumTools::Eat(m_Eater.get(), m_ToEat.get()));
    Abort();
    return false;
}
void RuleEat::Abort()
{
    if (m_ToEat) m_ToEat->m_OnTriggerEnter = m_ToEat->m_OnTriggerStay = m_ToEat->m_OnTriggerExtit = nullptr;
    m_ToEat = nullptr;
    ExitEater(m_Eater.get());
    m_Eater = nullptr;
    m_LNumToEat.clear();
}
}
