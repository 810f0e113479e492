/*
 * Registers levels in which numbers are put in order. Three are plain table rows; the other two
 * call Build themselves, one to add an arrow to the scene and one to draw new numbers at each
 * start.
 */
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "levels/scripts/LevelTable.h"

// Numbers in a row, from small to large or by twos
namespace Veltrix::Duvorov::Core::GameDesign {
using enum ToolBox::ToolBoxType;
static const LevelTable ordering({
    {.name = "Lvl_Ordering02", .stands = {{1, 8, 0, 0, true}, {3, 6, 0, 0, true}, {5, 4, 0, 0, true}, {7, 2, 0, 0, true}}, .tool = Block, .caps = {0, 1, 1, 1}},
    {.name = "Lvl_OrderingInf10AllRep01", .tool = Block, .caps = {0, 1, 1, 1}, .nests = {{0.5f, 5, 2}, {3, 6, 2}, {5.5f, 7, 2}, {8, 8, 2}}, .rightTool = PorteOsmose},
    {.name = "Lvl_OrderingInf10AllRep02", .tool = Write, .nests = {{-8, 1, 1}, {-5.5f, 2, 1}, {-3, 3, 1}, {-0.5f, 4, 1}, {2, 5, 1}, {4.5f, 6, 1}, {7, 7, 1}}},
});
static const LevelGenerator::Entry fromSmallToLarge("Lvl_Ordering01", [](LevelGenerator& levels, float) {
    // The name stays empty because Build does not read it; here the entry carries the name.
    Build(levels, {.name = "", .stands = {{1, 1}, {3, 2}, {5, 3}, {7, 4}}, .tool = PipeRod});
    Copy(Content::Load<Template>("Prefab/ArrowOrder"), {0, 8, 500});
});
static const LevelGenerator::Entry upToTwenty("Lvl_Ordering01_UpTo20", [](LevelGenerator& levels, float) {
    // Drawn once, so that nests and balls match: 8 gives 8, 9, 10 and 11 on both sides. The nests
    // stand in rising order, while the balls have no place given and are scattered.
    int a = Random::Shared().Int(8, 18);
    Build(levels, {.name = "", .nests = {{-2, a}, {1, a + 1}, {4, a + 2}, {7, a + 3}}, .balls = {{a}, {a + 1}, {a + 2}, {a + 3}}});
});
}
