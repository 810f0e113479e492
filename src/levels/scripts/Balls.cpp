/*
 * Registers the ball levels, one table row for each. The static table is built when the program
 * starts, and its constructor makes an entry of every row; Build reads the row only when the level
 * is started. It places the nests as receptors, then the rods, then the balls, each ball at its
 * given place or at a random one.
 */
#include "levels/scripts/LevelTable.h"

// Balls: numbers as they are written, a ball for each digit. Eaten they add up, cut they fall into tens and ones.
namespace Veltrix::Duvorov::Core::GameDesign {
using enum ToolBox::ToolBoxType;
// Where a row has both balls and nests, the two sides have the same sum, a rule to keep for new
// rows: 25 and 89 make 114, and so do 20, 5, 80 and 9. The third number of a nest is its height
// above the ground line, 0 if left out. The named fields must follow the order in which LevelRow
// declares them, or the table does not compile.
static const LevelTable balls({
    {.name = "Lvl_TutoBall", .rods = {{-7, 2.4f, 3}, {-5, 2.4f, 4}}, .nests = {{0, 7}}, .rightTool = PorteOsmose},
    {.name = "Lvl_AdditionBall", .balls = {{1, {{0, 8}}}}, .rightTool = PorteOsmose},
    {.name = "Lvl_AdditionBall02", .nests = {{-8, 2}, {-4, 2}, {4, 3}, {8, 2}}, .balls = {{2, {{-6, 7}}}, {2, {{6, 7}}}, {2, {{0, 13}}}, {3, {{0, 10}}}}, .background = "BG5"},
    {.name = "Lvl_AdditionBall03", .nests = {{-8, 4444, 4}, {0, 4}, {8, 4}}, .balls = {{4, {{-6, 7}}}, {4, {{6, 7}}}, {4444, {{3, 10}}}}, .background = "BG5"},
    {.name = "Lvl_AdditionBall04", .nests = {{-8, 5}, {-4, 6}, {0, 7}, {4, 8}, {8, 9}}, .balls = {{5}, {6}, {7}, {8}, {9}}, .background = "BG5"},
    {.name = "Lvl_AdditionBall05", .text = "Slice", .nests = {{-5, 50, 4}, {4, 8}}, .balls = {{58}}, .background = "BG5"},
    {.name = "Lvl_AdditionBall06", .nests = {{-5, 30}, {4, 6, 4}}, .balls = {{36}}, .background = "BG5"},
    {.name = "Lvl_AdditionBall07", .nests = {{-8, 20, 2}, {-4, 5}, {0, 80, 2}, {4, 9}}, .balls = {{25}, {89}}, .background = "BG5"},
    {.name = "Lvl_AdditionBall08", .nests = {{-8, 8000, 3}, {-4, 200, 2}, {0, 30, 1}, {4, 6}}, .balls = {{8236}}, .background = "BG5"},
    {.name = "Lvl_AdditionBall09", .nests = {{-8, 9000, 4}, {-6, 900, 3}, {6, 90, 2}, {12, 9, 1}}, .balls = {{9999}}, .background = "BG5", .scrolls = {{0, 4}}},
    {.name = "Lvl_AdditionBall10", .text = "Eat", .nests = {{-8, 2, 4}}, .balls = {{1}, {1}}, .background = "BG4"},
    {.name = "Lvl_AdditionBall11", .text = "Eat and Search", .nests = {{-12, 5, 4}}, .balls = {{2}, {3}}, .background = "BG4", .scrolls = {{-4, 0}}},
    {.name = "Lvl_AdditionBall12", .nests = {{3, 10, 4}}, .balls = {{1}, {2}, {3}, {4}}, .background = "BG4"},
    {.name = "Lvl_AdditionBall13", .nests = {{-4, 10, 1}, {4, 8, 1}}, .balls = {{5}, {6}, {7}}, .background = "BG4"},
    {.name = "Lvl_AdditionBall14", .nests = {{-1, 70, 2}}, .balls = {{10}, {10}, {10}, {10}, {10}, {10}, {10}}, .background = "BG3"},
    {.name = "Lvl_AdditionBall15", .text = "Drop on 0", .nests = {{-5, 5432, 1}}, .balls = {{5000}, {400}, {30}, {2}}, .background = "BG3"},
    {.name = "Lvl_AdditionBall16", .nests = {{-5, 9070, 4}, {3, 805, 3}}, .balls = {{9000}, {800}, {70}, {5}}, .background = "BG7"},
    {.name = "Lvl_AdditionBall17", .rods = {{0, 2.4f, 9}}, .nests = {{-8, 5, 4}, {6, 3, 4}}, .rightTool = PorteOsmose},
    {.name = "Lvl_AdditionBall18", .nests = {{-7, 6912, 3}}, .balls = {{1234, {{2, 10}}}, {5678, {{2, 7}}}}, .background = "BG1"},
});
}
