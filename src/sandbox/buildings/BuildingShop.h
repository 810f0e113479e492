#pragma once
#include "sandbox/buildings/BuildingBase.h"

namespace Veltrix::Duvorov::Core::Building {
inline namespace Shop {
// Gives goods for a price, again and again
class BuildingShop : public BuildingBase {
    DESCRIBED(BuildingShop)
public:
    std::shared_ptr<EconomicData> m_Input = std::make_shared<EconomicData>(), m_Output = std::make_shared<EconomicData>();
    std::shared_ptr<EconomicData> m_InputModel = std::make_shared<EconomicData>();     // the price after each sale
    void Do() override;
    void OnUserPay(SceneObject& offered) override;
    virtual void Init() {}
    void UpdateGraphic();
    void Start() override;
protected:
    void Offer(int price, const char* of, const std::vector<std::string>& goods);      // one of them
};
}
inline namespace Instance {
struct Shop_01 : BuildingShop { void Init() override; };               // something for the head
struct Shop_02 : BuildingShop { void Init() override; };               // a brick
struct Shop_03 : BuildingShop { void Init() override; };               // a diamond
struct Shop_04 : BuildingShop { void Init() override; };               // something green
struct Shop_05 : BuildingShop { void Init() override; };               // a car
struct Shop_Balcon : BuildingShop { void Init() override; };
}
}
