/*
 * Turns a level, given as a picture or as lines of text, into records of what stands and lies in
 * it. A picture is read column by column: wall runs first, then the joints between walls, then the
 * items. Each record is shared between m_LConf and the list of its kind, so a change through one
 * shows in the other. GetHeight, GetFloor and GetTop then search the wall and item lists to answer
 * what lies around a column.
 */
#include "modes/runner/level/RN_Level.h"
#include "engine/base/Format.h"
#include "engine/content/Content.h"
#include <climits>

namespace Veltrix::Duvorov::Core::Runner {
struct RN_Level::Cells {
    std::span<const Colour> pixels;
    int width, height;
    // Rows follow one another from the bottom up. Nothing checks the range here, so callers must
    // keep x and y inside the picture.
    const Colour& At(int x, int y) const { return pixels[size_t(x + y * width)]; }
};
// Reference colours that must be met to the last bit, and those that may be a little off and see-through
static bool IsExactly(const Colour& a, const Colour& b)
{
    auto d = a - b;
    // This is a squared distance, so colours may differ by about 0.00001. A single step of 1/255
    // in one channel already fails, and alpha counts as well: half-transparent red is no block.
    return d.r * d.r + d.g * d.g + d.b * d.b + d.a * d.a < 1e-10f;
}
bool RN_Level::IsSameColor(const Colour& a, const Colour& b) const
{
    // A leeway of 0.01 is about two steps of 1/255. A byte of 128 becomes 0.502 and still meets a
    // reference of 0.5. Alpha is left out.
    auto near = [](float x, float y) { return std::fabs(x - y) < 0.01f; };
    return near(a.r, b.r) && near(a.g, b.g) && near(a.b, b.b);
}

// ---- from a picture -------------------------------------------------------------------------------------------
void RN_Level::Clear()
{
    m_LWallConf.clear();
    m_LWindConf.clear();
    m_LPlatformConf.clear();
}
void RN_Level::LoadData_LL(std::span<const Colour> pixels, int width, int height, int bottom)
{
    Clear();
    m_LevelBottom = bottom;
    m_MaxBonus = 0;
    Cells cells{pixels, width, height};
    for (int x = 0; x < width; ++x) {
        // The loop has no step of its own: ComputeOneWall answers a row above y or the picture's
        // height, so it always ends.
        for (int y = 0; y < height;) y = ComputeOneWall(cells, x, y, &RN_Level::IsAWallBlock, 0);
        // Joints become walls of their own, half a unit right and up, which fill the middle
        // between four blocks.
        for (int y = 0; y < height;) y = ComputeOneWall(cells, x, y, &RN_Level::IsAWallHole, 0.5f);
        ComputeBonus(cells, x);
    }
}
bool RN_Level::IsAWallBlock(const Cells& cells, int x, int y) const { return IsExactly(cells.At(x, y), m_ColorBlock); }
bool RN_Level::IsAWallHole(const Cells& cells, int x, int y) const
{
    // The limits must come first, since the later tests read the next column and the next row. The
    // last column and the top row therefore never begin a joint.
    return x < cells.width - 1 && y < cells.height - 1 && IsAWallBlock(cells, x, y) && IsAWallBlock(cells, x + 1, y) && IsAWallBlock(cells, x, y + 1) && IsAWallBlock(cells, x + 1, y + 1);
}
// The next run of cells upward for which the test holds; answers where to go on
int RN_Level::ComputeOneWall(const Cells& cells, int x, int y, TestBlock test, float offset)
{
    while (y < cells.height && !(this->*test)(cells, x, y)) ++y;
    if (y == cells.height) return y;
    // top ends one row past the run, so top - y is its height.
    int top = y + 1;
    while (top < cells.height && (this->*test)(cells, x, top)) ++top;
    // With a bottom of -2, a run over rows 3 to 5 gives y 0 and height 3. The y is one below the
    // first cell, and RN_Wall::ComputeWall makes up for that unit.
    DeclareAWall(float(x) + offset, float(m_LevelBottom + y - 1) + offset, float(top - y));
    return top;
}
void RN_Level::ComputeBonus(const Cells& cells, int x)
{
    for (int row = 0; row < cells.height; ++row) {
        auto& cell = cells.At(x, row);
        // One below the cell, as for walls; RN_Item::Configure adds the unit again when it places
        // the thing.
        int y = m_LevelBottom + row - 1;
        if (IsExactly(cell, m_ColorBonus)) DeclareABonus(x, y, false);
        if (IsSameColor(cell, m_ColorCoin)) DeclareACoin(x, y, false);
        if (IsSameColor(cell, m_ColorBonusHeight)) DeclareABonus(x, y, true);
        if (IsSameColor(cell, m_ColorCoinHeight)) DeclareACoin(x, y, true);
        if (IsSameColor(cell, m_ColorHeight)) DeclareAHeight(x, y);
        if (IsSameColor(cell, m_ColorFlag)) DeclareAFlag(x, y);
        if (IsSameColor(cell, m_ColorBreakable)) DeclareABreakable(x, y);
        if (IsSameColor(cell, m_ColorTuto)) DeclareATuto(x, y);
        if (IsSameColor(cell, m_ColorTuto2)) DeclareATuto2(x, y);
    }
}
void RN_Level::DeclareAWall(float x, float y, float height)
{
    auto wall = std::make_shared<RN_WallConfig>();
    wall->m_PosX = x;
    wall->m_PosY = y;
    wall->m_Height = height;
    m_LWallConf.push_back(wall);
    m_LConf.push_back(wall);
}
// T must derive from RN_ItmConfig, whose fields are filled here; its constructor has already
// chosen the prefab.
template<class T> void RN_Level::Lay(int x, int y, bool showHeight)
{
    auto item = std::make_shared<T>();
    item->m_PosX = float(x);
    item->m_PosY = float(y);
    item->m_ShowHeight = showHeight;
    m_LBonusConf.push_back(item);
    m_LConf.push_back(item);
}
void RN_Level::DeclareABonus(int x, int y, bool showHeight)
{
    Lay<RN_StarsConfig>(x, y, showHeight);
    // Stars with and without a height label both count; coins don't.
    ++m_MaxBonus;
}
void RN_Level::DeclareACoin(int x, int y, bool showHeight) { Lay<RN_CoinConfig>(x, y, showHeight); }
void RN_Level::DeclareAHeight(int x, int y) { Lay<RN_HeightConfig>(x, y); }
void RN_Level::DeclareABreakable(int x, int y) { Lay<RN_BreakableConfig>(x, y); }
void RN_Level::DeclareATuto(int x, int y) { Lay<RN_TutoConfig>(x, y); }
void RN_Level::DeclareATuto2(int x, int y) { Lay<RN_Tuto2Config>(x, y); }

// ---- what lies around a column ------------------------------------------------------------------------------------
int RN_Level::GetHeight(int column) const
{
    // Both ends belong to the range: by default column 20 looks from 19 to 30.
    auto around = [&](float x) { return x >= float(column) - lookbackward && x <= float(column) + lookforward; };
    // The answer never falls below 8, even where nothing stands.
    int height = 8;
    // A wall at y 4 with height 6 reaches 4 + 6 + 1 = 11.
    for (auto& wall : m_LWallConf) if (around(wall->m_PosX)) height = Truncate(std::max(float(height), wall->m_Height + float(Truncate(wall->m_PosY)) + 1));
    for (auto& item : m_LBonusConf) if (around(item->m_PosX)) height = std::max(height, Truncate(item->m_PosY) + 1);
    return height;
}
float RN_Level::GetTop(int column) const
{
    constexpr float above = 2.12f, share = 0.856f;         // a star's tip, a unit and the view's foot; how much of the view is free
    constexpr float ahead = 28;                            // as far as wide screens show: the view has grown when the star comes in
    int floor = GetFloor(column), highest = 0;
    // Looks further ahead than GetHeight does. Columns before 5 count as 5 here, so the start of a
    // level looks as far as 33.
    for (auto& item : m_LBonusConf) if (item->m_PosX >= float(column) - lookbackward && item->m_PosX <= float(std::max(column, 5)) + ahead) highest = std::max(highest, Truncate(item->m_PosY));
    // The item's height above the floor, plus the margin, must fit into the free share of the
    // view. With floor 0 and the highest item at 10 that is 12.12 / 0.856, about 14.16. GetHeight
    // less one is the lower limit, for walls that rise higher.
    return std::max(float(GetHeight(column)) - 1, (float(highest - floor) + above) / share + float(floor));
}
int RN_Level::GetFloor(int column) const
{
    // INT_MAX means that no wall has been found yet.
    int floor = INT_MAX;
    float before = -1, from = float(column) - lookbackward;
    for (auto& wall : m_LWallConf) {
        // Stopping here relies on walls ordered by x. A picture gives that order; a text must list
        // its walls from left to right.
        if (wall->m_PosX > float(column) + lookforward) break;         // they stand in order
        if (wall->m_PosX >= from) floor = std::min(floor, Truncate(wall->m_PosY));
        else before = std::max(before, std::floor(wall->m_PosX));
    }
    if (floor != INT_MAX) return floor + 1;
    // Over a gap, the lowest wall of that nearest column gives the floor; with no wall up to here
    // the answer is 0.
    for (auto& wall : m_LWallConf) if (std::floor(wall->m_PosX) == before) floor = std::min(floor, Truncate(wall->m_PosY));
    return floor == INT_MAX ? 0 : floor + 1;
}

// ---- from a text ----------------------------------------------------------------------------------------------------
void RN_Level::LoadDataFromLocalFile(const std::string& file)
{
    if (auto text = Content::Load<TextAsset>(file)) LoadData_LL(text->text);
    else throw Failure("there is no level text " + file);
}
static std::vector<std::string> Fields(const std::string& line)
{
    // Starting with one empty field means that an empty line gives one field, and "3,wall,,5"
    // keeps its empty third one in place.
    std::vector<std::string> all{""};
    for (char c : line) if (c == ',' || c == ';') all.emplace_back(); else all.back() += c;
    return all;
}
void RN_Level::LoadData_LL(const std::string& text)
{
    Clear();
    for (auto& line : SplitLines(text)) {
        if (line.starts_with("//")) continue;
        // Shorter lines, empty ones among them, are passed over without an error.
        if (auto fields = Fields(line); fields.size() >= 3) DeclareLine(fields);
    }
}
void RN_Level::DeclareLine(const std::vector<std::string>& fields)
{
    auto number = [&](size_t i) {
        float v = 0;
        // Text that is no number stops the loading. The index isn't checked, so each kind must
        // test the field count before it asks for a number.
        if (!ReadNumber(fields[i], v)) throw Failure("a level's text has \"" + fields[i] + "\" where a number belongs");
        return v;
    };
    auto& kind = fields[1];
    auto keep = [&](auto& list, auto record) { list.push_back(record); m_LConf.push_back(record); };
    auto placed = [&](auto record) { record->m_PosX = number(0); record->m_PosY = number(2); return record; };
    // The text names the wall's first cell, the record the unit below it: "3,wall,1,4" gives x 3,
    // y 0 and height 4. The other kinds keep y without this step. An unknown kind, or one with too
    // few fields, adds nothing.
    if (kind == "wall" && fields.size() >= 4) DeclareAWall(number(0), number(2) - 1, number(3));
    else if (kind == "window" && fields.size() >= 5) {
        auto window = placed(std::make_shared<RN_WindowsConfig>());
        window->m_Height = number(3);
        // An unknown type name falls back to 0, which is STONE.
        window->m_Type = WindowsType(EnumValue(KindOf<WindowsType>(), fields[4]).value_or(0));
        keep(m_LWindConf, window);
    } else if (kind == "platform" && fields.size() >= 4) {
        auto platform = placed(std::make_shared<RN_PlatformConfig>());
        platform->m_Lenght = number(3);
        keep(m_LPlatformConf, platform);
    } else if (kind == "bonus") keep(m_LBonusConf, placed(std::make_shared<RN_StarsConfig>()));
    else if (kind == "nums" && fields.size() >= 4) {
        auto rod = std::make_shared<RodConfig>();
        rod->Position = {number(0), number(2) + 0.5f, 0.5f};
        // The fraction is cut off: 7.9 gives a rod of 7.
        rod->Value = int(number(3));
        keep(m_LNumsConf, rod);
    }
}

// Walls, windows and platforms each declare their own position, so their descriptions repeat these
// fields; the item kinds get them through RN_ItmConfig.
#define PLACED FIELDS(PrefabName, RootObject, Position, m_PosX, m_PosY)
DESCRIBE(RN_ItmConfig, IConfig) { PLACED FIELDS(m_ShowHeight) }
DESCRIBE(RN_StarsConfig, RN_ItmConfig) {}
DESCRIBE(RN_CoinConfig, RN_ItmConfig) {}
DESCRIBE(RN_HeightConfig, RN_ItmConfig) {}
DESCRIBE(RN_BreakableConfig, RN_ItmConfig) {}
DESCRIBE(RN_TutoConfig, RN_ItmConfig) {}
DESCRIBE(RN_Tuto2Config, RN_ItmConfig) {}
DESCRIBE(RN_WallConfig, IConfig) { PLACED FIELDS(m_Height) }
DESCRIBE(RN_WindowsConfig, IConfig) { PLACED FIELDS(m_Height, m_Type) }
DESCRIBE(RN_PlatformConfig, IConfig) { PLACED FIELDS(m_Lenght) }
}
