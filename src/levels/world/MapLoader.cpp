#include "levels/world/MapLoader.h"
#include "creatures/Neighbours.h"
#include "creatures/designs/Level_File.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "creatures/services/ScLoading.h"
#include "engine/Engine.h"
#include "engine/base/Format.h"
#include "engine/drawing/Camera.h"
#include "foundation/widgets/ScreenEffects.h"
#include "levels/LevelGenerator.h"
#include "levels/ScTetriBlock.h"
#include "levels/world/purse/ClickToEarn.h"
#include "levels/world/purse/Inventory.h"
#include "sandbox/accessories/Accessoire.h"
#include "sandbox/basket/Basket.h"
#include "sandbox/buildings/BuildingShop.h"
#include "sandbox/props/MovableProps.h"
#include "shell/EachChildAnew.h"
#include <set>

namespace Veltrix::Duvorov::Core::GameDesign {
using Room = LevelGenerator;
RESETS(MapLoader::m_Dico)
RESETS(MapLoader::NextScene)
static std::set<std::string> kept;                         // places whose things were saved since the child began to play
RESETS(kept)
static const EachChildAnew places([] {
    MapLoader::m_Dico.clear();
    kept.clear();
});

static bool SceneHas(const char* part) { return Scenes::Active()->name.find(part) != std::string::npos; }
bool MapLoader::IsRoom() { return SceneHas("_Pyramid") || SceneHas("_Moss") || SceneHas("_Ice"); }
std::string MapLoader::Planet() { return std::string("ScDorazoz_") + (Room::CurrentMapZ == 0 ? "Pyramid" : Room::CurrentMapZ == 1 ? "Moss" : "Ice"); }

// ---- a scene begins ----------------------------------------------------------------------------------------------------
// What a place holds when a child comes for the first time. Its fixed things are there each time, the loose ones as they were left.
struct Place { const char *name, *builds; float x; };
constexpr Place Places[] = {{"Sub3", nullptr, 0}, {"Sub1", "Lvl_Sandbox_Props", 0}, {"Sub4", "Lvl_World_Trampoline", 0}, {"_Map", "Lvl_World_Test00", 28.0f / 3}};

template<class T> static void Remove()
{
    for (auto* c : FindAll<T>()) {
        auto* item = dynamic_cast<BT_Generic_Item*>(c);
        if (item) item->Destroy(true); else DestroyNow(&c->object());
    }
}
static void Restore(const std::string& place)
{
    if (auto* lesson = Find("First visit")) DestroyNow(lesson);
    Remove<BT_TetriBlock_Item>();
    Remove<Furniture::Accessoire::Accessoire>();
    Remove<MovableProps>();
    Level_File::Charger(place);
    Level_File::SetWorld();
}
void MapLoader::Start()
{
    auto& levels = LevelGenerator::Instance();
    levels.rY = 1.9f;
    levels.m_NSDS = NumSceneDirectoryServices::Instance;
    auto place = std::ranges::find_if(Places, [](auto& p) { return SceneHas(p.name); });
    if (place == std::end(Places)) {
        if (!IsRoom()) return;
        levels.m_LevelMap[size_t(Room::CurrentMapZ)][size_t(Room::CurrentMapY)][size_t(Room::CurrentMapX)]();
        Camera::Main()->size = 7;
        return;
    }
    if (place->builds) LevelGenerator::LvlFunc(place->builds)(place->x);
    auto& name = Scenes::Active()->name;
    if (++m_Dico[name] > 1 && kept.contains(name)) Restore(name);
}

// ---- and ends ------------------------------------------------------------------------------------------------------------
static std::string goal;                                   // a second way out, taken while it grows dark, doesn't change it
static void TakeBackPayments()                             // for what is not paid in full: the shops don't remember them
{
    for (auto* shop : FindAll<BuildingShop>())
        if (int paid = shop->m_InputModel->m_Quantity - shop->m_Input->m_Quantity; paid > 0) Inventory::Instance().Add(shop->m_Input->m_Object, paid);
}
void MapLoader::ExitScene(int progression)
{
    auto* fade = Fade::Instance.get();
    if (ScLoading::loader || !fade || fade->m_FadeType == Fade::FadeType::Out) return;
    if (!Scenes::Exists(NextScene)) return Log::Error("there is no scene \"" + NextScene + "\" to go to");
    goal = NextScene;
    ClickToEarn::All();
    Log::Info("ExitScene");
    Menus::ScTetriBlock::IntroCameraDirection = progression;
    TakeBackPayments();
    fade->StartOut(aaaa);
    if (BuildingManager::Instance) BuildingManager::Instance->m_LShop.clear();
    ClickToEarn::m_LInstance.clear();
    auto planet = Planet();
    if (progression == -1) PreviousLevel();
    if (progression == 1) NextLevel();
    if (planet != Planet() && goal.starts_with(planet)) goal.replace(0, planet.size(), Planet());
    Log::Info(Format("Opening : {0}{1}", Room::CurrentMapX, Room::CurrentMapY));
}
void MapLoader::aaaa()
{
    ClickToEarn::All();                                    // also those that were won while it grew dark
    Basket::LeaveScene();                                  // first: what it takes along is not kept here as well
    Level_File::GetWorld();
    Level_File::Sauvegarder(Scenes::Active()->name);
    kept.insert(Scenes::Active()->name);
    ScLoading::LoadScene(goal);
}
void MapLoader::NextLevel()
{
    if (!IsRoom()) return;
    auto& map = LevelGenerator::Instance().m_LevelMap;
    auto& planet = map[size_t(Room::CurrentMapZ)];
    if (++Room::CurrentMapX < int(planet[size_t(Room::CurrentMapY)].size())) return;
    Room::CurrentMapX = 0;
    if (++Room::CurrentMapY < int(planet.size())) return;
    if (Room::CurrentMapZ + 1 == int(map.size())) {        // there is no planet behind the last one: its last row again
        --Room::CurrentMapY;
        return;
    }
    ++Room::CurrentMapZ;
    Room::CurrentMapY = 0;
    Log::Info("NewPlanet");
}
void MapLoader::PreviousLevel() { Room::CurrentMapX = std::max(0, Room::CurrentMapX - 1); }

// Past the end of a room begins the next. Each planet has three scenes, which take turns.
static const bool leadsOn = (Neighbours::LeaveMapRoom = [] {
    auto* fade = Fade::Instance.get();
    if (!fade || fade->m_FadeType != Fade::FadeType::In || fade->m_StartTime != -1) return;
    static const char* const turns[] = {"", "_2", "_3"};
    MapLoader::NextScene = MapLoader::Planet() + turns[Room::CurrentMapX % 3];
    MapLoader::ExitScene(1);
}, true);
DESCRIBE(MapLoader, Component) { START_ORDER(-1) }         // before the basket comes: its content is not this place's
}
