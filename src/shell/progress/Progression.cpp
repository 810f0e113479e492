/*
 * Works out how far a stored profile has come from a model of its records, without needing a
 * loaded ProfileStatusManager. Records are looked up by key and type, and a missing one counts as
 * nothing. Separate helpers count levels in the CSV tables and copy a storage's entries into such
 * a model.
 */
#include "shell/progress/Progression.h"
#include "engine/content/Content.h"
#include "shell/progress/ProfileStatusManager.h"

namespace Veltrix::Duvorov::Core::Progression {
// Null when the key is absent or holds something else
template<class T> static std::shared_ptr<T> Find(DataPersistenceObjectModel& model, std::string_view key)
{
    auto* found = model.GetData().Find(key);
    return found ? std::dynamic_pointer_cast<T>(*found) : nullptr;
}
Progression ProgressionCalculator::Compute(DataPersistenceObjectModel& model) const
{
    auto status = Find<ProfileStatus>(model, ProfileStatusManager::storageKey);
    // Without a status record the version is 0, but completed levels are still counted, as they
    // lie under keys of their own.
    return {status ? status->version : 0, ProgressionUtility::GetCompleteLevelsCount(model), totalLevelsInAllGameTypes};
}
int ProgressionUtility::GetCompleteLevelsCount(DataPersistenceObjectModel& model)
{
    int count = 0;
    for (auto game : GameTypes) if (auto levels = Find<LevelStatusCollection>(model, LevelStatusKey(game))) count += levels->Completed();
    return count;
}
int ProgressionUtility::GetCoins(DataPersistenceObjectModel& model)
{
    auto status = Find<ProfileStatus>(model, ProfileStatusManager::storageKey);
    // With no status record, 3 completed levels give 0 coins and no completed level gives -1.
    return status ? status->m_money : GetCompleteLevelsCount(model) ? 0 : -1;        // a damaged save may have lost them
}
int ProgressionUtility::CountLevelsInCsvLevelIndex(const std::string& resourcePath)
{
    auto file = Content::Load<TextAsset>(resourcePath);
    int count = 0;
    bool isHeader = true;
    for (auto& line : SplitLines(file ? file->text : "")) {
        // Empty lines are skipped before the header flag is used up, so the header is the first
        // line with text.
        if (line.empty() || std::exchange(isHeader, false)) continue;
        auto first = line.find_first_of(",;");
        // The second column: "A1,Goose,5" gives "Goose". Without a second separator the length is
        // far too large, and substr stops at the line's end.
        auto second = first == line.npos ? "" : line.substr(first + 1, line.find_first_of(",;", first + 1) - first - 1);
        // A line counts unless its first column is empty or its second contains "Empty"; a line
        // without separators counts.
        count += first != 0 && second.find("Empty") == second.npos;
    }
    return count;
}
int ProgressionUtility::ComputeTotalLevels()
{
    int count = 0;
    for (auto* table : {"Puzzle/PuzzleProgression", "Goose/CSV/GooseProgression", "Runner/CSV/RunnerProgression"}) count += CountLevelsInCsvLevelIndex(table);
    return count;
}
DataPersistenceObjectModel ModelOf(Nimbal::Persistence::IFullDataStorage& storage)
{
    DataPersistenceObjectModel model;
    for (auto& key : storage.GetAllKeys()) model.GetData()[key] = storage.Get(key);
    return model;
}
}
