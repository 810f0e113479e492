/*
 * Holds the levels about tens as rows of one static LevelTable, from rods that together make ten
 * to stands that ask for tens and ones side by side.
 */
#include "levels/scripts/LevelTable.h"

// Ten ones are one ten: rods grow to 10, and a double tap makes a 1 of the next place out of them
namespace Veltrix::Duvorov::Core::GameDesign {
using enum ToolBox::ToolBoxType;
// The fields go by position, so a skipped one needs a filler, such as nullptr for the gesture
// before a tool. A stand {6, 1, 1} wants one ten, {0, 10} wants ten ones. Lvl_Tens asks for 4 tens
// and 4 ones, and its rods are just that.
static const LevelTable tens({
    {"Lvl_TutoTenReductionBasic", {{6, 1, 1}}, {{2, 5, 10}}, "doubleTap"},
    {"Lvl_TutoTenAppearing", {{0, 10}}, {{-6, 5, 1}, {-4, 5, 2}, {4, 5, 3}, {6, 5, 4}}},
    {"Lvl_TutoTenReduction", {{-6, 1, 1}, {6, 1, 1}}, {{-2, 5, 10}, {2, 5, 10}}, nullptr, Empty, {}, "Reduction"},
    {"Lvl_TutoTenReduction02", {{-8, 10}, {-6, 1, 1}, {5, 1, 1}, {7, 10}}, {{-3, 5, 10}, {-1, 5, 10}, {1, 5, 10}, {3, 5, 10}}},
    {"Lvl_TutoTenReduction03", {{-6, 1}, {0, 1, 1}, {6, 1}, {-6, 1, 1, 8}, {0, 1, 0, 8}, {6, 1, 1, 8}},
        {{-3, 5, 10}, {-1, 7, 10}, {1, 5, 10}, {-3, 5, 10, true}, {-2, 7, 10, true}, {2, 5, 10, true}}},
    {"Lvl_TutoTenApprearing02", {{-8, 10}, {7.5f, 10}}, {{-3, 5, 1}, {-1.5f, 5, 3}, {0, 5, 4}, {1.5f, 5, 5}, {3, 5, 7}}},
    {"Lvl_CombiTenAppearingAndRedux", {{5, 1, 1}, {7.5f, 10}}, {}, nullptr, PipeRod},
    {"Lvl_Tens", {{-1, 4, 1}, {1, 4}}, {{-8, 5, 1}, {-6.5f, 7, 10}, {-4, 5, 1}, {-1.5f, 5, 10}, {1.5f, 5, 1}, {4, 7, 10}, {5.5f, 5, 1}, {7, 5, 10}}},
    {"Lvl_CombiTenAppearingAndRedux02", {{8, 2, 1}, {6, 2}, {4, 2, 1}, {2, 2}, {0, 2, 1}}, {}, nullptr, Block, {0, 0, 1, 1}},
    {"Lvl_CombiTenAppearingAndRedux03", {{8, 10}, {6, 2, 1}}, {}, nullptr, Block, {0, 1, 1, 1}},
});
}
