/*
 * Applies a record to a toolbox found by name, and returns null for another kind of record or an
 * unknown name.
 */
#include "sandbox/toolbox/FactoryToolBoxState.h"
#include "sandbox/toolbox/ToolBox.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
IConfigurable* FactoryToolBoxState::FindOrInstantiate(const std::shared_ptr<IConfig>& config)
{
    auto wanted = std::dynamic_pointer_cast<ToolBoxConfig>(config);
    auto* toolbox = wanted ? ToolBoxMgr::GetToolBox(wanted->ToolBoxName) : nullptr;
    if (!toolbox) return nullptr;
    auto present = std::static_pointer_cast<ToolBoxConfig>(toolbox->GetConfig());
    // With MergeTool, tools A and B joined by B and C become A, B, C; without it only B and C
    // remain.
    if (!wanted->MergeTool) present->LTool.clear();
    for (auto& tool : wanted->LTool) if (!std::ranges::count(present->LTool, tool)) present->LTool.push_back(tool);
    present->LBouchonState = wanted->LBouchonState;
    toolbox->Configure(present);
    return toolbox;
}
}
