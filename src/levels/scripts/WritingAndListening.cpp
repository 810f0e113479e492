/*
 * Registers levels in which a number is written on the pad or heard from the megaphone. Most of
 * them describe a row for Build, with numbers that may be drawn at random, and then add what the
 * row doesn't hold: the digits to follow, the megaphone or a special stand. Such additions come
 * after Build, as the guides look for boxes that are already in the scene.
 */
#include "creatures/NumFactory.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/drawing/Text.h"
#include "handwriting/writing/BT_Toolbox_Write.h"
#include "levels/scripts/LevelTable.h"

// Numbers that are written with a finger, or heard through the megaphone
namespace Veltrix::Duvorov::Core::GameDesign {
using enum ToolBox::ToolBoxType;
// Both ends can come up. Int leaves out its upper bound, hence the 1 added to it.
static int Draw(int from, int to) { return Random::Shared().Int(from, to + 1); }

// ---- writing ------------------------------------------------------------------------------------------------
// Pale digits in the boxes of the pad, for the finger to follow
static void ShowHowToWrite(int number)
{
    auto guide = Content::Load<Template>("Prefab/WritingPath");
    for (auto* box : FindAll<BT_Toolbox_Write>()) {
        int power = PowerOfTen(box->m_NumPannel);
        // A box whose place is above the number stays bare, so no leading zeros appear. With 14
        // the ones box gets 14 / 1 % 10 = 4, the tens box 14 / 10 % 10 = 1, and a hundreds box
        // nothing. With 10 the ones box does show its 0.
        if (power <= number) Copy(guide, &box->object())->Get<TextLabel>()->text = std::to_string(number / power % 10);
    }
}
static void WriteOne(LevelGenerator& levels, int number, bool guided)
{
    // The same number goes into the nest and the guide, so what the finger follows is what is
    // asked for.
    Build(levels, {.name = "", .tool = Write, .nests = {{7, number, 4}}});
    if (guided) ShowHowToWrite(number);
}
static const LevelGenerator::Entry digit("Lvl_TutoWritingRandom", [](LevelGenerator& levels, float) { WriteOne(levels, Draw(1, 9), true); });
static const LevelGenerator::Entry guided("Lvl_TutoWritingRandomWithPaths_UpTo20", [](LevelGenerator& levels, float) { WriteOne(levels, Draw(10, 20), true); });
static const LevelGenerator::Entry alone("Lvl_TutoWritingRandomWithoutPaths_UpTo20", [](LevelGenerator& levels, float) { WriteOne(levels, Draw(10, 20), false); });
static const LevelGenerator::Entry toRods("Lvl_WritingRandomToRods", [](LevelGenerator& levels, float) {
    // The three ranges don't overlap, so the stands ask for three different numbers, rising from
    // left to right.
    int a = Draw(1, 3), b = Draw(4, 6), c = Draw(7, 9);
    Build(levels, {.name = "", .stands = {{2, a}, {4, b}, {6, c}}, .tool = Write, .rightTool = PorteOsmose});
});

// ---- listening ------------------------------------------------------------------------------------------------
// The megaphone says the number that comes near it. The stand doesn't show its own.
static void Listen(LevelGenerator& levels, float x, std::vector<LevelRow::Rod> rods, int wanted)
{
    Build(levels, {.name = "", .rods = std::move(rods), .text = "TBD: Receptor Audio"});
    Copy(Content::Load<Template>("Accessoires/Megaphone"), {x - 3.5f, 30, 0});
    levels.CreateReceptor({7, levels.rY, 0}, wanted, 0, {{"ShowShadow", false}});
}
// The 2 is there as a rod of its own; the 1 is the wrong choice.
static const LevelGenerator::Entry two("Lvl_TutoMegaphone", [](LevelGenerator& levels, float x) { Listen(levels, x, {{-1, 2.4f, 1}, {-7, 2.4f, 2}}, 2); });
// No rod is a 3 here, so 1 and 2 have to be joined.
static const LevelGenerator::Entry three("Lvl_TutoMegaphone02", [](LevelGenerator& levels, float x) { Listen(levels, x, {{-7, 2.4f, 1}, {-2, 2.4f, 2}}, 3); });
}
