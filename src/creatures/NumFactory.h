/*
 * Makes creatures from numbers. A caller names the kind at run time or a type at compile time; the
 * template forms turn the type into a kind and hand over to the plain ones, so both go one way.
 * The constructor is private, so the object is reached through Instance().
 */
#pragma once
#include "creatures/items/BT_Ball_Item.h"
#include "creatures/items/BT_Blob_Item.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "foundation/records/FactoryRegistry.h"
#include <map>

namespace Veltrix::Duvorov {
// Turns a number into creatures
class NumFactory : public IFactory<IConfigurable> {
public:
    using NumType = Duvorov::NumType;
    using Item = BT_Generic_Item;
    static NumFactory& Instance();                         // loads all templates when first asked

    std::vector<Item*> CreateL(int value, NumType kind, Vector3 position, bool flag);
    Item* Create(int value, NumType kind, Vector3 position, bool flag);
    template<class T> std::vector<T*> CreateL(int value, Vector3 position, bool flag)
    {
        std::vector<T*> all;
        // The cast isn't checked: it holds only because the kind asked for was derived from the
        // same T.
        for (auto* i : CreateL(value, KindOfItem<T>(), position, flag)) all.push_back(static_cast<T*>(i));
        return all;
    }
    template<class T> T* Create(int value, Vector3 position, bool flag) { return static_cast<T*>(Create(value, KindOfItem<T>(), position, flag)); }
    IConfigurable* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override;
    Item* CreateNum(const NumConfig& record);
    BT_TetriBlock_Item* Create_Teriblock_LLL(int value, int power, Vector3 position);
    std::vector<BT_TetriBlock_Item*> Create_Teriblock_SubValue(int value, int power, Vector3 position, const std::vector<int>& below);
    std::vector<BT_Ball_Item*> CreateBall_LL(int value, bool fold, Vector3 position);
    static void LinkBall(BT_Ball_Item* lower, BT_Ball_Item* higher);
    static const std::type_info* NumTypeFromGenType(NumType kind);

    std::map<int, std::map<int, std::shared_ptr<Template>>> m_RodPrefabs, m_BallPrefabs;       // by worth, then by value
    std::shared_ptr<Template> m_BallLink;
private:
    NumFactory();
    // Balls and blobs are recognised and whatever else T may be counts as BLOC, so a template call
    // with another item type compiles and gets a rod's kind.
    template<class T> static constexpr NumType KindOfItem() { return std::is_same_v<T, BT_Ball_Item> ? NumType::BALL : std::is_same_v<T, BT_Blob_Item> ? NumType::BLOB : NumType::BLOC; }
};
int PowerOfTen(int power);                                 // 1, 10, 100, 1000
}
