/*
 * Reads level tables from text and checks the puzzles, pages and settings that come out of them.
 * The path given along with the text decides how the columns are understood, so the same helper
 * serves both the puzzle table and the runner's. Rows become levels with a configuration that is
 * looked up by file name, and the levels are then grouped into pages of nine. The last test is
 * about settings written as JSON.
 */
#include "engine/content/Json.h"
#include "hub/PuzzleDataManager.h"
#include "support/EngineTest.h"
using namespace Veltrix::Duvorov;
using namespace Core::Menus;
using Core::PreSchool::PuzzleDataManager;

class LevelTableTest : public EngineTest {
protected:
    static PuzzleDataManager Reading(const std::string& table, const std::string& path = PuzzleDataManager::PUZZLE_LEVEL_PROGRESSION_CSV_PATH)
    {
        PuzzleDataManager manager;
        // Empties the list first, so the rows of the given text are the only ones the checks can
        // meet.
        manager.m_LPDI.clear();
        manager.Read(path, table);
        return manager;
    }
};
TEST_F(LevelTableTest, ARowSetsUpAPuzzle)
{
    // Header, blank line and the row of bare semicolons give no level. Semicolons separate like
    // commas, spaces around a number don't matter, and neither does the case of "tRUE". The
    // numbers from 10 to 150 are hundredths: 10 becomes 0.1 and 150 becomes 1.5.
    auto levels = Reading("header\r\n\r\ntoys,p01/boat,3;5,7,RodFaceUSpecific,1,Block,-1,12,tRUE,10,20,30,40,150, +2 \n;;;\n");
    ASSERT_EQ(levels.m_LPDI.size(), 1u);
    auto& level = *levels.m_LPDI[0]->m_PzLPto;
    EXPECT_EQ(level.m_Directory + " " + level.m_Filename, "p01 boat");
    EXPECT_EQ((std::vector{level.m_Price, level.m_GainMoney, level.m_LockLevel, level.m_GainLevel}), (std::vector{3, 5, 7, 2}));
    auto conf = levels.GetPuzzleConfig("boat");
    EXPECT_EQ(conf->Tlbx.LTool[0] + conf->Tlbx2.LTool[0], "RodFaceUSpecificBlock");
    // One number checks both values: 1 * 100 + (-1) = 99.
    EXPECT_EQ(conf->Tlbx.ForcedValue * 100 + conf->Tlbx2.ForcedValue, 99);
    EXPECT_TRUE(conf->Area);
    EXPECT_EQ((std::vector{conf->MaxSize, conf->WrittenNmbr, conf->ColoredNmbr, conf->FaceNmbr, conf->PtNmbr, conf->PtFace}), (std::vector{12.f, 0.1f, 0.2f, 0.3f, 0.4f, 1.5f}));
    EXPECT_FALSE(levels.GetPuzzleConfig("Boat"));
}
TEST_F(LevelTableTest, PagesComeInOrderAndAreFilledUp)
{
    auto levels = Reading("header\nb,x/1,0,0,0,1.5\n\r\na,x/2,0,0,0,1\nb,x/1,0,0,0,1\nb,y/1,4,5,6,1\nb,x/Empty,0,0,0,1\nb,x/Empty,0,0,0,1", "Runner/CSV/Test");
    EXPECT_EQ(Take(LogType::Error), std::vector<std::string>{"x/1 IS DOUBLED IN CSV (line 4)"});
    // The doubled row is reported and dropped, so the speed of 1.5 from the first one stays.
    EXPECT_EQ(levels.GetPuzzleConfig("1")->m_Speed, 1.5f);
    auto pages = levels.ComputeLCategorie();
    ASSERT_EQ(pages.size(), 2u);
    // Pages follow their first appearance in the table, not the alphabet, and rows of one page may
    // lie apart.
    EXPECT_EQ(pages[0].m_Name + pages[1].m_Name, "ba");
    EXPECT_EQ(pages[0].m_LOnePuzzle.size(), 9u);
    EXPECT_EQ(pages[0].m_LOnePuzzle[0], levels.m_LPDI[0]->m_PzLPto);
    EXPECT_EQ(pages[0].m_LOnePuzzle[1]->m_GainLevel, 6);
    // Page b has four entries: x/1, y/1 and two named Empty, which may repeat without an error.
    // From index 4 on, the page is filled up with null.
    EXPECT_TRUE(pages[0].m_LOnePuzzle[3] && !pages[0].m_LOnePuzzle[4]);
}
TEST_F(LevelTableTest, ADamagedRowIsNamed)
{
    // Three kinds of damage: a name without a directory, missing columns, and a word in place of a
    // number.
    for (auto* row : {"toys,boat,0,0,0,1", "toys,p01/boat,0,0", "toys,p01/boat,much,0,0,1"})
        EXPECT_THROW(Reading(std::string("header\n") + row, "Runner"), Failure) << row;
}
TEST_F(LevelTableTest, AConfigurationKeepsWhatATextLeavesOut)
{
    auto conf = FromJson<ScPuzzleConfig>(R"({"Tlbx": {"ForcedValue": 3}, "Area": true})", JsonForm::Typed);
    EXPECT_EQ(conf.Tlbx.GUIAnchor, (Vector3{0.92f, 1, 10}));
    EXPECT_EQ(conf.Tlbx.ForcedValue, 3);
    EXPECT_EQ(conf.MaxSize, 19);
    auto text = ToJson(conf, JsonForm::Typed);
    // Compares the texts of two rounds, so a field lost or altered on the way through JSON would
    // show.
    EXPECT_EQ(ToJson(FromJson<ScPuzzleConfig>(text, JsonForm::Typed), JsonForm::Typed), text);
}
