/*
 * Ties level names to the functions that build them, through static Entry objects made when the
 * program starts. The free play levels begin with SetDefaultSandBoxConfig and then may add toys,
 * or a counting machine with stones scattered around it. The two rooms at the ends of a row begin
 * with HubRoom instead and then rearrange what they find in the scene by name. Loaded prefabs go
 * through Place, while numbers are made by CreateNum.
 */
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "foundation/sound/SoundAmbiance.h"
#include "foundation/sound/SoundMgr.h"
#include "levels/LevelGenerator.h"
#include "sandbox/devices/Cardinette.h"
#include "sandbox/toolbox/ToolBox.h"

// Free play: both toolboxes and one device. And the rooms at either end of a row of the world map.
namespace Veltrix::Duvorov::Core::GameDesign {
static SceneObject* Place(const std::string& path, Vector3 at) { return Copy(Content::Load<Template>(path), at); }

// ---- free play ------------------------------------------------------------------------------------------------
static void FreePlay(LevelGenerator& levels, float) { levels.SetDefaultSandBoxConfig(); }
static const LevelGenerator::Entry sandbox("Lvl_Sandbox", FreePlay);
static const LevelGenerator::Entry naming("Lvl_Sandbox_NamingToolBig", FreePlay);

struct Toy { const char* path; float x, y, z; };           // x from where the level begins
// The returned script owns its list of toys, so it can run long after this call and more than
// once. The start of the level is added to x alone: if it begins at 20, a toy at -5 stands at 15,
// with y and z as given.
static LevelGenerator::Script With(std::vector<Toy> toys)
{
    return [toys = std::move(toys)](LevelGenerator& levels, float x) {
        levels.SetDefaultSandBoxConfig();
        for (auto& toy : toys) Place(toy.path, {x + toy.x, toy.y, toy.z});
    };
}
static const LevelGenerator::Entry megaphone("Lvl_Sandbox_NamingTool", With({{"Accessoires/Megaphone", -5, 7, 0}}));
static const LevelGenerator::Entry transformer("Lvl_Sandbox_PositionTool", With({{"OsmosTransformer", 5, 1.4f, 0}}));
static const LevelGenerator::Entry flag("Lvl_Sandbox_MultiplicationTool", With({{"Prefab/Flag", -5, 2.8f, 0}}));
static const LevelGenerator::Entry shelves("Lvl_Sandbox_Props", [](LevelGenerator& levels, float x) {
    // Made on the first run and kept, so later runs reuse the same list with their own x.
    static const auto build = With({
        {"Prefab/Levels/Shelf", 5, 6, 0.5f}, {"Prefab/Levels/Shelf", 5, 10, 0.5f},
        {"Accessoires/Plume", 2, 11, 0}, {"Accessoires/Plume", 4, 11, 0}, {"Accessoires/Feuille", 6, 11, 0},
        {"Accessoires/Chomper", 2, 7, 0}, {"Accessoires/Megaphone", 4.5f, 7, 0}, {"Accessoires/Champi", 6, 7, 0}});
    build(levels, x);
    // Comes after build, which sets the default configuration of the sandbox, so that the choice
    // made here is the later one. Without a right toolbox the shelves still stand.
    if (auto* box = ToolBoxMgr::GetToolBox("ToolBoxRight")) {          // the door would hang before the upper shelf
        box->SetEnableEmpty(true);
        box->SetCurrentTool(ToolBox::ToolBoxType::Empty);
    }
});

// Stones of all colours and some bricks fall in, now more, now fewer
static void Scatter(float z)
{
    auto& random = Random::Shared();
    struct Kind { const char* stone; float low, high; };
    // The limit of the inner loop is drawn again at each check, so a kind ends at the first draw
    // that is not above i. A first draw of 0 gives none of that kind, and nine is the most there
    // can be.
    for (auto kind : {Kind{"blubB0", 10, 14}, {"blubR0", 10, 14}, {"blubV0", 10, 14}, {"Ston0", 15, 20}})
        for (int i = 0; i < random.Int(0, 10); ++i) {
            // Int leaves out its upper bound, so the number runs from 1 to 9: blubB0 and 3 give
            // Prefab/Item/blubB03_Props.
            auto stone = Format("Prefab/Item/{0}{1}_Props", kind.stone, random.Int(1, 10));
            float x = random.Float(0, 19);
            Place(stone, {x, random.Float(kind.low, kind.high), z});
        }
    // The smallest draw is 1 and the largest 3, so at least one brick falls and at most three.
    for (int i = 0; i < random.Int(1, 4); ++i) {
        float x = random.Float(0, 19);
        Place("Prefab/Item/brique_12_Props", {x, random.Float(15, 20), z});
    }
}
// The member pointer names the mode to switch off: the rods room passes m_ModeBall, the balls room
// m_ModeRod. The prefab must carry a CardiScript, as the result of Get is used unchecked. The
// machine itself stays at z 2; depth is for the stones.
static void CountingMachine(float x, float depth, bool CardiScript::* without)
{
    Place("Prefab/Cardinette", {x, 0.5f, 2})->Get<CardiScript>()->*without = false;
    Scatter(depth);
}
static const LevelGenerator::Entry rods("Lvl_Sandbox_CardinalityRods", [](LevelGenerator& levels, float) {
    levels.SetDefaultSandBoxConfig();
    CountingMachine(8, 2, &CardiScript::m_ModeBall);
});
static const LevelGenerator::Entry balls("Lvl_Sandbox_CardinalityBalls", [](LevelGenerator& levels, float) {
    levels.SetDefaultSandBoxConfig();
    CountingMachine(7.4f, 0, &CardiScript::m_ModeRod);
});

// ---- the ends of a row ------------------------------------------------------------------------------------------
static void HubRoom(LevelGenerator& levels)
{
    if (auto* camera = Camera::Main()) camera->size = 7;
    levels.SelectBkg("BG2");
}
static const LevelGenerator::Entry entrance("Lvl_GoHubBack", [](LevelGenerator& levels, float) {
    HubRoom(levels);
    Place("Prefab/stargateback", {-6, 2.4f, 600});
    if (auto* rock = Find("rocher")) rock->SetActive(false);
    if (auto* exit = Find("sortie")) exit->SetActive(true);
    auto *end = Find("Max"), *other = Find("Max2");
    // Both markers are needed for the swap, and the first position is kept in at before it is
    // overwritten. Swapping the same two again would bring the old places back.
    if (end && other) {
        auto at = end->Position();
        end->SetPosition(other->Position());
        other->SetPosition(at);
    }
    levels.CreateNum(NumType::BLOC, 1, {-3, 5, 0});
    // Looked for first, so that building this room while one exists doesn't add a second.
    if (!Find("/PermaLevel")) Place("Prefab/PermaLevel", {});
    if (auto* tune = FindFirst<SoundAmbiance>()) tune->object().SetActive(false);       // the planet's own begins in the next room
    SoundMgr::PlaySoundOnCam("Sound/Samba7", SoundMgr::Allowed(0.4f));
});
static const LevelGenerator::Entry way("Lvl_GoHub", [](LevelGenerator& levels, float) {
    HubRoom(levels);
    Place("Prefab/stargateout", {5, 2.4f, 600});
    for (auto* name : {"Arch", "rocher"}) if (auto* gate = Find(name)) gate->SetActive(false);         // the portal is the way on
    // The guard keeps its own depth; x and y are replaced.
    if (auto* guard = Find("Guard")) guard->SetPosition({9.6f, 0, guard->Position().z});
    // Heights are capped: the stars come at (-1, 12), (0, 12.8), (1, 12.8) and so on. The limit is
    // drawn anew at each check from 2 to 4, so there are two to four of them.
    for (int c = 0; c < Random::Shared().Int(2, 5); ++c) Place("Accessoires/Star", {float(c) - 1, std::min(float(c) + 12, 12.8f), 0});    // not into the closed basket
    levels.CreateNum(NumType::BLOC, 1, {-8, 5, 0});
});
}
