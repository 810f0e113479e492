#pragma once
#include "foundation/records/FactoryRegistry.h"
#include "foundation/records/IConfig.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
// For scenes whose toolboxes are there already: a record gives one other tools, or more of them
class FactoryToolBoxState : public IFactory<IConfigurable> {
public:
    IConfigurable* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override;
};
}
