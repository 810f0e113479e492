/*
 * Keeps a table of small battles and registers a level for each row when the program starts. When
 * such a level begins, Build puts in the door if there is one, fills the current wave of the
 * ZombieWaveManager and launches it, then adds the rods that help. The table has to be defined
 * above the code that registers it, since statics of one source file are initialized from top to
 * bottom.
 */
#include "engine/content/Content.h"
#include "levels/LevelGenerator.h"
#include "levels/world/waves/ZombieWave.h"
#include "sandbox/toolbox/ToolBox.h"

// Test rooms of the waves: nothing in the game leads to them
namespace Veltrix::Duvorov::Core::GameDesign {
using enum WaveType;
using enum AntiMozzleBehaviour;

// Speed may be left out: just the fourth comer of Lvl_Fighting005_01 sets its own, 1 instead of
// 0.5.
struct Comer { float time; WaveType type; int value; AntiMozzleBehaviour behaviour; float speed = 0.5f; };
struct Help { int value; float x; };
struct WaveLevel { const char* name; std::vector<Comer> comers; std::vector<Help> rods = {}; bool door = false; };
// Rows with a Ball among their comers also ask for the door, the others don't.
static const std::vector<WaveLevel> all{
    {"Lvl_Fighting001_01", {{0, Block, 3, GoForwardAndStop}}},
    {"Lvl_Fighting001_02", {{0, Block, 4, GoForwardAndStop}}},
    {"Lvl_Fighting001_03", {{0, Block, 2, GoForward}}},
    {"Lvl_Fighting002_01", {{0, Block, 5, GoForward}}, {{5, -7}}},
    {"Lvl_Fighting002_02", {{0, Block, 7, GoForward}, {2, Block, 3, GoForward}}, {{3, -7}, {7, -4}}},
    {"Lvl_Fighting002_03", {{0, Block, 8, GoForward}}},
    {"Lvl_Fighting003_01", {{0, Block, 2, GoForward}, {4, Block, 3, GoForward}, {6, Block, 5, GoForward}}},
    {"Lvl_Fighting004_01", {{0, Block, 9, GoForward}, {3, Block, 9, GoForward}, {6, Block, 9, GoForward}}, {{5, -7}, {4, -4}}},
    {"Lvl_Fighting004_02", {{0, Block, 4, GoForward}, {1, Block, 4, GoForward}, {2, Block, 8, GoForwardAndStop}}, {{5, -7}, {4, -4}}},
    {"Lvl_Fighting005_01", {{0, Block, 5, GoForward}, {1, Block, 5, GoForward}, {2, Block, 5, GoForward}, {3, Block, 5, GoForward, 1}, {4, Block, 5, GoForward},
                            {5, Block, 5, GoForward}, {6, Block, 5, GoForward}, {7, Block, 1, GoForward}}, {{8, -7}}},
    {"Lvl_Fighting006_01", {{0, Ball, 2, GoForwardAndStop}}, {}, true},
    {"Lvl_Fighting006_02", {{0, Block, 3, GoForward}, {3, Block, 3, GoForward}, {6, Ball, 3, GoForward}}, {}, true},
    {"Lvl_Fighting006_03", {{0, Ball, 6, GoForward}, {4, Ball, 7, GoForward}, {8, Ball, 3, GoForward}}, {{8, -4}}, true}};

static void Build(LevelGenerator& levels, const WaveLevel& level)
{
    if (level.door) Copy(Content::Load<Template>("Porte"), {-4, 6.5f, 0});
    // Without a manager nobody comes, but the door and the rods are still there. The comers are
    // all added before Launch.
    if (auto* manager = ZombieWaveManager::Instance.get()) {
        // They start at x 10, a Ball 9 above the row and a Block on it.
        for (auto& c : level.comers)
            manager->m_Current->m_LElement.emplace_back(c.time, c.type, c.value, Vector3{10, levels.rY + (c.type == Ball ? 9 : 0), 0}, c.speed, c.behaviour);
        manager->m_Current->Launch();
    }
    // Rods are placed by their middle. One of 7 goes to 3.5, so its foot is at 0; one of 3 would
    // go to 1.5 and is lifted to 2.4.
    for (auto& rod : level.rods) levels.CreateNum(NumType::BLOC, rod.value, {rod.x, std::max(2.4f, float(rod.value) / 2), 0});
}
static const bool known = [] {
    // The script keeps a reference to its row, which stays valid because the table is static and
    // const. A table local to this function would be gone by the time a level starts.
    for (auto& level : all) LevelGenerator::Entry(level.name, [&](LevelGenerator& levels, float) {
        // The first row is known by its address and is the one that gets a toolbox, with Block and
        // Write and all four pipes closed. A row put before it would take this over.
        auto* box = &level == &all.front() ? ToolBoxMgr::GetToolBox("ToolBoxLeft") : nullptr;
        if (box) {
            box->SetBouchonState(true, true, true, true);
            box->InitTools({ToolBox::ToolBoxType::Block, ToolBox::ToolBoxType::Write});
        }
        Build(levels, level);
    });
    return true;
}();
}
