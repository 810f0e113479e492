#pragma once
#include "levels/LevelGenerator.h"
#include "sandbox/toolbox/ToolBox.h"

namespace Veltrix::Duvorov::Core::GameDesign {
// A level as the row of a table: what waits for creatures, and what the child gets for it
struct LevelRow {
    struct Stand { float x; int count; int tenPow = 0; float above = 0; bool head = false; };     // count: of ones, tens ...
    struct Rod { float x, y; int value; bool folded = false; };
    struct Nest { float x; int value; float above = 0; };
    struct Ball { int value; std::optional<Vector2> at = {}; };        // else anywhere in the air
    const char* name;
    std::vector<Stand> stands = {};
    std::vector<Rod> rods = {};
    const char* gesture = nullptr;                         // that the mole shows
    ToolBox::ToolBoxType tool = ToolBox::ToolBoxType::Empty;           // of the left toolbox
    std::vector<int> caps = {};                            // 1: this pipe is closed
    const char* text = nullptr;
    std::vector<Nest> nests = {};
    std::vector<Ball> balls = {};
    ToolBox::ToolBoxType rightTool = ToolBox::ToolBoxType::Empty;
    const char* background = nullptr;                      // else the meadow
    std::optional<Vector2> scrolls = {};                   // how far to the left and right; else all is on one screen
};
void Build(LevelGenerator& levels, const LevelRow& level);
struct LevelTable { LevelTable(std::vector<LevelRow> all); };          // makes them known

// For levels that are built by hand
void GiveTool(const char* toolbox, ToolBox::ToolBoxType tool, const std::vector<int>& caps = {});
}
