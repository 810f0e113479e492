#pragma once
#include "creatures/designs/DesignFactories.h"

namespace Veltrix::Duvorov::Core::PreSchool {
// Builds whatever a record of the dragon's world tells of. Its toolboxes hang there already: they are only given other tools.
class FactoryRPS : public FactoryRDesign { public: explicit FactoryRPS(Instantiator instantiator); };
}
