#include "levels/scripts/LevelTable.h"
#include "creatures/NumFactory.h"
#include "sandbox/receptors/ReceptorBase.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::GameDesign {
// Rods are given by their middle: a long one would begin in the ground or in the stand below it, and some in one another.
// Each gets the nearest free place. One may begin on a stand, but not lean on its edge.
static std::vector<Vector3> Places(const LevelRow& level, float row)
{
    std::vector<Vector3> all;
    for (auto& rod : level.rods) {
        auto isFree = [&](float x) {
            return std::ranges::none_of(all, [&](auto& other) { return std::fabs(other.x - x) < 1; }) &&
                   std::ranges::none_of(level.stands, [&](auto& stand) { return std::fabs(stand.x - x) < 0.9f && stand.x != rod.x; });
        };
        float x = rod.x, half = float(rod.value) / 2, foot = std::max(rod.y - half, 0.0f);
        for (int i = 1; !isFree(x) && i < 400; ++i) x = rod.x + (i % 2 ? -0.05f : 0.05f) * float((i + 1) / 2);
        for (auto& stand : level.stands) if (stand.x == x && rod.y > row + stand.above) foot = std::max(foot, row + stand.above);
        all.push_back({x, foot + half, 0});
    }
    return all;
}
// In the air, but in no nest, behind no button, below the hint and so far apart that they do not push each other. Lower digits trail to the right.
struct Chain { float x, y, length; };
static Chain Somewhere(LevelGenerator& levels, const LevelRow& level, float length, const std::vector<Chain>& others)
{
    Chain chain{0, 0, length};
    auto meets = [&](float x, float y, float itsLength, float gap) { return x < chain.x + length + gap && chain.x < x + itsLength + gap && std::fabs(y - chain.y) < gap; };
    for (int i = 0; i < 1000; ++i) {
        auto at = levels.GetRandomPosForBall();
        chain.x = at.x;
        chain.y = at.y;
        bool free = std::ranges::none_of(level.nests, [&](auto& nest) { return meets(nest.x, levels.rY + nest.above, 0, 2); }) &&
                    std::ranges::none_of(others, [&](auto& other) { return meets(other.x, other.y, other.length, 2.1f); });
        if (free && !meets(7, 13, 4, 1.7f) && (!level.text || chain.y < 10)) break;
    }
    return chain;
}
void GiveTool(const char* toolbox, ToolBox::ToolBoxType tool, const std::vector<int>& caps)
{
    auto* box = tool == ToolBox::ToolBoxType::Empty ? nullptr : ToolBoxMgr::GetToolBox(toolbox);
    if (!box) return;
    box->InitTools({tool});
    box->SetCurrentTool(tool);
    if (!caps.empty()) box->SetBouchonState(caps[0], caps[1], caps[2], caps[3]);
}
void Build(LevelGenerator& levels, const LevelRow& level)
{
    if (level.background) levels.SelectBkg(level.background);
    if (level.scrolls) LevelGenerator::SetBounds({level.scrolls->x, 0, 0}, {level.scrolls->y, 30, 0});
    else if (!level.background) levels.SetDefaultTemplateMediumConfig();
    GiveTool("ToolBoxLeft", level.tool, level.caps);
    GiveTool("ToolBoxRight", level.rightTool);
    if (level.gesture) levels.ShowGesture(level.gesture);
    for (auto& s : level.stands)
        levels.CreateReceptor({s.x, levels.rY + s.above, 0}, s.count * PowerOfTen(s.tenPow), s.tenPow, {{"ShowHead", s.head}, {"ShowShadow", !s.head}});
    for (auto& n : level.nests) levels.CreateReceptor({n.x, levels.rY + n.above, 0}, n.value, 0, {{"RType", ReceptorBase::ReceptorType::BALL}});
    auto places = Places(level, levels.rY);
    for (size_t i = 0; i < places.size(); ++i) levels.CreateNum(NumType::BLOC, level.rods[i].value, places[i], level.rods[i].folded);
    std::vector<Chain> chains;
    for (auto& b : level.balls) {
        float length = float(std::to_string(b.value).size()) - 1;
        chains.push_back(b.at ? Chain{b.at->x, b.at->y, length} : Somewhere(levels, level, length, chains));
        levels.CreateNum(NumType::BALL, b.value, {chains.back().x, chains.back().y, 0});
    }
    if (level.text) levels.DisplayTuto(level.text);
}
LevelTable::LevelTable(std::vector<LevelRow> all)
{
    for (auto& level : all) LevelGenerator::Entry(level.name, [level](LevelGenerator& levels, float) { Build(levels, level); });
}
}
