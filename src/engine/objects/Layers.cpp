/*
 * Numbers layer names by their place in a list that only grows, so a number once given stays
 * valid.
 */
#include "engine/objects/Layers.h"
#include "engine/base/Log.h"
#include <vector>

static std::vector<std::string>& Names()
{
    static std::vector<std::string> names{"Default", "Ignore Raycast", "Ground", "Puzzle"};
    return names;
}
int LayerNamed(std::string_view name)
{
    auto& names = Names();
    for (size_t i = 0; i < names.size(); ++i) if (names[i] == name) return int(i);
    // A 33rd name would not fit the 32 bits of a mask; it shares 0 with "Default".
    if (names.size() == 32) { Log::Error("no room for the layer \"" + std::string(name) + "\": there are 32"); return 0; }
    names.emplace_back(name);
    return int(names.size()) - 1;
}
uint32_t LayerMask(std::initializer_list<std::string_view> names)
{
    uint32_t mask = 0;
    // "Ground" is 2 and "Puzzle" 3, together 4 + 8 = 12.
    for (auto name : names) mask |= 1u << LayerNamed(name);
    return mask;
}
