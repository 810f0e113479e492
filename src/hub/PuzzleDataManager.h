#pragma once
#include "hub/ScPuzzleConfig.h"

namespace Veltrix::Duvorov {
namespace Core::Menus::Puzzle {
// One level as the level list sees it
struct LevelPto {
    std::string m_Directory, m_Filename;                   // the file name is its key everywhere
    int m_Price = 0, m_GainMoney = 0;                      // coins that open it, and that a win pays
    int m_GainLevel = 0;                                   // so many following levels are opened by a win
    int m_LockLevel = 0;
};
// One page of levels; an entry may be empty
struct Category {
    std::string m_Name;
    std::vector<std::shared_ptr<LevelPto>> m_LOnePuzzle;
};
}
namespace Core::PreSchool {
// The levels of the mode that is played, from its table: the puzzles', the ladder's or the runner's.
// Whoever makes one puts it into ProfileContextManager::Instance->PuzzleDataManager.
class PuzzleDataManager {
public:
    using LevelPto = Menus::Puzzle::LevelPto;
    using Category = Menus::Puzzle::Category;
    struct PuzzleDataInfo {
        std::string m_Category;
        std::shared_ptr<LevelPto> m_PzLPto = std::make_shared<LevelPto>();
        std::shared_ptr<Menus::ScPuzzleConfig> m_PzlConf = std::make_shared<Menus::ScPuzzleConfig>();   // its readers may change it
    };
    using Row = std::shared_ptr<PuzzleDataInfo>;
    static constexpr const char *PUZZLE_LEVEL_PROGRESSION_CSV_PATH = "Puzzle/PuzzleProgression", *LADDER_LEVEL_PROGRESSION_CSV_PATH = "Goose/CSV/GooseProgression",
        *RUNNER_LEVEL_PROGRESSION_CSV_PATH = "Runner/CSV/RunnerProgression";
    static constexpr int LevelsPerPage = 9;

    std::vector<Row> m_LPDI;                               // as in the table

    PuzzleDataManager() { Load(); }
    void Load();                                           // the table of the active scene; one that is missing or damaged throws
    void Read(const std::string& path, const std::string& table);     // adds its rows
    static Row ComputePDI(const std::vector<std::string>& cells);
    static Row ComputePDIRunner(const std::vector<std::string>& cells);
    std::vector<Category> ComputeLCategorie() const;       // they hold the rows' own levels, and empty ones up to a full page
    Row GetDataInfoFromLevelName(const std::string& filename) const;
    std::shared_ptr<Menus::ScPuzzleConfig> GetPuzzleConfig(const std::string& filename) const;
};
}
}
