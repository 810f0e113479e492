#include "modes/preschool/saves/FactoryRPS.h"
#include "sandbox/toolbox/ToolBox.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::PreSchool {
struct FactoryToolBoxState : IFactory<IConfigurable> {
    IConfigurable* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override
    {
        auto given = std::dynamic_pointer_cast<ToolBoxConfig>(config);
        auto* toolbox = ToolBoxMgr::GetToolBox(given->ToolBoxName);
        auto present = toolbox ? std::dynamic_pointer_cast<ToolBoxConfig>(toolbox->GetConfig()) : nullptr;
        if (!present) return nullptr;
        if (!given->MergeTool) present->LTool.clear();
        for (auto& tool : given->LTool) if (!std::ranges::count(present->LTool, tool)) present->LTool.push_back(tool);
        present->LBouchonState = given->LBouchonState;
        toolbox->Configure(present);
        return toolbox;
    }
};
static void OnlyTools(FactoryRDesign& registry, const Instantiator&) { registry.RegisterFactory<ToolBoxConfig>(std::make_shared<FactoryToolBoxState>()); }

constexpr int toolboxes = 4, receptors = 6;                // their places
FactoryRPS::FactoryRPS(Instantiator instantiator) : FactoryRDesign(std::move(instantiator), {{toolboxes, OnlyTools}, {receptors, nullptr}}) {}
}
