#pragma once
#include "levels/LevelGenerator.h"
#include "sandbox/toolbox/ToolBox.h"

namespace Veltrix::Duvorov::Core::GameDesign {
// A level on one screen as the row of a table: what waits on its stands and what the child gets for it
struct RodLevel {
    struct Stand { float x; int count; int tenPow = 0; float above = 0; bool head = false; };     // count: of ones, tens ...
    struct Rod { float x, y; int value; bool folded = false; };
    const char* name;
    std::vector<Stand> stands;
    std::vector<Rod> rods = {};
    const char* gesture = nullptr;                         // that the mole shows
    ToolBox::ToolBoxType tool = ToolBox::ToolBoxType::Empty;       // of the left toolbox
    std::vector<int> caps = {};                                 // 1: this pipe is closed
    const char* text = nullptr;
};
struct RodLevels { RodLevels(std::vector<RodLevel> all); };        // makes them known
}
