#pragma once
#include "creatures/items/BT_Generic_Item.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/touch/TouchManager.h"

// An earlier form of the rules: one manager for a whole scene
namespace Veltrix::Duvorov {
class RuleMgr;
class RuleBase {
public:
    virtual ~RuleBase() = default;
    void SetRuleMgr(RuleMgr* manager) { m_RuleMgr = manager; }
    virtual bool TouchStart(TouchManager&) { return false; }           // does it take part in this touch
    virtual bool TouchUpdate(TouchManager&) { return false; }          // false: it drops out
    virtual bool TouchEnd(TouchManager&) { return false; }
    virtual void Abort() {}
protected:
    RuleMgr* m_RuleMgr = nullptr;
};
class RuleMgr {
public:
    explicit RuleMgr(std::shared_ptr<TouchManager> touch) : m_TouchMgr(std::move(touch)) { m_ActMgr.Start(); }
    void RegisterRule(std::shared_ptr<RuleBase> rule, bool active);    // one of each class
    bool ContainRule(std::string_view typeName) const;
    template<class T> bool ContainRule() const { return ContainRule(ShortNameOf(typeid(T))); }
    void ActiveRules(std::string_view typeName, bool active);
    template<class T> void ActiveRules(bool active) { ActiveRules(ShortNameOf(typeid(T)), active); }
    void Update();
    void FixedUpdate() { m_ActMgr.FixedUpdate(); }
    void AddAction(Action action) { m_ActMgr.Add(std::move(action)); }
    const std::vector<std::shared_ptr<RuleBase>>& LCurrentRules() const { return m_LCurrentRules; }
    std::string ToString() const;
private:
    ActionMgr m_ActMgr;
    std::vector<std::pair<std::shared_ptr<RuleBase>, bool>> m_DRules;
    std::shared_ptr<TouchManager> m_TouchMgr;
    std::vector<std::shared_ptr<RuleBase>> m_LCurrentRules;
};
// The touched creature is eaten by the one whose zone it stayed in last
class RuleEat : public RuleBase {
public:
    bool TouchStart(TouchManager& touch) override;
    bool TouchUpdate(TouchManager&) override { return bool(m_ToEat); }
    bool TouchEnd(TouchManager& touch) override;
    void Abort() override;
    void TriggerEnter(BT_Generic_Item* item);
    void ComputeEater(BT_Generic_Item* item);
    void ExitEater(BT_Generic_Item* item);
private:
    Ref<BT_Generic_Item> m_Eater, m_ToEat;
    std::vector<Ref<BT_Generic_Item>> m_LNumToEat;
};
}
