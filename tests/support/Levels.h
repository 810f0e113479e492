#pragma once
#include "engine/base/Log.h"
#include "hub/list/BT_ListPuzzle.h"

// What the curtain's list knows of a level. One that another has replaced ends the test by its name
inline Veltrix::Duvorov::Core::Progression::LevelStatus& StatusOf(const std::string& level)
{
    auto status = Veltrix::Duvorov::Core::Menus::Puzzle::BT_ListPuzzle::Inst->GetStatus(level);
    if (!status) throw Failure("there is no level \"" + level + "\"");
    return *status;
}
