#pragma once
#include "engine/content/Types.h"
#include <optional>

namespace Veltrix::Duvorov {
namespace Utils::Save {
// Describes one scene object well enough to build it again
struct IConfig : Record {
    std::optional<std::string> PrefabName;                 // of its template, looked up by the factory in its own folder
    std::optional<std::string> RootObject;                 // of the scene object it is placed under
    Vector3 Position;
    ~IConfig() override = 0;
};
inline IConfig::~IConfig() = default;

// A component that can be saved and rebuilt
struct IConfigurable {
    virtual ~IConfigurable() = default;
    virtual bool CanConfig(const IConfig* config) const = 0;            // is the record of its class, or of a derived one
    virtual void Configure(const std::shared_ptr<IConfig>& config) = 0;
    virtual std::shared_ptr<IConfig> GetConfig() const = 0;            // a new record of its present state
    // Another configurable's record holds this one too: a rod under another stands in the record of its stack
    virtual bool IsHeldByAnother() const { return false; }
};
}
using Utils::Save::IConfig;
using Utils::Save::IConfigurable;
}
