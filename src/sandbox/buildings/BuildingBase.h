#pragma once
#include "engine/content/Content.h"
#include "engine/objects/SceneObject.h"
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Veltrix::Duvorov::Core::Building {
// So many things of one name: a price, or goods. A building's price is the very one in its list, so paying lowers that.
struct EconomicData {
    int m_Quantity = 1;
    std::string m_Object;                                  // its template's name
    EconomicData() = default;
    EconomicData(int quantity, std::string object) : m_Quantity(quantity), m_Object(std::move(object)) {}
};

// Something that trades with the child: it wants things and gives others. A sign shows what.
class BuildingBase : public Component {
    DESCRIBED(BuildingBase)
public:
    std::map<std::string, std::string> m_LPrefab, m_LIcon;             // by the things' names
    virtual void Do() = 0;                                 // when it is paid
    virtual void OnUserPay(SceneObject&) {}
    void Fill();
protected:
    enum class Paid { Nothing, Part, All };
    static Paid Take(EconomicData& price, SceneObject& offered);
    void Show(const char* icon, const char* number, const EconomicData& what) const;       // on the sign around it
    std::shared_ptr<Template> Goods(const std::string& name);
};
struct BuildingPortal : BuildingBase { void Do() override {} };        // can be pointed at, and do nothing
struct BuildingBlocker : BuildingBase { void Do() override {} };

// All buildings of a scene; finds the one to which something is brought
class BuildingManager : public Component {
    DESCRIBED(BuildingManager)
public:
    static inline Ref<BuildingManager> Instance;
    std::vector<Ref<BuildingBase>> m_LShop;
    Ref<BuildingBase> CurrentSelected;                     // under the pointer
    void Register(BuildingBase& building);
    BuildingBase* At(Vector2 point) const;
    void Pay(SceneObject& offered, Vector2 point);         // by the finger that lets go
    void Created() override { Instance = this; }
    void Frame() override;
};
}
namespace Veltrix::Duvorov { using namespace Core::Building; }
