/*
 * Gives games typed access to one ProfileStatus record and writes it to storage under a single
 * key. Getters read the record directly, so it must be loaded first. Most setters go through
 * Change, which compares, assigns and saves; counters and times only touch memory. The slot
 * functions answer for the one player there is, whatever index they are given.
 */
#pragma once
#include "cloud/profiles/Profile.h"
#include "framework/persistence/DataStorage.h"
#include "shell/progress/ProfileStatus.h"

namespace Veltrix::Duvorov::Core::Progression {
// The progress of the child that plays: games read and change it here, and its storage keeps it.
// `Set...` stores the record when something changed; counters and times ride along with the next change.
class ProfileStatusManager {
public:
    // Progression.cpp looks up the record by storageKey too, so another key here would also change
    // what it finds in a stored profile.
    static constexpr const char *storageKey = "profileInfo", *DEFAULT_TAMBORO_FAMILY_USER_NAME = "default_t_family_user", *SLOT_DATA_PATH = "Slot_Infos";
    // Only keeps the storage; nothing is read until Load.
    explicit ProfileStatusManager(std::shared_ptr<Nimbal::Persistence::IFullDataStorage> storage) : storage(std::move(storage)) {}
    const std::shared_ptr<Nimbal::Persistence::IFullDataStorage> storage;
    std::shared_ptr<ProfileStatus> profileStatus;          // null until loaded
    std::vector<std::string> unlockNames = {"GRIMSON", "QZRV"};        // a player of such a name finds everything open

    void Load(Tamboro::Profiles::IProfile& profile);
    // Stores the whole record, so it also carries the counters and times gathered since the last
    // call.
    void Save() { storage->Set(storageKey, profileStatus); }
    // Writes fresh level collections to storage at once, but the new record stays in memory until
    // Save.
    void Reset();                                          // the caller saves

    int Coins() const { return profileStatus->m_money; }
    // Spending and earning both end here with the new total, not a difference: to add 50 to 200,
    // pass 250.
    void SetCoins(int coins) { Change(&ProfileStatus::m_money, coins); }
    int MaxMoneyEver() const { return profileStatus->m_MaxMoneyEver; }
    int Version() const { return profileStatus->version; }

    const std::string& PlayerName() const { return profileStatus->m_PlayerName; }
    // Does nothing for the name already held, so the unlocking for special names happens only when
    // the name changes.
    void SetPlayerName(const std::string& name);
    int PlayerBirthMonth() const { return profileStatus->m_PlayerBirthMonth; }
    int PlayerBirthYear() const { return profileStatus->m_PlayerBirthYear; }
    // Stores on each call, even with the same month and year.
    void SetPlayerBirth(int month, int year);

    bool TutorialDone() const { return profileStatus->m_IsTutoDone; }
    void SetTutorialDone(bool done) { Change(&ProfileStatus::m_IsTutoDone, done); }
    bool AllGooseOpen() const { return profileStatus->m_GooseAllOpen; }
    void SetAllGooseOpen(bool open) { Change(&ProfileStatus::m_GooseAllOpen, open); }
    bool HasThousandCoins() const { return profileStatus->m_Has1000Coins; }
    // Sets the flag alone; the coins themselves are filled up by the next Load.
    void SetHasThousandCoins(bool has) { Change(&ProfileStatus::m_Has1000Coins, has); }
    bool HasPlayedPuzzle() const { return profileStatus->m_HasPlayPuzzle; }
    void SetHasPlayedPuzzle(bool has) { Change(&ProfileStatus::m_HasPlayPuzzle, has); }
    bool HasPlayMultitouchOnce() const { return profileStatus->m_HasPlayMultitouchOnce; }
    void SetHasPlayMultitouchOnce(bool has) { Change(&ProfileStatus::m_HasPlayMultitouchOnce, has); }
    bool HasPlayedBiggerZone() const { return profileStatus->m_HasPlayBiggerZone; }
    void SetHasPlayedBiggerZone(bool has);                 // always stores

    const std::string& LastPuzzlePlayed() const { return profileStatus->m_LastPuzzlePlayed; }
    void SetLastPuzzlePlayed(const std::string& name) { Change(&ProfileStatus::m_LastPuzzlePlayed, name); }
    const std::string& LastRunnerPlayed() const { return profileStatus->m_LastRunnerPlayed; }
    void SetLastRunnerPlayed(const std::string& name) { Change(&ProfileStatus::m_LastRunnerPlayed, name); }
    int PuzzleMenuCurrentCategory() const { return profileStatus->m_PuzzleMenu_CurrentCategory; }
    void SetPuzzleMenuCurrentCategory(int category) { Change(&ProfileStatus::m_PuzzleMenu_CurrentCategory, category); }
    int GooseMenuCurrentCategory() const { return profileStatus->m_GooseMenu_CurrentCategory; }
    void SetGooseMenuCurrentCategory(int category) { Change(&ProfileStatus::m_GooseMenu_CurrentCategory, category); }
    int RunnerMenuCurrentCategory() const { return profileStatus->m_RunnerMenu_CurrentCategory; }
    void SetRunnerMenuCurrentCategory(int category) { Change(&ProfileStatus::m_RunnerMenu_CurrentCategory, category); }
    int RunnerCurrentDifficulty() const { return profileStatus->m_RunnerMenu_CurrentDifficulty; }
    void SetRunnerCurrentDifficulty(int difficulty) { Change(&ProfileStatus::m_RunnerMenu_CurrentDifficulty, difficulty); }
    int RunnerCurrentInputMode() const { return profileStatus->m_RunnerMenu_CurrentInputMode; }
    void SetRunnerCurrentInputMode(int mode) { Change(&ProfileStatus::m_RunnerMenu_CurrentInputMode, mode); }

    // Seconds are added to a running sum without a Save, so this can be called often without
    // writing to storage each time.
    void AddPlayerInGameTime(float seconds) { profileStatus->m_PlayerInGameTime += seconds; }
    void AddBiggerZoneTime(float seconds) { profileStatus->m_BiggerZoneTime += seconds; }
    void AddGooseTime(float seconds) { profileStatus->m_GooseTime += seconds; }
    void AddPuzzleTime(float seconds) { profileStatus->m_PuzzleTime += seconds; }
    void AddRunnerTime(float seconds) { profileStatus->m_RunnerTime += seconds; }
    // Started and won are counted apart; neither call checks the other.
    void StartPuzzle() { ++profileStatus->m_NbPuzzleStarted; }
    void WinPuzzle() { ++profileStatus->m_NbPuzzleWon; }
    void StartRunner() { ++profileStatus->m_NbRunnerStarted; }
    void WinRunner(int difficulty, int inputMode);         // 0 to 3, 0 to 2

    // The result belongs to the present record. Ask again after Load or Reset, which put another
    // one in its place.
    KnowledgeBase* GetKnowledge(std::string_view name) const { return profileStatus->m_KMap.GetKnowledge(name); }
    void KnowledgeIncrease(std::string_view name);
    // A cell holding -1 has no value yet; once it holds another number, later calls leave it
    // alone.
    void SetMaxMoneyAtStartLevel(std::string_view mapName, int category, int level, int maxMoney);     // only the first counts
    // Adds one to the playing child's counter; numbers count from 1, larger ones in the last cell
    static void Count(std::string_view name, int a);
    // Each number is limited by its own dimension, and the call is ignored if either is below 1.
    static void Count(std::string_view name, int a, int b);

    // From the time when one save held several players: there is one now, whatever the index
    void CurrentSlot_SetOpen(bool open);
    bool CurrentSlot_IsOpen() const { return profileStatus->m_SlotIsOpen; }
    bool IsSlotOpen(int) const { return CurrentSlot_IsOpen(); }
    bool OneSlotOpen() const { return CurrentSlot_IsOpen(); }
    // Null only before the record is loaded. The pointer leads into the record, so it should not
    // be kept across Load or Reset.
    const std::string* GetSlotPlayerName(int) const { return profileStatus ? &profileStatus->m_PlayerName : nullptr; }
    int GetCurrentPlayerIndex() const { return 0; }
    std::string GetPlayerPath(int) const { return "Slot_0/"; }
    std::string GetCurrentPlayerPath() const { return "Slot_0/"; }
private:
    // T is taken from the field alone, because type_identity_t keeps the value out of the
    // deduction; the value then converts to the field's type.
    template<class T> void Change(T ProfileStatus::*field, const std::type_identity_t<T>& value)
    {
        auto& now = (*profileStatus).*field;
        // An equal value ends the call without a Save, so counters that wait for one go on
        // waiting.
        if (now == value) return;
        now = value;
        Save();
    }
};
}
namespace Veltrix::Duvorov { using Core::Progression::ProfileStatusManager; }
