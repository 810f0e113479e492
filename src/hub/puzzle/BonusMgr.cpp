/*
 * Picks pieces of a puzzle that are still free and puts bonuses on them. SetPuzzle clears the old
 * bonuses and has InitializeBonus spread new ones if the puzzle is large enough. The choice rests
 * on GetFreeLPieces, sorted from small value to large: InitBonus draws from the upper end, while
 * GetFreePieces leans to the lower.
 */
#include "hub/puzzle/BonusMgr.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "hub/puzzle/PuzzleBonus.h"

namespace Veltrix::Duvorov::Core::PreSchool {
void BonusMgr::Start()
{
    if (!m_Pzl) m_Pzl = FindFirst<Puzzle>();
    m_TimeStamp = Now();
}
void BonusMgr::SetPuzzle(Puzzle* pzl)
{
    for (auto& bonus : m_LBonus) if (bonus) Destroy(&bonus->object());
    m_LBonus.clear();
    m_LPieceOccupied.clear();
    m_TimeStamp = Now();
    m_Pzl = pzl;
    if (pzl && int(pzl->LPieces().size()) > m_PuzzleMinSize) InitializeBonus();
}
void BonusMgr::InitializeBonus()
{
    // 30 free pieces, a minimum of 10 and a draw of 4 give 20 / 4 = 5 bonuses with 20 / 5 = 4
    // stars each. An untouched puzzle gets at least one; otherwise a result of 0 skips the loop,
    // and with it the division by 0.
    int free = CountFreePiece(0, true), bonuses = (free - m_PuzzleMinSize) / Random::Shared().Int(3, 6);
    if (free == int(m_Pzl->LPieces().size())) bonuses = std::max(1, bonuses);
    for (int i = 0; i < bonuses; ++i) CreateBonus((free - m_PuzzleMinSize) / bonuses);
}

// ---- pieces that are still to be filled ------------------------------------------------------------------------
std::vector<PuzzlePiece*> BonusMgr::GetFreeLPieces(int maxsize, bool includeBonus) const
{
    auto pieces = m_Pzl ? m_Pzl->GetFreePiece() : std::vector<PuzzlePiece*>();
    std::erase_if(pieces, [&](PuzzlePiece* p) {
        // A maxsize of 0 or less sets no limit.
        return (!includeBonus && IsABonus(p)) || (maxsize > 0 && p->Value() > maxsize) || std::ranges::count(m_LPieceOccupied, p);
    });
    std::ranges::stable_sort(pieces, {}, [](PuzzlePiece* p) { return p->Value(); });
    return pieces;
}
PuzzlePiece* BonusMgr::GetFreePieces(int maxsize, bool includeBonus) const
{
    auto pieces = GetFreeLPieces(maxsize, includeBonus);
    // With 20 pieces the upper bound is 18 and with one it is 0, so the index stays inside the
    // list.
    return pieces.empty() ? nullptr : pieces[size_t(Random::Shared().Int(0, Truncate(float(pieces.size()) * 0.9f)))];
}

// ---- bonuses -----------------------------------------------------------------------------------------------------
PuzzleBonus* BonusMgr::MakeBonus()
{
    auto* bonus = Copy(m_PzlBonusPrefab)->Get<PuzzleBonus>();
    m_LBonus.emplace_back(bonus);
    return bonus;
}
void BonusMgr::CreateBonus(int nbrStars)
{
    // Asked before MakeBonus, which at once copies the prefab and lists it.
    if (CountFreePiece(0, false) == 0) return;
    auto* bonus = MakeBonus();
    InitBonus(*bonus);
    bonus->m_NbrSubBonus = nbrStars;
}
void BonusMgr::InitBonus(PuzzleBonus& bonus)
{
    bonus.m_BonuMgr = this;
    bonus.m_Pzl = m_Pzl;
    auto pieces = GetFreeLPieces(0, false);
    int count = int(pieces.size()), index = Random::Shared().Int(Truncate(float(count) * 0.8f), count);
    // Of 10 pieces the draw starts at 8, and min holds it to 9, the last. With none free, no piece
    // is set here.
    if (count > 0) bonus.m_PzlPce = pieces[size_t(std::min(index, count - 1))];
}
void BonusMgr::CreateBonus(PuzzlePiece* piece, int stars)
{
    auto* bonus = MakeBonus();
    bonus->m_BonuMgr = this;
    bonus->m_Pzl = m_Pzl;
    bonus->m_PzlPce = piece;
    bonus->m_NbrSubBonus = stars;
}
// Only takes the bonus off the list; its object isn't destroyed here.
void BonusMgr::RemoveBonus(PuzzleBonus* bonus) { std::erase(m_LBonus, bonus); }
bool BonusMgr::IsABonus(const PuzzlePiece* piece) const { return std::ranges::any_of(m_LBonus, [&](auto& b) { return b && b->m_PzlPce == piece; }); }
DESCRIBE(BonusMgr, Component) { FIELDS(m_PzlBonusPrefab, m_PuzzleMinSize) }
}
