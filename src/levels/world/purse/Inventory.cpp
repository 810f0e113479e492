/*
 * Holds the one stock that the purse and the shops share, emptied for each new child. Add and
 * Remove strip the name first, but GetQuantity looks it up as it stands, so ask without "(Clone)".
 */
#include "levels/world/purse/Inventory.h"
#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "shell/EachChildAnew.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Purse {
RESETS(Inventory::Instance())
static const EachChildAnew empty([] { Inventory::Instance() = {}; });

Inventory& Inventory::Instance() { static Inventory one; return one; }
std::string Inventory::TemplateName(std::string name) { return WithoutClone(std::move(name)); }
int Inventory::GetQuantity(const std::string& key) const
{
    auto held = m_Stock.find(key);
    return held == m_Stock.end() ? 0 : held->second;
}
// Kinds that have run out are still listed, since Remove lowers the count and leaves the entry.
std::vector<std::string> Inventory::GetKeyList() const
{
    std::vector<std::string> all;
    for (auto& [name, count] : m_Stock) all.push_back(name);
    return all;
}
}
