/*
 * Holds named counters in one list: single numbers, rows and tables. Code asks the map for a name
 * and a type through Get, then counts on the entry it receives. Get returns null both for a
 * missing name and for an entry of another type, so callers have to test the result.
 */
#pragma once
#include "engine/content/Record.h"
#include <memory>
#include <string>
#include <vector>

// What a child has done and how often
namespace Veltrix::Duvorov::Core::Progression {
// The name is the key for GetKnowledge. An entry of just this type has no count, which is why
// PatchChangeVersionKnowledgeMap swaps it for a KnowledgeValueI.
struct KnowledgeBase : Record { std::string m_Name; };
struct KnowledgeValueI : KnowledgeBase {
    int m_Value = 0;
    void Increase(int i) { m_Value += i; }
};
struct KnowledgeArrayI : KnowledgeBase {
    std::vector<int> m_Data;
    // The cells begin at 0; the default length allows an empty array to be made without arguments.
    explicit KnowledgeArrayI(int length = 0) : m_Data(size_t(length)) {}
    // at() throws std::out_of_range for an index past the end, and for a negative one too, since
    // the cast makes it huge.
    void Increase(int index, int amount) { m_Data.at(size_t(index)) += amount; }
    void SetValue(int index, int value) { m_Data.at(size_t(index)) = value; }
    int GetLength() const { return int(m_Data.size()); }
    const std::vector<int>& GetData() const { return m_Data; }
};
struct KnowledgeArray2I : KnowledgeBase {
    std::vector<int> m_Data;                               // row by row
    int rows, columns;
    // m_Data is built before the two sizes, but rows and columns mean the parameters here, so its
    // size is right.
    explicit KnowledgeArray2I(int rows = 0, int columns = 0) : m_Data(size_t(rows * columns)), rows(rows), columns(columns) {}
    // With 21 columns, row 2 and column 3 give 2 * 21 + 3 = 45. The column has to be below columns
    // for the cell to lie in the row asked for.
    int& At(int row, int column) { return m_Data.at(size_t(row * columns + column)); }
    void Increase(int row, int column, int amount) { At(row, column) += amount; }
    void SetValue(int row, int column, int value) { At(row, column) = value; }
    // Dimension 0 gives the rows, any other number the columns.
    int GetLength(int dimension) const { return dimension == 0 ? rows : columns; }
    const std::vector<int>& GetData() const { return m_Data; }
};

struct KnowledgeMap : Record {
    std::vector<std::shared_ptr<KnowledgeBase>> map;
    KnowledgeBase* GetKnowledge(std::string_view name) const;          // the first of that name, or null
    template<class T> T* Get(std::string_view name) const { return dynamic_cast<T*>(GetKnowledge(name)); }
};
struct KnowledgeMap_Dorazoz : KnowledgeMap {
    void CompleteWithDefaultKMap();                        // adds what is missing
    static std::shared_ptr<KnowledgeArrayI> CreateAndInitializeArrayToMinus1(const std::string& name, int length);
    void PatchChangeVersionKnowledgeMap();                 // of an old save: entries without content count from 0
};
}
