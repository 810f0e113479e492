/*
 * Loads, changes and resets the stored progress record of the playing child. Load comes first,
 * since the other members work on profileStatus, which is null until then. Plain settings reach
 * storage through Save, while the counters change only the record in memory and wait for a later
 * Save. The static Count functions find the current manager through ProfileContextManager, so
 * games need not hold one.
 */
#include "shell/progress/ProfileStatusManager.h"
#include "engine/base/Unicode.h"
#include "engine/device/Device.h"
#include "framework/persistence/RecoveryReads.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::Progression {
namespace Recovery = AccountServices::Utilities::DataStorageRecoveryExtensions;
static constexpr int UnlockedCoins = 12000;

// ---- the record ---------------------------------------------------------------------------------------------
void ProfileStatusManager::Load(Tamboro::Profiles::IProfile& profile)
{
    // Asked before the next line, which creates a record when there is none; afterwards a new
    // profile could not be told from an old one.
    bool isNew = !storage->HasKey(storageKey);
    profileStatus = Recovery::GetOrCreateSafe<ProfileStatus>(*storage, storageKey);
    if (isNew) profileStatus->m_money = Device::IsEditor() ? UnlockedCoins : 0;
    // A profile with the flag gets its coins filled up again at each load, whatever it has spent.
    if (HasThousandCoins()) SetCoins(UnlockedCoins);
    profileStatus->m_KMap.CompleteWithDefaultKMap();
    SetPlayerName(profile.Nickname());
    CurrentSlot_SetOpen(true);
}
void ProfileStatusManager::Reset()
{
    auto fresh = std::make_shared<ProfileStatus>();
    // Version() still reads the old record here, so the new one must not take its place before
    // this line.
    fresh->version = Version() + 1;
    fresh->m_KMap.CompleteWithDefaultKMap();
    profileStatus = fresh;
    for (auto game : GameTypes) storage->Set(LevelStatusKey(game), std::make_shared<LevelStatusCollection>());
}

// ---- the player ---------------------------------------------------------------------------------------------
void ProfileStatusManager::SetPlayerName(const std::string& name)
{
    if (name == PlayerName()) return;
    // The name is put in capitals first, so "Grimson" matches "GRIMSON"; entries of unlockNames
    // must themselves be in capitals.
    if (std::ranges::count(unlockNames, Unicode::Upper(name))) {
        SetHasThousandCoins(true);
        SetAllGooseOpen(true);
        SetTutorialDone(true);
        SetHasPlayedPuzzle(true);
        SetHasPlayedBiggerZone(true);
    }
    profileStatus->m_PlayerName = name;
    Save();
}
void ProfileStatusManager::SetPlayerBirth(int month, int year)
{
    profileStatus->m_PlayerBirthMonth = month;
    profileStatus->m_PlayerBirthYear = year;
    Save();
}
void ProfileStatusManager::SetHasPlayedBiggerZone(bool has)
{
    profileStatus->m_HasPlayBiggerZone = has;
    Save();
}
void ProfileStatusManager::CurrentSlot_SetOpen(bool open)
{
    if (auto* reports = open ? ProfileContextManager::Reports() : nullptr) {
        if (!profileStatus->m_SlotIsOpen) reports->SendEvent("Slot:OpenSlot");
        // The flag is set only when there are reports to send to, so without them the first
        // opening is still told later.
        if (!std::exchange(profileStatus->m_SlotWasOpenOnce, true)) reports->SendEvent("Slot:SlotWasOpenOnce");
    }
    Change(&ProfileStatus::m_SlotIsOpen, open);
}

// ---- counters -----------------------------------------------------------------------------------------------
void ProfileStatusManager::WinRunner(int difficulty, int inputMode)
{
    ++profileStatus->m_NbRunnerWon;
    // at() throws for a number outside the array, after the total above has already grown.
    ++profileStatus->m_NbRunnerWonPerDiff.at(size_t(difficulty));
    ++profileStatus->m_NbRunnerWonPerInput.at(size_t(inputMode));
}
void ProfileStatusManager::KnowledgeIncrease(std::string_view name)
{
    if (auto* counter = profileStatus->m_KMap.Get<KnowledgeValueI>(name)) counter->Increase(1);
}
void ProfileStatusManager::SetMaxMoneyAtStartLevel(std::string_view mapName, int category, int level, int maxMoney)
{
    auto* cells = profileStatus->m_KMap.Get<KnowledgeArrayI>(mapName);
    // Nine levels to a category: category 2, level 4 is cell 22. Level 9 would fall on the next
    // category's first cell.
    int cell = category * 9 + level;
    if (cells->m_Data.at(size_t(cell)) == -1) cells->SetValue(cell, maxMoney);
}
template<class T> static T* PlayingChilds(std::string_view name)
{
    auto* status = ProfileContextManager::Status();
    return status && status->profileStatus ? status->profileStatus->m_KMap.Get<T>(name) : nullptr;
}
void ProfileStatusManager::Count(std::string_view name, int a)
{
    auto* cells = PlayingChilds<KnowledgeArrayI>(name);
    // With 5 cells, 7 counts in cell 4, the last; numbers below 1 are ignored.
    if (cells && a >= 1) cells->Increase(std::min(a, cells->GetLength()) - 1, 1);
}
void ProfileStatusManager::Count(std::string_view name, int a, int b)
{
    auto* cells = PlayingChilds<KnowledgeArray2I>(name);
    if (cells && a >= 1 && b >= 1) cells->Increase(std::min(a, cells->GetLength(0)) - 1, std::min(b, cells->GetLength(1)) - 1, 1);
}
}
