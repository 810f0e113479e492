#pragma once
#include "engine/base/Random.h"
#include "hub/puzzle/Puzzle.h"

namespace Veltrix::Duvorov {
namespace Core::Menus { class ScPuzzle; }
namespace Core::PreSchool {
// Cuts a pattern, one pixel a cell, into the pieces of a puzzle: into straight runs of one colour, or into patches that reveal a drawing.
// The same name always gives the same cut.
class PuzzleCreator : public Component {
    DESCRIBED(PuzzleCreator)
public:
    using Cells = std::vector<Vector2>;
    // Cells that are used up, by column and row
    struct Grid {
        int width, height;
        std::vector<char> used = std::vector<char>(size_t(width) * size_t(height));
        bool Contains(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }
        char& operator()(int x, int y) { return used[size_t(y * width + x)]; }
    };
    // The sums that two pipes can build, from ten on: a patch is given one of them
    struct PosibleSizeForArea {
        PosibleSizeForArea(int pipe1, int pipe2, int maxRodSize);
        int GetNextSize(Random& random) const { return m_LPossibleSize[size_t(random.Int(0, int(m_LPossibleSize.size())))]; }
        int m_Pipe1, m_Pipe2, m_MaxRodSize;
        std::vector<int> m_LPossibleSize;
    };

    std::shared_ptr<Picture> m_Patron, m_PatronReal;       // the pattern; the drawing that patches reveal, if there is one
    std::shared_ptr<Template> m_Particles, m_PuzzlePiece, m_PuzzlePieceArea;
    std::shared_ptr<Template> m_Board;                     // the canvas behind the pieces
    int m_MaxRodSize = 19, m_Pipe1Value = 2, m_Pipe2Value = 5;
    Ref<Puzzle> m_PuzzleCreated;
    std::optional<PosibleSizeForArea> m_PosibleSizeForArea;            // of the last cut into patches
    Ref<Menus::ScPuzzle> m_ScPuzzleConf;

    Puzzle* ComputePatron();
    Puzzle* ComputeNumberPerArea();
    void CreatePrefab() {}

    int Count(int x, int y, Grid& grid, bool vertical) const;          // the run from a cell upwards or to the right, at most the largest rod
    static int Count_LL(int x, int y, Grid& grid, const Picture& picture, bool vertical);
    PuzzlePiece* CreatePiece(int size, Colour colour, bool vertical) const;
    static Vector3 ComputePos(int x, int y, int size, bool vertical);
    static void FillIndex(int x, int y, int size, Grid& grid, bool vertical);
    static Cells CountArea(int x, int y, Grid& grid, const Picture& picture, int sizeLimit);
    PuzzlePiece* CreatePieceArea(SceneObject& parent, const Cells& cells, Colour colour) const;
    static Vector2 FindCentralPnt(const Cells& cells);
    static bool PieceIsSpecialHorizontal(const Cells& cells);          // all in one row
private:
    Puzzle* Begin() const;
    Puzzle* End(Puzzle* puzzle, Vector2 corner);
};
}
}
