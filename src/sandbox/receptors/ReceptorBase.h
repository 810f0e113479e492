#pragma once
#include "creatures/items/BT_Generic_Item.h"

namespace Veltrix::Duvorov::Core::Furniture::Receptor {
struct ReceptorConfig;

// A goal holder in a level: it waits for one creature of the needed worth
class ReceptorBase : public Component, public IConfigurable {
    DESCRIBED(ReceptorBase)
public:
    enum class ReceptorType : int { ROD, BALL };

    int m_NeededNumb = 5;                                  // whole worth
    int m_TenPow = 0;                                      // of the wanted creature
    bool m_ShowShadow = true, m_ShowNumber = false, m_ShowHead = false, m_ShowSpeaker = false;
    std::string m_Group = "Main";
    ReceptorType m_RcptType = ReceptorType::ROD;
    Vector3 m_RejectForce{1, 1, 1};                        // x scales the random sideways speed, y is the upward one
    bool m_IsValide = false;
    int m_CurrentValue = 0;                                // worth of its creature when last tested; 0: empty
    Ref<BT_Generic_Item> m_Num;

    bool CanConfig(const IConfig* config) const override;
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override;
    virtual void ComputeConfiguration() {}                 // rebuilds the look from the fields
    virtual void SetChecker(bool) {}                       // records and shows the verdict
    virtual void Reject(BT_Generic_Item& item);
    virtual bool NumFitWithReceptor(const BT_Generic_Item* item) const;
    virtual void Reset();
    void ComputeTest();                                    // only when the worth has changed since the last one
    void TestNumInPlace(BT_Generic_Item& item);
    bool IsValide() const { return m_IsValide; }
    const std::string& Group() const { return m_Group; }

    void Created() override { ComputeConfiguration(); }
protected:
    bool Holds(const Contact& c) const;                    // its own creature, or one of the same stack or chain
};

// Describes a receptor; level scripts fill it by name
struct ReceptorConfig : IConfig {
    int NeededNumb = 1, TenPow = 0;
    bool ShowShadow = true, ShowNumber = false, ShowHead = false, ShowSpeaker = false;
    std::string Group = "Main";
    ReceptorBase::ReceptorType RType = ReceptorBase::ReceptorType::ROD;
    ReceptorConfig() { PrefabName = ""; RootObject = "World"; }
};
}
namespace Veltrix::Duvorov { using namespace Core::Furniture::Receptor; }
