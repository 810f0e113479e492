#include "levels/LevelGenerator.h"
#include "support/EngineTest.h"
#include <algorithm>

using namespace Veltrix::Duvorov;

class CatalogueTest : public EngineTest {};
TEST_F(CatalogueTest, EveryItemHasItsPlace)
{
    auto& levels = LevelGenerator::Instance();
    ASSERT_EQ(levels.GetNbItems(), 142);
    struct { int index; const char *name, *folder; } known[] = {
        {0, "SANDBOXES", "ALL"}, {8, "ScZoom", "ALL"}, {17, "", "ALL"}, {27, "Lvl_TeacherTuto_BallsSlicing", "ALL"}, {46, "Lvl_TutoPipe", "Number Sense <= 10 (Handling Rods)"},
        {67, "Lvl_TutoWritingRandom", "Different Representations < 10 (Handling Writing)"}, {85, "Lvl_TutoTenApprearing02", "Up to 20 (Handling Rods, Balls-Flame, Balls-Linked)"},
        {104, "Progression With Balls", "ALL"}, {116, "Lvl_AdditionBall18", "Progression With Balls"}, {118, "Lvl_VerticallyWrittenAdditionRods", "Vertically Written Additions"},
        {141, "Lvl_VerticallyWrittenAdditionBalls12", "Vertically Written Additions"}};
    for (auto& item : known) {
        EXPECT_EQ(levels.GetItemName(item.index), item.name);
        EXPECT_EQ(levels.items[size_t(item.index)].parentFolder, item.folder);
        EXPECT_EQ(levels.items[size_t(item.index)].index, item.index);
    }
    EXPECT_TRUE(levels.IsItemAFolder(30) && levels.IsItemALevel(31) && !levels.IsItemALevel(8));
    EXPECT_EQ(levels.GetItems("ALL").size(), 42u);
    EXPECT_TRUE(levels.GetItems("Number Sense <= 10 (Addition Rods)").empty());
    for (auto& item : levels.items) EXPECT_TRUE(!item.level || *item.level) << item.level->Name();
}
