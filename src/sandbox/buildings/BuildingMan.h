#pragma once
#include "engine/content/Content.h"
#include "sandbox/buildings/BuildingBase.h"

namespace Veltrix::Duvorov::Core::Building {
class BuildingMan;
inline namespace Generator { class BuildingGenerator; }
inline namespace Shop { class BuildingShop; }

struct UpgradeLevel {
    std::shared_ptr<EconomicData> m_Input = std::make_shared<EconomicData>();          // what this level costs
    std::shared_ptr<Template> m_Output;                    // how the building looks then
};
// The sign of a building that grows: each time its price is paid, the next level stands there
class BuildingUpgrader : public BuildingBase {
    DESCRIBED(BuildingUpgrader)
public:
    std::vector<UpgradeLevel> m_LUpgrade;                  // two at least
    std::shared_ptr<EconomicData> m_Input = std::make_shared<EconomicData>();          // the next level's own price
    Ref<BuildingMan> m_Man;
    std::vector<Ref<SceneObject>> m_LPreloaded;
    int m_Level = 0;
    Ref<SceneObject> cur;                                  // the level that shows

    void Do() override;
    void OnUserPay(SceneObject& offered) override;
    virtual void Init() {}
    void Kill() { if (cur) cur->SetActive(false); }
    void PreLoadAllUpgrade();
    const UpgradeLevel* NextLevel() const { return m_Level + 1 < int(m_LUpgrade.size()) ? &m_LUpgrade[size_t(m_Level) + 1] : nullptr; }
    void UpdateGraphic();
    void Start() override;

    // For scripts that set a building up
    void SetTotalStateCount(int n);
    void SetGeneratorDuration(int index, float duration);
    void SetGeneratorOutput(int index, int idx, const std::string& name);
    void SetShopData(int index, int idx, const EconomicData& input, const EconomicData& output);
    void DisableSlot(int index, int idx);
private:
    bool m_Stands = false;                                 // silent while a script still sets it up
    BuildingGenerator* Generator(int index) const;
    BuildingShop* Shop(int index, int idx) const;
};
class Upgrader_01 : public BuildingUpgrader { DESCRIBED(Upgrader_01) };

// The place of a building that grows
class BuildingMan : public Component {
    DESCRIBED(BuildingMan)
public:
    std::shared_ptr<Template> m_BuildingPrefab;
    Ref<BuildingUpgrader> m_Upgrader;                      // none once it has its last level
    Ref<SceneObject> m_BubblePosition;                     // where its sign stands
    void Init();
    void Pop();                                            // the next price
    void Upgrade();
    void Firework();
};
}
