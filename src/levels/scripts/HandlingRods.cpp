/*
 * Registers the first levels with rods. Most are rows of a table from which LevelTable makes
 * entries; one is built by hand around a box, and three only show a text. All are registered while
 * the program starts, and their functions run when the level is played.
 */
#include "engine/content/Content.h"
#include "levels/scripts/LevelTable.h"

// First steps: move a rod, feed one to another, cut one, take them from the pipe
namespace Veltrix::Duvorov::Core::GameDesign {
// The values go by position, so a field put into LevelRow before tool would shift them. In
// Lvl_SliceAndGroup the rods 5 and 8 make the 13 that the stands 9 and 4 ask for, while
// Lvl_TutoSlice06 leaves one over. Rods less than 1 apart are moved by Places: in Lvl_TutoEating
// the one at -0.5 ends near 0.
static const LevelTable handlingRods({
    {"Lvl_TutoMoving", {{2, 1}}, {{-1, 2.4f, 1}}},
    {"Lvl_TutoMoving02", {{-1, 4}}, {{2, 2.4f, 4}}},
    {"Lvl_TutoEating", {{2, 2}}, {{-1, 2.4f, 1}, {-0.5f, 2.4f, 1}}, "eat"},
    {"Lvl_TutoEating02", {{-0.4f, 6}}, {{-4, 2.4f, 1}, {-2, 2.4f, 2}, {2, 2.4f, 2}, {4, 2.4f, 1}}},
    {"Lvl_TutoEating03", {{0, 10}}, {{-1, 2.4f, 1}, {-0.5f, 2.4f, 4}, {5, 2.4f, 5}}},
    {"Lvl_TutoSlicing", {{3, 1}, {5, 1}, {7, 1}}, {{-1, 2.4f, 3}}, "slice"},
    {"Lvl_TutoSlice02", {{-5, 2}, {5, 2}}, {{0, 2.4f, 4}}},
    {"Lvl_TutoSlice03", {{-2, 2}, {1.5f, 3}, {7, 4}}, {{7, 2.4f, 9}}},
    {"Lvl_TutoSlice04", {{-5, 4}, {-2, 3}, {1.5f, 2}}, {{5, 2.4f, 9}}},
    {"Lvl_TutoSlice05", {{-5, 4}, {5, 4}}, {{0, 2.4f, 8}}},
    {"Lvl_TutoSlice06", {{-5, 3}, {5, 3}}, {{0, 5, 7}}},
    {"Lvl_TutoTipHead", {{-5, 6, 0, 0, true}, {5, 7, 0, 0, true}}, {{-1, 5, 6}, {1, 5, 7}}},
    {"Lvl_TutoSlice07", {{-5, 1, 0, 0, true}, {5, 1, 0, 0, true}}, {{0, 5, 2}}},
    {"Lvl_SliceAndGroup", {{3, 9}, {5, 4}}, {{-5, 5, 5}, {-4, 5, 8}}},
    {"Lvl_SliceAndGroup02", {{-5, 7}, {5, 6}}, {{-1, 5, 5}, {-1, 5, 8}}},
    {"Lvl_TutoPipe", {{-7, 2}, {-5, 4}, {5, 6}, {7, 8}}, {}, nullptr, ToolBox::ToolBoxType::PipeRod},
});

static const LevelGenerator::Entry box("Lvl_AssociateColorToSize_TutoBox", [](LevelGenerator& levels, float) {
    auto* made = Copy(Content::Load<Template>("TmpDesign/box1"), {0, 5, 0});
    made->SetLocalScale(made->LocalScale() * 2.5f);
    made->SetPosition({0, 1, 0});
    levels.SetNextButton();
});
// These wait for their content: a text says what will stand here
struct Announced { const char *name, *text; };
// The lambda is called on the spot, and its result only gives the static something to hold. Each
// text is captured as a pointer, which stays valid because it points to a literal.
static const auto announced = [] {
    for (auto& level : {Announced{"Lvl_AssociateColorToSize_BoxDynamite", "<size=75>TBD: WoodBox and Dynamite</size>"},
                        Announced{"Lvl_AssociateColorToSize_TutoIronBox", "<size=75>TBD: IronBox</size>"},
                        Announced{"Lvl_AssociateColorToSize_IronBoxDynamite", "<size=75>TBD: IronBox and Dynamite</size>"}})
        LevelGenerator::Entry(level.name, [text = level.text](LevelGenerator& levels, float) {
            levels.DisplayTuto(text);
            levels.SetNextButton();
        });
    return true;
}();
}
