/*
 * Walks the catalogue of levels once and checks that chosen items appear in a fixed order and in
 * the right folder, with the last of them ending the list. Afterwards it tries the look-ups by
 * name, kind and folder.
 */
#include "levels/LevelGenerator.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;

class CatalogueTest : public EngineTest {};
TEST_F(CatalogueTest, EveryItemHasItsPlace)
{
    auto& levels = LevelGenerator::Instance();
    const struct { const char *name, *folder; } inOrder[] = {
        {"SANDBOXES", "ALL"}, {"ScZoom", "ALL"}, {"", "ALL"}, {"Lvl_TeacherTuto_BallsSlicing", "ALL"}, {"Lvl_TutoPipe", "Number Sense <= 10 (Handling Rods)"},
        {"Lvl_TutoWritingRandom", "Different Representations < 10 (Handling Writing)"}, {"Lvl_TutoTenApprearing02", "Up to 20 (Handling Rods, Balls-Flame, Balls-Linked)"},
        {"Progression With Balls", "ALL"}, {"Lvl_AdditionBall18", "Progression With Balls"}, {"Lvl_VerticallyWrittenAdditionRods", "Vertically Written Additions"},
        {"Lvl_VerticallyWrittenAdditionBalls12", "Vertically Written Additions"}};
    // Not reset between names, so each is searched only behind the one before, and a wrong order
    // runs off the end. Items passed on the way must carry their own position as index.
    int at = -1;
    for (auto& known : inOrder) {
        while (++at < levels.GetNbItems() && levels.GetItemName(at) != known.name) EXPECT_EQ(levels.items[size_t(at)].index, at);
        ASSERT_LT(at, levels.GetNbItems()) << known.name;
        EXPECT_EQ(levels.items[size_t(at)].parentFolder, known.folder);
    }
    EXPECT_EQ(at, levels.GetNbItems() - 1);
    int moving = levels.IndexOf("Lvl_TutoMoving");
    // The item just before this level has to be a folder, which ties the numbering of folders and
    // levels together.
    EXPECT_TRUE(levels.IsItemAFolder(moving - 1) && levels.IsItemALevel(moving) && !levels.IsItemALevel(0));
    EXPECT_EQ(levels.IndexOf("ScZoom"), -1);               // a scene
    EXPECT_TRUE(levels.GetItems("Number Sense <= 10 (Addition Rods)").empty());
    for (auto& item : levels.items) EXPECT_TRUE(!item.level || *item.level) << item.level->Name();
}
