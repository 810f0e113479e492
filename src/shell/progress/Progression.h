#pragma once
#include "framework/persistence/DataStorage.h"

// How far a stored profile has come
namespace Veltrix::Duvorov::Core::Progression {
using Nimbal::Persistence::DataPersistenceObjectModel;

struct Progression {
    int version = 0;                                       // one more with each reset
    int levelsComplete = 0, totalLevels = 0;
    float Percentage() const { return float(levelsComplete) / float(totalLevels); }        // 1 is all
};
struct IProgressionCalculator {
    virtual ~IProgressionCalculator() = default;
    virtual Progression Compute(DataPersistenceObjectModel& model) const = 0;
};
class ProgressionCalculator : public IProgressionCalculator {
public:
    static constexpr int totalLevels = 369;                // stays when levels are added: shares remain comparable
    explicit ProgressionCalculator(int totalLevelsInAllGameTypes = totalLevels) : totalLevelsInAllGameTypes(totalLevelsInAllGameTypes) {}
    Progression Compute(DataPersistenceObjectModel& model) const override;
private:
    int totalLevelsInAllGameTypes;
};
struct ProgressionUtility {
    static int GetCompleteLevelsCount(DataPersistenceObjectModel& model);
    static int GetCoins(DataPersistenceObjectModel& model);            // -1 for a game that nobody has begun
    static int CountLevelsInCsvLevelIndex(const std::string& resourcePath);
    static int ComputeTotalLevels();                       // of the tables that ship
};
// All that a storage holds, with the very records
DataPersistenceObjectModel ModelOf(Nimbal::Persistence::IFullDataStorage& storage);
}
