#pragma once
#include "engine/objects/SceneObject.h"
#include "foundation/records/IConfig.h"

namespace Veltrix::Duvorov::Core::Furniture {
struct PropsConfig : IConfig {
    bool UniqueInstance = false;                           // an object of that name is used again
    PropsConfig() { PrefabName = ""; RootObject = ""; }
};

// A decoration or toy that can be placed from its record and describes itself again
class Props : public Component, public IConfigurable {
    DESCRIBED(Props)
public:
    Ref<SceneObject> m_Render;
    bool m_UniqueInstance = false;
    mutable std::string m_RootObjName;

    bool CanConfig(const IConfig* config) const override { return CanConfig_LL(config); }
    void Configure(const std::shared_ptr<IConfig>& config) override { Config_LL(config); }
    std::shared_ptr<IConfig> GetConfig() const override { return GetConfig_LL(); }
    virtual bool CanConfig_LL(const IConfig* config) const;
    virtual void Config_LL(const std::shared_ptr<IConfig>& config);
    virtual std::shared_ptr<IConfig> GetConfig_LL() const;
    void Start() override;
private:
    void GoBelowItsRoot();
};
}
namespace Veltrix::Duvorov {
using Core::Furniture::Props;
using Core::Furniture::PropsConfig;
}
