/*
 * Turns the level table of the active scene's mode into rows and answers look-ups on them. Load
 * picks the path and hands the text to Read, which splits it into lines and cells and sends each
 * usable line to ComputePDI or ComputePDIRunner. Both fill the first four columns through RowOf,
 * then read their own. A cell that is missing or no number throws Failure, which ends the whole
 * read and leaves the rows before it in m_LPDI. Pages and look-ups share the rows' objects.
 */
#include "hub/PuzzleDataManager.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Unicode.h"
#include "engine/content/Content.h"
#include "engine/objects/Scenes.h"
#include <set>

namespace Veltrix::Duvorov::Core::PreSchool {
// Each character of signs separates by itself and empty parts are kept: "a,,b" gives three parts,
// and an empty text gives one, so the first part is there in any case.
static std::vector<std::string> SplitAt(std::string_view signs, std::string_view text)
{
    std::vector<std::string> parts;
    for (size_t end; (end = text.find_first_of(signs)) != text.npos; text.remove_prefix(end + 1)) parts.emplace_back(text.substr(0, end));
    parts.emplace_back(text);
    return parts;
}
// The cells of one line; what is missing or no number names itself
struct Cells {
    const std::vector<std::string>& all;
    const std::string& Text(size_t i) const
    {
        if (i >= all.size()) throw Failure(Format("Level table: \"{0}\" has only {1} cells", all.size() > 1 ? all[1] : all[0], all.size()));
        return all[i];
    }
    template<class T> T Number(size_t i) const
    {
        std::string_view text = Text(i);
        while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
        while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
        // A plus in front is dropped, so "+5" is read as "5"; "+-5" goes on unchanged.
        if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
        T value{};
        if (!ReadNumber(text, value)) throw Failure(Format("Level table: \"{0}\" of \"{1}\" is no number", all[i], all[1]));
        return value;
    }
    int Int(size_t i) const { return Number<int>(i); }
    // The table holds whole percent: 25 becomes 0.25.
    float Share(size_t i) const { return float(Int(i)) / 100; }
};
static PuzzleDataManager::Row RowOf(const Cells& cells)
{
    auto row = std::make_shared<PuzzleDataManager::PuzzleDataInfo>();
    row->m_Category = cells.Text(0);
    // Parts after the second are ignored: "a/b/c" gives directory a and file name b.
    auto path = SplitAt("/", cells.Text(1));
    if (path.size() < 2) throw Failure(Format("Level table: \"{0}\" names no folder", cells.Text(1)));
    row->m_PzLPto->m_Directory = path[0];
    row->m_PzLPto->m_Filename = path[1];
    row->m_PzLPto->m_Price = cells.Int(2);
    row->m_PzLPto->m_GainMoney = cells.Int(3);
    return row;
}

void PuzzleDataManager::Load()
{
    m_LPDI.clear();
    auto* scene = Scenes::Active();
    std::string name = scene ? scene->name : "", path = name == "ScGoose" ? LADDER_LEVEL_PROGRESSION_CSV_PATH
        : name == "ScRunnerMain" ? RUNNER_LEVEL_PROGRESSION_CSV_PATH : PUZZLE_LEVEL_PROGRESSION_CSV_PATH;
    auto table = Content::Load<TextAsset>(path);
    if (!table) throw Failure("There is no level table " + path);
    Read(path, table->text);
}
void PuzzleDataManager::Read(const std::string& path, const std::string& table)
{
    auto kind = Unicode::Upper(path);
    bool runs = kind.find("RUNNER") != kind.npos || kind.find("QUIZZ") != kind.npos;
    std::set<std::string> seen;
    int number = 0;
    for (auto& line : SplitAt("\r\n", table)) {
        // Empty parts, such as those between \r and \n, are skipped before the count goes up, so
        // number counts only lines with text.
        if (line.empty() || ++number == 1) continue;       // the first one is a header
        auto cells = SplitAt(",;", line);
        if (cells[0].empty()) continue;
        auto& level = Cells{cells}.Text(1);
        // Names with "Empty" in them may repeat, as they are not put into seen; of other doubles
        // the first line stays.
        if (level.find("Empty") == level.npos && !seen.insert(level).second) {
            Log::Error(Format("{0} IS DOUBLED IN CSV (line {1})", level, number));
            continue;
        }
        if (auto row = runs ? ComputePDIRunner(cells) : ComputePDI(cells)) m_LPDI.push_back(row);
    }
}
// Needs 17 cells, 0 to 16; a shorter line throws at the first one missing.
PuzzleDataManager::Row PuzzleDataManager::ComputePDI(const std::vector<std::string>& all)
{
    if (all.empty() || all[0].empty()) return nullptr;
    Cells cells{all};
    auto row = RowOf(cells);
    auto& conf = *row->m_PzlConf;
    row->m_PzLPto->m_LockLevel = cells.Int(4);
    conf.Tlbx.LTool.push_back(cells.Text(5));
    conf.Tlbx.ForcedValue = cells.Int(6);
    conf.Tlbx2.LTool.push_back(cells.Text(7));
    conf.Tlbx2.ForcedValue = cells.Int(8);
    conf.MaxSize = float(cells.Int(9));
    conf.Area = Unicode::Lower(cells.Text(10)) == "true";
    conf.WrittenNmbr = cells.Share(11);
    conf.ColoredNmbr = cells.Share(12);
    conf.FaceNmbr = cells.Share(13);
    conf.PtNmbr = cells.Share(14);
    conf.PtFace = cells.Share(15);
    row->m_PzLPto->m_GainLevel = cells.Int(16);
    return row;
}
// Needs six cells. Cell 4 is the gain level here, but the lock level in ComputePDI.
PuzzleDataManager::Row PuzzleDataManager::ComputePDIRunner(const std::vector<std::string>& all)
{
    if (all.empty() || all[0].empty()) return nullptr;
    Cells cells{all};
    auto row = RowOf(cells);
    row->m_PzLPto->m_GainLevel = cells.Int(4);
    row->m_PzlConf->m_Speed = cells.Number<float>(5);
    return row;
}

// Groups the rows by category, in the order in which the categories first appear. Four levels are
// filled up to nine with null pointers; twelve stay twelve.
std::vector<PuzzleDataManager::Category> PuzzleDataManager::ComputeLCategorie() const
{
    std::vector<Category> all;
    for (auto& row : m_LPDI) {
        auto page = std::find_if(all.begin(), all.end(), [&](auto& c) { return c.m_Name == row->m_Category; });
        // insert may move the vector's storage, so page has to take the iterator it returns.
        if (page == all.end()) page = all.insert(all.end(), {row->m_Category, {}});
        page->m_LOnePuzzle.push_back(row->m_PzLPto);
    }
    for (auto& page : all) page.m_LOnePuzzle.resize(std::max<size_t>(page.m_LOnePuzzle.size(), LevelsPerPage));
    return all;
}
// Compares the file name without its directory; the first match in table order wins, and no match
// gives null.
PuzzleDataManager::Row PuzzleDataManager::GetDataInfoFromLevelName(const std::string& filename) const
{
    auto row = std::find_if(m_LPDI.begin(), m_LPDI.end(), [&](auto& r) { return r->m_PzLPto->m_Filename == filename; });
    return row == m_LPDI.end() ? nullptr : *row;
}
std::shared_ptr<Menus::ScPuzzleConfig> PuzzleDataManager::GetPuzzleConfig(const std::string& filename) const
{
    auto row = GetDataInfoFromLevelName(filename);
    return row ? row->m_PzlConf : nullptr;
}
}
