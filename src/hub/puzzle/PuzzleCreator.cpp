/*
 * Cuts a pattern picture into puzzle pieces and hangs them under one new puzzle object. Both cuts
 * run alike: Begin makes the puzzle, EachFreeCell walks the pattern, the callback claims cells in
 * the grid and registers a piece, and End adds the board and reports the result. The grid is the
 * shared state: a callback has to mark the cells it takes, or a later step would cut them again.
 * Random draws are seeded from the pattern's name and taken in walking order, so changing that
 * order changes the cut.
 */
#include "hub/puzzle/PuzzleCreator.h"
#include "engine/base/Log.h"
#include "engine/base/Unicode.h"
#include "hub/puzzle/PuzzleBoard.h"
#include "hub/puzzle/ScPuzzle.h"

namespace Veltrix::Duvorov::Core::PreSchool {
static Colour ColourOf(Pixel p) { return {float(p.r) / 255, float(p.g) / 255, float(p.b) / 255, float(p.a) / 255}; }
static Random DrawsOf(const std::string& name)             // sums the letters
{
    // Addition ignores order, so names with the same letters share a seed: "ab" and "ba" both give
    // 97 + 98 = 195. Overflow just wraps, as the sum is unsigned.
    uint32_t seed = 0;
    for (char16_t unit : Unicode::ToUtf16(name)) seed += unit;
    return Random(seed);
}
// Each cell that is neither empty nor used, column after column from below
template<class F> static void EachFreeCell(const Picture& pattern, PuzzleCreator::Grid& grid, F cut)
{
    for (int x = 0; x < grid.width; ++x)
        for (int y = 0; y < grid.height; ++y) {
            if (grid(x, y)) continue;
            // A fully transparent pixel is marked as used and gets no piece. Partly transparent
            // ones are cut like the rest.
            if (auto pixel = pattern.Get(x, y); pixel.a == 0) grid(x, y) = true;
            else cut(x, y, ColourOf(pixel));
        }
}
Puzzle* PuzzleCreator::Begin() const
{
    auto* o = new SceneObject(m_Patron->name);
    o->SetPosition({0, 5, 0});
    auto* puzzle = o->Add<Puzzle>();
    puzzle->m_Particles = m_Particles;
    return puzzle;
}
Puzzle* PuzzleCreator::End(Puzzle* puzzle, Vector2 corner)
{
    // The corner is the lower left corner of cell 0,0 in the puzzle's own space. It differs
    // between the two cuts because runs centre a column at x + 0.5, while patches centre it at x.
    if (m_Board) if (auto* board = Copy(m_Board, &puzzle->object())->Get<PuzzleBoard>()) board->Lay(*m_Patron, corner);
    m_PuzzleCreated = puzzle;
    if (m_ScPuzzleConf) m_ScPuzzleConf->MaxSlotSize = float(m_MaxRodSize);
    return puzzle;
}

// ---- straight runs --------------------------------------------------------------------------------------------
Puzzle* PuzzleCreator::ComputePatron()
{
    if (!m_Patron) { Log::Info("Pas de patron present"); return nullptr; }
    Random random = DrawsOf(m_Patron->name);
    auto* puzzle = Begin();
    Grid grid{m_Patron->Width(), m_Patron->Height()};
    EachFreeCell(*m_Patron, grid, [&](int x, int y, Colour colour) {
        // Looking up and right is enough: the walk has already used up the columns to the left and
        // the cells below. On a tie the piece stands upright.
        int up = Count(x, y, grid, true), right = Count(x, y, grid, false), size = std::max(up, right);
        // Long runs lose up to 30 percent, rounded down: 19 becomes 14 to 19. The cells cut off
        // stay free, and the walk makes further pieces of them.
        if (size > 10) size -= Truncate(random.Float(0, 0.3f) * float(size));
        bool vertical = up >= right;
        auto* piece = CreatePiece(size, colour, vertical);
        piece->object().SetParent(&puzzle->object());
        piece->object().SetLocalPosition(ComputePos(x, y, size, vertical));
        FillIndex(x, y, size, grid, vertical);
        puzzle->RegisterPieces(piece);
    });
    return End(puzzle, {0, -0.5f});
}
int PuzzleCreator::Count(int x, int y, Grid& grid, bool vertical) const { return std::min(m_MaxRodSize, Count_LL(x, y, grid, *m_Patron, vertical)); }
int PuzzleCreator::Count_LL(int x, int y, Grid& grid, const Picture& picture, bool vertical)
{
    auto colour = picture.Get(x, y);
    // The starting cell counts without being tested, so the result is at least 1. The run ends at
    // the border, at a used cell or at another colour.
    int n = 1;
    for (;; ++n) {
        int nextX = vertical ? x : x + n, nextY = vertical ? y + n : y;
        if (!grid.Contains(nextX, nextY) || grid(nextX, nextY) || picture.Get(nextX, nextY) != colour) return n;
    }
}
PuzzlePiece* PuzzleCreator::CreatePiece(int size, Colour colour, bool vertical) const
{
    auto* piece = Copy(m_PuzzlePiece, Vector3{})->Get<PuzzlePieceColor>();
    piece->SetValue(size);
    // Has to be set before the piece starts, because PuzzlePieceColor::Init hands the colour on to
    // the result display.
    piece->m_Color = colour;
    if (!vertical) piece->object().SetRotation({0, 0, -90});
    return piece;
}
// Gives the middle of the run. For x 2, y 3 and size 4, an upright piece sits at 2.5, 4.5 and
// covers y from 2.5 to 6.5; a lying one sits at 4, 3 and covers x from 2 to 6.
Vector3 PuzzleCreator::ComputePos(int x, int y, int size, bool vertical)
{
    float half = float(size) / 2;
    return vertical ? Vector3{float(x) + 0.5f, float(y) + half - 0.5f, 0} : Vector3{float(x) + half, float(y), 0};
}
void PuzzleCreator::FillIndex(int x, int y, int size, Grid& grid, bool vertical)
{
    for (int i = 0; i < size && grid.Contains(x, y); ++i, ++(vertical ? y : x)) grid(x, y) = true;
}

// ---- patches ----------------------------------------------------------------------------------------------------
Puzzle* PuzzleCreator::ComputeNumberPerArea()
{
    if (!m_Patron) { Log::Info("Pas de patron present"); return nullptr; }
    Random random = DrawsOf(m_Patron->name);
    // Rebuilt for each cut, so that changed pipe values or a new largest size take effect.
    auto& sizes = m_PosibleSizeForArea.emplace(m_Pipe1Value, m_Pipe2Value, m_MaxRodSize);
    auto* puzzle = Begin();
    Grid grid{m_Patron->Width(), m_Patron->Height()};
    EachFreeCell(*m_Patron, grid, [&](int x, int y, Colour colour) {
        auto* piece = CreatePieceArea(puzzle->object(), CountArea(x, y, grid, *m_Patron, sizes.GetNextSize(random)), colour);
        // Replaces the ValueColor with which CreatePieceArea has just drawn the piece. It shows
        // from the next ComputeRender on, which Init calls when the piece starts.
        piece->SetDisplayType(PuzzlePiece::DisplayType::None);
        puzzle->RegisterPieces(piece);
    });
    return End(puzzle, {-0.5f, -0.5f});
}
// A pipe below 2 counts as absent. Pipes 4 and 5 with a largest size of 15 give 10, 12, 13, 14 and
// 15, but not 11, which no mix of them reaches.
PuzzleCreator::PosibleSizeForArea::PosibleSizeForArea(int pipe1, int pipe2, int maxRodSize)
    : m_Pipe1(pipe1 < 2 ? 0 : pipe1), m_Pipe2(pipe2 < 2 ? 0 : pipe2), m_MaxRodSize(maxRodSize)
{
    if (m_Pipe1 || m_Pipe2)
        for (int i = 0; i < maxRodSize; ++i)
            for (int j = 0; j < maxRodSize; ++j)
                if (int sum = i * m_Pipe1 + j * m_Pipe2; sum >= 10 && sum <= maxRodSize && !std::ranges::count(m_LPossibleSize, sum)) m_LPossibleSize.push_back(sum);
    // Added without a test for duplicates, so the list has at least one entry to draw from, even
    // without pipes or with a largest size below ten.
    m_LPossibleSize.push_back(maxRodSize);
}
// Grows a patch outwards from one cell, nearest neighbours first. The list is both the result and
// the queue of cells whose sides are still to be tried. It can end below the limit when the colour
// runs out, and it holds at least the starting cell.
PuzzleCreator::Cells PuzzleCreator::CountArea(int x, int y, Grid& grid, const Picture& picture, int sizeLimit)
{
    // Below, left, right, above. Unlike a run, a patch must look back too: it can go round a
    // corner and reach free cells under its start.
    constexpr int VoisinX[] = {0, -1, 1, 0}, VoisinY[] = {-1, 0, 0, 1};
    auto colour = picture.Get(x, y);
    Cells cells{{float(x), float(y)}};
    grid(x, y) = true;
    for (size_t i = 0; i < cells.size(); ++i)
        for (int side = 0; side < 4; ++side) {
            if (int(cells.size()) >= sizeLimit) return cells;
            int nextX = Round(cells[i].x) + VoisinX[side], nextY = Round(cells[i].y) + VoisinY[side];
            if (!grid.Contains(nextX, nextY) || grid(nextX, nextY) || picture.Get(nextX, nextY) != colour) continue;
            // Marked when found, not when its own turn comes, or two neighbours could both add the
            // same cell.
            grid(nextX, nextY) = true;
            cells.push_back({float(nextX), float(nextY)});
        }
    return cells;
}
PuzzlePiece* PuzzleCreator::CreatePieceArea(SceneObject& parent, const Cells& cells, Colour colour) const
{
    auto* piece = Copy(m_PuzzlePieceArea, &parent)->Get<PuzzlePieceArea>();
    auto at = FindCentralPnt(cells);
    // Order matters from here on: SetValue draws with the current display type, and SetListPnt
    // uses the texture and the rotation set before it.
    piece->SetDisplayType(PuzzlePiece::DisplayType::ValueColor);
    piece->object().SetLocalPosition(WithZ(at, 5));
    piece->SetValue(int(cells.size()));
    piece->SetTexture(m_PatronReal ? m_PatronReal : m_Patron, {0, 0, float(m_Patron->Width()), float(m_Patron->Height())});
    bool lies = PieceIsSpecialHorizontal(cells);
    if (lies) piece->object().SetRotation({0, 0, -90});
    piece->SetListPnt(cells, colour, at, !lies);
    return piece;
}
// Takes the centre of gravity unless that lies 0.9 or more from the nearest cell, as in a hole.
// Two cells side by side keep their middle, 0.5 away; a ring of eight around a gap has its centre
// 1 away and gets one of its cells instead. The list must not be empty.
Vector2 PuzzleCreator::FindCentralPnt(const Cells& cells)
{
    Vector2 mean = MathUtil::ComputeGravityCenter(cells);
    auto nearest = std::ranges::min_element(cells, {}, [&](Vector2 cell) { return Distance(cell, mean); });
    return Distance(*nearest, mean) < 0.9f ? mean : *nearest;
}
bool PuzzleCreator::PieceIsSpecialHorizontal(const Cells& cells)
{
    // A single cell counts as upright, although it fills a row by itself.
    return cells.size() > 1 && std::ranges::all_of(cells, [&](Vector2 cell) { return cell.y == cells[0].y; });
}
DESCRIBE(PuzzleCreator, Component) { FIELDS(m_Patron, m_PatronReal, m_Particles, m_PuzzlePiece, m_PuzzlePieceArea, m_Board, m_MaxRodSize, m_Pipe1Value, m_Pipe2Value, m_ScPuzzleConf) }
}
