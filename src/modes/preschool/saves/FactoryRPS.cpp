/*
 * Hands FactoryRDesign its own entries for two places: at 4 a function that registers the toolbox
 * state factory, at 6 a null one.
 */
#include "modes/preschool/saves/FactoryRPS.h"
#include "sandbox/toolbox/FactoryToolBoxState.h"
#include "sandbox/toolbox/ToolBox.h"

namespace Veltrix::Duvorov::Core::PreSchool {
static void OnlyTools(FactoryRDesign& registry, const Instantiator&) { registry.RegisterFactory<ToolBoxConfig>(std::make_shared<FactoryToolBoxState>()); }

constexpr int toolboxes = 4, receptors = 6;                // their places
FactoryRPS::FactoryRPS(Instantiator instantiator) : FactoryRDesign(std::move(instantiator), {{toolboxes, OnlyTools}, {receptors, nullptr}}) {}
}
