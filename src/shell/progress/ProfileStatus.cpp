/*
 * Tells the serializer which fields of a child's progress are stored, and repairs records after
 * reading so that the rest of the game can use them without checks.
 */
#include "shell/progress/ProfileStatus.h"
#include "engine/content/Types.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Progression {
// An older or damaged save may hold fewer counters than games add to
void ProfileStatus::OnAfterDeserialize()
{
    // Only ever grows: two counters become four, the new ones 0, while six stay six.
    m_NbRunnerWonPerDiff.resize(std::max<size_t>(m_NbRunnerWonPerDiff.size(), 4));
    m_NbRunnerWonPerInput.resize(std::max<size_t>(m_NbRunnerWonPerInput.size(), 3));
}
// Reads through each pointer, so the list must hold no null; the step after reading removes those
// that a save brings.
int LevelStatusCollection::Completed() const { return int(std::ranges::count(levels, LevelStatus::State::Done, [](auto& l) { return l->m_State; })); }
std::string LevelStatusKey(LevelStatus::GameType game) { return "levelStatus_" + EnumName(KindOf<LevelStatus::GameType>(), int(game)); }

DESCRIBE(ProfileStatus, Record)
{
    // A field left out of this list is not saved and has its default after loading.
    FIELDS(version, m_PlayerName, m_PlayerBirthMonth, m_PlayerBirthYear, m_PlayerTotalTime, m_PlayerInGameTime, m_IsTutoDone, m_SlotIsOpen, m_SlotWasOpenOnce,
           m_Has1000Coins, m_GooseAllOpen, m_HasPlayBiggerZone, m_BiggerZoneTime, m_GooseTime, m_PuzzleTime, m_RunnerTime, m_HasPlayPuzzle, m_HasPlayMultitouchOnce,
           m_PuzzleMenu_CurrentCategory, m_GooseMenu_CurrentCategory, m_RunnerMenu_CurrentCategory, m_NbPuzzleStarted, m_NbPuzzleWon, m_LastPuzzlePlayed,
           m_LastRunnerPlayed, m_ProfileID, m_RunnerMenu_CurrentDifficulty, m_RunnerMenu_CurrentInputMode, m_NbRunnerStarted, m_NbRunnerWon,
           m_NbRunnerWonPerDiff, m_NbRunnerWonPerInput, m_MaxMoneyEver, m_money)
    AFTER_READING(OnAfterDeserialize)
}
DESCRIBE(LevelStatus) { FIELDS(m_Filename, m_State, m_IsWIP, m_CurrentPrice, m_NbrStars, m_TimeCount, m_GameType) }
DESCRIBE(LevelStatusCollection, Record)
{
    // Without this step null entries from a save would reach Completed.
    FIELDS(levels)
    AFTER_READING(OnAfterDeserialize)
}
}
