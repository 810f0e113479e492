#include "levels/scripts/RodLevels.h"
#include "creatures/NumFactory.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::GameDesign {
// Rods are given by their middle. A long one would begin in the ground, or in the stand below it.
static Vector3 Standing(const RodLevel& level, const RodLevel::Rod& rod, float row)
{
    float half = float(rod.value) / 2, foot = std::max(rod.y - half, 0.0f);
    for (auto& stand : level.stands) {
        float plate = row + stand.above;
        if (std::fabs(stand.x - rod.x) < 0.85f && rod.y > plate) foot = std::max(foot, plate);
    }
    return {rod.x, foot + half, 0};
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
    for (auto& r : level.rods) levels.CreateNum(NumType::BLOC, r.value, Standing(level, r, levels.rY), r.folded);
    if (level.text) levels.DisplayTuto(level.text);
}
RodLevels::RodLevels(std::vector<RodLevel> all)
{
    for (auto& level : all) LevelGenerator::Entry(level.name, [level](LevelGenerator& levels, float) { Build(levels, level); });
}
}
