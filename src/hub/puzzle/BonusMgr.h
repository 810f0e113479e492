#pragma once
#include "hub/puzzle/Puzzle.h"

namespace Veltrix::Duvorov::Core::PreSchool {
class PuzzleBonus;

// Hides bonuses on some pieces of a large puzzle: whoever fills one gets stars that fill others
class BonusMgr : public Component {
    DESCRIBED(BonusMgr)
public:
    std::shared_ptr<Template> m_PzlBonusPrefab;
    Ref<Puzzle> m_Pzl;
    std::vector<Ref<PuzzleBonus>> m_LBonus;                // that still wait, or burst
    std::vector<Ref<PuzzlePiece>> m_LPieceOccupied;        // to which a star flies
    int m_PuzzleMinSize = 15;                              // no bonus in smaller ones
    float m_TimeStamp = 0, m_Timer = 10;

    void SetPuzzle(Puzzle* pzl);
    std::vector<PuzzlePiece*> GetFreeLPieces(int maxsize, bool includeBonus) const;        // smallest first; 0: of any size
    int CountFreePiece(int maxsize, bool includeBonus) const { return int(GetFreeLPieces(maxsize, includeBonus).size()); }
    PuzzlePiece* GetFreePieces(int maxsize, bool includeBonus) const;  // one of them, none of the largest
    void CreateBonus(int nbrStars);                        // on one of the largest
    void CreateBonus(PuzzlePiece* piece, int stars);
    void InitBonus(PuzzleBonus& bonus);
    void AddOccupied(PuzzlePiece* piece) { m_LPieceOccupied.emplace_back(piece); }
    void RemoveBonus(PuzzleBonus* bonus);
    bool IsABonus(const PuzzlePiece* piece) const;
    void Start() override;
private:
    void InitializeBonus();
    PuzzleBonus* MakeBonus();
};
}
