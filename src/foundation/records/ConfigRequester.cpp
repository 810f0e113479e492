/*
 * Compares offered records with wanted ones and ticks off those that are met. ConfigRequester asks
 * its matcher for the first open wanted record and sets the flag at the same index, while the
 * displayer passes records on to its request and refreshes itself.
 */
#include "foundation/records/ConfigRequester.h"
#include "foundation/records/IConfigExtensions.h"
#include <algorithm>

namespace Veltrix::Duvorov {
const ConfigMatcher::Names* ConfigMatcher::GetRule(const Type& a, const Type& b) const
{
    for (auto& rule : rules) if (rule.a == &a && rule.b == &b) return &rule.names;
    for (auto& rule : rules) if (rule.a == &b && rule.b == &a) return &rule.names;
    return nullptr;
}
// GetRule looks in both orders, so a rule for B and A is dropped once A and B have one.
void ConfigMatcher::AddMatchingRule(const Type& a, const Type& b, Names names) { if (!GetRule(a, b)) rules.push_back({&a, &b, std::move(names)}); }
static bool IsAbsent(const Value& v) { return !v || (v.kind->sort == Kind::Optional && v.kind->count(v.data.get()) == 0); }
bool ConfigMatcher::Match(const IConfig* a, const IConfig* b) const
{
    auto* names = a && b ? GetRule(*Type::Of(typeid(*a)), *Type::Of(typeid(*b))) : nullptr;
    // Without a rule nothing matches, but a rule with no names matches whatever records its
    // classes have.
    return names && std::ranges::all_of(*names, [&](auto& name) {
        auto value = IConfigExtensions::GetAttribute(*a, name);
        // A member absent on both sides does not count as equal.
        return !IsAbsent(value) && value == IConfigExtensions::GetAttribute(*b, name);
    });
}

ConfigRequester::ConfigRequester(std::shared_ptr<IMatcherConfig> m, Configs w) : matcher(std::move(m)), wanted(std::move(w)), fulfilled(wanted.size()) {}
int ConfigRequester::FirstOpen(const IConfig& offered) const
{
    for (size_t i = 0; i < wanted.size(); ++i) if (!fulfilled[i] && matcher->Match(&offered, wanted[i].get())) return int(i);
    return -1;
}
bool ConfigRequester::ConfigMatch(const IConfig& offered) const { return FirstOpen(offered) >= 0; }
bool ConfigRequester::ConfigMatch(const Configs& offered) const { return std::ranges::all_of(offered, [&](auto& record) { return ConfigMatch(*record); }); }
bool ConfigRequester::Add(const IConfig& offered)
{
    int i = FirstOpen(offered);
    if (i >= 0) fulfilled[size_t(i)] = true;
    return i >= 0;
}
bool ConfigRequester::Add(const Configs& offered)
{
    // One record without an open match refuses the whole list before a flag is set.
    if (!ConfigMatch(offered)) return false;
    for (auto& record : offered) Add(*record);
    return true;
}
// Nothing wanted means complete from the start.
bool ConfigRequester::RequestComplete() const { return std::ranges::all_of(fulfilled, [](bool b) { return b; }); }

void ConfigRequestDisplayer::Created()
{
    actionMgr.Start();
    Init();
}
bool ConfigRequestDisplayer::Add(const IConfig& record)
{
    bool added = request->Add(record);
    // Runs for refused records as well.
    UpdateDisplay();
    return added;
}
DESCRIBE(ConfigRequestDisplayer, Component) {}
}
