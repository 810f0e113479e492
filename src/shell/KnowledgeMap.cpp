/*
 * Looks up a child's counters by name, adds the default ones a map lacks and turns bare entries
 * into counters. The lookup is also what keeps the defaults from being added twice. The DESCRIBE
 * lines at the end list the fields of each record.
 */
#include "shell/KnowledgeMap.h"
#include "engine/content/Types.h"

namespace Veltrix::Duvorov::Core::Progression {
KnowledgeBase* KnowledgeMap::GetKnowledge(std::string_view name) const
{
    // Goes through the list from the front and steps over null entries.
    for (auto& entry : map) if (entry && entry->m_Name == name) return entry.get();
    return nullptr;
}
std::shared_ptr<KnowledgeArrayI> KnowledgeMap_Dorazoz::CreateAndInitializeArrayToMinus1(const std::string& name, int length)
{
    auto entry = std::make_shared<KnowledgeArrayI>(length);
    entry->m_Name = name;
    // The constructor filled the array with 0; this replaces every cell by -1. The length must not
    // be negative, as it is cast to size_t.
    entry->m_Data.assign(size_t(length), -1);
    return entry;
}
void KnowledgeMap_Dorazoz::CompleteWithDefaultKMap()
{
    auto add = [&](const char* name, std::shared_ptr<KnowledgeBase> entry) {
        // An entry that is already there keeps its type, size and counts.
        if (GetKnowledge(name)) return;
        entry->m_Name = name;
        map.push_back(std::move(entry));
    };
    for (auto* name : {"Slice", "Eat"}) add(name, std::make_shared<KnowledgeValueI>());
    // 21 rows and columns take the indexes 0 to 20, which makes 441 cells.
    for (auto* name : {"Addition", "Substraction"}) add(name, std::make_shared<KnowledgeArray2I>(21, 21));
    for (auto* name : {"FillSlotSize", "FillSlotSizeFace", "FillSlotSizeValue", "FillSlotFace", "FillSlotValue", "HasDrawnNumber"}) add(name, std::make_shared<KnowledgeArrayI>(21));
    add("AdditionResult", std::make_shared<KnowledgeArrayI>(101));
    for (auto* name : {"Quizz_RelationAdditionCurrent", "Quizz_RelationAdditionMax"}) add(name, std::make_shared<KnowledgeArray2I>(11, 11));
    // The last of the three stands for the whole group: they are added together, with this one at
    // the end.
    if (GetKnowledge("MaxMoneyAtFirstLevel_Runner")) return;
    map.push_back(CreateAndInitializeArrayToMinus1("MaxMoneyAtFirstLevel_Puzzle", 270));
    map.push_back(CreateAndInitializeArrayToMinus1("MaxMoneyAtFirstLevel_Ladder", 63));
    map.push_back(CreateAndInitializeArrayToMinus1("MaxMoneyAtFirstLevel_Runner", 36));
}
void KnowledgeMap_Dorazoz::PatchChangeVersionKnowledgeMap()
{
    for (auto& entry : map) {
        // Compares the exact type, so entries of a derived type stay as they are and only plain
        // KnowledgeBase ones are replaced.
        if (!entry || typeid(*entry) != typeid(KnowledgeBase)) continue;
        auto counter = std::make_shared<KnowledgeValueI>();
        counter->m_Name = entry->m_Name;
        // Replaced in its own place: the order of the list stays, and the loop may go on because
        // the vector does not grow.
        entry = counter;
    }
}
DESCRIBE(KnowledgeBase, Record) { FIELDS(m_Name) }
DESCRIBE(KnowledgeValueI, KnowledgeBase) { FIELDS(m_Value) }
DESCRIBE(KnowledgeArrayI, KnowledgeBase) { FIELDS(m_Data) }
DESCRIBE(KnowledgeArray2I, KnowledgeBase) { FIELDS(m_Data, rows, columns) }
DESCRIBE(KnowledgeMap, Record) { FIELDS(map) }
DESCRIBE(KnowledgeMap_Dorazoz, KnowledgeMap) {}
}
