#include "levels/scripts/RodLevels.h"
#include "creatures/NumFactory.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::GameDesign {
// Rods are given by their middle: a long one would begin in the ground or in the stand below it, and some in one another.
// Each gets the nearest free place. One may begin on a stand, but not lean on its edge.
static std::vector<Vector3> Places(const RodLevel& level, float row)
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
static void Build(LevelGenerator& levels, const RodLevel& level)
{
    levels.SetDefaultTemplateMediumConfig();
    auto* box = level.tool == ToolBox::ToolBoxType::Empty ? nullptr : ToolBoxMgr::GetToolBox("ToolBoxLeft");
    if (box) {
        box->InitTools({level.tool});
        box->SetCurrentTool(level.tool);
        if (auto& c = level.caps; !c.empty()) box->SetBouchonState(c[0], c[1], c[2], c[3]);
    }
    if (level.gesture) levels.ShowGesture(level.gesture);
    for (auto& s : level.stands)
        levels.CreateReceptor({s.x, levels.rY + s.above, 0}, s.count * PowerOfTen(s.tenPow), s.tenPow, {{"ShowHead", s.head}, {"ShowShadow", !s.head}});
    auto places = Places(level, levels.rY);
    for (size_t i = 0; i < places.size(); ++i) levels.CreateNum(NumType::BLOC, level.rods[i].value, places[i], level.rods[i].folded);
    if (level.text) levels.DisplayTuto(level.text);
}
RodLevels::RodLevels(std::vector<RodLevel> all)
{
    for (auto& level : all) LevelGenerator::Entry(level.name, [level](LevelGenerator& levels, float) { Build(levels, level); });
}
}
