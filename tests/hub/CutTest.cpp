/*
 * Cuts small letter pictures into puzzle pieces and compares the result as text. The fixture
 * paints the picture, hands it to the cutter with the piece templates, and writes down value,
 * direction and place of each piece in list order. Because order is part of that text, equal
 * strings mean an equal cut, which is how the tests check that cutting can be repeated.
 */
#include "hub/PuzzleChild.h"
using Core::PreSchool::PuzzleCreator;

class CutTest : public BlockWorldTest {
protected:
    // Rows from the top; a letter for each colour
    static std::string Cut(const std::string& name, const std::vector<std::string>& rows, bool patches = false, int largest = 19)
    {
        int height = int(rows.size());
        auto pattern = Picture::Make(int(rows[0].size()), height);
        pattern->name = name;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < pattern->Width(); ++x)
                if (char c = rows[size_t(height - 1 - y)][size_t(x)]; c != '.') pattern->Set(x, y, {uint8_t(c), 0, 0, 255});
        auto* cutter = (new SceneObject("Cutter"))->Add<PuzzleCreator>();
        cutter->m_PuzzlePiece = Content::Load<Template>("Prefab/Puzzle/Run");
        cutter->m_PuzzlePieceArea = Content::Load<Template>("Prefab/Puzzle/Patch");
        cutter->m_MaxRodSize = largest;
        cutter->m_Patron = pattern;
        auto* puzzle = patches ? cutter->ComputeNumberPerArea() : cutter->ComputePatron();
        std::string pieces;
        for (auto& piece : puzzle->LPieces()) {
            auto at = piece->object().LocalPosition();
            // A piece reads as value, direction, place: "3-1.5,1 " is a 3 turned on its side at x
            // 1.5, y 1, while "|" stands for angle 0.
            pieces += Format("{0}{1}{2},{3} ", piece->Value(), piece->object().Angle() == 0 ? "|" : "-", at.x, at.y);
        }
        Engine::Step(2);                                   // and they live
        // A puzzle without pieces counts as complete from the start, one with pieces doesn't.
        EXPECT_TRUE(puzzle->IsComplete() == pieces.empty());
        DestroyNow(&puzzle->object());
        return pieces;
    }
};
TEST_F(CutTest, APatternIsCutIntoRunsOfOneColour)
{
    std::vector<std::string> boat{"..W..", "..WW.", "..WWW", "BBBBB", ".BBB."};
    // The values add up to the painted cells: 3+3+3+2+2+1 = 14 for the boat, whose rows hold 1, 2,
    // 3, 5 and 3. With a limit of 3, no run is longer than that.
    EXPECT_EQ(Cut("boat", boat, false, 3), "3-1.5,1 3-2.5,0 3|2.5,3 2-4,1 2|3.5,2.5 1|4.5,2 ");
    EXPECT_EQ(Cut("ring", {"AAA", "A.A", "AAA"}), "3|0.5,1 2-2,0 2-2,2 1|2.5,1 ");
    EXPECT_EQ(Cut("dot", {"A"}), "1|0.5,0 ");
    EXPECT_EQ(Cut("none", {".."}), "");
    EXPECT_EQ(Cut("boat", boat, false, 3), Cut("boat", boat, false, 3));
}
TEST_F(CutTest, LongRunsAndPatchesAreCutAlikeEachTime)
{
    std::vector<std::string> line{std::string(25, 'A')};
    auto runs = Cut("line", line), patches = Cut("line", line, true);
    EXPECT_EQ(runs, Cut("line", line));
    EXPECT_EQ(patches, Cut("line", line, true));
    // std::stoi stops at the direction sign, so this reads the value of the first piece alone.
    int first = std::stoi(runs), patch = std::stoi(patches);
    EXPECT_TRUE(first >= 14 && first <= 19) << runs;
    EXPECT_TRUE(patch >= 10 && patch <= 19) << patches;
    EXPECT_NE(patches.find('-'), patches.npos);            // a patch of one row lies on its side
}
