/*
 * Checks how runner levels are built from small pictures and from text, and what can be asked of
 * them afterwards. Drawn turns rows of letters into a Picture, the level bank makes a level of it,
 * and Walls writes its walls as one string, so that places, sizes and order are compared at once.
 * Nothing here is played; the tests read the lists of the finished level directly.
 */
#include "engine/base/Format.h"
#include "modes/runner/level/RN_Decor.h"
#include "modes/runner/level/RunnerItems.h"
#include "modes/runner/level/RunnerLevelBank.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;

class RunnerLevelTest : public EngineTest {
protected:
    // Top row first; letters as in tools/runner-levels, and "b" for a block that is a little transparent
    static std::shared_ptr<Picture> Drawn(const std::vector<std::string>& rows, const char* name = "Level")
    {
        static const std::map<char, Pixel> colours{{'#', {255, 0, 0}}, {'b', {255, 0, 0, 254}}, {'F', {0, 255, 0}}, {'*', {0, 255, 255}}, {'+', {2, 0, 253, 9}}, {'o', {255, 128, 0}}, {'%', {0, 0, 0, 0}}, {'.', {255, 255, 255}}};
        auto picture = Picture::Make(int(rows[0].size()), int(rows.size()));
        // Row 0 of the picture is the bottom one, hence the reversed index: with four rows, y = 3
        // reads rows[0]. Every row must be as long as the first, and a letter without a colour
        // makes at() throw.
        for (int y = 0; y < picture->Height(); ++y) for (int x = 0; x < picture->Width(); ++x) picture->Set(x, y, colours.at(rows[rows.size() - 1 - size_t(y)][size_t(x)]));
        picture->name = name;
        return picture;
    }
    static std::string Walls(const RN_Level& level)
    {
        std::string all;
        for (auto& w : level.m_LWallConf) all += ToText(w->m_PosX) + "/" + ToText(w->m_PosY) + "/" + ToText(w->m_Height) + " ";
        return all;
    }
};
TEST_F(RunnerLevelTest, RunsOfBlocksAreWallsAndSeamsCoverTheirJoints)
{
    // A block in picture row y stands at y - 1, so the two lower rows give -1 with height 2 and
    // the top one gives 2. The seam at 0.5 starts half a cell higher and is one cell shorter than
    // the columns it joins.
    EXPECT_EQ(Walls(*RunnerLevelBank::CreateLevelFromTexture(Drawn({"#.", "..", "##", "##"}))), "0/-1/2 0/2/1 0.5/-0.5/1 1/-1/2 ");
    // The number after the underscore shifts the level: -1 becomes -3. The block with alpha 254
    // yields no wall.
    EXPECT_EQ(Walls(*RunnerLevelBank::CreateLevelFromTexture(Drawn({"#b"}, "Cave_-2"))), "0/-3/1 ");
    EXPECT_THROW(RunnerLevelBank::CreateLevelFromTexture(Drawn({"#"}, "Cave_x")), Failure);
}
TEST_F(RunnerLevelTest, EveryColourLaysItsThing)
{
    auto level = RunnerLevelBank::CreateLevelFromTexture(Drawn({"*+o%F", "....F"}));
    std::string all;
    for (auto& item : level->m_LBonusConf) all += *item->PrefabName + (item->m_ShowHeight ? "! " : " ");
    EXPECT_EQ(all, "RN_Bonus RN_Bonus! RN_Coin RN_Breakable ");
    // Only the two stars count; coin and breakable do not. The two flag cells in the last column
    // make one flag.
    EXPECT_EQ(level->m_MaxBonus, 2);
    EXPECT_EQ(level->m_PosFlag, (Vector2{4, 0}));
}
TEST_F(RunnerLevelTest, TopAndFloorAreThoseAroundTheRunner)
{
    std::vector<std::string> rows(12, std::string(40, '.'));
    rows[11] = "###" + std::string(37, '.');
    // This is row 9 from below, 25 columns from the first place asked about but only 5 from the
    // second.
    rows[2][25] = '*';
    auto level = RunnerLevelBank::CreateLevelFromTexture(Drawn(rows));
    EXPECT_EQ(level->GetHeight(0), 8);
    EXPECT_EQ(level->GetHeight(20), 9);
    EXPECT_EQ(level->GetFloor(0), 0);
    EXPECT_EQ(level->GetFloor(20), 0);                     // the last one before the hole
}
TEST_F(RunnerLevelTest, ATextLaysPlatformsToo)
{
    RN_Level level;
    // Commas and semicolons both separate, and a carriage return does no harm. A wall is lowered
    // by one, from 2 to 1, while a platform keeps its 1.5. The cloud and the wall without a height
    // lay nothing, which leaves five entries.
    level.LoadData_LL("// a comment\n1,wall,2,3\r\n2;window;1;2;GLASS\n3,platform,1.5,4\n4,bonus,2\n5,nums,1,7\n6,cloud,1\n7,wall,1");
    EXPECT_EQ(Walls(level), "1/1/3 ");
    EXPECT_EQ(level.m_LWindConf.at(0)->m_Type, RN_Windows::WindowsType::GLASS);
    EXPECT_EQ(level.m_LPlatformConf.at(0)->m_PosY, 1.5f);
    EXPECT_EQ(level.m_LNumsConf.at(0)->Value, 7);
    EXPECT_EQ(level.m_LConf.size(), 5u);
    EXPECT_EQ(level.m_MaxBonus, 0);
}
TEST_F(RunnerLevelTest, ShadowsFadeWithTheHeight)
{
    // Alpha is 1 - y / 10 from the ground up to 10, so 9.9 leaves 0.01; below the ground there is
    // no shadow.
    struct Case { float y, alpha; } cases[] = {{0, 1}, {5, 0.5f}, {9.9f, 0.01f}, {10, 0}, {-1, 0}};
    for (auto& c : cases) EXPECT_NEAR(RN_LevelShadow::CreateArraysOfQuads({{3, c.y, 0}}).colours[0].a, c.alpha, 0.001f) << c.y;
}
TEST_F(RunnerLevelTest, TheBankKeepsLevelsOfOneNameApart)
{
    RunnerLevelBank bank;
    for (auto* rows : {"#", "##", "###"}) bank.AddLevel("Cave", Drawn({rows}));
    EXPECT_EQ(bank.ToString(), "Cave\nCave(1)\nCave(2)\n");
    EXPECT_EQ(bank.GetName(-1) + bank.GetName(3), "");
    // Two walls single out the second picture, as the three differ in their width.
    EXPECT_EQ(bank.GetLevel("Cave(1)")->m_LWallConf.size(), 2u);
    EXPECT_FALSE(bank.GetLevel("Hill"));
}
