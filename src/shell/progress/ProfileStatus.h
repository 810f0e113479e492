#pragma once
#include "shell/KnowledgeMap.h"

// What a child's save file holds of its progress. Save files name these classes: they keep their names and their namespace.
namespace Veltrix::Duvorov::Core::Progression {
struct ProfileStatus : Record {
    int version = 0;                                       // one more with each reset
    std::string m_PlayerName = "Player_X";
    int m_PlayerBirthMonth = 2, m_PlayerBirthYear = 2010;
    float m_PlayerTotalTime = 0, m_PlayerInGameTime = 0;   // seconds in the game; in levels
    bool m_IsTutoDone = false, m_SlotIsOpen = false, m_SlotWasOpenOnce = false;
    bool m_Has1000Coins = false;                           // everything is unlocked: 12000 coins at every start
    bool m_GooseAllOpen = false, m_HasPlayBiggerZone = false;
    float m_BiggerZoneTime = 0, m_GooseTime = 0, m_PuzzleTime = 0, m_RunnerTime = 0;
    bool m_HasPlayPuzzle = false, m_HasPlayMultitouchOnce = false;
    int m_PuzzleMenu_CurrentCategory = 0, m_GooseMenu_CurrentCategory = 0, m_RunnerMenu_CurrentCategory = 0;
    int m_NbPuzzleStarted = 0, m_NbPuzzleWon = 0;
    std::string m_LastPuzzlePlayed, m_LastRunnerPlayed = "RunnerLvl001", m_ProfileID;
    int m_RunnerMenu_CurrentDifficulty = 1, m_RunnerMenu_CurrentInputMode = 2;
    int m_NbRunnerStarted = 0, m_NbRunnerWon = 0;
    std::vector<int> m_NbRunnerWonPerDiff = std::vector<int>(4), m_NbRunnerWonPerInput = std::vector<int>(3);
    int m_MaxMoneyEver = 0, m_money = 3;
    KnowledgeMap_Dorazoz m_KMap;                           // not stored: it lasts as long as the loaded record
    void OnAfterDeserialize();
};

struct LevelStatus {
    enum class State { Virgin, Done, Locked, Closed };
    enum class GameType { Puzzle, Goose, Runner };
    std::string m_Filename;
    State m_State = State::Virgin;
    bool m_IsWIP = false;
    int m_CurrentPrice = 0, m_NbrStars = 0;                // price: coins that open it
    float m_TimeCount = 0;
    GameType m_GameType = GameType::Puzzle;
};
struct LevelStatusCollection : Record {
    std::vector<std::shared_ptr<LevelStatus>> levels;      // shared with the level list, which changes them in place
    int Completed() const;
    void OnAfterDeserialize() { std::erase(levels, nullptr); }
};
inline constexpr LevelStatus::GameType GameTypes[] = {LevelStatus::GameType::Puzzle, LevelStatus::GameType::Goose, LevelStatus::GameType::Runner};
std::string LevelStatusKey(LevelStatus::GameType game);    // of its collection in the child's storage
}
