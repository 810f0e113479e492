/*
 * Reads and writes the members of a record by name, through its type description. Merge collects
 * the wanted values of a source record and passes them to SetAttributes, so a merged value meets
 * the same checks and warnings as one set directly.
 */
#include "foundation/records/IConfigExtensions.h"
#include "engine/base/Log.h"
#include <algorithm>

namespace Veltrix::Duvorov {
std::shared_ptr<IConfig> IConfigExtensions::SetAttributes(std::shared_ptr<IConfig> config, const Attributes& attributes)
{
    for (auto& [name, value] : attributes) {
        auto fit = Set(*config, name, value);
        if (fit == Fit::NoSuchMember) Log::Warning("Config " + FullNameOf(*config) + " : does not contain property -> " + name);
        if (fit == Fit::DoesNotFit) Log::Warning("Config " + ShortNameOf(*config) + " : " + name + " property type is " + NameOf(*Get(*config, name).kind) + ", cannot convert into " + (value ? NameOf(*value.kind) : "nothing"));
    }
    return config;
}
// Get asks for a mutable record; the cast serves that, and nothing is assigned through it here.
Value IConfigExtensions::GetAttribute(const IConfig& config, std::string_view name) { return Get(const_cast<IConfig&>(config), name); }
std::vector<Value> IConfigExtensions::GetAttributes(const IConfig& config, const std::vector<std::string>& names)
{
    std::vector<Value> all;
    for (auto& name : names) all.push_back(GetAttribute(config, name));
    return all;
}
std::shared_ptr<IConfig> IConfigExtensions::Merge(std::shared_ptr<IConfig> target, const IConfig& source, const std::vector<std::string>& names)
{
    Attributes all;
    auto from = Described(const_cast<IConfig&>(source));
    // Private members stay out even when they are named. A member the target lacks costs a
    // warning, and the rest is still copied.
    from.type->Each(from.object, [&](const Member& m, void*) {
        if ((m.marks & Member::Private) || (!names.empty() && !std::ranges::count(names, m.name))) return;
        all.emplace_back(m.name, GetAttribute(source, m.name));
    });
    return SetAttributes(std::move(target), all);
}
}
