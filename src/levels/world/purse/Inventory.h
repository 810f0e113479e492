#pragma once
#include <map>
#include <string>
#include <vector>

namespace Veltrix::Duvorov::Core::Menus::Interface::Purse {
// What the child has collected in the rooms, by the names of the templates under "Accessoires/". Nothing saves it.
class Inventory {
public:
    static Inventory& Instance();
    std::map<std::string, int> m_Stock;
    void Add(const std::string& key, int n) { m_Stock[TemplateName(key)] += n; }
    void Remove(const std::string& key, int n) { m_Stock[TemplateName(key)] -= n; }
    int GetQuantity(const std::string& key) const;
    std::vector<std::string> GetKeyList() const;
    static std::string TemplateName(std::string name);     // without "(Clone)"
};
}
namespace Veltrix::Duvorov { using namespace Core::Menus::Interface::Purse; }
