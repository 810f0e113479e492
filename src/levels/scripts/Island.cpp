/*
 * Builds one large level with a small economy. Leaves lie about and grow on the first plant, the
 * first stall gives a star for two of them, the star machines make more stars, and the middle
 * plant and the last stall yield diamonds. The buildings are made first, in a row from left to
 * right, and then get their outputs, times and prices through their upgraders. Only the first
 * plant and the first stall are upgraded at once; the others are left with a price.
 */
#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"
#include "foundation/sound/SoundMgr.h"
#include "levels/LevelGenerator.h"
#include "levels/ScTetriBlock.h"
#include "sandbox/accessories/Accessoire.h"
#include "sandbox/buildings/BuildingMan.h"
#include "sandbox/toolbox/ToolBox.h"

// An island where things grow and are traded: leaves for stars, stars for diamonds, and for more machines that make them
namespace Veltrix::Duvorov::Core::GameDesign {
static const std::string Plant = "Prefab/Building/Instance/Generateur_2/Lezard", StarMachine = "Prefab/Building/Instance/Generateur_1/StarMachine",
                         Stall = "Prefab/Building/Instance/Building_1/Building_1";

static void ScatterLeaves(LevelGenerator& levels)
{
    for (int i = 0; i < 30; ++i) {
        auto leaf = std::make_shared<Furniture::Accessoire::AccessoireConfig>();
        // Spread over the same -50 to 50 that the level sets as its bounds; the two have to be
        // changed together.
        leaf->Position = {Random::Shared().Float(-50, 50), levels.rY, 0};
        leaf->PrefabName = "Feuille";
        levels.m_NSDS->designFactory->FindOrInstantiate(leaf);
    }
}
// What each further level costs. It makes one thing more each time.
static void SetUp(BuildingUpgrader& maker, const char* goods, float seconds, std::array<EconomicData, 3> prices)
{
    for (int level = 1; level <= 3; ++level) {
        // Levels count from 1 and prices from 0, so the first price belongs to m_LUpgrade[1].
        // m_LUpgrade[0] is left untouched.
        auto& [count, of] = prices[size_t(level) - 1];
        auto& price = *maker.m_LUpgrade[size_t(level)].m_Input;
        price.m_Quantity = count;
        // An empty name keeps the kind of goods that the building already asks for, and only the
        // quantity changes.
        if (!of.empty()) price.m_Object = of;
        // Level 1 fills slot 0, level 2 slots 0 and 1, level 3 all three. The time is the same on
        // each level, so the third yields three times as much.
        for (int slot = 0; slot < level; ++slot) maker.SetGeneratorOutput(level, slot, goods);
        maker.SetGeneratorDuration(level, seconds);
    }
    maker.UpdateGraphic();
}
static void SetUpStall(BuildingUpgrader& stall, const EconomicData& price, const EconomicData& goods)
{
    // Two states, 0 and 1, so a stall can be upgraded once. Its second slot is switched off, which
    // leaves a single offer.
    stall.SetTotalStateCount(2);
    stall.SetShopData(1, 0, price, goods);
    stall.DisableSlot(1, 1);
}
static const LevelGenerator::Entry island("Lvl_CookieIsland", [](LevelGenerator& levels, float) {
    levels.SetDefaultTemplateMediumConfig();
    LevelGenerator::SetBounds({-50, 0, 0}, {50, 30, 0});
    if (auto* camera = Camera::Main()) camera->object().Move({-50, 0, 0});             // to the plant and the stall that work already
    levels.SelectBkg("BG2");
    // Null if the running scene is of another type; the level then goes on without the counter.
    auto* scene = dynamic_cast<Menus::ScTemplate*>(ScBase::Instance.get());
    if (scene && scene->m_CoinCounter) {
        scene->m_CoinCounter->SetActive(true);
        if (auto* next = Find("Good")) next->SetActive(false);         // the purse hangs in its place
    }
    ScatterLeaves(levels);

    auto build = [&](const std::string& what, float x) { return levels.CreateBuilding(what, {x, 3, 700}); };
    auto *leaves = build(Plant, -53), *leavesForStars = build(Stall, -46);
    std::vector<BuildingMan*> starMachines{build(StarMachine, -35), build(StarMachine, -20)};
    auto* diamonds = build(Plant, 0);
    for (float x : {20.0f, 35.0f}) starMachines.push_back(build(StarMachine, x));
    auto* starsForDiamonds = build(Stall, 45);

    leaves->m_Upgrader->SetTotalStateCount(2);             // these two work from the start
    leaves->m_Upgrader->SetGeneratorOutput(1, 0, "Feuille");
    leaves->m_Upgrader->SetGeneratorDuration(1, 10);
    // Upgraded here by code, after output and time are set, so that state 1 has something to make
    // when it begins.
    leaves->Upgrade();
    SetUpStall(*leavesForStars->m_Upgrader, {2, "Feuille"}, {1, "Star"});
    leavesForStars->Upgrade();

    // The first level costs 3 and the second 15 of the goods the machine already asks for, the
    // third 2 diamonds. At the third a machine makes three stars every 20 seconds.
    for (auto* machine : starMachines) SetUp(*machine->m_Upgrader, "Star", 20, {{{3, ""}, {15, ""}, {2, "diam"}}});
    SetUp(*diamonds->m_Upgrader, "diam", 40, {{{20, ""}, {3, "diam"}, {10, "diam"}}});
    SetUpStall(*starsForDiamonds->m_Upgrader, {20, "Star"}, {1, "diam"});
    // Not the trade set above, 20 stars for a diamond, but what the upgrade to state 1 costs. As
    // it is changed directly, the graphic has to be updated afterwards.
    starsForDiamonds->m_Upgrader->m_LUpgrade[1].m_Input->m_Quantity = 10;
    starsForDiamonds->m_Upgrader->UpdateGraphic();

    if (auto* box = ToolBoxMgr::GetToolBox("ToolBoxLeft")) {
        box->SetEnableEmpty(true);                         // its wheel is there, the pipe comes when it is turned
        box->InitTools({ToolBox::ToolBoxType::PipeRod});
        box->SetCurrentTool(ToolBox::ToolBoxType::Empty);
    }
    SoundMgr::PlaySoundOnCam("Sound/Ambiance/island", 0.02f, true);
});
}
