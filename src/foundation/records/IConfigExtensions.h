#pragma once
#include "foundation/records/IConfig.h"

namespace Veltrix::Duvorov {
// Reaches the members of records by name
namespace IConfigExtensions {
    using Attributes = std::vector<std::pair<std::string, Value>>;
    // Answers the record, so that building one and handing it on is one expression. What does not fit is logged and left.
    std::shared_ptr<IConfig> SetAttributes(std::shared_ptr<IConfig> config, const Attributes& attributes);
    Value GetAttribute(const IConfig& config, std::string_view name);              // none for an unknown name
    template<class T> T GetAttribute(const IConfig& config, std::string_view name)
    {
        auto value = GetAttribute(config, name);
        if (auto* as = value.As<T>()) return *as;
        auto* perhaps = value.As<std::optional<T>>();
        return perhaps ? perhaps->value_or(T{}) : T{};
    }
    std::vector<Value> GetAttributes(const IConfig& config, const std::vector<std::string>& names);
    std::shared_ptr<IConfig> Merge(std::shared_ptr<IConfig> target, const IConfig& source, const std::vector<std::string>& names = {});       // all, if none is named
}
}
